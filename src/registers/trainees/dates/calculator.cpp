/*
 * Measures periods in thirty-day months beside real calendar days, adds them and converts them
 * between the two forms by a fixed ratio.
 */
#include "registers/trainees/dates/calculator.h"

#include "platform/values/rounding.h"

using Tirocinio::Durata;

Durata Durata::tra(QDate dal, QDate al)
{
    const int mesi = (al.year() - dal.year()) * 12 + al.month() - dal.month();
    const int giorni = al.day() - dal.day();
    const int effettivi = int(dal.daysTo(al));
    // From 20 January to 5 March, 2 months and -15 days become 1 month and 15 days.
    return giorni < 0 ? Durata{mesi - 1, giorni + 30, effettivi} : Durata{mesi, giorni, effettivi};
}

Durata Durata::operator+(const Durata &altra) const
{
    const int somma = giorni + altra.giorni;
    return {mesi + altra.mesi + somma / 30, somma % 30, effettivi + altra.effettivi};
}

Durata Durata::nellAltraForma(const Edizione &edizione, bool daBiennale) const
{
    const qint64 biennale = 720;
    const qint64 subordinata = edizione.e({u"TESSAVORNE"}) ? 1080 : 1800;
    const auto converti = [&](int quanti) {
        return int(daBiennale ? dividiAlPari(quanti * subordinata, biennale)
                              : dividiAlPari(quanti * biennale, subordinata));
    };
    // At 720 to 1800, 12 biennial months are 360 days and become 900, or 30 months.
    const int totale = converti(mesi * 30 + giorni);
    return {totale / 30, totale % 30, converti(effettivi)};
}
