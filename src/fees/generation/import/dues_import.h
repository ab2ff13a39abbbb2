#pragma once

#include "fees/common/dues.h"

// Members' dues from a CSV file that was prepared elsewhere, one on each line.
namespace Quote {

struct Contributo
{
    int cdMatr = 0;
    QString codiceFiscale;
    QString nome;
    int anno = 0;
    QDate scadenza;
    QString causale;
    Euro importo;
    std::optional<Euro> nazionale; // nothing when the file has no such column
    QStringList errori; // a line with any is never written
};

// Reads and checks every line. Asks about a column that it doesn't know; refuses a file that is not of this kind.
std::vector<Contributo> LeggiFileContributi(const Sessione &sessione, const QString &percorso);

// How many lines repeat a stored due, or an earlier line, in member, year, due date and amount.
int contaDoppi(Database &db, const std::vector<Contributo> &contributi);

// Writes the lines without errors, all or none, and counts them. Refuses when there are more repetitions by now than
// the user has accepted.
int GeneraContributi(const Sessione &sessione, const std::vector<Contributo> &contributi, const QString &tipoPagamento,
                     const QString &tipoVersamento, int doppiAccettati);

} // namespace Quote
