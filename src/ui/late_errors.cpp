/*
 * Keeps one listener for the whole program: a later registration replaces the earlier one, and an
 * empty function brings logging back.
 */
#include "ui/late_errors.h"

namespace {

std::function<void(const std::exception &)> ascoltatore;

} // namespace

void ErroriTardivi::segnala(const std::exception &errore)
{
    if (ascoltatore)
        ascoltatore(errore);
    else
        qWarning().noquote() << errore.what();
}

void ErroriTardivi::ascolta(std::function<void(const std::exception &)> chi)
{
    ascoltatore = std::move(chi);
}
