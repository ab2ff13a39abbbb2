/*
 * Times the exchange of fee files with the bank: payment orders written for everyone, the answers
 * read and recorded, then a flow of payments in CSV read and recorded. All of it works on one copy
 * of the register, in which every member is first given a due for 2099. The steps depend on each
 * other: the orders' file becomes the answer, and the flow starts from the state that the orders'
 * part has marked.
 */
#include "benchmark.h"

#include "fees/files/flows/flow_reader.h"
#include "fees/files/flows/flow_recording.h"
#include "fees/files/orders/mav_file.h"
#include "fees/files/results/mav_recording.h"
#include "fees/files/results/mav_results.h"
#include "platform/values/files.h"
#include "platform/values/fixed_record.h"
#include "register_copy.h"

using namespace Quote;

namespace {

constexpr int anno = 2099;

// The bank's answer: every order is paid.
void rispondi(const QString &percorso)
{
    QByteArrayList record = Tracciato::righe(leggiFile(percorso));
    for (QByteArray &uno : record) {
        // The records have fixed positions, so each replacement is as long as what it replaces:
        // six bytes from position 10 and one at 46, counted from 0. The other records pass
        // unchanged.
        if (uno.startsWith(" 14"))
            uno.replace(10, 6, "100226").replace(46, 1, "+");
    }
    scriviFile(percorso, record.join(Tracciato::fineRiga));
}

void mav(Banco &banco, CopiaRegistro &copia, const QString &percorso)
{
    const Sessione &sessione = copia.sessione;
    const clsExportQuote scelte{.PathFileExport = percorso,
                                .anno = anno,
                                .insoluti = Insoluti::Precedenti,
                                .TipoPersonaProfessionisti = true,
                                .TipoPersonaES = true,
                                .IncludiSospesi = true,
                                .IncludiCancellati = true,
                                .ABI = u"03069"_s,
                                .CAB = u"02400"_s};
    banco.misura(u"file quote: MAV per tutti, con gli insoluti"_s, [&] { PreparaFileMav(sessione, scelte); }, 2000,
                 {.registro = &copia.db});
    // Turns the orders just written into the bank's answer, in the same file, so the reading below
    // needs the export to have run.
    rispondi(percorso);
    const QString tabella = nuovaTabellaMav(banco.dialogo.adesso());
    banco.misura(u"file quote: lettura degli esiti"_s, [&] { LeggiFileMav(sessione, percorso, tabella); }, 2000,
                 {.registro = &copia.db});
    const int esiti = copia.db.valore(u"SELECT COUNT(*) FROM %1 WHERE Stato IN (0, 9)"_s.arg(tabella)).toInt();
    // Marked once the answers are in their table but not yet recorded, so every repetition has the
    // same answers to record.
    copia.segna();
    banco.misura(u"file quote: registrazione di %1 esiti"_s.arg(esiti),
                 [&] { AggiornaQuoteMav(sessione, tabella, MetodoMav::DallaMenoRecente, u"4"_s); }, 2000,
                 {.prima = [&] { copia.ripristina(); }, .registro = &copia.db});
}

void flusso(Banco &banco, CopiaRegistro &copia, const QString &percorso)
{
    QString righe = u"intestazione\n"_s;
    // One line for each different tax code of 16 characters, such as
    // "<code>;;2099;10/02/2026;230,00". The amount is the one of the dues entered for everyone.
    for (const Riga &riga :
         copia.db.righe(u"SELECT DISTINCT cd_fiscale FROM ragioniere WHERE LENGTH(cd_fiscale) = 16"_s))
        righe += u"%1;;%2;10/02/2026;230,00\n"_s.arg(riga.testo(0)).arg(anno);
    scriviFile(percorso, righe.toUtf8());
    // Filled by the reading, used by the recording after it. Each reading puts a new flow in place
    // of the last.
    std::optional<Flusso> letto;
    const auto leggi = [&] {
        letto.emplace(copia.sessione, OpzioniFlusso(),
                      leggiFlusso(copia.sessione, TracciatoFlusso::Generico, percorso));
    };
    banco.misura(u"file quote: lettura del flusso"_s, leggi, 2000, {.registro = &copia.db});
    banco.misura(u"file quote: registrazione di %1 righe"_s.arg(letto->righe().size()),
                 [&] { std::ignore = registraFlusso(copia.sessione, *letto); }, 2000,
                 {.prima =
                      [&] {
                          // The register goes back first and the flow is read after that, so that
                          // it is matched with dues not yet paid. Neither is counted.
                          copia.ripristina();
                          leggi();
                      },
                  .registro = &copia.db});
}

const Misurazione fileQuote(u"file quote", [](Banco &banco) {
    const QTemporaryDir cartella;
    CopiaRegistro copia(banco);
    DovuteUguali quote{{.anno = anno, .importo = Euro::daCentesimi(23000), .scadenza = {anno, 1, 31}}};
    for (const Riga &iscritto : copia.db.righe(u"SELECT cd_matr FROM ragioniere"_s))
        quote.chiavi << iscritto.valore(0);
    // Entered before the mark that mav sets, so the dues are still there each time the copy is put
    // back.
    inserisci(copia.db, quote);
    mav(banco, copia, cartella.filePath(u"Ruoli.txt"_s));
    // Takes away the payments recorded by the last repetition in mav, which would otherwise leave
    // the flow with dues already paid.
    copia.ripristina();
    flusso(banco, copia, cartella.filePath(u"flusso.csv"_s));
});

} // namespace
