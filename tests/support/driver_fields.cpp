// The driver's words for buttons, boxes and lists of choices.
#include "support/controls.h"
#include "support/driver.h"

namespace {

// What a list, a group of options or a row of tabs offers, and how each entry is chosen.
struct Scelta
{
    QString testo;
    bool scelta;
    bool possibile;
    // Keeps a bare pointer or index of the control, so it may be called only while the control and
    // its entries are still as they were when scelteDi() listed them.
    std::function<void()> scegli;
};

std::vector<Scelta> scelteDi(QComboBox *lista)
{
    std::vector<Scelta> scelte;
    for (int i = 0; i < lista->count(); ++i)
        scelte.push_back({lista->itemText(i), i == lista->currentIndex(),
                          lista->model()->flags(lista->model()->index(i, 0)).testFlag(Qt::ItemIsEnabled),
                          [lista, i] { Controlli::scegli(lista, i); }});
    return scelte;
}

// Reads column 0 of the top-level rows. Without a current entry row() is -1, so none counts as
// chosen.
std::vector<Scelta> scelteDi(QAbstractItemView *elenco)
{
    std::vector<Scelta> scelte;
    for (int i = 0; i < elenco->model()->rowCount(); ++i) {
        const QModelIndex voce = elenco->model()->index(i, 0);
        scelte.push_back({voce.data().toString(), i == elenco->currentIndex().row(),
                          voce.flags().testFlag(Qt::ItemIsEnabled), [elenco, voce] {
                              elenco->setCurrentIndex(voce);
                              // setCurrentIndex() moves the selection but does not emit clicked(),
                              // so whoever listens for a click is told by hand.
                              emit elenco->clicked(voce);
                          }});
    }
    return scelte;
}

std::vector<Scelta> scelteDi(QTabWidget *schede)
{
    std::vector<Scelta> scelte;
    for (int i = 0; i < schede->count(); ++i) {
        // A hidden tab is left out, yet i stays the tab's own number: with tab 1 of three hidden,
        // the second entry still opens tab 2.
        if (schede->isTabVisible(i))
            scelte.push_back({Controlli::senzaTasto(schede->tabText(i)), i == schede->currentIndex(),
                              schede->isTabEnabled(i), [schede, i] { schede->setCurrentIndex(i); }});
    }
    return scelte;
}

// The casts pick one of the overloads above. An object of none of those kinds counts as a
// container, and its visible checkable buttons at any depth are the choices.
std::vector<Scelta> scelteDi(QObject *controllo)
{
    if (auto *lista = qobject_cast<QComboBox *>(controllo))
        return scelteDi(lista);
    if (auto *elenco = qobject_cast<QAbstractItemView *>(controllo))
        return scelteDi(elenco);
    if (auto *schede = qobject_cast<QTabWidget *>(controllo))
        return scelteDi(schede);
    std::vector<Scelta> scelte;
    for (QAbstractButton *opzione : controllo->findChildren<QAbstractButton *>()) {
        if (opzione->isCheckable() && Controlli::visibile(opzione))
            scelte.push_back({Controlli::senzaTasto(opzione->text()).replace(u'\n', u' '), // on a small screen
                              opzione->isChecked(), Controlli::impedimento(opzione).isEmpty(),
                              [opzione] { opzione->click(); }});
    }
    return scelte;
}

} // namespace

// Goes through the kinds that need their own gesture before falling back on click(). A checkable
// QGroupBox is not a QAbstractButton and has no click(), so the space key toggles it.
void Pilota::premi(const Nome &nome)
{
    agisci(nome, [&] {
        QObject *controllo = prendi(nome);
        if (auto *voce = qobject_cast<QAction *>(controllo))
            return voce->trigger();
        if (auto *gruppo = qobject_cast<QGroupBox *>(controllo); gruppo && gruppo->isCheckable())
            return Controlli::batti(gruppo, Qt::Key_Space);
        if (auto *pulsante = qobject_cast<QPushButton *>(controllo); pulsante && pulsante->menu())
            throw Impossibile(nome, u"apre un menu: premi una sua voce"_s);
        come<QAbstractButton>(nome, controllo)->click();
    });
}

// Reads Qt properties because actions, buttons and group boxes share no class that has them. A
// missing property gives an invalid QVariant, which toBool() turns into false, so such a control
// is refused as well.
bool Pilota::spuntato(const Nome &nome)
{
    const QObject *controllo = guarda(nome);
    if (!controllo->property("checkable").toBool())
        throw Impossibile(nome, u"non si spunta"_s);
    return controllo->property("checked").toBool();
}

void Pilota::spunta(const Nome &nome, bool si)
{
    if (spuntato(nome) != si)
        return premi(nome);
    // The state is already right, but the control is still taken, so what prendi() demands holds
    // here too.
    agisci(nome, [&] { prendi(nome); });
}

// Replaces what the box holds: Ctrl+A selects it and the first character typed overwrites it.
// "ab\n" goes out as a, b and Return.
void Pilota::digita(const Nome &nome, QStringView testo)
{
    agisci(nome, [&] {
        auto *casella = come<QWidget>(nome, prendi(nome));
        // A line edit passes whatever its input method attribute says; other widgets need the
        // attribute.
        if (!casella->testAttribute(Qt::WA_InputMethodEnabled) && !qobject_cast<QLineEdit *>(casella))
            throw Impossibile(nome, u"non è una casella in cui scrivere"_s);
        Controlli::batti(casella, Qt::Key_A, {}, Qt::ControlModifier);
        // With nothing to type, no character would overwrite the selection, so Delete has to empty
        // the box.
        if (testo.isEmpty())
            Controlli::batti(casella, Qt::Key_Delete);
        for (const QChar lettera : testo)
            Controlli::batti(casella, lettera == u'\n' ? Qt::Key_Return : Qt::Key_unknown, lettera);
    });
}

void Pilota::scrivi(const Nome &nome, QStringView testo)
{
    // The windows expected are those that leaving the box opens.
    std::vector<Attesa> attese = std::exchange(m_attese, {});
    digita(nome, testo);
    // Taken away before digita(), which has an agisci() of its own, and put back for the one
    // below, in which the focus leaves.
    m_attese = std::move(attese);
    agisci(nome, [&] { trova(nome)->clearFocus(); });
}

void Pilota::scegli(const Nome &nome, QStringView testo)
{
    // The list is built and used within the same step, so its pointers stay good. The text must
    // match exactly; of equal entries the first counts, and if that one is disabled the choice
    // fails.
    agisci(nome, [&] {
        const std::vector<Scelta> scelte = scelteDi(prendi(nome));
        const auto voluta = std::ranges::find(scelte, testo, &Scelta::testo);
        if (voluta == scelte.end() || !voluta->possibile)
            throw Impossibile(nome, u"non lascia scegliere \"%1\" tra: %2"_s.arg(testo, voci(nome).join(u"; "_s)));
        voluta->scegli();
    });
}

// Lists disabled entries too, so a text found here may still be refused by scegli().
QStringList Pilota::voci(const Nome &nome)
{
    QStringList testi;
    for (const Scelta &scelta : scelteDi(guarda(nome)))
        testi << scelta.testo;
    return testi;
}

QString Pilota::testo(const Nome &nome)
{
    QObject *controllo = guarda(nome);
    // Buttons and actions come first because their text may carry a shortcut mark, which the loop
    // below would leave in.
    if (qobject_cast<QAbstractButton *>(controllo) || qobject_cast<QAction *>(controllo))
        return Controlli::senzaTasto(controllo->property("text").toString());
    for (const char *proprieta : {"currentText", "plainText", "text"}) {
        // The first property that exists wins, even when its text is empty.
        if (const QVariant valore = controllo->property(proprieta); valore.isValid())
            return valore.toString();
    }
    const std::vector<Scelta> scelte = scelteDi(controllo);
    // For lists, tabs and groups of options the answer is the chosen entry. Where several are
    // checked it is the first, and where none is, an empty string.
    const auto scelta = std::ranges::find_if(scelte, &Scelta::scelta);
    return scelta == scelte.end() ? QString() : scelta->testo;
}
