#pragma once

#include "exchange/online/link/run_extensions.h"

// The passwords of the service's member area, in the service's own format.
namespace Sorvane {

QString CalcolaHash(const QString &password, const QString &salt);
bool VerificaPw(const QString &password, const QString &hash, const QString &salt);

// Gives published members passwords that nobody else has.
void creaPrimePassword(const Sessione &sessione, const clsSorvane &servizio, const QList<int> &IDAnagrafica);

// The password of one member. Refuses when he isn't published exactly once, or has none.
class PasswordIscritto
{
public:
    PasswordIscritto(const Sessione &sessione, int cdMatr);

    bool corretta(const QString &comunicata) const;
    // The page where he chooses another one. A token of the last five days is issued again.
    QString linkReset() const;

private:
    const Sessione &m_sessione;
    const clsSorvane m_servizio;
    Record m_riga;
};

// Opens a member's area in the browser, as himself.
void ApriSorvaneLogin(const Sessione &sessione, const QString &codiceFiscale, Sito sito);

} // namespace Sorvane
