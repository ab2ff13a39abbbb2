#pragma once

#include "platform/values/long_work.h"

// While he is there, every LavoroLungo of this thread is stopped as soon as it shows, or has done that many steps.
class UtenteImpaziente
{
public:
    explicit UtenteImpaziente(int passi = 0)
    {
        LavoroLungo::mostraCon([passi](const QString &, int) { return [passi](int fatti) { return fatti < passi; }; },
                               {});
    }
    UtenteImpaziente(const UtenteImpaziente &) = delete;
    ~UtenteImpaziente() { LavoroLungo::mostraCon({}); }
};
