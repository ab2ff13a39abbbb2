#pragma once

#include "core/session.h"

// What keeps a trainee's applications, his events, stato_attuale_prat and cd_stato_corr together. All of it runs in
// the caller's transaction.
namespace EventiPrat {

// The protocol numbers that nobody types: day of the year and time. A used one gives way to that of the next second.
class Protocolli
{
public:
    explicit Protocolli(const Sessione &sessione) : m_db(sessione.db), m_istante(sessione.dialogo.adesso()) { }
    QString prossimo();

private:
    Database &m_db;
    QDateTime m_istante;
};

struct Evento
{
    QString tipo;
    QString motivo;
    QVariantMap colonne; // the others of status_praticante
};

qint64 aggiungiDomanda(Database &db, int cdMatr, QVariantMap colonne); // returns its row
void aggiungi(Database &db, int cdMatr, Evento evento); // with his next number
// The same for an event that becomes his state from that day on.
void aggiungiStato(const Sessione &sessione, int cdMatr, const Evento &evento, QDate dal);
// After a deletion or a resumption: the latest event that is neither a report nor recognised days is his state; but who
// has resumed from one pause is still in another that lasts.
void ricostruisciStato(const Sessione &sessione, int cdMatr);
// His rows of a table become 1, 2, 3 ... in the order of their numbers.
void rinumera(Database &db, const QString &tabella, const QString &numero, int cdMatr);

Record leggi(Database &db, int cdMatr, qint64 riga); // with "riga"; refuses when it is gone

} // namespace EventiPrat
