/*
 * Lists the trainees admitted to an exam on a date the user enters, and offers the list for
 * printing and for labels. The search checks the date, brings the traineeship ends up to date if
 * the user may change data, fills the grid from a query and shows the count. The buttons then
 * follow from the number of rows and the user's rights, so they are set again after each search.
 */
#include "prints/data/exam_query.h"
#include "prints/data/report_printing.h"
#include "registers/lists/list_window.h"
#include "registers/trainees/dates/end_date.h"
#include "ui/choices.h"
#include "ui/fields.h"
#include "ui/progress.h"

// The trainees who may sit an exam on a given day.
class frmStatEsamiAbilit : public FinestraElenco
{
public:
    frmStatEsamiAbilit(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);

private:
    // Decides two things: whether a search recalculates and stores dates, and whether labels can
    // be booked.
    bool modifica() const { return sessione().utente.puo(Area::Libera, Modificare); }
    void trova();
    void stampa();
    void adatta();

    CampoData *m_esame = conNome(u"mskDataEsame"_s, new CampoData);
    CampoData *m_inizio = conNome(u"mskDataInizio"_s, new CampoData);
    // The boolean beside each choice is handed to the query as it is: false sorts by number, true
    // by surname and name.
    BarraScelte *m_ordine = new BarraScelte(
        {{u"optNumero"_s, u"Ordina per n° iscrizione"_s, false}, {u"optNome"_s, u"Ordina per cognome e nome"_s, true}});
    QLabel *m_ammessi = conNome(u"lblNumAmmessi"_s, new Scritta);
    QPushButton *m_stampa = pulsante(u"cmdStampa"_s, u"&Stampa"_s, [this] { stampa(); });
    QPushButton *m_etichette =
        pulsanteEtichette(u"cmdEtichette"_s, u"&Prenota Etichette"_s, [this] { return tutteLeRighe(); });
};

static const Catalogo::Voce<frmStatEsamiAbilit> voce(u"frmStatEsamiAbilit", Area::Libera);

frmStatEsamiAbilit::frmStatEsamiAbilit(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
    : FinestraElenco(sessione, apertura, padre, u"P"_s)
{
    setWindowTitle(u"Statistica dei praticanti ammessi all'esame di abilitazione"_s);
    conNome(u"grdAmmessi"_s, m_elenco)
        ->impostaColonne({{u"cd_matr"_s, u"N° Iscr."_s, 9, Formato::Numero},
                          {u"ds_cognome"_s, u"Cognome"_s, 28},
                          {u"ds_nome"_s, u"Nome"_s, 24},
                          {u"dt_fine_pratica"_s, u"Fine Pratica"_s, 12, Formato::Data}});
    m_elenco->setMinimumHeight(320);
    // Selects the choice whose code is false, so the first search sorts by number.
    m_ordine->imposta(false);
    QPushButton *cerca = pulsante(u"cmdTrova"_s, u"&Trova"_s, [this] { trova(); });
    disponi(this, Colonna{Fila{etichetta(u"&Data esame"_s, m_esame), m_esame,
                               etichetta(u"&Fine pratica dal"_s, m_inizio), m_inizio, Spazio{}},
                          Fila{m_ordine, Spazio{}, cerca}, m_elenco, m_ammessi,
                          Pulsanti{{m_etichette}, {m_stampa, uscita()}}});
    cerca->setDefault(true);
    // The grid is still empty here, so this starts the window with both buttons disabled.
    adatta();
}

void frmStatEsamiAbilit::trova()
{
    // An unreadable exam date ends the search here, before any end date is recalculated and with
    // the old list still in the grid.
    esigi(m_esame->valida(), u"La data di esame non è valida !"_s, m_esame);
    const Clessidra attesa;
    if (modifica()) // a view-only user lists the dates as they stand
        Tirocinio::CalcolaFinePratica(sessione());
    // Must come after the recalculation, because the selection of admitted trainees depends on the
    // ends of their traineeships.
    m_elenco->mostra(db(), Stampe::SQLPraticantiAmmessiEsame(db(), m_esame->data(), m_ordine->codice().toBool(),
                                                             dataDaTesto(m_inizio->text())));
    m_ammessi->setText(u"Praticanti ammessi: %1"_s.arg(m_elenco->righe()));
    adatta();
}

void frmStatEsamiAbilit::stampa()
{
    Stampe::stampa(sessione(), Stampe::apriElenco(sessione(), u"elprat_abil.rpt"_s, u"P"), windowTitle(), true, this);
}

void frmStatEsamiAbilit::adatta()
{
    // Printing needs rows alone. Labels also need the right to modify and a label window that this
    // session can open: with 20 rows, a view-only user can print but not book labels.
    m_stampa->setEnabled(m_elenco->righe() > 0);
    m_etichette->setEnabled(m_elenco->righe() > 0 && modifica() && Catalogo::apribile(sessione(), u"frmetic"_s));
}
