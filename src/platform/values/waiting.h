#pragma once

#include "platform/values/long_work.h"

#include <QAbstractEventDispatcher>

#include <future>

// A wait outside the event loop is announced like its own: who keeps others waiting lets them go on first.
inline void annunciaAttesa()
{
    if (QAbstractEventDispatcher *eventi = QAbstractEventDispatcher::instance())
        emit eventi->aboutToBlock();
}

// Waits for another thread's work as a LavoroLungo. False when the limit has passed, or the user waits no longer: that
// work then goes on alone, so it must own all that it touches.
template<class T>
bool arrivaInTempo(const std::future<T> &esito, const QString &titolo, QDeadlineTimer limite = QDeadlineTimer::Forever)
{
    annunciaAttesa();
    LavoroLungo attesa(titolo);
    while (esito.wait_for(std::chrono::milliseconds(20)) != std::future_status::ready) {
        if (limite.hasExpired() || !attesa.prosegue())
            return false;
    }
    return true;
}
