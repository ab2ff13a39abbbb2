/*
 * Shows the protocol's settings in four sections and writes them back together. The form object
 * m_maschera drives the work through three callbacks: carica() fills the boxes from a copy read
 * into m_parametri, adatta() enables the boxes that the current choices call for, and salva()
 * moves the boxes back into that copy before storing it. Settings listed in m_semplici, m_codici
 * and m_servizio pass straight between a box and its entry. Those that need translating or are
 * spread over several boxes are decoded in carica() and put together again in raccogliComposti().
 */
#include "protocol/prints/settings/parameters_window.h"

#include "core/setting_names.h"
#include "mail/sender/accounts.h"
#include "protocol/prints/settings/stamp_panel.h"
#include "protocol/service/register_days.h"
#include "protocol/service/repointing.h"

namespace Protocollo {

namespace {

using namespace Impostazioni;

const Catalogo::Voce<frmProtParametri> iscritta(u"frmProtParametri", Area::Protocollo);

// These are the option codes of m_liste, which count from 0, so their order has to follow the
// order of the choices on screen.
enum Liste { Nessuna, Tutte, FinoA };
// Bits of one stored number: both boxes ticked give 1 + 2 = 3.
enum Manuali { Annotazioni = 1, Notifiche = 2 };

} // namespace

frmProtParametri::frmProtParametri(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
    : Finestra(sessione, apertura, padre),
      m_maschera(this, {.area = Area::Protocollo,
                        .blocco = {u"VekGenerali"_s, u"Protocollo"_s},
                        .subito = Modo::Modifica,
                        .poi = Maschera::Poi::Chiude,
                        .comandi = {.conferma = {u"cmdSalvaSdC"_s, u"&Salva"_s}},
                        .carica = [this] { carica(); },
                        .adatta = [this] { adatta(); },
                        .salva = [this] { salva(); }})
{
    setWindowTitle(u"Parametri del Protocollo"_s);
    QPushButton *corrispondenti = m_maschera.inModifica(pulsante(
        u"cmdAggProtAlboDaCorrisp"_s, u"A&gg.Protocollo Corrispondenti"_s, [this] { aggiornaCorrispondenti(); }));
    corrispondenti->setToolTip(u"Aggiorna tutti i Protocolli dei Professionisti e Praticanti codificati come "
                               "Corrispondenti (seleziona con Codice Fiscale)"_s);
    // The section methods create the widgets behind the member pointers, which are null until
    // then; the handlers below can only be connected after this call.
    disponi(this, Colonna{Schede{{u"Registro e conservazione", registro()},
                                 {u"Registrazione", registrazione()},
                                 {u"Documenti e posta", documenti()},
                                 {u"Sicurezza", sicurezza()}},
                          m_maschera.pulsanti({corrispondenti})});
    corrispondenti->setHidden(sessione.edizione.e({u"PROTOCOLLO"}));
    for (CampoOpzioni *scelta : {m_informatico, m_liste})
        quando(scelta, &CampoOpzioni::cambiata, [this] { adatta(); });
    quando(m_informatico, &CampoOpzioni::cambiata, [this] {
        const QDate oggi = Protocollo::oggi(this->sessione());
        // valore() reads the copy in m_parametri, which still has the loaded mode, while
        // m_informatico->valore() is the new choice on screen.
        const bool attivato = valore(ProtocolloInformatico).toInt() == 0;
        // Every day since an earlier attempt would have to be closed.
        const QDate primo = m_primoRegistro->data();
        // A date counts as left over only if it is still the one loaded and lies before today; one
        // the user has just typed is kept.
        const bool vecchio = attivato && primo.isValid() && primo == m_parametri.primoRegistro && primo < oggi;
        if ((m_primoRegistro->vuoto() || vecchio)
            && senzaPrimoRegistro(this->sessione(), m_informatico->valore().toInt()))
            m_primoRegistro->impostaData(oggi);
    });
    for (CampoSpunta *scelta : {m_annotazioni, m_notifiche})
        quando(scelta, &QCheckBox::toggled, [this] { adatta(); });
    // Comes last because the callbacks use the widgets made above.
    m_maschera.avvia();
}

void frmProtParametri::carica()
{
    // The && matters: imponiFascicoliMultipli() is called only if permesso() is true.
    m_fascicoli->setDisabled(m_maschera.permesso() && imponiFascicoliMultipli(sessione()));
    m_parametri = ParametriProtocollo::leggi(sessione());
    for (const auto &[nome, suo] : m_semplici)
        suo->imposta(m_parametri.semplici[nome]);
    for (const auto &[nome, suo] : m_codici)
        suo->setText(m_parametri.codici[nome]);
    // Each pair joins a box to a pointer to a member of the service settings, so one loop serves
    // differently named fields.
    for (const auto &[suo, parametro] : m_servizio)
        suo->setText(m_parametri.servizio.*parametro);
    m_firma->imposta(m_parametri.servizio.FlFirmaSdC);
    // Set after the m_semplici loop, so that a date the m_informatico handler may have proposed
    // meanwhile gives way to the stored one.
    m_primoRegistro->impostaData(m_parametri.primoRegistro);
    m_inizioUnita->impostaData(m_parametri.inizioUnita);
    m_utenti->imposta(m_parametri.utentiAnnotazioni);
    m_segnatura->mostra(m_parametri.segnatura);

    // One number holds both the choice and the count: 0 is Nessuna, -1 is Tutte, and 25 is FinoA
    // with 25 in m_componenti. Without a positive count that box stays empty.
    const int sviluppo = valore(ProtSviluppoListe).toInt();
    m_liste->imposta(int(sviluppo == 0 ? Nessuna : sviluppo == -1 ? Tutte : FinoA));
    m_componenti->imposta(sviluppo > 0 ? QVariant(sviluppo) : QVariant());
    m_etichette->imposta(valore(ProtocolloEtichetteWord));
    // Two boxes share this setting: 1 ticks m_mailto, anything above 1 ticks m_eml, and 0 leaves
    // both without a tick.
    m_mailto->setChecked(valore(ProtocolloMailto) == 1);
    m_eml->setChecked(valore(ProtocolloMailto).toInt() > 1);
    m_annotazioni->setChecked(valore(ProtocolloAnnotazioniExt).toInt() & Annotazioni);
    m_notifiche->setChecked(valore(ProtocolloAnnotazioniExt).toInt() & Notifiche);
    caricaAccount();
}

void frmProtParametri::caricaAccount()
{
    m_account->clear();
    // The blank entry has code 0 and stands for no account.
    m_account->aggiungi({}, 0);
    try {
        for (const Spedizione::Account &account : Spedizione::accountAttivi(sessione()))
            m_account->aggiungi(account.nome, account.IdAccount);
        m_account->setCurrentIndex(m_account->findData(valore(ProtocolloAccountNotifiche)));
    } catch (const Errore &errore) { // the account stays what it is
        // The disabled box is also the sign by which raccogliComposti() knows that it must not
        // overwrite the stored account.
        m_account->setEnabled(false);
        m_account->setToolTip(QString::fromUtf8(errore.what()));
    }
}

// Runs as a callback of the form and whenever one of the boxes it reads changes. It only enables
// or disables; no value is cleared.
void frmProtParametri::adatta()
{
    m_riquadroListe->setEnabled(m_informatico->valore().toInt() != 0);
    m_componenti->setEnabled(m_liste->valore().toInt() == FinoA);
    m_utenti->setEnabled(m_annotazioni->isChecked() || m_notifiche->isChecked());
}

void frmProtParametri::salva()
{
    // Everything is gathered in m_parametri first. A refusal in raccogliComposti() therefore comes
    // before anything has been stored.
    for (const auto &[nome, suo] : m_semplici)
        m_parametri.semplici[nome] = suo->valore();
    for (const auto &[nome, suo] : m_codici)
        m_parametri.codici[nome] = suo->text();
    for (const auto &[suo, parametro] : m_servizio) {
        // Text that was not edited keeps its stored form exactly. An edited password is taken as
        // typed through text(), the other boxes through testo().
        if (suo->text() != m_parametri.servizio.*parametro)
            m_parametri.servizio.*parametro = suo->echoMode() == QLineEdit::Password ? suo->text() : suo->testo();
    }
    m_parametri.servizio.FlFirmaSdC = m_firma->valore().toInt();
    m_parametri.primoRegistro = m_primoRegistro->data();
    m_parametri.inizioUnita = m_inizioUnita->data();
    m_parametri.utentiAnnotazioni = m_utenti->valore().toString();
    m_parametri.segnatura = m_segnatura->segnatura();
    // Has to follow the m_semplici loop, since it writes into the same map and its composed values
    // must be the last ones.
    raccogliComposti();
    m_parametri.salva(sessione());
}

// The settings that no single box holds.
void frmProtParametri::raccogliComposti()
{
    const int liste = m_liste->valore().toInt();
    const int componenti = m_componenti->testo().toInt();
    // An empty or non-numeric count converts to 0 and is refused, but only while the box can be
    // written in.
    esigi(componenti > 0 || !m_componenti->scrivibile(), u"Occorre indicare il numero degli elementi delle liste!"_s,
          m_componenti);
    // The reverse of the decoding in carica(): Tutte gives -1, and FinoA with 25 gives 25.
    valore(ProtSviluppoListe) = liste == Nessuna ? 0 : liste == Tutte ? -1 : componenti;
    // Asked of the session's settings, not of the copy loaded with the window. With the box
    // ticked, a format of 3 stays 3, while 0 or less becomes -1; without the tick, 0 is stored.
    const int formato = sessione().impostazioni(ProtocolloEtichetteWord); // the label window keeps it here
    valore(ProtocolloEtichetteWord) = !m_etichette->isChecked() ? 0 : formato > 0 ? formato : -1;
    // If both boxes are ticked, m_mailto wins and 1 is stored.
    valore(ProtocolloMailto) = m_mailto->isChecked() ? 1 : m_eml->isChecked() ? 2 : 0;
    valore(ProtocolloAnnotazioniExt) = m_annotazioni->isChecked() * Annotazioni + m_notifiche->isChecked() * Notifiche;
    if (m_account->isEnabled())
        valore(ProtocolloAccountNotifiche) = m_account->codice().toInt();
}

void frmProtParametri::aggiornaCorrispondenti()
{
    // Stops here unless the user confirms. The update then runs at once and does not wait for the
    // window's settings to be saved. The file name follows %1 directly, so the folder has to bring
    // its own closing separator.
    proseguiSe(dialogo().conferma(
        u"Confermi l'aggiornamento di tutti i Protocolli sostituendo il Corrispondente con il relativo Professionista "
        u"o "
        "Praticante (seleziona le anagrafiche con il Codice Fiscale)\n[File di Debug nella cartella %1FusioneProtocollo.txt]"_s
            .arg(Cartelle::temporanea())));
    AggiornaProtAlboDaCorrispondentiTutti(sessione());
}

} // namespace Protocollo
