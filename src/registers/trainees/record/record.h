#pragma once

#include "registers/trainees/dates/end_date.h"

// A trainee as his record window shows and saves him.
namespace Praticanti {

// What his events say of him.
struct Situazione
{
    QString stato; // in words
    bool accessoDiretto = false; // to the exam: he has no number, and his end date is typed
    bool praticaFinita = false;
    double giorniFormativi = 0;
};
// Picked for some other operation than looking at his record, he is described a little differently.
Situazione situazione(Database &db, const Record &praticante, bool perAltraOperazione = false);

// Writes the columns that the user changed, with all that follows: the dates of his registration event, the end of the
// traineeship, the due date of the next report.
Tirocinio::FineRicalcolata salvaScheda(const Sessione &sessione, Record &letto, QVariantMap cambiate);
// ... and columns that nothing follows from.
void salvaRecapiti(const Sessione &sessione, Record &letto, const QVariantMap &cambiate);

} // namespace Praticanti
