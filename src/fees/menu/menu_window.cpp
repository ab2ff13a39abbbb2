/*
 * Builds the main fee window: a menu bar, the defaulters list with its panel, and a table of
 * yearly runs. Menu entries open other windows by name through the catalogue, and one whose window
 * can't be opened is disabled. When such a window closes, the defaulters are reread, whereas a
 * generation goes through CaricaGenerazioni, which resets them and reloads the runs. The
 * constructor must fill the menus before that first load, because clearing the defaulters updates
 * commands that the menus hold.
 */
#include "core/operations.h"
#include "core/window.h"
#include "fees/common/subjects.h"
#include "fees/menu/defaulters_grid.h"
#include "fees/menu/fee_lists.h"
#include "prints/data/report_printing.h"
#include "ui/grid.h"

using namespace Quote;

// The hub of all work on fees: its menus open the other windows, and it lists the yearly runs.
class frmQuoteMain : public Finestra
{
public:
    frmQuoteMain(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);

private:
    using Azione = std::function<void()>;

    QMenu *menu(const QString &nome, const QString &testo, bool scrive);
    QAction *voce(QMenu *menu, const QString &nome, const QString &testo, const Azione &daFare);
    QAction *voce(QMenu *menu, const QString &nome, const QString &testo, const QString &finestra,
                  const Passaggio &apertura = {});
    void menuEstratti();
    void menuStampe();
    void menuEmissione();
    void menuEsportazioni();

    void CaricaGenerazioni();
    void genera(Soggetti soggetti);
    void estrattoConto(const QString &scelta, const QString &classe);
    void stampa(const QString &titolo, Report (*elenco)(const Sessione &, const SceltaElencoQuote &));

    QMenuBar *m_barra = new QMenuBar(this);
    // Receives the window while it is still under construction; it may use what the Finestra base
    // provides, since bases are built before members, but not the members declared below.
    ElencoMorosi m_morosi{*this};
    // Must stay above m_riquadro: members are initialised in this order, and the box is built
    // around the grid.
    Griglia *m_generazioni;
    QGroupBox *m_riquadro;
};

static const Catalogo::Voce<frmQuoteMain> iscritta(u"frmQuoteMain", Area::Quote);

frmQuoteMain::frmQuoteMain(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
    : Finestra(sessione, apertura, padre),
      m_generazioni(new Griglia({{u"soggetto"_s, u"Soggetto"_s, 18},
                                 {u"albo"_s, sessione.edizione.titoloEnte, 12},
                                 {u"cd_anno"_s, u"Anno"_s},
                                 {.chiave = u"Rate"_s, .titolo = u"Rate"_s, .centrata = true},
                                 {u"data_emissione"_s, u"Data elaborazione"_s, 0, Formato::Data},
                                 {u"ds_tip_pagamento"_s, u"Tipo pagamento"_s, 18},
                                 {u"ruolo"_s, u"Dati Ruolo"_s}})),
      m_riquadro(Gruppo{u"Parametri generazione quote", conNome(u"statoQuote"_s, m_generazioni)}.riquadro())
{
    setWindowTitle(sessione.collegio.nome + u" - Gestione Quote"_s);
    m_riquadro->setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Ignored); // the defaulters come first
    // The Ignored policy disregards the box's own preferred height, so this minimum keeps some
    // nine text lines for it when space is short.
    m_riquadro->setMinimumHeight(fontMetrics().height() * 9);
    auto *elenchi = new QWidget;
    auto *colonna = new QVBoxLayout(elenchi);
    colonna->setContentsMargins({});
    // Spare height is shared 3 to 1 with the box of runs while both are visible.
    colonna->addWidget(m_morosi.riquadro(), 3);
    colonna->addWidget(conNome(u"ssQuote"_s, m_riquadro), 1);
    elenchi->setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Preferred);
    elenchi->setMinimumWidth(fontMetrics().averageCharWidth() * 90);
    disponi(this, Colonna{Fila{elenchi, m_morosi.pannello()}, Pulsanti{{}, {uscita(u"cmdEsci"_s, u"Uscita"_s)}}});
    layout()->setMenuBar(m_barra);
    m_barra->addAction(azione(u"esci"_s, u"&Uscita!"_s, [this] { close(); }));
    menuEstratti();
    menuStampe();
    menuEmissione();
    menuEsportazioni();
    m_morosi.aggiungiStrumenti(menu(u"mnuStrumenti"_s, u"S&trumenti"_s, true));
    // Comes after the menus: it reaches AbilitaComandi in the defaulters list, which enables
    // actions through pointers that start null.
    CaricaGenerazioni();
    resize(1300, 680);
}

// A menu with scrive set is disabled for users who may not modify fees. Its entries follow,
// because voce reads the menu's state.
QMenu *frmQuoteMain::menu(const QString &nome, const QString &testo, bool scrive)
{
    QMenu *nuovo = conNome(nome, m_barra->addMenu(testo));
    nuovo->setEnabled(!scrive || sessione().utente.puo(Area::Quote, Modificare));
    return nuovo;
}

// An entry without an action is disabled.
QAction *frmQuoteMain::voce(QMenu *menu, const QString &nome, const QString &testo, const Azione &daFare)
{
    QAction *nuova = azione(nome, testo, daFare);
    // The menu's state is read once, as the entry is added, so a menu must be enabled or disabled
    // before it is filled.
    nuova->setEnabled(daFare && menu->isEnabled());
    menu->addAction(nuova);
    return nuova;
}

QAction *frmQuoteMain::voce(QMenu *menu, const QString &nome, const QString &testo, const QString &finestra,
                            const Passaggio &apertura)
{
    // Name and opening data are captured by value, since the action runs long after this call has
    // returned. The defaulters are reread however the window was closed, because its result isn't
    // examined here.
    const Azione apri = [=, this] {
        Catalogo::apri(sessione(), finestra, apertura, this);
        m_morosi.aggiorna();
    };
    // An empty Azione makes the other overload add the entry disabled.
    return voce(menu, nome, testo, Catalogo::apribile(sessione(), finestra) ? apri : Azione());
}

void frmQuoteMain::menuEstratti()
{
    const auto estratto = [this](const QString &scelta, const QString &classe) {
        // A statement takes two windows, one to pick the person and one to show the account; if
        // either can't be opened the entry is disabled from the start.
        const bool possibile =
            Catalogo::apribile(sessione(), scelta) && Catalogo::apribile(sessione(), u"frmQuoteEC"_s);
        return possibile ? Azione([=, this] { estrattoConto(scelta, classe); }) : Azione();
    };
    QMenu *estratti = menu(u"estratti"_s, u"&Estratti Conto"_s, false);
    voce(estratti, u"ec_ragionieri"_s, u"E/C &"_s + sessione().edizione.professionistiBreve,
         estratto(u"scegli"_s, u"C"_s));
    voce(estratti, u"ec_praticanti"_s, u"E/C &Praticanti"_s, estratto(u"RicPrat"_s, u"P"_s));

    QMenu *riscossioni = menu(u"risco"_s, u"&Riscossioni"_s, true);
    voce(riscossioni, u"esattoria"_s, u"Riscossioni &Multiple"_s, u"frmQuoteMultiple"_s);
    voce(riscossioni, u"mnuRiscossioniMav"_s, u"Riscossioni MAV"_s, u"frmQuoteRecuperoMav"_s);
    voce(riscossioni, u"mnuRiscossioniExt"_s, u"Riscossioni da Flusso Dati Esterno"_s, u"frmQuoteRecuperoExt"_s);
}

void frmQuoteMain::menuStampe()
{
    QMenu *stampe = menu(u"menstampe"_s, u"&Stampe"_s, false);
    // Replaces the state set by menu() with the right to print, and has to come before the first
    // entry is added.
    stampe->setEnabled(sessione().utente.puo(Area::Quote, Stampare));
    voce(stampe, u"StmQuote"_s, u"Elenco Quote &Emesse"_s,
         [this] { stampa(u"Elenco Quote Emesse"_s, elencoQuoteEmesse); });
    voce(stampe, u"StmRuolo"_s, u"Elenco &Quote a Ruolo"_s,
         [this] { stampa(u"Elenco Quote a Ruolo"_s, elencoQuoteARuolo); });
    voce(stampe, u"StmQuotePagate"_s, u"Elenco Paga&menti..."_s, u"frmQuoteStampa2"_s);
    stampe->addSeparator();
    voce(stampe, u"StmRagMorosi"_s, u"&%1 morosi"_s.arg(sessione().edizione.professionistiBreve), u"frmStampaMorosi"_s,
         {.classe = u"C"_s});
    voce(stampe, u"StmPratMorosi"_s, u"&Praticanti morosi"_s, u"frmStampaMorosi"_s, {.classe = u"P"_s});
    stampe->addSeparator();
    m_morosi.aggiungiSolleciti(stampe);
    stampe->addSeparator();
    voce(stampe, u"mnuStampaRicevute"_s, u"&Ricevute"_s, u"frmQuoteStampaRicevute"_s);
}

void frmQuoteMain::menuEmissione()
{
    // One row for each group of subjects, with the names of its entries in the three menus. An
    // empty last field means no entry under "Gen. More", as for trainees and companies.
    const struct
    {
        Soggetti soggetti;
        QString testo, parametri, generazione, more;
    } voci[]{{Soggetti::Albo, u"&Ravi"_s, u"param_albo"_s, u"gen_ragionieri"_s, u"gen_more_albo"_s},
             {Soggetti::Elenco, u"&Elenco Speciale"_s, u"param_elenco"_s, u"gen_elenco"_s, u"gen_more_elenco"_s},
             {Soggetti::Praticanti, u"&Praticanti"_s, u"param_prat"_s, u"gen_praticanti"_s, {}},
             {Soggetti::Societa, u"&Società tra Professionisti"_s, u"param_stp"_s, u"gen_stp"_s, {}}};
    const Edizione &edizione = sessione().edizione;
    QMenu *parametri = menu(u"param"_s, u"&Param. Quote"_s, true);
    QMenu *generazione = menu(u"generazione"_s, u"&Gen. Quote"_s, true);
    QMenu *more = menu(u"gen_more"_s, u"Gen. &More"_s, true);
    for (const auto &chi : voci) {
        // Only the special list can be hidden, and only in the editions named here; the other
        // groups pass on the first test. Hidden entries are still created, so the loop is the same
        // for every edition.
        const bool visibile =
            chi.soggetti != Soggetti::Elenco || !edizione.e({u"MERIDANT", u"CARVENTI", u"GALDRONE", u"NEBROVA"});
        // Copies the group's value, because the loop variable is gone when the action runs.
        const Azione emetti = [this, soggetti = chi.soggetti] { genera(soggetti); };
        voce(parametri, chi.parametri, chi.testo, u"frmQuoteParametri"_s, passaggio(chi.soggetti))
            ->setVisible(visibile);
        voce(generazione, chi.generazione, chi.testo, emetti)->setVisible(visibile);
        if (!chi.more.isEmpty())
            voce(more, chi.more, chi.testo, u"frmQuoteMora"_s, passaggio(chi.soggetti))->setVisible(visibile);
    }
    generazione->addSeparator();
    voce(generazione, u"gen_imp_csv"_s, u"Importa contributi da file CSV"_s, u"frmQuoteImporta"_s)
        ->setVisible(!edizione.e({u"PALMERODE"}));
}

void frmQuoteMain::menuEsportazioni()
{
    QMenu *esportazioni = menu(u"mnuEsattoria"_s, u"Esporta&zioni"_s, true);
    voce(esportazioni, u"mnuEsattoriaEsportazioneRuoli"_s, u"&Esportazione Ruoli e MAV"_s, u"frmQuoteExport"_s);
    voce(esportazioni, u"EsportazioneCNC"_s, u"Esportazione Ruoli &CNC"_s, u"frmQuoteEsportazioneCNC"_s);
    voce(esportazioni, u"men_esattoria"_s, u"&Impostazione Esattorie"_s, u"frmconcessione"_s);
}

void frmQuoteMain::CaricaGenerazioni()
{
    m_morosi.azzera();
    // The first flag that is set names the subject, so the order of the WHEN branches counts. A
    // board number of zero or null shows as 'Tutti', and the left joins keep such a run even
    // without a matching board or payment type. The role text is null if its year or month is
    // null. The newest year comes first and, within it, the latest run.
    m_generazioni->mostra(
        db(),
        u"SELECT CASE WHEN fl_elenco THEN 'Elenco Speciale' WHEN fl_praticante THEN 'Praticanti' "
        "WHEN fl_stp THEN 'Società tra Prof.' ELSE 'Iscritti Ravi' END AS soggetto, "
        "IIF(nr_albo, ds_collegio, 'Tutti') AS albo, cd_anno, Rate, data_emissione, ds_tip_pagamento, "
        "cd_anno_ruolo || ' ' || cd_mese_ruolo AS ruolo FROM quote_param LEFT JOIN tb_collegio_setup USING (nr_albo) "
        "LEFT JOIN tb_tip_pagamento ON cd_tip_pagamento = tipo_pagamento "
        "ORDER BY cd_anno DESC, data_emissione DESC"_s);
    // With no runs at all the box is hidden and leaves its height to the defaulters.
    m_riquadro->setVisible(m_generazioni->righe() > 0);
}

// The generation opens even when no set was chosen; it can't run then.
void frmQuoteMain::genera(Soggetti soggetti)
{
    // The result of the search window is passed on whole as the opening data of the generation.
    // The reload afterwards happens whatever the outcome, so the defaulters list is cleared even
    // if nothing was generated.
    const Passaggio scelta = Catalogo::apri(sessione(), u"frmQuoteRicerca"_s, passaggio(soggetti), this);
    Catalogo::apri(sessione(), u"frmQuoteGenerazione"_s, scelta, this);
    CaricaGenerazioni();
}

void frmQuoteMain::estrattoConto(const QString &scelta, const QString &classe)
{
    Passaggio persona =
        Catalogo::apri(sessione(), scelta, {.operazione = Operazioni::EstrattoConto, .classe = classe}, this);
    // Zero means that nobody was picked; the list is then not reread, since no account was opened.
    if (persona.cdMatr == 0)
        return;
    // The picker's result is reused to open the account, with the class fixed by the menu entry
    // and without the title it came back with.
    persona.classe = classe;
    persona.titolo.clear();
    Catalogo::apri(sessione(), u"frmQuoteEC"_s, persona, this);
    m_morosi.aggiorna();
}

// Both printed lists share this path and differ in the function passed as elenco. It is called
// only after confirmation and refuses if no dues match. The type given to come must be the one
// that frmQuoteStampa stores in its result.
void frmQuoteMain::stampa(const QString &titolo, Report (*elenco)(const Sessione &, const SceltaElencoQuote &))
{
    const Passaggio scelta = Catalogo::apri(sessione(), u"frmQuoteStampa"_s, {}, this);
    if (scelta.confermato)
        Stampe::stampa(sessione(), elenco(sessione(), scelta.dati.come<SceltaElencoQuote>()), titolo, true, this);
}
