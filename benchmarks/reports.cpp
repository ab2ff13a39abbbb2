/*
 * Times a list of 10,000 members in two halves, composing the pages and writing the PDF.
 */
#include "benchmark.h"
#include "prints/data/report_printing.h"

// Ten thousand members from the register to a PDF file.
static const Misurazione elenco(u"report", [](Banco &banco) {
    Report report = Stampe::apriElenco(banco.sessione, u"elenco.rpt"_s, u"C");
    report.seleziona({u"{ragioniere.cd_matr} <= 10000"_s});
    report.ordina({u"+{ragioniere.ds_cognome}"_s, u"+{ragioniere.ds_nome}"_s});
    const QTemporaryDir cartella;
    // Filled by the first measurement and read by the second, which therefore can't run alone or
    // go first.
    std::optional<DocumentoStampa> documento;
    banco.misura(u"elenco di 10.000 iscritti, pagine"_s, [&] { documento = report.componi(banco.db); });
    banco.misura(u"elenco di 10.000 iscritti, PDF"_s, [&] { documento->salvaPdf(cartella.filePath(u"elenco.pdf"_s)); });
});
