/*
 * Collects the criteria of a fee report and starts its preview, or finds the members who get a
 * stamp and hands them over to the labels. The kind of report rules the window: adatta() shows the
 * panels registered for it and sets the wording, while scelta() checks the fields and turns them
 * into the SceltaStampaQuote that the reports take. The constructor fills the fields, sets up a
 * requested statement and only then connects the signals, so that these first settings don't set
 * off the handlers.
 */
#include "core/operations.h"
#include "core/window.h"
#include "fees/collections/reports/fee_reports.h"
#include "fees/common/fee_fields.h"
#include "prints/data/report_printing.h"
#include "registers/common/codes/code_lists.h"
#include "registers/lists/requests.h"
#include "ui/choices.h"
#include "ui/period.h"
#include "ui/progress.h"

using namespace Quote;
using enum SceltaStampaQuote::Tipo;

// The criteria of the fee reports. With the operation "EC" it opens on the statement of the subject that it is handed.
class frmQuoteStampa2 : public Finestra
{
public:
    frmQuoteStampa2(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);

private:
    using Tipo = SceltaStampaQuote::Tipo;

    QWidget *perTipi(const QList<Tipo> &tipi, const Elemento &elemento); // shown for these reports alone
    // Builds the two columns of criteria and, through perTipi(), fills m_riquadri, so it must run
    // before the first adatta().
    Elemento criteri();
    void riempi();
    void adatta();
    void proponiOggi();
    void scegliProfessionista();
    // The place in the list is the value of the enum, so riempi() must add the names in the order
    // of Tipo.
    Tipo tipo() const { return Tipo(m_tipo->currentIndex()); }
    Soggetti soggetti() const { return Soggetti(m_archivio->codice().toInt()); }
    SceltaStampaQuote scelta() const;
    void anteprima();
    void bollini();

    // The numbers are those of Soggetti, to which soggetti() casts them.
    BarraScelte *m_archivio = new BarraScelte({{u"optAlbo0"_s, u"&Ravi"_s, 0},
                                               {u"optAlbo1"_s, u"&Elenco Speciale"_s, 1},
                                               {u"optAlbo2"_s, u"&Praticanti"_s, 2},
                                               {u"optAlbo3"_s, u"&Società tra Professionisti"_s, 3}});
    CampoCifre *m_anno = new CampoCifre(u"mskAnno"_s);
    CampoLista *m_tipo = conNome(u"cmb"_s, new CampoLista);
    CampoOpzioni *m_ordine =
        conNome(u"optOrdinamento"_s,
                new CampoOpzioni({{u"&Numero d'iscrizione"_s, u"0"_s}, {u"&Cognome, nome"_s, u"1"_s}}, u"1"_s));
    // scelta() tests for the letter A; the same letter also goes with the request for labels.
    CampoOpzioni *m_data =
        conNome(u"optData"_s,
                new CampoOpzioni({{u"&Versamento"_s, u"P"_s}, {u"&Accredito"_s, u"A"_s}}, u"P"_s, Qt::Horizontal));
    CampoData *m_dal = nuovaData(u"txtDataDal"_s);
    CampoData *m_al = nuovaData(u"txtDataAl"_s);
    CampoCifre *m_dallAnno = new CampoCifre(u"mskAnnoIni"_s);
    CampoCifre *m_allAnno = new CampoCifre(u"mskAnnoFin"_s);
    CampoCifre *m_dalNumero = new CampoCifre(u"mskNumDal"_s, 9);
    CampoCifre *m_alNumero = new CampoCifre(u"mskNumAl"_s, 9);
    CampoLista *m_sezione = conNome(u"cmbSezione"_s, new CampoLista);
    CampoCifre *m_dalNumeroSezione = new CampoCifre(u"mskNrSezioneDal"_s, 9);
    CampoCifre *m_alNumeroSezione = new CampoCifre(u"mskNrSezioneAl"_s, 9);
    // The texts of these two, of their box and of m_perVersamento depend on the report, so
    // adatta() sets them.
    QRadioButton *m_diCompetenza = conNome(u"optPagamento0"_s, new QRadioButton);
    QRadioButton *m_nellAnno = conNome(u"optPagamento1"_s, new QRadioButton);
    QGroupBox *m_movimenti = Gruppo{u"", Colonna{m_diCompetenza, m_nellAnno}}.riquadro();
    CampoSpunta *m_abbuoni = conNome(u"chkAbbuoni"_s, new CampoSpunta(u"Stampa solo le quote con abbuono"_s));
    CampoSpunta *m_perAnno = conNome(u"chkRaggruppaAnno"_s, new CampoSpunta(u"Raggruppa per Anno di competenza"_s));
    CampoSpunta *m_perVersamento = conNome(u"chkRaggruppaTipoVersamento"_s, new CampoSpunta);
    CampoSpunta *m_perPagamento =
        conNome(u"chkRaggruppaTipoPagamento"_s, new CampoSpunta(u"Raggruppa per Causale di Pagamento"_s));
    CampoSpunta *m_riepilogo = conNome(u"chkRiepilogo"_s, new CampoSpunta(u"Stampa solo il riepilogo"_s));
    CampoSpunta *m_insoluti = conNome(u"chkMorosi"_s, new CampoSpunta(u"Contributi annuali insoluti >= 2"_s));
    CampoTesto *m_flusso = conNome(u"txtNomeFlusso"_s, new CampoTesto(50));
    CampoTesto *m_professionista = conNome(u"txtProfessionista"_s, new CampoTesto);
    QListWidget *m_categorie = conNome(u"lstCategorieQ"_s, new QListWidget);
    QPushButton *m_bollini = pulsante(u"cmdBollini"_s, u"&Bollini"_s, u"frmetic"_s, [this] { bollini(); });

    // The panels, each with the reports that show it. One with an empty list stays hidden.
    std::vector<std::pair<QWidget *, QList<Tipo>>> m_riquadri;
    // The day that proponiOggi() put in m_al by itself, remembered so that it can be taken away
    // again.
    QDate m_proposta; // for a letter
    // 0 while nobody is picked, which lists the payments of all.
    int m_scelto = 0; // the member whose payments are listed
    // Kept as text, so that scelta() can see whether both numbers are still as proposed.
    QString m_numeroProposto; // of the subject whose statement is asked for
};

static const Catalogo::Voce<frmQuoteStampa2> voce(u"frmQuoteStampa2", Area::Quote);

frmQuoteStampa2::frmQuoteStampa2(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
    : Finestra(sessione, apertura, padre)
{
    setWindowTitle(u"Stampa Quote"_s);
    QPushButton *mostra = pulsante(u"cmdStampa1"_s, u"An&teprima"_s, [this] { anteprima(); });
    disponi(this, Colonna{Gruppo{u"Archivio", Fila{m_archivio, Spazio{}}},
                          Quadro{{{u"Tipo Sta&mpa", m_tipo}, {u"Ann&o", m_anno}}}, criteri(), Spazio{},
                          Pulsanti{{m_bollini}, {mostra, uscita(u"cmdStampa2"_s, u"Esc&i"_s)}}});
    setMinimumWidth(fontMetrics().averageCharWidth() * 115);
    riempi();
    if (apertura.operazione == u"EC") {
        m_archivio->imposta(int(soggettiDi(apertura)));
        m_tipo->setCurrentIndex(Estratti);
        // The archive must be set before this, since soggetti() reads it. A negative result
        // becomes 0.
        m_dalNumero->impostaIntero(std::max(0, numeroEstratto(sessione, soggetti(), apertura.cdMatr)));
        // Read back from the field, so that the later comparison is with the text as the field
        // itself writes it.
        m_numeroProposto = m_dalNumero->text();
        m_alNumero->setText(m_numeroProposto);
    }
    // A change of report selects all the categories again, which means no filter, and settles the
    // proposed day before the panels are adapted.
    quando(m_tipo, &QComboBox::currentIndexChanged, [this] {
        m_categorie->selectAll();
        proponiOggi();
        adatta();
    });
    quando(m_archivio, &BarraScelte::cambiata, [this] { adatta(); });
    // The two groupings exclude each other, but both may be off. clicked comes from the user and
    // not from setChecked(), so the two handlers don't set each other off.
    quando(m_perVersamento, &QCheckBox::clicked, [this] { m_perPagamento->setChecked(false); });
    quando(m_perPagamento, &QCheckBox::clicked, [this] { m_perVersamento->setChecked(false); });
    quando(m_professionista, &QLineEdit::textEdited, [this] { // the name is picked, and can only be taken away
        m_scelto = 0;
        m_professionista->clear();
    });
    adatta();
}

QWidget *frmQuoteStampa2::perTipi(const QList<Tipo> &tipi, const Elemento &elemento)
{
    // emplace_back() returns the new pair, so the panel is registered and handed back for the
    // layout in one step.
    return m_riquadri.emplace_back(elemento.widget(), tipi).first;
}

Elemento frmQuoteStampa2::criteri()
{
    const QList<Tipo> estratti{Estratti, EstrattiMorosi, EstrattiACredito, LettereMorosi};
    const QList<Tipo> elenchi{Pagamenti, Abbuoni, Nazionale};
    // In the other editions the panel of the sections is registered below with an empty list of
    // reports, so it never shows.
    const bool conSezioni = sessione().edizione.e({u"FALCORIN", u"ZORVANTE", u"DORVALIS", u"QUINTAVE", u"NEBROVA"});
    QPushButton *seleziona =
        pulsante(u"cmdProfessionista"_s, u"Se&leziona"_s, u"frm00"_s, [this] { scegliProfessionista(); });
    const Colonna filtri{
        perTipi({Resoconto}, Gruppo{u"Ordinamento", m_ordine}),
        perTipi(estratti + elenchi,
                Gruppo{u"Filtro Date", Colonna{m_data, Quadro{{{u"Dalla data", m_dal}, {u"Alla data", m_al}}}}}),
        perTipi(estratti + elenchi,
                Gruppo{u"Filtro Anno di Competenza", Quadro{{{u"Dall'anno", m_dallAnno}, {u"All'anno", m_allAnno}}}}),
        perTipi({Pagamenti}, Gruppo{u"Filtro Flussi", m_flusso}),
        perTipi({Pagamenti}, Gruppo{u"Professionista", Fila{m_professionista, seleziona}}),
        perTipi({Nazionale}, Gruppo{u"Categorie", m_categorie}),
        Spazio{}};
    const Colonna altri{
        perTipi({Resoconto}, Gruppo{u"Abbuoni", m_abbuoni}),
        perTipi(estratti,
                Gruppo{u"Filtro Iscritti", Quadro{{{u"Dal numero", m_dalNumero}, {u"Al numero", m_alNumero}}}}),
        perTipi(conSezioni ? estratti : QList<Tipo>(),
                Gruppo{u"Sezione", Colonna{m_sezione, Quadro{{{u"Dal numero", m_dalNumeroSezione},
                                                              {u"Al numero", m_alNumeroSezione}}}}}),
        perTipi(elenchi, m_movimenti),
        perTipi(elenchi, Gruppo{u"Raggruppamenti", Colonna{m_perAnno, m_perVersamento, m_perPagamento}}),
        perTipi(estratti + elenchi, m_riepilogo),
        perTipi(sessione().collegio.codiceCliente == u"QZA-05" ? estratti : QList<Tipo>(), m_insoluti),
        Spazio{}};
    return Fila{filtri, altri};
}

void frmQuoteStampa2::riempi()
{
    m_anno->impostaIntero(dialogo().oggi().year());
    // In the order of Tipo. Nazionale is the last there, so it can be added for one edition alone
    // without moving the others.
    m_tipo->addItems({u"Elenco Pagamenti"_s, u"Resoconto Annuale"_s, u"Elenco E/C"_s, u"Elenco E/C Morosi"_s,
                      u"Elenco E/C a Credito"_s, u"Elenco Abbuoni"_s, u"Lettera E/C Morosi"_s});
    // This edition gets no sections: the list stays empty, and adatta() keeps it disabled for that
    // reason.
    if (sessione().edizione.e({u"NEBROVA"}))
        m_tipo->addItem(u"Elenco Pagamenti per CNOG"_s);
    else
        riempiLista(m_sezione, {{u"(tutte)"_s, {}}, {u"A"_s, u"A"_s}, {u"B"_s, u"B"_s}});
    m_sezione->setCurrentIndex(0);
    m_tipo->setCurrentIndex(Resoconto);
    m_diCompetenza->setChecked(true);
    m_flusso->setToolTip(u"Inserire il nome del flusso MAV o esterno"_s);
    m_categorie->setToolTip(u"Seleziona categorie da eliminare"_s);
    m_categorie->setSelectionMode(QAbstractItemView::MultiSelection);
    // Categories with a code of 0 or less can't be chosen here.
    for (const Elenchi::Categoria &categoria : Elenchi::categorieAnagrafiche(sessione())) {
        if (categoria.codice > 0)
            (new QListWidgetItem(categoria.nome, m_categorie))->setData(Qt::UserRole, categoria.codice);
    }
}

void frmQuoteStampa2::adatta()
{
    for (const auto &[riquadro, tipi] : m_riquadri)
        riquadro->setVisible(tipi.contains(tipo()));
    // The panels must be set by now: a report that shows the one of the numbers, as the statements
    // do, locks the year. isHidden() tells what was set even before the window is on screen, when
    // isVisible() would still be false.
    m_anno->setEnabled(m_dalNumero->parentWidget()->isHidden());
    const bool abbuoni = tipo() == Abbuoni;
    m_movimenti->setTitle(abbuoni ? u"Abbuoni"_s : u"Pagamenti"_s);
    m_diCompetenza->setText(abbuoni ? u"Abbuoni di competenza dell'anno"_s : u"Pagamenti di competenza dell'anno"_s);
    m_nellAnno->setText(abbuoni ? u"Abbuoni effettuati nell'anno"_s : u"Pagamenti ricevuti nell'anno"_s);
    m_perVersamento->setText(tipo() == Nazionale ? u"Raggruppa per Categoria generazione Quote"_s
                                                 : u"Raggruppa per Causale di Versamento"_s);
    m_perPagamento->setVisible(tipo() != Nazionale);
    for (const Soggetti altri : {Soggetti::Praticanti, Soggetti::Societa})
        m_archivio->mostra(int(altri), tipo() != LettereMorosi);
    // The letters are for members alone, so a choice that has just been hidden gives way to Albo.
    if (tipo() == LettereMorosi && !iscritti(soggetti()))
        m_archivio->imposta(int(Soggetti::Albo));
    // For companies the list is disabled and its choice taken away.
    m_sezione->setEnabled(soggetti() != Soggetti::Societa && m_sezione->count() > 0);
    if (soggetti() == Soggetti::Societa)
        m_sezione->setCurrentIndex(-1);
    const QString &cliente = sessione().collegio.codiceCliente;
    // The stamps are offered to two clients only, and just for the payments of Albo.
    m_bollini->setVisible(tipo() == Pagamenti && soggetti() == Soggetti::Albo
                          && (cliente == u"QZA-08" || cliente == u"QZA-18"));
    adattaAltezza(this);
}

// Letters for defaulters ask for what is due by today, unless he says otherwise.
void frmQuoteStampa2::proponiOggi()
{
    // On 5 March the letters get that day only if the field is empty. On leaving them it is
    // cleared if it still says 5 March, and kept if the user wrote 31 March. exchange() forgets
    // the proposal either way, so a 5 March typed later by the user isn't removed.
    if (tipo() == LettereMorosi && m_al->vuoto())
        m_al->impostaData(m_proposta = dialogo().oggi());
    else if (tipo() != LettereMorosi && m_al->data() == std::exchange(m_proposta, {}))
        m_al->svuota();
}

void frmQuoteStampa2::scegliProfessionista()
{
    const Passaggio scelto = Catalogo::apri(sessione(), u"frm00"_s, {.operazione = Operazioni::SceltaParte}, this);
    const auto iscritto =
        db().primaRiga(u"SELECT ds_cognome, ds_nome FROM ragioniere WHERE cd_matr = ?"_s, scelto.cdMatr);
    // With no member for that key the earlier choice stays.
    if (!iscritto)
        return;
    m_scelto = scelto.cdMatr;
    // setText() doesn't emit textEdited, so the handler that takes the choice away isn't set off.
    m_professionista->setText(iscritto->testo(0) + u' ' + iscritto->testo(1));
}

// What the chosen report doesn't show doesn't count.
SceltaStampaQuote frmQuoteStampa2::scelta() const
{
    // A field that can't be written to gives 0, an invalid day or false, and so sets no limit,
    // even if something is still in it.
    const auto numero = [](const CampoCifre *campo) { return campo->scrivibile() ? campo->intero() : 0; };
    const auto giorno = [](const CampoData *campo) { return campo->scrivibile() ? campo->data() : QDate(); };
    const auto spuntato = [](const CampoSpunta *campo) { return campo->scrivibile() && campo->isChecked(); };
    // The year is checked only where it can be entered; for the statements it is disabled.
    esigi(!m_anno->isEnabled() || m_anno->intero() >= 1900, u"L'Anno è errato!"_s, m_anno);
    esigiPeriodo(m_dal, m_al);
    // Designated initializers must keep the order of the struct's fields; categorie, left out
    // here, starts empty. m_scelto is a key of ragioniere, so it counts only for the payments of
    // members.
    SceltaStampaQuote scelta{.tipo = tipo(),
                             .soggetti = soggetti(),
                             .anno = m_anno->intero(),
                             .annoDelMovimento = m_nellAnno->isChecked(),
                             .dal = giorno(m_dal),
                             .al = giorno(m_al),
                             .perAccredito = m_data->valore() == u"A"_s,
                             .dallAnno = numero(m_dallAnno),
                             .allAnno = numero(m_allAnno),
                             .cdMatr = tipo() == Pagamenti && iscritti(soggetti()) ? m_scelto : 0,
                             .dalNumero = numero(m_dalNumero),
                             .alNumero = numero(m_alNumero),
                             .sezione = m_sezione->scrivibile() ? m_sezione->codice().toString() : QString(),
                             .dalNumeroSezione = numero(m_dalNumeroSezione),
                             .alNumeroSezione = numero(m_alNumeroSezione),
                             .flusso = m_flusso->testo(),
                             .soloAbbuoni = spuntato(m_abbuoni),
                             .almenoDueInsoluti = spuntato(m_insoluti),
                             .perNumero = m_ordine->valore() == u"0"_s,
                             .perAnno = m_perAnno->isChecked(),
                             .perVersamento = m_perVersamento->isChecked(),
                             .perPagamento = m_perPagamento->isChecked(),
                             .soloRiepilogo = m_riepilogo->isChecked()};
    const QList<QListWidgetItem *> categorie = m_categorie->selectedItems();
    // Of five categories, two selected give a list of two; all five or none give an empty list,
    // which is no filter.
    if (categorie.size() < m_categorie->count()) { // all of them stand also for who has none
        for (const QListWidgetItem *categoria : categorie)
            scelta.categorie << categoria->data(Qt::UserRole);
    }
    // Somebody in another section or register may have the same number: his account is not this one's to read.
    if (apertura().operazione == u"EC" && m_dalNumero->scrivibile() && soggetti() == soggettiDi(apertura())
        && m_dalNumero->text() == m_numeroProposto && m_alNumero->text() == m_numeroProposto)
        scelta.cdMatr = apertura().cdMatr;
    return scelta;
}

void frmQuoteStampa2::anteprima()
{
    // Comes first, so that wrong criteria are reported before any table is filled.
    const SceltaStampaQuote voluta = scelta();
    const Clessidra attesa;
    Stampe::stampa(sessione(), stampaQuote(sessione(), voluta), sessione().collegio.nome, true, this);
}

void frmQuoteStampa2::bollini()
{
    const SceltaStampaQuote voluta = scelta();
    const Bollini trovati = cercaBollini(sessione(), voluta);
    // Shown even when there are stamps to print, since who has no valid card may still be among
    // those who get one.
    if (!trovati.avvisi.isEmpty())
        Catalogo::apri(sessione(), u"frmParametri8"_s, {.testo = trovati.avvisi}, this);
    if (trovati.iscritti.isEmpty())
        return;
    // The keys keep their repetitions, one for each payment. Both days are valid here, because
    // cercaBollini() has demanded them. Of the report only the layout file is handed on; the
    // printing is left to the window of the labels.
    const RichiestaEtichette richiesta{
        .chiavi = trovati.iscritti,
        .parametri = u"DataRegIni=%1\r\nDataRegFin=%2\r\nTipo=%3"_s.arg(testoData(voluta.dal), testoData(voluta.al),
                                                                        m_data->valore().toString()),
        .generaAllegati = Stampe::apriReport(sessione(), u"DUV_C_Bollini_QZA29.rpt"_s).layout().file};
    Catalogo::apri(sessione(), u"frmetic"_s, {.classe = u"C"_s, .dati = richiesta}, this);
}
