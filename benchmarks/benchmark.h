#pragma once

#include "core/session.h"
#include "platform/database/database.h"
#include "support/scripted_dialogue.h"

// Where the measurements are made: a register of 30,000 members, ten years of fees and 300,000 letters, with an
// administrator at the desk. The register is kept from run to run: a measurement undoes what it writes.
class Banco
{
public:
    using Lavoro = std::function<void()>;

    // The work is repeated for a few seconds, and its best time counts.
    struct Regola
    {
        // Our own processor's time is the same on a busy machine, but leaves out other programs, servers and the disk.
        bool orologio = false;
        Lavoro prima = {}; // before every repetition, not counted
        int volte = 25; // at most
        Database *registro = nullptr; // the copy on which it works; else the bench's own
        bool daSolo = false; // nobody else has the register open then, so nobody waits
        int operazioni = 0; // on the register's files, at most; 0 for any number
    };

    Banco(Sessione &aperta, DialogoProva &copione)
        : sessione(aperta), dialogo(copione), db(aperta.db), edizione(aperta.edizione)
    {
    }

    // Prints how long the work takes beside its target (0 for none), and remembers when that is missed. Beside it
    // stands what it costs on the office's share: the operations on the register's files just after a colleague has
    // saved; and when they or the work take long, how long a colleague waits who saves meanwhile. A transaction of the
    // caller's would hide both: then neither is printed.
    void misura(const QString &nome, const Lavoro &lavoro, double millisecondiAmmessi, const Regola &regola);
    void misura(const QString &nome, const Lavoro &lavoro, double millisecondiAmmessi = 0)
    {
        misura(nome, lavoro, millisecondiAmmessi, {});
    }
    // The same, for how many times longer it takes than the same work done with the bare engine.
    void confronta(const QString &nome, const Lavoro &nostro, const Lavoro &nudo, double volteAmmesse,
                   const Regola &regola);
    void confronta(const QString &nome, const Lavoro &nostro, const Lavoro &nudo, double volteAmmesse = 1.3)
    {
        confronta(nome, nostro, nudo, volteAmmesse, {});
    }
    void svolgi(const QString &nome, void (*misurazione)(Banco &)); // one that fails doesn't keep the others back
    bool riuscito() const { return m_riuscito; }

    Sessione &sessione;
    DialogoProva &dialogo;
    Database &db;
    const Edizione &edizione;

private:
    double attesaDelCollega(const Lavoro &lavoro, const Regola &regola, Database &registro);
    void riferisci(const QString &risultato, const QString &obiettivo, bool mancato);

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
