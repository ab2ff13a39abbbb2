/*
 * Builds the letter of a trainee's certificate from the database. certificatoPraticante first
 * settles the day of the event that the certificate rests on, which can refuse the request, then
 * opens the letter and lets the helpers write their fields one after another. The order matters:
 * scriviPersona sets first values from the trainee's own row, and scriviInizioAltrove and
 * scriviEventi later replace some of them. The studios go in last, since that step writes into the
 * document itself and then protects it.
 */
#include "letters/engine/college_fields.h"
#include "platform/values/format.h"
#include "registers/certificates/certificates.h"
#include "registers/certificates/wording.h"
#include "registers/common/people/registration_number.h"
#include "registers/common/places/places.h"
#include "registers/common/status/traineeship.h"

using namespace Certificati;

namespace {

// The day of the event that the certificate rests on: the registration, or the end of the traineeship.
QDate giornoEvento(Database &db, const Intestatario &chi, const QString &modello)
{
    // The test is on the end of the name, so bcertprat3.doc counts as a certificate of
    // registration just as certprat3.doc does.
    const bool diIscrizione = modello.endsWith(u"certprat3.doc") || modello.endsWith(u"certprat6.doc");
    // For a certificate of registration the end is not looked up at all, so the registration
    // counts even when the traineeship is over.
    auto trovato = diIscrizione ? std::nullopt : Tirocinio::ultimoEvento(db, chi.cdMatr, Tirocinio::termine);
    // The certificates that are offered during the traineeship cannot wait for its end.
    const bool inCorso = !trovato && chi.stato == u"IS";
    if (diIscrizione || inCorso)
        trovato = Tirocinio::ultimoEvento(db, chi.cdMatr, Tirocinio::iscrizione);
    // The message names the event that was looked for last: the registration for those two
    // templates and for status IS, the end in the other cases.
    esigi(trovato.has_value(), diIscrizione || inCorso ? u"Manca la delibera di iscrizione del praticante."_s
                                                       : u"Manca la delibera di fine pratica del praticante."_s);
    return trovato->data(u"dt_evento");
}

void scriviPersona(Lettera &lettera, int cdMatr)
{
    // Each alias is the name of a field in the letter, so a value wanted in two places is selected
    // twice, as with nome and nome2. Without dt_inizio_pratica the traineeship starts on the day
    // of registration.
    lettera.impostaDaSQL(
        u"SELECT ds_nome || ' ' || ds_cognome AS ragioniere, ds_nome || ' ' || ds_cognome AS ragioniere2, "
        "ds_cognome AS cogno, ds_cognome AS cogno2, ds_nome AS nome, ds_nome AS nome2, ds_luogo_nascita AS cittanas, "
        "cd_prov_nascita AS provnas, dt_nascita AS datanas, ds_com_res AS cittares, cd_prov_res AS provres, "
        "cd_cap_res AS capres, ds_ind_res AS viares, cd_fiscale AS codfiscale, dt_iscrizione AS dtiscrizione, "
        "dt_iscrizione AS dataisc, COALESCE(dt_inizio_pratica, dt_iscrizione) AS datainizioprat, "
        "dt_fine_pratica AS datafineprat, "
        "cd_matr AS numero, cd_matr AS nalbo, dt_certfineprat AS dtcertfineprat, dt_libretto AS dtlibretto, "
        "nr_libretto AS nrlibretto FROM praticante WHERE cd_matr = ?"_s,
        cdMatr);
    lettera.impostaDaSQL(u"SELECT ds_titolo AS titolostudio, ds_titolo AS titolostudio2 FROM titolo_studio_prat "
                         "LEFT JOIN titolo_studio USING (cd_titolo) WHERE cd_matr = ? ORDER BY progressivo"_s,
                         cdMatr);
}

// His supervisors here haven't had him since the beginning.
void scriviInizioAltrove(Lettera &lettera, const Sessione &sessione, int cdMatr)
{
    // No row comes back when dt_inizio_pratica is null or not earlier than the start here, and
    // datainizioprat then keeps the value from scriviPersona. With a start on 1 March and one here
    // on 10 June, the text gives 1 March first and 10 June in the brackets.
    const auto inizio = sessione.db.primaRiga(
        u"SELECT dt_inizio_pratica, %1 AS qui FROM praticante p WHERE cd_matr = ? AND dt_inizio_pratica < qui"_s.arg(
            Tirocinio::sqlInizioQui(u"p"_s)),
        cdMatr);
    if (inizio)
        lettera.imposta(u"datainizioprat"_s,
                        u"%1 (in altro %2 prima del %3)"_s.arg(testoData(inizio->data(0)), sessione.edizione.titoloEnte,
                                                               testoData(inizio->data(1))));
}

// Where there is an event, it holds over his own row.
void scriviEventi(Lettera &lettera, int cdMatr)
{
    // The "?" handed to sqlUltimoEvento is the placeholder that cdMatr is bound to.
    lettera.impostaDaSQL(u"SELECT dt_evento AS dtlibretto, nr_protocollo AS nrlibretto FROM status_praticante "
                         "WHERE rowid = "_s
                             + Tirocinio::sqlUltimoEvento(u"?"_s, Tirocinio::libretto),
                         cdMatr);
    lettera.impostaDaSQL(
        u"SELECT dt_evento AS datafineprat FROM stato_attuale_prat WHERE cd_matr = ? AND cd_tip_evento = 'FP'"_s,
        cdMatr);
}

// The field testo4 changes its role with inBollo: for a woman it becomes "a" with it and "dalla"
// without. The fields testo5 and testo6 are written only without it.
void scriviParole(const Concordanza &parole, bool inBollo)
{
    parole.desinenze({1, 2, 3, 7});
    if (inBollo)
        return parole.desinenze({4});
    parole.parola(u"testo4"_s, u"dal"_s, u"dalla"_s);
    parole.parola(u"testo5"_s, u"il"_s, u"la"_s);
    parole.parola(u"testo6"_s, u"il"_s, u"la"_s);
}

void scriviStudi(Lettera &lettera, Database &db, int cdMatr, bool inBollo)
{
    const QString luogo = u"listastudi"_s;
    if (!lettera.documento().contieneSegnalibro(luogo))
        return;
    QStringList nomi;
    const auto nomina = [&](const QString &studi) {
        for (const Riga &studio : db.righe(studi, cdMatr))
            nomi << (inBollo ? studio.testo(0) : u'\n' + studio.testo(0) + u'\n');
    };
    nomina(u"SELECT COALESCE(nome, '') || COALESCE(' ' || cognome, '') FROM status_prof_praticante s "
           "WHERE cd_matr = ? AND %1 ORDER BY progressivo"_s.arg(Tirocinio::sqlPermanenzaAttuale(u"s"_s)));
    if (nomi.isEmpty()) // the one that his record names
        nomina(u"SELECT COALESCE(ds_nome_prof, '') || COALESCE(' ' || ds_cognome_prof, '') FROM praticante "
               "WHERE cd_matr = ? AND COALESCE(ds_cognome_prof, ds_nome_prof, '') <> ''"_s);
    // The field is emptied because the names go in after its bookmark, not through the field.
    lettera.imposta(luogo, {});
    lettera.imposta(u"studio"_s, nomi.size() < 2 ? u"lo Studio:"_s : u"gli studi:"_s);
    // With inBollo, studios A and B stand on two successive lines. Otherwise each name already
    // carries a line break before and after it, so joining them with nothing leaves an empty line
    // between A and B.
    lettera.documento().scriviDopoSegnalibro(luogo, {{nomi.join(inBollo ? u"\n"_s : QString())}},
                                             DocumentoWord::Subito);
    lettera.documento().proteggi();
}

} // namespace

Lettera Certificati::certificatoPraticante(const Sessione &sessione, const Intestatario &chi,
                                           const Richiesta &richiesta)
{
    Database &db = sessione.db;
    // Comes before the letter is opened, so a missing resolution stops the work before any field
    // is written.
    const QString evento = testoData(giornoEvento(db, chi, richiesta.modello));
    const bool inBollo = richiesta.modello.startsWith(u'b', Qt::CaseInsensitive);
    Lettera lettera(sessione, richiesta.modello);
    scriviIntestazione(lettera);
    lettera.impostaDaSQL(u"SELECT ds_collegio AS ragsoccollegio, ds_citta AS citta, ?1 AS collegio, ?1 AS collegio2 "
                         "FROM collegio_provinciale"_s,
                         Luoghi::luogoDelRegistro(sessione));
    scriviPersona(lettera, chi.cdMatr);
    scriviInizioAltrove(lettera, sessione, chi.cdMatr);
    scriviEventi(lettera, chi.cdMatr);
    // Only 'M' gives the masculine words; any other value, null included, gives the feminine ones.
    scriviParole({lettera, db.esiste(u"SELECT 1 FROM praticante WHERE cd_matr = ? AND cd_sesso = 'M'"_s, chi.cdMatr)},
                 inBollo);
    lettera.imposta(u"numeroesteso"_s, NumeroIscrizione::testo(sessione, u"P", chi.cdMatr));
    lettera.imposta(u"delibera"_s, evento);
    lettera.imposta(u"dtcancellazione"_s, evento);
    lettera.imposta(u"dtvalidita"_s, testoData(chi.validita));
    // For a single signer the same title goes into both titolo and tpresidente. When secretary and
    // president both sign, these three fields are not touched here.
    if (richiesta.firma != Firma::SegretarioEPresidente) {
        lettera.imposta(u"titolo"_s, CampiEnte::titoloFirmatario(richiesta.firma));
        lettera.imposta(u"tpresidente"_s, CampiEnte::titoloFirmatario(richiesta.firma));
        lettera.imposta(u"presidente"_s, CampiEnte::esigiFirmatario(sessione, richiesta.firma));
    }
    scriviStudi(lettera, db, chi.cdMatr, inBollo);
    return lettera;
}
