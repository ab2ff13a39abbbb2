/*
 * Composes messages, sends them through one account and files what was sent. The two sending
 * methods check the kind of account, build the body and set the recipients, then share invia,
 * which adds subject and attachments, sends, and afterwards writes log and copy. A run that keeps
 * its own log calls the public steps instead: esigiTipo, corpo, spedisci for each message and
 * concludi at the end. CreaEML sends nothing and needs no account; it writes a draft to a file.
 */
#include "mail/sender/email.h"

#include "mail/sender/sent_mail.h"
#include "platform/database/long_wait.h"
#include "platform/mail/html.h"
#include "platform/values/files.h"

namespace Spedizione {
namespace {

// User name and password of a certified account are used exactly as they are, blanks included;
// those of another account are trimmed. When both flags are set, SmtpSSL wins over SmtpTLS.
Posta::Server serverDi(const Sessione &sessione, const Account &account)
{
    const QString password = passwordInChiaro(sessione, account);
    return {.host = account.SmtpHost.trimmed(),
            .porta = account.SmtpPort,
            .utente = account.flPec ? account.SmtpUsername : account.SmtpUsername.trimmed(),
            .password = account.flPec ? password : password.trimmed(),
            .cifratura = account.SmtpSSL   ? Posta::Cifratura::Implicita
                         : account.SmtpTLS ? Posta::Cifratura::StartTls
                                           : Posta::Cifratura::Nessuna};
}

Rifiuto conCausa(const QString &testo, const std::exception &causa)
{
    return Rifiuto(testo + u'\n' + QString::fromUtf8(causa.what()));
}

// The word may stand anywhere, in small letters. A plain text that mentions "index.html" therefore
// counts as HTML, but comeHtml finds no tag in it and escapes it, so it still reads as typed.
bool eHtml(const QString &testo)
{
    return testo.contains(u"html");
}

// A typed text becomes HTML with all that stands in it: <anna.rossi@esempio.it> is an address, no tag.
QString comeHtml(const QString &testo)
{
    // The name must be followed by a blank, a slash or ">": "<b>" and "<br/>" are tags, while
    // "<anna" is not, although it starts with "a". One tag is enough to leave the whole text as it
    // is.
    static const QRegularExpression tag(
        uR"(</?(html|body|p|br|hr|div|span|a|b|i|u|em|strong|font|center|h[1-6]|ul|ol|li|table|tr|td|img|pre)(?=[\s/>]))"_s,
        QRegularExpression::CaseInsensitiveOption);
    return testo.contains(tag) ? testo : testo.toHtmlEscaped();
}

Posta::Messaggio corpoControllato(const QString &html)
{
    // Looks at the sources as they were written, before corpoHtml takes the pictures into the
    // message.
    ControllaImg(html);
    return corpoHtml(html);
}

} // namespace

QList<Posta::Indirizzo> indirizziDi(const QString &lista)
{
    QList<Posta::Indirizzo> indirizzi;
    // Blank entries are dropped, so "x? ?y" gives two addresses. None of them has a name.
    for (const QString &voce : lista.split(u'?')) {
        if (!voce.trimmed().isEmpty())
            indirizzi << Posta::Indirizzo{{}, voce.trimmed()};
    }
    return indirizzi;
}

bool ControllaIndirizzoEmail(const QString &indirizzo)
{
    // The part before "@" may hold accented letters but no blank, so a name written before the
    // address is refused. The end is open: anything may follow the two characters after the dot.
    static const QRegularExpression forma(u"^[A-Za-z0-9èéçòàùì.!#$%&'*+\\-/=?^_`{|}~]*@.*\\..."_s);
    return indirizzo.trimmed().contains(forma);
}

void ControllaImg(const QString &html)
{
    // "http" covers https as well.
    static const QRegularExpression nota(u"src=\"(file|cid|http)"_s, QRegularExpression::CaseInsensitiveOption);
    const qsizetype ultima = html.lastIndexOf(u"<img", -1, Qt::CaseInsensitive);
    esigi(ultima < 0 || html.indexOf(nota, ultima) >= 0,
          u"Attenzione, il messaggio contiene un riferimento ad un'immagine con percorso non riconosciuto!"_s);
}

Posta::Messaggio corpoHtml(const QString &html, const QString &cartella)
{
    Posta::Messaggio messaggio{.html = html};
    try {
        Posta::incorporaImmagini(messaggio, cartella);
    } catch (const Errore &errore) {
        throw conCausa(u"Errore durante il caricamento del testo del messaggio HTML"_s, errore);
    }
    return messaggio;
}

Posta::Messaggio corpoDaFile(const QString &percorso)
{
    const Posta::Messaggio letto = Posta::Messaggio::leggiFile(percorso);
    ControllaImg(letto.html);
    // Only these fields are taken over. The subject of the file stays behind along with its
    // people, and the caller sets his own.
    return {.testo = letto.testo, .html = letto.html, .immagini = letto.immagini, .allegati = letto.allegati};
}

void allega(Posta::Messaggio &messaggio, const QStringList &percorsi)
{
    // One file that cannot be read stops the whole message, which is not sent with part of its
    // attachments.
    try {
        for (const QString &percorso : percorsi)
            messaggio.allegati << Posta::Allegato::daFile(percorso);
    } catch (const Errore &errore) {
        throw conCausa(u"Errore durante la creazione degli allegati:"_s, errore);
    }
}

QString CreaEML(const QString &mittente, const QString &destinatari, const QString &cc, const QString &ccn,
                const Email &email)
{
    Posta::Messaggio messaggio = eHtml(email.messaggio) ? corpoControllato(comeHtml(email.messaggio))
                                                        : Posta::Messaggio{.testo = email.messaggio};
    allega(messaggio, email.allegati);
    // Of a list the first address counts; a blank text gives an empty address instead of an error.
    messaggio.mittente = indirizziDi(mittente).value(0);
    messaggio.oggetto = email.oggetto;
    messaggio.a = indirizziDi(destinatari);
    messaggio.cc = indirizziDi(cc);
    messaggio.ccn = indirizziDi(ccn);
    return Posta::Allegato{.nome = u"Messaggio.eml"_s, .dati = messaggio.eml(Posta::Messaggio::Bozza)}.salvaIn(
        Cartelle::temporanea());
}

// The members are built in the order of their declaration, and each needs the one before:
// m_corriere takes its server from m_account. The session is kept by reference and must outlive
// this object.
clsEmail::clsEmail(const Sessione &sessione, int idAccount)
    : m_sessione(sessione), m_account(CaricaAccount(sessione, idAccount)), m_corriere(serverDi(sessione, m_account))
{
}

void clsEmail::InviaEmail(const QString &destinatari, const QString &ccn, const Email &email)
{
    esigiTipo(false);
    Posta::Messaggio messaggio = corpo(email.messaggio);
    messaggio.a = indirizziDi(destinatari);
    messaggio.ccn = indirizziDi(ccn);
    messaggio.confermaLettura = email.confermaLettura;
    invia(messaggio, email, u"Errore durante l'invio della Email a %1!"_s.arg(destinatari));
}

// One recipient for each message. The confermaLettura of the email is not passed on.
void clsEmail::InviaPec(const Posta::Indirizzo &destinatario, const Email &email)
{
    esigiTipo(true);
    Posta::Messaggio messaggio = corpo(email.messaggio);
    messaggio.a = {destinatario};
    invia(messaggio, email, u"Errore durante l'invio della Pec a %1!"_s.arg(destinatario.nome));
}

void clsEmail::esigiTipo(bool pec) const
{
    esigi(pec == flPec(), pec ? u"L'account selezionato non è una PEC!"_s : u"L'account selezionato è una PEC!"_s);
}

Posta::Messaggio clsEmail::corpo(const QString &messaggio) const
{
    // A text that merely ends in ".mht" is no file and is sent as text. A message from a file does
    // not get the account's TestoFinale.
    if (messaggio.endsWith(u".mht") && QFileInfo(messaggio).isFile())
        return corpoDaFile(messaggio);
    // Both texts are judged together, since they share one body: an HTML closing text makes HTML
    // of a plain message too.
    if (!eHtml(messaggio + m_account.TestoFinale))
        return {.testo = messaggio + m_account.TestoFinale};
    static const QRegularExpression aCapo(u"\r?\n"_s);
    // Each part is escaped on its own, so a plain message before an HTML closing text keeps its
    // "<" signs. Its line breaks would vanish in HTML: "Ciao", a break and "Anna" becomes
    // "Ciao<BR>Anna".
    return corpoControllato(comeHtml(messaggio).replace(aCapo, u"<BR>"_s) + comeHtml(m_account.TestoFinale));
}

// Works on a copy, so the caller's message does not gather the account's copy address if it is
// sent again. With a certified account that address goes among the open copies, otherwise among
// the hidden ones.
Posta::Messaggio clsEmail::completo(Posta::Messaggio messaggio) const
{
    messaggio.mittente = {m_account.nome, m_account.AccountEmail.trimmed()};
    messaggio.data = m_sessione.dialogo.adesso();
    (flPec() ? messaggio.cc : messaggio.ccn) += indirizziDi(m_account.BccEmail);
    return messaggio;
}

QByteArray clsEmail::spedisci(const Posta::Messaggio &messaggio)
{
    if (m_sessione.db.inTransazione())
        throw std::logic_error("the other workstations would wait for the mail server");
    QByteArray eml = m_corriere.spedisci(completo(messaggio));
    // Reached only when the send did not throw.
    AttesaLunga::daPortareAFine();
    return eml;
}

void clsEmail::concludi()
{
    if (!m_corriere.congeda())
        m_sessione.dialogo.mostra(u"La connessione al server SMTP non è stata chiusa correttamente."_s, Icona::Avviso);
}

void clsEmail::invia(Posta::Messaggio messaggio, const Email &email, const QString &seRifiutato)
{
    messaggio.oggetto = email.oggetto;
    // Before the send, so that a missing attachment stops everything while nothing has left yet.
    allega(messaggio, email.allegati);
    QByteArray eml;
    try {
        eml = spedisci(messaggio);
    } catch (const Posta::ErroreServer &errore) {
        throw conCausa(seRifiutato, errore);
    }
    // The message has left by now. An error here is shown and not thrown, because a caller that
    // saw an exception might send again.
    try {
        if (email.registra && !m_sessione.edizione.e({u"PROTOCOLLO"}))
            RegistraInvio(messaggio, eml);
        // A file that exists already is kept, not overwritten.
        if (!email.copiaEml.isEmpty() && !QFileInfo::exists(email.copiaEml))
            scriviFile(email.copiaEml, eml);
    } catch (const Errore &errore) {
        m_sessione.dialogo.mostra(u"Errore durante il salvataggio dell'email: "_s + QString::fromUtf8(errore.what()),
                                  Icona::Errore);
    }
    // Runs even when log or copy failed, and the pause after it keeps the account's pace between
    // messages.
    concludi();
    if (m_account.TimerSecondi > 0)
        m_sessione.dialogo.attendi(std::chrono::seconds(m_account.TimerSecondi));
}

void clsEmail::RegistraInvio(const Posta::Messaggio &messaggio, const QByteArray &eml) const
{
    // Only the first of the recipients enters the log.
    const Posta::Indirizzo primo = messaggio.a.value(0);
    const auto posta = ApriDB(m_sessione);
    Transazione transazione(*posta);
    const Registrato invio = registraInvio(*posta, m_sessione,
                                           {.idAccount = m_account.IdAccount,
                                            .oggetto = messaggio.oggetto,
                                            .contenuto = messaggio.corpo(),
                                            .html = !messaggio.html.isEmpty()});
    registraDestinatario(*posta, invio, {primo.testo(), primo.indirizzo});
    CreaCartelleAnno(m_sessione, invio.anno);
    // Written before the transaction is confirmed: if the file fails, the exception skips the
    // confirmation, and the log gets no entry without its message. The folders of the year must
    // exist by now.
    scriviFile(fileArchiviato(m_sessione, invio), eml);
    transazione.conferma();
}

} // namespace Spedizione
