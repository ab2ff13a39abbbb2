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
    const bool apre = visibile && isHidden();
    const QString posto = u"Finestre/"_s + objectName();
    // The screen must also take the title bar and the frame.
    const QRect schermo = screen()->availableGeometry();
    constexpr QSize cornice(16, 48);
    if (apre && !testAttribute(Qt::WA_Resized))
        resize(sizeHint().boundedTo(schermo.size() - cornice));
    // Centred, a tall window would hide its title bar above the screen.
    if (apre && !restoreGeometry(QSettings().value(posto).toByteArray())
        && schermo.height() - height() < 2 * cornice.height())
        setGeometry({schermo.topLeft() + QPoint((schermo.width() - width()) / 2, cornice.height() * 2 / 3), size()});
    else if (!visibile && isVisible() && size() != m_dimensione)
        QSettings().setValue(posto, saveGeometry());
    QDialog::setVisible(visibile);
    if (apre)
        m_dimensione = size();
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
