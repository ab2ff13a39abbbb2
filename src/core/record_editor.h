#pragma once

#include "core/editor.h"

// A Maschera whose window turns from record to record: it locks the one that is in hand at the moment.
class MascheraSulRecord : public Maschera
{
public:
    using Blocco = std::function<DaBloccare(Modo)>;

    MascheraSulRecord(Finestra *finestra, Regole regole, Blocco blocco)
        : Maschera(finestra, std::move(regole)), m_daBloccare(std::move(blocco))
    {
    }

private:
    DaBloccare daBloccare(Modo modo) const override { return m_daBloccare(modo); }

    const Blocco m_daBloccare;
};
