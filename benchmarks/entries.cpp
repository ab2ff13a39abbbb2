/*
 * Times the daily work on the protocol: lists, searches, opening the window, and saving one entry
 * or many. The readings come first, on the register as it stands. The saves then add entries to
 * the current year without a transaction around them, and are undone by deleting whatever is
 * numbered above the highest entry found beforehand.
 */
#include "benchmark.h"
#include "core/window.h"
#include "protocol/entries/list/entry_query.h"
#include "protocol/service/entry_save.h"
#include "ui/grid.h"

using namespace Protocollo;

static const Misurazione voci(u"voci", [](Banco &banco) {
    const Sessione &sessione = banco.sessione;
    Griglia griglia({{u"id_prot"_s, u"Protocollo"_s}});
    const auto mostra = [&](const Condizione &sql) { griglia.mostra(banco.db, sql.testo, sql.valori); };
    const Chiave annoScorso{banco.dialogo.oggi().year() - 1, 0, 0, u"IN"_s};
    // Shown once before the measurement, because its name gives the number of rows in the grid.
    mostra(sqlElenco(sessione, annoScorso));
    banco.misura(
        u"elenco di un anno, %1 voci in ingresso"_s.arg(griglia.righe()),
        [&] { mostra(sqlElenco(sessione, annoScorso)); }, 150);
    banco.misura(u"apertura del protocollo in ingresso"_s,
                 [&] { Catalogo::crea(sessione, u"frmProtRegistrazione"_s, {.operazione = u"IN"_s}, nullptr); });
    banco.misura(
        u"ricerca di una parola dell'oggetto in dieci anni"_s,
        [&] { mostra(sqlRicerca(sessione, u"IN"_s, {.oggetto = u"dilazione"_s})); }, 400);
    banco.misura(u"ricerca di un destinatario in dieci anni"_s,
                 [&] { mostra(sqlRicerca(sessione, u"OUT"_s, {.denominazione = u"rossi"_s})); });
    banco.misura(u"voci di un iscritto"_s, [&] {
        mostra(sqlRicerca(sessione, u"OUT"_s, {.destinazione = {u"A"_s, 7}}));
    });

    Voce voce = Voce::diOggi(sessione, u"OUT"_s);
    voce.note = u"Misura"_s;
    voce.argomenti = {1};
    voce.corrispondente = {u"A"_s, 1};
    // The highest number of the year before anything is saved. If it is 500, the clean-up deletes
    // from 501 on. A year without entries gives 0, and then all of that year's entries are ours.
    const int ultimo =
        banco.db.valore(u"SELECT MAX(id_prot) FROM prot_registrazione WHERE anno = ?"_s, voce.chiave.anno).toInt();
    const auto ripristina = [&] {
        for (const QString &tabella : {u"prot_reg_contenuti"_s, u"prot_registrazione"_s})
            banco.db.esegui(u"DELETE FROM %1 WHERE anno = ? AND id_prot > ?"_s.arg(tabella), voce.chiave.anno, ultimo);
    };
    // Runs on leaving the measurement, also when something below throws, so that the register
    // keeps none of these entries.
    const auto allaFine = qScopeGuard(ripristina);
    const auto salva = [&] {
        cDocumento documento(sessione, voce.chiave, voce.dt_protocollo, true);
        ControllaVoce(sessione, voce, {});
        salvaVoce(sessione, voce, documento, {});
    };
    // The entries of the repetition before are removed uncounted, and the clock is used so that
    // the disk's share counts.
    banco.misura(u"salvataggio di una voce"_s, salva, 20, {.orologio = true, .prima = ripristina});
    QList<Corrispondente> parti;
    // The first thousand serve the measurement below. The list is then extended to 27,000 for the
    // circular.
    for (int iscritto = 1; iscritto <= 1000; ++iscritto)
        parti << Corrispondente{u"A"_s, iscritto};
    banco.misura(u"inserimento multiplo di 1000 voci"_s, [&] { salvaVoceMultipla(sessione, voce, parti, {}); }, 400,
                 {.orologio = true, .prima = ripristina});

    // A circular to all members, registered one by one.
    for (int iscritto = 1001; iscritto <= 27'000; ++iscritto)
        parti << Corrispondente{u"A"_s, iscritto};
    // The clean-up runs before a repetition, not after it, so the last thousand entries are still
    // there and would be counted with the circular.
    ripristina();
    salvaVoceMultipla(sessione, voce, parti, {});
    mostra(sqlElenco(sessione, voce.chiave));
    banco.misura(
        u"apertura del protocollo in uscita, %1 voci"_s.arg(griglia.righe()),
        [&] { Catalogo::crea(sessione, u"frmProtRegistrazione"_s, {.operazione = u"OUT"_s}, nullptr); }, 200);
});
