/*
 * Shows the bookings of one postal class, or of all, in a grid where they can be deleted and their
 * cost changed. The operation code the window was opened with is the filter, which diTipo() and
 * elenco() turn into the query for the grid and for the check before deleting. Deletion hands the
 * rows as displayed to elimina() or eliminaTutte(), which refuse if those bookings have changed in
 * the table since. Costs are edited in frmetch4, opened with D for the standard ones or with A for
 * one booking.
 */
#include "core/editor.h"
#include "mail/labels/booking/bookings.h"
#include "mail/labels/hint_line.h"
#include "ui/grid.h"

using namespace Etichette;

namespace {

const QString titoloCancella = u"CANCELLA INDIRIZZI"_s;

std::vector<ColonnaGriglia> colonne()
{
    const auto tipo = [](const Record &riga, Cella &cella) {
        static const QMap<QString, QString> nomi{{u"R"_s, u"Raccomandata"_s},
                                                 {u"AR"_s, u"Raccomandata A.R. "_s},
                                                 {u"A"_s, u"Assicurata"_s},
                                                 {u"OR"_s, u"Posta ordinaria"_s}};
        // A code that is not in the map gives an empty cell.
        cella.testo = nomi.value(riga.testo(u"tipo_posta"));
    };
    return {
        {u"progressivo"_s, u"Progr."_s, 8, Formato::Numero},
        {.chiave = u"classe"_s, .titolo = u"Tipo"_s, .centrata = true},
        {u"cd_matr"_s, u"Codice"_s, 9, Formato::Numero},
        {u"data_sped"_s, u"Data"_s, 12, Formato::Data},
        {.chiave = u"tipo_posta"_s, .titolo = u"Tipo lettera"_s, .larghezza = 20, .aspetto = tipo},
        {u"costo"_s, u"Costo"_s, 10, Formato::Euro},
        {.chiave = u"destinatario"_s,
         .titolo = u"Destinatario"_s,
         .larghezza = 44,
         .aspetto = [](const Record &riga, Cella &cella) { cella.testo = riga.testo(u"destinatario").toUpper(); }},
    };
}

} // namespace

// The bookings of the postal class that the operation code names.
class frmetch3 : public Finestra
{
public:
    frmetch3(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);

private:
    void carica();
    void esigiPrenotazioni() const;
    void cancella();
    void cancellaTutto();
    void cambiaCosto();

    // Declared before m_maschera, and so built before it: the functions handed to m_maschera in
    // the constructor use the grid.
    Griglia *m_griglia = conNome(u"Grid1"_s, new Griglia(colonne()));
    Maschera m_maschera;
};

static const Catalogo::Voce<frmetch3> voce(u"frmetch3", Area::Etichette);

frmetch3::frmetch3(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
    : Finestra(sessione, apertura, padre),
      m_maschera(this,
                 {
                     .area = Area::Etichette,
                     .comandi = {.elimina = {u"cancella"_s, u"C&ancella"_s}, .uscita = {u"esci"_s, u"&Uscita!"_s}},
                     .carica = [this] { carica(); },
                     .presente = [this] { return m_griglia->righe() > 0; },
                     .primaDiEliminare =
                         [this] {
                             esigiPrenotazioni();
                             esigi(!m_griglia->selezionate().isEmpty(), u"Nessun indirizzo selezionato!"_s);
                         },
                     .domandaElimina = u"Confermi la cancellazione degli indirizzi selezionati?"_s,
                     .elimina = [this] { cancella(); },
                     .titoloElimina = titoloCancella,
                 })
{
    setWindowTitle(u"Visualizza Prenotazioni Stampe Etichette"_s);
    m_griglia->setSelectionMode(QAbstractItemView::ExtendedSelection);
    QPushButton *tutto = pulsante(u"cancellatutto"_s, u"Cancella &tutto"_s, [this] { cancellaTutto(); });
    // this->sessione() is the window's own; plain sessione would mean the constructor's parameter,
    // which the lambda does not capture.
    QPushButton *affranca = pulsante(u"affranca"_s, u"A&ffrancatura"_s, u"frmetch4"_s, [this] {
        Catalogo::apri(this->sessione(), u"frmetch4"_s, {.operazione = u"D"_s}, this);
    });
    const Colonna contenuto{
        Fila{conNome(u"prcollegio"_s, new Scritta(sessione.collegio.citta)), Spazio{},
             conNome(u"dataora"_s, new Scritta(testoData(dialogo().oggi())))},
        conAiuto(u"Cliccando due volte sulla colonna costo se ne modifica il valore"_s, m_griglia),
        new RigaDiAiuto(this),
        m_maschera.pulsanti(
            {m_maschera.comeModifica(tutto), conAiuto(u"Imposta il costo di una affrancatura"_s, affranca)}),
    };
    disponi(this, contenuto);
    // The button comes from m_maschera.pulsanti() and is looked up by name among the window's
    // children, so this must follow disponi().
    conAiuto(u"Cancella le etichette selezionate "_s, findChild<QPushButton *>(u"cancella"_s));
    quando(m_griglia, &Griglia::scelta, [this] { cambiaCosto(); });
    m_maschera.avvia();
}

void frmetch3::carica()
{
    // Keeps the place over a reload. With row 9 current and ten rows cut to eight, min(9, 7) goes
    // to the new last row; an empty grid gives -1.
    const int posto = std::max(m_griglia->rigaCorrente(), 0);
    const Condizione sql = elenco(diTipo(apertura().operazione));
    m_griglia->mostra(db(), sql.testo, sql.valori);
    m_griglia->vaiA(std::min(posto, m_griglia->righe() - 1));
}

void frmetch3::esigiPrenotazioni() const
{
    // Asks the database and not the grid, whose rows may be older.
    const Condizione sql = elenco(diTipo(apertura().operazione));
    esigi(db().esiste(sql.testo, sql.valori), u"Non ci sono etichette da cancellare!"_s);
}

void frmetch3::cancella()
{
    std::vector<Prenotazione> scelte;
    for (const int riga : m_griglia->selezionate())
        scelte.push_back(Prenotazione::da(m_griglia->modello()->record(riga)));
    elimina(db(), scelte);
}

void frmetch3::cancellaTutto()
{
    esigiPrenotazioni();
    proseguiSe(dialogo().confermaConNo(u"Confermi la cancellazione di tutti gli indirizzi ?"_s, titoloCancella));
    // Set up after the question, it reloads whether eliminaTutte() succeeds or throws, so after a
    // refusal the user sees the present bookings. It runs in a destructor, which must not let an
    // exception out, hence tenta().
    const auto aggiorna = qScopeGuard([this] { tenta([this] { m_maschera.ricarica(); }); });
    std::vector<Prenotazione> viste;
    // The rows as loaded, in the order of progressivo that elenco() gives, because eliminaTutte()
    // compares them one by one.
    std::ranges::transform(m_griglia->modello()->tutti(), std::back_inserter(viste), Prenotazione::da);
    eliminaTutte(db(), apertura().operazione, viste);
}

void frmetch3::cambiaCosto()
{
    const auto riga = m_griglia->corrente();
    if (!riga || m_griglia->currentIndex().column() != m_griglia->modello()->colonna(u"costo"))
        return;
    // The whole booking goes along, not just its number, so that saving can check that the number
    // still belongs to it.
    Catalogo::apri(sessione(), u"frmetch4"_s, {.operazione = u"A"_s, .dati = Prenotazione::da(*riga)}, this);
    m_maschera.ricarica();
}
