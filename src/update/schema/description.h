#pragma once

#include "platform/database/schema.h"

// A table with its indexes and relations, apart from any database: what is noted before it is rebuilt, and compared
// with what the release wants. Names are the same in whatever capitals.
namespace Aggiornamento {

inline bool stessoNome(const QString &uno, const QString &altro)
{
    return uno.compare(altro, Qt::CaseInsensitive) == 0;
}

// The codes of the reference database.
enum Attributo { Decrescente = 1, NonImposta = 2, Contatore = 16, AggiornaACascata = 256, EliminaACascata = 4096 };
int codiceDelTipo(TipoColonna tipo);
TipoColonna tipoDelCodice(int codice, int attributi);

// A field of an index, or a pair of a relation.
struct Campo
{
    QString Name;
    QString ForeignName = {};
    int Attributes = 0;

    bool operator==(const Campo &altro) const;
};
using campi = std::vector<Campo>;

struct indice
{
    QString Name; // the engine keeps none for a primary key or a constraint
    bool Primary = false;
    bool Unique = false;
    bool IgnoreNulls = false;
    Aggiornamento::campi campi = {};
    QString sql = {}; // of one that exists apart from its table

    bool usa(const QString &campo) const;
    bool come(const indice &altro) const;
};
using Indici = std::vector<indice>;

struct relazione
{
    QString Table; // the one pointed at
    QString ForeignTable;
    int Attributes = 0;
    Aggiornamento::campi campi = {};

    bool usa(const QString &tabella, const QString &campo) const;
    bool come(const relazione &altra) const;
};
using Relazioni = std::vector<relazione>;

// All that the engine keeps of a column: no size, and one type for whole numbers, ticks and amounts.
struct Definizione
{
    QString nome;
    QString tipo; // with its collation
    bool obbligatoria = false;
    QString predefinito = {}; // SQL
    bool contatore = false;

    static Definizione di(const ColonnaSchema &colonna);
    QString sql() const;
};

} // namespace Aggiornamento
