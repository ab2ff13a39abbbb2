/*
 * Shows the activities logged for one operator and lets the state of a notification be reversed.
 * Choosing an operator reloads the grid, and each change of row decides whether the button is
 * offered. After an update the page loads again and returns to the same row.
 */
#include "protocol/prints/activity.h"
#include "protocol/prints/pages.h"
#include "ui/grid.h"
#include "ui/lists.h"

namespace Protocollo {

namespace {

class PaginaAttivita : public QWidget
{
public:
    explicit PaginaAttivita(Finestra &finestra);

private:
    void carica();
    void adatta();
    void aggiornaNotifica();

    Finestra &m_finestra;
    CampoLista *m_operatore = conNome(u"cmbVisUtente"_s, new CampoLista);
    Griglia *m_griglia = conNome(u"grdAttivita"_s, new Griglia({{u"dataora"_s, u"Data e Ora"_s, 18, Formato::DataOra},
                                                                {u"protocollo"_s, u"Protocollo"_s, 18},
                                                                {u"username"_s, u"Computer"_s, 18},
                                                                {u"attivita"_s, u"Attività"_s, 72},
                                                                {u"cd_notifica"_s, u"NT"_s}}));
    // This initializer uses m_finestra, which must therefore stay declared above it.
    QPushButton *m_notifica =
        m_finestra.pulsante(u"cmdAggNotifica"_s, u"Aggiorna &Notifica"_s, [this] { aggiornaNotifica(); });
};

PaginaAttivita::PaginaAttivita(Finestra &finestra) : m_finestra(finestra)
{
    disponi(this, Colonna{Fila{etichetta(u"&Operatore"_s, m_operatore), m_operatore, Spazio{}},
                          Gruppo{u"Attività registrate", m_griglia}, Pulsanti{{m_notifica}, {finestra.uscita()}}});
    m_griglia->setMinimumHeight(360);
    // Filled before the signal is connected, so the filling itself loads nothing.
    riempiLista(m_operatore, finestra.db(),
                u"SELECT DISTINCT cd_utente FROM prot_reg_att WHERE cd_utente <> '' ORDER BY cd_utente"_s);
    // The right decides whether the button is enabled; adatta() separately decides whether it is
    // visible.
    m_notifica->setEnabled(finestra.sessione().utente.puo(Area::Protocollo, Modificare));
    finestra.quando(m_operatore, &QComboBox::currentIndexChanged, [this] { carica(); });
    finestra.quando(m_griglia, &Griglia::rigaCambiata, [this] { adatta(); });
    // No operator's rows have been loaded yet, so this hides the button.
    adatta();
}

void PaginaAttivita::carica()
{
    const Condizione sql = sqlAttivita(m_operatore->currentText());
    m_griglia->mostra(m_finestra.db(), sql.testo, sql.valori);
    // Called directly as well as on a change of row, so that an empty result hides the button too.
    adatta();
}

void PaginaAttivita::adatta()
{
    const std::optional<Record> riga = m_griglia->corrente();
    m_notifica->setVisible(riga && !riga->testo(u"cd_notifica").isEmpty());
}

void PaginaAttivita::aggiornaNotifica()
{
    // value() throws when there is no current row, but adatta() shows the button only when there
    // is one. The copy also outlives the reload below, which still needs its Progressivo.
    const Record riga = m_griglia->corrente().value();
    // Without a confirmation the rest is not carried out.
    proseguiSe(m_finestra.dialogo().conferma(u"Vuoi aggiornare lo stato della notifica?"_s));
    invertiNotifica(m_finestra.db(), riga);
    carica();
    m_griglia->vaiA(u"Progressivo", riga.valore(u"Progressivo"));
}

} // namespace

QWidget *paginaAttivita(Finestra &finestra)
{
    return new PaginaAttivita(finestra);
}

} // namespace Protocollo
