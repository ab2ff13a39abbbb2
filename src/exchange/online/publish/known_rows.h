#pragma once

#include "exchange/online/link/remote_rows.h"

// What the service holds of a member as far as the register knows: the rows that were last sent to it, or fetched with
// a change of his. Each change keeps them as they were before it, so that a review can tell what he has changed from
// what the office has.
namespace Sorvane {

// By staging table, in its columns.
using RigheInLinea = std::vector<std::pair<QString, std::vector<Valori>>>;

// All inside the caller's transaction.
void annotaInLinea(const Sessione &sessione, int cdMatr, const RigheInLinea &righe);
// They go with a new change, and what was fetched takes their place. The further addresses of that are given the
// numbers that they have in the register by now.
void passaAllaVariazione(const Sessione &sessione, int cdMatr, int IdAggiornamento, const RigheInLinea &scaricate);

// What a review of a change has to know of a member besides it. The names of the columns are in lower case; a further
// address has its number in the register as "numero".
class NoteInLinea
{
public:
    NoteInLinea(Database &db, int cdMatr, int IdAggiornamento);

    bool presenti() const { return !m_righe.isEmpty(); } // else nothing was noted yet
    // The rows as the service had them before the change.
    std::vector<Valori> di(const QString &tabella) const { return m_righe.value(tabella); }

private:
    QHash<QString, std::vector<Valori>> m_righe;
};

} // namespace Sorvane
