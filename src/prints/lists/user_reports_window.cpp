/*
 * Shows the office's own layouts of one kind and, on confirmation, either prints the chosen one or
 * hands its file name back to the opener. The constructor settles the kind from the opening data,
 * and the kind then decides which button and fields appear and which way esegui goes.
 */
#include "core/window.h"
#include "prints/data/report_printing.h"
#include "prints/data/user_report.h"
#include "prints/lists/user_reports.h"
#include "registers/common/people/consents.h"
#include "registers/lists/requests.h"
#include "ui/progress.h"

// The office's own layouts. With a class, C or P, it prints one for the people that the opener has chosen; with the
// operation DUV_C or DUV_P it only hands back a ReportUtente.
class frmStampeUtenteElenco : public Finestra
{
public:
    frmStampeUtenteElenco(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);

private:
    bool soloScelta() const { return m_tipo.startsWith(u"DUV_"); }
    void esegui();

    const QString m_tipo; // AssegnaTipoStampa
    QListWidget *m_elenco = conNome(u"lstStampe"_s, new QListWidget);
    CampoLista *m_profilo = conNome(u"cmbPrivacy"_s, new CampoLista);
    CampoSpunta *m_anteprima = conNome(u"Video"_s, new CampoSpunta(u"Anteprima di stampa"_s));
};

static const Catalogo::Voce<frmStampeUtenteElenco> voce(u"frmStampeUtenteElenco", Area::Libera);

frmStampeUtenteElenco::frmStampeUtenteElenco(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
    : Finestra(sessione, apertura, padre),
      m_tipo(apertura.operazione.startsWith(u"DUV_") ? apertura.operazione
             : apertura.classe == u"P"               ? u"P"_s
                                                     : u"C"_s)
{
    setWindowTitle(u"Stampe Utente"_s);
    // Set before any choice, so that an opener finds a ReportUtente here even when the window is
    // closed without one.
    m_esito.dati = ReportUtente{};
    auto *conferma = soloScelta() ? pulsante(u"cmdConferma"_s, u"&Conferma"_s, [this] { esegui(); })
                                  : pulsante(u"cmdStampa"_s, u"&Stampa"_s, [this] { esegui(); });
    disponi(this, Colonna{etichetta(u"Stampe &disponibili"_s, m_elenco), m_elenco, Modulo{{u"&Privacy", m_profilo}},
                          Pulsanti{{m_anteprima}, {conferma, uscita()}}});
    // For P the field is hidden, but esegui still passes its code, which is that of the first
    // profile selected below.
    mostraRiga(m_profilo, m_tipo == u"C");
    m_anteprima->setVisible(!soloScelta());
    m_anteprima->setChecked(true);
    riempiLista(m_profilo, Consensi::profili(sessione));
    m_profilo->setCurrentIndex(0);
    m_elenco->addItems(StampeUtente::elenco(sessione.cartelle, m_tipo));
    m_elenco->setCurrentRow(0);
    // esegui uses the current item without checking it, so it must not be reachable while the list
    // is empty. A double click needs an item anyway.
    conferma->setEnabled(m_elenco->count() > 0);
    quando(m_elenco, &QListWidget::itemDoubleClicked, [this] { esegui(); });
}

void frmStampeUtenteElenco::esegui()
{
    const QString file = m_elenco->currentItem()->text();
    if (soloScelta()) {
        m_esito.dati = ReportUtente{file};
        m_esito.confermato = true;
        return accept();
    }
    const Clessidra attesa;
    const QString ricerca = apertura().dati.comeOVuoto<ElencoScelto>().descrizione;
    // Only the last suffix is dropped for the name of the print: Ute_soci.estate.rpt becomes
    // Ute_soci.estate.
    Stampe::stampa(sessione(), StampeUtente::prepara(sessione(), m_tipo, file, m_profilo->codice().toInt(), ricerca),
                   QFileInfo(file).completeBaseName(), m_anteprima->isChecked(), this);
}
