#pragma once

#include "exchange/online/publish/pass.h"

namespace Sorvane {

// A member as the service's table Anagrafica takes him, in this edition and under the tenant's options.
class RigaAnagrafica
{
public:
    explicit RigaAnagrafica(Giro &giro);

    // With what decides whether he is published: cd_stato_attuale, cd_stato_elenco, ds_cognome, ds_nome, cd_fiscale.
    std::optional<Record> leggi(int cdMatr) const;
    Valori valori(const Record &iscritto) const; // tells the user what can't be published

private:
    QString OrdineDiProvenienza(const Record &iscritto) const;
    Valori antincendio(const Record &iscritto) const;
    Valori disciplina(const Record &iscritto) const;

    Giro &m_giro;
    QStringList m_nonPreviste; // the messages about options that the edition has no data for
    QString m_sql;
};

} // namespace Sorvane
