#pragma once

#include "core/window.h"
#include "fees/files/flows/flow.h"
#include "ui/fields.h"

namespace Quote {

// "Versamento da correggere": settles one row of a flow, by a solution or by naming its payer.
class PannelloCorrezione
{
public:
    // The function hears which row has been corrected.
    PannelloCorrezione(Finestra &finestra, std::function<void(int)> corretta);
    Elemento contenuto() const;
    void MostraCorrezione(Flusso *flusso, int id); // no flow for no row

private:
    void conferma();
    void scegliAnagrafica();
    QString finestraDiScelta() const;
    void adatta() const;

    Finestra &m_finestra;
    const std::function<void(int)> m_corretta;
    Flusso *m_flusso = nullptr;
    int m_id = 0;
    QLabel *m_errore = conNome(u"lblErrore"_s, new Scritta);
    CampoTesto *m_anagrafica = conNome(u"txtAnagrafica"_s, new CampoTesto);
    CampoTesto *m_codiceFiscale = conNome(u"txtCodFisc"_s, new CampoTesto(16));
    CampoLista *m_classe = conNome(u"cmbClasse"_s, new CampoLista);
    CampoLista *m_soluzione = conNome(u"cmbSoluzione"_s, new CampoLista);
    CampoSpunta *m_tutti = conNome(
        u"chkTutti"_s, new CampoSpunta(u"Applica la stessa soluzione a &tutti i versamenti con uguale errore"_s));
    QPushButton *m_seleziona;
    QPushButton *m_conferma;
};

} // namespace Quote
