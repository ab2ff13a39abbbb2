#pragma once

#include "platform/values/euro.h"

// Italian numerals: 1821 is "milleottocentoventuno".
QString inLettere(qint64 numero);
// "centoventi/50"; without the cents "centoventi".
QString inLettere(Euro importo, bool conCentesimi = true);
