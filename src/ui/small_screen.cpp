#include "ui/layout.h"

// How a window stands on its screen, also on a small one or with large letters.

namespace {

constexpr char stretta[] = "stretta"; // a property of the window that didn't fit as it was

// The frame is not known before the window shows.
constexpr QMargins cornice(8, 36, 8, 10);

QRect spazio(const QWidget *finestra)
{
    return finestra->screen()->availableGeometry() - cornice;
}

bool ciSta(const QSize &misura, const QWidget *finestra)
{
    return misura.boundedTo(spazio(finestra).size()) == misura;
}

// No larger than the screen, and wholly on it, unless the window can't be so small.
QRect rientrata(QRect posto, const QWidget *finestra)
{
    const QRect schermo = spazio(finestra);
    posto.setSize(posto.size().boundedTo(schermo.size()).expandedTo(finestra->minimumSizeHint()));
    posto.moveLeft(std::max(schermo.left(), std::min(posto.left(), schermo.right() + 1 - posto.width())));
    posto.moveTop(std::max(schermo.top(), std::min(posto.top(), schermo.bottom() + 1 - posto.height())));
    return posto;
}

int barra(const QWidget *finestra)
{
    return finestra->style()->pixelMetric(QStyle::PM_ScrollBarExtent);
}

// Wants all the room that its content would take, but does with less.
class Scorrevole : public QScrollArea
{
public:
    Scorrevole()
    {
        setObjectName(u"parteScorrevole"_s);
        setWidget(new QWidget);
        m_contenuto = new QVBoxLayout(widget());
        m_contenuto->setContentsMargins({});
        setWidgetResizable(true);
        setFrameShape(NoFrame);
        setFocusPolicy(Qt::NoFocus);
    }

    QVBoxLayout *contenuto() const { return m_contenuto; }
    QSize sizeHint() const override
    {
        return widget()->sizeHint().expandedTo(widget()->minimumSizeHint()) + QSize(barra(this), barra(this));
    }

private:
    QVBoxLayout *m_contenuto;
};

// The one that holds the window's parts; nullptr where they stand otherwise.
QVBoxLayout *colonna(const QWidget *finestra)
{
    auto *colonna = qobject_cast<QVBoxLayout *>(finestra->layout());
    while (colonna && colonna->count() == 1)
        colonna = qobject_cast<QVBoxLayout *>(colonna->itemAt(0)->layout());
    return colonna;
}

// Parts of a row or column go on in another one.
void sposta(QBoxLayout *da, int primo, int quanti, QBoxLayout *a)
{
    for (; quanti > 0; --quanti) {
        const int elastico = da->stretch(primo);
        QLayoutItem *parte = da->takeAt(primo);
        if (QLayout *disposizione = parte->layout()) {
            a->addLayout(disposizione, elastico);
        } else if (QWidget *widget = parte->widget()) {
            a->addWidget(widget, elastico, parte->alignment());
            delete parte;
        } else {
            a->addItem(parte);
            a->setStretch(a->count() - 1, elastico);
        }
    }
}

// A row goes on in a second one below it, from its first gap (the buttons at the right, say) or with its last group.
void dividi(QBoxLayout *colonna, int quale, QHBoxLayout *fila)
{
    const int parti = fila->count();
    const auto vuoto = [fila](int quale) { return fila->itemAt(quale)->spacerItem() != nullptr; };
    int da = 0;
    for (const bool spazio : {true, false, true}) {
        while (da < parti && vuoto(da) == spazio)
            ++da;
    }
    if (da == parti && parti > 1 && fila->itemAt(parti - 1)->layout() && !vuoto(parti - 2))
        da = parti - 1;
    if (da == parti)
        return;
    auto *seguito = new QHBoxLayout;
    seguito->addStretch();
    sposta(fila, da, parti - da, seguito);
    auto *insieme = new QVBoxLayout;
    sposta(colonna, quale, 1, insieme);
    insieme->addLayout(seguito);
    colonna->insertLayout(quale, insieme);
}

void dividiLarghe(QBoxLayout *colonna, const QMargins &margini, const QWidget *finestra)
{
    for (int i = 0; i < colonna->count(); ++i) {
        QLayout *parte = colonna->itemAt(i)->layout();
        if (!parte || ciSta(QSize(parte->minimumSize().grownBy(margini).width(), 0), finestra))
            continue;
        if (auto *fila = qobject_cast<QHBoxLayout *>(parte))
            dividi(colonna, i, fila);
        if (auto *righe = qobject_cast<QVBoxLayout *>(colonna->itemAt(i)->layout()))
            dividiLarghe(righe, margini, finestra);
    }
}

QString inDueRighe(QString testo)
{
    const qsizetype meta = testo.size() / 2;
    const qsizetype prima = testo.lastIndexOf(u' ', meta);
    const qsizetype dopo = testo.indexOf(u' ', meta);
    const qsizetype spazio = dopo < 0 || meta - prima < dopo - meta ? prima : dopo;
    return spazio < 0 ? testo : testo.replace(spazio, 1, u'\n');
}

// What the whole takes at least, now that one of its parts has become narrower.
int larghezzaMinima(const QWidget *tutto, const QWidget *parte)
{
    for (QWidget *intorno = parte->parentWidget(); intorno != tutto->parentWidget();
         intorno = intorno->parentWidget()) {
        if (intorno->layout())
            intorno->layout()->activate();
        intorno->updateGeometry();
    }
    return tutto->minimumSizeHint().width();
}

// Lists may show less of what is chosen. If that isn't enough, captions go on in a second line: the longest first, and
// only those that keep the rest from being narrower.
void stringi(const QWidget *tutto, int spazio)
{
    int larghezza = tutto->minimumSizeHint().width();
    if (larghezza <= spazio)
        return;
    for (QComboBox *lista : tutto->findChildren<QComboBox *>()) {
        lista->setMinimumWidth(lista->minimumSizeHint().width() * 2 / 3);
        larghezza = larghezzaMinima(tutto, lista);
    }
    QWidgetList scritte;
    for (QWidget *una : tutto->findChildren<QWidget *>()) {
        if (una->property("etichetta").toBool() || qobject_cast<QCheckBox *>(una) || qobject_cast<QRadioButton *>(una))
            scritte << una;
    }
    std::ranges::stable_sort(scritte, std::greater(), [](const QWidget *una) { return una->sizeHint().width(); });
    // Of two rows, one above the other, the second gains nothing before the first has.
    for (int prima = 0; larghezza != prima;) {
        prima = larghezza;
        for (QWidget *una : scritte) {
            if (larghezza <= spazio)
                return;
            const QString intera = una->property("text").toString();
            if (intera.contains(u'\n'))
                continue;
            una->setProperty("text", inDueRighe(intera));
            if (const int ora = larghezzaMinima(tutto, una); ora < larghezza) {
                larghezza = ora;
            } else {
                una->setProperty("text", intera);
                larghezzaMinima(tutto, una);
            }
        }
    }
}

// The last part stays in sight, and what can't fit scrolls above it.
void faiStare(QWidget *finestra)
{
    QVBoxLayout *parti = colonna(finestra);
    if (!parti || ciSta(finestra->minimumSizeHint(), finestra))
        return;
    finestra->setProperty(stretta, true);
    const QPointer fuoco = finestra->focusWidget();
    const QMargins margini = finestra->layout()->contentsMargins() + QMargins(0, 0, barra(finestra), 0);
    auto *area = dynamic_cast<Scorrevole *>(parti->itemAt(0)->widget());
    dividiLarghe(parti, margini, finestra);
    if (area)
        dividiLarghe(area->contenuto(), margini, finestra);
    stringi(area ? area->widget() : finestra, spazio(finestra).width() - barra(finestra));
    if (!area && !ciSta(finestra->minimumSizeHint(), finestra)) {
        parti->insertWidget(0, area = new Scorrevole, 1);
        sposta(parti, 1, parti->count() - 2, area->contenuto());
    }
    finestra->layout()->activate(); // it has set the size that the window needed before
    if (fuoco)
        fuoco->setFocus();
}

// Parts may come while the window is open.
class Guardia : public QObject
{
public:
    static void governa(QWidget *finestra)
    {
        if (std::ranges::none_of(finestra->children(), [](QObject *uno) { return dynamic_cast<Guardia *>(uno); }))
            finestra->installEventFilter(new Guardia(finestra));
    }

private:
    explicit Guardia(QWidget *finestra) : QObject(finestra), m_finestra(finestra) { }

    bool eventFilter(QObject *, QEvent *evento) override
    {
        if (evento->type() == QEvent::LayoutRequest && m_finestra->isVisible()
            && !ciSta(m_finestra->minimumSizeHint(), m_finestra)) {
            faiStare(m_finestra);
            m_finestra->setGeometry(rientrata(m_finestra->geometry(), m_finestra));
        }
        return false;
    }

    QWidget *const m_finestra;
};

} // namespace

void adattaAltezza(QWidget *finestra)
{
    finestra->layout()->activate();
    faiStare(finestra);
    finestra->resize(finestra->width(), finestra->sizeHint().height());
    const int sporge = finestra->frameGeometry().bottom() - finestra->screen()->availableGeometry().bottom();
    if (finestra->isVisible() && sporge > 0)
        finestra->move(finestra->x(), std::max(0, finestra->y() - sporge));
}

void mettiSulloSchermo(QWidget *finestra)
{
    faiStare(finestra);
    Guardia::governa(finestra);
    const QWidget *sotto = finestra->parentWidget();
    QSize voluta = finestra->testAttribute(Qt::WA_Resized) ? finestra->size() : finestra->sizeHint();
    if (finestra->property(stretta).toBool())
        voluta = voluta.expandedTo(finestra->sizeHint()); // with the scroll bar beside its content
    QRect posto = rientrata({{}, voluta}, finestra);
    posto.moveCenter(sotto && sotto->isVisible() ? sotto->window()->geometry().center() : spazio(finestra).center());
    finestra->setGeometry(rientrata(posto, finestra));
}
