#include "ui/enter_key.h"

#include <QMenuBar>
#include <QMetaMethod>

namespace {

// Properties of the controls.
constexpr char proposto[] = "invioProposto";
constexpr char apposta[] = "invioApposta";
constexpr char proprio[] = "invioProprio";
constexpr char raggiunto[] = "invioRaggiunto";
constexpr char accolto[] = "invioAccolto";

// Qt tells only an object's own class whether somebody listens to it.
struct Ascolto : QObject
{
    template<class C, class... A> static bool di(const QWidget *controllo, void (C::*segnale)(A...))
    {
        return qobject_cast<const C *>(controllo)
               && (controllo->*&Ascolto::isSignalConnected)(QMetaMethod::fromSignal(segnale));
    }
};

bool usaInvio(const QWidget *controllo)
{
    if (controllo->inherits("QTextEdit") || controllo->inherits("QPlainTextEdit"))
        return !controllo->property("readOnly").toBool();
    return controllo->property(proprio).toBool() || controllo->inherits("QTableView")
           || Ascolto::di(controllo, &QLineEdit::returnPressed) || Ascolto::di(controllo, &QListWidget::itemActivated)
           || Ascolto::di(controllo, &QTreeWidget::itemActivated);
}

bool inUso(const QWidget *fuoco)
{
    for (; fuoco && !fuoco->isWindow(); fuoco = fuoco->parentWidget()) {
        if (usaInvio(fuoco))
            return true;
    }
    return false;
}

// Not Esegui, Avvio, Invia, Importa, Elimina and the like: what they start is for their window to judge.
bool daSe(const QPushButton *pulsante)
{
    static const QStringList innocui{u"Conferma"_s, u"OK"_s,        u"Salva"_s,  u"Seleziona"_s,
                                     u"Stampa"_s,   u"Anteprima"_s, u"Esporta"_s};
    return pulsante->property(proposto).toBool() && !TastoInvio::escluso(pulsante)
           && innocui.contains(pulsante->text().remove(u'&'));
}

class Governo : public QObject
{
public:
    explicit Governo(QDialog *finestra) : QObject(finestra), m_finestra(finestra)
    {
        finestra->installEventFilter(this);
        connect(qApp, &QApplication::focusChanged, this, &Governo::segui);
    }

private:
    // The focus also comes to a button when the window opens, with a click, or because its neighbour was switched off:
    // then one Enter too many must not press it.
    void segui(QWidget *prima, QWidget *ora)
    {
        if (!ora || ora->window() != m_finestra)
            return;
        if (prima && prima->window() == m_finestra && qobject_cast<QMenuBar *>(ora))
            m_primaDelMenu = prima;
        if (qobject_cast<QLineEdit *>(ora) || qobject_cast<QMenuBar *>(ora))
            ora->installEventFilter(this);
        if (prima && prima->window() == m_finestra)
            ora->setProperty(raggiunto, prima->isEnabled() && prima->isVisible() && !QApplication::mouseButtons());
        else
            ora->setProperty(raggiunto, false);
        ridisegna();
    }

    void ridisegna() const
    {
        for (QPushButton *pulsante : m_finestra->findChildren<QPushButton *>())
            pulsante->update();
    }

    // Qt leaves the focus with the menu bar after a command that opened a window, or one that is switched off. The bar
    // then swallows every Esc.
    bool lasciaIlMenu() const
    {
        auto *barra = qobject_cast<QMenuBar *>(m_finestra->focusWidget());
        if (!barra || (barra->activeAction() && barra->activeAction()->isEnabled()))
            return false;
        barra->clearFocus();
        if (m_primaDelMenu) // the command may have switched it off
            m_primaDelMenu->setFocus();
        return true;
    }

    bool eventFilter(QObject *destinatario, QEvent *evento) override
    {
        if (evento->type() == QEvent::WindowBlocked)
            m_haParlato = true;
        if (evento->type() == QEvent::WindowActivate)
            lasciaIlMenu();
        const auto *tasto = evento->type() == QEvent::KeyPress ? static_cast<QKeyEvent *>(evento) : nullptr;
        if (qobject_cast<QMenuBar *>(destinatario)) {
            if (!tasto || !lasciaIlMenu())
                return false;
            QWidget *fuoco = m_finestra->focusWidget();
            return QCoreApplication::sendEvent(fuoco ? fuoco : m_finestra, evento); // the key is meant for it
        }
        if (!tasto || (tasto->key() != Qt::Key_Return && tasto->key() != Qt::Key_Enter))
            return false;
        if (destinatario != m_finestra) { // a box gets it first, and may check what was typed
            m_haParlato = false;
            m_daCasella = true;
            return false;
        }
        const bool daCasella = std::exchange(m_daCasella, false);
        if (std::exchange(m_haParlato, false) && daCasella)
            return true;
        QPushButton *blu = TastoInvio::pulsante(m_finestra);
        if (blu && !tasto->isAutoRepeat() && !(tasto->modifiers() & ~Qt::KeypadModifier))
            blu->click();
        return true;
    }

    QDialog *const m_finestra;
    QPointer<QWidget> m_primaDelMenu; // had the focus
    bool m_daCasella = false; // the key comes from a box, wherever the focus is now
    bool m_haParlato = false; // a message has come up since the key was pressed, and that was its answer
};

} // namespace

void TastoInvio::governa(QDialog *finestra)
{
    new Governo(finestra);
}

QPushButton *TastoInvio::pulsante(const QWidget *finestra)
{
    const auto premibile = [finestra](const QPushButton *uno) {
        return uno->window() == finestra && uno->isVisible() && uno->isEnabled();
    };
    auto *colFuoco = qobject_cast<QPushButton *>(finestra->focusWidget());
    if (colFuoco && premibile(colFuoco)
        && (colFuoco->property(raggiunto).toBool() || colFuoco->property(accolto).toBool() || colFuoco->autoDefault()
            || colFuoco->isDefault()))
        return colFuoco;
    if (inUso(finestra->focusWidget()))
        return nullptr;

    QPushButton *principale = nullptr;
    for (QPushButton *uno : finestra->findChildren<QPushButton *>() | std::views::filter(premibile)) {
        if (uno->isDefault())
            return uno;
        if (!principale && daSe(uno))
            principale = uno;
    }
    return principale;
}

bool TastoInvio::inRisalto(const QPushButton *candidato)
{
    return pulsante(candidato->window()) == candidato;
}

void TastoInvio::proponi(QWidget *principale)
{
    principale->setProperty(proposto, true);
}

void TastoInvio::escludi(QPushButton *comando)
{
    comando->setProperty(apposta, true);
}

bool TastoInvio::escluso(const QPushButton *comando)
{
    return comando->property(apposta).toBool();
}

void TastoInvio::accogli(QPushButton *uscita)
{
    uscita->setProperty(accolto, true);
}

void TastoInvio::lasciaA(QWidget *controllo)
{
    controllo->setProperty(proprio, true);
}
