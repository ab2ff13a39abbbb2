#pragma once

#include "core/session.h"

// The end of a traineeship as the register keeps it (dt_fine_pratica). It is written only when it has changed; one that
// can't be computed stays as it is.
namespace Tirocinio {

struct FineRicalcolata
{
    QDate data; // as it is stored now
    QStringList avvisi = {}; // who has a new one
    QStringList errori = {}; // who ends before he begins

    void riferisci(Dialogo &dialogo) const; // once the transaction is over
};

// For a write's own transaction: computes and stores, and says nothing.
FineRicalcolata ricalcolaFinePratica(const Sessione &sessione, int cdMatr);
// The same by itself, and tells the user.
QDate DataFinePratica(const Sessione &sessione, int cdMatr);
// ... for all who have no qualification, passed exam or completed traineeship. An error goes to the log.
void CalcolaFinePratica(const Sessione &sessione);

} // namespace Tirocinio
