#pragma once

#include "core/window.h"
#include "exchange/unload/unload.h"
#include "platform/values/long_work.h"
#include "ui/progress.h"

#include <QScopedValueRollback>

// A window that writes a file: meanwhile it shows how far it is, can be stopped, and neither closes nor starts again.
class FinestraEsportazione : public Finestra
{
public:
    using Finestra::Finestra;

protected:
    bool puoChiudere() override { return !m_inCorso; }

    // Hands the work a Scarico::Progresso, and returns what it returns, unless it was stopped.
    template<class Lavoro> auto conAvanzamento(Lavoro lavoro)
    {
        proseguiSe(!m_inCorso);
        const QScopedValueRollback inCorso(m_inCorso, true);
        const Clessidra clessidra;
        Avanzamento avanzamento(windowTitle().simplified(), 100, this);
        // The last tenth is for closing the file.
        auto esito = lavoro([&](int fatte, int tutte) { return avanzamento.vaiA(90 * fatte / tutte); });
        if (!esito)
            throw Interrotto();
        return esito;
    }

private:
    bool m_inCorso = false;
};
