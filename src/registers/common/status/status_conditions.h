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

// Joins an event to the application that led to it; one protocol number may stand on several.
inline const QString domandaDellEvento = u"tb_domande_rag.nr_protocollo = status_ragioniere.nr_protocollo "
                                         "AND tb_domande_rag.dt_protocollo IS status_ragioniere.dt_protocollo "
                                         "AND tb_domande_rag.cd_mot_domanda = status_ragioniere.cd_evento "
                                         "AND tb_domande_rag.cd_tipo_domanda = status_ragioniere.cd_tip_evento "
                                         "AND tb_domande_rag.cd_mot_evento = status_ragioniere.cd_mot_evento "
                                         "AND tb_domande_rag.cd_matr = status_ragioniere.cd_matr"_s;

} // namespace Stato
