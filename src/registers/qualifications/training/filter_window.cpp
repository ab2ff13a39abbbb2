/*
 * Fills a period list and a constraint list from clsFPC and turns the confirmed pair into member
 * keys in m_esito. Choosing a period proposes the constraint that names its years, which the user
 * may still replace. conferma() then runs the search and closes the window.
 */
#include "core/window.h"
#include "registers/lists/training_filter.h"
#include "registers/qualifications/training/training.h"
#include "ui/fields.h"
#include "ui/progress.h"

// Asks for a period and a constraint, and hands back the members who don't meet it.
class frmFiltroFPC : public Finestra
{
public:
    frmFiltroFPC(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);

private:
    // The list's rows and m_periodi share one order, so the row index picks the period.
    const clsFPC::Periodo &periodo() const { return m_periodi.at(size_t(m_periodo->currentIndex())); }
    void proponiVincolo();
    void conferma();

    const clsFPC m_fpc{sessione()};
    // Initialised from m_fpc, so it must stay declared after it. Registration year 0 drops no
    // period, since the search concerns the whole order.
    const std::vector<clsFPC::Periodo> m_periodi = m_fpc.periodiDi(0, dialogo().oggi().year());
    CampoLista *m_periodo = conNome(u"cmbPeriodo"_s, new CampoLista);
    CampoLista *m_vincolo = conNome(u"cmbVincolo"_s, new CampoLista);
};

static const Catalogo::Voce<frmFiltroFPC> voce(u"frmFiltroFPC", Area::Albo);

frmFiltroFPC::frmFiltroFPC(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
    : Finestra(sessione, apertura, padre)
{
    setWindowTitle(u"Non in regola con la Formazione Continua"_s);
    QPushButton *ok = pulsante(u"cmdConferma"_s, u"&Conferma"_s, [this] { conferma(); });
    disponi(this, Colonna{etichetta(u"Nell'elenco restano solo gli iscritti che non rispettano il vincolo."_s),
                          Modulo{{u"&Periodo Formativo", m_periodo}, {u"&Vincolo Formativo", m_vincolo}},
                          Pulsanti{{}, {ok, uscita(u"cmdAnnulla"_s, u"&Annulla"_s)}}});
    // The selection moves on with each multi-year period and ends on the last, ahead of the single
    // years that follow.
    for (const clsFPC::Periodo &periodo : m_periodi) {
        m_periodo->addItem(periodo.descrizione);
        if (periodo.primoAnno < periodo.ultimoAnno) // a single year has no constraint of its own to propose
            m_periodo->setCurrentIndex(m_periodo->count() - 1);
    }
    riempiLista(m_vincolo, m_fpc.GetVincoliGruppoPeriodi(0));
    quando(m_periodo, &QComboBox::activated, [this] { proponiVincolo(); });
    // setCurrentIndex() doesn't emit activated, so the first proposal is made by hand.
    proponiVincolo();
}

void frmFiltroFPC::proponiVincolo()
{
    // Without a match findText() gives -1, which clears the choice, and conferma() refuses until
    // one is made.
    m_vincolo->setCurrentIndex(m_vincolo->findText(periodo().nomeDelVincolo(), Qt::MatchRegularExpression));
}

void frmFiltroFPC::conferma()
{
    esigi(m_vincolo->scelto(), u"Nessun vincolo selezionato!"_s, m_vincolo);
    const Clessidra attesa;
    NonInRegolaFPC trovati;
    for (const auto &iscritto : m_fpc.ElencoProfessionistiNonInRegola(periodo(), m_vincolo->codice().toInt()))
        trovati.chiavi << iscritto.cdMatr;
    m_esito.dati = trovati;
    m_esito.confermato = true;
    accept();
}
