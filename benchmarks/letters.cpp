#include "letters/engine/letters.h"

#include "benchmark.h"
#include "letters/multiple/merge.h"
#include "platform/documents/libreoffice.h"
#include "registers/lists/selection.h"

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
    banco.misura(u"50 di queste in PDF"_s, converti, 0, {.orologio = true, .volte = 1});
});

static const Misurazione stampeMultiple(u"stampe multiple", [](Banco &banco) {
    using namespace StampeMultiple;
    QVariantList chiavi;
    for (int cdMatr = 1; cdMatr <= 5000; ++cdMatr)
        chiavi << cdMatr;
    Selezione::scrivi(banco.sessione, chiavi);
    const Condizione sql = sqlElenco(banco.sessione, {.ordine = Ricerca::PerCapCorrispondenza});
    Lotto lotto;
    banco.misura(u"elenco di 5.000 iscritti"_s, [&] { lotto.persone = banco.db.tutte(sql.testo, sql.valori); });
    Selezione::scrivi(banco.sessione, {});

    const Modello lettera{u"SU_X_XX_XX_L_Verifica dei dati.doc"_s};
    banco.misura(
        u"i loro dati per la stampa unione"_s, [&] { datiUnione(banco.sessione, lotto, PerChi::Lui); }, 1000);
    banco.misura(
        u"tutti i loro dati"_s, [&] { datiCompleti(banco.sessione, lotto, PerChi::Lui); }, 1000);
    const QTemporaryDir cartella;
    const auto inUnFile = [&] { unisci(banco.sessione, lettera, lotto).front().salva(cartella.filePath(u"a.docx"_s)); };
    banco.misura(u"le loro lettere in un documento"_s, inUnFile, 5000);

    lotto.persone.resize(200);
    const auto inPdf = [&] {
        for (const auto &documento : unisciInPdf(banco.sessione, lettera, lotto))
            QFile::remove(documento.FileDocumento);
    };
    banco.misura(u"200 di queste, ciascuna nel suo PDF"_s, inPdf, 30000, {.orologio = true, .volte = 1});
});
