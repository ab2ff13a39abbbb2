/*
 * Makes column descriptions and the SQL fragments they are built from. The factories set name,
 * type and expression; da(), conSpunte() and poi() return changed copies, so calls can be chained
 * and a shared column is never altered.
 */
#include "exchange/unload/columns.h"

#include "prints/data/print_query.h"

namespace Scarico {

// Replaces the whole origin and also the way of collecting, which falls back to the last row
// unless another is given.
Dato Dato::da(const Origine &altra, Raccolta come) const
{
    Dato dato = *this;
    dato.origine = altra;
    dato.raccolta = come;
    return dato;
}

Dato Dato::conSpunte(QStringView espressione) const
{
    Dato dato = *this;
    dato.spunte = espressione.toString();
    return dato;
}

Dato Dato::poi(const Ritocco &finale) const
{
    Dato dato = *this;
    dato.ritocco = finale;
    return dato;
}

Dato testo(QStringView nome, QStringView valore)
{
    return {nome.toString(), Tipo::Testo, valore.toString()};
}

Dato intero(QStringView nome, QStringView valore)
{
    return {nome.toString(), Tipo::Intero, valore.toString()};
}

Dato data(QStringView nome, QStringView valore)
{
    return {nome.toString(), Tipo::Data, valore.toString()};
}

Dato spunta(QStringView nome, QStringView valore)
{
    // A Null counts as false and gives 0.
    return {nome.toString(), Tipo::Spunta, u"iif(%1, 1, 0)"_s.arg(valore)};
}

Dato siNo(QStringView nome, QStringView condizione)
{
    return testo(nome, u"iif(%1, 'Si', 'No')"_s.arg(condizione));
}

Dato dataScritta(QStringView nome, QStringView valore)
{
    return testo(nome, Espressioni::giorno(valore));
}

Dato elenco(QStringView nome, const Origine &origine, QStringView voce, QStringView separatore)
{
    // The separator is set last, on the copy that da() returns.
    Dato dato = testo(nome, voce).da(origine, Dato::Elenco);
    dato.separatore = separatore.toString();
    return dato;
}

QString oVuoto(QStringView valore)
{
    return u"COALESCE(%1, '')"_s.arg(valore);
}

QString conEtichetta(QStringView prima, QStringView valore, QStringView dopo)
{
    using Espressioni::letterale;
    // NULLIF makes an empty value Null, the Null swallows both labels, and COALESCE turns the
    // result into an empty text. "Data: " with no value gives nothing, not a bare label.
    return oVuoto(u"%1 || NULLIF(%2, '') || %3"_s.arg(letterale(prima), valore, letterale(dopo)));
}

QString descrizione(QStringView codice, QStringView tabella, QStringView chiave, QStringView colonna)
{
    // An unqualified code that shares its name with a column of the table would refer to k, not to
    // the outer row, so such codes need their alias.
    return u"(SELECT k.%1 FROM %2 k WHERE k.%3 = %4)"_s.arg(colonna, tabella, chiave, codice);
}

QString descrizioneOCodice(QStringView codice, QStringView tabella, QStringView chiave, QStringView colonna)
{
    // The cast lets a numeric code stand in for a description as text. The result is Null only
    // when the code is Null too.
    return u"COALESCE(%1, CAST(%2 AS TEXT))"_s.arg(descrizione(codice, tabella, chiave, colonna), codice);
}

} // namespace Scarico
