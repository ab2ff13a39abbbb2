#include "registers/members/search/criteria.h"

#include "platform/database/searches.h"
#include "platform/values/texts.h"

namespace {

struct Inizio
{
    QString CriteriPersona::*valore;
    QString colonna;
    QString descrizione;
};

const std::array inizi{
    Inizio{&CriteriPersona::cognome, u"ds_cognome"_s, u"Cognome"_s},
    Inizio{&CriteriPersona::nome, u"ds_nome"_s, u"Nome"_s},
    Inizio{&CriteriPersona::codiceFiscale, u"cd_fiscale"_s, u"Codice Fiscale"_s},
    Inizio{&CriteriPersona::comuneStudio, u"ds_comune_studio"_s, u"Località del recapito professionale"_s},
    Inizio{&CriteriPersona::capStudio, u"cd_cap_studio"_s, u"CAP del recapito professionale"_s},
    Inizio{&CriteriPersona::comuneResidenza, u"ds_comune_res"_s, u"Località di residenza"_s},
    Inizio{&CriteriPersona::capResidenza, u"cd_cap_res"_s, u"CAP di residenza"_s},
    Inizio{&CriteriPersona::provinciaStudio, u"cd_sg_prov_studio"_s, u"Provincia del recapito professionale"_s},
    Inizio{&CriteriPersona::provinciaResidenza, u"cd_sg_prov_res"_s, u"Provincia di residenza"_s},
};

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

Condizione iniziaCome(const QString &colonna, const QString &forma)
{
    return conJolly(colonna, forma + u'*');
}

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
        if (const QString cercato = (this->*inizio.valore).trimmed(); !cercato.isEmpty()) {
            const bool jolly = confronto == ConJolly && (cercato.contains(u'*') || cercato.contains(u'?'));
            Condizione comincia = (jolly ? iniziaCome : iniziaCon)(u"ragioniere."_s + inizio.colonna, cercato);
            // This edition also keeps surnames without accents, apostrophes and blanks.
            const QString lettere = jolly ? QString() : Testi::normalizzaLettere(cercato);
            if (inizio.valore == &CriteriPersona::cognome && edizione.e({u"SOLVARIS"}) && !lettere.isEmpty())
                comincia += Condizione{u" OR "_s, {}} + iniziaCon(u"ragioniere.ds_cognome_ric"_s, lettere);
            tutte += eAnche(comincia);
        }
    }
    if (!sesso.isEmpty())
        tutte += eAnche({u"ragioniere.cd_sesso = ?"_s, {sesso}});
    if (email >= 0)
        tutte += eAnche({condizioniEmail[email], {}});
    return tutte;
}

QString CriteriPersona::descrizione() const
{
    QString righe;
    for (const Inizio &inizio : inizi) {
        if (const QString cercato = this->*inizio.valore; !cercato.trimmed().isEmpty())
            righe += inizio.descrizione + u" simile a "_s + cercato + u"\r\n"_s;
    }
    if (!sesso.isEmpty())
        righe += u"Sesso: "_s + sesso + u"\r\n"_s;
    if (email >= 0)
        righe += vociEmail()[email] + u"\r\n"_s;
    return righe;
}
