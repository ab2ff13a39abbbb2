#pragma once

#include "exchange/online/link/service.h"

namespace Sorvane {

// The link of a window whose user gives one outcome after the other: logging in takes longer than all the rest.
class Collegamento
{
public:
    explicit Collegamento(const Sessione &sessione) : m_sessione(sessione) { }

    const clsSorvane &apri(); // anew; refuses as clsSorvane does
    // Only for work that may be done twice: if the kept link has died meanwhile, it is done again on a new one.
    void usa(const std::function<void(const clsSorvane &)> &lavoro);

private:
    const Sessione &m_sessione;
    std::optional<clsSorvane> m_servizio;
    QDateTime m_usato;
};

} // namespace Sorvane
