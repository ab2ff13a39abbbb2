/*
 * Holds two windows that list trainees. FrmLPrat loads its list once and returns the chosen
 * trainee in m_esito. frm13 shows those of one person, reloads when the history box is ticked or
 * unticked, and passes its list on to prints and labels through FinestraPraticanti.
 */
#include "core/operations.h"
#include "registers/trainees/search/list_base.h"
#include "registers/trainees/search/search.h"
#include "ui/fields.h"

using namespace Praticanti;

// A plain list of trainees, or of those who may become members, to pick one from. Hands back his key.
class FrmLPrat : public Finestra
{
public:
    FrmLPrat(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);
};

static const Catalogo::Voce<FrmLPrat> voceLista(u"FrmLPrat", Area::Libera);

FrmLPrat::FrmLPrat(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
    : Finestra(sessione, apertura, padre)
{
    setWindowTitle(u"Lista dei praticanti"_s);
    // The texts differ from those of frm13: here NI has one and SO has none.
    auto *elenco = conNome(u"GrdPrat"_s, new Griglia(colonneElenco(u"Matricola"_s, {{u"IS"_s, u"Iscritto "_s},
                                                                                    {u"CA"_s, u"Cancellato "_s},
                                                                                    {u"PD"_s, u"Sospeso "_s},
                                                                                    {u"FP"_s, u"Fine Pratica"_s},
                                                                                    {u"IN"_s, u"Prat. Interrotta"_s},
                                                                                    {u"NI"_s, u"Esame Superato"_s}})));
    // Only the operation SceltaExPraticante asks for those who may become members; any other gives
    // the plain list.
    elenco->mostra(db(), elencoSemplice(apertura.operazione == Operazioni::SceltaExPraticante).testo);
    // Puts the cursor on the first row, so confirming at once picks that one.
    elenco->vaiA(0);
    // Reads the current row without a check, so it may run only when there is one: the button is
    // disabled for an empty list, and the grid's own signal comes from a chosen row. The result is
    // set before closing; leaving with Annulla does not touch it.
    const auto scegli = [this, elenco] {
        const Record scelto = *elenco->corrente();
        m_esito = {.classe = u"P"_s,
                   .cdMatr = scelto.intero(u"cd_matr"),
                   .nominativo = scelto.testo(u"nominativo"),
                   .confermato = true};
        close();
    };
    QPushButton *conferma = pulsante(u"conferma"_s, u"&Conferma"_s, scegli);
    conferma->setEnabled(elenco->righe() > 0);
    quando(elenco, &Griglia::scelta, scegli);
    disponi(this, Colonna{etichetta(u"Elenco dei praticanti"_s, elenco), elenco,
                          Pulsanti{{}, {conferma, uscita(u"Annulla"_s, u"&Annulla"_s)}}});
}

// The trainees of a member (class C) or of an external person (S). Opened with his key.
class frm13 : public FinestraPraticanti
{
public:
    frm13(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);

private:
    // Reloads the list and sets everything that depends on whether it is empty.
    void carica();

    QLabel *m_pannello = conNome(u"pannello"_s, etichetta({}));
    CampoSpunta *m_storico =
        conNome(u"chkCambiStudio"_s, new CampoSpunta(u"&Visualizza i dati storici dei Praticanti"_s));
    // Built while the members are initialised, which works because the base class with m_elenco is
    // already complete. One widget holds the print and label buttons, so they are enabled
    // together.
    QWidget *m_azioni = Elemento(Fila{stampaPersonalizzata(), etichette()}).widget();
    // Two exits, of which carica() shows one: Esci beside a list with rows, Annulla beside an
    // empty one.
    QPushButton *m_esci = uscita(u"Uscita"_s, u"&Esci"_s);
    QPushButton *m_annulla = uscita(u"Annulla"_s, u"&Annulla"_s);
};

static const Catalogo::Voce<frm13> voceSuoi(u"frm13", Area::Libera);

frm13::frm13(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
    : FinestraPraticanti(sessione, apertura, padre)
{
    setWindowTitle(sessione.collegio.nome + u" - Ricerca praticante"_s);
    // SO and PD are different codes but read the same here.
    conNome(u"Grid1"_s, m_elenco)
        ->impostaColonne(colonneElenco(u"N. Iscriz."_s, {{u"IS"_s, u"Iscritto"_s},
                                                         {u"CA"_s, u"Cancellato"_s},
                                                         {u"SO"_s, u"Sospeso"_s},
                                                         {u"PD"_s, u"Sospeso"_s},
                                                         {u"FP"_s, u"Fine pratica"_s},
                                                         {u"IN"_s, u"Interruzione"_s}}));
    disponi(this, Colonna{Fila{m_pannello, Intestazione{apertura.nominativo}, m_storico}, m_elenco,
                          Pulsanti{{m_azioni}, {m_annulla, m_esci}}});
    quando(m_storico, &QCheckBox::toggled, [this] { carica(); });
    // The box has not been toggled yet, so the first load has to be asked for. It comes after the
    // columns and the layout are in place.
    carica();
}

// Any class other than S is treated as C, a member. The box decides whether the history is
// included.
void frm13::carica()
{
    const Condizione elenco =
        elencoDelTitolare(apertura().classe == u"S" ? u"S"_s : u"C"_s, apertura().cdMatr, m_storico->isChecked());
    m_elenco->mostra(db(), elenco.testo, elenco.valori);
    m_elenco->vaiA(0);
    // With three trainees the caption reads "Praticanti presso" and the actions are enabled. With
    // none it reads "Praticanti selezionati" and they are disabled.
    const bool qualcuno = m_elenco->righe() > 0;
    m_pannello->setText(qualcuno ? u"Praticanti presso"_s : u"Praticanti selezionati"_s);
    m_azioni->setEnabled(qualcuno);
    m_esci->setVisible(qualcuno);
    m_annulla->setVisible(!qualcuno);
    // Shown after each load that finds nobody, including the one made by the constructor.
    if (!qualcuno)
        dialogo().mostra(u"Non risultano iscritti praticanti presso questa persona"_s);
}
