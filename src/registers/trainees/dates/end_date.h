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

// As it would be stored now, for who only looks.
QDate finePratica(const Sessione &sessione, int cdMatr);
// For a write's own transaction: computes and stores, and says nothing.
FineRicalcolata ricalcolaFinePratica(const Sessione &sessione, int cdMatr);
// The same for some trainees: mostly for those without a qualification, a passed exam or a completed traineeship. Whose
// end can't be computed is in the error log.
inline const Condizione inCorso{
    u"COALESCE(cd_abilitazione, 0) = 0 AND NOT fl_esito_esame AND NOT fl_compiuto_tirocinio"_s, {}};
FineRicalcolata ricalcolaFini(const Sessione &sessione, const Condizione &quali = inCorso);
// ... and tells the user. An error goes to the log.
void CalcolaFinePratica(const Sessione &sessione);

} // namespace Tirocinio
