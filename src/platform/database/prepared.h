#pragma once

#include "platform/database/statement.h"

// The prepared statements of a connection. Each serves one query at a time and comes back by itself.
class IstruzioniPronte
{
    struct Scaffale // all that were prepared from one text
    {
        QString sql;
        std::vector<std::unique_ptr<Istruzione>> libere;
    };
    struct Riponi
    {
        std::shared_ptr<Scaffale> scaffale;
        void operator()(Istruzione *istruzione) const;
    };

public:
    using Presa = std::unique_ptr<Istruzione, Riponi>;

    Presa prendi(Connessione &connessione, const QString &sql);
    void svuota();

private:
    const std::shared_ptr<Scaffale> &scaffale(const QString &sql);

    std::unordered_map<QString, std::shared_ptr<Scaffale>> m_scaffali;
    std::array<std::shared_ptr<Scaffale>, 64> m_recenti; // by the place of the text in memory
};
