#pragma once

#include "core/tool_window.h"
#include "programs/ferrumac/replacement.h"

// Shows the replacement of the office program, which it then starts. It asks nothing.
class frmFerrumac : public FinestraDiServizio
{
public:
    explicit frmFerrumac(Dialogo &dialogo);

    void esegui(const Sostituzione &sostituzione);

private:
    QMenuBar *m_menu = new QMenuBar;
    Diario *m_log = new Diario(u"txtLog"_s);
};
