/*
 * Times two jobs done for many people at once: one notice for 500 members, saved as a Word
 * document, and the opening of disciplinary procedures for 3,000 defaulters. Each measurement
 * prepares its own people inside a transaction that it leaves unconfirmed.
 */
#include "benchmark.h"
#include "registers/checks/notices.h"
#include "registers/discipline/procedures.h"

// Self-certification notices and disciplinary procedures for many people at once.
namespace {

const Misurazione notifiche(u"autocertificazioni", [](Banco &banco) {
    using namespace Autocert;
    const Transazione annullata(banco.db);
    // Emptied first, so that the table holds just the rows inserted next, at most 500.
    banco.db.esegui(u"DELETE FROM allegati_albo"_s);
    banco.db.esegui(u"INSERT INTO allegati_albo (cd_matr, allegato_3, titolo_studio) SELECT cd_matr, 1, "
                    "'I.T.I. DEL PORTO' FROM ragioniere WHERE NOT fl_iscritto_elenco LIMIT 500"_s);
    const QTemporaryDir cartella;
    banco.misura(
        u"notifica con 500 persone"_s,
        [&] {
            // The search for the people is part of the measured work, and its values must match
            // the rows inserted above: notice 3 and the same school.
            const auto attesi = inAttesa(banco.db, {iscritti()}, 3, u"I.T.I. DEL PORTO"_s);
            notificaCumulativa(banco.sessione, iscritti(), 3, attesi, {}, Firma::Presidente)
                .documento()
                .salva(cartella.filePath(u"notifica.docx"_s));
        },
        500);
});

const Misurazione morosi(u"disciplinare", [](Banco &banco) {
    const Transazione annullata(banco.db);
    ProcedimentoMorosi tutti;
    for (const Riga &riga : banco.db.righe(u"SELECT cd_matr FROM ragioniere LIMIT 3000"_s))
        tutti.morosi.push_back({riga.intero(0), u"2025"_s});
    const QVariantMap valori{{u"id_tipo_disciplinare"_s, 1}, {u"dt_istruttoria"_s, banco.dialogo.oggi()}};
    // The procedures of the repetition before are deleted, uncounted, so that each one starts from
    // the same state.
    banco.misura(u"procedimenti per 3.000 morosi"_s,
                 [&] { Procedimenti::istruisci(banco.db, tutti, valori, [](const QString &) { return true; }); }, 300,
                 {.prima = [&] { banco.db.esegui(u"DELETE FROM disciplinare WHERE ds_elaborazione = 'M2025'"_s); }});
});

} // namespace
