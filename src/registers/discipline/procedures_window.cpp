/*
 * The window in which disciplinary procedures are searched, edited, printed and exported. The list
 * mask holds the state of the editing and calls back into the window through the rules it
 * receives: they give it the query, fill the detail form, check it, save it and send the notices
 * afterwards. The member's key and the boxes of the search tab make up the filter, which the list,
 * the report and the export read afresh each time. A save leaves behind the members to be
 * notified, and the notices go out only once the mask reports the save as done.
 */
#include "core/list_editor.h"
#include "national/link/notices.h"
#include "prints/data/report_printing.h"
#include "registers/discipline/defaulters_window.h"
#include "registers/discipline/member_card.h"
#include "registers/discipline/procedures.h"
#include "ui/progress.h"
#include "ui/save_choice.h"

using namespace Procedimenti;

namespace {

// The values are tab positions and must follow the order in which the constructor lists the tabs.
enum Linguetta { Ricerca, Particolari, Iscritto };

// Annulla asks even when nothing was typed.
class Procedure : public MascheraElenco
{
public:
    Procedure(Finestra *dove, Regole regole) : MascheraElenco(dove, std::move(regole))
    {
        m_regole.domandaAbbandono = [] { return u"Confermi l'annullamento delle modifiche apportate?"_s; };
        m_regole.annulla = [this] {
            // Only an unchanged record gets its question here; with changes the handler goes
            // straight to abbandona().
            if (cambiata() || finestra().dialogo().confermaConNo(m_regole.domandaAbbandono()))
                abbandona();
        };
    }
};

} // namespace

// The disciplinary procedures of all members. Opened with a member's key it shows his alone, and changes none.
class frmDisciplinare : public Finestra
{
public:
    frmDisciplinare(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);

private:
    MascheraElenco::Regole regole();
    Elemento ricerca();
    void creaMenu();
    Filtro filtro() const;
    void caricaTipi();
    void mostraIscritto();
    void adatta();
    qint64 salva(QVariantMap valori);
    void notifica();
    void documenti();
    void esporta();

    int m_cdMatr; // 0: everybody
    // Declared before m_dettaglio, which is built with references to this mask and to its fields.
    Procedure m_procedure;
    Dettaglio m_dettaglio;
    PannelloIscritto m_scheda{*this};
    CampoTesto *m_iscritto = conNome(u"txtProfessionistaRicerca"_s, new CampoTesto);
    CampoLista *m_tipo = conNome(u"cmbTipiRicerca"_s, new CampoLista);
    CampoSpunta *m_inCorso = conNome(u"chkAperti"_s, new CampoSpunta(u"Solo procedure in corso"_s));
    CampoOpzioni *m_ordine =
        conNome(u"optOrdinamento"_s,
                new CampoOpzioni({{u"Data Istruttoria"_s, u"D"_s}, {u"Nominativo"_s, u"N"_s}}, u"D"_s, Qt::Horizontal));
    QPushButton *m_documenti = pulsante(u"cmdDocumentiDettaglio"_s, u"Documenti"_s, [this] { documenti(); });
    QTabWidget *m_linguette = nullptr;
    // Filled by salva() and emptied by notifica().
    QList<int> m_daNotificare;
};

// Runs at program start and enters the window in the catalogue. One name opens two windows:
// without data in the passage it is the archive, with data it is the window for procedures against
// defaulters.
[[maybe_unused]] static const bool iscritta = [] {
    const auto crea = [](const Sessione &sessione, const Passaggio &apertura, QWidget *padre) -> Finestra * {
        if (apertura.dati.vuoti())
            return new frmDisciplinare(sessione, apertura, padre);
        return new FinestraMorosi(sessione, apertura, padre);
    };
    Catalogo::iscrivi(u"frmDisciplinare"_s, {Area::Disciplinare, crea});
    return true;
}();

// The tabs are built before mostraIscritto() and avvia(), which work on them. The filter boxes are
// connected last, so that filling them here does not read the list again.
frmDisciplinare::frmDisciplinare(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
    : Finestra(sessione, apertura, padre),
      m_cdMatr(apertura.cdMatr),
      m_procedure(this, regole()),
      m_dettaglio(*this, m_procedure, m_procedure.campi())
{
    setWindowTitle(titolo);
    const Schede schede{{u"Ricerca", ricerca()}, {u"Dettaglio", m_dettaglio.modulo()}, {u"Scheda", m_scheda.modulo()}};
    m_linguette = conNome(u"tabDisciplinare"_s, schede.linguette());
    m_linguette->setTabText(Iscritto, u"Scheda "_s + sessione.edizione.professione);
    QWidget *azioni = Fila{m_procedure.comandi(), m_documenti}.widget();
    azioni->layout()->setContentsMargins({});
    disponi(this, Colonna{schede, m_procedure.pulsanti({azioni})});
    creaMenu();

    // Tested once, with the key the window was opened with, and before permesso() is asked. A
    // member picked later in the search tab only narrows the list and leaves editing possible.
    if (m_cdMatr != 0)
        m_procedure.vieta();
    azioni->setVisible(m_procedure.permesso());
    caricaTipi();
    mostraIscritto();
    m_procedure.avvia();

    // The member's own tab shows no procedure that these buttons could act on.
    quando(m_linguette, &QTabWidget::currentChanged,
           [this, azioni](int linguetta) { azioni->setVisible(m_procedure.permesso() && linguetta != Iscritto); });
    const auto rileggi = [this] { m_procedure.ricarica(); };
    quando(m_tipo, &QComboBox::currentIndexChanged, rileggi);
    quando(m_inCorso, &QCheckBox::toggled, rileggi);
    quando(m_ordine, &CampoOpzioni::cambiata, rileggi);
}

// Called while m_procedure is being built, when m_dettaglio and the boxes do not exist yet. The
// functions therefore only capture the window, and what they use is looked up when they run. The
// column names are those that Procedimenti::elenco() selects. altroContenuto hands over the
// subject and the complainant, which the mask cannot find among its own fields.
MascheraElenco::Regole frmDisciplinare::regole()
{
    return {
        .area = Area::Disciplinare,
        .tabella = tabella,
        .griglia = u"dbgDisciplinare"_s,
        .colonne = {{u"CognomeNome"_s, u"Cognome e Nome"_s, 26},
                    {u"ds_disciplinare"_s, u"Tipo"_s, 24},
                    {u"descrizione"_s, u"Descrizione"_s, 26},
                    {u"dt_istruttoria"_s, u"Data Istruttoria"_s, 0, Formato::Data},
                    {u"dt_chiusura"_s, u"Data Chiusura"_s, 0, Formato::Data},
                    {u"Provvedimento"_s, u"Provvedimento"_s, 24}},
        .elenco = [this] { return elenco(filtro()); },
        .comandi = comandi,
        .domandaElimina = u"Confermi l'eliminazione del record corrente?"_s,
        .scelta = [this] { m_linguette->setCurrentIndex(Particolari); },
        .mostra = [this] { m_dettaglio.mostra(m_procedure.corrente()); },
        .nuovo =
            [this] {
                // The form is emptied first, since that also clears the subject; then the member
                // of the filter, if there is one, becomes the fixed subject.
                m_dettaglio.mostra({});
                m_dettaglio.fissaSoggetto(m_cdMatr);
            },
        .adatta = [this] { adatta(); },
        .controlla = [this] { m_dettaglio.controlla(); },
        .salva = [this](const QVariantMap &valori) { return salva(valori); },
        .salvato = [this] { notifica(); },
        .elimina = [this](const Record &procedimento) { elimina(sessione(), procedimento); },
        .altroContenuto = [this] { return QVariant(m_dettaglio.persone()); },
    };
}

Elemento frmDisciplinare::ricerca()
{
    QPushButton *scegli = pulsante(u"cmdProfessionistaRicerca"_s, u"Seleziona"_s, u"frm00"_s, [this] {
        const int scelto = scegliIscritto(*this, apertura().elencoSpeciale);
        // Giving up the choice stops here and leaves the present filter as it was.
        proseguiSe(scelto != 0);
        // The key is set first, because both the name on show and the filter of the new list are
        // taken from it.
        m_cdMatr = scelto;
        mostraIscritto();
        m_procedure.ricarica();
    });
    if (m_cdMatr != 0)
        scegli->hide();
    m_iscritto->soloLettura(true);
    // Position 0 is the entry for all types; going there also reads the list again.
    quandoCancella(*this, m_tipo, [this] { m_tipo->setCurrentIndex(0); });
    return Colonna{Modulo{{sessione().edizione.professione, Fila{m_iscritto, scegli}},
                          {u"Tipo procedura", Fila{m_tipo, m_inCorso, Spazio{}}},
                          {u"Ordinamento:", Fila{m_ordine, Spazio{}}}},
                   Gruppo{u"Procedure e Provvedimenti disciplinari presenti", m_procedure.elenco()}};
}

void frmDisciplinare::creaMenu()
{
    // The filter is read at the click, so the report covers what the search tab shows at that
    // moment.
    QAction *stampe = azione(u"mnuStampaPPD"_s, u"Stampa Procedure e Provvedimenti Disciplinari"_s,
                             [this] { Stampe::stampa(sessione(), stampa(sessione(), filtro()), titolo, true, this); });
    stampe->setEnabled(sessione().utente.puo(Area::Disciplinare, Stampare));
    auto *barra = new QMenuBar;
    barra->addMenu(u"&Stampe"_s)->addAction(stampe);
    // The names of the types may have changed, so both type lists are filled again. The list of
    // procedures is read again only when nothing is being edited, so as not to disturb the record
    // being typed.
    barra->addMenu(u"&Tabelle"_s)->addAction(azione(u"mnuTipi"_s, u"Tipi di Provvedimento Disciplinare"_s, [this] {
        Catalogo::apri(sessione(), u"frmGestTipiDisciplinare"_s, {}, this);
        caricaTipi();
        if (!m_procedure.scrive())
            m_procedure.ricarica();
    }));
    barra->addMenu(u"St&rumenti"_s)->addAction(azione(u"mnuEsporta"_s, u"&Esporta Elenco in Excel"_s, [this] {
        esporta();
    }));
    layout()->setMenuBar(barra);
}

// The values follow the order of the fields in Filtro. Everybody, all types, closed ones included
// and sorted by name gives 0, a null type, false and true.
Filtro frmDisciplinare::filtro() const
{
    return {m_cdMatr, m_tipo->codice(), m_inCorso->isChecked(), m_ordine->valore() == u"N"_s};
}

void frmDisciplinare::caricaTipi()
{
    // Emptying and refilling the box changes its current entry, and each change would otherwise
    // read the list again.
    const QSignalBlocker muta(m_tipo);
    const QVariant scelto = m_tipo->codice();
    riempiLista(m_tipo, db(), u"SELECT ds_disciplinare, id_tipo_disciplinare FROM tb_tipi_disciplinare"_s);
    m_tipo->insertItem(0, u"(Tutti)"_s);
    // A type that has been deleted is not found and gives -1, which becomes 0, the entry for all
    // types.
    m_tipo->setCurrentIndex(std::max(0, m_tipo->findData(scelto)));
    m_dettaglio.caricaTipi();
}

// Brings whatever depends on m_cdMatr into line with it, so it has to be called after each change
// of the key. The member's card is shown to administrators only, and only when a single member is
// selected; otherwise it is not even loaded.
void frmDisciplinare::mostraIscritto()
{
    m_iscritto->setText(m_cdMatr == 0 ? u"Tutti"_s : nominativo(db(), m_cdMatr));
    m_dettaglio.fissaSoggetto(m_cdMatr);
    m_linguette->setTabVisible(Iscritto, m_cdMatr != 0 && sessione().utente.amministratore());
    if (m_linguette->isTabVisible(Iscritto))
        m_scheda.mostra(m_cdMatr);
}

void frmDisciplinare::adatta()
{
    const bool scrive = m_procedure.scrive();
    // Moves to the details before the search tab is disabled, so that the tab on show is never the
    // one being disabled and Qt does not pick another by itself.
    if (scrive)
        m_linguette->setCurrentIndex(Particolari);
    m_linguette->setTabEnabled(Ricerca, !scrive);
    m_linguette->setTabEnabled(Iscritto, !scrive && m_linguette->isTabVisible(Iscritto));
    // Documents hang on an existing procedure, so a current record is needed besides the right to
    // open their window.
    m_documenti->setEnabled(m_procedure.corrente() && Catalogo::apribile(sessione(), u"frmDocumenti"_s));
    m_dettaglio.adatta();
}

// The confirmation comes first, so a refusal leaves the database untouched. A new procedure takes
// all the values of the subject and the complainant, a changed one only those that differ.
qint64 frmDisciplinare::salva(QVariantMap valori)
{
    m_dettaglio.chiediConferma();
    // A copy, because modifica() works on the mask's own record, while the notices need to know
    // the member and the measure as they were before.
    const std::optional<Record> prima = m_procedure.inserisce() ? std::nullopt : m_procedure.corrente();
    valori.insert(prima ? m_dettaglio.personeCambiate() : m_dettaglio.persone());
    if (prima)
        modifica(sessione(), *m_procedure.corrente(), valori);
    const qint64 riga = prima ? prima->lungo(u"riga") : aggiungi(sessione(), valori);
    // Read back from the table, so the notices rest on what was really stored. They are only noted
    // here and sent by notifica().
    const auto dopo = tabella.leggi(db(), riga);
    m_daNotificare = dopo ? daNotificare(sessione().edizione, prima, *dopo) : QList<int>();
    return riga;
}

void frmDisciplinare::notifica()
{
    // The list is emptied before the first notice goes out, so no member is notified again by a
    // later call.
    for (const int iscritto : std::exchange(m_daNotificare, {}))
        AlboUnico::notifica(sessione(), this, iscritto, {.completa = true});
}

void frmDisciplinare::documenti()
{
    const std::optional<Record> procedimento = m_procedure.corrente();
    esigi(procedimento.has_value(), u"Nessun procedimento selezionato!"_s);
    // While a record is being typed it may not be in the table yet, and the documents need both
    // its key and a member.
    esigi(!m_procedure.scrive() && procedimento->intero(u"cd_matr") != 0, u"Occorre confermare i dati di dettaglio!"_s);
    apriDocumenti(*this, procedimento->intero(u"cd_matr"), procedimento->intero(u"id_disciplinare"));
    // The documents may have changed while their window was open, so the card is loaded again.
    if (m_linguette->isTabVisible(Iscritto))
        m_scheda.mostra(m_cdMatr);
}

void frmDisciplinare::esporta()
{
    proseguiSe(dialogo().conferma(u"Confermi l'esportazione dell'elenco provvedimenti disciplinari?"_s));
    const QString file =
        fileDaSalvare(dialogo(), u"Salva l'elenco delle procedure disciplinari"_s, u"Disciplinare.xls"_s);
    {
        // The inner block ends the hourglass before the closing message appears.
        const Clessidra attesa;
        // The full name is needed because the window's own esporta() hides the function of the
        // namespace.
        Procedimenti::esporta(db(), filtro(), file);
    }
    dialogo().mostra(u"Esportazione terminata correttamente (%1)"_s.arg(QDir::toNativeSeparators(file)));
}
