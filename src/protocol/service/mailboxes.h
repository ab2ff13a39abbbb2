#pragma once

#include "core/session.h"
#include "platform/mail/connection.h"

// The mailboxes that messages are taken into the protocol from, each in a numbered setting.
namespace Protocollo {

inline constexpr int postiImap = 20; // from 1

struct AccountImap
{
    QString nome; // empty: the place is free
    QString AccountEmail;
    QString ImapServer;
    int ImapPort = 0;
    bool ImapSSL = false;
    QString ImapUsername;
    QString ImapPassword; // in the clear only here
    int GiorniRicerca = 0;
    QString Cartella;
    QStringList Utenti; // who may use it

    Posta::Server server() const; // for Posta::Imap
    bool operator==(const AccountImap &) const = default;
};

AccountImap LeggiCfgImap(const Sessione &sessione, int posto);
void SalvaCfgImap(const Sessione &sessione, int posto, const AccountImap &account);
// The names of all accounts, by their place.
std::map<int, QString> caselleImap(const Sessione &sessione);
// The places of the accounts that the user at the desk may use.
QList<int> postiImapUtente(const Sessione &sessione);

} // namespace Protocollo
