/*
 * Works out Easter by whole-number arithmetic, and from it Easter Monday, which festivo adds to
 * the holidays with a fixed date.
 */
#include "platform/values/holidays.h"

QDate pasqua(int anno)
{
    const int aureo = anno % 19;
    const int secolo = anno / 100;
    const int luna = (19 * aureo + secolo - secolo / 4 - (secolo - (secolo + 8) / 25 + 1) / 3 + 15) % 30;
    const int allaDomenica = (32 + 2 * (secolo % 4) + 2 * (anno % 100 / 4) - luna - anno % 4) % 7;
    const int anticipo = (aureo + 11 * luna + 22 * allaDomenica) / 451;
    // For 2025 luna is 23, allaDomenica 6 and anticipo 0: 29 days after 22 March is 20 April.
    return QDate(anno, 3, 22).addDays(luna + allaDomenica - 7 * anticipo);
}

bool festivo(QDate giorno)
{
    static const std::set<std::pair<int, int>> fissi{{1, 1},  {6, 1},  {25, 4}, {1, 5},   {2, 6},
                                                     {15, 8}, {1, 11}, {8, 12}, {25, 12}, {26, 12}};
    const bool sanFrancesco = giorno.day() == 4 && giorno.month() == 10 && giorno.year() >= 2026;
    return fissi.contains({giorno.day(), giorno.month()}) || sanFrancesco || giorno == pasqua(giorno.year()).addDays(1);
}
