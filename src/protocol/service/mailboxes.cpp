/*
 * Keeps the IMAP accounts in numbered settings, their fields as tags inside the text of dati.
 * Reading goes through voce() and accountDi(), which leaves the password as stored; only
 * LeggiCfgImap() reveals it, and SalvaCfgImap() protects it again. The two functions that list
 * mailboxes walk all places from 1 to postiImap and skip those without a name.
 */
#include "protocol/service/mailboxes.h"

#include "core/secrets.h"
#include "platform/values/texts.h"

namespace Protocollo {

namespace {

// The first character of a stored password that went through Segreti::proteggi(). It must stay the
// same, or stored passwords would no longer be recognised.
constexpr QChar segnoProtetta(254);

QString impostazione(int posto)
{
    return u"ProtocolloCfgImap"_s + QString::number(posto);
}

clsVekGenerali::Voce voce(const Sessione &sessione, int posto)
{
    // A place without a setting gives a default entry, whose empty name marks it as free.
    return sessione.impostazioni.LeggiByNome(impostazione(posto)).value_or(clsVekGenerali::Voce());
}

// With the password as it is stored.
AccountImap accountDi(const clsVekGenerali::Voce &voce)
{
    const QString testo = (voce.dati.trimmed().isEmpty() ? voce.note : voce.dati).trimmed(); // once kept in the note
    // A missing tag reads as empty text, which makes a number 0 and ImapSSL false.
    const auto valore = [&](const QString &nome) { return Testi::leggiTag(testo, nome).value_or(QString()); };
    return {.nome = voce.Valore,
            .AccountEmail = valore(u"AccountEmail"_s),
            .ImapServer = valore(u"ImapServer"_s),
            .ImapPort = valore(u"ImapPort"_s).toInt(),
            .ImapSSL = valore(u"ImapSSL"_s).toInt() != 0,
            .ImapUsername = valore(u"ImapUsername"_s),
            .ImapPassword = valore(u"ImapPassword"_s),
            .GiorniRicerca = valore(u"GiorniRicerca"_s).toInt(),
            .Cartella = valore(u"Cartella"_s),
            .Utenti = valore(u"Utenti"_s).split(u'|', Qt::SkipEmptyParts)};
}

} // namespace

Posta::Server AccountImap::server() const
{
    using enum Posta::Cifratura;
    constexpr int portaInChiaro = 143; // where a connection is encrypted only once it stands
    // With ImapSSL set, port 143 gives StartTls and another, such as 993, Implicita; without it
    // the port doesn't matter.
    return {ImapServer, ImapPort, ImapUsername, ImapPassword,
            !ImapSSL                    ? Nessuna
            : ImapPort == portaInChiaro ? StartTls
                                        : Implicita};
}

AccountImap LeggiCfgImap(const Sessione &sessione, int posto)
{
    AccountImap account = accountDi(voce(sessione, posto));
    // A password without the mark is taken as it stands; with it, mid(1) drops the mark before
    // revealing.
    if (account.ImapPassword.startsWith(segnoProtetta))
        account.ImapPassword = Segreti::rivela(sessione.cartelle, account.ImapPassword.mid(1));
    return account;
}

void SalvaCfgImap(const Sessione &sessione, int posto, const AccountImap &account)
{
    QStringList utenti = account.Utenti;
    // A list of nothing but empty names becomes empty, which postiImapUtente() takes as open to
    // everyone.
    utenti.removeAll(QString());
    const std::vector<std::pair<QString, QString>> valori{
        {u"AccountEmail"_s, account.AccountEmail},
        {u"ImapServer"_s, account.ImapServer},
        {u"ImapPort"_s, QString::number(account.ImapPort)},
        {u"ImapSSL"_s, QString::number(account.ImapSSL)},
        {u"ImapUsername"_s, account.ImapUsername},
        {u"ImapPassword"_s, segnoProtetta + Segreti::proteggi(sessione.cartelle, account.ImapPassword)},
        {u"GiorniRicerca"_s, QString::number(account.GiorniRicerca)},
        {u"Cartella"_s, account.Cartella},
        {u"Utenti"_s, utenti.join(u'|')}};

    Transazione transazione(sessione.db);
    // The tags are written into the stored text, read inside the transaction, not into a new one.
    QString dati = voce(sessione, posto).dati;
    for (const auto &[nome, valore] : valori)
        dati = Testi::scriviTag(dati, nome, valore.section(u'<', 0, 0)); // what follows would read as another key
    // The UPDATE below creates no row, so the setting is written by name first.
    sessione.impostazioni.ScriviByNome(impostazione(posto), account.nome);
    sessione.db.esegui(u"UPDATE VekGenerali SET dati = ? WHERE Nome = ?"_s, dati, impostazione(posto));
    transazione.conferma();
}

std::map<int, QString> caselleImap(const Sessione &sessione)
{
    std::map<int, QString> nomi;
    for (int posto = 1; posto <= postiImap; ++posto) {
        if (const QString nome = voce(sessione, posto).Valore; !nome.isEmpty())
            nomi[posto] = nome;
    }
    return nomi;
}

QList<int> postiImapUtente(const Sessione &sessione)
{
    QList<int> posti;
    for (int posto = 1; posto <= postiImap; ++posto) {
        // accountDi() is enough here: name and users are needed, and no password has to be
        // revealed.
        const AccountImap account = accountDi(voce(sessione, posto));
        if (!account.nome.isEmpty()
            && (account.Utenti.isEmpty() || account.Utenti.contains(sessione.utente.codice, Qt::CaseInsensitive)))
            posti << posto;
    }
    return posti;
}

} // namespace Protocollo
