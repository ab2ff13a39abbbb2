#pragma once

#include "core/session.h"
#include "support/test_postgres.h"

// The online service with two tenants, BO1 and ALTRO, hashed passwords and nobody published yet. The session becomes
// that of BO1, with the service in use.
class SorvaneProva : public PostgresProva
{
public:
    // The codes of the options that are on, "FlgFoto FlgGruppi", or "*" for all.
    explicit SorvaneProva(Sessione &sessione, const QString &opzioni = {});

    void imposta(const QString &opzione, const QString &valore) const;
    QStringList leggi(const QString &sql) const; // as righeInChiaro
};

// A line for each row: "ROSSI;Null;12".
QStringList righeInChiaro(Database &db, const QString &sql);
