/*
 * Shows one fee note with its member and lets the user enter, change, delete, find and print it.
 * m_protocollo says which stored note is on screen and is empty when there is none; m_cdMatr is
 * the member, chosen before a new note can be entered. To move to another note the code sets or
 * clears m_protocollo, ends any search and reloads m_maschera, whose rules call back into carica,
 * adatta, controlla and salva. Searching borrows three boxes of the same form, so entry and search
 * exclude each other.
 */
#include "core/example_search.h"
#include "core/operations.h"
#include "core/record_editor.h"
#include "letters/engine/show_document.h"
#include "platform/values/rounding.h"
#include "prints/data/report_printing.h"
#include "registers/fee_notes/amount_fields.h"
#include "registers/fee_notes/fee_note_prints.h"
#include "registers/fee_notes/fee_notes.h"
#include "registers/fee_notes/tariff.h"
#include "ui/lists.h"

// One fee note at a time. Three of its boxes also take the criteria of a search, which needs no right to modify.
class Parcelle : public Finestra
{
public:
    Parcelle(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);

private:
    Maschera::Regole regole();
    Elemento parcella();
    Elemento committente();
    QMenuBar *menu();

    void carica();
    void adatta();
    void mostraIscritto(const std::optional<Record> &iscritto, bool conStudio = true);
    void trova();
    void PulisciScheda(bool perCercare = false);
    void cerca();
    void nuovo();
    void proponiDiritti(bool ancheSeScritti);
    void controlla() const;
    void salva();

    // 0 while no member is chosen; nuovo will not go on with that, and a search then covers all
    // members.
    int m_cdMatr = 0;
    QString m_protocollo; // of the note that is shown
    RicercaPerEsempio m_ricerca;
    CampiTabella m_campi;
    QLabel *m_matricola = conNome(u"txtmatr"_s, new Scritta);
    QLabel *m_nome = conNome(u"txtragioniere"_s, new Scritta);
    QLabel *m_studio = conNome(u"txtassociato"_s, new Scritta);
    QLabel *m_descrizione = conNome(u"descr_lavoro"_s, new Scritta);
    CampoLista *m_lavoro =
        nuovaLista(db(), u"SELECT ds_lavoro, cd_lavoro FROM tb_lavori WHERE cd_lavoro <> 0 ORDER BY ds_lavoro"_s);
    CampoSpunta *m_associato = new CampoSpunta(u"&Parcella emessa dallo Studio Associato"_s);
    // Not a column of the table: it acts once, in salva, by halving the fee.
    CampoSpunta *m_riduzione = conNome(u"Check"_s, new CampoSpunta(u"Riduzione Procedure Concorsuali"_s));
    QPushButton *m_annulla = nullptr;
    // Declared last, so it is built after the members that its rules point to or use, and
    // destroyed before them.
    MascheraSulRecord m_maschera;
};

static const Catalogo::Voce<Parcelle> voce(u"Parcelle", Area::Parcelle);

namespace {

const Comandi comandi{{u"CmdInserisci"_s, u"&Inserisci"_s}, {u"CmdModifica"_s, u"&Modifica"_s},
                      {u"CmdCancella"_s, u"Ca&ncella"_s},   {u"CmdConferma"_s, u"&Conferma"_s},
                      {u"CmdAnnulla"_s, u"&Annulla"_s},     {u"Uscita"_s, u"&Uscita!"_s}};

} // namespace

// The layout has to come first, since parcella() and committente() create the boxes in m_campi and
// pulsanti() the buttons. The mask is started last, when all that its callbacks touch exists.
Parcelle::Parcelle(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
    : Finestra(sessione, apertura, padre),
      m_campi(sessione.schema.tabella(u"parcelle"_s)),
      m_maschera(this, regole(), [this](Modo modo) {
          // A new note has no row to lock yet; otherwise the row is the one of the protocol number
          // on screen.
          return modo == Modo::Inserimento ? DaBloccare{} : DaBloccare{u"parcelle"_s, m_protocollo};
      })
{
    setWindowTitle(u"Gestione Parcelle"_s);
    QPushButton *cercaIscritto =
        m_maschera.inVista(pulsante(u"CmdTrova"_s, u"&Trova"_s, u"frm00"_s, [this] { trova(); }));
    const Gruppo anagrafica{u"Dati Anagrafici",
                            Modulo{{sessione.edizione.professione, Fila{m_matricola, m_nome, Spazio{}, cercaIscritto}},
                                   {u"Studio Associato", m_studio}}};
    disponi(this, Colonna{anagrafica, parcella(), committente(), Spazio{},
                          m_maschera.pulsanti({m_maschera.inVista(
                              pulsante(u"CmdRicerca"_s, u"&Ricerca"_s, [this] { PulisciScheda(true); }))})});
    layout()->setMenuBar(menu());
    // Found by name, once the buttons are in the window. adatta() dereferences it, so it must be
    // set before the mask starts.
    m_annulla = findChild<QPushButton *>(comandi.annulla.nome);
    m_ricerca.avvia(this, &m_maschera, comandi, [this] { cerca(); });
    // Cancelling ends with an empty form and the same member, not with the note that was shown
    // before.
    quando(m_annulla, &QPushButton::clicked, [this] { PulisciScheda(); });
    m_maschera.avvia();
}

// The links between the general mask and this window. inseribile bars a new note while the boxes
// hold search criteria, and presente tells from m_protocollo whether there is a stored note to
// work on.
Maschera::Regole Parcelle::regole()
{
    return {.area = Area::Parcelle,
            .campi = {&m_campi},
            .comandi = comandi,
            .carica = [this] { carica(); },
            .nuovo = [this] { nuovo(); },
            .inseribile = [this] { return !m_ricerca.inCorso(); },
            .adatta = [this] { adatta(); },
            .controlla = [this] { controlla(); },
            .salva = [this] { salva(); },
            .eseguita = u"Operazione eseguita correttamente!"_s,
            .presente = [this] { return !m_protocollo.isEmpty(); },
            .domandaElimina = u"Vuoi cancellare la Parcella?"_s,
            .elimina = [this] { NoteParcella::elimina(db(), m_protocollo); },
            .titoloElimina = u"Attenzione!"_s};
}

Elemento Parcelle::parcella()
{
    const auto testo = [this](const QString &colonna) { return m_campi.crea<CampoTesto>(colonna); };
    const auto intero = [this](const QString &colonna) { return m_campi.usa(colonna, new CampoIntero); };
    const auto data = [this](const QString &colonna) {
        auto *campo = m_campi.crea<CampoData>(colonna);
        campo->seErrato(u"Data non valida!"_s);
        return campo;
    };
    CampoIntero *importo = intero(u"ip_parcella"_s);
    // Leaving the amount renews all three charges, while choosing another type of work spares
    // those typed by hand.
    quandoLascia(importo, [this] { proponiDiritti(true); });
    quando(m_lavoro, &QComboBox::activated, [this] { proponiDiritti(false); });
    // Unlike activated, which only the user's choice sends, this signal also comes when a note is
    // loaded, so the description follows without the charges being proposed again.
    quando(m_lavoro, &QComboBox::currentIndexChanged, [this] {
        m_descrizione->setText(
            db().valore(u"SELECT descrizione FROM tb_lavori WHERE cd_lavoro = ?"_s, m_lavoro->codice()).toString());
    });
    m_descrizione->setWordWrap(true);
    return Gruppo{
        u"Parcella",
        Colonna{
            Quadro{{{u"Protocollo", m_maschera.inInserimento(testo(u"nr_prot"_s))},
                    {u"Data Domanda", data(u"dt_domanda"_s)},
                    {u"Data Liquidaz.", data(u"dt_liquida"_s)}},
                   {{u"Tipologia Lavoro", Fila{m_campi.usa(u"cd_lavoro"_s, m_lavoro, u"tipologia"_s), m_descrizione}}},
                   {{u"Num. Parcella", testo(u"nr_parcella"_s)},
                    {u"Data Parcella", data(u"dt_parcella"_s)},
                    {u"Importo Parcella", importo}},
                   {{u"Importo Onorari", intero(u"ip_onorari"_s)},
                    {u"Importo Spese", intero(u"ip_spese"_s)},
                    {u"Bollo Quietanza", intero(u"ip_bollo"_s)}},
                   {{u"N. Ricevuta", testo(u"nr_ricevuta"_s)}, {u"Data Ricevuta", data(u"dt_ricevuta"_s)}},
                   {{u"N. Ricevuta (2ª)", testo(u"nr_ricevuta2"_s)}, {u"Data Ricevuta (2ª)", data(u"dt_ricevuta2"_s)}}},
            Fila{m_campi.usa(u"fl_associato"_s, m_associato, u"ckassociato"_s), m_maschera.inModifica(m_riduzione),
                 Spazio{}}}};
}

Elemento Parcelle::committente()
{
    const auto testo = [this](const QString &colonna) {
        auto *campo = m_campi.crea<CampoTesto>(colonna);
        campo->soloMaiuscole();
        return campo;
    };
    CampoTesto *cap = testo(u"cd_cap"_s);
    // Digits only; the pattern also lets the box be empty.
    cap->accetta(u"\\d*"_s);
    return Gruppo{
        u"Committente",
        Quadro{{{u"Rag. Soc.", testo(u"ds_ragsoc"_s)}, {u"Partita IVA/Codice Fiscale", testo(u"cd_pivacf"_s)}},
               {{u"Indirizzo", testo(u"ds_ind"_s)}},
               {{u"Località", testo(u"ds_loc"_s)},
                {u"C.A.P.", Fila{cap, etichetta(u"Prov."_s), testo(u"sg_prov"_s), Spazio{}}}}}};
}

QMenuBar *Parcelle::menu()
{
    auto *barra = new QMenuBar(this);
    barra->addMenu(u"Con&figura"_s)->addAction(azione(u"mnuTariffa"_s, u"&Tabella Onorari, Spese e Bollo"_s, [this] {
        Catalogo::apri(sessione(), u"frmonorari"_s, {}, this);
    }));
    QMenu *stampe = barra->addMenu(u"&Stampe"_s);
    // The three documents are made from the stored row, found by m_protocollo, so changes not yet
    // saved do not appear in them. With no note on screen they are refused.
    stampe->addAction(azione(u"mnuRicevuta"_s, u"&Ricevuta Unica"_s, [this] {
        mostraDocumento(sessione(), StampeParcella::ricevutaUnica(sessione(), m_protocollo), u"Ricevuta"_s);
    }));
    stampe->addAction(azione(u"mnuDoppia"_s, u"&Doppia Ricevuta"_s, [this] {
        // The fee comes first, so it is titled "Ricevuta 1" and the expenses with the stamp
        // "Ricevuta 2".
        for (int copia = 0; const DocumentoWord &ricevuta : StampeParcella::doppiaRicevuta(sessione(), m_protocollo))
            mostraDocumento(sessione(), ricevuta, u"Ricevuta %1"_s.arg(++copia));
    }));
    stampe->addAction(azione(u"mnuLiquidazione"_s, u"&Liquidazione"_s, [this] {
        mostraDocumento(sessione(), StampeParcella::liquidazione(sessione(), m_protocollo), u"Liquidazione"_s);
    }));
    stampe->addAction(azione(u"mnuRegistro"_s, u"Registro Liquidazione &Parcelle"_s, [this] {
        // The register is a report of its own and does not depend on the note on screen.
        Stampe::stampa(sessione(), Stampe::apriElenco(sessione(), u"parcreg.rpt"_s, u"C"),
                       u"Registro Liquidazione Parcelle"_s, true, this);
    }));
    // Without the right to print, the whole menu is off, the register included.
    stampe->setEnabled(sessione().utente.puo(Area::Parcelle, Stampare));
    return barra;
}

void Parcelle::carica()
{
    // A tick that outlived the reload would halve the fee again at the next save: 300, then 150,
    // then 75.
    m_riduzione->setChecked(false);
    if (const auto letta = NoteParcella::leggi(db(), m_protocollo)) {
        m_campi.mostra(*letta);
        return mostraIscritto(letta);
    }
    // Reached with no protocol number or when the note can no longer be read. Clearing the number
    // makes the rest of the window treat the form as empty; the member is left as he was.
    m_protocollo.clear();
    m_campi.svuota();
}

void Parcelle::adatta()
{
    // The box stays usable when it is already ticked, so that the tick can be taken off a note
    // whose member has no practice to show.
    m_associato->setEnabled(!m_studio->text().isEmpty() || m_associato->isChecked());
    m_annulla->setEnabled(m_maschera.scrive() || !m_protocollo.isEmpty());
    m_ricerca.adatta();
    // In a search these boxes are criteria or unused, so none is marked as required.
    for (const QString &colonna : {u"nr_prot"_s, u"nr_parcella"_s, u"dt_parcella"_s, u"dt_domanda"_s, u"cd_lavoro"_s,
                                   u"ip_parcella"_s, u"ds_ragsoc"_s, u"ds_ind"_s, u"ds_loc"_s})
        m_campi.campo(colonna)->segnaObbligatorio(!m_ricerca.inCorso());
}

void Parcelle::mostraIscritto(const std::optional<Record> &iscritto, bool conStudio)
{
    // Without a record the number goes back to 0 and the labels are emptied, so no trace of the
    // previous member remains.
    m_cdMatr = iscritto ? iscritto->intero(u"iscritto") : 0;
    m_matricola->setText(iscritto ? QString::number(m_cdMatr) : QString());
    m_nome->setText(iscritto ? u"%1 %2"_s.arg(iscritto->testo(u"ds_cognome"), iscritto->testo(u"ds_nome")) : QString());
    const QString studio = iscritto && conStudio ? iscritto->testo(u"ds_descrizione") : QString();
    m_studio->setText(fontMetrics().elidedText(studio, Qt::ElideRight, 480)); // it must not widen the window
}

void Parcelle::trova()
{
    const Passaggio scelto = Catalogo::apri(sessione(), u"scegli"_s, {.operazione = Operazioni::Scelta}, this);
    // Closing the choice without confirming drops the current member too. For one taken from the
    // special list the practice is not shown.
    mostraIscritto(scelto.confermato ? NoteParcella::iscritto(db(), scelto.cdMatr) : std::nullopt,
                   !scelto.elencoSpeciale);
    // The state of the search is read before the call, which ends it; a search that was going on
    // therefore starts again, now for the new member.
    PulisciScheda(m_ricerca.inCorso());
}

// The member stays.
void Parcelle::PulisciScheda(bool perCercare)
{
    // The order matters: the number is cleared first so that the reload finds no note, the old
    // search ends before the reload, and a new one begins only after it, on boxes already emptied.
    m_protocollo.clear();
    m_ricerca.finisci();
    m_maschera.ricarica();
    if (perCercare)
        m_ricerca.inizia({m_campi.campo(u"nr_prot"_s), m_campi.campo(u"cd_lavoro"_s), m_campi.campo(u"ds_ragsoc"_s)});
}

void Parcelle::cerca()
{
    QString protocollo = m_campi.valore(u"nr_prot"_s).toString();
    // "12/A" is looked up directly. An empty box or "0" opens the list, narrowed by member, type
    // of work and the beginning of the client's name.
    if (!NoteParcella::iniziaConNumero(protocollo)) {
        const NoteParcella::Ricerca ricerca{m_cdMatr, m_lavoro->codice().toInt(),
                                            m_campi.valore(u"ds_ragsoc"_s).toString()};
        const Passaggio scelta = Catalogo::apri(sessione(), u"selparc"_s, {.dati = ricerca}, this);
        // Leaving the list without a choice stops here, with the search still on and its criteria
        // in place; so does a number that is not found, below.
        proseguiSe(scelta.confermato);
        protocollo = scelta.testo;
    }
    const auto trovata = NoteParcella::leggi(db(), protocollo);
    esigi(trovata.has_value(), u"Ricerca fallita!"_s, u"nr_prot"_s, Icona::Informazione);
    // Taken from the row, not from the box, so that later updates use the number as it is stored.
    m_protocollo = trovata->testo(u"nr_prot");
    m_ricerca.finisci();
    m_maschera.ricarica();
}

void Parcelle::nuovo()
{
    // A new note has no number of its own until salva has stored it.
    m_protocollo.clear();
    if (m_cdMatr)
        return;
    dialogo().mostra(u"Non è stato selezionato nessun %1!"_s.arg(sessione().edizione.professione));
    // trova() may still end without a member, hence the check that follows; only a member other
    // than 0 lets the entry go on.
    if (Catalogo::apribile(sessione(), u"frm00"_s))
        trova();
    proseguiSe(m_cdMatr != 0);
}

// The charges of a stored note are never computed again; those that the user has typed, only for another amount.
void Parcelle::proponiDiritti(bool ancheSeScritti)
{
    const Campo *importo = m_campi.campo(u"ip_parcella"_s);
    // errato() is asked before valore(), which refuses text that it cannot read: a half-typed
    // amount must end here quietly, without a message.
    if (!m_maschera.inserisce() || importo->errato() || importo->valore() == 0)
        return;
    const auto diritti = Tariffa::calcola(db(), importo->valore().toInt(), m_lavoro->currentText());
    // When the tariff gives no result the boxes keep what they hold.
    if (!diritti)
        return;
    const auto proponi = [&](const QString &colonna, qint64 valore) {
        // imposta() leaves the box unmodified, so a proposal can be replaced by the next one. If
        // the user types 50 as expenses and then picks another type, fee and stamp change and 50
        // stays; after a new amount all three change.
        if (auto *campo = m_campi.campo<CampoIntero>(colonna); ancheSeScritti || !campo->isModified())
            campo->imposta(valore);
    };
    proponi(u"ip_onorari"_s, diritti->onorari);
    proponi(u"ip_spese"_s, diritti->spese);
    proponi(u"ip_bollo"_s, diritti->bollo);
}

// The first check that fails stops the save, so the order here is the order in which the user
// meets the messages.
void Parcelle::controlla() const
{
    const auto numero = [this](const QString &colonna, const QString &seManca) {
        esigi(NoteParcella::iniziaConNumero(m_campi.valore(colonna).toString()), seManca, colonna);
    };
    const auto dato = [this](const QString &colonna, const QString &seManca) {
        // Null covers a date or text left out, 0 an amount or a type not chosen.
        esigi(!m_campi.valore(colonna).isNull() && m_campi.valore(colonna) != 0, seManca, colonna);
    };
    numero(u"nr_prot"_s, u"Il numero di protocollo è obbligatorio!"_s);
    numero(u"nr_parcella"_s, u"Il numero della parcella è obbligatorio!"_s);
    dato(u"dt_parcella"_s, u"La data della parcella è obbligatoria!"_s);
    dato(u"dt_domanda"_s, u"La data della domanda è obbligatoria!"_s);
    // These dates may be missing, but what is typed must be readable.
    for (const QString &colonna : {u"dt_liquida"_s, u"dt_ricevuta"_s, u"dt_ricevuta2"_s})
        m_campi.campo(colonna)->esigiLeggibile();
    dato(u"cd_lavoro"_s, u"La tipologia è obbligatoria!"_s);
    dato(u"ip_parcella"_s, u"L'importo della parcella è obbligatorio!"_s);
    dato(u"ds_ragsoc"_s, u"La denominazione del committente è obbligatoria!"_s);
    dato(u"ds_ind"_s, u"L'indirizzo del committente è obbligatorio!"_s);
    dato(u"ds_loc"_s, u"La località del committente è obbligatoria!"_s);
}

void Parcelle::salva()
{
    // A new note sends all its boxes, a stored one only those that were changed.
    QVariantMap valori = m_maschera.inserisce() ? m_campi.valori() : m_campi.cambiati();
    if (m_riduzione->isChecked())
        valori[u"ip_onorari"_s] = dividiAlPari(m_campi.valore(u"ip_onorari"_s).toInt(), 2);
    if (!m_maschera.inserisce())
        return NoteParcella::modifica(db(), m_protocollo, valori);
    // The member has no box in m_campi, so he is added here; a change to a stored note never moves
    // it to another member.
    valori[u"cd_matr"_s] = m_cdMatr;
    NoteParcella::aggiungi(db(), valori);
    // Set only after the insert has succeeded, so a refused number leaves the form without a
    // stored note.
    m_protocollo = valori[u"nr_prot"_s].toString();
}
