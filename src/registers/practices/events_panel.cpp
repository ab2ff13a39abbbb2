/*
 * Shows the events of a professional company in a list with a detail form below, and lets the user
 * enter, change or delete them. A menu entry starts a new event: it notes the code requested and
 * opens the form, which reloads the history, adapts its rows to that kind of event and fills in
 * the proposed values. Saving and deleting go through the Stp functions with the history held in
 * m_storia, so the panel must reload that history whenever the list does. The reason chosen and
 * the state of the form decide which fields are open.
 */
#include "registers/practices/events_panel.h"

#include "national/link/notices.h"
#include "registers/common/status/company_status.h"
#include "registers/common/status/distant_day.h"

namespace {

const QString motivo = u"cd_motivo"_s;
const QString ordine = u"cd_ordine_collegio"_s;
const QString ordineEsterno = u"cd_ordine_collegio_iter_ext"_s;
const QString fine = u"dt_fine_sosp"_s;

// Describes one kind of event for the menu and the form. The columns are a list separated by
// spaces, and they must match the names under which dettaglio creates the fields.
struct Pratica
{
    QString evento;
    QString nome; // of its menu entry
    QString testo;
    QString data; // what its day is called
    QString colonne; // those of its own that it shows
};

// A column named here for at least one event is hidden for the others that don't name it. Columns
// named nowhere, such as dt_evento and the protocol, are not touched by this table.
const Pratica pratiche[]{
    {u"DI"_s, u"mnuDomanda"_s, u"&Domanda di Iscrizione"_s, u"Data Presentazione"_s,
     u"cd_motivo cd_ordine_collegio ds_motivo fl_allegato1 fl_allegato2 fl_allegato3"_s},
    {u"DR"_s, u"mnuDiniego"_s, u"Diniego d'Iscrizione"_s, u"Data Respingimento"_s, u"dt_delibera ds_motivo"_s},
    {u"IS"_s, u"mnuIscrizione"_s, u"&Iscrizione"_s, u"Data Iscrizione"_s,
     u"dt_delibera nr_sezione cd_motivo cd_ordine_collegio"_s},
    {u"SO"_s, u"mnuSospensione"_s, u"&Sospensione"_s, u"Data Sospensione"_s,
     u"dt_delibera cd_motivo ds_motivo dt_fine_sosp"_s},
    {u"TS"_s, u"mnuTermine"_s, u"&Termine Sospensione"_s, u"Data termine sosp."_s,
     u"dt_delibera cd_motivo ds_motivo"_s},
    {u"CA"_s, u"mnuCancellazione"_s, u"&Cancellazione"_s, u"Data Cancellazione"_s,
     u"dt_delibera cd_motivo cd_ordine_collegio ds_motivo"_s},
};

// Evento, Motivo and OrdineExt are not stored columns but aliases given by the query of
// Stp::elenco.
std::vector<ColonnaGriglia> colonne()
{
    return {{u"cd_iter"_s, u"Iter"_s, 0, Formato::Numero},
            {u"Evento"_s, u"Evento"_s, 24},
            {u"dt_evento"_s, u"Data"_s, 12, Formato::Data},
            {u"dt_delibera"_s, u"Delibera"_s, 12, Formato::Data},
            {u"Motivo"_s, u"Motivo"_s, 38},
            {u"ds_motivo"_s, u"Descrizione"_s, 30},
            {u"OrdineExt"_s, u"Ordine Ext."_s, 18}};
}

} // namespace

PannelloStatus::PannelloStatus(Finestra &finestra, const std::function<void()> &cambiato)
    : m_finestra(finestra),
      m_campi(finestra.sessione().schema.tabella(u"associati_status"_s)),
      m_elenco(conNome(u"dbgStatus"_s, new Griglia(colonne()))),
      m_maschera(&finestra, regole(cambiato), [this](Modo) {
          // Locks the company's row and not the single event, since each change to the events also
          // rewrites that row. The number is read when the lock is requested, so it is the company
          // shown at that moment.
          return DaBloccare{u"associati"_s, m_storia.gruppo};
      })
{
    finestra.quando(m_elenco, &Griglia::rigaCambiata, [this] {
        // While the user is writing, a change of row must not overwrite the fields with a stored
        // event.
        if (scrive())
            return;
        mostraEvento();
        m_maschera.aggiorna();
    });
}

Maschera::Regole PannelloStatus::regole(const std::function<void()> &cambiato)
{
    const Sessione &sessione = m_finestra.sessione();
    // The callback is captured by value, because these rules live on after the constructor's
    // argument is gone.
    const auto notifica = [this, &sessione, cambiato] {
        AlboUnico::notifica(sessione, &m_finestra, m_storia.gruppo, {.stp = true, .completa = true});
        cambiato();
    };
    return {.area = Area::StudiAssociati,
            .campi = {&m_campi},
            .comandi = {.inserisci = {},
                        .modifica = {u"cmdStatusModifica"_s, u"Modi&fica evento"_s},
                        .elimina = {u"cmdStatusElimina"_s, u"E&limina evento"_s}},
            .carica = [this] { carica(); },
            .nuovo = [this] { nuovo(); },
            .adatta = [this] { ImpostaModoEvento(); },
            .controlla =
                [this, &sessione] {
                    Stp::controlla(sessione, m_storia, valori());
                    confermaLontane(sessione.dialogo, {m_campi.campo<CampoData>(u"dt_evento"_s)});
                },
            .salva =
                [this, &sessione] {
                    // A new event is passed with all its values, a change with only the columns
                    // that differ.
                    m_maschera.inserisce() ? Stp::aggiungi(sessione, m_storia, valori())
                                           : Stp::modifica(sessione, m_storia, m_campi.cambiati());
                },
            .salvato = notifica,
            .presente =
                [this] {
                    const auto scelto = m_elenco->corrente();
                    // Only the last event can be changed or deleted, so the commands need it to be
                    // the selected row; an empty list has no selection and offers neither.
                    return scelto && scelto->intero(u"Progressivo") == m_storia.progressivo();
                },
            .domandaElimina = u"Confermi l'eleminazione dell'evento selezionato?"_s,
            .elimina =
                [this, &sessione, notifica] {
                    Stp::elimina(sessione, m_storia);
                    // Deleting sends the notification itself, once Stp::elimina has returned
                    // without a refusal.
                    notifica();
                },
            .domandaAbbandono = [] { return u"Confermi l'annullamento delle modifiche effettuate?"_s; },
            .annulla = [this] { m_maschera.abbandona(); }};
}

Elemento PannelloStatus::contenuto()
{
    const Gruppo cornice{u"Dettaglio Evento", dettaglio()};
    m_cornice = conNome(u"fraPratica"_s, cornice.riquadro());
    return Colonna{m_maschera.inVista(m_elenco), cornice, Fila{m_maschera.comandi(), Spazio{}}};
}

Elemento PannelloStatus::dettaglio()
{
    const auto casella = [this](const QString &colonna, const QString &nome) {
        return m_campi.crea(colonna, nome)->widget();
    };
    const auto allegato = [this](int numero, const QString &testo) {
        return m_campi.usa(u"fl_allegato%1"_s.arg(numero), new CampoSpunta(testo), u"chkAllegato%1"_s.arg(numero));
    };
    auto *motivi = m_campi.usa(motivo, new CampoLista, u"cmbMotivoEvento"_s);
    // Qt emits activated only for a choice made by the user, so filling the list or setting a
    // value from code does not run motivoScelto and clear other fields.
    m_finestra.quando(motivi, &QComboBox::activated, [this] { motivoScelto(); });
    QWidget *descrizione = casella(u"ds_motivo"_s, u"DsMotivo"_s);
    descrizione->setFixedHeight(44);
    const Modulo evento{
        {u"Data", data(u"dt_evento"_s, u"DtEvento"_s, u"La data dell'evento non è corretta!"_s)},
        {u"Data delibera", data(u"dt_delibera"_s, u"DtDelibera"_s, u"La data della delibera non è corretta!"_s)},
        {u"Nr. Iscrizione", casella(u"nr_sezione"_s, u"NrIscrizione"_s)},
        {u"Motivo evento", motivi},
        {u"Provenienza/Destinazione", ordini(ordine, u"cmbOrdineCollegio"_s)},
        {u"Data Termine Sosp.", data(fine, u"DtFineSosp"_s, u"La data della fine sospensione non è corretta!"_s)},
        {u"Descrizione", descrizione}};
    const Modulo protocollo{
        {u"Data Protocollo", data(u"dt_protocollo"_s, u"DtProtocollo"_s, u"La data del protocollo non è corretta!"_s)},
        {u"Numero Prot.", casella(u"nr_protocollo"_s, u"NrProtocollo"_s)},
        {u"Ordine/Collegio dell'iter esterno", ordini(ordineEsterno, u"cmbOrdineCollegioExt"_s)},
        {u"Iter", casella(u"cd_iter"_s, u"CdIter"_s)}};
    return Colonna{Fila{evento, protocollo},
                   allegato(1, u"atto costitutivo e statuto della società in copia autentica"_s),
                   allegato(2, u"certificato di iscrizione nel registro delle imprese"_s),
                   allegato(3, u"certificato di iscrizione all'albo o registro dei soci professionisti iscritti presso "
                               "altro ordine/collegio"_s)};
}

CampoData *PannelloStatus::data(const QString &colonna, const QString &nome, const QString &seErrata)
{
    CampoData *campo = m_campi.usa(colonna, new CampoData, nome);
    campo->seErrato(seErrata);
    return campo;
}

CampoLista *PannelloStatus::ordini(const QString &colonna, const QString &nome)
{
    CampoLista *lista = nuovaLista(
        m_finestra.db(), u"SELECT Comune, ID FROM ElencoOrdini WHERE COALESCE(CodTipoOrdine, '') = ? ORDER BY Comune"_s,
        m_finestra.sessione().edizione.siglaTipoOrdine);
    // The blank entry carries 0, the value that stands for no order in the stored events, so it
    // can be both shown and chosen.
    lista->insertItem(0, u" "_s, 0);
    return m_campi.usa(colonna, lista, nome);
}

QMenu *PannelloStatus::menu(QMenuBar *barra)
{
    QMenu *menu = barra->addMenu(u"&Pratiche STP"_s);
    for (const Pratica &pratica : pratiche) {
        menu->addAction(m_pratiche[pratica.evento] =
                            m_finestra.azione(pratica.nome, pratica.testo, [this, evento = pratica.evento] {
                                // The code must be set before the form opens, because nuovo takes
                                // the kind of event from it.
                                m_chiesto = evento;
                                m_maschera.inserisci();
                            }));
    }
    return menu;
}

void PannelloStatus::CaricaStatus(int gruppo)
{
    // The old number is compared as the new one takes its place. The warning about the sequence
    // thus appears when another company is loaded, not at each reload of the same one.
    const bool altro = std::exchange(m_storia.gruppo, gruppo) != gruppo;
    carica();
    if (altro && !m_storia.inSequenza())
        m_finestra.dialogo().mostra(u"Attenzione, la sequenza degli eventi dello status non è corretta!"_s,
                                    Icona::Avviso);
}

void PannelloStatus::carica()
{
    // The history and the list are read from the same query, so the last row of the list is the
    // event that m_storia takes as the latest.
    m_storia = Stp::Storia::di(m_finestra.db(), m_storia.gruppo);
    const Condizione sql = Stp::elenco(m_storia.gruppo);
    m_elenco->mostra(m_finestra.db(), sql.testo, sql.valori);
    m_elenco->mostraColonna(u"OrdineExt", m_storia.conIterEsterni());
    m_elenco->vaiA(m_elenco->righe() - 1);
    // Called directly, because the handler of the row change does nothing while the form is being
    // written.
    mostraEvento();
}

void PannelloStatus::mostraEvento()
{
    const auto scelto = m_elenco->corrente();
    // The form is prepared first, as this fills the list of reasons for the event; the stored
    // reason can be selected only once it is in the list.
    PreparaEvento(scelto ? scelto->testo(u"cd_evento") : QString());
    scelto ? m_campi.mostra(*scelto) : m_campi.svuota();
}

void PannelloStatus::PreparaEvento(const QString &evento)
{
    m_evento = evento;
    const auto *sua = std::ranges::find(pratiche, evento, &Pratica::evento);
    // Without an event, or with an unknown code, an empty description is used: all the rows that
    // depend on the kind of event disappear and the day is simply called "Data".
    const Pratica pratica = sua == std::end(pratiche) ? Pratica{.data = u"Data"_s} : *sua;
    m_cornice->setTitle(pratica.evento.isEmpty() ? u"Dettaglio Evento"_s : clsStpStatus::evento(evento));
    // Goes through the columns of every kind, so that rows left from the previous event are hidden
    // too. For SO, dt_fine_sosp appears while nr_sezione and the attachments vanish. A column
    // named by several kinds is set more than once, with the same result each time.
    for (const Pratica &altra : pratiche) {
        for (const QString &colonna : altra.colonne.split(u' '))
            mostraRiga(casella(colonna), pratica.colonne.split(u' ').contains(colonna));
    }
    etichettaDi(casella(u"dt_evento"_s))->setText(pratica.data);
    etichettaDi(casella(ordine))->setText(evento == u"CA" ? u"Cancellazione"_s : u"Provenienza"_s);
    riempiLista(m_campi.campo<CampoLista>(motivo), clsStpStatus::motivi(evento));
}

void PannelloStatus::nuovo()
{
    carica(); // under the lock
    // Works on the history just reloaded, and refuses if the event may no longer follow the last
    // one, before any field has been changed.
    const QVariantMap proposta = Stp::proposta(m_finestra.db(), m_storia, m_chiesto);
    PreparaEvento(m_chiesto);
    m_campi.svuota();
    // Only the proposed columns that have a field are taken over; Progressivo has none and is
    // computed when the event is saved. A column missing from the proposal arrives as an empty
    // value.
    for (const QString &colonna : {u"cd_iter"_s, u"nr_sezione"_s, motivo, ordine, ordineEsterno})
        m_campi.campo(colonna)->imposta(proposta[colonna]);
}

bool PannelloStatus::conOrdine() const
{
    // The same condition under which Stp::controlla insists on the other order.
    return (m_evento == u"DI" || m_evento == u"CA") && m_campi.valore(motivo) == u"TR"_s;
}

bool PannelloStatus::aTermine() const
{
    // Matches the check in Stp::controlla, which requires an end date for just this reason.
    return m_evento == u"SO" && m_campi.valore(motivo) == u"TD"_s;
}

// Clears what the new reason no longer calls for before the fields are locked; otherwise a value
// chosen earlier would stay in a field the user can't edit and be saved with the event. Going from
// TR to another reason, for example, resets the order to the blank entry.
void PannelloStatus::motivoScelto()
{
    if (!conOrdine())
        m_campi.campo(ordine)->imposta(0);
    if (!aTermine())
        m_campi.campo(fine)->svuota();
    ImpostaModoEvento();
}

void PannelloStatus::ImpostaModoEvento()
{
    const auto apri = [this](const QString &colonna, bool si) {
        // A field opens only if the event allows it and the form is being written; in plain
        // viewing everything stays read-only.
        m_campi.campo(colonna)->soloLettura(!si || !scrive());
    };
    apri(u"cd_iter"_s, false);
    // The registration and the end of a suspension inherit their reason through proposta, so it
    // can't be chosen here.
    apri(motivo, m_evento != u"IS" && m_evento != u"TS");
    apri(ordine, conOrdine());
    apri(fine, aTermine());
    // Whether an iter is external is decided with its application; the later events take the order
    // over from the one before and only show it.
    apri(ordineEsterno, m_evento == u"DI");
    mostraRiga(casella(ordineEsterno), m_evento == u"DI" || m_campi.valore(ordineEsterno).toInt() > 0);

    // A new event can start only with a company loaded, with the permission, and while no form of
    // the whole window is being written, not just this one.
    const bool libera =
        m_storia.gruppo && m_maschera.permesso() && std::ranges::none_of(m_finestra.maschere(), &Maschera::scrive);
    for (const auto &[evento, voce] : m_pratiche.asKeyValueRange())
        voce->setEnabled(libera && m_storia.ammette(evento));
}

QVariantMap PannelloStatus::valori() const
{
    m_campi.campo(u"dt_evento"_s)->esigiLeggibile(); // before the other days
    QVariantMap tutti = m_campi.valori();
    // The code has no field of its own, so it is added here; both the checks and the insertion
    // depend on it.
    tutti[u"cd_evento"_s] = m_evento;
    return tutti;
}
