/*
 * Two search windows share a base that holds the name boxes, the grid and the button acting on the
 * current row. Each subclass sets its columns and calls disponiElenco; from then on carica() fills
 * the grid with the query that elenco() returns, and the button hands the row's id to scegli().
 * selpistr loads at once and, by the operation it was opened with, deletes the row or opens
 * another window for it. NotPrati loads only on a search and marks the chosen row as printed.
 */
#include "core/operations.h"
#include "registers/trainee_procedures/applications/application_list.h"
#include "registers/trainee_procedures/applications/applications.h"
#include "registers/trainee_procedures/window_parts.h"
#include "ui/grid.h"

using namespace Operazioni;

namespace {

// Search boxes, the rows found, and a button that acts on one of them.
class ElencoPratiche : public Finestra
{
public:
    using Finestra::Finestra;

protected:
    void disponiElenco(const Elemento &criteri, const QString &comando, bool scrive);
    void carica();
    virtual Condizione elenco() const = 0;
    virtual void cercato() { }
    virtual void scegli(qint64 riga) = 0;

    CampoTesto *m_cognome = conNome(u"TxtCognome"_s, new CampoTesto);
    CampoTesto *m_nome = conNome(u"TxtNome"_s, new CampoTesto);
    Griglia *m_elenco = conNome(u"GrTable"_s, new Griglia);
    bool m_cercato = false; // by the user; before that it shows what waits for him

private:
    void imposta();
};

// "scrive" says that the button needs the right to modify; without it the rows can be seen but not
// acted on. When it is false, only the number of rows decides.
void ElencoPratiche::disponiElenco(const Elemento &criteri, const QString &comando, bool scrive)
{
    const bool permesso = !scrive || sessione().utente.puo(Area::PraticantiPratiche, Modificare);
    QPushButton *scelta = pulsante(u"cmdScegli"_s, comando, [this] {
        if (const auto riga = m_elenco->corrente())
            scegli(riga->lungo(u"riga"));
    });
    // The order matters: selpistr's elenco() reads m_cercato, so it is set before the load, and
    // cercato() looks at the rows found, so it comes after.
    QPushButton *ricerca = pulsante(u"ButRicerca"_s, u"&Ricerca"_s, [this] {
        m_cercato = true;
        carica();
        cercato();
        m_elenco->setFocus();
    });
    scelta->setEnabled(false);
    ricerca->setDefault(true);
    disponi(this,
            Colonna{Gruppo{u"Campi di Ricerca",
                           Fila{criteri, ricerca, pulsante(u"ButImposta"_s, u"&Imposta"_s, [this] { imposta(); })}},
                    m_elenco, Pulsanti{{}, {scelta, uscita(u"esci"_s, u"&Uscita!"_s)}}});
    resize(1000, 520);
    // Each reset of the model sets the button anew, so it never stays enabled over an empty list.
    quando(m_elenco->modello(), &QAbstractItemModel::modelReset,
           [this, scelta, permesso] { scelta->setEnabled(permesso && m_elenco->righe() > 0); });
    // Goes through click(), which does nothing on a disabled button, so the permission holds for a
    // choice made in the grid too.
    quando(m_elenco, &Griglia::scelta, [scelta] { scelta->click(); });
}

// Keeps the user's place, which must be read before the grid is refilled. If the last of five rows
// (position 4) disappears, the smaller of 4 and 3 selects the new last one; an empty list gives
// -1.
void ElencoPratiche::carica()
{
    const int posto = std::max(m_elenco->rigaCorrente(), 0);
    const Condizione sql = elenco();
    m_elenco->mostra(db(), sql.testo, sql.valori);
    m_elenco->vaiA(std::min(posto, m_elenco->righe() - 1));
}

// Finds the boxes by type, so those that a subclass adds are cleared too; front() relies on there
// being at least one. m_cercato is left as it is.
void ElencoPratiche::imposta()
{
    const QList<QLineEdit *> criteri = findChildren<QLineEdit *>();
    for (QLineEdit *campo : criteri)
        campo->clear();
    m_elenco->modello()->svuota();
    criteri.front()->setFocus();
}

// The trainees' applications that an operation decides, notifies, changes or deletes.
class selpistr : public ElencoPratiche
{
public:
    selpistr(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);

private:
    Condizione elenco() const override;
    void cercato() override;
    void scegli(qint64 riga) override;
    void elimina(qint64 riga);
    void esigiLaStessa(qint64 riga);

    CampoTesto *m_protocollo = conNome(u"txtprotocollo"_s, new CampoTesto);
};

const Catalogo::Voce<selpistr> domande(u"selpistr", Area::PraticantiPratiche);

selpistr::selpistr(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
    : ElencoPratiche(sessione, apertura, padre)
{
    // An operation not listed here gets "&Delibera", the default given further down.
    static const QHash<QString, QString> comandi{
        {NotificaDomanda, u"No&tifica"_s}, {ModificaDomanda, u"&Modifica"_s}, {EliminaDomanda, u"&Elimina"_s}};
    if (apertura.titolo.isEmpty())
        setWindowTitle(sessione.collegio.nome);
    // The operation is copied into the lambda but the session is held by reference, so the session
    // must outlive the grid's use of it.
    const auto tipo = [&sessione, operazione = apertura.operazione](const Record &domanda, Cella &cella) {
        cella.testo = DomandePrat::descrizione(domanda, operazione, sessione.edizione);
    };
    // Blanks only the cell. The record keeps its number, which esigiLaStessa compares.
    const auto numero = [](const Record &domanda, Cella &cella) {
        if (!domanda.vero(u"protocollata"))
            cella.testo.clear();
    };
    m_elenco->impostaColonne(
        {{.chiave = u"nr_protocollo"_s, .titolo = u"Num. prot."_s, .larghezza = 12, .aspetto = numero},
         {u"nome"_s, u"Cognome e Nome"_s, 32},
         {.chiave = u"tipo"_s, .titolo = u"Tipo"_s, .larghezza = 44, .aspetto = tipo},
         {u"ds_stato_next"_s, u"Stato"_s, 34}});
    disponiElenco(Quadro{{{u"Num. &prot.", m_protocollo}, {u"&Cognome", m_cognome}, {u"&Nome", m_nome}}},
                  comandi.value(apertura.operazione, u"&Delibera"_s), apertura.operazione == EliminaDomanda);
    // The button is made by disponiElenco, so it can be found only after that call.
    if (apertura.operazione == NotificaDomanda)
        findChild<QPushButton *>(u"ButRicerca"_s)->setToolTip(u"Trova anche le pratiche già notificate"_s);
    // Has to be called here and not in the base constructor, where elenco() is still pure virtual.
    carica();
}

// The last argument limits a notification list to what is still waiting; after the first search it
// is false and those already notified are found as well.
Condizione selpistr::elenco() const
{
    return DomandePrat::elenco({apertura().operazione, apertura().dati.comeOVuoto<DomandePrat::PerEsame>().si,
                                m_protocollo->testo(), m_cognome->testo(), m_nome->testo(),
                                apertura().operazione == NotificaDomanda && !m_cercato});
}

// Runs only after a search by the user, so an empty list on opening brings no message.
void selpistr::cercato()
{
    esigi(m_elenco->righe() > 0, u"Non e' stato trovato nessun elemento corrispondente alla selezione"_s, {},
          Icona::Nessuna);
}

void selpistr::scegli(qint64 riga)
{
    const QString &operazione = apertura().operazione;
    if (operazione == EliminaDomanda)
        return elimina(riga);
    esigiLaStessa(riga);
    esigi(operazione != NotificaDomanda || DomandePrat::notificabile(db(), riga),
          u"Dati non trovati per la selezione effettuata !"_s, {}, Icona::Errore, u"Errore!"_s);
    const QString finestra = operazione == ModificaDomanda   ? u"domprat"_s
                             : operazione == NotificaDomanda ? u"frm10"_s
                                                             : u"istrprat"_s;
    const Passaggio esito =
        Catalogo::apri(sessione(), finestra, {.operazione = operazione, .classe = u"P"_s, .riga = riga}, this);
    // A confirmed decision closes the list as well. After a change, a notification or a decision
    // given up, the list is read again and stays open.
    if (esito.confermato && finestra == u"istrprat")
        return accept();
    carica();
}

// The row is checked after the question, since others may delete it while the question is on
// screen. The window closes once nothing is left to list.
void selpistr::elimina(qint64 riga)
{
    proseguiSe(dialogo().confermaConNo(u"Confermi la cancellazione della pratica selezionata?"_s,
                                       u"CANCELLAZIONE PRATICHE"_s, Icona::Errore));
    esigiLaStessa(riga);
    DomandePrat::elimina(sessione(), riga);
    dialogo().mostra(PratichePrat::eseguita);
    carica();
    if (m_elenco->righe() == 0)
        accept();
}

// The row of an application deleted at another workstation passes to the next one that is filed.
void selpistr::esigiLaStessa(qint64 riga)
{
    // Compares with the grid's current row, so call it before any reload. If the grid shows
    // 120093015 for row 81 and that row now holds 120101200, it is another application and is
    // refused.
    esigi(DomandePrat::leggi(db(), riga).testo(u"nr_protocollo") == m_elenco->corrente()->testo(u"nr_protocollo"),
          u"La domanda non è più in archivio!"_s);
}

// The deliberations of del_praticante, and whether their notice was printed.
class NotPrati : public ElencoPratiche
{
public:
    // No carica() here: the grid is filled when the user searches.
    NotPrati(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
        : ElencoPratiche(sessione, apertura, padre)
    {
        setWindowTitle(sessione.collegio.nome);
        m_elenco->impostaColonne({{u"cd_matr"_s, u"Matricola"_s, 10, Formato::Numero},
                                  {u"nome"_s, u"Cognome e Nome"_s, 40},
                                  {u"tipo"_s, u"Tipo"_s, 16},
                                  {u"stato"_s, u"Stato"_s, 16}});
        disponiElenco(Quadro{{{u"&Cognome", m_cognome}, {u"&Nome", m_nome}}}, u"&Segna come stampata"_s, true);
    }

private:
    Condizione elenco() const override
    {
        return DomandePrat::delibereDaNotificare(m_cognome->testo(), m_nome->testo());
    }

    // The reload shows the list as it stands after the mark; unlike a deletion in selpistr, no
    // question is asked first.
    void scegli(qint64 riga) override
    {
        DomandePrat::segnaStampata(db(), riga);
        carica();
    }
};

const Catalogo::Voce<NotPrati> delibere(u"NotPrati", Area::PraticantiPratiche);

} // namespace
