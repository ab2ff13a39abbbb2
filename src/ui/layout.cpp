/*
 * Turns a nested description of a window into Qt layouts. An Elemento carries a widget, a layout
 * or a stretch; the composite kinds add their parts to a new layout or container through
 * aggiungiA, and the level above takes that in the same way. Controls get their parent when
 * disponi or widget() sets the layout on a widget. etichettaDi, mostraRiga and portaA climb or
 * search those parents, so they need controls that are already laid out.
 */
#include "ui/layout.h"

#include "ui/enter_key.h"
#include "ui/field_name.h"

namespace {

// Widgets that deserve the room that is left over.
bool siAllarga(const QWidget *widget)
{
    return qobject_cast<const QAbstractScrollArea *>(widget) || qobject_cast<const QTabWidget *>(widget);
}

} // namespace

QLabel *etichetta(const QString &testo, QWidget *campo)
{
    auto *nuova = new Scritta(testo);
    nuova->setProperty("etichetta", true);
    nuova->setBuddy(campo);
    // Maximum lets the label shrink but never widen, so spare room goes to the field.
    nuova->setSizePolicy(QSizePolicy::Maximum, QSizePolicy::Preferred);
    return nuova;
}

QLabel *etichettaDi(const QWidget *campo)
{
    // A label is a sibling of its field once both are laid out, and the buddy set by etichetta
    // ties the two. The field must have a parent.
    const auto vicine = campo->parentWidget()->findChildren<QLabel *>(QString(), Qt::FindDirectChildrenOnly);
    const auto sua = std::ranges::find(vicine, campo, &QLabel::buddy);
    return sua == vicine.end() ? nullptr : *sua;
}

QString nomeDi(const QWidget *campo)
{
    // An accessible name wins over the label. From a label "&Indirizzo:" the result is
    // "Indirizzo"; with neither, it is empty.
    const QLabel *sua = campo->accessibleName().isEmpty() ? etichettaDi(campo) : nullptr;
    return sua ? sua->text().remove(u'&').remove(u':').simplified() : campo->accessibleName();
}

Elemento::Elemento(const QString &testo) : m_widget(new Scritta(testo)) { }

void Elemento::aggiungiA(QBoxLayout *scatola) const
{
    if (m_disposizione)
        scatola->addLayout(m_disposizione);
    else if (m_widget)
        scatola->addWidget(m_widget, siAllarga(m_widget) ? 1 : 0);
    else
        scatola->addStretch(m_elastico);
}

void Elemento::aggiungiA(QFormLayout *modulo, const QString &testo) const
{
    if (m_disposizione)
        modulo->addRow(etichetta(testo, fuoco()), m_disposizione);
    else
        modulo->addRow(etichetta(testo, fuoco()), m_widget);
}

void Elemento::aggiungiA(QGridLayout *griglia, int riga, int colonna, int larghezza) const
{
    // No alignment lets the element fill its cells; AlignLeft keeps a fixed one at its own width.
    // A stretch adds nothing to a grid.
    if (m_disposizione)
        griglia->addLayout(m_disposizione, riga, colonna, 1, larghezza, cresce() ? Qt::Alignment() : Qt::AlignLeft);
    else if (m_widget)
        griglia->addWidget(m_widget, riga, colonna, 1, larghezza, cresce() ? Qt::Alignment() : Qt::AlignLeft);
}

bool Elemento::cresce() const
{
    if (!m_widget)
        return !m_fissa;
    // A fixed width shows either as a lowered maximum or as a policy without the grow flag, so
    // both are checked.
    return m_widget->maximumWidth() == QWIDGETSIZE_MAX
           && m_widget->sizePolicy().horizontalPolicy() & QSizePolicy::GrowFlag;
}

QWidget *Elemento::fuoco() const
{
    if (m_widget || !m_disposizione || m_disposizione->count() == 0) // isEmpty() until the window shows
        return m_widget;
    // Null if the first item is itself a layout or a stretch; the label then has no buddy.
    return m_disposizione->itemAt(0)->widget();
}

QWidget *Elemento::widget() const
{
    if (m_widget)
        return m_widget;
    // The new container has no parent yet, and it takes over the layout: ask only once for an
    // element that holds one.
    auto *contenitore = new QWidget;
    m_disposizione->setContentsMargins({});
    contenitore->setLayout(m_disposizione);
    return contenitore;
}

Colonna::Colonna(std::initializer_list<Elemento> elementi)
{
    auto *scatola = new QVBoxLayout;
    for (const Elemento &elemento : elementi)
        elemento.aggiungiA(scatola);
    m_disposizione = scatola;
}

Fila::Fila(std::initializer_list<Elemento> elementi)
{
    auto *scatola = new QHBoxLayout;
    for (const Elemento &elemento : elementi)
        elemento.aggiungiA(scatola);
    // Kept for cresce(), by which a grid decides whether to align this row left. Nested layouts
    // and stretches count as growing.
    m_fissa = std::ranges::none_of(elementi, &Elemento::cresce);
    if (m_fissa)
        scatola->addStretch(); // boxes that keep their width stay together
    m_disposizione = scatola;
}

Pulsanti::Pulsanti(const std::vector<Elemento> &azioni, const std::vector<Elemento> &uscite)
{
    auto *fila = new QHBoxLayout;
    fila->setContentsMargins(0, 6, 0, 0);
    for (const Elemento &azione : azioni)
        azione.aggiungiA(fila);
    fila->addSpacing(18);
    fila->addStretch();
    for (const Elemento &uscita : uscite)
        uscita.aggiungiA(fila);
    // Enter is proposed for the first exit only where there are several; a lone exit button
    // doesn't get it.
    if (QWidget *principale = uscite.size() > 1 ? uscite.front().fuoco() : nullptr)
        TastoInvio::proponi(principale);
    m_disposizione = fila;
}

Modulo::Modulo(const std::vector<Voce> &voci)
{
    auto *modulo = new QFormLayout;
    modulo->setLabelAlignment(Qt::AlignRight | Qt::AlignVCenter);
    modulo->setFieldGrowthPolicy(QFormLayout::AllNonFixedFieldsGrow);
    for (const Voce &voce : voci)
        voce.campo.aggiungiA(modulo, voce.etichetta);
    m_disposizione = modulo;
}

Quadro::Quadro(std::initializer_list<std::initializer_list<Modulo::Voce>> righe)
{
    auto *griglia = new QGridLayout;
    // Two grid columns, label and field, for each entry of the longest row. At least one row is
    // required.
    const int colonne = 2 * int(std::ranges::max(righe, {}, [](const auto &riga) { return riga.size(); }).size());
    bool qualcunoCresce = false;
    int posto = 0;
    for (const auto &riga : righe) {
        int colonna = 0;
        for (const Modulo::Voce &voce : riga) {
            griglia->addWidget(etichetta(voce.etichetta, voce.campo.fuoco()), posto, colonna,
                               Qt::AlignRight | Qt::AlignVCenter);
            // With rows of three and two fields there are 6 columns: the short row's last label is
            // in column 2, and its field spans 6 - 2 - 1 = 3 columns, 3 to 5. The address
            // comparison works because the loop takes entries by reference.
            const int larghezza = &voce == riga.end() - 1 ? colonne - colonna - 1 : 1;
            voce.campo.aggiungiA(griglia, posto, colonna + 1, larghezza);
            // A field that spans several columns gives no stretch, which would widen only the
            // first of them for every row.
            if (voce.campo.cresce() && larghezza == 1)
                griglia->setColumnStretch(colonna + 1, 1);
            qualcunoCresce |= voce.campo.cresce();
            colonna += 2;
        }
        ++posto;
    }
    if (!qualcunoCresce)
        griglia->setColumnStretch(colonne, 1); // boxes that keep their width stay together
    m_disposizione = griglia;
}

Intestazione::Intestazione(std::initializer_list<Modulo::Voce> voci)
{
    auto *fila = new QHBoxLayout;
    for (const Modulo::Voce &voce : voci) {
        // Each entry must lead to a label, as a plain text does; only that label is added to the
        // row.
        auto *chi = qobject_cast<QLabel *>(voce.campo.fuoco());
        chi->setProperty("intestazione", true);
        chi->setTextInteractionFlags(Qt::TextSelectableByMouse);
        if (!voce.etichetta.isEmpty())
            fila->addWidget(etichetta(voce.etichetta, chi));
        fila->addWidget(chi, &voce == voci.end() - 1 ? 1 : 0); // the last one takes the rest
        fila->addSpacing(16);
    }
    m_disposizione = fila;
}

Gruppo::Gruppo(const QString &titolo, const Elemento &contenuto)
{
    m_widget = new QGroupBox(titolo);
    disponi(m_widget, contenuto);
}

Schede::Schede(std::initializer_list<Scheda> schede)
{
    auto *linguette = new QTabWidget;
    for (const Scheda &scheda : schede) {
        auto *pagina = new QWidget;
        disponi(pagina, scheda.contenuto);
        linguette->addTab(pagina, scheda.titolo);
    }
    m_widget = linguette;
}

void disponi(QWidget *finestra, const Elemento &contenuto)
{
    // Sets the layout on the window at once, so that what is added next becomes its child. Groups
    // and tab pages come through here too, but only a dialog has its Enter key governed, after its
    // contents are in.
    auto *scatola = new QVBoxLayout(finestra);
    contenuto.aggiungiA(scatola);
    if (auto *dialogo = qobject_cast<QDialog *>(finestra))
        TastoInvio::governa(dialogo);
}

void mostraRiga(QWidget *campo, bool mostra)
{
    for (QFormLayout *modulo : campo->window()->findChildren<QFormLayout *>()) {
        // indexOf finds only direct items of the form. A box inside a Fila is not one, and falls
        // through to the code below.
        if (modulo->indexOf(campo) >= 0)
            return modulo->setRowVisible(campo, mostra);
    }
    campo->setVisible(mostra);
    // In a Fila the label belongs to the first box, so hiding another box leaves the label in
    // sight.
    if (QLabel *sua = etichettaDi(campo))
        sua->setVisible(mostra);
}

void portaA(QWidget *controllo)
{
    for (QWidget *pagina = controllo; !pagina->isWindow(); pagina = pagina->parentWidget()) {
        // A QTabWidget keeps its pages in an inner stack, so it is the page's grandparent.
        // Climbing on to the window turns the outer tabs too where they are nested.
        if (auto *linguette = qobject_cast<QTabWidget *>(pagina->parentWidget()->parentWidget());
            linguette && linguette->indexOf(pagina) >= 0)
            linguette->setCurrentWidget(pagina);
    }
    for (QWidget *sopra = controllo->parentWidget(); sopra; sopra = sopra->parentWidget()) {
        if (auto *scorrevole = qobject_cast<QScrollArea *>(sopra))
            scorrevole->ensureWidgetVisible(controllo);
    }
    controllo->setFocus(Qt::TabFocusReason);
    // Qt selects only in the active window, and after a message box that is not yet this one.
    if (auto *casella = qobject_cast<QLineEdit *>(controllo))
        casella->selectAll();
}
