#include "benchmark.h"
#include "exchange/exports/national_export.h"
#include "exchange/exports/web_export.h"

static const Misurazione esportazioni(u"esportazioni", [](Banco &banco) {
    const QTemporaryDir cartella;
    banco.misura(
        u"esportazione per il web, in .mdb"_s,
        [&] { Tiravel::EsportaDati(banco.sessione, Tiravel::Registro::Iscritti, cartella.filePath(u"web.mdb"_s)); },
        1500);
    // Nearly all of it is LibreOffice's, which takes 17 µs for each of 1.2 million cells. It is no quicker with shared
    // texts, rows of a given height or an .ods to start from.
    banco.misura(u"esportazione per il Ravi Unico"_s,
                 [&] { RaviUnico::ExportazioneAlboUnico(banco.sessione, {cartella.filePath(u"albo"_s)}); }, 30000,
                 {.orologio = true, .volte = 1});
});
