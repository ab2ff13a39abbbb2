#pragma once

#include "core/open_register.h"
#include "core/workstation.h"

// Asks for the database until a good one is open; nothing when the user gives up, or another program takes over.
std::unique_ptr<RegistroAperto> apriRegistro(const QString &programma, Dialogo &dialogo);

// The program from its first moment to its end. Its name, the first argument, is the edition.
int avviaProgramma(const QStringList &argomenti);
