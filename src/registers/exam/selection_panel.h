#pragma once

#include "core/editor.h"

// Chooses an exam's candidates by the end of their traineeship, and enrols them.
class PannelloSelezione : public QGroupBox
{
public:
    PannelloSelezione(Finestra &finestra, std::function<void()> quandoElabora);
    void elabora(int esame); // asks first

private:
    Finestra &m_finestra;
    CampoData *m_dal = conNome(u"txtFinePraticaDal"_s, new CampoData);
    CampoData *m_al = conNome(u"txtFinePraticaAl"_s, new CampoData);
    CampoData *m_invito = conNome(u"txtDataInvito"_s, new CampoData);
    CampoData *m_escludiDal = conNome(u"txtEscludiDal"_s, new CampoData);
    CampoData *m_escludiAl = conNome(u"txtEscludiAl"_s, new CampoData);
    QCheckBox *m_esterni = conNome(u"chkEsterni"_s, new QCheckBox(u"Includi Esterni"_s));
    std::vector<QCheckBox *> m_semestri;
};
