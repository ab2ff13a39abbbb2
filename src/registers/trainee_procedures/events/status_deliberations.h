#pragma once

#include "registers/trainees/dates/end_date.h"

// The council's decisions that change the course of a traineeship. Each is one transaction, with the dates that follow.
namespace EventiPrat {

struct Delibera
{
    QString operazione; // of the decisions in core/operations.h
    int cdMatr = 0;
    QDate data = {};
    QDate dal = {};
    QDate al = {};
    QString motivo = {}; // of an interruption: 01, 02, 03, or 09 with the note
    QString nota = {};
    QString giustificato = {}; // S, N or nothing
    double giorni = 0;
};

const std::vector<std::pair<QString, QString>> &motiviInterruzione(); // captions and codes
// The months that the law allows an interruption, when this one exceeds them; else 0.
int mesiSuperati(const Delibera &interruzione);
int mesiConsentiti(const QString &giustificato); // 0 when it doesn't say

// Who is cancelled has no traineeship to decide on, and who has ended it nothing to interrupt.
void esigiInCorso(Database &db, int cdMatr, const QString &operazione);
// The interruption or suspension that the operation would end; refuses when none is open.
Record pausaAperta(const Sessione &sessione, int cdMatr, const QString &operazione);
// Before a resumption is deleted: what it ended has its own end again, or none.
void riapriPausa(const Sessione &sessione, const Record &ripresa);

Tirocinio::FineRicalcolata registra(const Sessione &sessione, const Delibera &delibera);

// What was decided, from its event; nothing for an event that can't be corrected.
std::optional<Delibera> deliberaDi(const Record &evento);
// The event, its application, and the current state while it is still this event's.
Tirocinio::FineRicalcolata correggi(const Sessione &sessione, qint64 evento, const Delibera &nuova);

// The end of the traineeship, then the next report's due date: in the transaction of every change of his events.
Tirocinio::FineRicalcolata ricalcolaDate(const Sessione &sessione, int cdMatr);

} // namespace EventiPrat
