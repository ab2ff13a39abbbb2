/*
 * Times the data behind the prints: the qStampa table, the print row of one member, and ten years
 * of defaulters, whose reading is then compared with the bare engine on the same connection and
 * statement.
 */
#include "bare_engine.h"
#include "benchmark.h"
#include "prints/data/defaulters.h"
#include "prints/data/member_row.h"
#include "prints/data/print_table.h"

static const Misurazione datiDiStampa(u"stampe", [](Banco &banco) {
    banco.misura(
        u"qStampa di tutto l'albo, oscurata e completata"_s,
        [&] { Stampe::creaQStampa(banco.sessione, {.situazione = {u"IS-SO-CA"_s}, .profilo = 1}); }, 3000);
    // Counts up through the runs, so that each asks for another key than the last: 1, 2, and 0 at
    // the 30,000th.
    int chiave = 0;
    banco.misura(
        u"riga di stampa di un iscritto"_s,
        [&] { Stampe::SQLProfessionista(banco.sessione).riga(banco.db, ++chiave % 30000); }, 5);

    const Condizione morosi = Stampe::SQLStampaMorosi(banco.sessione, {.soloMorosi = true});
    const auto leggi = [&] {
        for (const Riga &riga : banco.db.righe(morosi.testo, morosi.valori))
            Record{riga};
    };
    banco.misura(u"morosi di dieci anni"_s, leggi);
    banco.confronta(u"gli stessi, contro la loro istruzione"_s, leggi,
                    [&] { soloMotore(banco.db.maniglia(), morosi); });
});
