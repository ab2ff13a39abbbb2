#pragma once

#include "platform/values/euro.h"

// The first sheet of a file that another program wrote, with its heading row. Cells are texts, numbers (double), dates,
// date-times, booleans or Null.
class Foglio
{
public:
    // .xls, .xlsx or .csv, told apart by what is in them. Throws with the name of the file.
    enum PrimaRiga { ConIntestazione, SenzaIntestazione };
    static Foglio leggi(const QString &percorso, PrimaRiga prima = ConIntestazione);

    QStringList colonne; // the headings as they stand
    std::vector<QVariantList> righe; // those that aren't empty
    std::vector<int> numeri; // of each, as a spreadsheet counts them

    // The column of that heading, without regard to case and blanks; -1 when there is none.
    int colonna(QStringView nome) const;

    // A cell as text ("1234,5", "31/12/2025"), number, day or amount, however it was typed.
    QString testo(size_t riga, int colonna) const;
    std::optional<double> numero(size_t riga, int colonna) const;
    QDate data(size_t riga, int colonna) const;
    std::optional<Euro> euro(size_t riga, int colonna) const;

private:
    QVariant cella(size_t riga, int colonna) const;
};

// The sheets of an .xls file; none when it is something else.
QStringList nomiFogli(const QString &percorso);
