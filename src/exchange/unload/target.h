#pragma once

#include "exchange/unload/columns.h"

namespace Scarico {

enum class TipoFile { Access, Excel };

struct Destinazione
{
    QString percorso;
    TipoFile tipo = TipoFile::Access;
};

// There is a folder for a file of that name.
bool percorsoUtilizzabile(const QString &percorso);
// Refuses, in a box of that title, the register's name, a wrong extension and a file that somebody has open.
void controlla(const Destinazione &destinazione, const QString &titolo);

// One table on its way into a file. Until concludi() the old file stays as it is; without it nothing is left behind.
class Scrittore
{
public:
    static std::unique_ptr<Scrittore> apri(const Destinazione &destinazione, const QString &tabella, const Dati &dati);
    virtual ~Scrittore() = default;

    virtual void riga(const QVariantList &valori) = 0;
    virtual void concludi() = 0;
};

} // namespace Scarico
