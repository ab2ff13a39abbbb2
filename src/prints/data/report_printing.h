#pragma once

#include "core/session.h"
#include "platform/reports/report.h"

namespace Stampe {

// A report of the installation by its file name, with the day as its formula Oggi; names the file when there is none.
Report apriReport(const Sessione &sessione, const QString &file);
// The same for people of a class, read from their own table. Where it has such formulas, it gets the order's name as
// Intestazione, their registration number as Numero, and on one line each IndirizzoStudio, IndirizzoResidenza,
// IndirizzoDomicilio and IndirizzoScelto: the one of these that they have chosen for their post, with TelefonoScelto.
Report apriElenco(const Sessione &sessione, const QString &file, QStringView classe);

// Runs a report as the windows do: into a preview that stays open beside its window, or to a printer, the default one
// unless another is named.
void stampa(const Sessione &sessione, const Report &report, const QString &titolo, bool anteprima, QWidget *padre,
            const QString &stampante = {});

} // namespace Stampe
