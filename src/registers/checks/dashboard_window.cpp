/*
 * Builds a window with one tab for each group of people, showing how many have checks in progress,
 * notices still to send and notices that are due. The constructor calls controlli three times, for
 * the members, for the members with the Elenco Speciale flag and for the trainees, and tirocini
 * once for the trainees to cancel. Both helpers run their queries while the tab is being built, so
 * the figures are those of the moment the window opens.
 */
#include "core/window.h"
#include "registers/checks/checks.h"
#include "registers/trainee_procedures/expiries.h"
#include "ui/grid.h"

using namespace Autocert;

// How the checks stand at this moment, and which trainees are to be cancelled. It only reads.
class frmStatoAutocert : public Finestra
{
public:
    frmStatoAutocert(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);

private:
    Elemento controlli(const QString &nome, const Ambito &ambito);
    Elemento tirocini();
};

static const Catalogo::Voce<frmStatoAutocert> voce(u"frmStatoAutocert", Area::AlboOPraticanti);

frmStatoAutocert::frmStatoAutocert(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
    : Finestra(sessione, apertura, padre)
{
    setWindowTitle(u"Stato dell'autocertificazione"_s);
    const Colonna contenuto{
        Schede{{u"Ravi", controlli(u"Albo"_s, {iscritti()})},
               {u"Elenco Speciale", controlli(u"ElSpec"_s, {iscritti(), true})},
               {u"Registro Praticanti", controlli(u"RegPrat"_s, {praticanti()})},
               {u"Fine Tirocinio Scaduto", tirocini()}},
        Pulsanti{{}, {uscita()}},
    };
    disponi(this, contenuto);
}

Elemento frmStatoAutocert::controlli(const QString &nome, const Ambito &ambito)
{
    // The control's name joins the tab and the figure: "Albo" with "Gestione" gives
    // lblAlboGestione. Only exactly 1 takes the singular, so 0 reads "0 iscritti".
    const auto conto = [&nome](const QString &quale, int quanti, const QString &coda) {
        const QString testo = QString::number(quanti) + (quanti == 1 ? u" iscritto"_s : u" iscritti"_s) + coda;
        return conNome(u"lbl"_s + nome + quale, new Scritta(testo));
    };
    const Situazione conti = situazione(db(), ambito, dialogo().oggi());
    QLabel *scadute = conto(u"Scadenze"_s, conti.scadute, u" con notifiche in scadenza o scadute"_s);
    // The label keeps its place in the column but loses its text, so a tab with nothing due shows
    // no line about zero people.
    if (conti.scadute == 0)
        scadute->clear();

    auto *elenco = conNome(u"grd"_s + nome, new Griglia({{u"scadenza"_s, u"Scadenza"_s, 12, Formato::Data},
                                                         {u"cognome"_s, u"Cognome"_s, 28},
                                                         {u"nome"_s, u"Nome"_s, 28}}));
    // The rows come from daInviare and the figures from situazione, both for the same ambito. If
    // the rule for an unsent notice changes, the two must still agree.
    const Condizione sql = daInviare(ambito);
    elenco->mostra(db(), sql.testo, sql.valori);
    return Colonna{conto(u"Gestione"_s, conti.inCorso, u" con gestione allegati in corso"_s),
                   conto(u"Notifiche"_s, conti.daInviare, u" con notifiche da inviare"_s), scadute, elenco};
}

Elemento frmStatoAutocert::tirocini()
{
    auto *elenco =
        conNome(u"grdPratScad"_s, new Griglia({{u"dt_fine_pratica"_s, u"Fine Tirocinio"_s, 14, Formato::Data},
                                               {u"ds_cognome"_s, u"Cognome"_s, 24},
                                               {u"ds_nome"_s, u"Nome"_s, 24},
                                               {u"motivo"_s, u"Motivo"_s, 22}}));
    const Condizione sql = ScadenzePrat::daCancellare(sessione());
    elenco->mostra(db(), sql.testo, sql.valori);
    // The number is read back from the grid, so this has to follow mostra. Made earlier, the label
    // would count a grid that is not filled yet.
    return Colonna{conNome(u"lblPratScad"_s, new Scritta(u"%1 Praticanti da Cancellare"_s.arg(elenco->righe()))),
                   elenco};
}
