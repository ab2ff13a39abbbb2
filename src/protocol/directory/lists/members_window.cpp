/*
 * Two windows that work together on the members of one list. The first shows them in a grid and a
 * read-only card, and removes, empties or prints; to add, it opens either the second window, which
 * searches parties of one kind, or the generation window. It hands both a DopoAggiunta that calls
 * its own carica, so each addition shows at once underneath. Each change goes straight to the
 * database and is followed by a fresh load, so the grid is never patched by hand.
 */
#include "core/window.h"
#include "prints/data/report_printing.h"
#include "protocol/directory/lists/lists.h"
#include "protocol/directory/search_keys.h"
#include "ui/fields.h"
#include "ui/grid.h"

using Liste::DopoAggiunta;

// The members of one list, opened with its key as the row and its name as text. Every change is written at once.
class frmProtListaComponenti : public Finestra
{
public:
    frmProtListaComponenti(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);

private:
    Elemento scheda();
    std::vector<Elemento> comandi();
    void carica();
    void mostra();
    void aggiungi(const QString &tipo);
    void genera();
    void cancella();
    void svuota();

    // Read once from the opening data, which the base class already holds when this field is set.
    const int id_lista = int(apertura().riga);
    Griglia *m_griglia = conNome(u"grdComponenti"_s, new Griglia({{u"denominazione"_s, u"Denominazione"_s, 40},
                                                                  {u"attenzione"_s, u"C.A."_s, 16},
                                                                  {u"citta"_s, u"Città"_s, 22},
                                                                  {u"indirizzo"_s, u"Indirizzo"_s, 28},
                                                                  {u"cap"_s, u"CAP"_s, 6},
                                                                  {u"provincia"_s, u"Prov."_s}}));
    QLabel *m_posizione = etichetta({});
    // The card's fields by column name: scheda() fills it, and mostra() uses each key to read the
    // same column from the current row.
    QHash<QString, CampoTesto *> m_scheda;
};

// Adds parties of one kind to a list, one at a time. The operation is their letter, the row the list's key.
class frmProtRicComponenti : public Finestra
{
public:
    frmProtRicComponenti(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);

private:
    void carica();
    void cerca();
    void aggiungi();

    CampoTesto *m_testo = conNome(u"txtCerca"_s, new CampoTesto);
    Griglia *m_griglia = conNome(u"grdRicerca"_s, new Griglia({{u"denominazione"_s, u"Denominazione"_s, 60}}));
    QPushButton *m_aggiungi = pulsante(u"cmdAggiungi"_s, u"&Aggiungi"_s, [this] { aggiungi(); });
};

// Both names are also written where the windows are opened through Catalogo::apri, so they must be
// changed together.
static const Catalogo::Voce<frmProtListaComponenti> componenti(u"frmProtListaComponenti", Area::Protocollo);
static const Catalogo::Voce<frmProtRicComponenti> ricerca(u"frmProtRicComponenti", Area::Protocollo);

frmProtListaComponenti::frmProtListaComponenti(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
    : Finestra(sessione, apertura, padre)
{
    setWindowTitle(u"Componenti della Lista - "_s + apertura.testo);
    QPushButton *stampa = pulsante(u"cmdStampa"_s, u"&Stampa"_s, [this] {
        // The report is built at each click, so it prints the members as they are in the database
        // at that moment.
        Stampe::stampa(this->sessione(), Liste::stampa(this->sessione(), id_lista), windowTitle(), true, this);
    });
    // scheda() runs here and creates the card's fields, so this must come before carica(), which
    // fills them.
    disponi(this, Colonna{Schede{{u"Tabella", m_griglia}, {u"Scheda", scheda()}}, m_posizione,
                          Pulsanti{comandi(), {stampa, uscita()}}});
    quando(m_griglia, &Griglia::rigaCambiata, [this] { mostra(); });
    carica();
}

Elemento frmProtListaComponenti::scheda()
{
    const auto dato = [this](const QString &colonna) {
        // The column name serves both as the widget's name and as the key, so it must be one of
        // the columns that sqlComponenti returns.
        CampoTesto *campo = m_scheda[colonna] = conNome(colonna, new CampoTesto);
        campo->soloLettura(true);
        return campo;
    };
    return Modulo{{u"Denom.", dato(u"denominazione"_s)}, {u"C.A.", dato(u"attenzione"_s)},
                  {u"Indirizzo", dato(u"indirizzo"_s)},  {u"Cap", dato(u"cap"_s)},
                  {u"Città", dato(u"citta"_s)},          {u"Prov.", dato(u"provincia"_s)}};
}

std::vector<Elemento> frmProtListaComponenti::comandi()
{
    std::vector<Elemento> tutti;
    const auto comando = [&](const QString &nome, const QString &testo, const std::function<void()> &daFare) {
        QPushButton *nuovo = pulsante(nome, testo, daFare);
        // Every button made here changes the list and so needs the right to modify; printing and
        // leaving are created elsewhere and stay available.
        nuovo->setEnabled(sessione().utente.puo(Area::Protocollo, Modificare));
        tutti.emplace_back(nuovo);
    };
    // The PROTOCOLLO edition gets no buttons for members, trainees or generation; only
    // correspondents can be added there.
    const bool conRegistri = !sessione().edizione.e({u"PROTOCOLLO"});
    if (conRegistri)
        comando(u"cmdAggiungiA"_s, u"Aggiungi &Iscritto"_s, [this] { aggiungi(u"A"_s); });
    comando(u"cmdAggiungiC"_s, u"Aggiungi &Corrisp."_s, [this] { aggiungi(u"C"_s); });
    if (conRegistri) {
        comando(u"cmdAggiungiP"_s, u"Aggiungi &Praticante"_s, [this] { aggiungi(u"P"_s); });
        comando(u"cmdGenera"_s, u"&Genera Lista"_s, [this] { genera(); });
    }
    comando(u"cmdCancella"_s, u"C&ancella"_s, [this] { cancella(); });
    comando(u"cmdSvuota"_s, u"S&vuota lista"_s, [this] { svuota(); });
    return tutti;
}

void frmProtListaComponenti::carica()
{
    // The position is kept over the reload. If the last of 5 rows, index 4, is deleted, 4 rows
    // remain and min(4, 3) selects index 3, the new last one. With no rows left the result is -1.
    const int posto = std::max(m_griglia->rigaCorrente(), 0);
    m_griglia->mostra(db(), Liste::sqlComponenti(sessione(), id_lista));
    m_griglia->vaiA(std::min(posto, m_griglia->righe() - 1));
    // Called directly, so that card and position are right even if the reload leaves the row
    // number as it was.
    mostra();
}

void frmProtListaComponenti::mostra()
{
    const auto riga = m_griglia->corrente();
    // Rows count from 0 and the user from 1: index 0 of 12 reads "Record 1 di 12". Without a row
    // the text is empty.
    m_posizione->setText(riga ? u"Record %1 di %2"_s.arg(m_griglia->rigaCorrente() + 1).arg(m_griglia->righe())
                              : QString());
    // Without a current row each field gets an empty value, so nothing of a deleted member stays
    // on the card.
    for (const auto &[colonna, campo] : m_scheda.asKeyValueRange())
        campo->imposta(riga ? riga->valore(colonna) : QVariant());
}

void frmProtListaComponenti::aggiungi(const QString &tipo)
{
    // The letter travels as the operation and comes back as the member's kind. The function passed
    // along uses this window, which must therefore still exist when it is called.
    Catalogo::apri(sessione(), u"frmProtRicComponenti"_s,
                   {.operazione = tipo, .riga = id_lista, .dati = DopoAggiunta{[this] { carica(); }}}, this);
}

void frmProtListaComponenti::genera()
{
    Catalogo::apri(sessione(), u"frmProtListaGenerazione"_s,
                   {.riga = id_lista, .dati = DopoAggiunta{[this] { carica(); }}}, this);
}

void frmProtListaComponenti::cancella()
{
    const auto riga = m_griglia->corrente();
    // The test for a row comes first, so no question is asked when nothing is selected, and riga
    // may be dereferenced below.
    proseguiSe(riga && dialogo().confermaConNo(u"Cancellare il componente selezionato ?"_s));
    // The key alone is not enough, as the same id may belong to a member of another kind.
    Liste::togli(db(), id_lista, {riga->testo(u"tipo"), riga->intero(u"id")});
    carica();
}

void frmProtListaComponenti::svuota()
{
    // An already empty list raises no question.
    proseguiSe(m_griglia->righe() > 0
               && dialogo().confermaConNo(u"Confermi la cancellazione di tutti i componenti della lista ?"_s));
    Liste::svuota(db(), id_lista);
    carica();
}

frmProtRicComponenti::frmProtRicComponenti(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
    : Finestra(sessione, apertura, padre)
{
    // The title names the place searched for each letter that the members window can pass; another
    // letter would leave the plain title.
    static const QHash<QString, QString> dove{
        {u"C"_s, u" nei Corrispondenti"_s}, {u"A"_s, u" nell'Ravi"_s}, {u"P"_s, u" nei Praticanti"_s}};
    setWindowTitle(u"Ricerca"_s + dove.value(apertura.operazione));
    disponi(this, Colonna{Modulo{{u"&Cerca", m_testo}}, m_griglia, Pulsanti{{}, {m_aggiungi, uscita()}}});
    m_aggiungi->setEnabled(sessione.utente.puo(Area::Protocollo, Modificare));
    // Enter adds the current row, so names can be typed and added one after another without the
    // mouse.
    m_aggiungi->setDefault(true);
    scorriDa(m_testo, m_griglia);
    quando(m_testo, &QLineEdit::textChanged, [this] { cerca(); });
    // Goes through the button instead of calling aggiungi(), because a click on a disabled button
    // does nothing: without the right to modify, choosing a row adds nothing either.
    quando(m_griglia, &Griglia::scelta, [this] { m_aggiungi->click(); });
    carica();
}

void frmProtRicComponenti::carica()
{
    // The party just added is missing from the new rows, so the same position now holds the one
    // that followed it. After the last row, the limit below steps back by one.
    const int posto = std::max(m_griglia->rigaCorrente(), 0);
    const Condizione sql = Liste::aggiungibili(sessione(), int(apertura().riga), apertura().operazione);
    m_griglia->mostra(db(), sql.testo, sql.valori);
    m_griglia->vaiA(std::min(posto, m_griglia->righe() - 1));
}

void frmProtRicComponenti::cerca()
{
    const QString inizio = m_testo->text();
    const QVariantList nomi = m_griglia->modello()->valori(u"denominazione"_s);
    // Looks for the first name that begins with the typed text, whatever its case. Nothing is
    // filtered: the grid only moves there, and stays put if no name fits. An empty text fits the
    // first row.
    const auto primo = std::ranges::find_if(
        nomi, [&](const QVariant &nome) { return nome.toString().startsWith(inizio, Qt::CaseInsensitive); });
    if (primo != nomi.end())
        m_griglia->vaiA(int(primo - nomi.begin()));
}

void frmProtRicComponenti::aggiungi()
{
    const auto riga = m_griglia->corrente();
    // Happens when no party is left to add, or none is selected.
    if (!riga)
        return;
    // The rows carry only id and name, so the kind comes from the operation that also chose the
    // query.
    Liste::aggiungi(db(), int(apertura().riga), {apertura().operazione, riga->intero(u"id")});
    // Set at the first addition and never taken back, so the outcome stays confirmed however the
    // user goes on.
    m_esito.confermato = true;
    carica();
    m_testo->selectAll(); // ready for the next name
    // The members window beneath reloads now, while this one stays open for more.
    apertura().dati.comeOVuoto<DopoAggiunta>().avvisa();
}
