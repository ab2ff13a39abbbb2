/*
 * Holds two windows about a trainee's stays with a supervisor or firm. The first asks from which
 * day he is at the place now in his record and, on confirming, passes that day on with the data of
 * the place he leaves. The second lists his stays and lets the user end an open one or delete
 * several. Both leave their buttons, rules and locking to a Maschera, which calls back into the
 * window to load, adapt, save or delete. It is started last in each constructor, when the fields
 * and the layout are ready.
 */
#include "core/editor.h"
#include "registers/trainees/supervisor/supervisor.h"
#include "registers/trainees/trainee.h"
#include "ui/grid.h"

using namespace Praticanti;

namespace {

std::vector<ColonnaGriglia> colonne()
{
    // Gives a column a text worked out from the whole row instead of from one field. It takes a
    // plain function pointer, so the lambdas passed to it can't capture anything.
    const auto calcolata = [](ColonnaGriglia colonna, QString (*testo)(const Record &)) {
        colonna.aspetto = [testo](const Record &riga, Cella &cella) { cella.testo = testo(riga); };
        return colonna;
    };
    // The number shown is nr_collegio if there is one, else nr_esterno. The name is trimmed
    // because it joins two fields, and a firm may fill only one of them.
    return {
        {u"progressivo"_s, u"Prog."_s, 0, Formato::Numero},
        {u"data_cambio"_s, u"Data"_s, 12, Formato::Data},
        calcolata(
            {u"cognome"_s, u"Cognome e Nome / Ditta"_s, 28},
            [](const Record &riga) { return QString(riga.testo(u"cognome") + u' ' + riga.testo(u"nome")).trimmed(); }),
        {u"indirizzo"_s, u"Indirizzo"_s, 23},
        {u"cap"_s, u"C.A.P."_s, 7},
        {u"comune"_s, u"Comune"_s, 17},
        {u"provincia"_s, u"Prov."_s},
        {u"telefono"_s, u"Telefono"_s, 14},
        calcolata(
            {u"nr_collegio"_s, u"Nr. Ravi"_s, 0, Formato::Numero},
            [](const Record &riga) { return riga.testo(riga.vero(u"nr_collegio") ? u"nr_collegio" : u"nr_esterno"); }),
        {u"dt_iscrizione"_s, u"Dt.Iscrizione"_s, 12, Formato::Data},
        calcolata({u"cd_matr_esterno"_s, u"Esterno"_s},
                  [](const Record &riga) {
                      // With nr_collegio 0 and nr_esterno 45 the row shows 45 and "sì". A row with
                      // a nr_collegio is still external if it also has a cd_matr_esterno.
                      return !riga.vero(u"nr_collegio") || riga.vero(u"cd_matr_esterno") ? u"sì"_s : u"no"_s;
                  }),
        {u"data_fine"_s, u"Data Fine"_s, 12, Formato::Data},
    };
}

} // namespace

// Since when a trainee is at the place that his record now holds. Opened with his key, and the place that he leaves.
class FrmCambioStudio : public Finestra
{
public:
    FrmCambioStudio(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);

private:
    // Declared before the mask, whose rules take this pointer while they are being built.
    CampoData *m_dal = conNome(u"DataCambioStudio"_s, new CampoData);
    Maschera m_maschera;
};

static const Catalogo::Voce<FrmCambioStudio> voceCambio(u"FrmCambioStudio", Area::Praticanti);

// The mask starts in insert mode and closes the window after saving, so one opening records one
// change. The trainee's record is the one named for locking, because the stay belongs to it.
FrmCambioStudio::FrmCambioStudio(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
    : Finestra(sessione, apertura, padre),
      m_maschera(this,
                 {.area = Area::Praticanti,
                  .blocco = {u"praticante"_s, apertura.cdMatr},
                  .subito = Modo::Inserimento,
                  .poi = Maschera::Poi::Chiude,
                  .comandi = {.conferma = {u"conferma"_s, u"&Conferma"_s}, .annulla = {u"annulla"_s, u"&Annulla"_s}},
                  .obbligatori = {{m_dal, u"Occorre inserire una data valida!"_s, Icona::Avviso}},
                  .salva = [this] {
                      // Written with this-> because the constructor's parameter has the same name.
                      // The lambda runs later, when that parameter may be gone, so it must ask the
                      // window.
                      const Passaggio &chi = this->apertura();
                      // If the opener sent no data on the old place, an empty map is passed on.
                      registraCambioStudio(db(), chi.cdMatr, m_dal->data(), chi.dati.comeOVuoto<QVariantMap>());
                  }})
{
    setWindowTitle(u"Cambio Studio Professionista"_s);
    m_dal->seErrato(u"Occorre inserire una data valida!"_s);
    disponi(this, Colonna{Modulo{{u"Il praticante è presso questo studio &dal:", m_maschera.inModifica(m_dal)}},
                          m_maschera.pulsanti()});
    m_maschera.avvia();
}

// A trainee's stays. Opened with his key.
class FrmGestCambi : public Finestra
{
public:
    FrmGestCambi(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);

private:
    Maschera::Regole regole();
    void CaricaStorico();
    void adatta();
    void chiudiPeriodo();
    void elimina();

    Griglia *m_elenco = conNome(u"Grid1"_s, new Griglia(colonne()));
    QPushButton *m_dataFine = pulsante(u"cmdDataFine"_s, u"Agg. &Data Fine"_s, [this] { chiudiPeriodo(); });
    // Comes after the grid and the button, which its callbacks use.
    Maschera m_maschera{this, regole()};
};

static const Catalogo::Voce<FrmGestCambi> voceStorico(u"FrmGestCambi", Area::Praticanti);

FrmGestCambi::FrmGestCambi(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
    : Finestra(sessione, apertura, padre)
{
    setWindowTitle(u"Gestione Cambi Studio Professionista"_s);
    const QString nome = nominativo(leggi(db(), apertura.cdMatr));
    // Several stays can be selected, and elimina() deletes them all in one go.
    m_elenco->setSelectionMode(QAbstractItemView::ExtendedSelection);
    disponi(this, Colonna{Intestazione{{u"Praticante:", conNome(u"LabPraticante"_s, new Scritta(nome))}}, m_elenco,
                          m_maschera.pulsanti({m_maschera.comeModifica(m_dataFine)})});
    resize(1320, 380); // the last column tells which stays are open
    // The button for the end date depends on the current row, so the mask is brought up to date
    // whenever that row changes.
    quando(m_elenco, &Griglia::rigaCambiata, [this] { m_maschera.aggiorna(); });
    m_maschera.avvia();
}

// The callbacks capture only the window and are called later, so this can run while the members
// are still being initialised. "Presente" looks at the current row: with an empty list there is
// nothing to delete.
Maschera::Regole FrmGestCambi::regole()
{
    return {.area = Area::Praticanti,
            .blocco = {u"praticante"_s, apertura().cdMatr},
            .comandi = {.elimina = {u"Annulla"_s, u"&Cancella"_s}, .uscita = {u"Uscita"_s, u"&Esci"_s}},
            .carica = [this] { CaricaStorico(); },
            .adatta = [this] { adatta(); },
            .presente = [this] { return m_elenco->rigaCorrente() >= 0; },
            .domandaElimina = u"Sei proprio sicuro di voler eliminare i record selezionati?"_s,
            .elimina = [this] { elimina(); }};
}

// Also runs on a reload, so the cursor returns to the first stay each time. An empty grid is
// disabled.
void FrmGestCambi::CaricaStorico()
{
    const Condizione elenco = permanenze(apertura().cdMatr).elenco();
    m_elenco->mostra(db(), elenco.testo, elenco.valori);
    m_elenco->vaiA(0);
    m_elenco->setEnabled(m_elenco->righe() > 0);
}

// The end date can be set only on a stay that has none yet; without a current row the button is
// hidden too.
void FrmGestCambi::adatta()
{
    const auto permanenza = m_elenco->corrente();
    m_dataFine->setVisible(permanenza && !permanenza->data(u"data_fine").isValid());
}

void FrmGestCambi::chiudiPeriodo()
{
    // The lock lives until the function returns, so it covers the question, the write and the
    // reload, and is released as well when the user cancels.
    const BloccoRecord blocco(db(), u"praticante"_s, apertura().cdMatr);
    const auto testo = dialogo().chiediTesto(u"Inserisci la data di termine praticantato presso studio/azienda"_s);
    if (!testo)
        return;
    chiudiPermanenza(db(), *m_elenco->corrente(), dataDaTesto(*testo));
    // Set only after the stay has been closed, so that cancelling reports no change to the opener.
    m_esito.confermato = true;
    m_maschera.ricarica();
}

void FrmGestCambi::elimina()
{
    // The records are copied out of the grid first, so the deletion doesn't depend on row numbers
    // that could shift.
    std::vector<Record> scelte;
    for (const int riga : m_elenco->selezionate())
        scelte.push_back(m_elenco->modello()->record(riga));
    eliminaPermanenze(db(), scelte);
}
