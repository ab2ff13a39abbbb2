#pragma once

#include "platform/database/condition.h"

// What "registered", "suspended" and "cancelled" mean, on a joined row of stato_attuale. Searches, prints and the
// status engine share these, so that no two windows disagree about a member.
namespace Stato {

// The person picker leaves out the registrations that only old data hold.
enum class Motivi { Tutti, DiScelta };

Condizione iscritto(Motivi motivi = Motivi::Tutti);
Condizione sospeso();
Condizione iscrittoOSospeso(Motivi motivi = Motivi::Tutti);
Condizione cancellato();

// Has applied for the register and waits for the decision; on a row of ragioniere.
Condizione richiedente(bool elencoSpeciale);

// The day that lists show for an event of status_ragioniere: suspensions and cancellations have an effective date. From
// when it counts is for Storia to say.
QString decorrenza(const QString &tabella = u"status_ragioniere"_s);

// Storia::ultimo() in a query over many members: a value of the latest event of a kind that has taken effect by that
// day; without one, of all that have been decided. Value and kind are said of a row "evento".
QString ultimoEvento(const QString &valore, const QString &cdMatr, const QString &quale, QDate giorno = {});

// The application that led to an event: its row of tb_domande_rag. A protocol number may stand on several.
QString domanda(const QString &evento = u"status_ragioniere"_s);

} // namespace Stato
