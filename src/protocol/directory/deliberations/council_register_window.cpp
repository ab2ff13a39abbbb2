/*
 * Shows the register as a list with a search page and a card, and edits a deliberation together
 * with its topics. The search fields count only once cerca() has copied them into m_ricerca, from
 * which the list is rebuilt through the rules in regole(). The topics in sight live in
 * m_argomenti, are replaced through SyncContenuti() and reach the database only in salva().
 * MascheraElenco drives the rest by calling back into this window when a row is shown, begun or
 * saved.
 */
#include "core/documents.h"
#include "core/list_editor.h"
#include "prints/data/report_printing.h"
#include "protocol/directory/deliberations/council_register.h"
#include "protocol/directory/list_and_card.h"
#include "protocol/service/pickers.h"
#include "protocol/service/requests.h"

// The register of the council's deliberations.
class frmDelibRegistrazione : public Finestra
{
public:
    frmDelibRegistrazione(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);

private:
    MascheraElenco::Regole regole();
    Elemento ricerca();
    Elemento scheda();
    QMenuBar *creaMenu();
    CampoData *data(CampoData *campo, const QString &seErrata);
    int chiave();
    void elencaArgomenti();
    void SyncContenuti(const QList<int> &argomenti);
    void adatta();
    qint64 salva(const QVariantMap &valori);
    void cerca();
    void imposta();
    void gestisciArgomenti();
    void scegliArgomenti();
    void documenti();
    void stampa(const QString &titolo, const std::optional<QVariantList> &chiavi);

    // The search last applied, which may differ from what the fields now say. Printing the found
    // deliberations and the check after saving don't look at the fields either.
    RegistroDelibere::Ricerca m_ricerca;
    // Topics are not a column of the table, so the mask gets this list through altroContenuto as
    // content besides its own fields.
    QList<int> m_argomenti; // of the deliberation in sight, as they will be saved
    // Built from regole() while the members below don't exist yet, so regole() may use those only
    // inside its lambdas.
    MascheraElenco m_delibere;
    ElencoEScheda m_schede;
    CampoTesto *m_dalla = conNome(u"mskDeliberaDal"_s, new CampoTesto(20));
    CampoTesto *m_alla = conNome(u"mskDeliberaAl"_s, new CampoTesto(20));
    CampoData *m_dal = data(conNome(u"mskDataDal"_s, new CampoData), u"Data non valida!"_s);
    CampoData *m_al = data(conNome(u"mskDataAl"_s, new CampoData), u"Data non valida!"_s);
    CampoTesto *m_oggetto = conNome(u"mskNote"_s, new CampoTesto);
    QListWidget *m_cercati = conNome(u"lstContenutiRic"_s, new QListWidget);
    QListWidget *m_suoi = conNome(u"lstContenuti"_s, new QListWidget);
    QPushButton *m_documenti = pulsante(u"cmdDocumenti"_s, {}, [this] { documenti(); });
};

static const Catalogo::Voce<frmDelibRegistrazione> voce(u"frmDelibRegistrazione", Area::Delibere);

namespace {

// The count on the button and the window it opens must use the same code, or they would speak of
// different documents.
const QString archivio = u"DE"_s;
const QString senzaNumero = u"Inserire il numero di riferimento."_s;
const QString senzaData = u"Inserire la data di protocollo."_s;

} // namespace

frmDelibRegistrazione::frmDelibRegistrazione(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
    : Finestra(sessione, apertura, padre), m_delibere(this, regole())
{
    setWindowTitle(u"Delibere"_s);
    QTabWidget *schede = m_schede.crea(Schede{{u"Ricerca", ricerca()}, {u"Delibera", scheda()}});
    schede->setSizePolicy(QSizePolicy::Preferred, QSizePolicy::Maximum);
    for (QListWidget *lista : {m_cercati, m_suoi})
        lista->setMaximumHeight(120);
    m_delibere.griglia()->setMinimumHeight(220);
    disponi(this, Colonna{schede, m_delibere.elenco(), m_delibere.pulsanti()});
    layout()->setMenuBar(creaMenu());
    elencaArgomenti();
    // Started last, because the callbacks reach for fields that scheda() creates, such as
    // dt_delibera for a new deliberation.
    m_delibere.avvia();
}

MascheraElenco::Regole frmDelibRegistrazione::regole()
{
    return {
        .area = Area::Delibere,
        .tabella = RegistroDelibere::tabella(),
        .obbligatori = {{u"delibera"_s, senzaNumero}, {u"dt_delibera"_s, senzaData}},
        .senzaVirgolette = true,
        .griglia = u"grdDelibRegistrazione"_s,
        .colonne = {{u"delibera"_s, u"Delibera"_s, 14},
                    {u"dt_delibera"_s, u"Data Delibera"_s, 12, Formato::Data},
                    {u"note"_s, u"Oggetto"_s, 60}},
        .elenco = [this] { return m_ricerca.istruzione(db()); },
        .comandi = {.elimina = {u"cmdElimina"_s, u"&Elimina"_s}},
        .domandaElimina = u"Cancellare la delibera selezionata ?"_s,
        .scelta = [this] { m_schede.allaScheda(); },
        .mostra =
            [this] {
                // There may be no current row, as in an empty list; the topics of the one shown
                // before are then cleared.
                const auto &delibera = m_delibere.corrente();
                SyncContenuti(delibera ? RegistroDelibere::argomenti(db(), delibera->testo(u"delibera"))
                                       : QList<int>());
            },
        .nuovo =
            [this] {
                m_delibere.campi().campo<CampoData>(u"dt_delibera"_s)->impostaData(dialogo().oggi());
                SyncContenuti({});
            },
        .adatta = [this] { adatta(); },
        .salva = [this](const QVariantMap &valori) { return salva(valori); },
        .altroContenuto = [this] { return QVariant(QVariantList(m_argomenti.begin(), m_argomenti.end())); },
    };
}

// Touches nothing but the field it is given, so it can already be called while the members are
// being initialised.
CampoData *frmDelibRegistrazione::data(CampoData *campo, const QString &seErrata)
{
    campo->seErrato(seErrata);
    quandoLascia(campo, [campo] { campo->esigiLeggibile(); });
    return campo;
}

Elemento frmDelibRegistrazione::ricerca()
{
    m_cercati->setSelectionMode(QAbstractItemView::MultiSelection);
    // Enter starts the search from the three text fields; the two dates have no such shortcut.
    for (QLineEdit *campo : std::initializer_list<QLineEdit *>{m_dalla, m_alla, m_oggetto})
        quando(campo, &QLineEdit::returnPressed, [this] { cerca(); });
    return Fila{Colonna{Quadro{{{u"Dalla delibera", m_dalla}, {u"Alla delibera", m_alla}},
                               {{u"Dalla data", m_dal}, {u"Alla data", m_al}},
                               {{u"Oggetto", m_oggetto}}},
                        Fila{pulsante(u"cmdRicerca"_s, u"&Ricerca"_s, [this] { cerca(); }),
                             pulsante(u"cmdimposta"_s, u"Im&posta"_s, [this] { imposta(); }), Spazio{}},
                        Spazio{}}
                    .widget(),
                Colonna{etichetta(u"Argomenti"_s, m_cercati), m_cercati}};
}

Elemento frmDelibRegistrazione::scheda()
{
    // Fields are tied to the table by column name, so these must match the names used in regole().
    CampiTabella &campi = m_delibere.campi();
    auto *numero = campi.crea<CampoTesto>(u"delibera"_s, u"f_mskDelibera"_s);
    numero->setToolTip(senzaNumero);
    auto *giorno = data(campi.crea<CampoData>(u"dt_delibera"_s, u"so_mskDataDelibera"_s), u"Data non valida !"_s);
    giorno->setToolTip(senzaData);
    auto *oggetto = campi.crea<CampoMemo>(u"note"_s, u"sf_txtNote"_s);
    oggetto->setMaximumHeight(120);
    // For display only: topics are changed through the button, which opens the selection window.
    m_suoi->setSelectionMode(QAbstractItemView::NoSelection);
    m_suoi->setFocusPolicy(Qt::NoFocus);
    m_documenti->setIcon(style()->standardIcon(QStyle::SP_FileIcon));
    m_documenti->setToolTip(u"Documenti della delibera"_s);
    QPushButton *argomenti = pulsante(u"cmdContenuti"_s, u"Argomen&ti"_s, [this] { scegliArgomenti(); });
    return Fila{
        Quadro{{{u"Delibera", numero}, {u"Data Delibera", giorno}}, {{u"Oggetto", oggetto}}}.widget(),
        Colonna{Fila{m_delibere.inModifica(argomenti), Spazio{}, etichetta(u"&Documenti"_s, m_documenti), m_documenti},
                m_suoi}};
}

QMenuBar *frmDelibRegistrazione::creaMenu()
{
    auto *barra = new QMenuBar(this);
    barra->addAction(azione(u"mnuArgomenti"_s, u"&Gestione Argomenti"_s, [this] { gestisciArgomenti(); }));
    barra->addMenu(u"&Stampa"_s)
        ->addActions({
            azione(u"mnuTutte"_s, u"&Tutte le Delibere"_s, [this] { stampa(u"Stampa tutte le Delibere"_s, {}); }),
            azione(u"mnuSelezionata"_s, u"Delibera &Selezionata"_s,
                   [this] {
                       // Without a saved deliberation the key is 0 and nothing is printed.
                       if (chiave() != 0)
                           stampa(u"Stampa Delibera selezionata"_s, QVariantList{chiave()});
                   }),
            azione(u"mnuRicercate"_s, u"Delibere &Ricercate"_s,
                   [this] {
                       // Takes the keys of the rows in the grid, so criteria typed but not yet
                       // searched have no effect.
                       stampa(u"Stampa Delibere ricercate"_s,
                              m_delibere.griglia()->modello()->valori(u"id_delibera"_s));
                   }),
        });
    return barra;
}

// 0 without a deliberation, and for one that is not saved yet.
int frmDelibRegistrazione::chiave()
{
    return m_delibere.corrente() && !m_delibere.inserisce() ? m_delibere.corrente()->intero(u"id_delibera") : 0;
}

void frmDelibRegistrazione::elencaArgomenti()
{
    // Clearing also drops the user's selection in the filter, while m_ricerca keeps the topics of
    // the last search.
    m_cercati->clear();
    for (const Riga &riga : db().righe(u"SELECT descr, id FROM delib_contenuti ORDER BY descr"_s))
        (new QListWidgetItem(riga.testo(0), m_cercati))->setData(Qt::UserRole, riga.intero(1));
}

void frmDelibRegistrazione::SyncContenuti(const QList<int> &argomenti)
{
    m_argomenti = argomenti;
    m_suoi->clear();
    // A topic deleted meanwhile is not shown, though its id stays in m_argomenti until saving
    // leaves it out.
    for (const Riga &riga : db().righe(u"SELECT descr, id FROM delib_contenuti ORDER BY descr"_s)) {
        if (argomenti.contains(riga.intero(1)))
            m_suoi->addItem(riga.testo(0));
    }
}

void frmDelibRegistrazione::adatta()
{
    m_schede.segui(m_delibere);
    m_documenti->setEnabled(chiave() != 0 && Catalogo::apribile(sessione(), u"frmDocumenti"_s));
    // Documents hang on the key, so an unsaved deliberation gets no count and, above, a disabled
    // button.
    m_documenti->setText(chiave() == 0 ? QString() : contaDocumenti(db(), 0, {}, archivio, chiave()));
}

qint64 frmDelibRegistrazione::salva(const QVariantMap &valori)
{
    qint64 riga = 0;
    if (m_delibere.inserisce()) {
        riga = RegistroDelibere::aggiungi(sessione(), valori, m_argomenti);
    } else {
        RegistroDelibere::modifica(sessione(), *m_delibere.corrente(), valori, m_argomenti);
        riga = m_delibere.corrente()->lungo(u"riga");
    }
    // It becomes the current one, even where the last search would not find it.
    const Condizione trovate = m_ricerca.istruzione(db());
    // The search serves as a subquery, its own values first and the row last. If the list shows
    // only 2026 and the date was changed to 2025, the row is not found and the search is lifted.
    if (!db().esiste(u"SELECT 1 FROM (%1) WHERE riga = ?"_s.arg(trovate.testo), trovate.valori, riga)) {
        // Both steps are needed: imposta() empties the fields, but the list follows m_ricerca.
        imposta();
        m_ricerca = {};
    }
    return riga;
}

void frmDelibRegistrazione::cerca()
{
    for (CampoTesto *campo : {m_dalla, m_alla, m_oggetto})
        esigi(!campo->text().contains(u'"'), u"Il campo contiene caratteri non validi! (\")"_s, campo);
    // Naming only the first five members leaves argomenti empty, so topics of the previous search
    // don't pile up with those added below.
    m_ricerca = {m_dalla->testo(), m_alla->testo(), m_dal->data(), m_al->data(), m_oggetto->testo()};
    for (const QListWidgetItem *argomento : m_cercati->selectedItems())
        m_ricerca.argomenti << argomento->data(Qt::UserRole).toInt();
    m_delibere.ricarica();
    m_delibere.griglia()->vaiA(0);
}

// Clears the fields without searching: the list keeps its rows until cerca() runs.
void frmDelibRegistrazione::imposta()
{
    for (Campo *campo : std::initializer_list<Campo *>{m_dalla, m_alla, m_dal, m_al, m_oggetto})
        campo->svuota();
    m_cercati->clearSelection();
}

void frmDelibRegistrazione::gestisciArgomenti()
{
    Catalogo::apri(sessione(), u"frmDelibContenuti"_s, {}, this);
    elencaArgomenti();
    // Reads the names again, as topics may have been renamed or deleted. The copy keeps the
    // argument apart from the member that SyncContenuti() overwrites.
    SyncContenuti(QList<int>(m_argomenti));
}

void frmDelibRegistrazione::scegliArgomenti()
{
    const Passaggio esito =
        Catalogo::apri(sessione(), u"frmDelibSelContenuti"_s, {.dati = Protocollo::SceltaArgomenti{m_argomenti}}, this);
    // Cancelling leaves the topics as they were, and confirming changes only the pending list, not
    // the database.
    if (esito.confermato)
        SyncContenuti(esito.dati.come<Protocollo::SceltaArgomenti>().argomenti);
}

void frmDelibRegistrazione::documenti()
{
    // The documents can be changed only while the mask itself allows writing.
    const RichiestaDocumenti richiesta{.archivio = archivio, .modifica = m_delibere.scrive(), .idProcedura = chiave()};
    Catalogo::apri(sessione(), u"frmDocumenti"_s, {.classe = u"X"_s, .dati = richiesta}, this);
    // Brings the count on the button up to date after documents were added or removed.
    adatta();
}

void frmDelibRegistrazione::stampa(const QString &titolo, const std::optional<QVariantList> &chiavi)
{
    // The missing list is passed on as it is, since it means the whole register, unlike an empty
    // one.
    Stampe::stampa(sessione(), RegistroDelibere::stampa(sessione(), chiavi), titolo, true, this);
}
