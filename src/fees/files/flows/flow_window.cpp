/*
 * Leads the user through importing a flow: choose a file, read it, correct the faulty rows, record
 * the good ones. The state lies in m_flusso, which exists from a successful reading until the
 * window is reset, and in the rows of the two lists. After each step the lists are loaded again
 * from the database, and adatta() derives from them which controls can be used. A correction comes
 * back through corretto(), which shows the result again, so the window moves on to the valid
 * payments once no error is left.
 */
#include "fees/files/flows/correction_panel.h"
#include "fees/files/flows/flow_grids.h"
#include "fees/files/flows/flow_reader.h"
#include "fees/files/flows/flow_recording.h"
#include "fees/files/flows/flow_sheet.h"
#include "ui/progress.h"

using namespace Quote;

// Reads a flow of payments, lets the user settle the rows in error, and records the others.
class frmQuoteRecuperoExt : public Finestra
{
public:
    frmQuoteRecuperoExt(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);

protected:
    bool puoChiudere() override;

private:
    Elemento schedaFlusso();
    void aiuto();
    void cerca();
    void ElaboraFlusso();
    void MostraEsito(int dallaRiga = 0);
    void MostraVersamentiValidi();
    void mostraCorrente();
    void esporta(const Griglia *elenco);
    void aggiorna();
    void ReimpostaFinestra();
    void corretto(int id);
    void adatta();

    // Empty until a file has been read. The methods that use it without a test are reached from
    // controls that adatta() enables or shows for a loaded flow.
    std::optional<Flusso> m_flusso;
    bool m_f24 = false; // the chosen file says so itself
    bool m_registrato = false;
    // Set by the first correction and cleared by a reset; it decides whether closing the window
    // needs a question.
    bool m_conCorrezioni = false;
    PannelloCorrezione m_correzione{*this, [this](int id) { corretto(id); }};
    CampoTesto *m_file = conNome(u"txtNomeFile"_s, new CampoTesto);
    CampoLista *m_tracciato = conNome(u"cmbTracciato"_s, new CampoLista);
    CampoSpunta *m_nomi = conNome(u"chkAna"_s, new CampoSpunta(u"Attiva il controllo Cognome-&Nome o Denominazione"_s));
    CampoSpunta *m_raggruppa = conNome(u"chkRaggruppa"_s, new CampoSpunta(u"&Raggruppa i versamenti uguali"_s));
    Griglia *m_errati = nuovaGrigliaFlusso(u"dbgErrati"_s, true);
    Griglia *m_validi = nuovaGrigliaFlusso(u"dbgOK"_s, false);
    Griglia *m_elaborati = nuovaGrigliaElaborati();
    QLabel *m_quantiValidi = conNome(u"lblOK"_s, new Scritta);
    TotaliFlusso *m_totali = new TotaliFlusso;
    // Filled by schedaFlusso(), and read by adatta(), which therefore can't run before the tab has
    // been built.
    std::array<QWidget *, 3> m_fasi{};
    QGroupBox *m_riquadroElaborati = nullptr;
    QTabWidget *m_schede = nullptr;
    QPushButton *m_elabora = pulsante(u"cmdElabora"_s, u"&Elabora"_s, [this] { ElaboraFlusso(); });
    QPushButton *m_esporta = pulsante(u"cmdExport"_s, u"Esporta errati in E&xcel"_s, [this] { esporta(m_errati); });
    QPushButton *m_annulla = pulsante(u"cmdAnnulla"_s, u"Altro &flusso"_s, [this] { ReimpostaFinestra(); });
    QPushButton *m_aggiorna = pulsante(u"cmdAggiorna"_s, u"&Aggiorna quote"_s, [this] { aggiorna(); });
};

// A static object, so the window is entered in the catalogue under this name when the program
// starts, without a call from elsewhere.
static const Catalogo::Voce<frmQuoteRecuperoExt> voce(u"frmQuoteRecuperoExt", Area::Quote);

frmQuoteRecuperoExt::frmQuoteRecuperoExt(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
    : Finestra(sessione, apertura, padre)
{
    setWindowTitle(u"Versamento Quote tramite file CSV o TXT"_s);
    m_file->soloLettura(true);
    // The order must follow TracciatoFlusso, since ElaboraFlusso casts the chosen index to it: 0
    // is F24, 1 is Generico, and the entry added below becomes 2, Personalizzato.
    m_tracciato->addItems(
        {u"Flusso F24"_s, u"Generico CSV (CodiceFiscale;CognomeNome;Anno;DataVersamento;Importo;[DataAccredito])"_s});
    if (sessione.collegio.codiceCliente == u"QZA-14")
        m_tracciato->addItem(
            u"CSV Personalizzato (DataOperazione;UfficioPostale;Valuta;Importo;DataAccredito;QuartoCampo)"_s);
    // No layout is preselected, so the user has to choose one unless the file shows itself to be
    // F24.
    m_tracciato->setCurrentIndex(-1);
    const Schede schede{{u"Flusso", schedaFlusso()}, {u"Versamenti validi", Colonna{m_quantiValidi, m_validi}}};
    m_schede = conNome(u"tabRisc"_s, schede.linguette());
    disponi(this, Colonna{schede, m_totali, Pulsanti{{m_esporta, m_annulla}, {m_aggiorna, uscita()}}});
    // Connected before the first reset, which empties the list; mostraCorrente() copes with a
    // window that has no flow yet.
    quando(m_errati, &Griglia::rigaCambiata, [this] { mostraCorrente(); });
    ReimpostaFinestra();
    resize(1300, 700);
}

Elemento frmQuoteRecuperoExt::schedaFlusso()
{
    const Gruppo fase1{u"Fase 1", Fila{etichetta(u"Percorso file esterno da importare"_s), m_file,
                                       pulsante(u"cmdCerca"_s, u"&Cerca"_s, [this] { cerca(); }),
                                       pulsante(u"cmdHelp"_s, u"?"_s, [this] { aiuto(); })}};
    // The options are a widget of their own, apart from the button beside them, so that adatta()
    // can lock them for an F24 file and leave the button usable.
    QWidget *opzioni = Colonna{
        Modulo{{u"&Indicare il tipo di tracciato per il file selezionato", m_tracciato}},
        Fila{m_nomi, m_raggruppa,
             Spazio{}}}.widget();
    const Gruppo fase3{u"Fase 3", Colonna{m_errati, m_correzione.contenuto()}};
    const Gruppo elaborati{QString(), m_elaborati};
    m_fasi = {fase1.riquadro(), opzioni, fase3.riquadro()};
    m_riquadroElaborati = elaborati.riquadro();
    return Colonna{fase1, Gruppo{u"Fase 2", Fila{opzioni, m_elabora}}, fase3, elaborati};
}

void frmQuoteRecuperoExt::aiuto()
{
    dialogo().mostra(
        u"I flussi generici devono avere il seguente formato CSV (intestazione dei campi sulla prima riga): \n"
        "CodiceFiscale;[CognomeNome];Anno;DataVersamento;Importo;[DataAccredito];[CodiceFlusso]"_s);
}

void frmQuoteRecuperoExt::cerca()
{
    const QString percorso = dialogo().apriFile(u"Apri documento contenente il flusso delle riscossioni"_s,
                                                m_file->testo(), u"File CSV (*.csv);;Documento di Testo (*.txt)"_s);
    const bool eraF24 = m_f24;
    m_f24 = !percorso.isEmpty() && VerificaFileF24(percorso);
    m_file->imposta(QDir::toNativeSeparators(percorso));
    // The choice is touched only when F24 is involved. Going from an F24 file to another kind
    // clears it; between two files of other kinds, what the user picked by hand stays.
    if (m_f24 || eraF24)
        m_tracciato->setCurrentIndex(m_f24 ? int(TracciatoFlusso::F24) : -1);
    adatta();
}

void frmQuoteRecuperoExt::ElaboraFlusso()
{
    esigi(m_tracciato->scelto(), u"Occorre indicare il tipo di tracciato da elaborare!"_s, m_tracciato, Icona::Avviso);
    const OpzioniFlusso opzioni{TracciatoFlusso(m_tracciato->currentIndex()), m_nomi->isChecked(),
                                m_raggruppa->isChecked()};
    // Reading may ask a question or refuse the file. It comes before m_flusso is filled, so after
    // a refusal the window still counts as not having read anything, and the hourglass doesn't
    // cover the question.
    std::vector<RigaFlusso> lette = leggiFlusso(sessione(), opzioni.tracciato, m_file->testo());
    {
        const Clessidra attesa;
        m_flusso.emplace(sessione(), opzioni, std::move(lette));
    }
    MostraEsito();
}

void frmQuoteRecuperoExt::corretto(int id)
{
    m_conCorrezioni = true;
    MostraEsito(id);
}

// The work goes on from the row that was corrected last.
void frmQuoteRecuperoExt::MostraEsito(int dallaRiga)
{
    mostraFlusso(*m_errati, db(), m_flusso->tracciato(), true);
    const auto &righe = m_flusso->righe();
    // The search starts at the given row. After correcting row 7, with errors left in 3 and 12, it
    // goes to 12; if only 3 is left, the search finds nothing and the list keeps the position it
    // has. From 0 it finds the first error.
    const auto prossima =
        std::find_if(righe.lower_bound(dallaRiga), righe.end(), [](const auto &riga) { return riga.second.errata(); });
    if (prossima != righe.end())
        m_errati->vaiA(u"Id", prossima->first);
    mostraCorrente();
    m_totali->mostra(db());
    adatta();
    // The valid list is loaded only when no error is left. Until then it stays empty, which keeps
    // its tab and the update button disabled.
    if (m_errati->righe() == 0)
        MostraVersamentiValidi();
    else
        m_errati->setFocus();
}

void frmQuoteRecuperoExt::MostraVersamentiValidi()
{
    mostraFlusso(*m_validi, db(), m_flusso->tracciato(), false);
    m_quantiValidi->setText(u"N.%1 riscossioni da aggiornare"_s.arg(m_validi->righe()));
    adatta();
    // Reached with no valid row when, for instance, all have been excluded. adatta() has already
    // run by then, so the controls match the empty list when the warning appears.
    esigi(m_validi->righe() > 0, u"Attenzione, non esistono dati validi per procedere con la riscossione automatica!"_s,
          m_annulla, Icona::Avviso);
    portaA(m_validi);
}

// While the list is being read again, its current row may be one that the flow has moved.
void frmQuoteRecuperoExt::mostraCorrente()
{
    const auto corrente = m_errati->corrente();
    const int id = corrente ? corrente->intero(u"Id") : 0;
    // An id of 0, an absent flow or a row that is no longer in it all give a null pointer, which
    // tells the panel that there is nothing to correct.
    m_correzione.MostraCorrezione(m_flusso && m_flusso->righe().contains(id) ? &*m_flusso : nullptr, id);
}

void frmQuoteRecuperoExt::esporta(const Griglia *elenco)
{
    // The flow code for the file name comes from the current row, or from the first one when none
    // is current.
    const Record riga = elenco->corrente().value_or(elenco->modello()->record(0));
    EsportaFlusso(sessione(), m_flusso->tracciato(), riga.testo(u"CodFlusso"), elenco == m_errati);
}

void frmQuoteRecuperoExt::aggiorna()
{
    proseguiSe(dialogo().conferma(u"Confermi l'aggiornamento delle quote versate?"_s));
    // An empty list means that everything was recorded. Otherwise nothing was, and registraFlusso
    // has already matched the rows of the named payers again.
    if (const QStringList cambiati = registraFlusso(sessione(), *m_flusso); !cambiati.isEmpty()) {
        // The valid list must be emptied first. If the new matching has produced errors,
        // MostraEsito() doesn't reload it, and the old rows would keep the update button enabled.
        m_validi->modello()->svuota();
        MostraEsito();
        throw Rifiuto(u"Nessun versamento è stato registrato. Dopo la lettura del flusso è cambiato, forse da un'altra "
                      "postazione, l'estratto conto di:\n%1\nI suoi versamenti sono stati abbinati di nuovo: "
                      "controllarli e ripetere l'aggiornamento."_s.arg(cambiati.join(u'\n')));
    }
    m_registrato = m_esito.confermato = true;
    // With m_registrato set this disables the update button, so the same flow can't be recorded a
    // second time while it is still shown. The valid list stays filled for the export offered
    // next.
    adatta();
    m_validi->vaiA(0);
    if (dialogo().conferma(
            u"Quote aggiornate correttamente.\nVuoi esportare l'elenco delle riscossioni elaborate/escluse?"_s))
        tenta([this] { esporta(m_validi); });
    if (dialogo().conferma(u"Vuoi elaborare un altro flusso?"_s))
        ReimpostaFinestra();
}

void frmQuoteRecuperoExt::ReimpostaFinestra()
{
    m_errati->modello()->svuota();
    m_validi->modello()->svuota();
    m_flusso.reset();
    m_registrato = m_conCorrezioni = false;
    m_file->svuota();
    // Called after the flow is gone, so the correction panel is handed no flow and lets go of the
    // row it was showing.
    mostraCorrente();
    const int anno = dialogo().oggi().year();
    m_riquadroElaborati->setTitle(u"Flussi elaborati per l'anno %1"_s.arg(anno));
    // Loaded at every reset, so a flow that has just been recorded can appear among those of the
    // year.
    CaricaFlussiElaborati(*m_elaborati, db(), anno);
    adatta();
    m_schede->setCurrentIndex(0);
}

void frmQuoteRecuperoExt::adatta()
{
    const bool elaborato = m_flusso.has_value();
    const bool daElaborare = !elaborato && !m_file->testo().isEmpty();
    const bool conErrori = m_errati->righe() > 0;
    const bool conValidi = m_validi->righe() > 0;
    m_fasi[0]->setEnabled(!elaborato);
    // For a file recognised as F24 the layout is already settled, so the whole options widget is
    // locked, the two check boxes included.
    m_fasi[1]->setEnabled(daElaborare && !m_f24);
    m_elabora->setEnabled(daElaborare);
    // The error list and the list of past flows take turns in the same tab: one is visible exactly
    // when the other is not.
    m_fasi[2]->setVisible(conErrori);
    m_esporta->setVisible(conErrori);
    m_riquadroElaborati->setVisible(!conErrori);
    m_totali->setVisible(elaborato);
    m_annulla->setEnabled(elaborato);
    m_schede->setTabEnabled(1, conValidi);
    // Three conditions together: there are valid rows, they haven't been recorded yet, and the
    // user may modify fees.
    m_aggiorna->setEnabled(conValidi && !m_registrato && sessione().utente.puo(Area::Quote, Modificare));
}

bool frmQuoteRecuperoExt::puoChiudere()
{
    // A flow that was read but not corrected can be read again from its file, so the question is
    // kept for corrections, which would be lost.
    return m_registrato || !m_conCorrezioni
           || dialogo().confermaConNo(u"Le quote non sono state aggiornate: le correzioni fatte andranno perse.\n"
                                      "Vuoi uscire ugualmente?"_s);
}
