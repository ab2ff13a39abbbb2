#pragma once

#include "core/editor.h"

// The boxes from which "Convalida" builds the text of a recognition, into the field that keeps it.
class PannelloRiconoscimento : public QGroupBox
{
public:
    PannelloRiconoscimento(Finestra &finestra, Maschera &maschera, Campo *testo);
    void mostra(const QString &testo);

private:
    void convalida();

    Campo *m_testo;
    CampoData *m_data = conNome(u"txtDataR"_s, new CampoData);
    CampoLista *m_causale = conNome(u"cmbCausaleRR"_s, new CampoLista);
    std::array<QCheckBox *, 3> m_spunte; // grey until somebody has said yes or no
};
