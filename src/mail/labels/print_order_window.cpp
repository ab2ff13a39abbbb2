/*
 * Lets the user build the order of his labels by moving keys between a list of free ones and a
 * list of chosen ones. The rows of the second list, from top to bottom, are the order itself, and
 * scelto reads them back whenever it is needed. The stored order fills the lists at the start, and
 * nothing is stored again before the user confirms.
 */
#include "core/window.h"
#include "mail/labels/print_order.h"

using Etichette::Ordinamento;

class frmetch2 : public Finestra
{
public:
    frmetch2(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);

private:
    QPushButton *freccia(const QString &nome, const QString &testo, QListWidget *da, QListWidget *a);
    void sposta(QListWidget *da, QListWidget *a);
    Ordinamento scelto() const;

    QListWidget *m_liberi = conNome(u"List1"_s, new QListWidget);
    QListWidget *m_scelti = conNome(u"List2"_s, new QListWidget);
    // Shows the stored description until the first move, when sposta builds a new one from the
    // list.
    QLabel *m_descrizione = conNome(u"descrivi"_s, new Scritta(Ordinamento::descrizioneLetta()));
};

static const Catalogo::Voce<frmetch2> voce(u"frmetch2", Area::Etichette);

// The item adds itself to the end of the list, which then owns it. The name is for the eye; scelto
// reads the digit kept as user data.
static void aggiungi(QListWidget *lista, QChar chiave)
{
    (new QListWidgetItem(Ordinamento::nomeDi(chiave), lista))->setData(Qt::UserRole, chiave);
}

frmetch2::frmetch2(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
    : Finestra(sessione, apertura, padre)
{
    setWindowTitle(u"Ordinamento stampa etichette"_s);
    const QString chiavi = Ordinamento::letto().chiavi;
    for (const QChar chiave : chiavi)
        aggiungi(m_scelti, chiave);
    // The keys that the stored order lacks go to the free list, so that each key stands in exactly
    // one of the two.
    for (const QChar chiave : {Ordinamento::Cap, Ordinamento::Comune, Ordinamento::Nome}) {
        if (!chiavi.contains(chiave))
            aggiungi(m_liberi, chiave);
    }
    QPushButton *conferma = pulsante(u"cmdconferma"_s, u"&Conferma"_s, [this] {
        scelto().salva();
        m_esito.confermato = true;
        close();
    });
    const Colonna contenuto{
        Fila{Colonna{etichetta(u"Campi:"_s, m_liberi), m_liberi},
             Colonna{Spazio{}, freccia(u"somma"_s, u">>"_s, m_liberi, m_scelti),
                     freccia(u"togli"_s, u"<<"_s, m_scelti, m_liberi), Spazio{}},
             Colonna{etichetta(u"Ordinata per:"_s, m_scelti), m_scelti}},
        m_descrizione,
        Pulsanti{{}, {conferma, uscita(u"cmdannulla"_s, u"&Annulla"_s)}},
    };
    disponi(this, contenuto);
}

// The button follows the selection of the list it takes from. A selection there clears the other
// list, whose own handler then disables the opposite arrow and, finding nothing selected, clears
// nothing in return.
QPushButton *frmetch2::freccia(const QString &nome, const QString &testo, QListWidget *da, QListWidget *a)
{
    QPushButton *nuova = pulsante(nome, testo, [=, this] { sposta(da, a); });
    nuova->setEnabled(false);
    quando(da, &QListWidget::itemDoubleClicked, [=, this] { sposta(da, a); });
    quando(da, &QListWidget::itemSelectionChanged, [=] {
        nuova->setEnabled(!da->selectedItems().isEmpty());
        if (nuova->isEnabled())
            a->clearSelection();
    });
    return nuova;
}

void frmetch2::sposta(QListWidget *da, QListWidget *a)
{
    // takeItem gives up the item and addItem takes it over. It lands at the end, so a key just
    // chosen weighs least: Comune added after CAP makes "02".
    a->addItem(da->takeItem(da->currentRow()));
    da->clearSelection();
    m_descrizione->setText(scelto().descrizione());
}

Ordinamento frmetch2::scelto() const
{
    Ordinamento ordine;
    for (int riga = 0; riga < m_scelti->count(); ++riga)
        ordine.chiavi += m_scelti->item(riga)->data(Qt::UserRole).toChar();
    return ordine;
}
