/*
 * Counts the bookings of the chosen postal class and opens the windows that print, show or sort
 * them. Buttons and menu entries all go through apri(), which hands the class on as the operation
 * code and then refreshes the figures. ContaPrenotazioni() is the one place that sets the count,
 * the state of the print group and the text of the sorting order. It runs at the start, at each
 * change of class and after each window opened from here.
 */
#include "core/window.h"
#include "mail/labels/booking/bookings.h"
#include "mail/labels/hint_line.h"
#include "mail/labels/print_order.h"
#include "ui/fields.h"

using namespace Etichette;

// The way to all that happens to the bookings. The windows behind it get the chosen postal class as their operation.
class frmetch : public Finestra
{
public:
    frmetch(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);

private:
    QPushButton *verso(const QString &finestra, const QString &nome, const QString &testo, const QString &aiuto);
    QMenuBar *menu();
    void apri(const QString &finestra);
    void ContaPrenotazioni();

    // The values are the codes of the postal classes: they serve both as key into the totals and
    // as operation code of the next window. The choice starts with all classes.
    CampoOpzioni *m_tipo = conNome(u"Option3D1"_s, new CampoOpzioni({{u"R&accomandata"_s, u"R"_s},
                                                                     {u"A&ssicurata"_s, u"A"_s},
                                                                     {u"Ra&ccomandata A.R."_s, u"AR"_s},
                                                                     {u"Posta ordi&naria"_s, u"OR"_s},
                                                                     {u"&Tutte"_s, ogniTipo}},
                                                                    ogniTipo));
    QLabel *m_quante = conNome(u"nrecord"_s, new Scritta);
    QLabel *m_ordinamento = conNome(u"ordinamento"_s, new Scritta);
    // Kept to switch the whole group, with its two buttons, in one go.
    QGroupBox *m_stampa;
};

// Enters the window in the catalogue under this name, with the area for labels.
static const Catalogo::Voce<frmetch> voce(u"frmetch", Area::Etichette);

frmetch::frmetch(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
    : Finestra(sessione, apertura, padre)
{
    setWindowTitle(u"Gestione stampa etichette"_s);
    m_quante->setToolTip(u"Numero etichette"_s);
    // Measured on a full sample order, so that the line has room for such a description even when
    // a shorter one is shown first.
    m_ordinamento->setMinimumWidth(fontMetrics().horizontalAdvance(Ordinamento{u"012"_s}.descrizione()));
    const Gruppo selezione{u"Selezione", m_tipo};
    const Gruppo stampa{
        u"Stampa Etichette",
        Colonna{Fila{etichetta(u"N. etichette"_s), m_quante, Spazio{}},
                etichetta(u"Restano prenotate anche dopo la stampa:\nsi cancellano da \"Visualizza\"."_s), Spazio{},
                verso(u"frmetch1"_s, u"cmdstampa"_s, u"Stam&pa..."_s, u"Premere per stampare..."_s),
                verso(u"frmetch3"_s, u"cmdlista"_s, u"&Visualizza..."_s, u"Visualizza i dati da stampare"_s)}};
    m_stampa = stampa.riquadro();
    const Colonna contenuto{
        Fila{selezione, stampa},
        Gruppo{u"Ordinamento", Fila{m_ordinamento, Spazio{},
                                    verso(u"frmetch2"_s, u"cmdordina"_s, u"Or&dina..."_s, u"Ordinamento di stampa"_s)}},
        new RigaDiAiuto(this), Pulsanti{{}, {uscita(u"cmdEsci"_s, u"Uscita"_s)}}, // Alt+U is the menu's
    };
    disponi(this, contenuto);
    layout()->setMenuBar(menu());
    quando(m_tipo, &CampoOpzioni::cambiata, [this] { ContaPrenotazioni(); });
    // The first class was set before the signal was connected, so the first count has to be asked
    // for.
    ContaPrenotazioni();
}

// Makes a button that leads to another window. The help text becomes its status tip, which
// RigaDiAiuto shows while the mouse is over it.
QPushButton *frmetch::verso(const QString &finestra, const QString &nome, const QString &testo, const QString &aiuto)
{
    return conAiuto(aiuto, pulsante(nome, testo, finestra, [this, finestra] { apri(finestra); }));
}

// These entries don't depend on the count: with no bookings the print group is off, yet the
// formats can still be reached from here.
QMenuBar *frmetch::menu()
{
    auto *barra = new QMenuBar(this);
    barra->addAction(azione(u"esci"_s, u"&Uscita!"_s, [this] { close(); }));
    barra->addMenu(u"&Opzioni"_s)
        ->addActions({
            azione(u"etch"_s, u"&Formato etichette..."_s, [this] { apri(u"frmetch1"_s); }),
            azione(u"ordina"_s, u"O&rdinamento Stampa..."_s, [this] { apri(u"frmetch2"_s); }),
            azione(u"disra"_s, u"Stampa &Distinta delle raccomandate..."_s, [this] { apri(u"frmStampaDistinta"_s); }),
        });
    return barra;
}

void frmetch::apri(const QString &finestra)
{
    Catalogo::apri(sessione(), finestra, {.operazione = m_tipo->valore().toString()}, this);
    // The window just used may have removed bookings or changed the order, so both are read again.
    ContaPrenotazioni();
}

void frmetch::ContaPrenotazioni()
{
    // Asks the database anew each time, and keeps no count between calls. With 3 bookings in the
    // class the label shows 3 and the group is on; with 0 it is off.
    const int quante = totali(db()).value(m_tipo->valore().toString()).quante;
    m_quante->setNum(quante);
    m_stampa->setEnabled(quante > 0);
    m_ordinamento->setText(Ordinamento::descrizioneLetta());
}
