/*
 * Times the communications that are drawn from the whole register: the file for the tax registry,
 * the RegIndE file and the quarterly statistics. They work on the same database one after the
 * other, and the files go to a temporary folder. The second RegIndE measurement builds on what the
 * first has left in the database, so their order matters.
 */
#include "benchmark.h"
#include "national/communications/reginde.h"
#include "national/communications/survey.h"
#include "national/tax_registry/communication_file.h"
#include "national/tax_registry/selection.h"
#include "platform/values/files.h"

static const Misurazione nazionali(u"nazionali", [](Banco &banco) {
    const Sessione &sessione = banco.sessione;
    const QTemporaryDir cartella;
    banco.misura(
        u"comunicazione all'Anagrafe Tributaria"_s,
        [&] {
            using namespace AnagrafeTributaria;
            const Opzioni opzioni{.anno = 2025, .modo = ModoEsercizio::SoloNote, .incompatibilita = true};
            // The selection comes first, with the same options as the file that is then made from
            // it.
            seleziona(sessione, opzioni);
            scriviFile(cartella.filePath(u"AnaTrib.txt"_s), comunicazione(sessione, opzioni));
        },
        3000);

    const auto svuota = [&] { banco.db.esegui(u"DELETE FROM ComunicazioniAnagrafiche"_s); };
    const auto comunica = [&](bool intero) {
        RegIndE::Comunicazione(sessione, {.interoAlbo = intero, .elencoSpeciale = true})
            .salva(cartella.filePath(u"RegIndE.xml"_s));
    };
    // Emptied before each run, or the later runs would find the members already communicated.
    banco.misura(u"RegIndE: intero albo, con la convalida"_s, [&] { comunica(true); }, 4000, {.prima = svuota});
    banco.misura(
        u"RegIndE: aggiornamento senza modifiche"_s,
        [&] {
            // With nothing to send, a refusal is the right end. If the call gets through there
            // were changes, and the time would be that of other work, so it fails.
            try {
                comunica(false);
            } catch (const Rifiuto &) {
                return;
            }
            throw Errore(u"Il RegIndE ha trovato modifiche."_s);
        },
        1500);
    svuota();

    banco.misura(
        u"rilevazione statistica del primo trimestre"_s,
        [&] {
            Rilevazione::elabora(sessione, {.dal = {2025, 1, 1}, .al = {2025, 3, 31}});
        },
        1000);
});
