#pragma once

#include "ui/dialogue.h"

// Asks where the register database is and why the question comes up; an empty path when the user gave up.
QString chiediDatabase(Dialogo &dialogo, const QString &percorso, const QString &motivo);
