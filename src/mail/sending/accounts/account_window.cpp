/*
 * Provides three windows around mail accounts: an editor for an SMTP sending account, one for an
 * IMAP mailbox, and a picker of user codes. Both editors build on a common page that owns the
 * shared fields and a Maschera, to which it gives lambdas for loading, checking and saving; the
 * loading and saving end in the derived class. The SMTP page reads and writes its account through
 * the Spedizione functions, while the IMAP page works on a copy from its Passaggio and returns it
 * in m_esito. The picker is opened from the IMAP page and answers through m_esito too.
 */
#include "core/editor.h"
#include "core/users.h"
#include "mail/sender/accounts.h"
#include "protocol/service/mailboxes.h"
#include "registers/common/people/email.h"

namespace {

// What the page of a sending account and that of a mailbox have in common.
class PaginaAccount : public Finestra
{
protected:
    PaginaAccount(const Sessione &sessione, const Passaggio &apertura, QWidget *padre, Area area);

    // Reached through a lambda that the mask holds. It must not be triggered from the base
    // constructor: a virtual call there would not arrive in the derived class, whose fields don't
    // exist yet either.
    virtual void carica() = 0;
    virtual void salva() = 0;
    // Finishes the page. A derived constructor calls it from its body, when its own fields have
    // been made and can be passed in altre.
    void completa(const QString &protocollo, const std::vector<Modulo::Voce> &altre,
                  std::vector<Elemento> pulsanti = {});
    // Makes a field, names it and puts it under the mask in one go. The names matter beyond looks,
    // since regole() refers to the required fields by them.
    template<class C, class... A> C *campo(const QString &nome, A... argomenti)
    {
        return m_maschera.inModifica(conNome(nome, new C(argomenti...)));
    }

    // Stays ahead of the fields: members are initialized in the order of their declaration, and
    // each campo() below already uses the mask.
    Maschera m_maschera;
    CampoTesto *m_nome = campo<CampoTesto>(u"txtEAccount"_s, 100);
    CampoTesto *m_email = campo<CampoTesto>(u"txtEmail"_s, 100);
    CampoTesto *m_server = campo<CampoTesto>(u"txtEServer"_s, 100);
    CampoTesto *m_utente = campo<CampoTesto>(u"txtEUtente"_s, 100);
    CampoTesto *m_password = campo<CampoTesto>(u"txtEPassword"_s);
    CampoNumero *m_porta = campo<CampoNumero>(u"mskEPorta"_s);
    CampoSpunta *m_ssl = campo<CampoSpunta>(u"chkESSL"_s, u"Attiva SSL"_s);
    // Shared by two meanings: the SMTP page keeps TimerSecondi in it, the IMAP page GiorniRicerca.
    CampoNumero *m_timer = campo<CampoNumero>(u"txtETimerSecondi"_s);

private:
    // Runs while m_maschera is being initialized, before there is a field. It may touch fields
    // only inside the lambdas, which run later.
    Maschera::Regole regole(Area area);
};

// The sending account whose key is the Passaggio's row; without one, a new account.
class frmParametri9 : public PaginaAccount
{
public:
    frmParametri9(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);

private:
    void carica() override;
    void salva() override;

    // Any row of 0 or below stands for a new account. Being const, the same id decides in carica()
    // whether there is something to read and in salva() what is written.
    const int m_id = apertura().riga > 0 ? int(apertura().riga) : Spedizione::nuovoAccount;
    CampoSpunta *m_tls = campo<CampoSpunta>(u"chkETLS"_s, u"Attiva TLS"_s);
    CampoSpunta *m_pec = campo<CampoSpunta>(u"chkEPec"_s, u"Account PEC"_s);
    CampoSpunta *m_principale = campo<CampoSpunta>(u"chkEDefault"_s, u"Principale"_s);
    CampoTesto *m_copia = campo<CampoTesto>(u"txtEBccEmail"_s, 100);
    CampoNumero *m_massimo = campo<CampoNumero>(u"txtEMaxDest"_s);
};

// Takes a Protocollo::AccountImap and hands it back, for the opener to store.
class frmParametri11 : public PaginaAccount
{
public:
    frmParametri11(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);

private:
    void carica() override;
    void salva() override;
    void scegliUtenti();

    // The working copy. Whatever has no field on the page travels back to the opener as it came,
    // unless scegliUtenti() changes it.
    Protocollo::AccountImap m_account = apertura().dati.comeOVuoto<Protocollo::AccountImap>();
};

// Takes the codes of some users, and hands back those that are chosen instead.
class frmParametri14 : public Finestra
{
public:
    frmParametri14(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);

private:
    void SelezionaUtenti(const QStringList &codici);
    void conferma();

    QListWidget *m_utenti = conNome(u"lstUtenti"_s, new QListWidget);
};

// These names are what Catalogo::apri() is given, as scegliUtenti() does for the picker, so a
// window can't be renamed here alone.
const Catalogo::Voce<frmParametri9> voceSmtp(u"frmParametri9", Area::Amministratori);
const Catalogo::Voce<frmParametri11> voceImap(u"frmParametri11", Area::Protocollo);
const Catalogo::Voce<frmParametri14> voceUtenti(u"frmParametri14", Area::Protocollo);

// Serves both an address that was left empty and one that is not valid.
const QString emailErrata = u"Occorre specificare l'indirizzo dell'email valido!"_s;

PaginaAccount::PaginaAccount(const Sessione &sessione, const Passaggio &apertura, QWidget *padre, Area area)
    : Finestra(sessione, apertura, padre), m_maschera(this, regole(area))
{
    m_password->setEchoMode(QLineEdit::Password);
}

Maschera::Regole PaginaAccount::regole(Area area)
{
    // The lock is asked for with a positive row only, the same test as for m_id in frmParametri9:
    // row 12 gives Account 12 to lock, row 0 gives nothing.
    return {.area = area,
            .blocco = apertura().riga > 0 ? DaBloccare{u"Account"_s, apertura().riga} : DaBloccare{},
            .subito = Modo::Modifica,
            .poi = Maschera::Poi::Chiude,
            .comandi = {.conferma = {u"cmdEConferma"_s, u"&Conferma"_s}, .annulla = {}},
            .obbligatori = {{u"txtEAccount"_s, u"Occorre specificare l'intestazione dell'account email!"_s},
                            {u"txtEmail"_s, emailErrata},
                            {u"txtEServer"_s, u"Occorre specificare il server dell'account email!"_s},
                            {u"txtEUtente"_s, u"Occorre specificare il nome utente (UserID) dell'account email!"_s},
                            {u"txtEPassword"_s, u"Occorre specificare la password dell'account email!"_s}},
            .carica = [this] { carica(); },
            .controlla = [this] { esigi(indirizzoEmailValido(m_email->testo()), emailErrata, m_email); },
            .salva =
                [this] {
                    // Has to come before salva(). Nothing below looks at the answer, so a refusal
                    // must leave the lambda from this call.
                    proseguiSe(dialogo().conferma(u"Confermi il salvataggio dei parametri?"_s));
                    salva();
                }};
}

// The five common rows come first and those in altre follow in the order given; the extra buttons
// are handed to the mask, which makes the row of buttons.
void PaginaAccount::completa(const QString &protocollo, const std::vector<Modulo::Voce> &altre,
                             std::vector<Elemento> pulsanti)
{
    setWindowTitle(u"Configurazione Account "_s + protocollo);
    std::vector<Modulo::Voce> voci{{u"Intestazione email", m_nome},
                                   {u"Indirizzo di posta elettronica", m_email},
                                   {u"Server", m_server},
                                   {u"Utente", m_utente},
                                   {u"Password", m_password}};
    voci.insert(voci.end(), altre.begin(), altre.end());
    m_nome->setMinimumWidth(40 * fontMetrics().averageCharWidth());
    disponi(this, Colonna{Gruppo{protocollo, Modulo(voci)}, Spazio{}, m_maschera.pulsanti(std::move(pulsanti))});
    // Comes last, with the layout complete. As this runs from the body of the derived constructor,
    // a carica() that the mask calls from here reaches the derived class with its members ready.
    m_maschera.avvia();
}

frmParametri9::frmParametri9(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
    : PaginaAccount(sessione, apertura, padre, Area::Amministratori)
{
    completa(u"SMTP"_s, {{u"Porta", Fila{m_porta, m_ssl, m_tls}},
                         {u"", Fila{m_pec, m_principale}},
                         {u"Indirizzo di posta BCC (facoltativo)", m_copia},
                         {u"Max Destinatari", m_massimo},
                         {u"Timer secondi", m_timer}});
}

void frmParametri9::carica()
{
    // A new account has nothing stored, so its fields stay as they were made.
    if (m_id == Spedizione::nuovoAccount)
        return;
    const Spedizione::Account account = Spedizione::CaricaAccount(sessione(), m_id);
    m_nome->imposta(account.nome);
    m_email->imposta(account.AccountEmail);
    m_server->imposta(account.SmtpHost);
    m_utente->imposta(account.SmtpUsername);
    m_porta->imposta(account.SmtpPort);
    m_ssl->imposta(account.SmtpSSL);
    m_tls->imposta(account.SmtpTLS);
    m_pec->imposta(account.flPec);
    m_principale->imposta(account.flDefault);
    m_copia->imposta(account.BccEmail);
    m_massimo->imposta(account.MaxDest);
    m_timer->imposta(account.TimerSecondi);
    // One that can't be read any more is typed again here.
    tenta([&] { m_password->imposta(Spedizione::passwordInChiaro(sessione(), account)); });
}

void frmParametri9::salva()
{
    // What SalvaAccount() returns becomes the row of the result, which tells the opener of the
    // account. The password goes beside the account and not in it, as it was typed; carica() gets
    // it back through passwordInChiaro().
    m_esito.riga = Spedizione::SalvaAccount(sessione(),
                                            {.IdAccount = m_id,
                                             .nome = m_nome->testo(),
                                             .AccountEmail = m_email->testo(),
                                             .flPec = m_pec->isChecked(),
                                             .SmtpHost = m_server->testo(),
                                             .SmtpUsername = m_utente->testo(),
                                             .SmtpPort = m_porta->intero(),
                                             .SmtpSSL = m_ssl->isChecked(),
                                             .SmtpTLS = m_tls->isChecked(),
                                             .flDefault = m_principale->isChecked(),
                                             .BccEmail = m_copia->testo(),
                                             .MaxDest = m_massimo->intero(),
                                             .TimerSecondi = m_timer->intero()},
                                            m_password->text());
}

frmParametri11::frmParametri11(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
    : PaginaAccount(sessione, apertura, padre, Area::Protocollo)
{
    // The button passes through inModifica() just as the fields do in campo(), so that the mask
    // governs it with them.
    completa(u"IMAP"_s, {{u"Porta", Fila{m_porta, m_ssl}}, {u"GG.x ricerca", m_timer}},
             {m_maschera.inModifica(pulsante(u"cmdEUtenti"_s, u"Utenti a&bilitati"_s, [this] { scegliUtenti(); }))});
}

void frmParametri11::carica()
{
    m_nome->imposta(m_account.nome);
    m_email->imposta(m_account.AccountEmail);
    m_server->imposta(m_account.ImapServer);
    m_utente->imposta(m_account.ImapUsername);
    m_password->imposta(m_account.ImapPassword);
    m_porta->imposta(m_account.ImapPort);
    m_ssl->imposta(m_account.ImapSSL);
    m_timer->imposta(m_account.GiorniRicerca);
}

// Writes over m_account in place rather than making a new one, which keeps the Utenti chosen
// meanwhile. Nothing is stored here.
void frmParametri11::salva()
{
    m_account.nome = m_nome->testo();
    m_account.AccountEmail = m_email->testo();
    m_account.ImapServer = m_server->testo();
    m_account.ImapUsername = m_utente->testo();
    m_account.ImapPassword = m_password->text();
    m_account.ImapPort = m_porta->intero();
    m_account.ImapSSL = m_ssl->isChecked();
    m_account.GiorniRicerca = m_timer->intero();
    m_esito.dati = m_account;
}

// A confirmed choice replaces the whole list, even by an empty one, and any other way out leaves
// it alone. The change lives in m_account until salva() hands it back, so leaving the page without
// saving drops it.
void frmParametri11::scegliUtenti()
{
    const Passaggio scelta = Catalogo::apri(sessione(), u"frmParametri14"_s, {.dati = m_account.Utenti}, this);
    if (scelta.confermato)
        m_account.Utenti = scelta.dati.come<QStringList>();
}

frmParametri14::frmParametri14(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
    : Finestra(sessione, apertura, padre)
{
    setWindowTitle(u"Elenco Utenti"_s);
    m_utenti->setSelectionMode(QAbstractItemView::MultiSelection);
    m_utenti->addItems(Utenti::elenco(db(), sessione.edizione, false));
    disponi(this,
            Colonna{m_utenti,
                    Pulsanti{{}, {pulsante(u"cmdUConferma"_s, u"&Conferma"_s, [this] { conferma(); }), uscita()}}});
    // Only after addItems(), because the codes are looked up among the items of the list.
    SelezionaUtenti(apertura.dati.comeOVuoto<QStringList>());
}

// MatchFixedString ignores case, so "admin" selects "ADMIN". A code that isn't in the list is
// reported and skipped, and is therefore missing from what conferma() returns.
void frmParametri14::SelezionaUtenti(const QStringList &codici)
{
    for (const QString &codice : codici) {
        if (QListWidgetItem *utente = m_utenti->findItems(codice, Qt::MatchFixedString).value(0))
            utente->setSelected(true);
        else
            dialogo().mostra(u"Attenzione, utente '%1' inesistente!"_s.arg(codice), Icona::Avviso);
    }
}

// The codes come out in the order of the list, not in that of the clicks or of the codes received.
// With nothing selected the result is an empty list that still counts as confirmed.
void frmParametri14::conferma()
{
    QStringList codici;
    for (int riga = 0; riga < m_utenti->count(); ++riga) {
        if (m_utenti->item(riga)->isSelected())
            codici << m_utenti->item(riga)->text();
    }
    // Both are set before accept() closes the window, as the opener tests confermato and then
    // reads dati.
    m_esito.dati = codici;
    m_esito.confermato = true;
    accept();
}

} // namespace
