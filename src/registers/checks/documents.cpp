/*
 * Holds the two fixed tables that drive the checks: five documents for members and three for
 * trainees, each with its kind of body, its template and its wording. Each table is built on the
 * first call and handed out by reference, so callers share one object and may keep the reference.
 * Other code knows a document only by its position here.
 */
#include "registers/checks/checks.h"

using namespace Autocert;

const Registro &Autocert::iscritti()
{
    // The position is the document's number, from 0, used by the menus and the notices. An entry
    // put in the middle shifts the later ones. The ending "Albo" completes the names of the
    // windows to open, such as frmStampaAutocertAlbo.
    static const Registro registro{
        false,
        Area::AlboPratiche,
        u"allegati_albo"_s,
        u"ragioniere"_s,
        u"Albo"_s,
        {{u"Dichiaraz. Comune di res. che attesti, nascita, residenza, cittadinanza e godimento diritti politici"_s,
          u"per Dichiaraz. Comune di res. ..."_s, Ente::Comune, u"comune"_s, u"Comune di residenza:"_s,
          u"autocert_comune.doc"_s,
          u"Dichiarazione del Comune di residenza che attesti nascita, residenza, cittadinanza e godimento diritti "
          "politici"_s,
          u"Dichiaraz. Comune di res. che attesti nascita, residenza, cittadinanza e godimento diritti politici"_s},
         {u"Certificato di Abilitazione Professionale"_s, u"per Certif. Abilitaz. Prof. ..."_s, Ente::Istituto,
          u"abilitazione"_s, u"Abilitazione conseguita presso:"_s, u"autocert_abil.doc"_s},
         {u"Certificato Generale Casellario Giudiziale"_s, u"per Certif. Gen. Casell. Giudiz. ..."_s, Ente::Casellario,
          u"tribunale"_s, u"Tribunale di"_s, u"autocert_casellgiudiz.doc"_s},
         {u"Titolo di Studio"_s, u"per Titolo di Studio..."_s, Ente::Istituto, u"titolo_studio"_s,
          u"Titolo di studio conseguito presso:"_s, u"autocert_laurea.doc"_s},
         {u"Attestato di Godimento dei Diritti Civili"_s, u"per Attest. Godim. Dir. Civ. ..."_s, Ente::Casellario,
          u"tribunale"_s, u"Tribunale di"_s, u"autocert_diritciv.doc"_s}}};
    return registro;
}

const Registro &Autocert::praticanti()
{
    // The leading true is what the notices test to choose the trainees' wording. A document number
    // means nothing without its register: 1 is the Titolo di Studio here, but the Abilitazione
    // among the members.
    static const Registro registro{
        true,
        Area::PraticantiPratiche,
        u"allegati_prat"_s,
        u"praticante"_s,
        u"Prat"_s,
        {{u"Certificato di Cittadinanza e Residenza"_s, u"per Certif. di Cittadin. e di Res. ..."_s, Ente::Comune,
          u"comune"_s, u"Comune di residenza:"_s, u"autocertprat_comune.doc"_s},
         {u"Titolo di Studio"_s, u"per Titolo di Studio..."_s, Ente::Istituto, u"titolo_studio"_s,
          u"Titolo di studio conseguito presso:"_s, u"autocertprat_laurea.doc"_s},
         {u"Certificato Generale Casellario Giudiziale"_s, u"per Certif. Gener. Casel. Giudiz. ..."_s, Ente::Casellario,
          u"tribunale"_s, u"Tribunale di:"_s, u"autocertprat_casellgiudiz.doc"_s}}};
    return registro;
}
