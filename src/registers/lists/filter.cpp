/*
 * Turns the conditions a user put on a grid column into SQL with bound values, and into a readable
 * description. SqlSyntax skips incomplete conditions and hands the others to condizione, which
 * picks the SQL form by operator and converts the typed value by field type. A date or an amount
 * that cannot be read is refused with a message quoting what was typed.
 */
#include "registers/lists/filter.h"

#include "platform/values/euro.h"
#include "platform/values/format.h"
#include "platform/values/refusal.h"

namespace {

// The order matters: condizione switches on the position in this list.
const QStringList operatoriTesto{u"Uguale a"_s,    u"Contiene"_s,    u"Inizia con"_s,
                                 u"Finisce con"_s, u"Maggiore di"_s, u"Minore di"_s};
const QStringList operatoriValore{u"="_s, u">="_s, u"<="_s};
const QStringList valoriSiNo{u"Si"_s, u"No"_s};

bool completa(const claFiltro &filtro)
{
    // Si and No say everything by themselves, so they need no value.
    return !filtro.Operatore.isEmpty() && (valoriSiNo.contains(filtro.Operatore) || !filtro.Valore.isEmpty());
}

// A typed date; five digits count the days since 30/12/1899, as older dates of the register do.
QDate giorno(const QString &valore)
{
    static const QRegularExpression numeroDiGiorni(uR"(^[1-9]\d{4}$)"_s);
    // 36526, for example, becomes 01/01/2000. Anything other than five digits without a leading
    // zero is read as a written date.
    const QDate data =
        valore.contains(numeroDiGiorni) ? QDate(1899, 12, 30).addDays(valore.toInt()) : dataDaTesto(valore);
    esigi(data.isValid(), u"Nel filtro, \"%1\" non è una data valida!"_s.arg(valore));
    return data;
}

Euro importo(const QString &valore)
{
    const auto letto = Euro::daTesto(valore);
    esigi(letto.has_value(), u"Nel filtro, \"%1\" non è un importo valido!"_s.arg(valore));
    return *letto;
}

QVariant valoreDi(const claFiltro &filtro, TipoCampo tipo)
{
    switch (tipo) {
    case TipoCampo::Data: return giorno(filtro.Valore);
    case TipoCampo::Euro: return QVariant::fromValue(importo(filtro.Valore));
    case TipoCampo::Numero: return QString(filtro.Valore).replace(u',', u'.').toDouble();
    case TipoCampo::Testo:
    case TipoCampo::Logico: break;
    }
    return filtro.Valore;
}

Condizione condizione(const QString &nome, const claFiltro &filtro, TipoCampo tipo)
{
    const auto testo = [&](const QString &segno) {
        return Condizione{nome + u" COLLATE NOCASE "_s + segno + u" ?"_s, {filtro.Valore}};
    };
    switch (operatoriTesto.indexOf(filtro.Operatore)) {
    case 0: return testo(u"="_s);
    case 1: return contiene(nome, filtro.Valore);
    case 2: return iniziaCon(nome, filtro.Valore);
    case 3: return finisceCon(nome, filtro.Valore);
    case 4: return testo(u">"_s);
    case 5: return testo(u"<"_s);
    default: break;
    }
    // No is tested as equal to zero, so a NULL column matches neither Si nor No.
    if (const qsizetype scelto = valoriSiNo.indexOf(filtro.Operatore); scelto >= 0)
        return {nome + (scelto == 0 ? u" <> 0"_s : u" = 0"_s), {}};
    const qsizetype segno = operatoriValore.indexOf(filtro.Operatore);
    // An operator found in none of the lists is treated as "=".
    return {nome + u' ' + operatoriValore.value(segno, u"="_s) + u" ?"_s, {valoreDi(filtro, tipo)}};
}

} // namespace

QStringList claCampo::operatori() const
{
    // Coded values are compared as values, even when the field's type is text.
    if (!ValueList.isEmpty())
        return operatoriValore;
    switch (tipo) {
    case TipoCampo::Testo: return operatoriTesto;
    case TipoCampo::Logico: return valoriSiNo;
    default: return operatoriValore;
    }
}

Condizione claCampo::SqlSyntax() const
{
    Condizione gruppo;
    for (const claFiltro &filtro : Filtri) {
        if (!completa(filtro))
            continue;
        // The first complete condition's own joiner goes before the bracket and ties the group to
        // what precedes it, as in " AND (Nome >= ? OR Nome <= ?)". The later joiners stay inside
        // the bracket.
        gruppo.testo += (filtro.Bool ? u" AND "_s : u" OR "_s) + (gruppo.vuota() ? u"("_s : QString());
        gruppo += condizione(Nome, filtro, tipo);
    }
    if (!gruppo.vuota())
        gruppo.testo += u')';
    return gruppo;
}

QString claCampo::DescrizioneFiltri() const
{
    QString testo;
    // Incomplete conditions are listed here too, unlike in SqlSyntax.
    for (const claFiltro &filtro : Filtri)
        testo += filtro.Operatore + (tipo == TipoCampo::Logico ? u" - "_s : u" ["_s + filtro.Valore + u"] - "_s);
    return testo;
}
