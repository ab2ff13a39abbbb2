/*
 * Turns a print query kept as fields, joins and condition into SQL, for everybody, for one person
 * or as a stored view. The expression helpers only put together text that SQLite evaluates later:
 * their arguments are SQL, except separators and literal texts, which are quoted here.
 */
#include "prints/data/print_query.h"

#include "prints/data/print_data.h"

QString QueryStampa::sql() const
{
    QStringList colonne;
    for (const CampoStampa &campo : campi)
        colonne << campo.valore + u" AS "_s + identificatore(campo.nome);
    return u"SELECT "_s + colonne.join(u", "_s) + u" FROM "_s + da + u" WHERE "_s + dove;
}

Condizione QueryStampa::di(int cdMatr) const
{
    // Relies on the key being the first field and on sql() ending in a WHERE. A condition with OR
    // at its top level needs brackets of its own, since AND binds tighter.
    return {sql() + u" AND "_s + campi.front().valore + u" = ?"_s, {cdMatr}};
}

std::optional<Record> QueryStampa::riga(Database &db, int cdMatr) const
{
    const Condizione sua = di(cdMatr);
    return db.primaRiga(sua.testo, sua.valori);
}

void QueryStampa::registra(Database &db) const
{
    Stampe::CreaLocalQueryDef(db, sql(), nome);
}

QString Espressioni::giorno(QStringView data)
{
    return u"strftime('%d/%m/%Y', %1)"_s.arg(data);
}

QString Espressioni::giornoConMese(QStringView data)
{
    // Month 03 gives 3 * 3 - 2 = 7, and the three letters from the seventh on are mar.
    return u"strftime('%d-', %1) || substr('genfebmaraprmaggiulugagosetottnovdic', strftime('%m', %1) * 3 - 2, 3) "
           "|| strftime('-%Y', %1)"_s.arg(data);
}

QString Espressioni::anno(QStringView data)
{
    return u"COALESCE(strftime('%Y', %1), '')"_s.arg(data);
}

QString Espressioni::dataInTesto(QStringView testo)
{
    return u"CASE WHEN %1 LIKE '____-__-__%' THEN date(%1) WHEN %1 GLOB "
           u"'[0-3][0-9][/.-][01][0-9][/.-][12][0-9][0-9][0-9]' "
           "THEN date(substr(%1, 7) || '-' || substr(%1, 4, 2) || '-' || substr(%1, 1, 2)) END"_s.arg(testo);
}

QString Espressioni::unite(const QStringList &parti, QStringView separatore)
{
    // Each part brings its separator in front and vanishes with it when Null or empty. With " - "
    // the parts A and B give " - A - B", and substr from character 4 leaves "A - B".
    QStringList precedute;
    for (const QString &parte : parti)
        precedute << u"COALESCE(%1 || NULLIF(%2, ''), '')"_s.arg(letterale(separatore), parte);
    return u"NULLIF(substr(%1, %2), '')"_s.arg(precedute.join(u" || "_s), QString::number(separatore.size() + 1));
}

QString Espressioni::recapito(QStringView via, QStringView cap, QStringView comune, QStringView provincia)
{
    // Without a provincia the bracketed part is Null as a whole, so no empty brackets are left.
    const QString luogo =
        unite({cap.toString(), comune.toString(), u"'(' || NULLIF(%1, '') || ')'"_s.arg(provincia)}, u" ");
    return unite({via.toString(), luogo}, u" - ");
}

QString Espressioni::elenco(QStringView sql, QStringView separatore)
{
    return u"(SELECT group_concat(voce, %1) FROM (%2))"_s.arg(letterale(separatore), sql);
}

QString Espressioni::perCodice(QStringView codice, const QStringList &testi, int primo)
{
    QString casi;
    for (const QString &testo : testi)
        casi += u" WHEN %1 THEN %2"_s.arg(QString::number(primo++), letterale(testo));
    return u"CASE %1%2 END"_s.arg(codice, casi);
}

QString Espressioni::letterale(QStringView testo)
{
    return u'\'' + testo.toString().replace(u'\'', u"''"_s) + u'\'';
}
