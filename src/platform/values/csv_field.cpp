/*
 * Puts an apostrophe before texts that open with =, +, - or @, unless they look like signed
 * numbers.
 */
#include "platform/values/csv_field.h"

QString senzaFormula(const QString &testo)
{
    static const QRegularExpression formula(uR"(^[\s"]*[=+@-])"_s);
    static const QRegularExpression numero(uR"(^\s*[+-][\d\s.,/()€-]*( [\p{L}\d .]*)?$)"_s); // "+39 051 1234 int. 5"
    return formula.match(testo).hasMatch() && !numero.match(testo).hasMatch() ? u'\'' + testo : testo;
}
