#include "core/setting_names.h"
#include "core/window.h"
#include "protocol/directory/menu/address_book_import.h"
#include "protocol/directory/menu/waiting.h"
#include "protocol/service/requests.h"
#include "protocol/service/rights.h"
#include "ui/progress.h"

#include <QScopedValueRollback>

// The protocol's home window, and the main window of the program PROTOCOLLO.
class frmProtMenu : public Finestra
{
public:
    frmProtMenu(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);

protected:
    bool puoChiudere() override;
    void changeEvent(QEvent *evento) override;

private:
    QPushButton *registro(const QString &tipo, const QString &testo);
    QPushButton *porta(const QString &nome, const QString &testo, const QString &finestra,
                       const QString &operazione = {});
    QAction *voce(const QString &nome, const QString &testo, const QString &finestra, const QString &operazione = {});
    void apri(const QString &finestra, const QString &operazione);
    QMenuBar *creaMenu();
    void riempiStrumenti(QMenu *strumenti);
    void applicaLivello(QMenu *strumenti);
    void importaRubrica();
    void ControllaMenu();
    void AggiornaNotifiche();

    const bool m_daSolo = sessione().edizione.e({u"PROTOCOLLO"});
    QPushButton *m_etichette = nullptr;
    QAction *m_unita = nullptr;
    QAction *m_workflow = nullptr;
    QAction *m_annotazioni = nullptr;
    QList<QAction *> m_delRegistro; // only with the electronic protocol
    QLabel *m_avvisi = conNome(u"lblNotifiche"_s, new Scritta);
    QTimer *m_orologio = conNome(u"tmrNotifiche"_s, new QTimer(this));
    Protocollo::InAttesa m_attesa;
    bool m_aggiorna = false;
};

static const Catalogo::Voce<frmProtMenu> iscritta(u"frmProtMenu", Area::Protocollo);

namespace {

const QString stampe = u"frmProtStampa"_s; // its operation is the number of its task

QPushButton *grande(QPushButton *pulsante)
{
    pulsante->setMinimumSize(220, 44);
    return pulsante;
}

} // namespace

frmProtMenu::frmProtMenu(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
    : Finestra(sessione, apertura, padre)
{
    setWindowTitle(u"Gestione Protocollo"_s
                   + (m_daSolo ? u" - Vers. "_s + QCoreApplication::applicationVersion() : QString()));
    m_etichette = porta(u"cmdStampa2"_s, u"Stampa &Etichette"_s, stampe, u"6"_s);
    m_avvisi->setStyleSheet(u"font-weight: bold; color: #a33a00"_s);
    const Fila riquadri{
        Gruppo{u"Registri",
               Colonna{registro(u"OUT"_s, u"Protocolli in &Uscita"_s), registro(u"IN"_s, u"Protocolli in &Ingresso"_s),
                       registro(u"INT"_s, u"Protocollo I&nterno"_s), Spazio{}}},
        Gruppo{u"Archivi", Colonna{porta(u"cmdCorrispondenti"_s, u"&Corrispondenti"_s, u"frmProtCorrispondenti"_s),
                                   porta(u"cmdListeCorrispondenti"_s, u"&Liste di Corrispondenti"_s, u"frmProtListe"_s),
                                   porta(u"cmdContenuti"_s, u"&Argomenti"_s, u"frmProtContenuti"_s), Spazio{}}},
        Gruppo{u"Stampe",
               Colonna{porta(u"cmdStampa0"_s, u"&Protocollo Generale"_s, stampe, u"0"_s),
                       porta(u"cmdStampa1"_s, u"Protocollo Interno"_s, stampe, u"1"_s), m_etichette, Spazio{}}}};
    disponi(this, Colonna{riquadri, m_avvisi, Spazio{},
                          Pulsanti{{conNome(u"Ente"_s, etichetta(sessione.collegio.nome))},
                                   {uscita(u"cmdEsci"_s, u"Usci&ta"_s)}}});
    m_avvisi->hide();
    layout()->setMenuBar(creaMenu());
    ControllaMenu();
    quando(m_orologio, &QTimer::timeout, [this] { AggiornaNotifiche(); });
    tenta([this] { AggiornaNotifiche(); });
}

QPushButton *frmProtMenu::registro(const QString &tipo, const QString &testo)
{
    const QString finestra = u"frmProtRegistrazione"_s;
    return grande(pulsante(u"cmdProtocollo"_s + tipo, testo, finestra, [this, tipo, finestra] {
        const bool notifiche = m_attesa.notifiche[tipo] > 0;
        Catalogo::apri(sessione(), finestra,
                       {.operazione = tipo, .dati = RichiestaProtocollo{.nuoveNotifiche = notifiche}}, this);
        if (notifiche)
            AggiornaNotifiche();
    }));
}

QPushButton *frmProtMenu::porta(const QString &nome, const QString &testo, const QString &finestra,
                                const QString &operazione)
{
    return grande(pulsante(nome, testo, finestra, [this, finestra, operazione] { apri(finestra, operazione); }));
}

QAction *frmProtMenu::voce(const QString &nome, const QString &testo, const QString &finestra,
                           const QString &operazione)
{
    QAction *nuova = azione(nome, testo, [this, finestra, operazione] { apri(finestra, operazione); });
    nuova->setEnabled(Catalogo::apribile(sessione(), finestra));
    return nuova;
}

void frmProtMenu::apri(const QString &finestra, const QString &operazione)
{
    Catalogo::apri(sessione(), finestra, {.operazione = operazione}, this);
    ControllaMenu(); // the print window also keeps the protocol's settings
}

QMenuBar *frmProtMenu::creaMenu()
{
    auto *barra = new QMenuBar(this);
    barra->addMenu(u"&File"_s)->addAction(azione(u"mnuEsci"_s, u"&Esci"_s, [this] { close(); }));
    if (m_daSolo)
        barra->addMenu(u"&Opzioni"_s)->addAction(voce(u"mnuPassword"_s, u"&Cambia Password"_s, u"frmParametri13"_s));
    QMenu *strumenti = barra->addMenu(u"&Strumenti"_s);
    riempiStrumenti(strumenti);
    applicaLivello(strumenti);
    if (m_daSolo)
        barra->addMenu(u"?"_s)->addAction(
            voce(u"mnuInformazioni"_s, u"Informazioni su &%1 ..."_s.arg(sessione().edizione.codice), u"About"_s));
    return barra;
}

void frmProtMenu::riempiStrumenti(QMenu *strumenti)
{
    m_unita = voce(u"mnuUnita"_s, u"Unità Organizzative e Sicurezza"_s, u"frmProtUO"_s);
    m_workflow = voce(u"mnuWorkflow"_s, u"&Workflow"_s, u"frmProtWorkflow"_s);
    m_annotazioni = voce(u"mnuAnnotazioni"_s, u"&Elenco Annotazioni (Oggetti) predefiniti"_s, u"frmProtNote"_s);
    for (QAction *nascosta : {m_unita, m_workflow, m_annotazioni})
        nascosta->setVisible(false);
    strumenti->addActions(
        {voce(u"mnuElimina"_s, u"Elimina ultimo protocollo Ingresso/Uscita"_s, u"frmProtElimina"_s),
         voce(u"mnuEliminaInterno"_s, u"Elimina ultimo protocollo Interno"_s, u"frmProtElimina"_s, u"INT"_s),
         voce(u"mnuFascicoli"_s, u"Fascicoli Protocollo e Documenti"_s, u"frmFascicoli"_s), m_unita, m_workflow,
         m_annotazioni});
    strumenti->addSeparator();
    m_delRegistro = {voce(u"mnuGiornaliero"_s, u"Gestione Registro Giornaliero di Protocollo"_s, stampe, u"3"_s),
                     voce(u"mnuRegistro"_s, u"Stampa Registro di Protocollo"_s, stampe, u"2"_s),
                     voce(u"mnuAttivita"_s, u"Visualizza Attività Operatori"_s, stampe, u"4"_s),
                     voce(u"mnuEmergenza"_s, u"Recupero Registro di Emergenza"_s, stampe, u"5"_s)};
    strumenti->addActions(m_delRegistro);
    if (!m_daSolo)
        return;
    strumenti->addSeparator();
    QAction *importa =
        azione(u"mnuImporta"_s, u"Importa Rubrica Vek in Corrispondenti"_s, [this] { importaRubrica(); });
    importa->setVisible(sessione().collegio.codiceCliente == u"VEK");
    strumenti->addActions({importa, voce(u"mnuAnagraficaEnte"_s, u"Anagrafica Ente"_s, u"frm03"_s),
                           voce(u"mnuUtenti"_s, u"Gestione Utenti"_s, u"frmuser"_s),
                           voce(u"mnuDatabase"_s, u"Database ..."_s, u"frmOpzioni"_s)});
}

// The tools are the administrators'; a power user keeps those of the daily work.
void frmProtMenu::applicaLivello(QMenu *strumenti)
{
    const Utente &utente = sessione().utente;
    if (!Protocollo::operatoreSemplice(utente))
        return;
    QStringList sue;
    if (utente.livello == u"2" && utente.powerUser)
        sue = {u"mnuElimina"_s, u"mnuEliminaInterno"_s, u"mnuFascicoli"_s, u"mnuGiornaliero"_s, u"mnuRegistro"_s};
    strumenti->setEnabled(!sue.isEmpty());
    for (QAction *strumento : strumenti->actions()) {
        if (!sue.contains(strumento->objectName()))
            strumento->setEnabled(false);
    }
}

void frmProtMenu::importaRubrica()
{
    const QString esito = [this] {
        const Clessidra attesa;
        return Corrispondenti::ImportaQuastrelWinTop(sessione());
    }();
    dialogo().mostra(esito, Icona::Nessuna);
}

void frmProtMenu::ControllaMenu()
{
    const clsVekGenerali &impostazioni = sessione().impostazioni;
    const bool informatico = impostazioni(Impostazioni::ProtocolloInformatico) != 0;
    for (QAction *strumento : std::as_const(m_delRegistro))
        strumento->setVisible(informatico);
    m_etichette->setVisible(informatico && impostazioni(Impostazioni::ProtocolloEtichetteWord) != 0);
    if (!informatico)
        return;
    m_unita->setVisible(Protocollo::DataUnitaOrganizzative(sessione()).isValid());
    if (impostazioni(Impostazioni::ProtocolloWorkflow) != 0)
        m_workflow->setVisible(true);
    if (impostazioni(Impostazioni::ProtocolloAnnotazioni))
        m_annotazioni->setVisible(true);
}

void frmProtMenu::AggiornaNotifiche()
{
    if (m_aggiorna) // the last one's message is still open
        return;
    const QScopedValueRollback inCorso(m_aggiorna, true);
    try {
        m_attesa = Protocollo::InAttesa::leggi(sessione());
    } catch (const Errore &errore) {
        return segnalaErrore(dialogo(), errore, objectName());
    }
    m_avvisi->setText(m_attesa.testo());
    if (!m_attesa.irraggiungibile.isEmpty())
        return dialogo().mostra(u"Il percorso configurato (%1) non esiste oppure non è al momento raggiungibile!"_s.arg(
                                    m_attesa.irraggiungibile),
                                Icona::Errore);
    m_avvisi->setVisible(!m_avvisi->text().isEmpty());
    m_orologio->start(std::chrono::seconds(60));
}

bool frmProtMenu::puoChiudere()
{
    if (!m_daSolo)
        return true;
    if (!dialogo().conferma(u"Fine sessione di lavoro\n\nSei proprio sicuro?"_s))
        return false;
    return std::ranges::all_of(QApplication::topLevelWidgets(), [this](QWidget *aperta) {
        return aperta == this || !aperta->isVisible() || aperta->close();
    });
}

void frmProtMenu::changeEvent(QEvent *evento)
{
    const bool perContoSuo = sessione().edizione.e(
        {u"DORVALIS", u"SOLVARIS", u"LUMERADO", u"FALCORIN", u"CARVENTI", u"GALDRONE", u"NEBROVA", u"PROTOCOLLO"});
    if (evento->type() == QEvent::WindowStateChange && isMinimized() && parentWidget() && !perContoSuo)
        parentWidget()->window()->showMinimized();
    Finestra::changeEvent(evento);
}
