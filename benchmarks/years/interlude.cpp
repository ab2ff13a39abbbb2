/*
 * Counts the statements that SQLite is about to run outside a transaction and calls a function
 * before the chosen one, or in the destructor if that statement never came.
 */
#include "interlude.h"

#include "platform/database/database.h"

#include <sqlite3.h>

namespace Anni {

Intermezzo::Intermezzo(Database &db, int istruzione, std::function<void()> cosa)
    : m_db(db), m_mancano(istruzione), m_cosa(std::move(cosa))
{
    sqlite3_trace_v2(db.maniglia(), SQLITE_TRACE_STMT, osserva, this);
}

Intermezzo::~Intermezzo()
{
    sqlite3_trace_v2(m_db.maniglia(), 0, nullptr, nullptr);
    accadi();
}

void Intermezzo::accadi()
{
    // Emptied before the call: the statements that cosa itself runs on this connection come back
    // to osserva, and the destructor calls again.
    if (const auto cosa = std::exchange(m_cosa, {}))
        cosa();
}

int Intermezzo::osserva(unsigned, void *questo, void *, void *)
{
    auto *intermezzo = static_cast<Intermezzo *>(questo);
    sqlite3 *motore = intermezzo->m_db.maniglia();
    const bool libero = sqlite3_get_autocommit(motore) && sqlite3_txn_state(motore, nullptr) == SQLITE_TXN_NONE;
    if (libero && --intermezzo->m_mancano == 0)
        intermezzo->accadi();
    return 0;
}

} // namespace Anni
