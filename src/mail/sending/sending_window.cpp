#include "core/operations.h"
#include "mail/sender/hand_over.h"
#include "mail/sender/sent_mail.h"
#include "mail/sending/accounts/account_lists.h"
#include "mail/sending/archive/archive_page.h"
#include "mail/sending/recipients/import_page.h"
#include "mail/sending/recipients/list_window.h"
#include "mail/sending/run/sending_run.h"
#include "platform/values/long_work.h"
#include "registers/common/people/email.h"
#include "ui/long_work_window.h"
#include "ui/yes_no_column.h"

namespace Spedizione {
namespace {

// One message to the recipients of the queue. The operation is the channel that they were handed over for; a
// ReportDaAllegare may come with them.
class frmVekMailFax : public FinestraInvio, public InAttesaDiElenchi
{
public:
    frmVekMailFax(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
        : frmVekMailFax(apriPosta(sessione), sessione, apertura, padre)
    {
    }

private:
    // First of all: a window that declines leaves no control behind.
    static std::unique_ptr<Database> apriPosta(const Sessione &sessione);
    frmVekMailFax(std::unique_ptr<Database> posta, const Sessione &sessione, const Passaggio &apertura, QWidget *padre);

    void CaricaDati(QChar canale) override;
    bool puoChiudere() override;
    void keyPressEvent(QKeyEvent *evento) override;
    void cellaScelta(const Record &riga, const QString &colonna, bool conAvviso) override;
    std::vector<ColonnaGriglia> ImpostaGrigliaElenco() const;
    Elemento paginaSpedizione();
    Elemento pulsantiDiInvio();
    QMenuBar *creaMenu();
    QAction *voceFinestra(const QString &nome, const QString &testo, const QString &finestra);
    void applica();
    void avanza(const QString &fase, int percento);
    void prova();
    void invia(const QString &canali, const QString &indirizzoDiProva = {});
    void impostaInCorso(bool si);

    const bool m_daSola = sessione().edizione.e({u"VEKMAILPEC"}); // it is the program's main window
    ElenchiAccount m_account{*this};
    QTabWidget *m_schede;
    CampoSpunta *m_copia = conNome(u"chkCopiaEml"_s, new CampoSpunta(u"Salva una &copia dell'email/PEC inviata"_s));
    Scritta *m_fase = conNome(u"lblInvio"_s, new Scritta);
    QProgressBar *m_barra = conNome(u"pgrInvio"_s, new QProgressBar);
    QPushButton *m_interrompi = pulsante(u"cmdInterrompi"_s, u"Interrompi"_s, [this] { m_fermare = true; });
    QPushButton *m_esci = uscita(u"cmdEsci"_s, u"Uscita"_s);
    bool m_fermare = false;
    QString m_indirizzoDiProva;
    bool m_inCorso = false;
};

const Catalogo::Voce<frmVekMailFax> voce(u"frmVekMailFax", Area::Libera);

std::unique_ptr<Database> frmVekMailFax::apriPosta(const Sessione &sessione)
{
    esigi(QFileInfo(percorsoPosta(sessione)).isFile(),
          u"Attenzione, database non presente o non configurato correttamente!"_s);
    return ApriDB(sessione);
}

frmVekMailFax::frmVekMailFax(std::unique_ptr<Database> posta, const Sessione &sessione, const Passaggio &apertura,
                             QWidget *padre)
    : FinestraInvio(
        sessione, apertura, padre, Coda::tmpMailFax,
        {.correnti = u"dati caricati"_s,
         .titoloCorrenti = u"Dati Caricati"_s,
         .nessunaEmail = u"Nessuna InviaEmail trovata!"_s,
         .elencoVuoto = Rifiuto(u"Nessun dato presente nell'elenco!"_s, {}, Icona::Avviso),
         .nessunaSegnata =
             u"Non è stato selezionato nessun dato per l'eliminazione! Aggiornare la colonna 'Eliminare'."_s})
{
    setWindowTitle(u"Spedizione Posta Elettronica"_s
                   + (m_daSola ? u" - Vers. "_s + QCoreApplication::applicationVersion() : QString()));
    const auto importati = [this](const Coda &elenco) {
        m_schede->setCurrentIndex(0);
        accogli(elenco);
    };
    m_schede = conNome(u"tabInvio"_s, Schede{{u"Spedizione", paginaSpedizione()},
                                             {u"Posta Inviata", new PaginaInviati(*this, std::move(posta))},
                                             {u"Importa indirizzi email/pec", new PaginaImporta(*this, importati)}}
                                          .linguette());
    disponi(this, Colonna{m_schede, Pulsanti{{m_fase, m_barra, m_interrompi}, {m_esci}}});
    layout()->setMenuBar(creaMenu());
    resize(1300, 690);
    impostaInCorso(false);
    for (const QString &nome : {u"cmdInvia2"_s, u"cmdEliminaTipo0"_s})
        findChild<QPushButton *>(nome)->setHidden(m_daSola);

    QAction *cifra =
        azione(u"cmdCifraPassword"_s, u"Cifratura password Account &K"_s, [this] { m_account.cifraPassword(); });
    cifra->setShortcut(Qt::ALT | Qt::Key_K);
    m_schede->addAction(cifra);

    m_account.CaricaElenchiAccount();
    mostraElenco(consegnata(canaleConsegnato()));
    if (const QString report = apertura.dati.comeOVuoto<ReportDaAllegare>().percorso; QFileInfo(report).isFile())
        tenta([&] { m_messaggio.allegati()->Inserisci_Allegato({report, true}); });
    m_messaggio.oggetto()->setFocus();
}

void frmVekMailFax::CaricaDati(QChar canale)
{
    m_schede->setCurrentIndex(0);
    const Coda elenco = consegnata(canale);
    mostraRighe(m_coda); // set aside by now
    accogli(elenco);
}

std::vector<ColonnaGriglia> frmVekMailFax::ImpostaGrigliaElenco() const
{
    ColonnaGriglia posta = colonnaSiNo(u"tipoposta"_s, u"Posta"_s);
    posta.nascosta = m_daSola;
    return {{.chiave = u"TIPO"_s, .titolo = u"TIPO"_s, .centrata = true},
            {u"ds_dest"_s, u"Cognome Nome/Descrizione"_s, 32},
            colonnaSiNo(u"eliminare"_s, u"Eliminare"_s),
            {u"Oggetto"_s, u"Oggetto"_s, 20},
            {u"Messaggio"_s, u"Messaggio"_s, 24},
            colonnaSiNo(u"RichiestaConfermaLettura"_s, u"Conferma Lettura"_s),
            {u"internetfax"_s, u"Email/PEC"_s, 36},
            colonnaSiNo(u"Allegati"_s, u"Allegati"_s),
            {u"Files"_s, u"Documenti Allegati"_s, 20},
            colonnaSiNo(u"tipoemail"_s, u"Email"_s),
            posta,
            colonnaSiNo(u"tipopec"_s, u"PEC"_s),
            colonnaSiNo(u"Automatico"_s, u"Automatico"_s)};
}

Elemento frmVekMailFax::paginaSpedizione()
{
    const Colonna messaggio{Quadro{{{u"Account email da utilizzare", m_account.lista(false)},
                                    {u"Account PEC da utilizzare", m_account.lista(true)}},
                                   {{u"Oggetto del messaggio", m_messaggio.oggetto()}}},
                            m_messaggio.testo(), m_copia};
    return Colonna{affiancati(messaggio, Colonna{m_messaggio.allegati(), riepilogo(m_daSola ? u"EC"_s : u"PEC"_s)}),
                   elenco(ImpostaGrigliaElenco()), pulsantiDiInvio()};
}

Elemento frmVekMailFax::pulsantiDiInvio()
{
    const auto perCanali = [this](const QString &nome, const QString &testo, const QString &canali) {
        return pulsante(nome, testo, [this, canali] { invia(canali); });
    };
    QPushButton *fax = perCanali(u"cmdInviaFax"_s, u"Invia solo Fax"_s, u"F"_s);
    fax->setEnabled(false); // this window sends none
    return Pulsanti{{pulsante(u"cmdPulisci"_s, u"P&ulisci"_s, [this] { PulisciMessaggio(); }),
                     pulsante(u"cmdApplicaModifiche"_s, u"&Applica modifiche"_s, [this] { applica(); }),
                     pulsante(u"cmdTest"_s, u"Test Email"_s, [this] { prova(); })},
                    {pulsante(u"cmdInvia2"_s, u"Invia Etichette"_s, u"frmetic"_s, [this] { InviaEtichette(); }), fax,
                     perCanali(u"cmdInviaEmail"_s, u"Invia solo Email"_s, u"E"_s),
                     perCanali(u"cmdInviaPec"_s, u"Invia solo PEC"_s, u"C"_s),
                     perCanali(u"cmdInvia"_s, u"&Invia"_s, u"FEC"_s)}};
}

QAction *frmVekMailFax::voceFinestra(const QString &nome, const QString &testo, const QString &finestra)
{
    QAction *voce = azione(nome, testo, [this, finestra] {
        finestra == u"enti" ? Catalogo::mostra(sessione(), finestra, {}, this)
                            : void(Catalogo::apri(sessione(), finestra, {}, this));
    });
    voce->setEnabled(Catalogo::apribile(sessione(), finestra));
    return voce;
}

QMenuBar *frmVekMailFax::creaMenu()
{
    auto *barra = new QMenuBar;
    barra->addMenu(u"&File"_s)->addAction(azione(u"mnuUscita"_s, u"&Esci"_s, [this] { close(); }));
    QMenu *tabelle = barra->addMenu(u"&Tabelle"_s);
    tabelle->addActions(vociDeiLotti());
    QMenu *strumenti = conNome(u"mnuStrumenti"_s, barra->addMenu(u"&Strumenti"_s));
    strumenti->addActions(m_account.voci());
    if (m_daSola) {
        tabelle->addSeparator();
        tabelle->addActions({voceFinestra(u"mnuEsterni"_s, u"Gestione Esterni"_s, u"frmSimp"_s),
                             voceFinestra(u"mnuEnti"_s, u"Gestione Enti e Soietà"_s, u"enti"_s)});
        strumenti->addSeparator();
        strumenti->addActions({voceFinestra(u"mnuUtenti"_s, u"Gestione &Utenti"_s, u"frmuser"_s),
                               voceFinestra(u"mnuCambioPwd"_s, u"Cambio Password"_s, u"frmParametri13"_s),
                               voceFinestra(u"mnuDatabase"_s, u"Database"_s, u"frmOpzioni"_s)});
        barra->addMenu(u"?"_s)->addAction(voceFinestra(u"mnuInfo2"_s, u"Informazioni su VekMailPec ..."_s, u"About"_s));
    }
    if (!sessione().utente.amministratore()) {
        strumenti->setEnabled(false); // itself: its entry in the bar follows the bar, which a sending disables
        for (QAction *voce : strumenti->actions())
            voce->setEnabled(false);
    }
    return barra;
}

// During a sending, closing only asks it to stop.
bool frmVekMailFax::puoChiudere()
{
    m_fermare = m_inCorso;
    if (m_inCorso || !FinestraInvio::puoChiudere())
        return false;
    // As the main window it takes the others along; one with unsaved data may refuse.
    return !m_daSola || std::ranges::all_of(findChildren<QDialog *>(Qt::FindDirectChildrenOnly), &QWidget::close);
}

void frmVekMailFax::keyPressEvent(QKeyEvent *evento)
{
    if (!m_daSola || m_inCorso || evento->key() != Qt::Key_Escape)
        FinestraInvio::keyPressEvent(evento);
}

void frmVekMailFax::cellaScelta(const Record &riga, const QString &colonna, bool conAvviso)
{
    if (!conAvviso || (colonna != u"ds_dest" && colonna != u"Messaggio" && colonna != u"RichiestaConfermaLettura"))
        return FinestraInvio::cellaScelta(riga, colonna, conAvviso);
    if (m_messaggio.bozza() == Bozza())
        m_messaggio.imposta(bozzaDi(m_coda));
    const Record sua = m_coda.righe(u"FilesAuto"_s, laRiga(riga.lungo(u"ID"))).at(0);
    m_messaggio.allegati()->mostraDocumenti(riga.testo(u"ds_dest"), sua.testo(0).split(u"\r\n"_s, Qt::SkipEmptyParts));
}

void frmVekMailFax::applica()
{
    ApplicaModifiche(m_coda, m_messaggio.bozza(), dialogo().adesso());
    ricarica();
}

void frmVekMailFax::prova()
{
    esigi(m_coda.conta(diCanale(QChar(Canale::Email))) > 0,
          u"Per la prova occorre un destinatario di tipo Email nell'elenco: si spedisce il suo messaggio."_s, {},
          Icona::Avviso);
    const auto indirizzo = dialogo().chiediTesto(u"Inserire l'indirizzo email a cui inviare il messaggio"_s,
                                                 u"Procedura di invio email di test"_s, m_indirizzoDiProva);
    proseguiSe(indirizzo && !indirizzo->trimmed().isEmpty());
    m_indirizzoDiProva = indirizzo->trimmed();
    esigi(indirizzoEmailValido(m_indirizzoDiProva), u"Indirizzo email non corretto!"_s);
    invia(u"E"_s, m_indirizzoDiProva);
}

void frmVekMailFax::invia(const QString &canali, const QString &indirizzoDiProva)
{
    const RichiestaInvio richiesta{.canali = canali,
                                   .bozza = m_messaggio.bozza(),
                                   .accountEmail = m_account.scelto(false),
                                   .accountPec = m_account.scelto(true),
                                   .indirizzoDiProva = indirizzoDiProva,
                                   .copiaEml = m_copia->isChecked(),
                                   .avanza = [this](const QString &fase, int percento) { avanza(fase, percento); },
                                   .mostraTesto =
                                       [this](const QString &testo) {
                                           tenta([&] {
                                               Catalogo::apri(sessione(), u"frmTextBox"_s,
                                                              {.operazione = Operazioni::SolaLettura, .testo = testo},
                                                              this);
                                           });
                                       }};
    const auto fine = qScopeGuard([this] {
        if (m_inCorso) {
            impostaInCorso(false);
            m_elenco->setFocus(); // disabled controls have lost it
        }
        tenta([this] { ricarica(); });
    });
    const Coda elenco = m_coda; // another one may be handed over and shown meanwhile
    EseguiInvio(elenco, richiesta);
}

// Between two messages, and during the pauses.
void frmVekMailFax::avanza(const QString &fase, int percento)
{
    if (!m_inCorso)
        impostaInCorso(true);
    m_fase->setText(fase);
    m_barra->setValue(percento);
    riprendiIlTrattenuto();
    QCoreApplication::processEvents();
    if (m_fermare && percento < 100)
        throw Interrotto(u"Invio interrotto: chi non ha ricevuto il messaggio resta nell'elenco."_s);
}

// The window lives on during the pauses, but nothing in it may change the list.
void frmVekMailFax::impostaInCorso(bool si)
{
    m_inCorso = si;
    m_schede->setDisabled(si);
    m_esci->setDisabled(si);
    layout()->menuBar()->setDisabled(si);
    m_fase->setVisible(si);
    m_barra->setVisible(si);
    m_interrompi->setVisible(si);
    m_fermare = false;
}

} // namespace
} // namespace Spedizione
