/*
 * Shows the trainee search window, which serves both to consult the register and to pick a trainee
 * for another window. The code of the operation it was opened with decides which state is chosen
 * at first, which window follows a pick and whether this one stays open. A search yields pairs of
 * key and event, and mostra() loads the grid from them. The grid is then the only store of the
 * list: elencati() reads the pairs back to append to it or to refresh it. conta() has to follow
 * each change in the number of rows, as it sets the counter and what can be used.
 */
#include "core/operations.h"
#include "registers/common/people/criminal_records.h"
#include "registers/lists/requests.h"
#include "registers/lists/selection.h"
#include "registers/lists/trainee_choice.h"
#include "registers/trainees/search/list_base.h"
#include "registers/trainees/search/search_panel.h"
#include "ui/progress.h"

using namespace Operazioni;
using namespace Praticanti;

namespace {

// What the opener wants of the trainee who is picked.
struct Operazione
{
    QString codice;
    QString finestra = {}; // opened for him; none: he is only handed back
    QString stato = {}; // ticked at first
    QString titolo = {};

    // Only these two windows leave the search open for another pick; in all other cases it closes
    // as soon as a trainee is chosen.
    bool restaAperta() const { return finestra == u"frm12" || finestra == u"frm04"; }
};

Operazione operazione(const QString &codice)
{
    // Entries with nothing but a code open no window: the pick goes back to the opener through
    // m_esito.
    static const std::vector<Operazione> operazioni{
        {InterruzionePratica, u"delibpra"_s, u"IS"_s, u"Interruzione Pratica"_s},
        {RipresaPratica, u"delibpra"_s, u"IN"_s, u"Ripresa Pratica"_s},
        {RevocaSospensione, u"delibpra"_s, u"PD"_s, u"Revoca provvedimento disciplinare"_s},
        {SospensionePratica, u"delibpra"_s, u"IS"_s, u"Delibera di Sospensione"_s},
        {FinePratica, u"delibpra"_s, u"IS"_s, u"Fine Pratica"_s},
        {CertificatoPraticante, u"frm04"_s, u"FP"_s},
        {EstrattoConto},
        {SceltaCandidato},
        {SceltaRichiedente},
        {SceltaComponente},
        {SceltaSocio},
    };
    // A code that is not in the table, the empty one included, opens frm12 and ticks no state.
    const auto trovata = std::ranges::find(operazioni, codice, &Operazione::codice);
    return trovata == operazioni.end() ? Operazione{codice, u"frm12"_s} : *trovata;
}

} // namespace

// The search of the trainee register, and every other window's way to pick a trainee.
class RicPrat : public FinestraPraticanti
{
public:
    RicPrat(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);

private:
    QWidget *barraElenco();
    QWidget *barraAzioni();
    void preparaMenu();

    void ricerca();
    void imposta();
    std::vector<Trovato> elencati() const;
    void mostra(const std::vector<Trovato> &trovati);
    void conta();
    void scegli();
    void stampeMultiple();
    void esportaCerpa();

    const Operazione m_operazione;
    PannelloRicerca *m_criteri;
    // This box and the counter have to be declared before m_barraElenco, whose initialiser already
    // lays them out.
    CampoSpunta *m_accoda = conNome(u"chkRicercaAdd"_s, new CampoSpunta(u"&Accoda risultato della ricerca"_s));
    QLabel *m_quanti = conNome(u"selezionati"_s, new Scritta);
    QWidget *m_barraElenco = barraElenco(); // both in sight while there is a list
    QWidget *m_barraAzioni = barraAzioni();
    QPushButton *m_scegli = pulsante(u"cmdScegli"_s, u"Sce&gli"_s, [this] { scegli(); });
    // Set by preparaMenu(), which must therefore run before the first conta().
    QAction *m_cerpa = nullptr;
};

// The window itself is in the free area; the right to the trainee area is checked in conta() for
// the export.
static const Catalogo::Voce<RicPrat> voce(u"RicPrat", Area::Libera);

RicPrat::RicPrat(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
    : FinestraPraticanti(sessione, apertura, padre),
      m_operazione(operazione(apertura.operazione)),
      m_criteri(new PannelloRicerca(sessione))
{
    setWindowTitle(u"Ricerca Praticante"_s);
    conNome(u"GrdPrat"_s, m_elenco)->impostaColonne(colonneElenco(u"Matricola"_s));
    QPushButton *cerca = pulsante(u"C3DRicerca"_s, u"&Ricerca"_s, [this] { ricerca(); });
    cerca->setDefault(true);
    const Colonna contenuto{
        m_criteri,
        Fila{cerca, pulsante(u"C3DImposta"_s, u"&Imposta"_s, [this] { imposta(); }), Spazio{}, m_barraElenco},
        m_elenco,
        Pulsanti{{m_barraAzioni}, {m_scegli, uscita(u"uscita"_s, u"&Uscita!"_s)}},
    };
    disponi(this, contenuto);
    m_elenco->setAccessibleName(u"Elenco dei praticanti"_s);
    preparaMenu();
    quando(m_elenco, &Griglia::scelta, [this] { scegli(); });

    // A state sent by the opener wins over the one that belongs to the operation. For
    // SceltaRichiedente "Tutti" is ticked as well, so that those admitted straight to the exam are
    // found along with the others.
    const QString stato = apertura.dati.comeOVuoto<PraticantiCercati>().stato;
    m_criteri->preimposta(stato.isEmpty() ? m_operazione.stato : stato, apertura.operazione == SceltaRichiedente);
    // The list is still empty, so this hides both bars and disables the choice.
    conta();
    m_criteri->primoCampo()->setFocus();
}

QWidget *RicPrat::barraElenco()
{
    // Narrowing changes the number of rows, so the counter is renewed right after it.
    QPushButton *avanzata = pulsante(u"cmdSelezioneAvanzata"_s, u"Selezione a&vanzata"_s, [this] {
        restringi(u"nominativo"_s, u"matricola"_s);
        conta();
    });
    return Elemento(Fila{etichetta(u"Selezionati:"_s), m_quanti, m_accoda, avanzata}).widget();
}

QWidget *RicPrat::barraAzioni()
{
    QPushButton *multiple =
        pulsante(u"cmdStampeMultiple"_s, u"Stampe &multiple"_s, u"frmStampeMultiple"_s, [this] { stampeMultiple(); });
    // Buttons that an edition lacks are still created and then hidden, so the row below is laid
    // out the same way everywhere.
    if (!sessione().edizione.e({u"LUMERADO"}))
        multiple->hide();
    QPushButton *scarico = versoFinestra(u"cmdUnloadData"_s, u"Scarico &dati su file"_s, u"frmUnloadDataPrat"_s);
    if (!sessione().edizione.e({u"DORVALIS", u"MERIDANT", u"LUMERADO", u"TESSAVORNE"}))
        scarico->hide();
    QWidget *prenotazione = etichette();
    // Users of level 3 see the label booking but can't use it.
    prenotazione->setEnabled(sessione().utente.livello != u"3");
    const Fila azioni{stampaPersonalizzata(),
                      versoFinestra(u"StampaUtente"_s, u"Stampa ut&ente"_s, u"frmStampeUtenteElenco"_s), multiple,
                      scarico, prenotazione};
    QWidget *barra = azioni.widget();
    QSizePolicy posto = barra->sizePolicy();
    posto.setRetainSizeWhenHidden(true); // the first search doesn't widen the window
    barra->setSizePolicy(posto);
    return barra;
}

void RicPrat::preparaMenu()
{
    auto *menu = new QMenuBar(this);
    m_cerpa = menu->addMenu(u"&Strumenti"_s)->addAction(u"Esporta file per Certificazione Massiva CERPA"_s);
    quando(conNome(u"mnuExportCerpa"_s, m_cerpa), &QAction::triggered, [this] { esportaCerpa(); });
    layout()->setMenuBar(menu);
}

// A search that adds nobody leaves the list as it is.
void RicPrat::ricerca()
{
    const std::vector<Trovato> trovati = m_criteri->ricerca().esegui(db());
    esigi(!trovati.empty(), u"Nessun elemento soddisfa la ricerca!"_s, m_criteri->primoCampo(), Icona::Nessuna);
    // Appending starts from what the grid holds now, so rows removed from it in the meantime don't
    // come back.
    const std::vector<Trovato> elenco = m_accoda->isChecked() ? accoda(elencati(), trovati) : trovati;
    // When appending, the joined list must be longer than the grid. With 5 rows shown and 3 found
    // that are all among them, it still has 5, and the user is told so before the grid is touched.
    esigi(!m_accoda->isChecked() || std::ssize(elenco) > m_elenco->righe(), u"Informazioni già selezionate"_s, {},
          Icona::Nessuna);
    mostra(elenco);
    m_sorteggio.clear();
    setWindowTitle(u"Lista dei praticanti"_s);
    m_elenco->vaiA(0);
    m_elenco->setFocus();
}

// The criteria are cleared in any case, but the list only if the next result is not to be appended
// to it.
void RicPrat::imposta()
{
    m_criteri->svuota();
    if (!m_accoda->isChecked())
        m_elenco->modello()->svuota();
    conta();
    portaA(m_criteri->primoCampo());
}

// Rebuilds the pairs from two columns of the grid, which must match row by row. It takes "evento"
// and not "stato", because "stato" may hold the current state's motive; fed back as an event, that
// would freeze it at its old value.
std::vector<Trovato> RicPrat::elencati() const
{
    const QVariantList chiavi = m_elenco->modello()->valori(u"cd_matr"_s);
    const QVariantList eventi = m_elenco->modello()->valori(u"evento"_s);
    std::vector<Trovato> elenco;
    for (qsizetype riga = 0; riga < chiavi.size(); ++riga)
        elenco.push_back({chiavi[riga].toInt(), eventi[riga]});
    return elenco;
}

void RicPrat::mostra(const std::vector<Trovato> &trovati)
{
    const Clessidra clessidra;
    const Condizione elenco = elencoTrovati(trovati);
    m_elenco->mostra(db(), elenco.testo, elenco.valori);
    conta();
}

// The export depends on the user's rights as well as on the rows, so it can stay disabled while
// the rest is available.
void RicPrat::conta()
{
    const bool qualcuno = m_elenco->righe() > 0;
    m_quanti->setNum(m_elenco->righe());
    m_barraElenco->setVisible(qualcuno);
    m_barraAzioni->setVisible(qualcuno);
    m_scegli->setEnabled(qualcuno);
    m_cerpa->setEnabled(qualcuno && sessione().utente.puo(Area::Praticanti, Aprire));
}

void RicPrat::scegli()
{
    // Needs a current row. The record is copied, so it stays valid when the window closes or the
    // grid is reloaded.
    const Record scelto = *m_elenco->corrente();
    const int chiave = scelto.intero(u"cd_matr");
    // An applicant's negative key goes on as it is, but not as a number: key -12 gives cdMatr -12
    // and numero 0. The result is complete before close(), so that the opener finds it.
    m_esito = {.operazione = apertura().operazione,
               .classe = u"P"_s,
               .cdMatr = chiave,
               .numero = std::max(chiave, 0),
               .nominativo = scelto.testo(u"nominativo"),
               .confermato = true};
    if (!m_operazione.restaAperta())
        close();
    if (m_operazione.finestra.isEmpty())
        return;
    Passaggio praticante = m_esito;
    praticante.titolo = m_operazione.titolo;
    // Once closed, this window is hidden and can't serve as parent, so the next one is attached to
    // its parent instead.
    Catalogo::apri(sessione(), m_operazione.finestra, praticante, isVisible() ? this : parentWidget());
    if (!isVisible())
        return;
    // The row is noted first because mostra() reloads the grid.
    const int riga = m_elenco->rigaCorrente();
    mostra(elencati()); // his name or his state may have changed
    m_elenco->vaiA(riga);
    m_elenco->setFocus();
}

// The multiple prints find every class of people in the members' selection.
void RicPrat::stampeMultiple()
{
    // The keys are stored before the next window opens, as that one works from the stored
    // selection.
    Selezione::scrivi(sessione(), m_elenco->modello()->valori(u"cd_matr"_s));
    Catalogo::apri(sessione(), u"frmStampeMultiple"_s, passaggio(ElencoScelto{}), this);
}

void RicPrat::esportaCerpa()
{
    // An empty name means that the user gave up; nothing has been prepared by then.
    const QString file = dialogo().salvaFile(Casellario::titoloSalvataggio, {}, u"File di Testo (*.txt)"_s);
    if (file.isEmpty())
        return;
    MettiInTmpPrat();
    Casellario::esporta(sessione(), file, u"P");
}
