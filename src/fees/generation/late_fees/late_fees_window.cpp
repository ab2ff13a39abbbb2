/*
 * Charges late fees from parameters that the user types, and lists the earlier runs for export or
 * deletion. A Maschera drives the window through the callbacks of regole(), which load the list,
 * open the boxes for a new run, save it and delete one. genera() reads the boxes, has them
 * checked, asks for the roll and a confirmation, then charges; generate() has to come after it,
 * because it reports on the m_richiesta and m_more that genera() left behind. The rule set by
 * impostaRegola() decides the explanatory text and one column of the list, and is handed on to
 * m_campi.
 */
#include "core/setting_names.h"
#include "fees/generation/late_fees/late_fee_fields.h"
#include "fees/generation/late_fees/late_fee_sheets.h"
#include "ui/grid.h"
#include "ui/progress.h"
#include "ui/yes_no_column.h"

using namespace Quote;

// Charges late fees to the members of the Ravi or of the Elenco Speciale; lists, exports and undoes the earlier runs.
class frmQuoteMora : public Finestra
{
public:
    frmQuoteMora(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);

protected:
    bool eventFilter(QObject *oggetto, QEvent *evento) override;

private:
    Maschera::Regole regole();
    void impostaRegola(RegolaMora regola);
    void CaricaParametriMora();
    bool conMore() const;
    // Needs a current row, which conMore() tests for.
    int idMora() const { return m_elenco->corrente()->intero(u"id_quota"); }
    void genera();
    void generate();
    void EsportaExcel(const std::function<void(const QString &)> &scrivi);

    // Members are built in the order of declaration: m_campi takes m_maschera, and m_importi takes
    // a widget of m_campi, so these must keep this sequence.
    Maschera m_maschera;
    CampiMore m_campi;
    Griglia *m_elenco;
    QWidget *m_importi; // of a new run: those of the chosen one stand in the list
    QLabel *m_regola = conNome(u"lblQuote"_s, new Scritta);
    QPushButton *m_esporta;
    RichiestaMore m_richiesta; // the last run ...
    std::vector<Mora> m_more; // ... and whom it charged
};

static const Catalogo::Voce<frmQuoteMora> voce(u"frmQuoteMora", Area::Quote);

frmQuoteMora::frmQuoteMora(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
    : Finestra(sessione, apertura, padre),
      m_maschera(this, regole()),
      m_campi(*this, m_maschera),
      m_elenco(new Griglia({{u"cd_anno"_s, u"Anno"_s, 8},
                            {u"dt_scadenza"_s, u"Scad. Quota"_s, 14, Formato::Data},
                            {u"ip_moraEuro"_s, u"Importo Mora"_s, 14, Formato::Euro},
                            {u"dt_scadenza_mora"_s, u"Scad. Mora"_s, 14, Formato::Data},
                            colonnaSiNo(u"fl_eseguito"_s, u"Eseguito"_s),
                            {.chiave = u"fl_elenco"_s,
                             .titolo = u"Tipo"_s,
                             .valori = {{u"0"_s, u"Iscritti albo"_s}, {u"1"_s, u"El.speciale"_s}}}})),
      m_importi(m_campi.modulo().widget()),
      m_esporta(pulsante(u"cmdEsporta"_s, u"Esp&orta"_s, [this] {
          EsportaExcel([this](const QString &percorso) { esportaMore(db(), idMora(), percorso); });
      }))
{
    setWindowTitle(sessione.collegio.nome + u" - Generazione Quote Morosi"_s);
    m_regola->setWordWrap(true);
    // QLabel has no signal for a double click, so its events are caught in eventFilter().
    m_regola->installEventFilter(this);
    disponi(this, Colonna{m_maschera.inVista(conNome(u"dbgMora"_s, m_elenco)), m_regola, m_importi,
                          m_maschera.pulsanti({m_esporta})});
    const std::pair<QString, QString> suggerimenti[]{
        {u"cmdInserisci"_s, u"Inserisci i parametri per la generazione delle more"_s},
        {u"cmdEsegui"_s, u"Genera le more in base ai parametri inseriti"_s},
        {u"cmdAnnulla"_s, u"Annulla l'inserimento delle more"_s},
        {u"cmdElimina"_s, u"Elimina le quote generate"_s}};
    // Each name must be that of a button already placed under this window, hence after disponi():
    // findChild() returns null for any other.
    for (const auto &[nome, testo] : suggerimenti)
        findChild<QPushButton *>(nome)->setToolTip(testo);
    // moreInPercentuale() can hold while the setting is still off; the setting is then switched
    // on, provided that m_maschera.permesso() allows it.
    if (moreInPercentuale(sessione) && !sessione.impostazioni(Impostazioni::MorePercentuale) && m_maschera.permesso())
        sessione.impostazioni.imposta(Impostazioni::MorePercentuale, true);
    impostaRegola(regolaMora(sessione));
    // Export and deletion depend on conMore() of the current row, so they are worked out again
    // when the row changes.
    quando(m_elenco, &Griglia::rigaCambiata, [this] { m_maschera.aggiorna(); });
    m_maschera.avvia();
}

// Runs while m_maschera is being built, before m_campi and m_elenco exist. It may therefore touch
// no later member itself; the lambdas hold just the window's pointer and reach the members when
// they are called.
Maschera::Regole frmQuoteMora::regole()
{
    return {.area = Area::Quote,
            .comandi = {.inserisci = {u"cmdInserisci"_s, u"&Inserisci"_s},
                        .modifica = {},
                        .elimina = {u"cmdElimina"_s, u"Eli&mina"_s},
                        .conferma = {u"cmdEsegui"_s, u"&Esegui"_s},
                        .uscita = {u"Uscita"_s, u"&Uscita!"_s}},
            .carica = [this] { CaricaParametriMora(); },
            .nuovo =
                [this] {
                    m_campi.proponiAnni();
                    m_campi.AzzeraCampi();
                },
            .adatta =
                [this] {
                    // The boxes show only while a run is being entered, and the height is fitted
                    // after they appear or go.
                    m_importi->setVisible(m_maschera.scrive());
                    adattaAltezza(this);
                    m_esporta->setEnabled(!m_maschera.scrive() && conMore());
                },
            .salva = [this] { genera(); },
            .salvato = [this] { generate(); },
            .presente = [this] { return conMore(); },
            .primaDiEliminare =
                [this] {
                    // The check comes before the question, so that nobody confirms a deletion that
                    // is then refused.
                    verificaMoreEliminabili(db(), idMora());
                    m_maschera.domandaElimina(
                        conAbbuoni(db(), moreDi(idMora()), u"Confermi l'eliminazione delle more?"_s));
                },
            .elimina = [this] { eliminaMore(sessione(), idMora()); },
            .eliminata = u"More eliminate correttamente!"_s};
}

// ImportoFisso and Percentuale have no entry in the map and get the default text. Outside NEBROVA
// that is empty, so the label disappears and the column with the due date of the late fee is
// shown; any text does the reverse.
void frmQuoteMora::impostaRegola(RegolaMora regola)
{
    const QString regolamento = u"Calcolo della mora ex. regolamento del Consiglio Nazionale del "_s;
    const QMap<RegolaMora, QString> testi{
        {RegolaMora::Regolamento2015,
         regolamento + u"26 novembre 2015 (5% dopo 60 giorni dalla scadenza, altri 5% - totale 10% - dopo 12 mesi)"_s},
        {RegolaMora::Regolamento2005,
         regolamento + u"18 febbraio 2005 (5% entro 6 mesi o 10% oltre 6 mesi, più interessi legali)"_s},
        {RegolaMora::Ritardo, u"Calcolo della mora sui pagamenti in ritardo (penale più interessi legali)"_s}};
    const bool nebrova = sessione().edizione.e({u"NEBROVA"});
    const bool recente = regola == RegolaMora::Regolamento2015;
    m_regola->setText(testi.value(regola, nebrova ? u"Calcolo della mora con interessi legali al 10%"_s : QString()));
    m_regola->setVisible(!m_regola->text().isEmpty());
    m_regola->setToolTip(recente ? u"Doppio click per tornare alla versione precedente"_s : QString());
    // The label must be able to take the focus, or the space bar would never reach eventFilter().
    // Under the other rules there is nothing to go back from, so Tab skips it.
    m_regola->setFocusPolicy(recente ? Qt::TabFocus : Qt::NoFocus);
    // Tests the text and not isVisible(), which is false for a child until its window is shown, as
    // during the constructor.
    m_elenco->mostraColonna(u"dt_scadenza_mora", m_regola->text().isEmpty());
    m_campi.imposta(regola);
}

// A double click on the rule of 2015, or the space bar there, goes back to the earlier one.
bool frmQuoteMora::eventFilter(QObject *oggetto, QEvent *evento)
{
    // The cast to QKeyEvent is valid only once the type is known to be KeyPress, so the order of
    // the tests matters.
    const bool chiesta =
        evento->type() == QEvent::MouseButtonDblClick
        || (evento->type() == QEvent::KeyPress && static_cast<QKeyEvent *>(evento)->key() == Qt::Key_Space);
    // After the switch the rule is no longer that of 2015, so a further double click goes the
    // ordinary way.
    if (oggetto != m_regola || !chiesta || m_campi.regola() != RegolaMora::Regolamento2015)
        return Finestra::eventFilter(oggetto, evento);
    tenta([this] { impostaRegola(RegolaMora::Regolamento2005); });
    return true;
}

void frmQuoteMora::CaricaParametriMora()
{
    // con_more is true for a run marked as done, and also for one with fl_eseguito 0 that still
    // has a row in quote_dovute. The newest due date comes first, and among equal dates the
    // highest id_quota.
    m_elenco->mostra(db(),
                     u"SELECT *, fl_eseguito OR EXISTS (SELECT 1 FROM quote_dovute d WHERE d.id_quota = m.id_quota) "
                     "AS con_more FROM tb_quote_mora m ORDER BY dt_scadenza DESC, id_quota DESC"_s);
    m_campi.AzzeraCampi();
}

// The undo of a yearly run marks its late-fee runs as not done, but leaves what they charged.
bool frmQuoteMora::conMore() const
{
    const auto riga = m_elenco->corrente();
    // The row is tested before it is read, since an empty list has none.
    return riga && riga->intero(u"id_quota") > 0 && riga->vero(u"con_more");
}

void frmQuoteMora::genera()
{
    m_richiesta = m_campi.leggi();
    // Ravi or Elenco Speciale follows from how the window was opened, and this replaces whatever
    // leggi() put there.
    m_richiesta.elencoSpeciale = apertura().elencoSpeciale;
    verificaMore(m_richiesta, dialogo().oggi());
    const auto ruolo =
        chiediRuolo(sessione(), tipoARuolo(sessione(), m_richiesta), {QString::number(m_richiesta.anno)}, this);
    // Must leave the function when no roll came back, because the next line reads the optional.
    proseguiSe(ruolo.has_value());
    m_richiesta.ruolo = *ruolo;
    verificaPenali(m_richiesta);
    const QString domanda = u"Confermi la generazione delle more con i parametri selezionati?"_s;
    // Counted once the request is complete. With 3 such members the question turns into a warning
    // that opens with that number; with 0 it is the plain one.
    const int gia = conLaStessaMora(sessione(), m_richiesta);
    proseguiSe(gia == 0 ? dialogo().conferma(domanda)
                        : dialogo().confermaConNo(u"Iscritti che hanno già una mora con queste scadenze: %1. "
                                                  "Ne avranno una seconda.\n"_s.arg(gia)
                                                      + domanda,
                                                  {}, Icona::Avviso));
    // Created after the last question, so that it covers just the charging.
    const Clessidra attesa;
    m_more = GeneraMore(sessione(), m_richiesta);
}

void frmQuoteMora::generate()
{
    // The run just made is taken to be the one with the highest id_quota.
    m_elenco->vaiA(u"id_quota", db().valore(u"SELECT MAX(id_quota) FROM tb_quote_mora"_s));
    dialogo().mostra(u" %1 more create correttamente!"_s.arg(m_more.size()));
    // The details come from m_more, which the next run overwrites, so they are offered here; the
    // export button works from the id of the chosen run instead.
    if (m_richiesta.conDettagli() && dialogo().conferma(u"Vuoi esportare i dettagli relativi alle more generate?"_s))
        EsportaExcel([this](const QString &percorso) { esportaDettagliMore(db(), m_richiesta, m_more, percorso); });
}

// Shared by both exports: the caller supplies the writer, which receives the chosen path. An empty
// path means that no file was chosen, and nothing is written or reported.
void frmQuoteMora::EsportaExcel(const std::function<void(const QString &)> &scrivi)
{
    const QString percorso = dialogo().salvaFile(u"Esporta more"_s, u"More.xls"_s, u"Foglio Excel (*.xls)"_s);
    if (percorso.isEmpty())
        return;
    {
        // The inner block ends the wait before the message opens. The message is reached only if
        // the writer returns normally.
        const Clessidra attesa;
        scrivi(percorso);
    }
    dialogo().mostra(u"File %1 generato correttamente!"_s.arg(QDir::toNativeSeparators(percorso)));
}
