/*
 * Lets the user tick many parties in two grids on separate tabs and returns them as one list.
 * avvia fills the first grid from the database, while the second stays as it is until the search
 * button runs cercaIscritti. The ticks are kept in the grid models and nowhere else: the summary
 * tab and scelti both read them through elenchi, so they agree on the parties and on their order.
 */
#include "protocol/entries/card/multiple_panel.h"

#include "registers/common/people/member.h"
#include "registers/common/people/registration_number.h"
#include "ui/grid_values.h"
#include "ui/progress.h"

namespace Protocollo {

namespace {

// The values are tab positions, used as bare indexes by setCurrentIndex and currentChanged. They
// must follow the order of the tabs listed in the constructor.
enum Scheda { Corrispondenti, Iscritti, Riepilogo };

} // namespace

PannelloMultiplo::PannelloMultiplo(Finestra &finestra, const std::function<void(bool)> &ingrandisci)
    : m_finestra(finestra),
      m_corrispondenti(conNome(u"lstElenco0"_s, new Griglia({{u"Denominazione"_s, u"Denominazione"_s, 40}}))),
      m_iscritti(conNome(u"lstElenco1"_s, new Griglia({{u"Denominazione"_s, u"Denominazione"_s, 34},
                                                       {u"StatoIscrizione"_s, u"Stato"_s},
                                                       {u"AlboElenco"_s, u"Elenco"_s},
                                                       {u"NumeroIscrizione"_s, u"Numero"_s, 0, Formato::Numero}}))),
      m_riepilogo(conNome(u"grdRiepilogo"_s,
                          new Griglia({{u"TipoDescr"_s, u"Tipo"_s, 16}, {u"Nominativo"_s, u"Nominativo"_s, 40}})))
{
    // The grids must exist before this list is built, because conContatore already works on their
    // models. The numbers 0 and 1 end up in object names such as lblSelezionati0 and
    // cmdDeseleziona1.
    const Schede schede{{u"Corrispondenti", conContatore(m_corrispondenti, 0)},
                        {u"Professionisti", Colonna{ricercaIscritti(), conContatore(m_iscritti, 1)}},
                        {u"Riepilogo", m_riepilogo}};
    m_schede = conNome(u"tabMultiplo"_s, schede.linguette());
    // The click action is empty because the work hangs on toggled, which also fires when svuota
    // unchecks the button in code. A handler for clicks alone would miss that and leave the rest
    // of the card hidden.
    m_espandi = finestra.pulsante(u"cmdEspandi"_s, u"Ingrandisci"_s, [] {});
    m_espandi->setCheckable(true);
    finestra.quando(m_espandi, &QPushButton::toggled, [this, ingrandisci](bool grande) {
        m_espandi->setText(grande ? u"Ripristina"_s : u"Ingrandisci"_s);
        ingrandisci(grande);
    });
    m_schede->setCornerWidget(m_espandi);
    disponi(this, schede);
    layout()->setContentsMargins({});
    // The summary is rebuilt whenever its tab comes to the front, not at each tick, so ticking
    // stays cheap.
    finestra.quando(m_schede, &QTabWidget::currentChanged, [this](int scheda) {
        if (scheda == Riepilogo)
            riepiloga();
    });
}

Elemento PannelloMultiplo::conContatore(Griglia *griglia, int indice)
{
    ModelloGriglia *modello = griglia->modello();
    modello->impostaSegnabile(true);
    griglia->setSelectionMode(QAbstractItemView::ExtendedSelection);
    griglia->setToolTip(u"La barra spaziatrice sceglie le righe evidenziate"_s);
    auto *contatore = conNome(u"lblSelezionati%1"_s.arg(indice), new Scritta);
    // A key may tick a thousand rows, one by one: they are counted once.
    auto *conta = new QTimer(this);
    // The interval stays at its default of 0, so every start moves the one pending shot to the
    // next pass of the event loop, however many signals arrive before it.
    conta->setSingleShot(true);
    conta->callOnTimeout(contatore, [contatore, modello] {
        // With 3 rows ticked out of 120 loaded, the label reads "3 su 120".
        contatore->setText(u"%1 su %2"_s.arg(modello->segnate().size()).arg(modello->rowCount()));
    });
    connect(modello, &ModelloGriglia::segniCambiati, conta, qOverload<>(&QTimer::start));
    // Loading or emptying the grid changes the total even if no tick is touched.
    connect(modello, &ModelloGriglia::modelReset, conta, qOverload<>(&QTimer::start));
    return Colonna{griglia, Fila{contatore, Spazio(),
                                 m_finestra.pulsante(u"cmdDeseleziona%1"_s.arg(indice), u"Deseleziona"_s,
                                                     [modello] { modello->segnaTutte(false); })}};
}

Elemento PannelloMultiplo::ricercaIscritti()
{
    const auto stato = [this](const QString &codice, const QString &testo) {
        // Each box is stored beside its status code, so cercaIscritti can turn ticks into codes
        // without a table of its own.
        return m_stati.emplace_back(codice, conNome(u"chk"_s + testo, new CampoSpunta(testo))).second;
    };
    const Fila fila{stato(u"IS"_s, u"Iscritti"_s),
                    stato(u"SO"_s, u"Sospesi"_s),
                    stato(u"CA"_s, u"Cancellati"_s),
                    Spazio(),
                    m_ordine,
                    m_finestra.pulsante(u"cmdRicercaMultiplo"_s, u"Ricerca"_s, [this] { cercaIscritti(); })};
    // Braces evaluate their elements from left to right, so the first box stored is the one for
    // IS. Reordering the row above would change which status is ticked at the start.
    m_stati.front().second->setChecked(true);
    return fila;
}

void PannelloMultiplo::avvia()
{
    m_corrispondenti->mostra(m_finestra.db(), u"SELECT id, denominazione AS Denominazione FROM prot_corrispondenti "
                                              "WHERE dt_cessazione IS NULL ORDER BY denominazione COLLATE nomi"_s);
    m_schede->setCurrentIndex(Iscritti);
}

void PannelloMultiplo::svuota()
{
    // If the panel was enlarged, this also brings the rest of the card back, through the toggled
    // handler.
    m_espandi->setChecked(false);
    for (Griglia *griglia : {m_corrispondenti, m_iscritti, m_riepilogo})
        griglia->modello()->svuota();
}

void PannelloMultiplo::cercaIscritti()
{
    const Clessidra attesa;
    QVariantList stati;
    for (const auto &[codice, spunta] : m_stati) {
        if (spunta->isChecked())
            stati << codice;
    }
    // The cast makes numbers sort by value: as text, 10 would come before 9.
    const QString ordine = m_ordine->valore() == u"A"_s ? u"ds_cognome COLLATE nomi, ds_nome COLLATE nomi"_s
                                                        : u"AlboElenco, CAST(NumeroIscrizione AS INTEGER)"_s;
    // The four fragments are put in by a single arg call, so a percent sign inside one is not
    // taken for a marker of the next. The codes travel as one bound value that json_each unpacks,
    // and the SQL stays the same however many boxes are ticked. COALESCE is needed because joining
    // NULL to a text gives NULL, which would blank the whole name.
    m_iscritti->mostra(
        m_finestra.db(),
        u"SELECT cd_matr AS id, COALESCE(ds_cognome, '') || ' ' || COALESCE(ds_nome, '') AS Denominazione, "
        "%3 AS StatoIscrizione, IIF(%4, 'E.S.', 'Ravi') AS AlboElenco, %1 AS NumeroIscrizione FROM ragioniere "
        "WHERE StatoIscrizione IN (SELECT value FROM json_each(?)) ORDER BY %2"_s.arg(
            NumeroIscrizione::espressione(m_finestra.sessione(), u"C"), ordine, sqlStatoIscritto(), sqlInElenco()),
        comeElenco(stati));
}

std::array<PannelloMultiplo::Elenco, 2> PannelloMultiplo::elenchi() const
{
    // Ties each grid to its class code and its wording in the summary. A third source of parties
    // would be added here, and both readers would pick it up.
    return {{{u"C"_s, u"Corrispondente"_s, m_corrispondenti}, {u"A"_s, u"Professionista"_s, m_iscritti}}};
}

void PannelloMultiplo::riepiloga()
{
    QList<QVariantList> righe;
    for (const auto &[classe, descrizione, griglia] : elenchi()) {
        // Column 0 is Denominazione in both grids; the constructor must keep it first.
        for (const int riga : griglia->modello()->segnate())
            righe << QVariantList{descrizione, griglia->modello()->testo(riga, 0)};
    }
    mostraValori(*m_riepilogo, m_finestra.db(), righe);
}

QList<Corrispondente> PannelloMultiplo::scelti() const
{
    QList<Corrispondente> parti;
    for (const auto &[classe, descrizione, griglia] : elenchi()) {
        // Both queries name their key id, cd_matr included, which is why one field name serves
        // either grid.
        for (const int riga : griglia->modello()->segnate())
            parti << Corrispondente{classe, griglia->modello()->record(riga).intero(u"id")};
    }
    return parti;
}

} // namespace Protocollo
