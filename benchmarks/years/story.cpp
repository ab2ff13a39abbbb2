/*
 * Writes a deed as one line of text and reads it back, which gives the same deed only while its
 * words are not empty and hold no space.
 */
#include "story.h"

namespace Anni {

QString Fatto::riga() const
{
    QStringList parole{iso(giorno), cosa, chi};
    for (const auto &[nome, valore] : con.asKeyValueRange())
        parole << nome + u'=' + valore;
    return parole.join(u' ');
}

Fatto Fatto::leggi(const QString &riga)
{
    const QStringList parole = riga.split(u' ', Qt::SkipEmptyParts);
    Fatto fatto{QDate::fromString(parole.value(0), Qt::ISODate), parole.value(1), parole.value(2, u"-"_s)};
    for (const QString &parola : parole.mid(3))
        fatto.con[parola.section(u'=', 0, 0)] = parola.section(u'=', 1);
    return fatto;
}

} // namespace Anni
