/*
 * Runs the register search: it gathers the fields into a RicercaAlbo, makes a statement of it and
 * shows the result in the grid with its colours, legend, count and commands. ricerca() drives
 * this: daCampi() takes a snapshot, then the search's own statement, or the one from accoda(),
 * goes to mostraElenco(). The last search and its statement are kept apart from the fields, which
 * may change while the list stays. The pile of members and the words of past searches carry over
 * to the next search only if the box to add is ticked.
 */
#include "registers/members/search/search_window.h"

#include "core/setting_names.h"
#include "registers/members/search/search_extras.h"
#include "ui/layout.h"
#include "ui/progress.h"

// Nothing below uses this object by name; constructing it at program start is what counts.
static const Catalogo::Voce<frmRicAlbo> voce(u"frmRicAlbo", Area::Albo);

frmRicAlbo::frmRicAlbo(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
    : FinestraRicerca(sessione, apertura, padre, PannelloCriteri::Ricerca),
      m_ordine(new BarraScelte({{u"optCampo0"_s, u"Cognome"_s, RicercaAlbo::Cognome},
                                {u"optCampo1"_s, u"Iscrizione"_s, RicercaAlbo::Iscrizione},
                                {u"optCampo2"_s, u"Anzianità"_s, RicercaAlbo::Anzianita}})),
      m_verso(barraVerso()),
      m_accoda(conNome(u"chkRicercaAdd"_s, new CampoSpunta(u"Acco&da risultato della ricerca"_s))),
      m_autocertificazioni(conNome(u"cmbCustom"_s, new CampoLista)),
      m_conteggio(conNome(u"lblNominativi"_s, new QLabel)),
      m_legenda(conNome(u"lblLegenda"_s, new QLabel))
{
    setWindowTitle(apertura.elencoSpeciale ? u"Gestione Elenco Speciale"_s : u"Gestione Ravi"_s);
    // Has to come before the layout and daCampi(), which both use m_stato.
    preparaStato();
    m_accoda->setToolTip(u"Aggiunge i professionisti trovati all'elenco esistente"_s);
    m_elenco->setObjectName(u"dbgElenco"_s);

    // The three bars are made ahead of the layout, which reads m_filtra before it calls opzioni()
    // and strumenti(): the button must exist by then.
    m_barraElenco = barraElenco().widget();
    m_barraAzioni = barraAzioni().widget();
    m_barraEtichette = barraEtichette().widget();
    disponi(this, Colonna{criteri([this] { ricerca(); }, [this](bool perAltriCriteri) { imposta(perAltriCriteri); }),
                          Fila{m_stato, Spazio{}, etichetta(u"Ordinamento"_s), m_ordine, m_verso},
                          Fila{m_autocertificazioni, Spazio{}},
                          Fila{m_accoda, Spazio{}, m_filtra, m_barraElenco, opzioni(), strumenti()},
                          Fila{m_conteggio, Spazio{}, m_legenda}, m_elenco,
                          Pulsanti{{m_barraAzioni, Spazio{}, m_barraEtichette}, {uscita(u"cmdEsci"_s, u"Uscita"_s)}}});
    // Gives the empty grid its headings before the first search, with all the optional columns
    // off.
    m_elenco->impostaColonne(GrigliaAlbo::colonne(sessione, daCampi(), {}));
    resize(1280, 720);

    quando(m_elenco, &Griglia::scelta, [this] { apriScheda(); });
    quando(m_elenco, &Griglia::rigaCambiata, [this] { conta(); });
    quando(m_elenco, &QTableView::clicked, [this](const QModelIndex &indice) { cella(indice); });
    // This is tied to the grid's present selection model. Giving the view another model would
    // replace it, and the two buttons would no longer follow the selection.
    quando(m_elenco->selectionModel(), &QItemSelectionModel::selectionChanged, [this] {
        const bool scelte = m_elenco->selectionModel()->hasSelection();
        m_escludi->setEnabled(scelte);
        m_etichetteSelezionati->setEnabled(scelte && Catalogo::apribile(this->sessione(), u"frmetic"_s));
    });
    quando(m_ordine, &BarraScelte::premuta, [this] { chiediAnzianita(); });
    // Last, because it hides the bars and buttons made above and puts the focus in the criteria.
    imposta(false);
}

// The status to search, with the order's name for its people in the hints.
void frmRicAlbo::preparaStato()
{
    const Edizione &edizione = sessione().edizione;
    const QString chi = edizione.professionisti;
    const QString tutti = u"Premere il bottone per selezionare tutti "_s + edizione.i().toLower() + chi;
    const auto soli = [&](const QString &quali) {
        return u"Premere il bottone per selezionare i soli "_s + chi + quali;
    };
    // The codes end up in RicercaAlbo::stato through daCampi(), so they must stay those that the
    // search knows; the empty one is for everyone. The captions are used too: ricerca() puts them
    // in the count line.
    m_stato = new BarraScelte(
        {{u"optZ0"_s, u"Iscritti"_s, u"IS"_s, soli(u" attualmente iscritti"_s)},
         {u"optZ1"_s, u"Cancellati"_s, u"CA"_s, soli(u" attualmente cancellati"_s)},
         {u"optZ2"_s, u"Sospesi"_s, u"SO"_s, soli(u" attualmente sospesi"_s)},
         {u"optZ3"_s, u"Tutti"_s, u""_s, tutti},
         {u"optZ4"_s, u"Iscritti + Sospesi"_s, u"I+S"_s, soli(u" attualmente iscritti o sospesi"_s)},
         {u"optZ5"_s, u"Storico numerazioni"_s, u"ST"_s, tutti + u" con numerazione storica"_s},
         {u"optZ6"_s, u"Ravi d'Onore"_s, u"ON"_s, soli(u" appartenenti all'Ravi d'Onore"_s)},
         {u"optZ7"_s, u"Domanda iscr. presentata"_s, u"DP"_s, soli(u" non ancora iscritti (domanda presentata)"_s)}});
    m_stato->mostra(u"ST"_s, !edizione.e({u"FALCORIN", u"ZORVANTE", u"QUINTAVE"}));
    m_stato->mostra(u"ON"_s, sessione().impostazioni(Impostazioni::AlboOnore));
    const bool conAnzianita = edizione.e({u"DORVALIS", u"MERIDANT"});
    m_ordine->mostra(RicercaAlbo::Anzianita, conAnzianita);
    // Where the order by seniority is offered, the search also starts from enrolled and suspended
    // members together.
    if (conAnzianita)
        m_stato->imposta(u"I+S"_s);

    const QString aggiuntiva = sessione().impostazioni(Nota{Impostazioni::AttivitaAggiuntiva1.nome});
    // The prefix stops before the last letter, so that both "Autocertificazione" and
    // "Autocertificazioni" match, in upper or lower case.
    if (!aggiuntiva.startsWith(u"Autocertificazion"_s, Qt::CaseInsensitive))
        m_autocertificazioni->hide();
    // Serves as prompt and as "no year": its code 0 is also the default of
    // Opzioni::autocertificazione. A hidden list stays on it, so the later code needn't ask
    // whether the list is in use.
    m_autocertificazioni->aggiungi(u"Ricerca autocertificazioni"_s, 0);
    for (const int anno : ColonneAggiunte::anniAutocertificazione(db()))
        m_autocertificazioni->aggiungi(u"Autocertificazione %1"_s.arg(anno), anno);
    m_autocertificazioni->setCurrentIndex(0);
    // 26 is the length of the prompt, the longest entry; one with a four-digit year has 23.
    m_autocertificazioni->setMinimumContentsLength(26);
}

RicercaAlbo frmRicAlbo::daCampi() const
{
    return {.elencoSpeciale = apertura().elencoSpeciale,
            .stato = m_stato->codice().toString(),
            .nrAlbo = m_criteri->nrAlbo(),
            .persona = m_criteri->criteri(),
            .settore = m_criteri->settore(),
            .nomeSettore = m_criteri->nomeSettore(),
            .numero = m_criteri->numero(),
            .altriCriteri = m_altriCriteri,
            .filtri = m_filtri,
            .ordine = RicercaAlbo::Ordine(m_ordine->codice().toInt()),
            .discendente = m_verso->codice().toBool()};
}

void frmRicAlbo::ricerca()
{
    // Named, so that it lasts until the method returns; a temporary would be gone at once.
    const Clessidra clessidra;
    const RicercaAlbo cercata = daCampi();
    evidenzia(m_filtra, !m_filtri.vuota());
    // Without the tick the search starts a new list, so the pile and the words of the earlier
    // searches go.
    if (!m_accoda->isChecked()) {
        m_accodati.reset();
        m_cercati.clear();
    }
    // One line of the description is one criterion. "Iscritti" with two criteria gives "Iscritti,
    // first, second"; with none, just "Iscritti". Repeating a search while adding doesn't repeat
    // its words.
    const QStringList criteri = cercata.persona.descrizione().split(u"\r\n"_s, Qt::SkipEmptyParts);
    m_cercati << (QStringList{m_stato->testo()} + criteri).join(u", "_s);
    m_cercati.removeDuplicates();
    // accoda() is evaluated as an argument, so it reads the members before mostraElenco() replaces
    // the list.
    mostraElenco(cercata, m_accoda->isChecked() ? accoda(cercata) : cercata.istruzione(sessione()));
    if (m_filtriAttivi)
        applicaCampi();
    if (m_elenco->righe() == 0)
        return nessunTrovato();
    m_elenco->setFocus();
}

// Adds what is found to the list: it then shows everyone found since the box was ticked.
Condizione frmRicAlbo::accoda(const RicercaAlbo &cercata)
{
    // The first search with the tick starts from membri(), the later ones from the pile. Joining
    // doesn't remove duplicates: 5, 8 and then 8, 9 make 5, 8, 8, 9, and this is what
    // istruzionePer() receives.
    m_accodati = (m_accodati ? *m_accodati : membri()) + cercata.trovati(sessione());
    return cercata.istruzionePer(sessione(), *m_accodati);
}

void frmRicAlbo::mostraElenco(const RicercaAlbo &cercata, const Condizione &istruzione)
{
    // Stored first, since mostraComandi() below asks m_ultima whether these are applicants.
    m_ultima = cercata;
    m_istruzione = istruzione;
    // The names must be keys already put into m_opzioni: for an unknown one, operator[] would
    // insert a null action. A seniority question not yet asked counts as a no.
    const GrigliaAlbo::Opzioni aggiunte{.foto = m_opzioni[u"chkFoto"_s]->isChecked(),
                                        .altroRecapito = m_opzioni[u"chkAltroRecapito"_s]->isChecked(),
                                        .elezioni = m_opzioni[u"chkElezioni"_s]->isChecked(),
                                        .autocertificazione = m_autocertificazioni->codice().toInt(),
                                        .anzianita = m_controlloAnzianita.value_or(false)};
    QFont carattere = font();
    carattere.setBold(m_opzioni[u"chkElencoGrassetto"_s]->isChecked());
    m_elenco->setFont(carattere);
    // With photos a row is 96 + 4 = 100 high; 0 is passed without them.
    m_elenco->impostaAltezza(aggiunte.foto ? GrigliaAlbo::altezzaFoto + 4 : 0);
    // Each new list starts with marking off and, further down, with the first captions of the two
    // buttons, however the previous list was left.
    m_elenco->modello()->impostaSegnabile(false);
    m_elenco->impostaColonne(GrigliaAlbo::colonne(sessione(), cercata, aggiunte));
    m_elenco->modello()->impostaColore(GrigliaAlbo::colori(sessione(), cercata, aggiunte));
    m_elenco->mostra(db(), istruzione.testo, istruzione.valori);
    // Has to follow mostra(): which columns hold something depends on the rows loaded.
    GrigliaAlbo::mostraColonneUsate(sessione(), *m_elenco, aggiunte);
    m_legenda->setText(GrigliaAlbo::legenda(cercata, aggiunte));
    m_avanzata->setText(u"Selezione Avanzata"_s);
    m_escludi->setText(u"Escludi selezionati"_s);
    conta();
    mostraComandi(m_elenco->righe() > 0);
    m_accoda->setVisible(m_elenco->righe() > 0);
}

void frmRicAlbo::mostraComandi(bool conElenco)
{
    m_legenda->setVisible(conElenco);
    m_barraElenco->setVisible(conElenco);
    m_barraAzioni->setVisible(conElenco);
    m_barraEtichette->setVisible(conElenco);
    // Goes by the search that made the list, not by the status button pressed now.
    m_stampe->setVisible(!m_ultima.domande());
    m_filtra->setVisible(conElenco || !m_filtri.vuota()); // a filter that finds nobody can be taken back
}

// Another status may be chosen above the list by now, and the name of the chosen member may be out of sight.
void frmRicAlbo::conta()
{
    // Before the first search there is nothing to describe.
    if (m_cercati.isEmpty())
        return;
    const auto scelto = m_elenco->corrente();
    // Shortens first and escapes afterwards: the 500 pixels then measure what is read, and an
    // entity such as &amp; can't be cut in half.
    const auto scrivi = [this](const QString &testo) { // it must not widen the window
        return fontMetrics().elidedText(testo, Qt::ElideRight, 500).toHtmlEscaped();
    };
    // The three values go into one arg() call, which replaces in a single pass; a "%1" typed as a
    // criterion stays text. The Italian locale writes 12345 as 12.345.
    m_conteggio->setText(u"Nominativi in elenco: <b>%1</b> (%2)%3"_s.arg(
        QLocale(QLocale::Italian).toString(m_elenco->righe()), scrivi(m_cercati.join(u"; "_s)),
        scelto ? u" &nbsp; Scelto: <b>"_s + scrivi(scelto->testo(u"cognome_nome").simplified()) + u"</b>"_s
               : QString()));
}

// Empties the criteria; the choices of status and order stay, and so does the list.
void frmRicAlbo::imposta(bool perAltriCriteri)
{
    m_criteri->svuota();
    m_controlloAnzianita.reset();
    impostaAltriCriteri({});
    // Emptied before mostraComandi(false), which would otherwise keep the filter button in sight.
    m_filtri = {};
    m_sorteggio.clear();
    // The tick may survive when perAltriCriteri is true; the next search then starts its pile
    // again from the list on screen.
    m_accodati.reset();
    if (!perAltriCriteri) {
        m_accoda->setChecked(false);
        m_accoda->hide();
    }
    mostraComandi(false);
    m_criteri->fuoco();
}

void frmRicAlbo::chiediAnzianita()
{
    // Either answer is stored, so a no also stops the question until imposta() resets it. The
    // answer shows in the colours only with the next list.
    if (m_ordine->codice() == RicercaAlbo::Anzianita && !m_controlloAnzianita)
        m_controlloAnzianita = dialogo().conferma(u"Vuoi controllare la congruenza della data di anzianità?"_s);
}
