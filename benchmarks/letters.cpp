#include "letters/engine/letters.h"

#include "benchmark.h"
#include "platform/documents/libreoffice.h"

static const Misurazione lettere(u"lettere", [](Banco &banco) {
    const QTemporaryDir cartella;
    const auto file = [&cartella](int cdMatr) { return cartella.filePath(u"%1.docx"_s.arg(cdMatr)); };
    const auto scrivi = [&] {
        DatiLettera dati{.modello = u"LA_Conferma di iscrizione.doc"_s, .nrAlbo = 1, .firma = Firma::Presidente};
        for (dati.chiave = 1; dati.chiave <= 1000; ++dati.chiave)
            letteraIscritto(banco.sessione, dati).documento().salva(file(dati.chiave));
    };
    banco.misura(u"1.000 lettere a iscritti, ciascuna nel suo file"_s, scrivi, 5000);

    std::vector<LibreOffice::Conversione> pdf;
    for (int cdMatr = 1; cdMatr <= 50; ++cdMatr)
        pdf.push_back({file(cdMatr), file(cdMatr) + u".pdf"_s});
    const auto converti = [&pdf] { LibreOffice::converti(pdf); };
    banco.misura(u"50 di queste in PDF"_s, converti, 0, {.orologio = true});
});
