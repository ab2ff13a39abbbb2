/*
 * Lists the applications to one register that an operation can act on, and hands the chosen one to
 * the window for that operation, or deletes it on the spot. The operation in apertura() steers
 * everything: the title and button text, the filter of the list and what scelta() does with a row.
 * The constructor wires the buttons and ends with a first load; a search, a confirmed choice and a
 * deletion load the list again through carica(). After a deliberation or a deletion the window
 * closes itself once the list is empty.
 */
#include "core/operations.h"
#include "core/window.h"
#include "registers/procedures/application_list.h"
#include "registers/procedures/applications.h"
#include "registers/procedures/procedure_fields.h"
#include "ui/enter_key.h"
#include "ui/fields.h"
#include "ui/grid.h"

using namespace Operazioni;

namespace {

// What the list is for, and the button that does it.
std::pair<QString, QString> scopo(const QString &operazione)
{
    static const QHash<QString, std::pair<QString, QString>> scopi{
        {DeliberaIscrizione, {u"Domande di iscrizione da deliberare"_s, u"&Delibera"_s}},
        {DeliberaCancellazione, {u"Domande di cancellazione da deliberare"_s, u"&Delibera"_s}},
        {NotificaDomanda, {u"Pratiche da notificare"_s, u"No&tifica"_s}},
        {ModificaDomanda, {u"Domande da modificare"_s, u"&Modifica"_s}},
        {EliminaDomanda, {u"Domande da eliminare"_s, u"&Elimina"_s}},
    };
    // An operation that is not in the table gets the general wording for deliberations, which
    // matches scelta(), where such an operation opens the deliberation window.
    return scopi.value(operazione, {u"Domande da deliberare"_s, u"&Delibera"_s});
}

} // namespace

// The applications to one register that an operation decides, notifies, changes or deletes.
class frmDomandeAlbo : public Finestra
{
public:
    frmDomandeAlbo(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);

private:
    void carica();
    void ricerca();
    void imposta();
    void scelta();
    void elimina(const Record &domanda);

    CampoTesto *m_protocollo = conNome(u"txtprotocollo"_s, new CampoTesto);
    CampoTesto *m_cognome = conNome(u"TxtCognome"_s, new CampoTesto);
    CampoTesto *m_nome = conNome(u"TxtNome"_s, new CampoTesto);
    Griglia *m_elenco;
    QPushButton *m_uscita = uscita(u"esci"_s, u"&Uscita!"_s);
    bool m_cercato = false; // by the user; before that it shows what waits for him
};

// Windows are opened by this name, as scelta() does with its own targets through Catalogo::apri,
// so the string must stay equal to what callers pass.
static const Catalogo::Voce<frmDomandeAlbo> voce(u"frmDomandeAlbo", Area::AlboPratiche);

frmDomandeAlbo::frmDomandeAlbo(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
    : Finestra(sessione, apertura, padre),
      m_elenco(conNome(u"GrTable"_s, new Griglia({{u"nr_protocollo"_s, u"Num. prot."_s, 12},
                                                  {u"nome"_s, u"Cognome e Nome"_s, 32},
                                                  {u"tipo"_s, u"Tipo"_s, 48},
                                                  {u"ds_stato_next"_s, u"Stato"_s, 24}})))
{
    const auto [titolo, comando] = scopo(apertura.operazione);
    // A title given by whoever opens the window wins over the one built here.
    if (apertura.titolo.isEmpty())
        setWindowTitle(titolo + u" - "_s + nomeRegistro(sessione, apertura.elencoSpeciale));
    QPushButton *scegli = pulsante(u"cmdScegli"_s, comando, [this] { scelta(); });
    scegli->setEnabled(false);
    // The button follows the number of rows at each reset of the model. The connection is made
    // before the carica() at the end of the constructor, so that the first load counts too.
    quando(m_elenco->modello(), &QAbstractItemModel::modelReset,
           [this, scegli] { scegli->setEnabled(m_elenco->righe() > 0); });
    // The local button hides the method of the same name, hence this->ricerca() in the lambda.
    QPushButton *ricerca = pulsante(u"ButRicerca"_s, u"&Ricerca"_s, [this] { this->ricerca(); });
    ricerca->setDefault(true);
    TastoInvio::accogli(m_uscita);
    if (apertura.operazione == NotificaDomanda)
        ricerca->setToolTip(u"Trova anche le pratiche già notificate"_s);
    disponi(this,
            Colonna{
                Gruppo{u"Campi di Ricerca",
                       Fila{Quadro{{{u"Num. &prot.", m_protocollo}, {u"&Cognome", m_cognome}, {u"&Nome", m_nome}}},
                            ricerca, pulsante(u"ButImposta"_s, u"&Imposta"_s, [this] { imposta(); })}},
                m_elenco,
                Pulsanti{{}, {scegli, m_uscita}},
            });
    resize(1000, 520);
    quando(m_elenco, &Griglia::scelta, [this] { scelta(); });
    carica();
}

void frmDomandeAlbo::carica()
{
    // soloDaNotificare is true for a notification until the first search: the window opens with
    // what is still to be notified, and a search also finds what already was. For the other
    // operations it is false from the start.
    const Condizione elenco =
        Domande::elenco({.operazione = apertura().operazione,
                         .elencoSpeciale = apertura().elencoSpeciale,
                         .protocollo = m_protocollo->testo(),
                         .cognome = m_cognome->testo(),
                         .nome = m_nome->testo(),
                         .soloDaNotificare = apertura().operazione == NotificaDomanda && !m_cercato},
                        sessione().edizione);
    m_elenco->mostra(db(), elenco.testo, elenco.valori);
}

void frmDomandeAlbo::ricerca()
{
    // Must be set before carica(), which reads it. Nothing sets it back, so later reloads, after a
    // notification for instance, keep the wider list.
    m_cercato = true;
    carica();
    if (m_elenco->righe() == 0)
        return dialogo().mostra(u"Non e' stato trovato nessun elemento corrispondente alla selezione"_s);
    m_elenco->setFocus();
    m_elenco->vaiA(0);
}

void frmDomandeAlbo::imposta()
{
    for (CampoTesto *campo : {m_protocollo, m_cognome, m_nome})
        campo->clear();
    // Empties the grid without a query; the rows come back with the next search. m_cercato is left
    // as it is.
    m_elenco->modello()->svuota();
    m_protocollo->setFocus();
}

void frmDomandeAlbo::scelta()
{
    const auto riga = m_elenco->corrente();
    if (!riga)
        return;
    const QString &operazione = apertura().operazione;
    if (operazione == EliminaDomanda)
        return elimina(*riga);
    // The listed record is turned into the rowid, because the protocol number may belong to more
    // than one application.
    const qint64 domanda = Domande::rigaElencata(db(), *riga);
    // Whatever is neither a change nor a notification goes to the deliberation window, including
    // operations that scopo() does not know.
    const QString finestra = operazione == ModificaDomanda   ? u"frm06"_s
                             : operazione == NotificaDomanda ? u"frm10"_s
                                                             : u"frmistr"_s;
    const Passaggio esito =
        Catalogo::apri(sessione(), finestra, {.operazione = operazione, .classe = u"C"_s, .riga = domanda}, this);
    if (!esito.confermato)
        return;
    // The confirmed operation may have taken the application out of the list, or changed what its
    // row shows.
    carica();
    // After a change or a notification the window stays open, even with an empty list.
    if (finestra != u"frmistr")
        return;
    if (m_elenco->righe() == 0)
        return accept();
    m_uscita->setFocus(); // Enter leaves, unless he goes on with the next one
}

void frmDomandeAlbo::elimina(const Record &domanda)
{
    // The right to modify is checked before the question, so that nobody confirms a deletion he
    // may not make.
    proseguiSe(sessione().utente.puo(Area::AlboPratiche, Modificare));
    if (!dialogo().confermaConNo(u"Confermi la cancellazione della pratica selezionata?"_s, u"CANCELLAZIONE PRATICHE"_s,
                                 Icona::Errore))
        return;
    // Domande::elimina returns nothing, so the success message relies on a refusal leaving this
    // method as an exception; the list is then not reloaded either.
    Domande::elimina(sessione(), Domande::rigaElencata(db(), domanda));
    dialogo().mostra(u"Operazione correttamente eseguita"_s);
    carica();
    if (m_elenco->righe() == 0)
        accept();
}
