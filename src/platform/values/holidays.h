#pragma once

// Easter Sunday of the Gregorian calendar.
QDate pasqua(int anno);
// A national holiday, whatever day of the week it falls on.
bool festivo(QDate giorno);
