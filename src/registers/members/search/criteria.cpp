/*
 * Turns the basic criteria of a member search into SQL conditions, and into readable lines for a
 * printed heading. The table inizi drives both condizione() and descrizione(), so a text criterion
 * added there reaches the query and the heading together. Sex and the e-mail choice are handled
 * after the loop. The e-mail choice is an index into both vociEmail() and condizioniEmail, so
 * those lists must keep the same length and order.
 */
#include "registers/members/search/criteria.h"

#include "platform/database/names.h"
#include "platform/database/searches.h"
#include "platform/values/plain_letters.h"
#include "platform/values/texts.h"

namespace {

struct Inizio
{
    // A pointer to member lets one loop read a different text field of CriteriPersona at each row.
    QString CriteriPersona::*valore;
    QString colonna;
    QString descrizione;
    bool nome = false; // found without its accents
};

const std::array inizi{
    Inizio{&CriteriPersona::cognome, u"ds_cognome"_s, u"Cognome"_s, true},
    Inizio{&CriteriPersona::nome, u"ds_nome"_s, u"Nome"_s, true},
    Inizio{&CriteriPersona::codiceFiscale, u"cd_fiscale"_s, u"Codice Fiscale"_s},
    Inizio{&CriteriPersona::comuneStudio, u"ds_comune_studio"_s, u"Località del recapito professionale"_s, true},
    Inizio{&CriteriPersona::capStudio, u"cd_cap_studio"_s, u"CAP del recapito professionale"_s},
    Inizio{&CriteriPersona::comuneResidenza, u"ds_comune_res"_s, u"Località di residenza"_s, true},
    Inizio{&CriteriPersona::capResidenza, u"cd_cap_res"_s, u"CAP di residenza"_s},
    Inizio{&CriteriPersona::provinciaStudio, u"cd_sg_prov_studio"_s, u"Provincia del recapito professionale"_s},
    Inizio{&CriteriPersona::provinciaResidenza, u"cd_sg_prov_res"_s, u"Provincia di residenza"_s},
};

// COALESCE turns NULL into an empty text, so the "without" conditions also find members whose
// column is NULL. Both strings must stay above condizioniEmail, which is built from them in order
// of definition.
const QString email = u"COALESCE(ragioniere.ds_internet, '')"_s;
const QString pec = u"COALESCE(ragioniere.ds_legalmail, '')"_s;

// In the order of vociEmail().
const QStringList condizioniEmail{
    email + u" <> ''"_s,
    email + u" = ''"_s,
    pec + u" <> ''"_s,
    pec + u" = ''"_s,
    email + u" || "_s + pec + u" <> ''"_s,
    email + u" || "_s + pec + u" = ''"_s,
    u"COALESCE(ragioniere.ds_legalmail2, '') <> ''"_s,
    pec + u" <> '' AND ragioniere.fl_legalmail"_s,
    pec + u" <> '' AND NOT ragioniere.fl_legalmail"_s,
};

} // namespace

const QStringList &CriteriPersona::vociEmail()
{
    static const QStringList voci{u"Con Email"_s,           u"Senza Email"_s,       u"Con PEC"_s,
                                  u"Senza PEC"_s,           u"Con Email e/o PEC"_s, u"Senza Email e PEC"_s,
                                  u"Con PEC per RegIndE"_s, u"Con PEC Attivata"_s,  u"Con PEC NON Attivata"_s};
    return voci;
}

Condizione CriteriPersona::condizione(const Edizione &edizione, Confronto confronto) const
{
    Condizione tutte;
    for (const Inizio &inizio : inizi) {
        const QString cercato = (this->*inizio.valore).trimmed();
        const QString colonna = u"ragioniere."_s + inizio.colonna;
        if (cercato.isEmpty())
            continue;
        // With wildcards, accents are removed from column and pattern alike, and the added * keeps
        // this a search for beginnings: 100?1 is looked for as 100?1*. Without them, a surname in
        // the SOLVARIS edition may also match ds_cognome_ric by its normalised letters; the 1
        // after the bracket gives the AND that opens the first condition a left side.
        if (confronto == ConJolly && (cercato.contains(u'*') || cercato.contains(u'?')))
            tutte += eAnche(conJolly(u"senza_accenti(%1)"_s.arg(colonna), senzaAccenti(cercato) + u'*'));
        else if (const QString lettere = Testi::normalizzaLettere(cercato);
                 inizio.valore == &CriteriPersona::cognome && edizione.e({u"SOLVARIS"}) && !lettere.isEmpty())
            tutte += Condizione{u" AND (1"_s} + eNomeIniziaCon(colonna, cercato) + Condizione{u" OR "_s}
                     + iniziaCon(u"ragioniere.ds_cognome_ric"_s, lettere) + Condizione{u")"_s};
        else
            tutte += inizio.nome ? eNomeIniziaCon(colonna, cercato) : eIniziaCon(colonna, cercato);
    }
    if (!sesso.isEmpty())
        tutte += eAnche({u"ragioniere.cd_sesso = ?"_s, {sesso}});
    // Here email is the field, which hides the SQL text of the same name. It must be negative or a
    // position in condizioniEmail.
    if (email >= 0)
        tutte += eAnche({condizioniEmail[email], {}});
    return tutte;
}

QString CriteriPersona::descrizione() const
{
    QString righe;
    for (const Inizio &inizio : inizi) {
        // Trimming only decides whether the line appears; the text is printed as it was typed.
        if (const QString cercato = this->*inizio.valore; !cercato.trimmed().isEmpty())
            righe += inizio.descrizione + u" simile a "_s + cercato + u"\r\n"_s;
    }
    if (!sesso.isEmpty())
        righe += u"Sesso: "_s + sesso + u"\r\n"_s;
    if (email >= 0)
        righe += vociEmail()[email] + u"\r\n"_s;
    return righe;
}
