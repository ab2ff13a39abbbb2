#pragma once

#include "shell/remedies.h"

// Asks where the register database is and why the question comes up; an empty path when the user gave up.
// With a remedy he may also choose that; once it has helped, the path is the old one.
QString chiediDatabase(Dialogo &dialogo, const QString &percorso, const QString &motivo,
                       const std::optional<Rimedio> &rimedio = {});
