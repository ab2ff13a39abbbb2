/*
 * Measures a full unload of all members not on the list, to Access for two editions and to Excel
 * for one. The selection is written once and read by the three unloads, which share a temporary
 * folder.
 */
#include "benchmark.h"
#include "exchange/unload/members/member_unload.h"
#include "registers/lists/selection.h"

static const Misurazione scarico(u"scarico", [](Banco &banco) {
    QVariantList chiavi;
    for (const Riga &riga : banco.db.righe(u"SELECT cd_matr FROM stato_attuale WHERE NOT fl_iscritto_elenco"_s))
        chiavi << riga.intero(0);
    Selezione::scrivi(banco.sessione, chiavi);
    const QTemporaryDir cartella;
    const auto tutto = [&](const QString &edizione, const QString &file, Scarico::TipoFile tipo, double ammessi) {
        const Sessione &base = banco.sessione;
        // Differs from the bench's session only in its edition, which decides what ImpostaCaselle
        // offers below.
        const Sessione sessione{base.db,       base.schema,   Edizione::trova(edizione),
                                base.collegio, base.cartelle, base.impostazioni,
                                base.dialogo,  base.utente,   base.postazione};
        Scarico::Richiesta richiesta;
        for (const Scarico::Offerta &offerta : Scarico::ImpostaCaselle(sessione)) {
            // Ticks just the boxes that a user of this edition could tick, so the request differs
            // from one edition to the next.
            if (offerta.visibile && offerta.abilitata)
                richiesta.caselle.insert(offerta.casella);
        }
        banco.misura(u"scarico di tutti i dati, %1, in %2"_s.arg(edizione, file),
                     [&] {
                         Scarico::scaricaIscritti(sessione, richiesta, {cartella.filePath(file), tipo});
                     },
                     ammessi, {.orologio = true, .volte = 2});
    };
    tutto(u"TESSAVORNE"_s, u"dati.mdb"_s, Scarico::TipoFile::Access, 4000);
    tutto(u"SOLVARIS"_s, u"dati.mdb"_s, Scarico::TipoFile::Access, 8000);
    tutto(u"TESSAVORNE"_s, u"dati.xls"_s, Scarico::TipoFile::Excel, 45000); // LibreOffice writes 2 million cells
    // Leaves an empty selection behind, so that later work on this register does not start from
    // these members.
    Selezione::scrivi(banco.sessione, {});
});
