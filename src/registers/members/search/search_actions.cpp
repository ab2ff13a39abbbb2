/*
 * Holds what the user can do with the register's list once a search has filled it: the button bars
 * and menus, opening a member's record, narrowing the list, and the exports. Narrowing hides rows
 * in the grid's model and leaves the statement alone, so running a search or the stored statement
 * again brings back a full list. Several actions match row numbers with member keys; they call
 * FinestraRicerca::membri for this, because this window's own membri leaves out unticked rows
 * while the column of ticks is on. m_ultima and m_istruzione keep the search behind the list,
 * which may differ from what the fields say now.
 */
#include "core/setting_names.h"
#include "registers/common/people/criminal_records.h"
#include "registers/common/people/photos.h"
#include "registers/lists/requests.h"
#include "registers/lists/selection.h"
#include "registers/lists/training_filter.h"
#include "registers/members/search/search_window.h"
#include "ui/progress.h"

namespace {

const QString elencoGrassetto = u"DU/ElencoGrassetto"_s; // a choice of this workstation

// The exports that an edition does without.
QStringList nonPreviste(const Edizione &edizione)
{
    // The texts are object names of entries in the menu that strumenti builds. Only this edition
    // keeps the INPS export; editions not named here get the last list.
    if (edizione.e({u"DORVALIS"}))
        return {u"mnuExportCorsi"_s};
    if (edizione.e({u"MERIDANT"}))
        return {u"mnuExportINIPEC"_s, u"mnuExportINPS"_s, u"mnuExportRegIndE"_s, u"mnuExportCorsi"_s};
    if (edizione.e({u"SOLVARIS", u"FALCORIN", u"LUMERADO", u"CARVENTI", u"GALDRONE", u"NEBROVA"}))
        return {u"mnuExportINPS"_s};
    return {u"mnuExportINPS"_s, u"mnuExportCerpa"_s, u"mnuExportCorsi"_s};
}

} // namespace

Elemento frmRicAlbo::barraElenco()
{
    // The buttons kept as fields are changed later, for example by selezioneAvanzata, which gives
    // two of them new captions.
    m_filtra = pulsante(u"cmdFiltra"_s, u"Filtri e La&yout"_s, [this] { filtra(); });
    m_filtra->setToolTip(u"Filtra sui campi della griglia e definisci layout"_s);
    m_avanzata = pulsante(u"cmdSelezioneAvanzata"_s, u"Selezione Avanzata"_s, [this] { selezioneAvanzata(); });
    m_escludi = pulsante(u"cmdEscludiSelezionati"_s, u"Escludi selezionati"_s, [this] { escludiSelezionati(); });
    auto *sorteggia = pulsante(u"cmdSorteggio"_s, u"Sorteggio"_s, [this] { sorteggio(); });
    // The button is made in any case and hidden when the setting is off, so the row is built in
    // one way.
    if (!sessione().impostazioni(Impostazioni::SelezioneSorteggio))
        sorteggia->hide();
    return Fila{m_avanzata, m_escludi, sorteggia};
}

Elemento frmRicAlbo::barraAzioni()
{
    auto *esporta = pulsante(u"cmdEsporta"_s, u"Esporta"_s, [this] {
        // The export window gets the grid itself, not a copy of its rows.
        if (dialogo().conferma(u"Confermi l'esportazione dell'elenco?"_s))
            Catalogo::apri(sessione(), u"frmExport"_s, {.dati = GrigliaDaEsportare{m_elenco}}, this);
    });
    esporta->setToolTip(u"Esporta il contenuto della griglia in formato CSV"_s);
    // Follows the user's access to frmExport, so the button doesn't lead to a window that he can't
    // open.
    esporta->setEnabled(Catalogo::apribile(sessione(), u"frmExport"_s));

    auto *multiple = versoFinestra(u"cmdStampeMultiple"_s, u"Stampe multiple"_s, u"Stampa i dati selezionati"_s,
                                   u"frmStampeMultiple"_s);
    if (!sessione().impostazioni(Impostazioni::OperazioniMultiple))
        multiple->hide();
    m_stampe = Fila{versoFinestra(u"StampaUtente"_s, u"Stampe &utente"_s, u"Stampa i dati selezionati"_s,
                                  u"frmStampeUtenteElenco"_s),
                    multiple, scarico(u"Scarico dati su file"_s, u"Esporta i dati selezionati su Access"_s)}
                   .widget();
    m_stampe->layout()->setContentsMargins(0, 0, 0, 0);

    return Fila{pulsante(u"cmdSelect"_s, u"Apri &scheda"_s, u"frm01"_s, [this] { apriScheda(); }), m_stampe, esporta};
}

Elemento frmRicAlbo::barraEtichette()
{
    // Both buttons receive functions that fetch the rows when needed, so they work on the list as
    // it is at that time.
    auto *tutti = pulsanteEtichette(u"butEticTot"_s, u"Tutti i Nominativi"_s, [this] { return tutteLeRighe(); });
    tutti->setToolTip(u"Prenota le etichette dei nominativi trovati"_s);
    m_etichetteSelezionati =
        pulsanteEtichette(u"butEticSel"_s, u"Nominativi Selezionati"_s, [this] { return m_elenco->selezionate(); });
    m_etichetteSelezionati->setToolTip(u"Prenota i nominativi selezionati con il mouse"_s);
    return Fila{etichetta(u"Prenotazione etichette"_s), tutti, m_etichetteSelezionati};
}

// How the list looks and what a click in it does.
QPushButton *frmRicAlbo::opzioni()
{
    auto *bottone = pulsante(u"cmdOpzioni"_s, u"&Opzioni"_s, [] {});
    auto *menu = new QMenu(bottone);
    bottone->setMenu(menu);
    // Makes a checkable entry and files it in m_opzioni under its name. cella looks up
    // chkAttivaCopia and chkMailto there and uses the result without a test, so those names must
    // stay the same in both places.
    const auto opzione = [&](const QString &nome, const QString &testo, const QString &suggerimento = {}) {
        QAction *voce = conNome(nome, menu->addAction(testo));
        voce->setCheckable(true);
        voce->setToolTip(suggerimento);
        m_opzioni[nome] = voce;
        return voce;
    };
    opzione(u"chkFoto"_s, u"Visualizza la &foto"_s)->setVisible(Foto::presenti(sessione(), u"C"));
    opzione(u"chkAltroRecapito"_s, u"Visualizza Altro &Recapito"_s)->setChecked(sessione().edizione.e({u"NEBROVA"}));
    // Offered to a single client, recognised by its code.
    opzione(u"chkElezioni"_s, u"Visualizza &Elezioni"_s)->setVisible(sessione().collegio.codiceCliente == u"QZA-10");
    menu->addSeparator();
    QAction *grassetto = opzione(u"chkElencoGrassetto"_s, u"Elenco in &grassetto"_s,
                                 u"Visualizza l'elenco anagrafiche col carattere in grassetto"_s);
    // Set before the signal is connected, so restoring the saved choice doesn't write it back.
    grassetto->setChecked(QSettings().value(elencoGrassetto).toBool());
    // Stored as 0 or 1, which toBool reads back as false or true at the next start.
    quando(grassetto, &QAction::toggled, [](bool si) { QSettings().setValue(elencoGrassetto, int(si)); });
    opzione(u"chkAttivaCopia"_s, u"Attiva &copia sulle celle"_s,
            u"Click sulla cella per copiare il contenuto in memoria"_s);
    opzione(u"chkMailto"_s, u"Attiva '&mailto' per email e pec"_s, u"Click sulla cella per scrivere all'indirizzo"_s);
    // A QMenu doesn't show the tooltips of its actions unless told to.
    menu->setToolTipsVisible(true);
    return bottone;
}

QPushButton *frmRicAlbo::strumenti()
{
    const std::vector<Esportazione> esportazioni{
        {u"mnuExportINIPEC"_s, u"Esportazione per l'Indice Nazionale Indirizzi di PEC (INI-PEC)"_s, u"5"_s},
        {u"mnuExportRegIndE"_s, u"Esportazione per il Registro degli Indirizzi Elettronico"_s, u"2"_s},
        {u"mnuExportINPS"_s, u"Esportazione per l'Abilitazione servizi telematici INPS"_s, u"6"_s},
        {u"mnuExportCorsi"_s, u"Esportazione Corsi di Aggiornamento"_s, u"1"_s, true},
    };
    QPushButton *bottone = menuEsportazioni(esportazioni);
    // Adds an entry to the menu that menuEsportazioni has made. possibile decides whether it is
    // enabled, and the entry is then handed to sullElenco like the other actions on the list.
    const auto aggiungi = [&](const QString &nome, const QString &testo, const Azione &azione, bool possibile = true) {
        QAction *voce = conNome(nome, bottone->menu()->addAction(testo));
        quando(voce, &QAction::triggered, azione);
        voce->setEnabled(possibile);
        sullElenco(voce);
    };
    aggiungi(u"mnuExportCCG"_s, u"Esporta file per Certificazione Casellario Giudiziale"_s,
             [this] { esportaCasellario(); });
    aggiungi(u"mnuExportCerpa"_s, u"Esporta file per Certificazione Massiva CERPA"_s, [this] { esportaCasellario(); });
    aggiungi(
        u"mnuExportFoto"_s, u"Esportazione Foto"_s, [this] { esportaFoto(); }, Foto::presenti(sessione(), u"C"));
    if (sessione().edizione.e({u"DORVALIS", u"SOLVARIS"}))
        aggiungi(
            u"mnuFiltroFPC"_s, u"Solo i non in regola con la Formazione Continua..."_s, [this] { soloNonInRegola(); },
            Catalogo::apribile(sessione(), u"frmFiltroFPC"_s));
    // Runs after all the exports have been added, since mnuExportCerpa is created by aggiungi and
    // not by menuEsportazioni. A name without an entry would make findChild return null, and that
    // result is used at once.
    for (const QString &nome : nonPreviste(sessione().edizione))
        bottone->menu()->findChild<QAction *>(nome)->setVisible(false);
    if (sessione().assistenza && sessione().collegio.idCliente != 0)
        offriMagnetizzazione(bottone->menu());
    return bottone;
}

void frmRicAlbo::apriScheda()
{
    const auto scelto = m_elenco->corrente();
    if (!scelto || !Catalogo::apribile(sessione(), u"frm01"_s))
        return;
    // Asks the search that filled the list, not the fields, which may have been changed since.
    if (m_ultima.domande() && sessione().edizione.e({u"FALCORIN", u"QUINTAVE"}))
        return dialogo().mostra(u"Scheda non disponibile per le domande in corso!"_s, Icona::Errore);
    const int membro = scelto->intero(u"cd_matr");
    const Passaggio dopo =
        Catalogo::apri(sessione(), u"frm01"_s,
                       {.classe = u"C"_s,
                        .cdMatr = membro,
                        .numero = scelto->intero(m_ultima.elencoSpeciale ? u"nr_elenco" : u"nr_collegio"),
                        .nrAlbo = scelto->intero(u"nr_albo"),
                        .elencoSpeciale = m_ultima.elencoSpeciale},
                       this);
    // The list shows what was changed, unless the user has narrowed it by hand.
    if (!dopo.confermato || m_elenco->modello()->ridotto() || m_elenco->modello()->segnabile())
        return;
    // Repeats the stored statement, so the criteria stay those of the list even if the fields now
    // say something else.
    m_elenco->mostra(db(), m_istruzione.testo, m_istruzione.valori);
    // Finds the member by key, because a changed name or number may have moved his row.
    m_elenco->vaiA(u"cd_matr", membro);
    conta();
}

void frmRicAlbo::filtra()
{
    // The fields are built once, from the last search and the grid. Later calls only bring their
    // positions up to date, so the conditions entered before are still there when the filter
    // window opens.
    if (m_campi.empty())
        m_campi = GrigliaAlbo::campi(sessione(), m_ultima, *m_elenco);
    else
        GrigliaAlbo::aggiornaPosizioni(m_campi, *m_elenco);
    m_campi = Catalogo::apri(sessione(), u"frmFiltro"_s, {.dati = CampiGriglia{u"Professionisti"_s, m_campi}}, this)
                  .dati.come<CampiGriglia>()
                  .campi;
    // Sets m_filtri, so it has to come before the search that is to use it.
    applicaCampi();
    m_filtriAttivi = true;
    ricerca();
}

// The chosen columns, and the conditions for the next search.
void frmRicAlbo::applicaCampi()
{
    // Starts from nothing each time, otherwise a condition removed by the user would still apply
    // and the others would pile up.
    m_filtri = {};
    for (const claCampo &campo : m_campi) {
        m_filtri += campo.SqlSyntax();
        m_elenco->mostraColonna(campo.Key, campo.flDisplay);
    }
}

// First click: a column of ticks. Second click: only the ticked members stay.
void frmRicAlbo::selezioneAvanzata()
{
    ModelloGriglia *modello = m_elenco->modello();
    // The model's state tells the two clicks apart. The first one changes the captions of both
    // buttons, as they act on ticks from now on.
    if (!modello->segnabile()) {
        modello->impostaSegnabile(true);
        m_elenco->mostraColonna(u"flSelezione", true);
        m_avanzata->setText(u"Escludi non spuntati"_s);
        m_escludi->setText(u"Escludi spuntati"_s);
        m_escludi->setEnabled(true);
        return;
    }
    // If the user says no, the ticks and the column stay and he can go on ticking.
    if (!dialogo().conferma(u"Confermi la selezione "_s))
        return;
    // Gathered while the ticks are still in force, before the mode is switched off. With five rows
    // and ticks on 0 and 3, rows 1, 2 and 4 go.
    QList<int> nonSegnate;
    for (int riga = 0; riga < m_elenco->righe(); ++riga) {
        if (!modello->segnata(riga))
            nonSegnate << riga;
    }
    modello->impostaSegnabile(false);
    m_elenco->mostraColonna(u"flSelezione", false);
    m_avanzata->setText(u"Selezione Avanzata"_s);
    m_escludi->setText(u"Escludi selezionati"_s);
    escludi(nonSegnate);
}

void frmRicAlbo::escludiSelezionati()
{
    if (!dialogo().conferma(u"Confermi l'esclusione dei nominativi selezionati?"_s))
        return;
    // While the ticks are shown they decide, and the mouse selection is ignored; this is the
    // opposite choice to the second click of selezioneAvanzata.
    escludi(m_elenco->modello()->segnabile() ? m_elenco->modello()->segnate() : m_elenco->selezionate());
}

// The common end of every way to narrow the list. The rows are hidden in the model, which still
// knows them, and the count is brought up to date. Row numbers refer to the list as it is shown
// now, so they must be gathered just before the call and passed together.
void frmRicAlbo::escludi(const QList<int> &righe)
{
    m_elenco->modello()->nascondi(righe);
    conta();
}

void frmRicAlbo::sorteggio()
{
    // Gives one flag for each row, or nothing when no draw took place, and then the list stays as
    // it is. Flags true, false, true hide row 1.
    const auto sorteggiati = Selezione::sorteggia(sessione(), m_elenco->righe());
    if (!sorteggiati)
        return;
    QList<int> esclusi;
    for (int riga = 0; riga < m_elenco->righe(); ++riga) {
        if (!(*sorteggiati)[size_t(riga)])
            esclusi << riga;
    }
    escludi(esclusi);
    // Written after the exclusion, so the count of rows in the text is read from the list as the
    // draw has left it.
    m_sorteggio = Selezione::descrizioneSorteggio(testoDi(dialogo().oggi(), Formato::Data), m_elenco->righe());
}

void frmRicAlbo::soloNonInRegola()
{
    const Passaggio scelta = Catalogo::apri(sessione(), u"frmFiltroFPC"_s, {}, this);
    if (!scelta.confermato)
        return;
    const QSet<int> &nonInRegola = scelta.dati.come<NonInRegolaFPC>().chiavi;
    // The position in this list must equal the row number. The window's own membri would leave out
    // unticked members and shift the positions. For keys 12, 40 and 77 with only 40 not in order,
    // rows 0 and 2 are hidden.
    const QVariantList tutti = FinestraRicerca::membri();
    QList<int> esclusi;
    for (int riga = 0; riga < tutti.size(); ++riga) {
        if (!nonInRegola.contains(tutti[riga].toInt()))
            esclusi << riga;
    }
    escludi(esclusi);
}

void frmRicAlbo::cella(const QModelIndex &indice)
{
    const QString testo = m_elenco->modello()->testo(indice.row(), indice.column());
    const QString colonna = m_elenco->modello()->colonne()[size_t(indice.column())].chiave;
    // Stands before the test for an empty text, so a click on an empty cell copies the empty text
    // too.
    if (m_opzioni[u"chkAttivaCopia"_s]->isChecked())
        dialogo().copia(testo);
    if (testo.isEmpty())
        return;
    // The prefixes also catch the second columns, ds_internet2 and ds_legalmail2.
    const bool posta = colonna.startsWith(u"ds_internet") || colonna.startsWith(u"ds_legalmail");
    // Characters with a meaning in a URL are encoded, a plus sign for instance as %2B, while the @
    // is kept. fromEncoded then takes the text as it is, without encoding it a second time.
    if (posta && m_opzioni[u"chkMailto"_s]->isChecked())
        dialogo().apriIndirizzo(QUrl::fromEncoded("mailto:" + QUrl::toPercentEncoding(testo, "@")));
    // Only texts that begin with a web scheme are opened; anything else in this column is left
    // alone.
    if (colonna == u"ds_linkedin" && (testo.startsWith(u"https://") || testo.startsWith(u"http://")))
        dialogo().apriIndirizzo(QUrl(testo));
}

// Narrows the base class's list to the ticked members while the ticks are shown. With the column
// on and nothing ticked the result is empty, not the whole list.
QVariantList frmRicAlbo::membri() const
{
    const QVariantList tutti = FinestraRicerca::membri();
    if (!m_elenco->modello()->segnabile())
        return tutti;
    QVariantList segnati;
    for (const int riga : m_elenco->modello()->segnate())
        segnati << tutti[riga];
    return segnati;
}

QString frmRicAlbo::descrizione() const
{
    // Describes the search behind the list, after the text of the draw if there was one. Without
    // criteria the heading is left out as well.
    const QString criteri = m_ultima.descrizione();
    return criteri.isEmpty() ? m_sorteggio
                             : m_sorteggio + u"\r\n\r\nCriterio di selezione dei nominativi:\r\n\r\n"_s + criteri;
}

// Writes the magnetic stripe of the selected members' cards; for the maker's support alone.
void frmRicAlbo::offriMagnetizzazione(QMenu *menu)
{
    QAction *smartCard = azione(u"chkSmartCard"_s, u"SmartCard"_s, [] {});
    smartCard->setCheckable(true);
    // The window is opened once for each selected row. The kind of card is read from the tick at
    // that moment, so it can be changed between two uses; the keys come from the base class, where
    // position and row agree.
    QAction *badge = azione(u"cmdBadge"_s, u"Magnetizza &Tesserino"_s, [this, smartCard] {
        const QVariantList tutti = FinestraRicerca::membri();
        for (const int riga : m_elenco->selezionate())
            Catalogo::apri(sessione(), u"frmTesseriniStampa"_s,
                           {.operazione = smartCard->isChecked() ? u"BadgeSmartCard"_s : u"Badge"_s,
                            .classe = u"C"_s,
                            .cdMatr = tutti[riga].toInt()},
                           this);
    });
    badge->setEnabled(Catalogo::apribile(sessione(), u"frmTesseriniStampa"_s));
    menu->addSeparator();
    menu->addActions({sullElenco(badge), smartCard});
}

void frmRicAlbo::esportaFoto()
{
    const QString cartella = dialogo().scegliCartella(u"Scegli la cartella di destinazione per le foto"_s, {});
    // An empty folder means that the choice was cancelled, and then the question isn't asked.
    if (cartella.isEmpty() || !dialogo().conferma(u"Confermi l'esportazione delle foto per i nominativi in elenco?"_s))
        return;
    // The whole result, also the members that were taken off the list.
    const Foto::Esportate esito = Foto::esporta(sessione(), cartella, m_elenco->modello()->tutti());
    QString testo = QString::number(esito.copiate) + u" foto esportate correttamente."_s;
    // Missing photos are mentioned only if there are some, so three copied and none missing gives
    // just the first sentence.
    if (esito.mancanti > 0)
        testo += u' ' + QString::number(esito.mancanti) + u" foto non presenti."_s;
    dialogo().mostra(testo);
}

void frmRicAlbo::esportaCasellario()
{
    const QString file = dialogo().salvaFile(Casellario::titoloSalvataggio, {}, u"File di Testo (*.txt)"_s);
    // Tested before anything is written, so a cancelled dialogue leaves the stored selection as it
    // was.
    if (file.isEmpty())
        return;
    // Must come before the export, which is given only the session, the file and the class, and no
    // list of members.
    scriviSelezione();
    Casellario::esporta(sessione(), file, u"C");
}
