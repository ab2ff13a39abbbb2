#pragma once

#include "core/edition.h"
#include "platform/database/database.h"

// Where the measurements are made: a register of 30,000 members, ten years of fees and 300,000 letters.
class Banco
{
public:
    using Lavoro = std::function<void()>;

    Banco(Database &registro, const Edizione &quale) : db(registro), edizione(quale) { }

    // Prints how long the work takes, and remembers when that is longer than allowed.
    void misura(const QString &nome, const Lavoro &lavoro, double millisecondiAmmessi = 0);
    // Prints how much longer it takes than the same work done with the bare engine, and remembers when that is too
    // much.
    void confronta(const QString &nome, const Lavoro &nostro, const Lavoro &nudo, double volteAmmesse = 1.3);
    bool riuscito() const { return m_riuscito; }

    Database &db;
    const Edizione &edizione;

private:
    bool m_riuscito = true;
};

// A measurement enters itself, in a file of its own beside this one:
//
//   const Misurazione ricerca(u"ricerca", [](Banco &banco) {
//       banco.misura(u"ricerca per cognome"_s, [&banco] { ... });
//   });
class Misurazione
{
public:
    using Esegui = void (*)(Banco &);
    Misurazione(QStringView nome, Esegui esegui) { tutte().emplace(nome.toString(), esegui); }
    static std::map<QString, Esegui> &tutte();
};
