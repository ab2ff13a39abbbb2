#pragma once

#include "core/session.h"
#include "exchange/unload/columns.h"

namespace Scarico {

enum class TipoFile { Access, Excel };

struct Destinazione
{
    QString percorso;
    TipoFile tipo = TipoFile::Access;

    // For the last message: where the file is and, of a database, which programs read it.
    QString descrizione() const;
};

// There is a folder for a file of that name.
bool percorsoUtilizzabile(const QString &percorso);

struct TestiRifiuto
{
    QString nomeErrato = u"Il nome del file non è corretto!"_s;
    QString inUso = u"Il file potrebbe essere aperto da un altro programma!"_s;
};
// Refuses, in a box of that title, the register's name, a wrong extension, a folder that takes no file, and a file that
// somebody has open or that the office keeps. Asks before anything is replaced that is no earlier one of these tables;
// without tables nothing is asked.
void controlla(const Sessione &sessione, const Destinazione &destinazione, QStringList tabelle, const QString &titolo,
               const TestiRifiuto &testi = {});

// Tables on their way into a file. Until concludi() the old file stays as it is; without it nothing is left behind.
class Scrittore
{
public:
    static std::unique_ptr<Scrittore> apri(const Destinazione &destinazione);
    virtual ~Scrittore() = default;

    virtual void tabella(const QString &nome, const Dati &dati) = 0; // the rows that follow are its own
    virtual void riga(const QVariantList &valori) = 0;
    virtual void concludi() = 0;
};

} // namespace Scarico
