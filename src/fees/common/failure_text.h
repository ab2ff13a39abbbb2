#pragma once

#include "platform/database/errors.h"

namespace Quote {

// The opening words, the database's error number where there is one, and the description on a line of its own.
inline QString testoErrore(const QString &inizio, const std::exception &errore)
{
    const auto *numerato = dynamic_cast<const ErroreDatabase *>(&errore);
    return inizio + (numerato ? QString::number(numerato->numero()) : QString()) + u'\n'
           + QString::fromUtf8(errore.what());
}

} // namespace Quote
