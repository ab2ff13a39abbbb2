/*
 * Lets long work show itself and be stopped through a callback set per thread with mostraCon.
 * prosegue stays silent until ritardo has run out, then creates the Spia once and asks it at
 * intervals; vaiA turns a False into an Interrotto.
 */
#include "platform/values/long_work.h"

namespace {

constexpr std::chrono::milliseconds traDueSguardi{50};

thread_local LavoroLungo::Accendi accendiSpia;
thread_local std::chrono::milliseconds ritardo;

} // namespace

void LavoroLungo::mostraCon(Accendi accendi, std::chrono::milliseconds dopo)
{
    accendiSpia = std::move(accendi);
    ritardo = dopo;
}

LavoroLungo::LavoroLungo(const QString &titolo, int totale) : m_titolo(titolo), m_totale(totale), m_sguardo(ritardo) { }

bool LavoroLungo::prosegue(int fatti)
{
    if (!accendiSpia || !m_sguardo.hasExpired())
        return true;
    if (!m_spia)
        m_spia = accendiSpia(m_titolo, m_totale);
    if (!m_spia(fatti))
        return false;
    // A ritardo below 50 ms shortens the interval too; at 0 every call asks.
    m_sguardo.setRemainingTime(std::min(ritardo, traDueSguardi));
    return true;
}

void LavoroLungo::vaiA(int fatti)
{
    if (!prosegue(fatti))
        throw Interrotto();
}
