/*
 * Runs the archive of the class A records: a list with filters on the first tab, the chosen record
 * on the others. A search copies the panel's filter into m_cercato, and elenco() turns that copy
 * into the condition of the list, so text typed later changes nothing until the next search. A
 * save goes through controlla(), registra() and registrato(); the key it leaves in m_salvato keeps
 * the record listed, and m_cambiate tells the notice what was touched. adatta() then works out
 * which tabs, fields and commands can be used from the loaded record, its events and the editing
 * state. The side commands all end in apri(), which reloads the record afterwards.
 */
#include "registers/practices/practices_window.h"

#include "core/documents.h"
#include "core/operations.h"
#include "exchange/online/link/pending.h"
#include "letters/engine/show_document.h"
#include "prints/data/report_printing.h"
#include "protocol/service/requests.h"
#include "registers/common/people/tax_code.h"
#include "registers/lists/requests.h"
#include "registers/practices/partners.h"
#include "registers/practices/practice_prints.h"

namespace {

// The values are tab indexes, so their order must be that of the Schede list in the constructor;
// adatta() compares them with currentIndex().
enum Scheda { Ricerca, Dettaglio, AltriDati, Status };

const Catalogo::Voce<frmAssociati> voce(u"frmAssociati", Area::StudiAssociati);

std::vector<ColonnaGriglia> colonne()
{
    // mostraColonna() addresses cd_gruppo, nr_sezione and STP by these names; renaming one here
    // means changing the constructor and EseguiRicerca() too.
    return {{u"cd_gruppo"_s, u"Progr."_s, 0, Formato::Numero},
            {u"nr_sezione"_s, u"Nr. Iscrizione"_s, 0, Formato::Numero},
            {u"STP"_s, u"Stato STP"_s, 12},
            {u"ds_descrizione"_s, u"Denominazione"_s, 44},
            {u"ds_indirizzo"_s, u"Indirizzo"_s, 28},
            {u"cd_cap"_s, u"CAP"_s, 7},
            {u"ds_localita"_s, u"Località"_s, 22},
            {u"cd_provincia"_s, u"Prov."_s},
            {u"ds_internet"_s, u"Email"_s, 28},
            {u"ds_legalmail"_s, u"PEC"_s, 28},
            {u"ds_assicurazione"_s, u"Assicurazione"_s, 24},
            {u"dt_cessazione"_s, u"Data Cessazione"_s, 0, Formato::Data}};
}

} // namespace

frmAssociati::frmAssociati(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
    : FinestraArchivio(sessione, apertura, padre,
                       {.classe = u"A"_s,
                        .conteggio = u"%1 righe trovate"_s,
                        .misura = {1160, 660},
                        .perScegliere = {Operazioni::SceltaSocieta},
                        .segueElenco = true}),
      m_solo(apertura.classe == u"A" ? apertura.cdMatr : 0),
      m_status(*this, [this] {
          // The key is set before reloading because elenco() reads it: a practice whose state has
          // just changed would otherwise drop out of a list filtered by state.
          m_salvato = chiave();
          CaricaElenco();
      })
{
    setWindowTitle(sessione.collegio.nome + u" - Studi Associati"_s);
    // Inside these lambdas the constructor's parameter hides the method of the same name, hence
    // this->sessione(). The check before deleting is separate from the deletion itself, which
    // removes the members and booked labels as well.
    prepara({.area = Area::StudiAssociati,
             .comandi = {.inserisci = {u"ButNuovo"_s, u"&Nuovo"_s},
                         .modifica = {u"ButModifica"_s, u"&Modifica"_s},
                         .elimina = {u"ButCancella"_s, u"Canc&ella"_s},
                         .conferma = {u"ButConferma"_s, u"&Conferma"_s},
                         .annulla = {u"ButAnnulla"_s, u"&Annulla"_s},
                         .uscita = {u"Uscita"_s, u"&Uscita!"_s}},
             .obbligatori = {{u"ds_descrizione"_s, u"La denominazione dello studio associato e' obbligatoria"_s}},
             .controlla = [this] { controlla(); },
             .primaDiEliminare = [this] { Sorvane::controllaStudio(this->sessione(), chiave()); },
             .domandaElimina = u"Confermi la cancellazione dello studio associato selezionato?"_s,
             .elimina = [this] { Studi::elimina(db(), chiave()); }});
    m_elenco->impostaColonne(colonne());
    const Elemento filtri =
        m_filtri.contenuto(*this, apertura.operazione == Operazioni::SceltaSocieta, [this] { EseguiRicerca(); });
    // Building the tabs also creates m_collegamenti and the fields that adatta() looks up by
    // column, so it has to come before avvia().
    const Schede schede{{u"Ricerca", Colonna{filtri, lista(), etichette()}},
                        {u"Dettaglio", Fila{Colonna{anagrafica(), societa(), sede(), Spazio{}}, comandi()}},
                        {u"Altri dati", altriDati()},
                        {u"Status STP", m_status.contenuto()}};
    m_linguette = schede.linguette();
    m_nome->setProperty("intestazione", true);
    m_linguette->setCornerWidget(m_nome);
    // Creates m_stampaUno, which adattaComandi() dereferences, so it can't wait until after
    // avvia().
    QMenuBar *barra = menu();
    // Read only once contenuto() has set the starting ticks. A picker of companies starts with
    // every state ticked and no year, so perStatoAttuale() is true and the Progr. column starts
    // hidden.
    m_cercato = m_filtri.filtro();
    m_elenco->mostraColonna(u"cd_gruppo", !m_cercato.perStatoAttuale());
    avvia(u"tabAssociati"_s, schede);
    m_status.avvia();
    // QWidget::layout() is null until a layout has been installed, so the bar is attached after
    // avvia().
    layout()->setMenuBar(barra);
    // findChild() gives null for an unknown name; these names must stay equal to those passed to
    // prepara() above.
    tasto(u"ButNuovo"_s)->setToolTip(u"Inserimento Nuovo Studio Associato"_s);
    tasto(u"ButCancella"_s)->setToolTip(u"Cancellazione Studio Associato"_s);
}

QWidget *frmAssociati::comandi()
{
    // The rights on documents come from Area::Albo, not from the area that this window itself
    // belongs to.
    const RichiestaDocumenti documenti{.visualizza = sessione().utente.puo(Area::Albo, Aprire),
                                       .modifica = sessione().utente.puo(Area::Albo, Modificare)};
    // Every button calls apri() with its own entry. The two protocol buttons open the same window
    // and differ only in IN and OUT.
    m_collegamenti = colonnaComandi(*this,
                                    {{u"ButComponenti"_s, u"&Inserimento Componenti"_s, u"frmAssociato"_s},
                                     {u"cmdLista"_s, u"&Lista Componenti"_s, u"componenti"_s},
                                     {u"cmdCertificato"_s, u"Stampa Certi&ficato"_s, u"frmcertasso"_s},
                                     {u"cmdRecapiti"_s, u"Altri &Recapiti"_s, u"frmrecap"_s},
                                     {u"cmdStampaLettere"_s, u"S&tampa lettere"_s, u"frmStampaLettere"_s, u"X"_s},
                                     {u"cmdQuote"_s, u"Estratto Conto &Quote"_s, u"frmQuoteEC"_s},
                                     {u"cmdDocumenti"_s, u"&Documenti"_s, u"frmDocumenti"_s, {}, {}, documenti},
                                     {u"cmdProt0"_s, u"Protocollo in In&gresso"_s, u"frmProtRegistrazione"_s, u"IN"_s},
                                     {u"cmdProt1"_s, u"Pr&otocollo in Uscita"_s, u"frmProtRegistrazione"_s, u"OUT"_s}},
                                    [this](const ComandoScheda &comando) { apri(comando); });
    // The result of findChild() is used unchecked, so each name must be one of the buttons just
    // created.
    for (const auto &[nome, aiuto] : {std::pair(u"ButComponenti"_s, u"Inserimento Componenti Studio Associato"_s),
                                      std::pair(u"cmdLista"_s, u"Visualizzazione Lista Componenti Studio Associato"_s),
                                      std::pair(u"cmdCertificato"_s, u"Stampa Certificato Studio Associato"_s),
                                      std::pair(u"cmdRecapiti"_s, u"Altri Recapiti dello Studio Associato"_s)})
        m_collegamenti->findChild<QPushButton *>(nome)->setToolTip(aiuto);
    m_maschera->comeModifica(m_collegamenti->findChild<QPushButton *>(u"ButComponenti"_s));
    return m_collegamenti;
}

QMenuBar *frmAssociati::menu()
{
    auto *barra = new QMenuBar(this);
    QMenu *stampe = barra->addMenu(u"&Stampa"_s);
    // Takes the filter as the panel shows it now, not m_cercato: after a change of the boxes the
    // print can differ from the list until the next search.
    stampe->addAction(azione(u"mnuElenco"_s, u"Elenco Studi Associati"_s, [this] {
        Report report = Stampe::apriReport(sessione(), u"stmasso2.rpt"_s);
        StampeStudi::preparaElenco(sessione(), report, m_filtri.filtro());
        Stampe::stampa(sessione(), report, windowTitle(), true, this);
    }));
    m_stampaUno = azione(u"mnuStudio"_s, u"&Studio selezionato"_s, [this] {
        mostraDocumento(sessione(), StampeStudi::scheda(sessione(), chiave()), u"Studio associato"_s);
    });
    stampe->addMenu(u"Stampe &Word"_s)->addActions({m_stampaUno, azione(u"mnuStudi"_s, u"Studi &Associati"_s, [this] {
                                                        Catalogo::apri(sessione(), u"frmStampaStudiAssociati"_s, {},
                                                                       this);
                                                    })});
    // Disables the submenu and its actions along with the menu; what m_status adds to the bar next
    // is not affected.
    stampe->setEnabled(sessione().utente.puo(Area::StudiAssociati, Stampare));
    m_status.menu(barra);
    return barra;
}

// A confined window ignores the filters and lists its one practice. Otherwise the last saved key
// is an alternative to the filters: after saving number 12, the list holds 12 and whatever matches
// m_cercato. A key of 0 stands for no practice, as it does in m_solo.
Condizione frmAssociati::elenco() const
{
    if (m_solo)
        return Studi::elenco({u"cd_gruppo = ?"_s, {m_solo}});
    return Studi::elenco(Condizione{u"cd_gruppo = ? OR "_s, {m_salvato}} + m_cercato.condizione(Studi::Filtro::Elenco),
                         m_cercato.ordine);
}

void frmAssociati::EseguiRicerca()
{
    m_cercato = m_filtri.filtro();
    // Must be cleared before the list is loaded, or the last saved practice would still show up
    // among results it doesn't match.
    m_salvato = 0;
    CaricaElenco();
    // With a state ticked and the year left empty the number column is hidden; with the year 2015,
    // or with a pending application, it is shown. The two company columns go when companies are
    // filtered out.
    m_elenco->mostraColonna(u"cd_gruppo", !m_cercato.perStatoAttuale());
    m_elenco->mostraColonna(u"nr_sezione", !m_cercato.senzaStp);
    m_elenco->mostraColonna(u"STP", !m_cercato.senzaStp);
}

// Runs from the strict to the negotiable: unreadable dates block the save, a wrong tax code can be
// confirmed by the user.
void frmAssociati::controlla() const
{
    m_campi.campo(u"dt_istituzione"_s)->esigiLeggibile();
    m_campi.campo(u"dt_cessazione"_s)->esigiLeggibile();
    // The question is put only when the code is invalid, since || stops at a valid one. A refusal
    // ends the save and points to the column concerned.
    const auto valido = [this](const QString &colonna, const QString &domanda) {
        proseguiSe(CodiceFiscale::valido(m_campi.valore(colonna).toString()) || dialogo().conferma(domanda), colonna);
    };
    valido(u"cd_iva"_s, u"Attenzione, la partita IVA non è corretta; confermi?"_s);
    valido(u"cd_fiscale"_s, u"Attenzione, il codice fiscale non è corretto; confermi?"_s);
    esigiSpedizione();
    controllaEmail(u"ds_internet"_s, u"Email"_s);
    controllaEmail(u"ds_legalmail"_s, u"PEC"_s);
}

// Leaves behind what registrato() needs: the changed parts, derived from the names of the columns
// being saved, and the key, which for a new practice is known only from the return value of
// salva().
int frmAssociati::registra(const QVariantMap &valori)
{
    m_cambiate = AlboUnico::partiDiSocieta(valori.keys());
    return m_salvato = Studi::salva(sessione(), m_letto, valori);
}

// Relies on registra() having just set m_salvato and m_cambiate; new and changed practices are
// notified alike.
void frmAssociati::registrato(bool /*nuovo*/)
{
    AlboUnico::notifica(sessione(), this, m_salvato, {.stp = true, .completa = false, .parti = m_cambiate});
}

void frmAssociati::adatta()
{
    const bool conEventi = m_letto && !m_status.storia().eventi.empty();
    // The status tab is open while its own panel is being edited, or when there are events and the
    // main form is not being edited. A practice without events therefore reaches it only through
    // an edit in the panel.
    const bool conStatus = m_status.scrive() || (conEventi && !m_maschera->scrive());
    // The tab is left before it is disabled; Qt would otherwise move to an enabled tab of its own
    // choosing.
    if (const int aperta = m_linguette->currentIndex();
        (aperta == Status && !conStatus) || (aperta == Ricerca && m_solo))
        m_linguette->setCurrentIndex(Dettaglio);
    m_linguette->setTabEnabled(Status, conStatus);
    if (m_solo) {
        m_linguette->setTabEnabled(Ricerca, false);
        tasto(u"ButNuovo"_s)->setEnabled(false);
    }
    // Only takes the button away, for a confined window or a practice with events, which elimina()
    // must never be given; nothing here switches it back on.
    if (m_solo || conEventi)
        tasto(u"ButCancella"_s)->setEnabled(false);
    // The auditor's number and date can be written only while editing and with the box ticked,
    // which is why a click on the box calls adatta() again.
    for (const QString &colonna : {u"nr_revisore_legale"_s, u"dt_revisore_legale"_s})
        m_campi.campo(colonna)->soloLettura(!m_maschera->scrive() || !m_revisore->isChecked());
    mostraRiepilogo();
    adattaComandi();
}

// Without a record the texts are emptied rather than skipped, so that nothing of the previous
// practice stays on screen.
void frmAssociati::mostraRiepilogo()
{
    // The state is read from the row of the list, not from the record, and is blank when no row is
    // current.
    const auto riga = m_letto ? m_elenco->corrente() : std::nullopt;
    const QString nome = m_letto ? m_letto->testo(u"ds_descrizione") : QString();
    m_nome->setText(m_nome->fontMetrics().elidedText(nome, Qt::ElideRight, 600)); // a long one would cover the tabs
    m_codice->setText(m_letto ? QString::number(chiave()) : QString());
    m_legali->setText(Soci::legaliRappresentanti(sessione(), chiave()).join(u"; "));
    m_stato->setText(riga ? riga->testo(u"STP") : QString());
    m_ultimo->setText(m_letto ? m_status.storia().ultimoEvento() : QString());
    m_numero->setText(m_letto ? m_letto->testo(u"nr_sezione") : QString());
    m_iscritta->setText(m_letto ? testoData(m_letto->data(u"dt_iscrizione")) : QString());
    // The count arrives as text, and an empty one leaves the plain caption: "3" gives "Documenti
    // (3)".
    const QString documenti = m_letto ? contaDocumenti(db(), chiave(), u"A"_s) : QString();
    tasto(u"cmdDocumenti"_s)->setText(documenti.isEmpty() ? u"&Documenti"_s : u"&Documenti (%1)"_s.arg(documenti));
}

void frmAssociati::adattaComandi()
{
    m_collegamenti->setEnabled(m_letto && !occupata());
    m_stampaUno->setEnabled(m_letto.has_value());
    // Needs an enrolment number above 0 and a window the user may open. The button sits inside
    // m_collegamenti, so it stays unusable while that is disabled, whatever is set here.
    tasto(u"cmdQuote"_s)
        ->setEnabled(m_letto && m_letto->intero(u"nr_sezione") > 0 && Catalogo::apribile(sessione(), u"frmQuoteEC"_s));
}

void frmAssociati::prenotaEtichette(const QList<int> &righe)
{
    // cd_matr is the alias that Studi::elenco gives to the key. The values cover the whole list,
    // so the row numbers received index them directly.
    const QVariantList tutte = m_elenco->modello()->valori(u"cd_matr"_s);
    RichiestaEtichette richiesta;
    for (const int riga : righe)
        richiesta.chiavi << tutte[riga].toInt();
    // Only one box ticked restricts the labels to practices or to members; both or neither leave
    // the request unrestricted.
    if (m_perStudio->isChecked() != m_perSoci->isChecked())
        richiesta.associati =
            m_perStudio->isChecked() ? RichiestaEtichette::SoloStudi : RichiestaEtichette::SoloComponenti;
    Catalogo::apri(sessione(), u"frmetic"_s, passaggio(richiesta), this);
}

// Dereferences m_letto without a check: adattaComandi() keeps the buttons disabled while no record
// is loaded.
void frmAssociati::apri(const ComandoScheda &comando)
{
    Passaggio studio = comando.per({.classe = u"A"_s,
                                    .cdMatr = chiave(),
                                    .numero = m_letto->intero(u"nr_sezione"),
                                    .nominativo = m_letto->testo(u"ds_descrizione").trimmed()});
    // Replaces the whole passage, so class and name are no longer handed over. The right side is
    // evaluated first, so studio.numero is still the practice's own: 0 gives false, 27 gives true.
    if (comando.finestra == u"frmAssociato")
        studio = {.dati = Componenti::Appartenenza{chiave(), studio.numero > 0}};
    if (comando.finestra == u"frmProtRegistrazione") {
        const QString fiscale = m_letto->testo(u"cd_fiscale").trimmed();
        // Registration identifies the practice by its tax code, so without one the window isn't
        // opened.
        esigi(!fiscale.isEmpty(), u"Occorre inserire il codice fiscale!"_s, {}, Icona::Avviso);
        studio.dati = RichiestaProtocollo{.codiceFiscale = fiscale, .partitaIva = m_letto->testo(u"cd_iva")};
    }
    Catalogo::apri(sessione(), comando.finestra, studio, this);
    // The other window may have changed members or documents, which the summary shows.
    m_maschera->ricarica();
}
