#pragma once

#include "core/session.h"

// The file name under which the database utility lists and restores a copy.
QString nomeBackup(const QString &postazione, const QString &applicazione, const QDateTime &momento);

// Where the file BackupAutomatico.txt lies beside the database folder, the first program of a day copies the database.
void copiaDelGiorno(const Sessione &sessione);
