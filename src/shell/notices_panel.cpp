#include "shell/notices_panel.h"

#include "core/notices.h"
#include "ui/layout.h"

#include <QWindow>

namespace {

// What was said at the start would tell the user all day to do what he has done: it is gathered again when he comes
// back from work on the register, or on another day.
class Bacheca : public QPlainTextEdit
{
public:
    explicit Bacheca(const Sessione &sessione) : m_sessione(sessione)
    {
        raccogli();
        mostra();
        connect(qApp, &QGuiApplication::focusWindowChanged, this, [this] {
            if (isActiveWindow() && (m_modifiche != modifiche() || m_giorno != m_sessione.dialogo.oggi()))
                raccogli();
            mostra();
        });
    }

private:
    qint64 modifiche() const { return m_sessione.db.valore(u"SELECT total_changes()"_s).toLongLong(); }

    void raccogli()
    {
        m_raccolti = Avvisi::raccogli(m_sessione);
        m_modifiche = modifiche();
        m_giorno = m_sessione.dialogo.oggi();
    }

    // With those that have come up during the day.
    void mostra()
    {
        const QString tutti = QString(m_raccolti + u"\n\n"_s + m_sessione.dialogo.avvisi().join(u'\n')).trimmed();
        const QString testo = tutti.isEmpty() ? u"Nessun avviso per oggi."_s : tutti;
        if (toPlainText() != testo)
            setPlainText(testo);
    }

    const Sessione &m_sessione;
    QString m_raccolti;
    qint64 m_modifiche = 0;
    QDate m_giorno;
};

} // namespace

QWidget *riquadroAvvisi(const Sessione &sessione)
{
    auto *avvisi = conNome(u"txtAvvisi"_s, new Bacheca(sessione));
    avvisi->setReadOnly(true);
    avvisi->setFrameShape(QFrame::NoFrame);
    auto *riquadro = new QFrame;
    riquadro->setProperty("avvisi", true);
    riquadro->setMaximumWidth(400);
    disponi(riquadro, Colonna{Intestazione{u"Avvisi Importanti"_s}, avvisi});
    return riquadro;
}

void ogniGiorno(const Sessione &sessione, QWidget *principale, const std::function<void()> &rinnova)
{
    auto *orologio = new QTimer(principale);
    orologio->callOnTimeout(principale, [&sessione, rinnova, giorno = sessione.dialogo.oggi()]() mutable {
        if (const QDate oggi = sessione.dialogo.oggi(); std::exchange(giorno, oggi) != oggi)
            rinnova();
    });
    orologio->start(std::chrono::seconds(1));
}
