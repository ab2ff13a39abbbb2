#pragma once

#include "registers/discipline/procedure_form.h"

namespace Procedimenti {

// What frmDisciplinare is when it is handed a ProcedimentoMorosi: one form, filled in once for them all.
class FinestraMorosi : public Finestra
{
public:
    FinestraMorosi(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);

private:
    void salva();

    CampiTabella m_campi;
    Maschera m_maschera;
    Dettaglio m_dettaglio;
};

} // namespace Procedimenti
