/*
 * Runs the checks in a fixed order and gathers their faults in one list. Each check adds its own
 * through guasto; an exception becomes one more fault, named after the check that threw. stabile
 * runs the rebuild check alone. The list belongs to the object and is not emptied between calls,
 * so a second call on the same object also returns the faults of the first.
 */
#include "checks.h"

namespace Anni {

Guasti Controlli::tutti()
{
    // The word is needed only when a check throws: "money" then gives the fault "money-throws".
    for (const auto &[nome, controllo] : std::initializer_list<std::pair<const char *, void (Controlli::*)()>>{
             {"states", &Controlli::stati},
             {"numbers", &Controlli::numeri},
             {"lists", &Controlli::elenchi},
             {"statistics", &Controlli::statistiche},
             {"certificates", &Controlli::certificati},
             {"trainees", &Controlli::praticanti},
             {"supervisors", &Controlli::professionisti},
             {"money", &Controlli::soldi},
             {"collection-files", &Controlli::incassi},
             {"receipts", &Controlli::ricevute},
             {"defaulters", &Controlli::morosi},
             {"orphans", &Controlli::orfani},
             {"protocol", &Controlli::protocollo},
             {"protocol-changes", &Controlli::modificheProtocollo},
             {"pending", &Controlli::domanda},
             {"seniority", &Controlli::anzianita},
             {"letters", &Controlli::scritti},
             {"groups", &Controlli::gruppi},
             {"survey", &Controlli::rilevazione},
             {"discipline", &Controlli::disciplina},
             {"addresses", &Controlli::indirizzi},
             {"windows", &Controlli::finestre},
             {"changes", &Controlli::variazioni},
             {"index", &Controlli::indice},
             {"online", &Controlli::inLinea},
             {"applications", &Controlli::domande},
             {"trainee-dates", &Controlli::datePraticanti},
             {"letter-text", &Controlli::lettere},
             {"labels", &Controlli::etichette},
             {"unload", &Controlli::scarico},
             {"web-file", &Controlli::pubblicati},
             {"tax-registry", &Controlli::tributi},
             {"practising", &Controlli::esercenti},
             {"rebuild", &Controlli::ricostruzione},
         }) {
        // Inside the loop, so that a check that throws ends only itself: the faults it had already
        // noted stay, and the next check runs.
        try {
            (this->*controllo)();
        } catch (const std::exception &errore) {
            // No person is named, as the exception does not tell whose data it met.
            guasto(QString::fromLatin1(nome) + u"-throws"_s, {}, QString::fromUtf8(errore.what()).simplified());
        }
    }
    return m_guasti;
}

Guasti Controlli::stabile()
{
    ricostruzione();
    return m_guasti;
}

} // namespace Anni
