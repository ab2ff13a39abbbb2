/*
 * Builds the page that lists the daily registers and lets the user produce, show, view and send
 * them. The action buttons and the hidden command run a member function through esegui, which
 * reloads the grid afterwards, so the page follows the table and not its own memory. The reload
 * also sets m_ultimo, which ElaboraRGP receives as the newest day the user has seen, and decides
 * which buttons can be used. Sending goes through InviaRGP; when that returns false, the hidden
 * command becomes available to enter a package identifier by hand.
 */
#include "core/hidden_command.h"
#include "protocol/prints/daily/daily_register.h"
#include "protocol/prints/daily/submission.h"
#include "protocol/prints/pages.h"
#include "protocol/service/preservation_account.h"
#include "ui/fields.h"
#include "ui/grid.h"

namespace Protocollo {

namespace {

std::vector<ColonnaGriglia> colonne()
{
    // The first string of each entry names a field that CaricaRGP fetches with SELECT *, so it has
    // to match prot_rgp.
    return {{u"dt_protocollo"_s, u"Data Rif."_s, 11, Formato::Data},
            {u"id_rgp"_s, u"Identificativo"_s, 0, Formato::Numero},
            {u"NomeFile"_s, u"Nome File"_s, 18},
            {u"prot_ini"_s, u"Dal Numero"_s, 0, Formato::Numero},
            {u"prot_fin"_s, u"Al Numero"_s, 0, Formato::Numero},
            {u"nr_var"_s, u"Variazioni"_s, 0, Formato::Numero},
            {u"fl_pdf"_s, u"PDF Ok"_s, 0, Formato::Spunta},
            {u"fl_invio"_s, u"Invio Ok"_s, 0, Formato::Spunta},
            {u"IdPdV"_s, u"Id. Versamento"_s, 22},
            {u"dataora"_s, u"Data e Ora"_s, 17, Formato::DataOra},
            {u"cd_utente"_s, u"Utente"_s, 12},
            {u"Username"_s, u"Computer"_s, 12}};
}

// Both halves count: without a PDF there is nothing to hand over, and a sent register must not go
// twice. The send button, inviaCorrente and registraVersamento share this test.
bool daInviare(const Record &registro)
{
    return registro.vero(u"fl_pdf") && !registro.vero(u"fl_invio");
}

class PaginaRegistri : public QWidget
{
public:
    PaginaRegistri(Finestra &finestra, const QAction *parametri);

private:
    using Azione = void (PaginaRegistri::*)();
    QPushButton *comando(const QString &nome, const QString &testo, const QString &aiuto, Azione azione);
    void esegui(Azione azione);
    void CaricaRGP();
    void adatta();
    void nuovo();
    // With soloStampa set the register is shown and none is produced, so its button stays enabled
    // without the right to modify.
    void stampa() { ElaboraRGP(m_sessione, m_ultimo, true); }
    void visualizza();
    void inviaCorrente();
    void invia(QDate giorno);
    void registraVersamento();

    // Initialised in the order they stand: m_sessione reads m_finestra and m_modifica reads
    // m_sessione, so none may move above its source.
    Finestra &m_finestra;
    const Sessione &m_sessione = m_finestra.sessione();
    const bool m_modifica = m_sessione.utente.puo(Area::Protocollo, Modificare);
    QDate m_ultimo; // the newest register in the grid
    Griglia *m_griglia = conNome(u"grdRGP"_s, new Griglia(colonne()));
    CampoSpunta *m_ultime = conNome(u"chkUltime"_s, new CampoSpunta(u"Ultime &10 elaborazioni"_s));
    QPushButton *m_visualizza = nullptr;
    QPushButton *m_invia = nullptr;
    QAction *m_versamento = nullptr;
};

PaginaRegistri::PaginaRegistri(Finestra &finestra, const QAction *parametri) : m_finestra(finestra)
{
    QPushButton *genera =
        comando(u"cmdNuovoRGP"_s, u"&Nuovo Registro"_s, u"Genera il registro giornaliero di protocollo susccessivo"_s,
                &PaginaRegistri::nuovo);
    QPushButton *mostra = comando(u"cmdStampaRGP"_s, u"&Stampa Registro"_s,
                                  u"Stampa (senza generazione) il registro giornaliero di protocollo susccessivo"_s,
                                  &PaginaRegistri::stampa);
    m_visualizza =
        comando(u"cmdVisRGP"_s, u"Visualizza &PDF"_s, u"Visualizza il registro giornaliero di protocllo selezionato"_s,
                &PaginaRegistri::visualizza);
    m_invia = comando(u"cmdInviaRGP"_s, u"&Invia Registro"_s,
                      u"Invia al conservatore il registro giornaliero di protocllo selezionato"_s,
                      &PaginaRegistri::inviaCorrente);
    m_versamento = comandoNascosto(finestra, u"cmdAggiornaVersamento"_s, u"Aggiorna &Versamento (Nascosto)"_s,
                                   [this] { esegui(&PaginaRegistri::registraVersamento); });
    disponi(this, Colonna{Gruppo{u"Registri Giornalieri del Protocollo elaborati", Colonna{m_griglia, m_ultime}},
                          Pulsanti{{genera, mostra, m_visualizza, m_invia}, {finestra.uscita()}}});
    m_griglia->setMinimumHeight(320);
    finestra.resize(1340, 480);
    genera->setEnabled(m_modifica);
    m_versamento->setEnabled(false); // until a sending has failed
    // Checked before toggled is connected, so the first load is the single call at the end, when
    // the buttons it adjusts exist.
    m_ultime->setChecked(true);
    finestra.quando(m_ultime, &QCheckBox::toggled, [this] { CaricaRGP(); });
    finestra.quando(m_griglia, &Griglia::rigaCambiata, [this] { adatta(); });
    // The settings behind this action decide whether the send button shows, and the reload reads
    // them again.
    finestra.quando(parametri, &QAction::triggered, [this] { CaricaRGP(); });
    CaricaRGP();
}

QPushButton *PaginaRegistri::comando(const QString &nome, const QString &testo, const QString &aiuto, Azione azione)
{
    QPushButton *nuovo = m_finestra.pulsante(nome, testo, [this, azione] { esegui(azione); });
    nuovo->setToolTip(aiuto);
    return nuovo;
}

// What stood in the way may be another workstation's register.
void PaginaRegistri::esegui(Azione azione)
{
    m_finestra.tenta([&] { (this->*azione)(); });
    CaricaRGP();
}

void PaginaRegistri::CaricaRGP()
{
    const std::optional<Record> corrente = m_griglia->corrente();
    // Unchecked, the limit is -1, which stands for no limit.
    m_griglia->mostra(m_sessione.db, u"SELECT * FROM prot_rgp ORDER BY dt_protocollo DESC LIMIT ?"_s,
                      m_ultime->isChecked() ? 10 : -1);
    // The order is newest first, so row 0 holds the newest day whether ten rows or all are loaded.
    // An empty grid gives an invalid date.
    m_ultimo = m_griglia->righe() > 0 ? m_griglia->modello()->record(0).data(u"dt_protocollo") : QDate();
    // The row is found again by id_rgp, because a new register shifts the positions. If it has
    // dropped out of the ten, the selection is cleared, so that no button acts on a register the
    // user did not choose.
    if (!corrente || !m_griglia->vaiA(u"id_rgp", corrente->valore(u"id_rgp")))
        m_griglia->selectionModel()->clear();
    m_invia->setVisible(LeggiParamSdC(m_sessione).completi());
    adatta();
}

void PaginaRegistri::adatta()
{
    const std::optional<Record> registro = m_griglia->corrente();
    m_visualizza->setEnabled(registro && registro->vero(u"fl_pdf"));
    m_invia->setEnabled(m_modifica && registro && daInviare(*registro));
}

void PaginaRegistri::nuovo()
{
    // The returned day, not the grid's selection, says what to send below: the reload keeps the
    // earlier selection.
    const QDate giorno = ElaboraRGP(m_sessione, m_ultimo, false);
    CaricaRGP();
    const ParametriSdC parametri = LeggiParamSdC(m_sessione);
    if (!parametri.completi())
        return;
    if (!parametri.inviaIlPdf())
        m_sessione.dialogo.mostra(
            u"Per inviare il registro al sistema di conservazione occorre apporre la firma elettronica."_s,
            Icona::Nessuna);
    else if (m_sessione.dialogo.conferma(u"Vuoi inviare il registro elaborato al sistema di conservazione?"_s))
        invia(giorno);
}

void PaginaRegistri::visualizza()
{
    // adatta enables the button just for a current row with fl_pdf, so value() finds one. The flag
    // does not prove that the file is still in its place, hence the check that follows.
    const QString pdf = fileRegistro(m_sessione, m_griglia->corrente().value());
    esigi(QFileInfo(pdf).isFile(), u"Registro di protocollo non trovato! (%1)"_s.arg(pdf));
    m_sessione.dialogo.mostraDocumento(pdf);
}

void PaginaRegistri::inviaCorrente()
{
    const Record registro = m_griglia->corrente().value();
    // Checked before the question, so the user is not asked to confirm a register whose turn has
    // not come. InviaRGP checks again under its lock, since another workstation may send while the
    // question is open.
    controllaTurnoInvio(m_sessione.db, registro.data(u"dt_protocollo"));
    esigi(daInviare(registro), u"Riscontrati problemi sul registro da inviare!"_s);
    if (m_sessione.dialogo.conferma(u"Confermi l'invio del registro selezionato?"_s))
        invia(registro.data(u"dt_protocollo"));
}

void PaginaRegistri::invia(QDate giorno)
{
    // A refusal that leaves InviaRGP by exception skips this line; false means that making or
    // sending the package was tried and failed. Nothing on this page disables the command again.
    if (!InviaRGP(m_sessione, giorno))
        m_versamento->setEnabled(true);
}

void PaginaRegistri::registraVersamento()
{
    constexpr int troppoCorto = 10;
    Dialogo &dialogo = m_sessione.dialogo;
    const std::optional<Record> registro = m_griglia->corrente();
    proseguiSe(registro.has_value());
    esigi(daInviare(*registro), u"Il registro risulta già inviato oppure PDF non disponibile!"_s);
    proseguiSe(dialogo.conferma(u"Vuoi aggiornare i dati del versamento in conservazione?"_s));
    const QString IdPdV = dialogo.chiediTesto(u"Inserire l'ID del pacchetto di versamento:"_s).value_or(QString());
    // A cancelled question gives an empty text and ends here without a message, as does an
    // identifier of 10 characters or fewer; 11 pass.
    proseguiSe(IdPdV.trimmed().size() > troppoCorto);
    aggiornaVersamento(m_sessione.db, registro->intero(u"id_rgp"), IdPdV);
    dialogo.mostra(u"Dati aggiornati correttamente"_s);
}

} // namespace

QWidget *paginaRegistri(Finestra &finestra, const QAction *parametri)
{
    return new PaginaRegistri(finestra, parametri);
}

} // namespace Protocollo
