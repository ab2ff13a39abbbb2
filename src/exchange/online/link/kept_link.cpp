#include "exchange/online/link/kept_link.h"

namespace Sorvane {

namespace {

// Routers forget an idle connection without a word, and we would wait minutes for its answer.
constexpr int secondiDiRiposo = 120;

} // namespace

const clsSorvane &Collegamento::apri()
{
    m_usato = m_sessione.dialogo.adesso();
    return m_servizio.emplace(m_sessione);
}

void Collegamento::usa(const std::function<void(const clsSorvane &)> &lavoro)
{
    const QDateTime adesso = m_sessione.dialogo.adesso();
    if (!m_servizio || qAbs(std::exchange(m_usato, adesso).secsTo(adesso)) > secondiDiRiposo)
        return lavoro(apri());
    try {
        lavoro(*m_servizio);
    } catch (const ErroreDatabase &) {
        lavoro(apri());
    }
}

} // namespace Sorvane
