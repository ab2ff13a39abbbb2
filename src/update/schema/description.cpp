/*
 * Holds the comparisons and conversions behind the alignment of a schema. Types go to codes and
 * back through one table, searched from the front in both directions. The come methods decide
 * whether an index or relation is already what the release wants, so that nothing is rebuilt
 * without need. Definizione reduces a schema column to what the engine keeps, and writes its SQL.
 */
#include "update/schema/description.h"

#include "platform/database/database.h"

namespace Aggiornamento {

namespace {

using enum TipoColonna;

// The first code of a type is the one that we write. A day has a moment's.
constexpr std::pair<int, TipoColonna> codici[] = {{1, Logico},  {4, Intero}, {4, TipoColonna::Contatore},
                                                  {2, Intero},  {3, Intero}, {5, TipoColonna::Euro},
                                                  {7, Reale},   {6, Reale},  {8, DataOra},
                                                  {8, Data},    {10, Testo}, {11, Binario},
                                                  {9, Binario}, {12, Memo}};

} // namespace

int codiceDelTipo(TipoColonna tipo)
{
    // The type must be in the table: the result of the search is used without a check.
    return std::ranges::find(codici, tipo, &std::pair<int, TipoColonna>::second)->first;
}

TipoColonna tipoDelCodice(int codice, int attributi)
{
    const auto *trovato = std::ranges::find(codici, codice, &std::pair<int, TipoColonna>::first);
    if (trovato == std::end(codici))
        throw ErroreDatabase(3259, u"Tipo di dati del campo non valido: %1."_s.arg(codice));
    // Code 4 serves two types: with attribute 16 it is a counter, without it the first match,
    // Intero. Code 8 gives DataOra, never Data.
    return codice == 4 && (attributi & Attributo::Contatore) ? TipoColonna::Contatore : trovato->second;
}

bool Campo::operator==(const Campo &altro) const
{
    return stessoNome(Name, altro.Name) && stessoNome(ForeignName, altro.ForeignName) && Attributes == altro.Attributes;
}

bool indice::usa(const QString &campo) const
{
    return std::ranges::any_of(campi, [&](const Campo &suo) { return stessoNome(suo.Name, campo); });
}

bool indice::come(const indice &altro) const
{
    // The name is left out, and the fields must come in the same order. The two flags count only
    // for an index that isn't the primary key.
    return Primary == altro.Primary && campi == altro.campi
           && (Primary || (Unique == altro.Unique && IgnoreNulls == altro.IgnoreNulls));
}

bool relazione::usa(const QString &tabella, const QString &campo) const
{
    return std::ranges::any_of(campi, [&](const Campo &coppia) {
        return (stessoNome(Table, tabella) && stessoNome(coppia.Name, campo))
               || (stessoNome(ForeignTable, tabella) && stessoNome(coppia.ForeignName, campo));
    });
}

bool relazione::come(const relazione &altra) const
{
    // Only the cascades count: 4352 and 256 differ by 4096, so they are not alike, while 256 and
    // 258 differ by 2 and are.
    return stessoNome(Table, altra.Table) && campi == altra.campi
           && ((Attributes ^ altra.Attributes) & (AggiornaACascata | EliminaACascata)) == 0;
}

Definizione Definizione::di(const ColonnaSchema &colonna)
{
    // SQLite accepts AUTOINCREMENT only on an INTEGER PRIMARY KEY, so requirement and default are
    // dropped here.
    if (colonna.tipo == TipoColonna::Contatore)
        return {.nome = colonna.nome, .tipo = u"INTEGER"_s, .contatore = true};
    // A column x of the same type lends its SQL: what follows the first space is the type.
    const QString tipo = ColonnaSchema{.nome = u"x"_s, .tipo = colonna.tipo}.sql().section(u' ', 1);
    bool numero = false;
    colonna.predefinito.toDouble(&numero);
    // A number stays bare and text is quoted: L'Aquila becomes 'L''Aquila'. An empty default stays
    // empty, and sql() then writes no DEFAULT.
    const QString predefinito = numero || colonna.predefinito.isEmpty()
                                    ? colonna.predefinito
                                    : u'\'' + QString(colonna.predefinito).replace(u'\'', u"''"_s) + u'\'';
    return {colonna.nome, tipo, colonna.obbligatoria, predefinito};
}

QString Definizione::sql() const
{
    const QString testo = identificatore(nome) + u' ' + tipo;
    if (contatore)
        return testo + u" PRIMARY KEY AUTOINCREMENT"_s;
    return testo + (obbligatoria ? u" NOT NULL"_s : QString())
           + (predefinito.isEmpty() ? QString() : u" DEFAULT ("_s + predefinito + u')');
}

} // namespace Aggiornamento
