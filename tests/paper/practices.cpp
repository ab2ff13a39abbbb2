/*
 * Prints the papers of practices and of fee notes by calling the program's own functions with
 * fixed keys, which the sample register has to hold. Each object only stores its function at
 * start; the tests find it by file name and run it.
 */
#include "paper/paper.h"
#include "registers/fee_notes/fee_note_prints.h"
#include "registers/practices/practice_prints.h"

namespace {

const ProvaReport elenco(u"stmasso2.rpt", [](RegistroProva &prova, Report &report) {
    StampeStudi::preparaElenco(prova.sessione, report, {});
});

const ProvaModello studi(u"studio.doc", [](RegistroProva &prova, const QString &) {
    // Sheet and list share this template, so a field is covered if either of them fills it.
    return std::vector{StampeStudi::scheda(prova.sessione, 1), StampeStudi::elenco(prova.sessione, {})};
});

const ProvaModello certificati(u"certasso.doc", [](RegistroProva &prova, const QString &) {
    return std::vector{StampeStudi::CertificatoDettagliato(prova.sessione, 1, Firma::SegretarioEPresidente),
                       StampeStudi::CertificatoSintetico(prova.sessione, 1, Firma::Presidente)};
});

const ProvaModello ricevuta(u"parcric1.doc", [](RegistroProva &prova, const QString &) {
    return std::vector{StampeParcella::ricevutaUnica(prova.sessione, u"101"_s)};
});

const ProvaModello seconda(u"parcric2.doc", [](RegistroProva &prova, const QString &) {
    // Only the last document of the result is handed over; the others are not looked at here.
    return std::vector{StampeParcella::doppiaRicevuta(prova.sessione, u"102"_s).back()};
});

const ProvaModello liquidazione(u"parcliq.doc", [](RegistroProva &prova, const QString &) {
    return std::vector{StampeParcella::liquidazione(prova.sessione, u"101"_s)};
});

} // namespace
