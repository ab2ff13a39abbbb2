#include "core/application.h"

#include "core/window.h"
#include "ui/long_work_window.h"
#include "ui/style.h"

Applicazione::Applicazione(int &argc, char **argv) : QApplication(argc, argv)
{
    impostaStile(*this, Cartelle::di({}).dati);
    LavoroLungo::mostraCon(finestraDelLavoro);
}

bool Applicazione::notify(QObject *destinatario, QEvent *evento)
{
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
