/*
 * Checks the look and wording of a window on the screen and returns the faults as Italian phrases.
 * Maniere::difetti() runs the checks once for each tab that can be turned to, since inVista()
 * hands them only what is showing. Each pass covers the whole window again, so a fault outside the
 * tabs may be listed more than once. tastiDoppi() and articoliErrati() can also be called alone.
 */
#include "catalogue/manners.h"

#include "support/controls.h"

namespace {

template<class C = QWidget> QList<C *> inVista(const QWidget *finestra)
{
    QList<C *> trovati = finestra->findChildren<C *>();
    // A child can be a window in its own right, such as a dialog, and its widgets answer to that
    // window; they are left out.
    trovati.removeIf([finestra](const C *uno) { return uno->window() != finestra || !uno->isVisible(); });
    return trovati;
}

QString nomeDi(const QWidget *controllo)
{
    return u"%1 %2 \"%3\""_s.arg(QLatin1String(controllo->metaObject()->className()), controllo->objectName(),
                                 controllo->property("text").toString());
}

// The captions of a control that may carry an access key.
QStringList didascalie(const QWidget *controllo)
{
    QStringList testi;
    if (const auto *scritta = qobject_cast<const QLabel *>(controllo); scritta && scritta->buddy())
        testi << scritta->text();
    if (const auto *pulsante = qobject_cast<const QAbstractButton *>(controllo))
        testi << pulsante->text();
    if (const auto *gruppo = qobject_cast<const QGroupBox *>(controllo))
        testi << gruppo->title();
    if (const auto *linguette = qobject_cast<const QTabBar *>(controllo)) {
        // A hidden tab or menu gives an empty text, in which tastiDoppi() finds no key.
        for (int i = 0; i < linguette->count(); ++i)
            testi << (linguette->isTabVisible(i) ? linguette->tabText(i) : QString());
    }
    if (controllo->inherits("QMenuBar")) {
        for (const QAction *voce : controllo->actions())
            testi << (voce->isVisible() ? voce->text() : QString());
    }
    return testi;
}

QStringList senzaUscita(const QWidget *finestra)
{
    static const QRegularExpression chiude(u"^(Uscita|Esci|Chiudi|Annulla|Interrompi|OK$)"_s);
    constexpr int margine = 40;
    if (finestra->isMaximized() && finestra->layout()->menuBar()) // a program's main window
        return {};
    for (const QPushButton *pulsante : inVista<QPushButton>(finestra)) {
        // The button's corner must lie less than 40 pixels from the right edge and less than 80
        // from the bottom. In a window of 800 x 600 a corner at 780, 560 is 20 and 40 away and
        // passes.
        const QPoint angolo = pulsante->mapTo(finestra, pulsante->rect().bottomRight());
        if (finestra->width() - angolo.x() < margine && finestra->height() - angolo.y() < 2 * margine
            && chiude.match(Controlli::senzaTasto(pulsante->text())).hasMatch())
            return {};
    }
    return {u"non ha in basso a destra il pulsante che la chiude"_s};
}

QStringList fuoriDalGiro(const QWidget *finestra)
{
    constexpr std::array daRaggiungere{"QLineEdit", "QComboBox",      "QAbstractSpinBox", "QCheckBox",
                                       "QTextEdit", "QPlainTextEdit", "QPushButton"};
    QStringList difetti;
    for (const QWidget *controllo : inVista(finestra)) {
        const auto e = [controllo](const char *classe) { return controllo->inherits(classe); };
        // A control with a focus proxy hands the focus on, so the proxy is judged instead.
        if (controllo->focusProxy() || !Controlli::impedimento(controllo).isEmpty())
            continue;
        if (std::ranges::any_of(daRaggiungere, e) && !(controllo->focusPolicy() & Qt::TabFocus))
            difetti << u"Tab non arriva a "_s + nomeDi(controllo);
        // A formatted text has tab stops of its own.
        if (controllo->property("tabKeyNavigation").toBool()
            || (e("QPlainTextEdit") && !controllo->property("tabChangesFocus").toBool()))
            difetti << u"Tab non esce da "_s + nomeDi(controllo);
    }
    return difetti;
}

QStringList tagliate(const QWidget *finestra)
{
    QStringList difetti;
    for (const QWidget *controllo : inVista(finestra)) {
        const auto *scritta = qobject_cast<const QLabel *>(controllo);
        if ((!scritta && !controllo->inherits("QAbstractButton")) || controllo->property("text").toString().isEmpty())
            continue;
        // A label that wraps lacks height when cut, not width, so it is asked how high it must be
        // at its present width; the others are held to their minimum width.
        if (scritta && scritta->wordWrap() ? scritta->heightForWidth(scritta->width()) > scritta->height()
                                           : controllo->minimumSizeHint().width() > controllo->width())
            difetti << u"taglia "_s + nomeDi(controllo);
    }
    for (const QTableView *griglia : inVista<QTableView>(finestra)) {
        const QHeaderView *testata = griglia->horizontalHeader();
        for (int i = 0; testata->isVisible() && i < testata->count(); ++i) {
            const QString titolo = griglia->model()->headerData(i, Qt::Horizontal).toString();
            if (!testata->isSectionHidden(i)
                && testata->fontMetrics().size(0, titolo).width() > testata->sectionSize(i))
                difetti << u"taglia il titolo della colonna \"%1\""_s.arg(titolo);
        }
    }
    return difetti;
}

QStringList malScritte(const QWidget *finestra)
{
    QStringList testi{finestra->windowTitle()};
    for (const QWidget *controllo : inVista(finestra)) {
        testi << controllo->toolTip() << didascalie(controllo);
        if (const auto *scritta = qobject_cast<const QLabel *>(controllo))
            testi << scritta->text();
    }
    // The patterns want a space after a whole article, so the line breaks keep the last word of
    // one text from being read with the first of the next.
    return Maniere::articoliErrati(testi.join(u'\n'));
}

// The tabs inside a page are turned while that page is in front.
void suOgniScheda(const QWidget *pagina, const std::function<void()> &guarda)
{
    // Pending layouts are carried out first, or the checks would measure the sizes from before the
    // tab was turned.
    QCoreApplication::sendPostedEvents(nullptr, QEvent::LayoutRequest);
    guarda();
    for (QTabWidget *schede : pagina->findChildren<QTabWidget *>()) {
        const int davanti = schede->currentIndex();
        for (int i = 0; schede->isVisible() && i < schede->count(); ++i) {
            // The tab in front was covered by guarda() above. It is brought back at the end, so
            // that the next check starts from the same page.
            if (i == davanti || !schede->isTabVisible(i) || !schede->isTabEnabled(i))
                continue;
            schede->setCurrentIndex(i);
            suOgniScheda(schede->widget(i), guarda);
        }
        schede->setCurrentIndex(davanti);
    }
}

} // namespace

QStringList Maniere::tastiDoppi(const QWidget *finestra)
{
    QMap<QString, QStringList> perTasto;
    for (const QWidget *controllo : inVista(finestra)) {
        for (const QString &testo : didascalie(controllo)) {
            // With &Apri and &Annulla both enabled, each gives Alt+A and one finding names the
            // two. A caption without a mnemonic gives an empty sequence.
            if (const QKeySequence tasto = QKeySequence::mnemonic(testo); !tasto.isEmpty() && controllo->isEnabled())
                perTasto[tasto.toString()] << testo;
        }
    }
    QStringList difetti;
    for (const auto &[tasto, testi] : perTasto.asKeyValueRange()) {
        if (testi.size() > 1)
            difetti << u"%1 vale per \"%2\""_s.arg(tasto, testi.join(u"\" e \""));
    }
    return difetti;
}

// Looks for three sorts of mismatch: a plain article before a vowel or a cluster that wants
// another (del zio), the lo and gli forms before a simple consonant (dello libro), and an elided
// form before a consonant (dell'cane). Two capitals after the apostrophe are exempt.
QStringList Maniere::articoliErrati(const QString &testo)
{
    // "all'Ravi" is right, and a sign is read letter by letter: "l'FTP".
    static const QRegularExpression errati(
        uR"((?i)\b(?:(?:il|i|del|dei|dal|dai|al|ai|nel|nei) (?:[aeiou]|ps|pn|gn|z|x|s[b-df-hj-np-tv-z])|)"
        "(?:dello|degli|dallo|dagli|allo|agli|nello|negli|tutti gli) "
        "(?:[b-df]|g(?!n)|[hj-n]|p(?![sn])|[qrtv]|s[aeiou])|"
        R"((?:dell|dall|all|nell|l)['’](?!ravi)(?!(?-i:[A-Z]{2}))[b-df-gj-np-tv-z])[\w.]*)"_s);
    QStringList difetti;
    for (const QRegularExpressionMatch &errato : errati.globalMatch(Controlli::senzaTasto(testo)))
        difetti << u"scrive \"%1\""_s.arg(errato.captured());
    return difetti;
}

QStringList Maniere::difetti(QWidget *finestra)
{
    QStringList trovati;
    suOgniScheda(finestra, [&] {
        trovati += senzaUscita(finestra) + tastiDoppi(finestra) + fuoriDalGiro(finestra) + tagliate(finestra)
                   + malScritte(finestra);
    });
    return trovati;
}
