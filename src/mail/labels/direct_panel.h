#pragma once

#include "core/window.h"
#include "mail/labels/output/direct_print.h"
#include "ui/fields.h"

namespace Etichette {

// The printer for labels that don't go through the word processor's window, and the print on continuous forms.
class PannelloDiretta
{
public:
    PannelloDiretta(Finestra &finestra, const QString &tipoPosta);

    Elemento contenuto(bool protocollo); // hidden where the office has no use for it
    QString stampante() const { return m_stampanti->currentText(); }
    bool subito() const { return m_subito->isChecked(); }

private:
    FiltroDiretta filtro() const;
    void conta() const;
    void stampa() const;

    Finestra &m_finestra;
    const QString m_tipoPosta;
    CampoSpunta *m_subito =
        conNome(u"chkStampaDiretta"_s, new CampoSpunta(u"Abilita la stampa diretta alla stampante"_s));
    CampoLista *m_stampanti = conNome(u"cmbStampanti"_s, new CampoLista);
    CampoLista *m_filtro;
    CampoTesto *m_dalCap = conNome(u"txtCap0"_s, new CampoTesto(5));
    CampoTesto *m_alCap = conNome(u"txtCap1"_s, new CampoTesto(5));
};

} // namespace Etichette
