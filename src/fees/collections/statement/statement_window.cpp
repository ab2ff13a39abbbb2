/*
 * Joins the statement grids with the two entry panels, the choice of years, the notes and the
 * menus. A change of years or order runs CaricaGriglie, which reads the statement, shows it and
 * refreshes the dues mask; picking a row runs seleziona, which refreshes both masks or cancels an
 * edit. The panels get callbacks to reload the grids and to call adatta, which shows, hides and
 * enables everything according to whether something is being edited. m_inCarica keeps a reload
 * from being taken for a choice by the user.
 */
#include "core/setting_names.h"
#include "fees/collections/receipts/receipt_prints.h"
#include "fees/collections/statement/due_panel.h"
#include "fees/collections/statement/payment_panel.h"
#include "fees/collections/statement/statement_grids.h"
#include "prints/data/report_printing.h"
#include "ui/choices.h"

#include <QScopedValueRollback>

using namespace Quote;

// The account of the member, trainee or company that the opener names by class and key.
class frmQuoteEC : public Finestra
{
public:
    frmQuoteEC(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);

protected:
    bool puoChiudere() override;
    bool event(QEvent *evento) override;

private:
    QString titolo() const;
    // Called while the panels are being built, when the members declared after them don't exist
    // yet. The callbacks only hold this, so they may run only once the window is complete.
    RiquadroMovimento::Ambiente ambiente()
    {
        const auto ricarica = [this] {
            CaricaGriglie();
            m_griglie.dovute->setFocus(); // the notes, which come into sight, are not what he types next
        };
        return {*this, m_chi, m_anno, [this] { adatta(); }, ricarica, [this] { rinfresca(); }};
    }
    Elemento anni();
    Elemento note();
    QMenuBar *menu();
    QMenu *menuMovimenti(QMenuBar *barra, RiquadroMovimento &riquadro, const QString &nome, const QString &testo,
                         const std::function<void()> &inserisci);
    void CaricaGriglie();
    void rinfresca();
    void seleziona(const Griglia *griglia);
    void adatta();
    void spiega();
    void stampaRicevuta();
    // True while either panel is being edited; adatta then hides the notes and turns off the menu
    // entries.
    bool scrive() { return m_dovuto.maschera().scrive() || m_versato.maschera().scrive(); }
    // The dues mask answers for both, which works because the constructor forbids the two
    // together.
    bool permesso() { return m_dovuto.maschera().permesso(); }
    bool singoloAnno() const { return m_quali->codice() == int(AnniEstratto::Singolo); }

    const Intestatario m_chi;
    // Set while the grids are loaded, so that seleziona ignores the selection changes this causes.
    bool m_inCarica = false;
    // A copy, since m_chi is const and salvaNote writes the saved text back into the row.
    std::optional<Record> m_iscritto = m_chi.iscritto; // as the register has him
    QString m_noteSalvate;
    GriglieEstratto m_griglie;
    CampoCifre *m_anno = new CampoCifre(u"FldAnno"_s);
    // m_chi, m_griglie and m_anno have to stay declared above the panels: members are built in
    // that order, and the panels receive them.
    RiquadroDovuto m_dovuto{ambiente(), m_griglie.dovute};
    RiquadroVersamento m_versato{ambiente(), m_griglie.versamenti};

    BarraScelte *m_quali =
        new BarraScelte({{u"OptAnno0"_s, u"Singolo anno"_s, int(AnniEstratto::Singolo)},
                         {u"OptAnno1"_s, u"Tutti gli anni"_s, int(AnniEstratto::Tutti)},
                         {u"OptAnno2"_s, u"Tutti gli anni scoperti"_s, int(AnniEstratto::Scoperti)}});
    QWidget *m_frecce = m_anno->frecce(u"SpinAnno"_s, 1900, 9999);
    CampoSpunta *m_inverso = conNome(u"chkOrdinamentoInverso"_s, new CampoSpunta(u"Ordina dall'anno più recente"_s));
    Scritta *m_moroso = conNome(u"stato"_s, new Scritta(u"MOROSO"_s));
    CampoMemo *m_note = conNome(u"txtNote"_s, new CampoMemo);
    QWidget *m_riquadroNote = nullptr;
    Scritta *m_aiuto = conNome(u"descr"_s, new Scritta);
    std::vector<std::pair<QAction *, std::function<bool()>>> m_voci; // with when they can be used
};

static const Catalogo::Voce<frmQuoteEC> voce(u"frmQuoteEC", Area::Quote);

frmQuoteEC::frmQuoteEC(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
    : Finestra(sessione, apertura, padre), m_chi(leggiIntestatario(sessione, apertura))
{
    setWindowTitle(titolo());
    // Without a record the window still opens, but nothing can be entered. This comes before note
    // and menu, which ask permesso while they are built.
    if (m_chi.cdMatr == 0) {
        m_dovuto.maschera().vieta();
        m_versato.maschera().vieta();
    }
    m_moroso->setStyleSheet(u"color: #B3261E; font-weight: bold"_s);
    m_aiuto->setSizePolicy(QSizePolicy::Ignored, QSizePolicy::Fixed);
    QWidget *lato = Colonna{m_dovuto.riquadro(), m_versato.riquadro(), note()}.widget();
    lato->setFixedWidth(fontMetrics().averageCharWidth() * 45);
    disponi(
        this,
        Colonna{Fila{Intestazione{{u"", conNome(u"PanDs_Nominativo"_s, new Scritta(m_chi.intestazione))}}, m_moroso},
                anni(), Fila{m_griglie.colonna(m_dovuto.maschera().comandi(), m_versato.maschera().comandi()), lato},
                m_aiuto, m_dovuto.maschera().pulsanti()});
    // The menu fills m_voci, and note has set m_riquadroNote above. adatta uses both, so they come
    // before the masks start and the grids load.
    layout()->setMenuBar(menu());
    for (const Griglia *griglia : {m_griglie.dovute, m_griglie.versamenti}) {
        quando(griglia->selectionModel(), &QItemSelectionModel::selectionChanged,
               [this, griglia] { seleziona(griglia); });
    }
    m_dovuto.maschera().avvia();
    m_versato.maschera().avvia();
    CaricaGriglie();
}

QString frmQuoteEC::titolo() const
{
    const QString inizio = sessione().collegio.nome + u" - Estratto Conto "_s;
    // The trainee's title has a wording of its own in one edition, without the name of the body in
    // front.
    if (m_chi.soggetti == Soggetti::Praticanti)
        return sessione().edizione.e({u"SOLVARIS"}) ? u"Estratto conto del tirocinante"_s : inizio + u"Praticante"_s;
    return inizio + (m_chi.soggetti == Soggetti::Societa ? u"Studio Associato"_s : sessione().edizione.professione);
}

Elemento frmQuoteEC::anni()
{
    // The starting values are set before the signals are connected, so they cause no loading; the
    // constructor does the first one when all is in place.
    m_quali->imposta(int(AnniEstratto::Tutti));
    m_anno->impostaIntero(dialogo().oggi().year());
    m_inverso->setChecked(sessione().impostazioni(Impostazioni::QuoteOrdinamentoInverso));
    quando(m_quali, &BarraScelte::cambiata, [this] {
        m_versato.possibileSe([this] { return singoloAnno(); });
        CaricaGriglie();
    });
    quando(m_anno, &QLineEdit::textChanged, [this] {
        // With all years shown the number plays no part in the query, so typing it needs no
        // reload.
        if (singoloAnno())
            CaricaGriglie();
    });
    quando(m_inverso, &QCheckBox::toggled, [this](bool si) {
        // A user without permission can still turn the order round for this window, but the
        // setting isn't stored.
        if (permesso())
            sessione().impostazioni.imposta(Impostazioni::QuoteOrdinamentoInverso, si);
        CaricaGriglie();
    });
    const Gruppo gruppo{u"Anno di competenza", Fila{m_quali, m_anno, m_frecce, Spazio{}, m_inverso}};
    return m_dovuto.maschera().inVista(conNome(u"FrmAnno"_s, gruppo.riquadro()));
}

Elemento frmQuoteEC::note()
{
    if (m_iscritto)
        m_note->setPlainText(m_iscritto->testo(u"ds_note_ec"));
    // Taken from the box and not from the row, because the box may give line ends back in another
    // form, and puoChiudere would then see a change where there was none.
    m_noteSalvate = m_note->toPlainText();
    m_note->setReadOnly(!permesso());
    // Made with an empty command and connected below, because the command has to hide the button
    // itself and needs its pointer.
    QPushButton *aggiorna = pulsante(u"cmdAggNote"_s, u"Aggiorna Note"_s, [] {});
    aggiorna->setToolTip(u"Aggiorna le annotazioni inserite sul database"_s);
    aggiorna->hide();
    quando(aggiorna, &QPushButton::clicked, [this, aggiorna] {
        // A row is present whenever this is reached: the box is hidden for trainees and companies,
        // and read-only when no record was found.
        salvaNote(db(), *m_iscritto, m_note->toPlainText());
        m_noteSalvate = m_note->toPlainText();
        aggiorna->hide();
    });
    // Connected after the stored text has been put in, which would otherwise show the button at
    // once.
    quando(m_note, &QPlainTextEdit::textChanged, [aggiorna] { aggiorna->show(); });
    return m_riquadroNote = Gruppo{u"Note", Colonna{m_note, aggiorna}}.riquadro();
}

QMenuBar *frmQuoteEC::menu()
{
    auto *barra = new QMenuBar(this);
    barra->addAction(azione(u"Uscita"_s, u"&Uscita!"_s, [this] { close(); }));
    QMenu *dovute =
        menuMovimenti(barra, m_dovuto, u"dovute"_s, u"Importi &Dovuti"_s, [this] { m_dovuto.maschera().inserisci(); });
    menuMovimenti(barra, m_versato, u"versate"_s, u"Importi &Versati"_s, [this] { m_versato.inserisci(); });
    // Opens a new payment for the chosen due by passing its key, while the entry in the payments
    // menu passes none.
    QAction *salda = azione(u"dovute_inserisci_versato"_s, u"Inserisci &Versamento"_s,
                            [this] { m_versato.inserisci(m_dovuto.chiave()); });
    dovute->addSeparator();
    dovute->addAction(salda);
    // Judged by the status that the grid shows, so a due already settled by its amounts is refused
    // even if its stored status says Emesso.
    m_voci.emplace_back(salda, [this] {
        const auto dovuta = rigaScelta(m_griglie.dovute);
        return permesso() && dovuta && DescrizioneStato(*dovuta) == nomeStato(codice(Stato::Emesso));
    });

    const bool stampa = sessione().utente.puo(Area::Quote, Stampare);
    QMenu *stampe = conNome(u"stampe"_s, barra->addMenu(u"&Stampe"_s));
    stampe->menuAction()->setVisible(stampa);
    QAction *ricevuta = azione(u"stampa_ricevuta"_s, u"&Stampa Ricevuta"_s, [this] { stampaRicevuta(); });
    // The print window gets the class and key of this account, and "EC" as the operation to carry
    // out.
    QAction *estratto = azione(u"stampa_estratto_conto"_s, u"Stampa &Estratto Conto"_s, [this] {
        Passaggio suo = passaggio(m_chi.soggetti);
        suo.operazione = u"EC"_s;
        suo.cdMatr = m_chi.cdMatr;
        Catalogo::apri(sessione(), u"frmQuoteStampa2"_s, suo, this);
    });
    stampe->addActions({ricevuta, estratto});
    // The right to print is read once, when the menu is built; the chosen payment is looked at
    // again each time adatta runs.
    m_voci.emplace_back(ricevuta, [this, stampa] { return stampa && m_versato.chiave() != 0; });
    m_voci.emplace_back(estratto, [this, stampa] { return stampa && m_chi.cdMatr != 0; });
    return barra;
}

// An entry can be used when its button can.
QMenu *frmQuoteEC::menuMovimenti(QMenuBar *barra, RiquadroMovimento &riquadro, const QString &nome,
                                 const QString &testo, const std::function<void()> &inserisci)
{
    QMenu *menu = conNome(nome, barra->addMenu(testo));
    menu->menuAction()->setVisible(permesso());
    const auto voce = [&](const QString &suffisso, const QString &scritta, const std::function<void()> &comando,
                          const std::function<bool()> &possibile) {
        QAction *nuova = azione(nome + suffisso, scritta, comando);
        menu->addAction(nuova);
        // The condition is copied, since m_voci keeps it after this function has returned. The
        // panel can be held by reference, as it is a member of the window.
        m_voci.emplace_back(nuova, [this, possibile] { return permesso() && possibile(); });
    };
    const auto modificabile = [&riquadro] { return riquadro.modificabile(); };
    voce(u"_inserisci"_s, u"&Inserisci"_s, inserisci, [&riquadro] { return riquadro.possibile(); });
    voce(
        u"_modifica"_s, u"&Modifica"_s, [&riquadro] { riquadro.maschera().modifica(); }, modificabile);
    voce(
        u"_cancella"_s, u"&Cancella"_s, [&riquadro] { riquadro.maschera().elimina(); }, modificabile);
    return menu;
}

void frmQuoteEC::CaricaGriglie()
{
    const QScopedValueRollback inCarica(m_inCarica, true);
    const EstrattoConto estratto = leggiEstratto(
        db(), m_chi, {AnniEstratto::Quali(m_quali->codice().toInt()), m_anno->intero(), m_inverso->isChecked()});
    m_griglie.mostra(db(), estratto);
    m_moroso->setVisible(estratto.moroso);
    // Asked for explicitly, because seleziona has ignored the changes of selection made by the
    // loading.
    m_dovuto.maschera().aggiorna();
}

void frmQuoteEC::rinfresca()
{
    // The guard puts back the value it found, so when the inner one in CaricaGriglie ends the flag
    // is still true here. vaiA can then select the due without seleziona cancelling an edit.
    const QScopedValueRollback inCarica(m_inCarica, true);
    // Taken before loading, which clears the selection.
    const qint64 dovuta = m_dovuto.chiave();
    CaricaGriglie();
    m_griglie.dovute->vaiA(u"progressivo", dovuta);
}

// Choosing another row gives up what is being edited.
void frmQuoteEC::seleziona(const Griglia *griglia)
{
    if (m_inCarica)
        return;
    // The year field follows the chosen due. When a single year is shown it already holds that
    // year, so its text doesn't change and the grids aren't reloaded under the click.
    if (const auto dovuta = rigaScelta(m_griglie.dovute); dovuta && griglia == m_griglie.dovute)
        m_anno->impostaIntero(dovuta->intero(u"cd_ann_comp"));
    // Both masks are handled whichever grid was clicked, so choosing a due also cancels an edit of
    // a payment.
    for (Maschera *maschera : {&m_dovuto.maschera(), &m_versato.maschera()})
        maschera->scrive() ? maschera->annulla() : maschera->aggiorna();
}

void frmQuoteEC::adatta()
{
    const bool scrive = this->scrive();
    // Panels and notes share the column at the side: a panel is seen only while it is being
    // edited, and the notes come back afterwards, for members only.
    m_dovuto.riquadro()->setVisible(m_dovuto.maschera().scrive());
    m_versato.riquadro()->setVisible(m_versato.maschera().scrive());
    m_riquadroNote->setVisible(!scrive && iscritti(m_chi.soggetti));
    m_anno->setEnabled(singoloAnno());
    m_frecce->setEnabled(singoloAnno());
    // The conditions are asked again on each call, and while something is being edited every entry
    // is off whatever its condition says.
    for (const auto &[comando, possibile] : m_voci)
        comando->setEnabled(!scrive && possibile());
    spiega();
}

void frmQuoteEC::spiega()
{
    const bool versato = m_versato.maschera().scrive();
    // One flag for both panels, because the texts differ only between entering and changing.
    const bool nuovo = m_dovuto.maschera().inserisce() || m_versato.maschera().inserisce();
    m_anno->setStatusTip(singoloAnno()
                             ? u"Facendo click sui due cursori laterali si seleziona l'anno precedente o successivo"_s
                             : u"Per indicare l'anno occorre selezionare l'opzione <Singolo anno>"_s);
    m_quali->setStatusTip(
        singoloAnno()
            ? u"Facendo click su <Tutti gli anni> vengono visualizzati tutti i dovuti e tutti i versati"_s
            : u"Facendo click su <Singolo anno> vengono visualizzati solo i dovuti e i versati dell'anno selezionato"_s);
    // The list is given the base type because the two addresses have different types, from which a
    // common one can't be deduced.
    for (const RiquadroMovimento *riquadro : std::initializer_list<RiquadroMovimento *>{&m_dovuto, &m_versato}) {
        riquadro->riquadro()->setStatusTip(u"Premere il pulsante Conferma o Annulla per confermare o annullare"_s
                                           + (nuovo ? u" l'inserimento"_s : u" la modifica dei dati visualizzati"_s));
    }
    const QString cosa = nuovo ? u" l'inserimento del versamento"_s : u" la modifica dei dati del versamento"_s;
    for (const auto &[nome, verbo] :
         {std::pair(u"ButConferma"_s, u"confermare"_s), {u"ButAnnulla"_s, u"annullare"_s}}) {
        // The buttons are found by object name among the window's children, so they must be laid
        // out before this first runs. While no payment is being edited the tip is emptied, so that
        // the text about payments doesn't linger.
        findChild<QPushButton *>(nome)->setStatusTip(
            versato ? QString(u"Utilizzare questo bottone per "_s + verbo + cosa) : QString());
    }
}

void frmQuoteEC::stampaRicevuta()
{
    // The menu entry is enabled only with a payment chosen, so the key is not 0 here. The receipt
    // is prepared from a list of payments looked up by that key.
    const Report ricevuta = preparaRicevute(sessione(), versamentiDellaRicevuta(db(), m_versato.chiave()));
    Stampe::stampa(sessione(), ricevuta, u"Ricevuta"_s, true, this);
}

bool frmQuoteEC::puoChiudere()
{
    // The question about the notes comes only if the base class agrees to close and the text
    // differs from what was last saved.
    return Finestra::puoChiudere()
           && (m_note->toPlainText() == m_noteSalvate
               || dialogo().confermaConNo(u"Attenzione, non hai aggiornato le note inserite: vuoi chiudere la finestra "
                                          "e perdere il contenuto delle modifiche?"_s));
}

bool frmQuoteEC::event(QEvent *evento)
{
    if (evento->type() != QEvent::StatusTip)
        return Finestra::event(evento);
    // Tips of the controls end up in the help line at the bottom. Leaving a control sends an empty
    // tip, which clears it, and returning true keeps the event from going on to the parent.
    m_aiuto->setText(static_cast<QStatusTipEvent *>(evento)->tip());
    return true;
}
