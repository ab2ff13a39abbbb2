/*
 * Shows a search form over a list and turns the row that the user picks into the window's result,
 * m_esito. The form's fields are gathered into a RicercaPersona, whose statement fills the list; a
 * choice then fills m_esito and, depending on the opener's operation, opens a further window,
 * closes the picker, or both. The count and the buttons that need a list follow the number of
 * rows, so conta has to run after every step here that changes the rows.
 */
#include "registers/members/search/picker.h"
#include "registers/members/search/search_base.h"
#include "ui/choices.h"
#include "ui/progress.h"

// The person picker: finds a member and does with him what the operation code of its opener says. Hands back his class,
// key, registration number and register.
class frm00 : public FinestraRicerca
{
public:
    frm00(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);

private:
    Elemento azioni();
    QPushButton *strumenti();
    RicercaPersona daCampi() const;
    void ricerca();
    void imposta();
    void scegli();
    void apriFinestra(const QString &finestra);
    void selezioneAvanzata();
    void conta();

    // Looked up once from the opener's operation code and held by reference: it says which status
    // is forced, which window follows a choice and whether the picker then closes.
    const OperazioneScelta &m_operazione;
    BarraScelte *m_stato;
    // Its codes are booleans, true for the order by number, and daCampi reads them with toBool.
    BarraScelte *m_ordine;
    BarraScelte *m_verso;
    QLabel *m_conteggio;
    QPushButton *m_avanzata;
    QWidget *m_azioni; // in sight while there is a list
};

// Whoever may open its opener may pick; the windows that it leads to ask for their own rights.
static const Catalogo::Voce<frm00> voce(u"frm00", Area::Libera);

// The codes of m_stato are the ones that RicercaPersona::status compares, with the empty code for
// everybody. A code added here without a branch there would search without a status condition.
frm00::frm00(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
    : FinestraRicerca(sessione, apertura, padre, PannelloCriteri::Scelta),
      m_operazione(OperazioneScelta::trova(apertura.operazione)),
      m_stato(new BarraScelte({{u"optZ0"_s, u"Iscritti"_s, u"IS"_s},
                               {u"optZ1"_s, u"Cancellati"_s, u"CA"_s},
                               {u"optZ2"_s, u"Sospesi"_s, u"SO"_s},
                               {u"optZ3"_s, u"Tutti"_s, u""_s},
                               {u"optZ4"_s, u"Iscritti e Sospesi"_s, u"I+S"_s}})),
      m_ordine(new BarraScelte({{u"optCampo0"_s, u"Cognome"_s, false}, {u"optCampo1"_s, u"Iscrizione"_s, true}})),
      m_verso(barraVerso()),
      m_conteggio(new QLabel),
      m_avanzata(pulsante(u"cmdSelezioneAvanzata"_s, u"&Selezione avanzata"_s, [this] { selezioneAvanzata(); }))
{
    if (apertura.titolo.isEmpty())
        setWindowTitle(sessione.collegio.nome
                       + (apertura.elencoSpeciale ? u" - Gestione Elenco Speciale"_s : u" - Gestione Ravi"_s));
    // The hidden bar still has a code and daCampi still passes it on, but the search ignores it
    // when the operation has a status of its own.
    if (!m_operazione.stato.isEmpty()) // the operation decides
        m_stato->hide();
    if (apertura.elencoSpeciale)
        m_criteri->nascondiRegistri();
    m_elenco->setObjectName(u"GrTable"_s);
    // The keys must be column names of the statement in RicercaPersona::istruzione. The statement
    // also returns cd_matr and nr_albo, which have no column here but are read by scegli.
    m_elenco->impostaColonne({{u"numero"_s, u"Num. Iscr."_s, 10, Formato::Numero, false, true},
                              {u"cognome_nome"_s, u"Cognome Nome"_s, 40},
                              {u"ds_comune_studio"_s, u"Città Studio"_s, 30},
                              {u"cd_cap_studio"_s, u"C.A.P."_s, 8},
                              {u"ds_comune_res"_s, u"Città Residenza"_s, 30},
                              {u"cd_cap_res"_s, u"C.A.P."_s, 8}});
    // Has to exist before imposta runs below, because imposta calls conta, which shows or hides
    // this widget.
    m_azioni = azioni().widget();
    m_azioni->layout()->setContentsMargins(0, 0, 0, 0);
    disponi(this, Colonna{criteri([this] { ricerca(); }, [this](bool) { imposta(); }),
                          Fila{m_stato, Spazio{}, etichetta(u"Ordinamento"_s), m_ordine, m_verso},
                          Fila{m_conteggio, Spazio{}, m_avanzata, strumenti()}, m_elenco,
                          Pulsanti{{m_azioni},
                                   {sullElenco(pulsante(u"cmdScegli"_s, u"Sce&gli"_s, [this] { scegli(); })),
                                    uscita(u"MnuUscita"_s, u"&Uscita"_s)}}});
    resize(1150, 660);
    quando(m_elenco, &Griglia::scelta, [this] { scegli(); });
    // Comes last, since it uses the criteria, the list and the widgets made above, and leaves the
    // new window empty with the focus in the criteria.
    imposta();
}

Elemento frm00::azioni()
{
    // The two buttons get functions instead of rows, so the rows are read when they are needed and
    // not while the window is being built.
    QWidget *etichette = Fila{
        etichetta(u"Prenotazione etichette"_s),
        pulsanteEtichette(u"ButEticTot"_s, u"Tutti i Nominativi"_s, [this] { return tutteLeRighe(); }),
        pulsanteEtichette(u"ButEtic"_s, u"Nominativi Selezionati"_s, [this] {
            return m_elenco->selezionate();
        })}.widget();
    etichette->layout()->setContentsMargins(0, 0, 0, 0);
    // One call on the container switches off the caption and both label buttons for a user without
    // the right to modify.
    etichette->setEnabled(sessione().utente.puo(Area::Libera, Modificare));
    return Fila{versoFinestra(u"Stampa"_s, u"Stampa &personalizzata"_s, {}, u"ragsta"_s),
                versoFinestra(u"StampaUtente"_s, u"Stampa u&tente"_s, {}, u"frmStampeUtenteElenco"_s),
                scarico(u"Scarico &dati su file"_s), etichette};
}

QPushButton *frm00::strumenti()
{
    return menuEsportazioni(
        {{u"mnuExportCorsi"_s, u"Esportazione Corsi di Aggiornamento"_s, u"0"_s, true},
         {u"mnuRegIndE"_s, u"Esportazione per il Registro degli Indirizzi Elettronico"_s, u"2"_s},
         {u"mnuINIPEC"_s, u"Esportazione per l'Indice Nazionale Indirizzi di PEC (INI-PEC)"_s, u"5"_s}});
}

// Takes a fresh copy of the fields for each search. Designated initialisers must follow the order
// in which RicercaPersona declares its fields, so a reordering there has to be repeated here.
RicercaPersona frm00::daCampi() const
{
    return {.elencoSpeciale = apertura().elencoSpeciale,
            .operazione = apertura().operazione,
            .stato = m_stato->codice().toString(),
            .nrAlbo = m_criteri->nrAlbo(),
            .persona = m_criteri->criteri(),
            .numero = m_criteri->numero(),
            .altriCriteri = m_altriCriteri,
            .perNumero = m_ordine->codice().toBool(),
            .discendente = m_verso->codice().toBool()};
}

void frm00::ricerca()
{
    {
        // The inner block ends the life of clessidra before the focus moves or nessunTrovato runs.
        const Clessidra clessidra;
        const Condizione istruzione = daCampi().istruzione(sessione().edizione);
        m_elenco->mostra(db(), istruzione.testo, istruzione.valori);
    }
    // The text of an earlier draw doesn't describe the new rows.
    m_sorteggio.clear();
    conta();
    if (m_elenco->righe() > 0)
        return m_elenco->setFocus();
    nessunTrovato();
}

void frm00::conta()
{
    const bool trovati = m_elenco->righe() > 0;
    // The Italian locale groups the digits, so 12345 rows read as 12.345.
    m_conteggio->setText(u"Selezionati: <b>%1</b>"_s.arg(QLocale(QLocale::Italian).toString(m_elenco->righe())));
    m_conteggio->setVisible(trovati);
    m_avanzata->setVisible(trovati);
    m_azioni->setVisible(trovati);
}

// Empties the criteria, the extra criteria and the list; conta then finds no rows and hides the
// count and the actions. The bars for status, order and direction are not reset here.
void frm00::imposta()
{
    m_criteri->svuota();
    impostaAltriCriteri({});
    m_elenco->modello()->svuota();
    conta();
    m_criteri->fuoco();
}

void frm00::scegli()
{
    const auto scelto = m_elenco->corrente();
    if (!scelto)
        return;
    const int membro = scelto->intero(u"cd_matr");
    // The list may be older than the database, so the member is looked up again before he is
    // handed back.
    if (!db().esiste(u"SELECT 1 FROM ragioniere WHERE cd_matr = ?"_s, membro))
        return dialogo().mostra(sessione().edizione.il() + sessione().edizione.professione.toLower()
                                + u" non è in anagrafica!"_s);

    m_esito.classe = u"C"_s;
    m_esito.cdMatr = membro;
    m_esito.numero = scelto->intero(u"numero");
    // For the special list nrAlbo stays as it was in m_esito, because the number chosen there
    // comes without a register.
    if (!apertura().elencoSpeciale)
        m_esito.nrAlbo = scelto->intero(u"nr_albo");
    m_esito.confermato = true;
    // m_esito must be complete by now, as apriFinestra passes a copy of it on. With no window
    // named, the choice is only handed back.
    if (!m_operazione.finestra.isEmpty())
        apriFinestra(m_operazione.finestra);
    // With any other value the picker stays open and the user can choose again.
    if (m_operazione.dopo == OperazioneScelta::Chiudi)
        close();
}

void frm00::apriFinestra(const QString &finestra)
{
    // A copy, so that clearing the title leaves the picker's own result alone.
    Passaggio membro = m_esito;
    membro.titolo.clear(); // it was the picker's own
    const Passaggio dopo = Catalogo::apri(sessione(), finestra, membro, this);
    // If frm01 comes back with another number, say 135 where the row had 120, the list is out of
    // date and the search is run again.
    if (finestra == u"frm01" && dopo.numero != membro.numero)
        ricerca();
}

void frm00::selezioneAvanzata()
{
    restringi(u"cognome_nome"_s, u"numero"_s);
    conta();
}
