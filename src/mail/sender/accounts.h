#pragma once

#include "core/session.h"

// The accounts that mail is sent through, in the database of sent mail.
namespace Spedizione {

constexpr int nuovoAccount = -1;

struct Account
{
    int IdAccount = nuovoAccount;
    QString nome; // the sender, as recipients see him
    QString AccountEmail;
    bool flPec = false;
    QString SmtpHost;
    QString SmtpUsername;
    QString SmtpPassword; // as it is stored: see passwordInChiaro
    int SmtpPort = 0;
    bool SmtpSSL = false;
    bool SmtpTLS = false;
    bool flDefault = false;
    QString BccEmail;
    int MaxDest = 0;
    int TimerSecondi = 0;
    QString TestoFinale; // only read
};

std::vector<Account> accountAttivi(const Sessione &sessione);
Account CaricaAccount(const Sessione &sessione, int idAccount);
// Returns its key.
int SalvaAccount(const Sessione &sessione, const Account &account, const QString &password);
// Asks first; False when the user said no.
bool EliminaAccount(const Sessione &sessione, int idAccount);

QString passwordInChiaro(const Sessione &sessione, const Account &account);
// Protects the passwords that are stored in an older form; returns how many.
int CifraPassword(const Sessione &sessione);

} // namespace Spedizione
