#include "exchange/online/window/run_panel.h"

#include "core/operations.h"

namespace Sorvane {

PannelloSincronizzazione::PannelloSincronizzazione(Finestra &finestra)
    : m_finestra(finestra), m_interrompi(finestra.pulsante(u"cmdBreak"_s, u"Interrompi"_s, [this] { interrompi(); }))
{
    m_messaggi->setReadOnly(true);
    m_esportazione->setWordWrap(true); // a long name must not widen the window
    disponi(this, Colonna{m_importazione, m_esportazione, m_messaggi, Fila{Spazio{}, m_interrompi}});
}

void PannelloSincronizzazione::inizia()
{
    m_interrotto = false;
    m_importazione->hide();
    m_esportazione->hide();
    m_messaggi->clear();
    m_interrompi->setEnabled(true);
    m_interrompi->setFocus();
    m_dipinto.invalidate();
}

void PannelloSincronizzazione::interrompi()
{
    m_interrotto = true;
    m_interrompi->setEnabled(false);
}

bool PannelloSincronizzazione::mostraElenco(const QString &titolo, const QString &testo)
{
    Catalogo::apri(m_finestra.sessione(), u"frmTextBox"_s,
                   {.operazione = Operazioni::SolaLettura, .titolo = titolo, .testo = testo}, &m_finestra);
    return true;
}

// Painting for every record would take longer than sending it.
void PannelloSincronizzazione::mostra(QLabel *scritta, const QString &testo)
{
    scritta->setText(testo);
    scritta->show();
    if (m_dipinto.isValid() && !m_dipinto.hasExpired(50))
        return;
    QCoreApplication::processEvents();
    m_dipinto.start();
}

} // namespace Sorvane
