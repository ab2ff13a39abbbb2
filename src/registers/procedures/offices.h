#pragma once

#include "core/session.h"
#include "platform/database/database.h"

// Council offices of the members (tb_cariche). They are events too, but leave the status alone. One ends on its last
// day, or when its holder leaves the registers.
namespace Cariche {

// Those of a member, newest first: row, text, start, end.
inline const QString elenco = u"SELECT s.rowid AS riga, c.ds_tip_evento, s.* "
                              "FROM status_ragioniere s JOIN tb_cariche c USING (cd_tip_evento) "
                              "WHERE s.cd_matr = ? AND s.cd_evento = 'CS' ORDER BY s.dt_evento DESC, riga DESC"_s;

// Both keep the office that the member holds today in his record, and who signs for the college in the college record.
qint64 assegna(const Sessione &sessione, int cdMatr, const QString &carica, QDate dal, QDate al);
void elimina(const Sessione &sessione, const Record &elencata);

// The same after he has been registered or cancelled.
void dopoUnEvento(const Sessione &sessione, int cdMatr);
// The same for all, where time has changed something since that day. Without one, who signs goes only to a successor
// who was entered ahead and never followed.
void aggiorna(const Sessione &sessione, QDate ultimoGiorno);
// Then the office is asked about who still signs though his term is long over: it may have chosen him by hand.
void confermaFirmatari(const Sessione &sessione);

} // namespace Cariche
