/*
 * Fills the sent mail archive with one message to the members, kept both as database rows and as a
 * message file. The accounts come first, then the message, its recipients and finally the file,
 * whose place depends on the registered message.
 */
#include "mail/sender/sent_mail.h"
#include "platform/values/files.h"
#include "sample/site.h"

using namespace Spedizione;

void aggiungiPostaInviata(const Sessione &sessione)
{
    const auto posta = ApriDB(sessione);
    Transazione transazione(*posta);
    // Any account means that the archive is already in use, so it stays as it is and a second run
    // adds nothing.
    if (posta->esiste(u"SELECT 1 FROM Account"_s))
        return;
    // Their servers don't exist: nothing leaves the house by mistake.
    posta->esegui(
        u"INSERT INTO Account (Account, AccountEmail, flPec, SmtpHost, SmtpPort, SmtpTLS, SmtpSSL, flDefault, MaxDest) "
        "VALUES ('Segreteria', 'segreteria@ordine.example', 0, 'smtp.ordine.example', 587, 1, 0, 1, 50), "
        "('Segreteria PEC', 'ordine@pec.example', 1, 'smtp.pec.example', 465, 0, 1, 1, 1)"_s);

    const QString oggetto = u"Convocazione dell'assemblea annuale"_s;
    const QString testo = u"Gentili colleghi,\r\n\r\nl'assemblea per l'approvazione del bilancio si terrà in "
                          "sede.\r\n\r\nLa Segreteria\r\n"_s;
    // Relies on the first account inserted above having key 1.
    const Registrato invio = registraInvio(*posta, sessione, {.idAccount = 1, .oggetto = oggetto, .contenuto = testo});
    // Members without an address are left out, NULL included. The third value is the member's
    // number behind a C, such as C12.
    for (const Record &iscritto : sessione.db.tutte(u"SELECT ds_cognome || ' ' || ds_nome, ds_internet, 'C' || cd_matr "
                                                    "FROM ragioniere WHERE ds_internet <> '' ORDER BY 1 LIMIT 40"_s))
        registraDestinatario(*posta, invio, {iscritto.testo(0), iscritto.testo(1)}, iscritto.testo(2));
    CreaCartelleAnno(sessione, invio.anno);
    scriviFile(fileArchiviato(sessione, invio),
               u"From: Segreteria <segreteria@ordine.example>\r\nSubject: %1\r\nMIME-Version: 1.0\r\n"
               "Content-Type: text/plain; charset=utf-8\r\n\r\n%2"_s.arg(oggetto, testo)
                   .toUtf8());
    transazione.conferma();
}
