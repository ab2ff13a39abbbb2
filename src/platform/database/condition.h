#pragma once

// A piece of SQL with the values that belong to its question marks, so that the two never part.
struct Condizione
{
    QString testo;
    QVariantList valori;

    Condizione &operator+=(const Condizione &altra)
    {
        testo += altra.testo;
        valori += altra.valori;
        return *this;
    }
    friend Condizione operator+(Condizione a, const Condizione &b) { return a += b; }
    bool vuota() const { return testo.isEmpty(); }
};

// " AND (a) AND (b)": conditions to append to a WHERE that has one already; empty ones fall out.
inline Condizione eAnche(const Condizione &condizione)
{
    return condizione.vuota() ? Condizione{} : Condizione{u" AND ("_s + condizione.testo + u')', condizione.valori};
}

// A name that comes from data, safe inside SQL.
inline QString identificatore(QString nome)
{
    return u'"' + nome.replace(u'"', u"\"\""_s) + u'"';
}

// Searches that take typed text literally: "%" and "_" are only characters.
QString testoPerLike(QString testo);
Condizione iniziaCon(const QString &colonna, const QString &testo);
Condizione contiene(const QString &colonna, const QString &testo);
Condizione finisceCon(const QString &colonna, const QString &testo);
// "colonna IN (?,?,?)"
Condizione traValori(const QString &colonna, const QVariantList &valori);
// "colonna >= ? AND colonna <= ?"; a missing day is no limit, none at all only asks for a date.
Condizione traDate(const QString &colonna, QDate dal, QDate al);
// Any number of values as one parameter: "... IN (SELECT value FROM json_each(?))".
QString comeElenco(const QVariantList &valori);
