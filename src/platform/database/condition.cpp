/*
 * Builds pieces of SQL in which the searched values stay behind question marks, and packs lists of
 * values into one JSON text. The text searches share testoPerLike() and differ in where they put
 * their own "%". Column names go into the SQL as they are, so they must come from the code or be
 * quoted already.
 */
#include "platform/database/condition.h"

#include "platform/values/euro.h"

#include <QJsonArray>
#include <QJsonDocument>

QString testoPerLike(QString testo)
{
    // The backslash comes first, or it would double those put before "%" and "_". "5%" becomes
    // "5\%", which only works together with ESCAPE.
    return testo.replace(u'\\', u"\\\\"_s).replace(u'%', u"\\%"_s).replace(u'_', u"\\_"_s);
}

Condizione iniziaCon(const QString &colonna, const QString &testo)
{
    const Condizione simile{colonna + u" LIKE ? ESCAPE '\\'"_s, {testoPerLike(testo) + u'%'}};
    // By LIKE alone the engine reads every row: the letters that come first also give it a range of the index.
    static const QRegularExpression lettere(u"^[A-Za-z][ -~]*"_s);
    // Only the plain ASCII start counts, as NOCASE folds no other letters: "Nicolò" gives the
    // range from "nicol" up to "nicom". Small letters are needed too: after "Z" comes "[", which
    // sorts before "z". LIKE still decides on the rest.
    const QString inizio = lettere.match(testo).captured().toLower();
    if (inizio.isEmpty())
        return simile;
    const QString fine = inizio.chopped(1) + QChar(inizio.back().unicode() + 1);
    return {u"(%1 AND %2 COLLATE NOCASE >= ? AND %2 COLLATE NOCASE < ?)"_s.arg(simile.testo, colonna),
            simile.valori + QVariantList{inizio, fine}};
}

Condizione contiene(const QString &colonna, const QString &testo)
{
    return {colonna + u" LIKE ? ESCAPE '\\'"_s, {u'%' + testoPerLike(testo) + u'%'}};
}

Condizione finisceCon(const QString &colonna, const QString &testo)
{
    return {colonna + u" LIKE ? ESCAPE '\\'"_s, {u'%' + testoPerLike(testo)}};
}

Condizione traValori(const QString &colonna, const QVariantList &valori)
{
    // Without values nothing matches; the line below would leave a question mark with no value.
    if (valori.isEmpty())
        return {u"0"_s, {}};
    return {colonna + u" IN (?"_s + u",?"_s.repeated(valori.size() - 1) + u')', valori};
}

Condizione traDate(const QString &colonna, QDate dal, QDate al)
{
    // From 1 to 31 March 2024 this asks for >= 2024-03-01 and < 2024-04-01, so 31 March at 17:20
    // still counts.
    Condizione tra{colonna + u" IS NOT NULL"_s, {}};
    if (dal.isValid())
        tra += {u" AND %1 >= ?"_s.arg(colonna), {dal}};
    if (al.isValid())
        tra += {u" AND %1 < ?"_s.arg(colonna), {al.addDays(1)}}; // a time of day may follow the date
    return tra;
}

// Qt would turn an amount into null.
static QJsonArray inJson(const QVariantList &valori)
{
    QJsonArray elenco;
    for (const QVariant &valore : valori) {
        // Lists may be nested: 1 and a list of 2 and 3 give [1,[2,3]].
        if (valore.typeId() == QMetaType::QVariantList)
            elenco.append(inJson(valore.toList()));
        else if (valore.typeId() == qMetaTypeId<Euro>())
            elenco.append(valore.value<Euro>().centesimi());
        else
            elenco.append(QJsonValue::fromVariant(valore));
    }
    return elenco;
}

QString comeElenco(const QVariantList &valori)
{
    return QString::fromUtf8(QJsonDocument(inJson(valori)).toJson(QJsonDocument::Compact));
}
