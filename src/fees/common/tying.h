#pragma once

#include "fees/common/dues.h"

// Which dues a payment pays.
namespace Quote {

// Derives it from scratch for these people's year, so that it is the same in whatever order dues and payments came.
// What somebody, or a bank's file, meant for a due and was paid in time for it pays that one first, up to what it asks.
// Then all that is left pays, by its day, the due that it was meant for and the others by theirs, late fees last; but
// what is just the amount of one of them, or just what is open of it, pays that one, unless it is enough for an earlier
// one. Where a due comes out late by this that isn't when each euro goes by its day, they go by their days. Money given
// back is taken off what was paid last.
//
// A payment has a row for each due that it pays, and one, tied to none, for what no due takes. Whoever adds, changes or
// removes dues or payments calls it before he commits. Returns whose rows have changed.
QVariantList abbinaVersamenti(Database &db, QStringView classe, int anno, const QVariantList &chiavi);

// For who records many payments in one go. Most payers have paid nothing else for that year, and only what their dues
// still ask: there nothing can move, and nobody looks.
class PagamentiInsieme
{
public:
    explicit PagamentiInsieme(Database &db) : m_db(db) { }
    void aggiungi(const Versamento &versamento, bool entroIlDovuto); // each that will be written
    void cercaAltri(); // then, before the first is written: the file's pages are asked for once
    void abbina() const; // before the commit

private:
    struct Anno
    {
        QHash<int, QDate> giorni = {}; // of the payment, by the payer's key
        QVariantList daAbbinare = {};
    };

    Database &m_db;
    QSet<qint64> m_dovute;
    std::map<std::pair<QString, int>, Anno> m_anni; // by class and year
};

// What somebody means who enters such a payment on this due: none where it is the next to be paid, as which one that is
// depends on what was entered before. Less than it asks is meant for it where it would pay another.
qint64 dovutaScelta(Database &db, qint64 dovuta, Euro importo);

} // namespace Quote
