/*
 * Shows a member's credits for a period beside the check against a constraint. The constructor
 * finds the member, lists the periods that concern him and loads the first figures. A new period
 * runs CaricaDatiIscritto(), which sets the constraint anew and ends in verifica(); a new
 * constraint runs verifica() alone.
 */
#include "core/window.h"
#include "registers/common/people/member.h"
#include "registers/qualifications/training/training.h"
#include "ui/grid_values.h"

// A member's training credits in a period, and whether they are enough. Opened with his key.
class frmFPC : public Finestra
{
public:
    frmFPC(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);

private:
    static Griglia *griglia(const QString &nome);
    const clsFPC::Periodo &periodo() const;
    void mostra(Griglia *elenco, const std::vector<clsFPC::Voce> &voci);
    void CaricaDatiIscritto();
    void verifica();

    // Built along with the window, so a missing or unreadable training file stops it from opening.
    const clsFPC m_fpc{sessione()};
    QString m_codiceFiscale;
    std::vector<clsFPC::Periodo> m_periodi;
    CampoLista *m_periodo = conNome(u"cmbPeriodo"_s, new CampoLista);
    CampoLista *m_vincolo = conNome(u"cmbVincolo"_s, new CampoLista);
    Griglia *m_crediti = griglia(u"lstCFP"_s);
    Griglia *m_verifica = griglia(u"lstVerifica"_s);
};

static const Catalogo::Voce<frmFPC> voce(u"frmFPC", Area::Albo);

frmFPC::frmFPC(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
    : Finestra(sessione, apertura, padre)
{
    const Fila elenchi{Colonna{Modulo{{u"&Periodo Formativo", m_periodo}}, m_crediti},
                       Colonna{Modulo{{u"&Vincolo Formativo", m_vincolo}}, m_verifica}};
    disponi(this, Colonna{elenchi, Pulsanti{{}, {uscita()}}});
    // Fifteen row heights leave room for the longest list, the 13 lines of DORVALIS; SOLVARIS has
    // 10 and the notes.
    m_crediti->setMinimumHeight(15 * m_crediti->verticalHeader()->defaultSectionSize() + 12);
    resize(940, 450);
    const auto iscritto = clsRagioniere::cerca(sessione, apertura.cdMatr);
    esigi(iscritto.has_value(), u"L'anagrafica è stata cancellata da un altro utente."_s);
    setWindowTitle(u"Formazione Professionale Continua: "_s + iscritto->cognomenome());
    m_codiceFiscale = iscritto->testo(u"cd_fiscale");

    m_periodi = m_fpc.periodiDi(iscritto->DataIscrizione().year(), dialogo().oggi().year());
    // List rows follow m_periodi, as periodo() relies on. The last multi-year period ends up
    // selected.
    for (const clsFPC::Periodo &periodo : m_periodi) {
        m_periodo->addItem(periodo.descrizione);
        if (periodo.primoAnno < periodo.ultimoAnno)
            m_periodo->setCurrentIndex(m_periodo->count() - 1);
    }
    quando(m_periodo, &QComboBox::activated, [this] { CaricaDatiIscritto(); });
    quando(m_vincolo, &QComboBox::activated, [this] { verifica(); });
    tenta([this] { CaricaDatiIscritto(); });
}

Griglia *frmFPC::griglia(const QString &nome)
{
    return conNome(nome, new Griglia({{u"descrizione"_s, u"Descrizione"_s, 40}, {u"valore"_s, u"Valore"_s, 14}}));
}

const clsFPC::Periodo &frmFPC::periodo() const
{
    // Refuses when nothing is selected, so the index below can't be -1.
    esigi(m_periodo->scelto(), u"Nessun periodo selezionato!"_s, m_periodo);
    return m_periodi[size_t(m_periodo->currentIndex())];
}

void frmFPC::mostra(Griglia *elenco, const std::vector<clsFPC::Voce> &voci)
{
    QList<QVariantList> righe;
    for (const clsFPC::Voce &riga : voci)
        righe << QVariantList{riga.descrizione, riga.valore};
    mostraValori(*elenco, db(), righe);
}

void frmFPC::CaricaDatiIscritto()
{
    riempiLista(m_vincolo, m_fpc.GetVincoliGruppoPeriodi(0));
    // Both grids are emptied before the queries, so a refusal doesn't leave the previous period's
    // figures on display.
    mostra(m_crediti, {});
    mostra(m_verifica, {});
    mostra(m_crediti, m_fpc.GetCreditiIscritto(m_codiceFiscale, periodo()));
    // Where the period has no constraint of its own the user chooses.
    m_vincolo->setCurrentIndex(m_vincolo->findText(periodo().nomeDelVincolo(), Qt::MatchRegularExpression));
    // A constraint found by its years is locked in. "Anno 2020" looks for 2020 twice, which
    // "Triennio 2020-2022" doesn't satisfy, so the list stays open and verifica() leaves its grid
    // empty until a choice is made.
    m_vincolo->soloLettura(m_vincolo->scelto());
    verifica();
}

void frmFPC::verifica()
{
    // Emptied first, so that an old verdict doesn't stand beside a newly chosen constraint if the
    // check is refused.
    mostra(m_verifica, {});
    if (m_vincolo->scelto())
        mostra(m_verifica, m_fpc.VerificaPosizioneFormativaSingoloProfessionista(m_codiceFiscale, periodo(),
                                                                                 m_vincolo->codice().toInt()));
}
