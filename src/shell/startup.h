#pragma once

#include "core/open_register.h"
#include "core/workstation.h"

// The program from its first moment to its end. Its name, the first argument, is the edition.
int avviaProgramma(const QStringList &argomenti);
