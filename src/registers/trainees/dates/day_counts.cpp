/*
 * Holds the nominal length of a traineeship for some editions and the day arithmetic used to place
 * its end. A length of 0 means that none is known for that edition or kind. The commercial
 * functions treat every month as thirty days, while the festivity check works on the real
 * calendar.
 */
#include "registers/trainees/dates/day_counts.h"

#include "platform/values/format.h"
#include "platform/values/holidays.h"

namespace {

struct Durata
{
    QStringView edizione;
    double studio;
    double azienda;
    double sezioneB;
};

constexpr Durata durate[]{{u"LUMERADO", 1.5, 1.5, 0}, {u"TESSAVORNE", 1.5, 1.5, 0}, {u"KELVANTO", 3, 3, 1},
                          {u"DORVALIS", 1.5, 1.5, 1}, {u"MERIDANT", 1.5, 1.5, 0},   {u"SOLVARIS", 1, 1, 0}};

QDate nelMese(QDate mese, int giorno)
{
    // Asked for day 30 in February 2025, it gives the 28th.
    return {mese.year(), mese.month(), std::min(giorno, mese.daysInMonth())};
}

} // namespace

double Tirocinio::FattorePrat(const Edizione &edizione, QStringView tipo, bool proprio)
{
    const auto durata = std::ranges::find(durate, QStringView(edizione.codice), &Durata::edizione);
    if (durata == std::end(durate))
        return 0;
    if (tipo == u"P" || tipo == u" ")
        return proprio ? durata->studio : durata->azienda;
    if (tipo == u"A")
        return proprio ? durata->azienda : durata->studio;
    return tipo == u"B" && proprio ? durata->sezioneB : 0;
}

QString Tirocinio::VerificaFestivo(QDate giorno)
{
    if (giorno.dayOfWeek() == Qt::Sunday)
        return testoData(giorno) + u" - Domenica"_s;
    return giorno.isValid() && festivo(giorno) ? testoData(giorno) + u" - Festività"_s : QString();
}

int Tirocinio::GiorniCommerciali(QDate dal, QDate al)
{
    return 30 * ((al.year() - dal.year()) * 12 + al.month() - dal.month()) + al.day() - dal.day();
}

QDate Tirocinio::AggiungiGiorniCommerciali(int giorni, QDate data)
{
    const QDate spostata = data.addMonths(giorni / 30);
    const int resto = giorni % 30;
    const int giorno = spostata.day() + resto;
    // Whole months have already been moved, so only a remainder within the thirty days can be
    // added directly. 45 days from 20 January make 20 February plus 15, that is day 35, hence 5
    // March. Going back, -45 from 10 March gives day -5, hence 25 January.
    if (resto == 0 || (giorno >= 1 && giorno <= 30))
        return spostata.addDays(resto);
    return giorno > 30 ? nelMese(spostata.addMonths(1), giorno - 30) : nelMese(spostata.addMonths(-1), giorno + 30);
}
