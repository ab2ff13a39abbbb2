#include "benchmark.h"

#include "fees/files/flows/flow_reader.h"
#include "fees/files/flows/flow_recording.h"
#include "fees/files/orders/mav_file.h"
#include "fees/files/results/mav_recording.h"
#include "fees/files/results/mav_results.h"
#include "platform/values/files.h"
#include "platform/values/fixed_record.h"

using namespace Quote;

namespace {

constexpr int anno = 2099;

// The bank's answer: every order is paid.
void rispondi(const QString &percorso)
{
    QByteArrayList record = Tracciato::righe(leggiFile(percorso));
    for (QByteArray &uno : record) {
        if (uno.startsWith(" 14"))
            uno.replace(10, 6, "100226").replace(46, 1, "+");
    }
    scriviFile(percorso, record.join(Tracciato::fineRiga));
}

void mav(Banco &banco, const QString &percorso)
{
    const clsExportQuote scelte{.PathFileExport = percorso,
                                .anno = anno,
                                .insoluti = Insoluti::Precedenti,
                                .TipoPersonaProfessionisti = true,
                                .TipoPersonaES = true,
                                .IncludiSospesi = true,
                                .IncludiCancellati = true,
                                .ABI = u"03069"_s,
                                .CAB = u"02400"_s};
    banco.misura(
        u"file quote: MAV per tutti, con gli insoluti"_s, [&] { PreparaFileMav(banco.sessione, scelte); }, 2000);
    rispondi(percorso);
    const QString tabella = nuovaTabellaMav(banco.dialogo.adesso());
    banco.misura(
        u"file quote: lettura degli esiti"_s, [&] { LeggiFileMav(banco.sessione, percorso, tabella); }, 2000);
    const int esiti = banco.db.valore(u"SELECT COUNT(*) FROM %1 WHERE Stato IN (0, 9)"_s.arg(tabella)).toInt();
    std::optional<Transazione> daAnnullare;
    banco.misura(u"file quote: registrazione di %1 esiti"_s.arg(esiti),
                 [&] { AggiornaQuoteMav(banco.sessione, tabella, MetodoMav::DallaMenoRecente, u"4"_s); }, 2000,
                 {.prima = [&] { daAnnullare.emplace(banco.db); }});
}

void flusso(Banco &banco, const QString &percorso)
{
    QString righe = u"intestazione\n"_s;
    for (const Riga &riga :
         banco.db.righe(u"SELECT DISTINCT cd_fiscale FROM ragioniere WHERE LENGTH(cd_fiscale) = 16"_s))
        righe += u"%1;;%2;10/02/2026;230,00\n"_s.arg(riga.testo(0)).arg(anno);
    scriviFile(percorso, righe.toUtf8());
    std::optional<Flusso> letto;
    banco.misura(
        u"file quote: lettura del flusso"_s,
        [&] {
            letto.emplace(banco.sessione, OpzioniFlusso(),
                          leggiFlusso(banco.sessione, TracciatoFlusso::Generico, percorso));
        },
        2000);
    std::optional<Transazione> daAnnullare;
    banco.misura(u"file quote: registrazione di %1 righe"_s.arg(letto->righe().size()),
                 [&] { registraFlusso(banco.sessione, *letto); }, 2000,
                 {.prima = [&] { daAnnullare.emplace(banco.db); }});
}

const Misurazione fileQuote(u"file quote", [](Banco &banco) {
    const QTemporaryDir cartella;
    const Transazione daAnnullare(banco.db);
    DovuteUguali quote{{.anno = anno, .importo = Euro::daCentesimi(23000), .scadenza = {anno, 1, 31}}};
    for (const Riga &iscritto : banco.db.righe(u"SELECT cd_matr FROM ragioniere"_s))
        quote.chiavi << iscritto.valore(0);
    inserisci(banco.db, quote);
    mav(banco, cartella.filePath(u"Ruoli.txt"_s));
    flusso(banco, cartella.filePath(u"flusso.csv"_s));
});

} // namespace
