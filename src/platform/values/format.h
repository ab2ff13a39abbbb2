#pragma once

// How a value of the database is shown: in a grid, on paper.
enum class Formato { Testo, Numero, Data, DataOra, Euro, Spunta };

// Null is shown as nothing.
QString testoDi(const QVariant &valore, Formato formato);
// "31/12/2025"; nothing for no day.
inline QString testoData(QDate giorno)
{
    return giorno.toString(u"dd/MM/yyyy"_s);
}
// Figures stand under one another.
inline bool aDestra(Formato formato)
{
    return formato == Formato::Numero || formato == Formato::Euro;
}

// What people type for a day: "1/2/2024", "1.2.24", "010224". Invalid when it is none.
QDate dataDaTesto(const QString &testo);
