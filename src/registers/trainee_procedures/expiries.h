#pragma once

#include "core/session.h"

// Trainees on whom the office has to decide: what is said at the start, and the cancellation of all whose certificate
// of completed traineeship (CCT) is five years old.
namespace ScadenzePrat {

struct CertificatiScaduti
{
    QString testo; // a line for each, and for the traineeships that have ended or are about to
    int quanti = 0;
};
CertificatiScaduti PraticantiCCTScaduto(const Sessione &sessione);
// Those whose certificate has expired and, if the setting says so, who has ended and sits no exam, as rows:
// dt_fine_pratica, ds_cognome, ds_nome, motivo.
Condizione daCancellare(const Sessione &sessione);
// All or none. Returns the log, a line for each.
QStringList cancellaScaduti(const Sessione &sessione, QDate delibera);
void CancellaPraticantiCCTScaduto(const Sessione &sessione); // the same, with its questions

QString AvvisoInterruzioniPratica(const Sessione &sessione);
QString AvvisoLaureaPraticanti(const Sessione &sessione);
QString AvvisoScadenzaPraticanti(const Sessione &sessione);

} // namespace ScadenzePrat
