/*
 * Supplies the notice templates with one letter each, written for an application picked from the
 * sample register. The objects enter their templates in the common list while the program starts;
 * the query runs only when a test prints one.
 */
#include "letters/engine/letters.h"

#include "paper/paper.h"

namespace {

// The notice of the latest application with that motive.
ProvaModello::Componi di(const QString &motivo)
{
    // The motive is captured by value, since the lambda outlives the call that made it.
    return [motivo](RegistroProva &prova, const QString &modello) {
        // Type and motive are compared as one joined string, and the sample register must hold
        // such an application.
        const Record domanda = *prova.db.primaRiga(
            u"SELECT rowid, cd_matr FROM tb_domande_rag WHERE "
            "cd_tipo_domanda || cd_mot_evento = ? AND st_istruttoria <> 'DP' AND NOT fl_iscritto_elenco "
            "ORDER BY rowid DESC"_s,
            motivo);
        const DatiLettera dati{.modello = modello,
                               .chiave = domanda.intero(1),
                               .nrAlbo = 1,
                               .firma = Firma::SegretarioEPresidente,
                               .domanda = domanda.lungo(0)};
        return std::vector{letteraIscritto(prova.sessione, dati).documento()};
    };
}

const ProvaModello iscrizione(u"notis.doc", di(u"ISIS"_s));
const ProvaModello cancellazione(u"notca.doc", di(u"CARI"_s));
const ProvaModello agliEredi(u"notcade.doc", di(u"CADE"_s));
const ProvaModello sospensione(u"notso.doc", di(u"ISSO"_s));
const ProvaModello revoca(u"notrs.doc", di(u"ISRS"_s));
const ProvaModello rigetto(u"notrig.doc", di(u"ISIS"_s));
// Each ? stands for exactly one character.
const ProvaModello moduli(u"mod??.doc", di(u"ISTR"_s));

} // namespace
