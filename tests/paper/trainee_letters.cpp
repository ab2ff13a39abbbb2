/*
 * Makes, for the letter templates of the trainees, the documents that the paper tests print. Each
 * registration pairs a template name or pattern with a function that receives the test register
 * and the model's name and returns finished documents. Seven of them share one function that draws
 * on the applications table, and the last sets a due date and makes a single reminder.
 */
#include "paper/paper.h"
#include "registers/trainee_procedures/follow_up/reminders.h"

namespace {

// The notices of the sample's first applications of that type and motive.
ProvaModello::Componi di(const QString &motivo)
{
    // The motive is captured by copy, because the function runs after di has returned.
    return [motivo](RegistroProva &prova, const QString &modello) {
        std::vector<DocumentoWord> lettere;
        // Type and motive are compared as one joined string. Without an ORDER BY the engine
        // chooses which three rows come, and no match gives an empty list.
        for (const Record &domanda : prova.db.tutte(
                 u"SELECT rowid, nr_collegio FROM tb_domande_prat WHERE cd_tipo_domanda || cd_mot_evento = ? LIMIT 3"_s,
                 motivo))
            lettere.push_back(letteraPraticante(prova.sessione, {.modello = modello,
                                                                 .chiave = domanda.intero(1),
                                                                 .firma = Firma::SegretarioEPresidente,
                                                                 .domanda = domanda.lungo(0)})
                                  .documento());
        return lettere;
    };
}

const ProvaModello iscrizione(u"notpris.doc", di(u"ISIS"_s));
const ProvaModello trasferimento(u"notprtr.doc", di(u"ISTR"_s));
const ProvaModello cancellazione(u"notprca.doc", di(u"CARI"_s));
const ProvaModello interruzione(u"notprin.doc", di(u"ISIN"_s));
const ProvaModello ripresa(u"notprri.doc", di(u"ISRI"_s));
const ProvaModello fine(u"notprfp.doc", di(u"CAFP"_s));
const ProvaModello lettere(u"LP_*.doc", di(u"ISIS"_s));

const ProvaModello solleciti(u"*pr*sca*.doc", [](RegistroProva &prova, const QString &modello) {
    // The date goes on trainee 1, the one whose letter is made next.
    prova.db.esegui(u"UPDATE praticante SET dt_scadenza_relazione = '2026-03-31' WHERE cd_matr = 1"_s);
    return std::vector{
        SollecitiPrat::StampaLetteraSollecito(prova.sessione, modello, 1, Firma::Segretario).documento()};
});

} // namespace
