#pragma once

#include "core/window.h"

#include <source_location>

class Griglia;

// Works a window as a user's hands and eyes do. A control that is missing, hidden, disabled or read-only ends the test,
// with the line that asked for it; one on another tab is turned to.
//
//   Pilota scheda(prova.sessione, u"frm01", {.cdMatr = membro});
//   scheda.premi(u"cmdModifica");
//   scheda.scrivi(u"TxtCognome", u"D'AMICO");
//   scheda.quandoSiApre(u"frmFisc2", [](Pilota &figlia) { figlia.premi(u"cmdCalcolato"); });
//   scheda.premi(u"cmdConferma");
class Pilota
{
public:
    // The name of a control or a window, and the line of the test that gave it.
    struct Nome
    {
        using Luogo = std::source_location;
        Nome(const QString &nome, Luogo dove = Luogo::current()) : testo(nome), luogo(dove) { }
        Nome(const char16_t *nome, Luogo dove = Luogo::current()) : Nome(QStringView(nome).toString(), dove) { }

        QString testo;
        Luogo luogo;
    };
    // What no user could have done.
    struct Impossibile : std::logic_error
    {
        Impossibile(const Nome &nome, const QString &perche);
    };

    enum Inattese { Fallisce, ChiudeLeAltre }; // when a window opens that the test didn't announce

    // Opens a window of the catalogue; aperta() is False when it declined.
    Pilota(const Sessione &sessione, const Nome &finestra, const Passaggio &apertura = {},
           Inattese inattese = Fallisce);
    explicit Pilota(QWidget *finestra); // one that somebody else owns; shows it
    Pilota() = default; // none: for logic that opens one, run with agisci()
    Pilota(const Pilota &) = delete;
    ~Pilota();

    // A button, a tick, an option or a menu entry.
    void premi(const Nome &nome);
    void spunta(const Nome &nome, bool si = true);
    // Types over what a box holds and leaves it.
    void scrivi(const Nome &nome, QStringView testo);
    void digita(const Nome &nome, QStringView testo); // ... and stays in it
    // An entry of a list, one of a group of options, or a tab, by its text.
    void scegli(const Nome &nome, QStringView testo);
    // To the control that has the focus.
    void tasto(Qt::Key tasto, Qt::KeyboardModifiers con = {}, Nome::Luogo dove = Nome::Luogo::current());
    void chiudi(Nome::Luogo dove = Nome::Luogo::current()); // the close box

    // Rows of a grid or a list count from 0.
    void vaiA(const Nome &elenco, int riga);
    void vaiA(const Nome &griglia, QStringView chiave, const QVariant &valore);
    void seleziona(const Nome &elenco, const QList<int> &righe);
    void segna(const Nome &elenco, int riga, bool si = true); // the row's tick
    void apriRiga(const Nome &elenco, int riga); // double click
    void apriCella(const Nome &griglia, int riga, QStringView chiave); // ... where the column matters

    // The next action must open this window over ours; the function works it. What it leaves open is closed. A modal
    // window that nobody expects ends the test.
    void quandoSiApre(const Nome &finestra, std::function<void(Pilota &)> azioni = {});
    // Waits for what the window does on its own time.
    void attendi(const std::function<bool()> &condizione, Nome::Luogo dove = Nome::Luogo::current());

    QString testo(const Nome &nome); // what a box, list, label or button shows; of options, the chosen one
    QStringList voci(const Nome &nome); // what a list offers
    bool spuntato(const Nome &nome);
    int righe(const Nome &elenco);
    QString cella(const Nome &griglia, int riga, QStringView chiave);
    QStringList colonna(const Nome &griglia, QStringView chiave);
    bool visibile(const Nome &nome); // on this tab or another
    bool attivo(const Nome &nome); // the user can press or change it
    QString fuoco() const; // the name of the control that has it
    bool aperta() const { return m_finestra && m_finestra->isVisible(); }
    const Passaggio &esito() const;

    // For what the words above can't say.
    QWidget *finestra() const { return m_finestra; }
    template<class C = QWidget> C *trova(const Nome &nome) { return come<C>(nome, cerca(nome)); }
    // Runs something as an action of the user: windows that it opens are answered.
    void agisci(const Nome &nome, const std::function<void()> &azione);

private:
    struct Attesa
    {
        Nome finestra;
        std::function<void(Pilota &)> azioni;
    };

    template<class C> static C *come(const Nome &nome, QObject *controllo)
    {
        if (auto *trovato = dynamic_cast<C *>(controllo))
            return trovato;
        throw Impossibile(nome, u"è un controllo di altro tipo"_s);
    }
    QObject *cerca(const Nome &nome) const;
    QObject *guarda(const Nome &nome); // in sight
    QObject *prendi(const Nome &nome); // in sight, usable, and with the focus
    QModelIndex indice(const Nome &nome, const QAbstractItemView *elenco, int riga) const;
    void rispondi(const Nome &nome, QDialog *figlia);

    std::unique_ptr<Finestra> m_propria;
    QPointer<QWidget> m_finestra;
    std::vector<Attesa> m_attese;
    const Inattese m_inattese = Fallisce;
};
