#pragma once

// The words windows are laid out with. They nest as the screen does:
//
//   const Colonna contenuto{
//       Intestazione{apertura.nominativo},
//       Gruppo{u"Residenza", Modulo{{u"&Indirizzo", m_indirizzo}, {u"&CAP", Fila{m_cap, m_comune}}}},
//       m_elenco,
//       Pulsanti{{m_stampa}, {m_conferma, uscita()}},
//   };
//   disponi(this, contenuto);

// A control with the name it is known by: conNome(u"txtCognome"_s, new CampoTesto).
template<class C> C *conNome(const QString &nome, C *controllo)
{
    controllo->setObjectName(nome);
    return controllo;
}

// The label for every text: a name from the register is never taken for markup.
class Scritta : public QLabel
{
public:
    explicit Scritta(const QString &testo = {}) : QLabel(testo) { setTextFormat(Qt::PlainText); }
};

class Elemento
{
public:
    Elemento(QWidget *widget) : m_widget(widget) { }
    Elemento(QLayout *disposizione) : m_disposizione(disposizione) { }
    Elemento(const QString &testo);
    Elemento(const char16_t *testo) : Elemento(QStringView(testo).toString()) { }

    void aggiungiA(QBoxLayout *scatola) const;
    void aggiungiA(QFormLayout *modulo, const QString &testo) const;
    void aggiungiA(QGridLayout *griglia, int riga, int colonna, int larghezza) const;
    // As a single widget, for what takes no layout.
    QWidget *widget() const;
    QWidget *fuoco() const; // where a label's access key leads
    bool cresce() const; // a box for a day or a province keeps its width

protected:
    Elemento() = default;
    QWidget *m_widget = nullptr;
    QLayout *m_disposizione = nullptr;
    int m_elastico = 0;
    bool m_fissa = false; // a row of boxes that all keep their width
};

struct Spazio : Elemento
{
    Spazio() { m_elastico = 1; }
};

struct Colonna : Elemento
{
    Colonna(std::initializer_list<Elemento> elementi);
};

struct Fila : Elemento
{
    Fila(std::initializer_list<Elemento> elementi);
};

// The row of buttons, last in every window: on the left what acts inside it, on the right what ends the work, in the
// order Conferma (or Stampa, Esegui), Annulla, Uscita.
struct Pulsanti : Elemento
{
    Pulsanti(const std::vector<Elemento> &azioni, const std::vector<Elemento> &uscite);
};

// The name of a field, quieter than what stands in it. Its access key ("&Nome") leads there.
QLabel *etichetta(const QString &testo, QWidget *campo = nullptr);
QLabel *etichettaDi(const QWidget *campo); // once it is laid out; nullptr without one

// Labelled fields under one another.
struct Modulo : Elemento
{
    struct Voce
    {
        QString etichetta;
        Elemento campo;

        Voce(const char16_t *testo, const Elemento &elemento)
            : etichetta(QStringView(testo).toString()), campo(elemento)
        {
        }
        Voce(const QString &testo, const Elemento &elemento) : etichetta(testo), campo(elemento) { }
    };
    Modulo(std::initializer_list<Voce> voci) : Modulo(std::vector(voci)) { }
    explicit Modulo(const std::vector<Voce> &voci);
};

// Labelled fields beside one another, aligned in columns over all rows. The last field of a short row takes the rest.
struct Quadro : Elemento
{
    Quadro(std::initializer_list<std::initializer_list<Modulo::Voce>> righe);
};

// Whom the window is about, at its top left: who he is stands out, beside captions where there are any.
struct Intestazione : Elemento
{
    Intestazione(const QString &nome) : Intestazione({{u"", nome}}) { }
    Intestazione(std::initializer_list<Modulo::Voce> voci);
};

struct Gruppo : Elemento
{
    Gruppo(const QString &titolo, const Elemento &contenuto);
    Gruppo(const char16_t *titolo, const Elemento &contenuto) : Gruppo(QStringView(titolo).toString(), contenuto) { }

    QGroupBox *riquadro() const { return static_cast<QGroupBox *>(m_widget); }
};

struct Schede : Elemento
{
    struct Scheda
    {
        QString titolo;
        Elemento contenuto;

        Scheda(const char16_t *testo, const Elemento &elemento)
            : titolo(QStringView(testo).toString()), contenuto(elemento)
        {
        }
    };
    Schede(std::initializer_list<Scheda> schede);

    QTabWidget *linguette() const { return static_cast<QTabWidget *>(m_widget); }
};

void disponi(QWidget *finestra, const Elemento &contenuto);

// Shows or hides a field of a form together with its label.
void mostraRiga(QWidget *campo, bool mostra);

// After fields have come or gone: the window is as high as the others need, and still on the screen.
void adattaAltezza(QWidget *finestra);

// Turns to the control's tab and puts the focus there.
void portaA(QWidget *controllo);

// Before a window shows: no larger than the screen, over its opener, and with its title bar in sight. What can't fit
// scrolls above its last line, which has the buttons.
void mettiSulloSchermo(QWidget *finestra);
