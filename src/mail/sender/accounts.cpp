/*
 * Reads, stores and retires the accounts that mail is sent through, and takes their passwords from
 * the stored form to plain text and back. An Account that has been read carries its password as
 * stored; passwordInChiaro opens it when it is needed, and protetta closes it before a write.
 * Retired accounts keep their row, but can no longer be listed, loaded or saved.
 */
#include "mail/sender/accounts.h"

#include "core/secrets.h"
#include "mail/sender/sent_mail.h"

#include <QStringEncoder>

namespace Spedizione {
namespace {

constexpr int dimensioneTesti = 100;
constexpr char16_t segnoVecchio = 254; // before a password whose codes are doubled

Account accountDa(const Record &riga)
{
    return {.IdAccount = riga.intero(u"IdAccount"),
            .nome = riga.testo(u"Account"),
            .AccountEmail = riga.testo(u"AccountEmail"),
            .flPec = riga.vero(u"flPec"),
            .SmtpHost = riga.testo(u"SmtpHost"),
            .SmtpUsername = riga.testo(u"SmtpUsername"),
            .SmtpPassword = riga.testo(u"SmtpPassword"),
            .SmtpPort = riga.intero(u"SmtpPort"),
            .SmtpSSL = riga.vero(u"SmtpSSL"),
            .SmtpTLS = riga.vero(u"SmtpTLS"),
            .flDefault = riga.vero(u"flDefault"),
            .BccEmail = riga.testo(u"BccEmail"),
            .MaxDest = riga.intero(u"MaxDest"),
            .TimerSecondi = riga.intero(u"TimerSecondi"),
            .TestoFinale = riga.testo(u"TestoFinale")};
}

QString protetta(const Sessione &sessione, const QString &password)
{
    const QString testo = Segreti::proteggi(sessione.cartelle, password);
    // The limit holds for the protected text, not for what was typed. Other texts are cut to size,
    // but a cut password could not be opened again, so it is refused.
    esigi(testo.size() <= dimensioneTesti, u"La lunghezza del campo SmtpPassword non è sufficiente!"_s);
    return testo;
}

Rifiuto nonTrovato()
{
    return Rifiuto(u"Account non trovato!"_s);
}

} // namespace

std::vector<Account> accountAttivi(const Sessione &sessione)
{
    const auto posta = ApriDB(sessione);
    std::vector<Account> attivi;
    for (const Record &riga : posta->tutte(u"SELECT * FROM Account WHERE NOT FlDisattivato ORDER BY IdAccount"_s))
        attivi.push_back(accountDa(riga));
    return attivi;
}

Account CaricaAccount(const Sessione &sessione, int idAccount)
{
    const auto posta = ApriDB(sessione);
    // A retired account counts as not found, like a key that does not exist.
    const auto riga = posta->primaRiga(u"SELECT * FROM Account WHERE IdAccount = ? AND NOT FlDisattivato"_s, idAccount);
    if (!riga)
        throw nonTrovato();
    return accountDa(*riga);
}

// Takes the password in plain text and ignores account.SmtpPassword. To keep the old one, a caller
// passes what passwordInChiaro returns; passing the stored text would protect it twice.
int SalvaAccount(const Sessione &sessione, const Account &account, const QString &password)
{
    const auto posta = ApriDB(sessione);
    // TestoFinale is not among the values, so an update leaves it as it is in the row.
    const QVariantMap valori{{u"Account"_s, account.nome.left(dimensioneTesti)},
                             {u"AccountEmail"_s, account.AccountEmail.left(dimensioneTesti)},
                             {u"flPec"_s, account.flPec},
                             {u"SmtpHost"_s, account.SmtpHost.left(dimensioneTesti)},
                             {u"SmtpUsername"_s, account.SmtpUsername.left(dimensioneTesti)},
                             {u"SmtpPassword"_s, protetta(sessione, password)},
                             {u"SmtpPort"_s, account.SmtpPort},
                             {u"SmtpSSL"_s, account.SmtpSSL},
                             {u"SmtpTLS"_s, account.SmtpTLS},
                             {u"flDefault"_s, account.flDefault},
                             {u"BccEmail"_s, testoONull(account.BccEmail)},
                             {u"MaxDest"_s, account.MaxDest},
                             {u"TimerSecondi"_s, account.TimerSecondi}};
    if (account.IdAccount == nuovoAccount) {
        posta->inserisci(u"Account"_s, valori);
        // Asked of the same connection that made the insert.
        return int(posta->ultimaChiave());
    }
    // No row changed means that the account is gone or was retired after the caller loaded it.
    if (posta->aggiorna(u"Account"_s, valori, {u"IdAccount = ? AND NOT FlDisattivato"_s, {account.IdAccount}}) == 0)
        throw nonTrovato();
    return account.IdAccount;
}

bool EliminaAccount(const Sessione &sessione, int idAccount)
{
    // Loading refuses an unknown or retired account before the user is asked anything.
    const QString indirizzo = CaricaAccount(sessione, idAccount).AccountEmail;
    if (!sessione.dialogo.confermaConNo(u"Confermi l'eliminazione dell'account %1 dalla procedura?"_s.arg(indirizzo)))
        return false;
    // The mail that was sent through it still names it.
    ApriDB(sessione)->esegui(u"UPDATE Account SET FlDisattivato = 1, SmtpPassword = '' WHERE IdAccount = ?"_s,
                             idAccount);
    return true;
}

// Three forms are told apart: a blank text means no password, a first character with code 254
// marks the older form, and the rest is left to Segreti.
QString passwordInChiaro(const Sessione &sessione, const Account &account)
{
    const QString &memorizzata = account.SmtpPassword;
    if (memorizzata.trimmed().isEmpty())
        return {};
    if (!memorizzata.startsWith(segnoVecchio))
        return Segreti::rivela(sessione.cartelle, memorizzata);
    QString password;
    // After the mark each character has twice the code of the original: "a" is 97 and was stored
    // as 194.
    for (const QChar doppio : memorizzata.mid(1)) {
        // Codes from 128 to 159 were kept as the characters that Windows has there.
        const QByteArray ansi = QStringEncoder("windows-1252")(QString(doppio));
        // "A" is 65, doubled 130, which Windows shows as the low quotation mark U+201A. That is
        // above 255, so it is turned back into byte 130 and halved to 65. A character that the
        // encoder answers with \x1a has no place in that table, and its own code is halved.
        password += QChar((doppio.unicode() > 255 && ansi != "\x1a" ? uchar(ansi[0]) : doppio.unicode()) / 2);
    }
    return password;
}

int CifraPassword(const Sessione &sessione)
{
    const auto posta = ApriDB(sessione);
    int cifrate = 0;
    // Retired accounts are not left out here; rows with a blank password are.
    for (const Record &riga : posta->tutte(u"SELECT * FROM Account WHERE trim(SmtpPassword) <> ''"_s)) {
        const Account account = accountDa(riga);
        // Makes it harmless to run this again: what is protected already is neither changed nor
        // counted.
        if (Segreti::protetto(account.SmtpPassword))
            continue;
        cifrate += posta->esegui(u"UPDATE Account SET SmtpPassword = ? WHERE IdAccount = ?"_s,
                                 protetta(sessione, passwordInChiaro(sessione, account)), account.IdAccount);
    }
    return cifrate;
}

} // namespace Spedizione
