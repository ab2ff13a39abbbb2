#include "core/application.h"

#include "core/window.h"
#include "ui/late_errors.h"
#include "ui/long_wait_window.h"
#include "ui/long_work_window.h"
#include "ui/style.h"

namespace {

// Qt's own dialogs take their dates, sizes and kinds of file from the system's locale, which Qt reads once. The
// programs that we start keep the user's.
int &inItaliano(int &argc)
{
    const QByteArray suo = qgetenv("LC_ALL");
    qputenv("LC_ALL", "it_IT.UTF-8");
    QLocale::system();
    suo.isEmpty() ? qunsetenv("LC_ALL") : qputenv("LC_ALL", suo);
    return argc;
}

// The access key of a button that is switched off: Qt would type its letter into the box that has the focus, or choose
// a list's item by it.
bool scorciatoiaPersa(const QObject *destinatario, const QEvent *evento)
{
    if (evento->type() != QEvent::KeyPress)
        return false;
    const auto *tasto = static_cast<const QKeyEvent *>(evento);
    return tasto->modifiers() == Qt::AltModifier && !tasto->text().isEmpty() && tasto->text().front().isPrint()
           && (destinatario->property("readOnly").isValid() || destinatario->inherits("QComboBox"));
}

} // namespace

Applicazione::Applicazione(int &argc, char **argv) : QApplication(inItaliano(argc), argv)
{
    impostaStile(*this, Cartelle::di({}).dati);
    FinestraDiAttesa::mostraSeChiesta();
    LavoroLungo::mostraCon(finestraDelLavoro);
    if (platformName() != u"offscreen")
        AttesaLunga::mostraCon(FinestraDiAttesa::apri);
    ErroriTardivi::ascolta([this](const std::exception &errore) { segnala(errore); });
}

bool Applicazione::notify(QObject *destinatario, QEvent *evento)
{
    if (const QEvent::Type tipo = evento->type();
        tipo == QEvent::ShortcutOverride || tipo == QEvent::KeyPress || tipo == QEvent::MouseButtonPress)
        AttesaLunga::nuovaAzione();
    if (scorciatoiaPersa(destinatario, evento))
        return true;
    try {
        return QApplication::notify(destinatario, evento);
    } catch (const std::exception &errore) {
        segnala(errore);
        return true;
    }
}

// Later, since no box can open in the middle of painting; and once, since closing the box paints again.
void Applicazione::segnala(const std::exception &errore)
{
    const QString testo = QString::fromUtf8(errore.what());
    qWarning().noquote() << testo;
    if (m_segnala || (testo == m_ultimo && !m_dallUltimo.hasExpired(2000)))
        return;
    m_segnala = true;
    m_ultimo = testo;
    QTimer::singleShot(0, this, [this, lanciato = std::current_exception()] {
        const auto rilancia = [&] { std::rethrow_exception(lanciato); };
        DialogoUtente dialogo;
        try {
            if (auto *finestra = dynamic_cast<Finestra *>(activeWindow()))
                finestra->tenta(rilancia);
            else
                rilancia();
        } catch (const std::exception &errore) {
            segnalaErrore(dialogo, errore, applicationName());
        }
        m_dallUltimo.start();
        m_segnala = false;
    });
}
