/*
 * Declares the panel for the stamping settings, which takes a ParametriSegnatura in mostra() and
 * gives one back from segnatura(), and a helper that makes tick boxes exclude one another.
 */
#pragma once

#include "core/editor.h"
#include "protocol/service/stamp.h"

namespace Protocollo {

// How attachments are stamped.
class PannelloSegnatura : public QWidget
{
public:
    PannelloSegnatura(Finestra &finestra, Maschera &maschera);

    void mostra(const ParametriSegnatura &segnatura);
    ParametriSegnatura segnatura() const;

private:
    // The code of the ticked box, or an empty string.
    QString modo() const;
    void adatta();

    // A reference taken from the window, whose dialogue object must outlive the panel.
    Dialogo &m_dialogo;
    // Filled once in the constructor with the codes N, T and M.
    std::map<QString, CampoSpunta *> m_modi;
    // Created before the constructor's body runs, which restricts these boxes and lays them out.
    CampoTesto *m_x = conNome(u"mskPosX"_s, new CampoTesto(2));
    CampoTesto *m_y = conNome(u"mskPosY"_s, new CampoTesto(2));
    CampoLista *m_posizione = conNome(u"cmbPosSegnaturaPDF"_s, new CampoLista);
    CampoTesto *m_corpo = conNome(u"mskFontSize"_s, new CampoTesto(2));
    CampoTesto *m_aggiunta = conNome(u"mskSegnaturaDatiAgg"_s, new CampoTesto(1));
    CampoSpunta *m_sovrascrivi = conNome(u"chkSegnaturaPDFSovrascrivi"_s, new CampoSpunta(u"Sovrascrivi precedente"_s));
    CampoSpunta *m_eml = conNome(u"chkSegnaturaEML"_s, new CampoSpunta(u"Inserisci la segnatura sui file EML"_s));
};

// Ticking one takes the tick from the others; all may be without.
void alPiuUna(const std::vector<CampoSpunta *> &spunte);

} // namespace Protocollo
