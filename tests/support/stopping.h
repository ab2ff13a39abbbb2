#pragma once

#include "platform/values/long_work.h"

#include <QScopeGuard>

// While the result lives, the user stops every LavoroLungo as soon as it has done that much.
[[nodiscard]] inline auto fermaAl(int passo)
{
    LavoroLungo::mostraCon([passo](const QString &, int) { return [passo](int fatti) { return fatti < passo; }; }, {});
    return qScopeGuard([] { LavoroLungo::mostraCon({}); });
}
