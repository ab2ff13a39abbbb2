#pragma once

#include "platform/database/database.h"

// A change card: the whole record of a member, beside what happened to him.
namespace Variazioni {

enum class TipoScheda { Iscrizione = 1, Recapito, Sospensione, Cancellazione };

// The names of its 34 fields.
const QStringList &campiScheda();

// The code tables by which the cards name things, read once for all of them.
class Schede
{
public:
    explicit Schede(Database &db);

    // From his row of ragioniere with his NumeroIscrizione and TitoloOnorifico, the event's giorno and elenco (its
    // register), and for a suspension, its end or a cancellation also motivo and dt_dec_canc. No value holds a TAB or a
    // line break.
    QStringList scheda_rag(TipoScheda tipo, const Record &evento) const;

private:
    using Codici = QHash<QString, QString>;

    static Codici leggi(Database &db, const QString &sql);
    static QString cerca(const Codici &codici, const QString &codice);
    QStringList recapito(const Record &riga, const QString &quale) const; // "studio" or "res"
    QString altriAlbi(const Record &riga) const;

    const Codici m_regioni;
    const Codici m_cariche;
    std::map<int, QString> m_albi;
};

} // namespace Variazioni
