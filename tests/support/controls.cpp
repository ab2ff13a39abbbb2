/*
 * Judges from Qt's widget tree what a user could see, press or change, and sets off by code what
 * his mouse and keys would. For a widget, the test of sight climbs from parent to parent up to the
 * window; a menu entry is no widget, so it is judged by the places where it stands and by what
 * opens them.
 */
#include "support/controls.h"

namespace {

// The tabs of which the widget is a page.
QTabWidget *schedeDi(const QWidget *pagina)
{
    // QTabWidget keeps its pages in a QStackedWidget, so the tabs are the page's grandparent.
    auto *pila = qobject_cast<QStackedWidget *>(pagina->parentWidget());
    return pila ? qobject_cast<QTabWidget *>(pila->parentWidget()) : nullptr;
}

// The entry, or the button, that drops a menu down; none for a context menu.
const QObject *portaDi(const QMenu *menu)
{
    if (const auto *pulsante = qobject_cast<const QAbstractButton *>(menu->parent()))
        return pulsante;
    for (const QObject *posto : menu->menuAction()->associatedObjects()) {
        if (posto != menu)
            return menu->menuAction();
    }
    return nullptr;
}

// Whether an entry stands in some place that passes the test.
bool daQualcheParte(const QAction *voce, bool (*prova)(const QObject *))
{
    return std::ranges::any_of(voce->associatedObjects(), [prova](const QObject *posto) {
        const auto *menu = qobject_cast<const QMenu *>(posto);
        // The door of a submenu is an entry itself, so the test comes back here for it, level by
        // level. A context menu has no door and passes; an entry that stands nowhere fails.
        return menu ? !portaDi(menu) || prova(portaDi(menu)) : prova(posto);
    });
}

bool abilitato(const QObject *controllo)
{
    if (const auto *voce = qobject_cast<const QAction *>(controllo))
        return voce->isEnabled() && daQualcheParte(voce, abilitato);
    const auto *widget = qobject_cast<const QWidget *>(controllo);
    return widget && widget->isEnabled();
}

bool solaLettura(const QObject *controllo)
{
    if (controllo->property("readOnly").toBool())
        return true;
    for (auto *widget = qobject_cast<const QWidget *>(controllo); widget && !widget->isWindow();
         widget = widget->parentWidget()) {
        // The attribute also keeps the mouse from the children of the widget, hence the climb.
        if (widget->testAttribute(Qt::WA_TransparentForMouseEvents))
            return true;
    }
    return false;
}

} // namespace

bool Controlli::visibile(const QObject *controllo)
{
    if (const auto *voce = qobject_cast<const QAction *>(controllo))
        return voce->isVisible() && daQualcheParte(voce, visibile);
    const auto *widget = qobject_cast<const QWidget *>(controllo);
    for (; widget && !widget->isWindow(); widget = widget->parentWidget()) {
        const QTabWidget *schede = schedeDi(widget);
        const int posto = schede ? schede->indexOf(widget) : -1;
        // A page that isn't in front is hidden, yet counts as visible while its tab can be turned
        // to. Any other widget counts as hidden only after an explicit hide, since those on a page
        // never shown yet are hidden as well.
        if (schede ? !schede->isTabVisible(posto) || (widget->isHidden() && !schede->isTabEnabled(posto))
                   : widget->isHidden() && widget->testAttribute(Qt::WA_WState_ExplicitShowHide))
            return false;
    }
    return widget && widget->isVisible();
}

QString Controlli::impedimento(const QObject *controllo)
{
    if (!visibile(controllo))
        return u"è nascosto"_s;
    if (!abilitato(controllo))
        return u"è disabilitato"_s;
    return solaLettura(controllo) ? u"è in sola lettura"_s : QString();
}

void Controlli::portaInVista(QWidget *controllo)
{
    for (QWidget *widget = controllo; widget && !widget->isWindow(); widget = widget->parentWidget()) {
        if (QTabWidget *schede = schedeDi(widget))
            schede->setCurrentWidget(widget);
    }
}

QList<QObject *> Controlli::tutti(const QWidget *finestra)
{
    QList<QObject *> trovati = finestra->children();
    for (qsizetype i = 0; i < trovati.size(); ++i) {
        // The list grows while it is walked, which brings in the deeper levels. A dialog goes out
        // with its children, and i steps back because the next object has moved into its place.
        if (const auto *altra = qobject_cast<QDialog *>(trovati[i]); altra && altra->isWindow())
            trovati.removeAt(i--);
        else
            trovati += trovati[i]->children();
    }
    return trovati;
}

QString Controlli::senzaTasto(QString didascalia)
{
    static const QRegularExpression tasto(u"&(.)"_s);
    // The character after the sign stays, so "Salva && esci" becomes "Salva & esci".
    return didascalia.replace(tasto, u"\\1"_s);
}

void Controlli::scegli(QComboBox *lista, int voce)
{
    lista->setCurrentIndex(voce);
    // setCurrentIndex doesn't emit these two, which Qt keeps for a choice by the user.
    emit lista->activated(voce);
    emit lista->textActivated(lista->itemText(voce));
}

void Controlli::apri(QAbstractItemView *elenco, const QModelIndex &riga)
{
    const QPointer ancora(elenco);
    elenco->setCurrentIndex(riga);
    emit elenco->doubleClicked(elenco->currentIndex());
    // The double click may have deleted the list or emptied its model.
    if (ancora && elenco->currentIndex().isValid())
        emit elenco->activated(elenco->currentIndex());
}

void Controlli::batti(QWidget *controllo, int tasto, const QString &testo, Qt::KeyboardModifiers con)
{
    const QPointer<QWidget> ancora(controllo);
    QTest::sendKeyEvent(QTest::Press, controllo, Qt::Key(tasto), testo, con);
    if (ancora)
        QTest::sendKeyEvent(QTest::Release, controllo, Qt::Key(tasto), testo, con);
}
