#include "core/window.h"

Finestra::Finestra(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
    : QDialog(padre, Qt::Window | Qt::WindowTitleHint | Qt::WindowSystemMenuHint | Qt::WindowMinMaxButtonsHint
                         | Qt::WindowCloseButtonHint),
      m_esito(apertura),
      m_sessione(sessione),
      m_apertura(apertura)
{
    m_esito.confermato = false;
    if (!apertura.titolo.isEmpty())
        setWindowTitle(apertura.titolo);
}

void Finestra::setVisible(bool visibile)
{
    if (visibile && !testAttribute(Qt::WA_Resized))
        resize(sizeHint().boundedTo(screen()->availableSize()));
    QDialog::setVisible(visibile);
}

bool Finestra::tenta(const std::function<void()> &azione)
{
    try {
        azione();
        return true;
    } catch (const std::exception &errore) {
        segnalaErrore(dialogo(), errore, objectName());
        return false;
    }
}
