#pragma once

#include "core/session.h"
#include "platform/reports/report.h"

namespace Stampe {

// A report of the installation by its file name; names the file when there is none.
Report apriReport(const Sessione &sessione, const QString &file);

// Runs a report as the windows do: into a preview that stays open beside its window, or to a printer, the default one
// unless another is named.
void stampa(const Sessione &sessione, const Report &report, const QString &titolo, bool anteprima, QWidget *padre,
            const QString &stampante = {});

} // namespace Stampe
