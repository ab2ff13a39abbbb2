#pragma once

// How a value of the database is shown: in a grid, on paper.
enum class Formato { Testo, Numero, Data, DataOra, Euro, Spunta };

// Null is shown as nothing.
QString testoDi(const QVariant &valore, Formato formato);
// Figures stand under one another.
inline bool aDestra(Formato formato)
{
    return formato == Formato::Numero || formato == Formato::Euro;
}
