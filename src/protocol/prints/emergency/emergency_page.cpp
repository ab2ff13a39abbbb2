/*
 * Lets the user pick an Excel workbook, shows its rows in a grid, ties rows to a party by hand and
 * registers them all together. The vector m_righe is the state behind the grid: reading fills it,
 * the choice of a party alters one row, and the grid is rebuilt from it after each change. The
 * commands run in one direction: the two update buttons appear only after a successful reading,
 * which also locks the reading controls, and both are disabled once the rows are registered.
 */
#include "protocol/prints/emergency/recovery.h"
#include "protocol/prints/pages.h"
#include "protocol/service/party_choice.h"
#include "ui/fields.h"
#include "ui/grid_values.h"

namespace Protocollo {

namespace {

// mostra fills its rows in this same order without naming the keys, so the two lists must change
// together. The hidden column posto carries the row's index in m_righe.
std::vector<ColonnaGriglia> colonne()
{
    return {{u"num_prot"_s, u"Num.Prot."_s},
            {u"tipo"_s, u"IN/OUT"_s},
            {u"dt_protocollo"_s, u"Data Prot."_s, 11, Formato::Data},
            {u"dt_ricev_sped"_s, u"Data Sped."_s, 11, Formato::Data},
            {u"riferimento"_s, u"Riferimento"_s},
            {u"dt_riferimento"_s, u"Data Riferim."_s, 0, Formato::Data},
            {u"mittente_destinatario"_s, u"Mittente/Destinatario"_s},
            {u"cf_email"_s, u"C.F. o Email"_s},
            {u"anagrafica"_s, u"Anagrafica"_s, 34},
            {u"oggetto"_s, u"Oggetto"_s, 40},
            {u"argomenti"_s, u"Argomenti"_s, 24},
            {.chiave = u"posto"_s, .nascosta = true}}; // the user may sort them
}

class PaginaEmergenza : public QWidget
{
public:
    explicit PaginaEmergenza(Finestra &finestra);

private:
    void leggi();
    void mostra(int corrente);
    void aggiornaAnagrafica();
    void registra();

    Finestra &m_finestra;
    // Initialised from m_finestra, as are the buttons below, so m_finestra must stay declared
    // before them.
    const Sessione &m_sessione = m_finestra.sessione();
    std::vector<RigaEmergenza> m_righe;
    CampoTesto *m_quante = conNome(u"txtTotProt"_s, new CampoTesto(4));
    QWidget *m_lettura = nullptr;
    Griglia *m_griglia = conNome(u"grdProt"_s, new Griglia(colonne()));
    QPushButton *m_anagrafica = m_finestra.pulsante(u"cmdAggiornaAnagrafica"_s, u"Aggiorna &Anagrafica"_s,
                                                    ricercaCorrispondente, [this] { aggiornaAnagrafica(); });
    QPushButton *m_registra =
        m_finestra.pulsante(u"cmdElaboraEmergenza"_s, u"Aggiorna &Protocollo"_s, [this] { registra(); });
};

PaginaEmergenza::PaginaEmergenza(Finestra &finestra) : m_finestra(finestra)
{
    m_quante->accetta(u"\\d*"_s);
    QPushButton *lettura = finestra.pulsante(u"cmdLeggiEmergenza"_s, u"&Leggi registrazioni"_s, [this] { leggi(); });
    m_lettura = conNome(
        u"fraEmergenzaParam"_s,
        Fila{etichetta(u"&Numero registrazioni da recuperare"_s, m_quante), m_quante, lettura, Spazio{}}.widget());
    disponi(this, Colonna{Gruppo{u"Recupero registro di protocollo di emergenza", Colonna{m_lettura, m_griglia}},
                          Pulsanti{{m_anagrafica}, {m_registra, finestra.uscita()}}});
    m_griglia->setMinimumHeight(300);
    finestra.resize(1340, 480);
    lettura->setDefault(true);
    m_anagrafica->hide();
    m_registra->hide();
    // Without this right the user can still read a sheet and assign parties, but can't register.
    m_registra->setEnabled(m_sessione.utente.puo(Area::Protocollo, Modificare));
}

void PaginaEmergenza::leggi()
{
    // An empty box reads as 0 and is refused by the next check.
    const int quante = m_quante->testo().toInt();
    esigi(quante > 0, u"Occorre inserire il numero delle registrazioni da recuperare!"_s, m_quante);
    const QString file =
        m_sessione.dialogo.apriFile(u"Apri registro di emergenza"_s, {}, u"Foglio Excel (*.xls *.xlsx)"_s);
    proseguiSe(QFileInfo(file).isFile());
    // A refused sheet leaves the method here: the buttons stay hidden and the reading controls
    // enabled, so the user can correct the sheet and read it again.
    m_righe = leggiEmergenza(m_sessione, file, quante);
    m_anagrafica->show();
    m_registra->show();
    mostra(0);
    m_griglia->setFocus();
    m_lettura->setEnabled(false);
}

// Rebuilds the whole grid and then selects the row whose posto equals corrente. valori.size() is
// taken before the row is appended, so the first row gets 0. Only the displayed copies are
// simplified: the line breaks stay in m_righe, where argomentiDi needs them to separate the
// subjects.
void PaginaEmergenza::mostra(int corrente)
{
    QList<QVariantList> valori;
    for (const RigaEmergenza &riga : m_righe)
        valori << QVariantList{riga.num_prot,
                               riga.tipo,
                               riga.dt_protocollo,
                               riga.dt_ricev_sped,
                               riga.riferimento,
                               riga.dt_riferimento,
                               riga.mittente_destinatario,
                               riga.cf_email,
                               riga.anagrafica,
                               riga.oggetto.simplified(),
                               riga.argomenti.simplified(),
                               int(valori.size())};
    mostraValori(*m_griglia, m_sessione.db, valori);
    m_griglia->vaiA(u"posto", corrente);
}

void PaginaEmergenza::aggiornaAnagrafica()
{
    const std::optional<Record> corrente = m_griglia->corrente();
    proseguiSe(corrente.has_value());
    const CorrispondenteScelto scelto = scegliCorrispondente(m_finestra, u"RC"_s);
    proseguiSe(scelto.corrispondente.id != 0);
    // After sorting, the grid's row number no longer matches m_righe, hence the index from the
    // hidden column.
    const int posto = corrente->intero(u"posto");
    // The party's id is what recuperaEmergenza asks for; the name is for display.
    m_righe[size_t(posto)].parte = scelto.corrispondente;
    m_righe[size_t(posto)].anagrafica = scelto.Denominazione;
    mostra(posto);
}

void PaginaEmergenza::registra()
{
    const Recupero recupero = recuperaEmergenza(m_sessione, m_righe);
    // Reached only when the rows are registered. A refusal leaves both buttons as they were, so a
    // missing party can be supplied and the command repeated.
    m_anagrafica->setEnabled(false);
    m_registra->setEnabled(false);
    m_sessione.dialogo.mostra(recupero.esito);
    // These problems don't undo anything: the entries already stand in the register.
    if (!recupero.problemi.isEmpty())
        Catalogo::apri(
            m_sessione, u"frmParametri8"_s,
            {.testo = u"Problemi rilevati durante l'aggiornamento del protocollo:\r\n"_s + recupero.problemi},
            &m_finestra);
}

} // namespace

QWidget *paginaEmergenza(Finestra &finestra)
{
    return new PaginaEmergenza(finestra);
}

} // namespace Protocollo
