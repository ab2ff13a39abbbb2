#pragma once

// The words windows are laid out with. They nest as the screen does:
//
//   const Colonna contenuto{
//       Gruppo{u"Residenza", Modulo{{u"&Indirizzo", m_indirizzo}, {u"&CAP", Fila{m_cap, m_comune}}}},
//       m_elenco,
//       Fila{Spazio{}, m_conferma, m_annulla},
//   };
//   disponi(this, contenuto);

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

// The name of a field, quieter than what stands in it. Its access key ("&Nome") leads there.
QLabel *etichetta(const QString &testo, QWidget *campo = nullptr);
QLabel *etichettaDi(const QWidget *campo); // once it is laid out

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
    Modulo(std::initializer_list<Voce> voci);
};

// Labelled fields beside one another, aligned in columns over all rows. The last field of a short row takes the rest.
struct Quadro : Elemento
{
    Quadro(std::initializer_list<std::initializer_list<Modulo::Voce>> righe);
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
