#pragma once

#include "core/window.h"
#include "registers/checks/checks.h"

namespace Autocert {

// Enters a window that is built once under its two names.
template<class F> struct Gemelle
{
    Gemelle(const QString &perIscritti, const QString &perPraticanti)
    {
        for (const Registro *registro : {&iscritti(), &praticanti()}) {
            const auto crea = [registro](const Sessione &sessione, const Passaggio &apertura, QWidget *padre) {
                return new F(sessione, apertura, padre, *registro);
            };
            Catalogo::iscrivi(registro->praticanti ? perPraticanti : perIscritti, {registro->area, crea});
        }
    }
};

} // namespace Autocert
