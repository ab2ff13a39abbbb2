#pragma once

#include "mail/sender/accounts.h"
#include "platform/mail/smtp.h"

namespace Spedizione {

// The addresses of a list joined by "?".
QList<Posta::Indirizzo> indirizziDi(const QString &lista);
// Less strict than indirizzoEmailValido: of the domain it only wants a dot with two characters after it.
bool ControllaIndirizzoEmail(const QString &indirizzo);
// Refuses an HTML text with a picture whose source is not known to travel.
void ControllaImg(const QString &html);

struct Email
{
    QString oggetto;
    QString messaggio; // plain, HTML when it contains "html", or the path of an .mht file
    QStringList allegati;
    bool confermaLettura = false; // never for certified mail
    QString copiaEml; // where a copy of the sent message goes
    bool registra = false; // in the log of sent mail
};

// Sends through one account. What goes wrong before the server has the message throws; what goes wrong afterwards is
// only reported, so that nobody sends it twice. Never inside a transaction.
//
//   clsEmail(sessione, idAccount).InviaEmail(u"anna@esempio.it"_s, {}, {.oggetto = ..., .messaggio = ...});
class clsEmail
{
public:
    clsEmail(const Sessione &sessione, int idAccount);

    const Account &account() const { return m_account; }
    bool flPec() const { return m_account.flPec; }

    void InviaEmail(const QString &destinatari, const QString &ccn, const Email &email);
    void InviaPec(const Posta::Indirizzo &destinatario, const Email &email);

    // The same in steps, for a run that keeps the log itself.
    void esigiTipo(bool pec) const;
    Posta::Messaggio corpo(const QString &messaggio) const;
    Posta::Messaggio completo(Posta::Messaggio messaggio) const; // from the account, and to its copy address too
    QByteArray spedisci(const Posta::Messaggio &messaggio); // completes it
    void concludi(); // after the last one; the account's pauses are the caller's

private:
    void invia(Posta::Messaggio messaggio, const Email &email, const QString &seRifiutato);
    void RegistraInvio(const Posta::Messaggio &messaggio, const QByteArray &eml) const;

    const Sessione &m_sessione;
    const Account m_account;
    Posta::Corriere m_corriere;
};

// A message with this HTML text and the pictures that it takes from files.
Posta::Messaggio corpoHtml(const QString &html, const QString &cartella = {});
// Text, pictures and attachments of an EML or MHT file, without its people.
Posta::Messaggio corpoDaFile(const QString &percorso);
void allega(Posta::Messaggio &messaggio, const QStringList &percorsi);

// Writes a message for the desk's mail program to send; returns the path of the file.
QString CreaEML(const QString &mittente, const QString &destinatari, const QString &cc, const QString &ccn,
                const Email &email);

} // namespace Spedizione
