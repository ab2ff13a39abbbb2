#pragma once

#include "platform/values/long_work.h"

// While he is there, every LavoroLungo of this thread is stopped as soon as it shows.
class UtenteImpaziente
{
public:
    UtenteImpaziente()
    {
        LavoroLungo::mostraCon([](const QString &, int) { return [](int) { return false; }; }, {});
    }
    UtenteImpaziente(const UtenteImpaziente &) = delete;
    ~UtenteImpaziente() { LavoroLungo::mostraCon({}); }
};
