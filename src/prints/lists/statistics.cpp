/*
 * Counts people by status, age, sex and seniority for the statistics windows. The first three are
 * grouped queries over a common source, persone, which gives the status the name "stato" whichever
 * register is meant; seniority is added up from the history of each person instead. perCodice
 * places counts by code and conta places them by band of years. Both add to the total as they go,
 * and both rely on labels and counts having the same length.
 */
#include "prints/lists/statistics.h"

#include "registers/common/status/history.h"

using Statistiche::Registro;

namespace {

// Who is, or was, on a register, with the status there as "stato": as the search finds them.
QString persone(Registro registro)
{
    if (registro == Registro::Praticanti)
        return u" FROM (SELECT *, cd_stato_corr AS stato FROM praticante WHERE cd_matr > 0)"_s;
    // Both places marked %1 receive the same column, so people with a blank status on the chosen
    // register are left out.
    return u" FROM (SELECT *, %1 AS stato FROM ragioniere WHERE TRIM(%1) <> '')"_s.arg(
        registro == Registro::Ravi ? u"cd_stato_attuale"_s : u"cd_stato_elenco"_s);
}

// The query gives codes with their counts.
Statistica perCodice(Database &db, const QString &sql, const QStringList &codici, const QStringList &voci)
{
    Statistica statistica{voci, QList<int>(voci.size())};
    for (const Riga &riga : db.righe(sql)) {
        // The query may give "is" and "IS" as separate rows; in upper case they land in the same
        // place and are added up. A code not in the list adds to the total alone.
        if (const qsizetype posto = codici.indexOf(riga.testo(0).toUpper()); posto >= 0)
            statistica.quanti[posto] += riga.intero(1);
        statistica.totale += riga.intero(1);
    }
    return statistica;
}

// Bands of ten years, the first ending with that year; the last has no end.
void conta(Statistica &statistica, qint64 anni, int finePrima, int quanti = 1)
{
    // With a first band ending at 30, age 30 gives 9 / 10 = 0, 31 gives 10 / 10 = 1 and 40 gives
    // 19 / 10 = 1. Age 95 would give 7 and is held at the last band, 5.
    statistica.quanti[std::clamp<qint64>((anni - finePrima + 9) / 10, 0, statistica.voci.size() - 1)] += quanti;
    statistica.totale += quanti;
}

} // namespace

Statistica Statistiche::perStato(Database &db, Registro registro)
{
    // In the table's own order: an index on the status would lead from one end of the register to the other.
    const QString sql = u"SELECT stato, COUNT(*)"_s + persone(registro) + u" GROUP BY +stato"_s;
    // Codes and labels are matched by position, so they must be changed together.
    if (registro != Registro::Praticanti)
        return perCodice(db, sql, {u"IS"_s, u"CA"_s, u"SO"_s}, {u"Iscritti"_s, u"Cancellati"_s, u"Sospesi"_s});
    return perCodice(db, sql, {u"IS"_s, u"CA"_s, u"FP"_s, u"PD"_s, u"IN"_s},
                     {u"Iscritti"_s, u"Cancellati"_s, u"Fine Pratica"_s, u"Sospesi"_s, u"Pratica Interrotta"_s});
}

Statistica Statistiche::perEta(Database &db, Registro registro, QDate oggi)
{
    Statistica statistica{{u"20 e 30 anni"_s, u"31 e 40 anni"_s, u"41 e 50 anni"_s, u"51 e 60 anni"_s,
                           u"61 e 70 anni"_s, u"Oltre 70 anni"_s},
                          QList<int>(6)};
    // Age is the difference between years: someone born in December 1990 counts as 34 throughout
    // 2024. People without a birth date drop out, because a null age fails the comparison, and
    // those under 20 do too, which is why the first band can begin there.
    for (const Riga &riga : db.righe(u"SELECT ? - strftime('%Y', dt_nascita) AS eta, COUNT(*)"_s + persone(registro)
                                         + u" WHERE stato NOT IN ('CA', 'FP') AND eta >= 20 GROUP BY 1"_s,
                                     oggi.year()))
        conta(statistica, riga.intero(0), 30, riga.intero(1));
    return statistica;
}

Statistica Statistiche::perSesso(Database &db, Registro registro)
{
    // The filter lets through just the two codes that have a row, so the total equals their sum.
    return perCodice(db,
                     u"SELECT cd_sesso, COUNT(*)"_s + persone(registro)
                         + u" WHERE stato = 'IS' AND cd_sesso IN ('M', 'F') GROUP BY 1"_s,
                     {u"M"_s, u"F"_s}, {u"Maschi"_s, u"Femmine"_s});
}

Statistica Statistiche::perAnzianita(const Sessione &sessione)
{
    Statistica statistica{{u"Da 1 a 10 anni"_s, u"Da 11 a 20 anni"_s, u"Da 21 a 30 anni"_s, u"Oltre 30 anni"_s},
                          QList<int>(4)};
    for (const Storia &storia : Storia::tutte(sessione)) {
        if (storia.posizione(false).stato != u"IS")
            continue;
        qint64 giorni = 0;
        // Adds up the separate periods, so time spent off the register doesn't count. A period
        // without an end runs to today.
        for (const auto &[dal, al] : storia.periodi(false))
            giorni += dal.daysTo(al.isValid() ? al : storia.oggi());
        // Years of 365 days, rounded down: 4018 days give 11 and fall in the second band. Less
        // than a year gives 0 and goes into the first.
        conta(statistica, giorni / 365, 10);
    }
    return statistica;
}
