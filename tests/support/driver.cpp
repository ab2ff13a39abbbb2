/*
 * Turns the steps of a test into actions on a window and stops with Impossibile where a user could
 * not go on. An action runs in agisci, whose timer finds the modal windows it opens; rispondi
 * checks them against the list filled by quandoSiApre and gives each to a new Pilota, which can
 * work further windows in the same way. Controls are found by cerca; guarda asks for sight as
 * well, and prendi also for use.
 */
#include "support/driver.h"

#include "support/controls.h"
#include "ui/waiting_notice.h"

Pilota::Impossibile::Impossibile(const Nome &nome, const QString &perche)
    : std::logic_error(u"%1:%2: %3 %4"_s.arg(QString::fromUtf8(nome.luogo.file_name()))
                           .arg(nome.luogo.line())
                           .arg(nome.testo, perche)
                           .toStdString())
{
}

Pilota::Pilota(const Sessione &sessione, const Nome &finestra, const Passaggio &apertura, Inattese inattese)
    : m_inattese(inattese)
{
    // Opening is an action too, since a window may ask something as it is created. Nothing can be
    // announced yet, so such a question ends the test unless ChiudeLeAltre was given.
    agisci(finestra, [&] {
        m_propria = Catalogo::crea(sessione, finestra.testo, apertura, nullptr);
        m_finestra = m_propria.get();
        if (m_finestra)
            m_finestra->show();
    });
}

Pilota::Pilota(QWidget *finestra) : m_finestra(finestra)
{
    finestra->show();
}

Pilota::~Pilota()
{
    // A box that loses the focus now would call into a window that is half gone.
    if (m_propria) {
        for (QObject *controllo : Controlli::tutti(m_propria.get()))
            controllo->disconnect(m_propria.get());
    }
}

const Passaggio &Pilota::esito() const
{
    static const Passaggio nessuno;
    const auto *finestra = dynamic_cast<const Finestra *>(m_finestra.get());
    return finestra ? finestra->esito() : nessuno;
}

void Pilota::quandoSiApre(const Nome &finestra, std::function<void(Pilota &)> azioni)
{
    // Several may wait at once; they must then open in the order of these calls.
    m_attese.push_back({finestra, std::move(azioni)});
}

// A modal window keeps the action waiting in an event loop of its own: a timer is the only way in, and no exception may
// pass through that loop.
void Pilota::agisci(const Nome &nome, const std::function<void()> &azione)
{
    std::exception_ptr errore;
    // When the action closes its window, one of these comes to the front again: it has not been opened.
    QList<QPointer<QWidget>> aperte;
    for (QWidget *finestra : QApplication::topLevelWidgets()) {
        if (finestra->isVisible())
            aperte << finestra;
    }
    QTimer sentinella;
    sentinella.callOnTimeout([&] {
        // Held by a QPointer, since the actions may delete the dialog before it is looked at again
        // below.
        const QPointer figlia = qobject_cast<QDialog *>(QApplication::activeModalWidget());
        if (!figlia || aperte.contains(figlia.get()) || figlia == m_finestra)
            return;
        if (qobject_cast<QProgressDialog *>(figlia) || dynamic_cast<AvvisoAttesa *>(figlia.get())) // they ask nothing
            return;
        try {
            rispondi(nome, figlia);
        } catch (...) {
            errore = errore ? errore : std::current_exception();
        }
        // Whatever is left open must end, or the action would go on waiting in its event loop.
        if (figlia && figlia->isVisible())
            figlia->done(QDialog::Rejected);
    });
    sentinella.start(1);
    azione();
    QCoreApplication::processEvents();
    // Emptied even when an error follows, so that no stale window is expected of the next action.
    // The error goes first, as it may be the reason why a window never opened.
    const std::vector<Attesa> deluse = std::exchange(m_attese, {});
    if (errore)
        std::rethrow_exception(errore);
    if (!deluse.empty())
        throw Impossibile(deluse.front().finestra, u"non si è aperta"_s);
}

void Pilota::rispondi(const Nome &nome, QDialog *figlia)
{
    if (m_inattese == ChiudeLeAltre)
        return;
    const QString aperta = figlia->objectName();
    if (m_attese.empty() || m_attese.front().finestra.testo != aperta)
        throw Impossibile(nome, u"apre la finestra inattesa %1 \"%2\""_s.arg(aperta, figlia->windowTitle()));
    // Copied before it leaves the vector, as a reference would dangle.
    const Attesa attesa = m_attese.front();
    m_attese.erase(m_attese.begin());
    Pilota pilota(figlia);
    if (attesa.azioni)
        attesa.azioni(pilota);
}

void Pilota::attendi(const std::function<bool()> &condizione, Nome::Luogo dove)
{
    const Nome nome(u"l'attesa", dove);
    agisci(nome, [&] {
        // Waits thirty seconds at most with events running; inside agisci, so that windows opening
        // meanwhile are answered.
        if (!QTest::qWaitFor(condizione, 30000))
            throw Impossibile(nome, u"non finisce"_s);
    });
}

// Of several controls with one name, the one in sight.
QObject *Pilota::cerca(const Nome &nome) const
{
    if (!m_finestra)
        throw Impossibile(nome, u"è di una finestra che non c'è"_s);
    QObject *trovato = nullptr;
    // A widget gets 0 when hidden, 1 on another tab and 2 on screen. With 2 against 1 the one on
    // screen wins; at equal merit the first found stays.
    const auto merito = [](const QObject *uno) { return Controlli::visibile(uno) + uno->property("visible").toBool(); };
    for (QObject *controllo : Controlli::tutti(m_finestra)) {
        if (controllo->objectName() == nome.testo && (!trovato || merito(controllo) > merito(trovato)))
            trovato = controllo;
    }
    if (!trovato)
        throw Impossibile(nome, u"non esiste in "_s + m_finestra->objectName());
    return trovato;
}

QObject *Pilota::guarda(const Nome &nome)
{
    QObject *controllo = cerca(nome);
    if (!aperta())
        throw Impossibile(nome, u"è di una finestra già chiusa"_s);
    if (!Controlli::visibile(controllo))
        throw Impossibile(nome, u"è nascosto"_s);
    // A menu entry is no widget: the cast gives null and no tab is turned.
    Controlli::portaInVista(qobject_cast<QWidget *>(controllo));
    return controllo;
}

QObject *Pilota::prendi(const Nome &nome)
{
    QObject *controllo = guarda(nome);
    if (const QString perche = Controlli::impedimento(controllo); !perche.isEmpty())
        throw Impossibile(nome, perche);
    QApplication::setActiveWindow(m_finestra);
    // As with a mouse, a control that takes no focus by click leaves it where it was.
    if (auto *widget = qobject_cast<QWidget *>(controllo); widget && widget->focusPolicy() & Qt::ClickFocus)
        widget->setFocus(Qt::MouseFocusReason);
    return controllo;
}

bool Pilota::visibile(const Nome &nome)
{
    return Controlli::visibile(cerca(nome));
}

bool Pilota::attivo(const Nome &nome)
{
    return Controlli::impedimento(cerca(nome)).isEmpty();
}

QString Pilota::fuoco() const
{
    const QWidget *controllo = m_finestra ? m_finestra->focusWidget() : nullptr;
    // The focus may sit in an unnamed inner part, such as the edit field of a combo box, so the
    // nearest named parent answers.
    while (controllo && controllo->objectName().isEmpty())
        controllo = controllo->parentWidget();
    return controllo ? controllo->objectName() : QString();
}

void Pilota::tasto(Qt::Key tasto, Qt::KeyboardModifiers con, Nome::Luogo dove)
{
    const Nome nome(u"il tasto", dove);
    if (!aperta())
        throw Impossibile(nome, u"va a una finestra già chiusa"_s);
    agisci(nome, [&] {
        QApplication::setActiveWindow(m_finestra);
        Controlli::batti(m_finestra->focusWidget() ? m_finestra->focusWidget() : m_finestra.get(), tasto,
                         tasto == Qt::Key_Space ? u" "_s : QString(), con);
    });
}

void Pilota::chiudi(Nome::Luogo dove)
{
    const Nome nome(u"la finestra", dove);
    if (!aperta())
        throw Impossibile(nome, u"è già chiusa"_s);
    // Run as an action, so that a question asked on closing can be announced beforehand.
    agisci(nome, [&] { m_finestra->close(); });
}
