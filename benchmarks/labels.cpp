#include "benchmark.h"
#include "core/setting_names.h"
#include "mail/cards/printing.h"
#include "mail/labels/booking/bookings.h"
#include "mail/labels/output/addresses.h"
#include "mail/labels/output/documents.h"

namespace {

const Misurazione etichette(u"etichette", [](Banco &banco) {
    using namespace Etichette;
    const Transazione annullata(banco.db);
    RichiestaEtichette tutti;
    for (const Riga &riga : banco.db.righe(u"SELECT cd_matr FROM ragioniere LIMIT 30000"_s))
        tutti.chiavi << riga.intero(0);
    banco.misura(u"prenotare 30.000 iscritti"_s, [&] { PrenotaDaElenco(banco.sessione, u"C"_s, tutti, u"R"_s); }, 300,
                 {.prima = [&] { banco.db.esegui(u"DELETE FROM etichette_prenotate"_s); }});

    const QTemporaryDir cartella;
    const SceltaEtichette scelta{.formato = formati(banco.db, true).front(), .ordine = {u"01"_s}};
    banco.misura(
        u"1.250 fogli di etichette"_s,
        [&] { UnioneEtichette(banco.sessione, ogniTipo, scelta).salva(cartella.filePath(u"etichette.docx"_s)); }, 4000);
    banco.misura(u"distinta di 30.000 raccomandate"_s, [&] { distinta(banco.sessione).componi(banco.db); });
});

const Misurazione tesserini(u"tesserini", [](Banco &banco) {
    const Transazione annullata(banco.db);
    banco.db.eseguiTutti(
        u"DELETE FROM tb_tesserini; INSERT INTO tb_tesserini (numero, cd_classe, cd_matr, dt_tesserino) "
        "SELECT row_number() OVER (), 'C', cd_matr, '2026-01-15' FROM ragioniere "
        "WHERE cd_stato_attuale = 'IS' LIMIT 1000"_s);
    const QTemporaryDir cartella;
    Sessione sessione = banco.sessione;
    sessione.cartelle.database = cartella.filePath(u"Db/"_s);
    sessione.collegio.idCliente = sessione.collegio.idTipoOrdine = 1;
    sessione.impostazioni.imposta(Impostazioni::StampantiTesserini, sessione.dialogo.stampantePredefinita());
    QImage foto(413, 531, QImage::Format_RGB32); // 35 x 45 mm at 300 dots
    for (int y = 0; y < foto.height(); ++y) {
        for (int x = 0; x < foto.width(); ++x)
            foto.setPixel(x, y, qRgb(x / 2, y / 3, x * y % 97));
    }
    for (const Riga &riga : banco.db.righe(u"SELECT cd_matr FROM tb_tesserini"_s))
        foto.save(sessione.cartelle.tesserini() + u"C%1.jpg"_s.arg(riga.intero(0)));
    banco.misura(
        u"1.000 tesserini con foto"_s,
        [&] { Tesserini::EseguiStampa(sessione, {.alNumero = 1000, .soloConFoto = true}, Tesserini::Resa::Intero); },
        10'000);
});

} // namespace
