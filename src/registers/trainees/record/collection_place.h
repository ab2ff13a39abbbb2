#pragma once

#include "registers/common/places/places.h"

namespace Praticanti {

// A municipality as it was typed; or, when the collection service doesn't know it, the one the user picks instead.
inline QString comuneDiRiscossione(const Sessione &sessione, QWidget *padre, const QString &nome)
{
    const QString scelto = nome.isEmpty() ? nome : Luoghi::cercaComuneRiscossione(sessione, padre, nome).value_or(nome);
    return scelto.compare(nome, Qt::CaseInsensitive) == 0 ? nome : scelto;
}

} // namespace Praticanti
