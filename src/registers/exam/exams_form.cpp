/*
 * Builds the parts of the exams window: the rules for its two lists, the contents of the tabs and
 * the menu. The exam list drives the rest: showing an exam makes it the owner of the candidate
 * list, whose current row fills the card. The rules are mostly callbacks into the window, which
 * run after it is built. Saving and deleting a candidate take their own path, because an outcome
 * also concerns the trainee's record and a deletion changes what the tabs show.
 */
#include "registers/exam/exams.h"
#include "registers/exam/exams_window.h"

// What the exams window is made of.
namespace {

const QString domandaElimina = u"Confermi l'eliminazione del record corrente?"_s;

// The codes are the values stored in cd_promosso. The blank entry has no code and stands for an
// outcome not yet known.
const std::vector<VoceLista> esiti{
    {u" "_s, {}}, {u"Promosso"_s, u"S"_s}, {u"Non Promosso"_s, u"N"_s}, {u"Non Presente"_s, u"X"_s}};

ColonnaGriglia colonnaEsito()
{
    ColonnaGriglia colonna{u"cd_promosso"_s, u"Esito esame"_s, 13};
    // Translates stored codes into text for the grid, from the same list the card uses, so a new
    // outcome is added in one place. Trimming turns the blank entry into an empty cell.
    for (const VoceLista &esito : esiti)
        colonna.valori.insert(esito.codice.toString(), esito.testo.trimmed());
    return colonna;
}

} // namespace

// Called while the window's members are still being initialised, before m_candidati exists. The
// callbacks may use it only because they run later; nothing outside them may touch it here.
// m_cdMatr is declared earlier and is already set.
MascheraElenco::Regole frmEsami_Abilitazione::regoleEsami()
{
    return {
        .area = Area::Praticanti,
        .tabella = Esami::tabella,
        .obbligatori = {{u"DataOrdinanza"_s, u"Indicare la data dell'Ordinanza!"_s},
                        {u"DataEsame"_s, u"Indicare la data dell'Esame!"_s}},
        .griglia = u"dbgRicerca"_s,
        .colonne = {{u"ID"_s, u"ID"_s, 4, Formato::Numero},
                    {u"Descrizione"_s, u"Descrizione"_s, 28},
                    {u"DataOrdinanza"_s, u"Data Ordinanza"_s, 0, Formato::Data},
                    {u"DataEsame"_s, u"Data Esame"_s, 12, Formato::Data},
                    {u"Istituto1"_s, u"1° Istituto"_s, 22},
                    {u"Istituto2"_s, u"2° Istituto"_s, 22},
                    {u"Istituto3"_s, u"3° Istituto"_s, 22}},
        .elenco = [this] { return Esami::elenco(m_cdMatr); },
        .comandi = {.inserisci = {u"cmdNuovo"_s, u"&Nuovo"_s}, .elimina = {u"cmdElimina"_s, u"&Elimina"_s}},
        .domandaElimina = domandaElimina,
        .scelta =
            [this] {
                // In a window opened for one trainee, choosing an exam leads straight to that
                // trainee's card; otherwise it leads to the exam's details.
                mostra(m_cdMatr ? Scheda : Dettaglio);
                // The frame is hidden for an exam without candidates, and then there is no grid to
                // give the focus to.
                if (m_iscritti->isVisible())
                    m_candidati.griglia()->setFocus();
            },
        .mostra = [this] { m_candidati.impostaProprietario(Esami::candidati(esame()).proprietario); },
        .controlla = [this] { confermaDati(); },
    };
}

// Begins with exam 0 as owner; the mostra callback of the exam rules puts the real one in its
// place. The list itself asks for the current exam each time, so it needs no such change.
MascheraElenco::Regole frmEsami_Abilitazione::regoleCandidati()
{
    return {
        .area = Area::Praticanti,
        .tabella = Esami::candidati(0),
        .griglia = u"dbgIscrittiEsame"_s,
        .colonne = {{u"CognomeNome"_s, u"Cognome e Nome"_s, 26},
                    {u"NumIscrizione"_s, u"Num. Iscrizione"_s},
                    {u"dt_invito_esame"_s, u"Data Invito Esame"_s, 0, Formato::Data},
                    {u"dt_invio_richiesta"_s, u"Data Invio Richiesta"_s, 0, Formato::Data},
                    colonnaEsito(),
                    {u"istituto"_s, u"Istituto"_s, 20},
                    {u"commissione"_s, u"Commissione"_s},
                    {u"votazione"_s, u"Votazione"_s},
                    {u"ds_note"_s, u"Note"_s, 12}},
        .elenco = [this] { return Esami::elencoCandidati(esame(), m_cdMatr); },
        .comandi = {.inserisci = {},
                    .modifica = {u"cmdModificaScheda"_s, u"&Modifica"_s},
                    .elimina = {u"cmdEliminaScheda"_s, u"&Elimina"_s}},
        .domandaElimina = domandaElimina,
        .scelta = [this] { mostra(Scheda); },
        .adatta = [this] { adatta(); },
        .controlla =
            [this] {
                // Each field is checked before the question is asked, so nobody confirms data that
                // cannot be read.
                std::ranges::for_each(m_candidati.campi().tutti(), &Campo::esigiLeggibile);
                confermaDati();
            },
        .salva =
            [this](const QVariantMap &cambiati) {
                // Replaces the plain save, so that the outcome also reaches the trainee's record.
                // The row id it returns identifies the saved row in the list.
                Esami::salvaScheda(db(), *m_candidati.corrente(), cambiati);
                return m_candidati.corrente()->lungo(u"riga");
            },
        .elimina = [this](const Record &candidato) { eliminaScheda(candidato); },
    };
}

// The empty entry takes a choice back.
CampoLista *frmEsami_Abilitazione::istituti(bool primo) const
{
    // Institutes appear in the order of their row ids, not alphabetically.
    CampoLista *lista = nuovaLista(db(), u"SELECT istituto FROM istituti ORDER BY rowid"_s);
    // Only the first list shows the hint, and only when the table has no institutes; the count is
    // taken before this entry goes in. With an empty table the first list asks for an institute
    // and the others stay blank.
    lista->insertItem(0, primo && lista->count() == 0 ? u"Inserire almeno un istituto"_s : QString());
    lista->setMinimumContentsLength(28);
    return lista;
}

Elemento frmEsami_Abilitazione::dettaglio()
{
    CampiTabella &campi = m_esami.campi();
    // Creates a date field bound to its column, with its own message for an unreadable date.
    const auto data = [&](const QString &colonna, const QString &seErrata) {
        auto *campo = campi.crea<CampoData>(colonna);
        campo->seErrato(seErrata);
        return campo;
    };
    // The window name is captured by value because the click comes long after this call has ended.
    // The exam is asked for at the click, so the window opens for the one that is current then.
    const auto apri = [this](const QString &nome, const QString &testo, const QString &aiuto, const QString &finestra) {
        QPushButton *comando =
            pulsante(nome, testo, [this, finestra] { Catalogo::apri(sessione(), finestra, {.riga = esame()}, this); });
        comando->setToolTip(aiuto);
        // Collected here so that adatta can switch these buttons on and off together.
        return m_perEsame.emplace_back(comando);
    };
    const Fila dati{
        Modulo{{u"&Descrizione", campi.crea<CampoTesto>(u"Descrizione"_s)},
               {u"Data &Ordinanza Ministeriale", data(u"DataOrdinanza"_s, u"Indicare la data dell'Ordinanza!"_s)},
               {u"Data Sess&ione Esame", data(u"DataEsame"_s, u"Indicare la data dell'Esame!"_s)}},
        Modulo{{u"&1° Istituto", campi.usa(u"Istituto1"_s, istituti(true))},
               {u"&2° Istituto", campi.usa(u"Istituto2"_s, istituti())},
               {u"&3° Istituto", campi.usa(u"Istituto3"_s, istituti())}}};
    const Fila comandi{
        m_esami.comandi(), Spazio{},
        apri(u"cmdStampa"_s, u"Stam&pa"_s, u"Stampa Partecipanti per Ministero"_s, u"frmStampaEsami"_s),
        apri(u"cmdEsporta"_s, u"Espor&ta"_s, u"Esporta Dati Partecipanti su file Excel"_s, u"frmExportEsami"_s)};
    // The candidates and the selection panel share this area, and adatta shows one or the other,
    // or neither without an exam. The minimum height stops the area from collapsing when both are
    // hidden.
    QWidget *sotto = Colonna{candidati(), m_esami.comeModifica(m_selezione)}.widget(); // keeps the room of both
    sotto->layout()->setContentsMargins({});
    sotto->setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Expanding);
    sotto->setMinimumHeight(320);
    return Colonna{dati, comandi, sotto};
}

Elemento frmEsami_Abilitazione::candidati()
{
    // Lets several rows be marked, which togli then removes in one go.
    m_candidati.griglia()->setSelectionMode(QAbstractItemView::ExtendedSelection);
    QPushButton *ricerca = m_esami.inVista(pulsante(u"cmdRicerca"_s, u"&Ricerca"_s, [this] { cerca(); }));
    ricerca->setToolTip(u"Ricerca candidato per cognome"_s);
    // Enter goes through the button rather than calling cerca directly, so it does nothing while
    // the button is disabled.
    connect(m_cognome, &QLineEdit::returnPressed, ricerca, &QPushButton::click);
    const Fila comandi{
        etichetta(u"Co&gnome"_s, m_cognome),
        m_cognome,
        ricerca,
        Spazio{},
        m_esami.comeModifica(pulsante(u"cmdAggiungi"_s, u"Aggiungi all'Esame"_s, u"RicPrat"_s, [this] { aggiungi(); })),
        m_esami.comeModifica(pulsante(u"cmdTogli"_s, u"Elimina dall'Esame"_s, [this] { togli(); }))};
    // Sets m_iscritti, which adatta and the choice of an exam use without testing for null. This
    // must run before the lists are started.
    return m_iscritti = conNome(u"fraIscrittiEsame"_s, Gruppo{u"", Colonna{m_candidati.griglia(), comandi}}.riquadro());
}

Elemento frmEsami_Abilitazione::scheda()
{
    // The fields belong to the candidate list, so they follow its current row and are saved by its
    // rules. The two labels at the top are not fields; adatta fills them.
    CampiTabella &campi = m_candidati.campi();
    return Colonna{Modulo{{u"Iscritto", m_iscritto},
                          {u"Esame", m_descrizione},
                          {u"Data &Invito all'Esame", campi.crea<CampoData>(u"dt_invito_esame"_s)},
                          {u"Data Invio &Richiesta", campi.crea<CampoData>(u"dt_invio_richiesta"_s)},
                          {u"Is&tituto", campi.usa(u"istituto"_s, istituti())},
                          {u"C&ommissione", campi.crea<CampoTesto>(u"commissione"_s)},
                          {u"&Votazione", campi.crea<CampoTesto>(u"votazione"_s)},
                          {u"Esito esame", campi.usa(u"cd_promosso"_s, nuovaLista(esiti))},
                          {u"", campi.usa(u"fl_istruttoria"_s, new CampoSpunta(u"Istruttoria &da definire"_s))},
                          {u"&Note", campi.crea<CampoMemo>(u"ds_note"_s)}},
                   Fila{m_candidati.comandi(), Spazio{}}};
}

Elemento frmEsami_Abilitazione::ricalcolo()
{
    // The tab that holds this button stays hidden until the menu opens it.
    QPushButton *avvio = m_esami.inVista(pulsante(u"cmdRicalcola"_s, u"&Ricalcola"_s, [this] { ricalcola(); }));
    return Colonna{m_calcolo, Fila{avvio, Spazio{}}, Spazio{}};
}

QMenuBar *frmEsami_Abilitazione::creaMenu()
{
    QAction *ricalcolo = azione(u"mnuRicalcolo"_s, u"&Ricalcolo Scadenza Pratica"_s, [this] {
        // Each opening starts from the way of counting in force, not from a choice left over from
        // before. The tab is then revealed by mostra.
        m_calcolo->imposta(Esami::modoCalcolo(sessione()));
        mostra(Ricalcolo);
    });
    ricalcolo->setEnabled(m_esami.permesso());
    auto *barra = new QMenuBar;
    barra->addMenu(u"&Strumenti"_s)->addAction(ricalcolo);
    return barra;
}
