#pragma once

#include "registers/trainees/dates/end_date.h"

// A trainee's events as the office reads them, and their deletion.
namespace EventiPrat {

Condizione storico(int cdMatr); // latest first, with "riga" and the motive's text
QString descrizione(const Record &evento); // of such a row

// Not the first one, nor a registration or what other procedures have written.
bool eliminabile(const Record &evento);
// With its application; the others close up, and the state is again that of the latest.
Tirocinio::FineRicalcolata elimina(const Sessione &sessione, const Record &mostrato);

} // namespace EventiPrat
