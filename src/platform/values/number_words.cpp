/*
 * Spells a whole number in Italian, its parts joined without blanks. inLettere goes from milliards
 * down to thousands, takes each order out of the number and spells its count by calling itself;
 * sottoMille does the last three digits.
 */
#include "platform/values/number_words.h"

namespace {

QString sottoMille(int numero)
{
    // The blank in front makes entry 0 empty, so that index and number agree. Two of them do the
    // same for decine, where "venti" is entry 2.
    static const QStringList unita = u" uno due tre quattro cinque sei sette otto nove dieci undici dodici tredici "
                                     "quattordici quindici sedici diciassette diciotto diciannove"_s.split(u' ');
    static const QStringList decine =
        u"  venti trenta quaranta cinquanta sessanta settanta ottanta novanta"_s.split(u' ');
    QString parole;
    if (const int cento = numero / 100; cento > 0) {
        parole = (cento > 1 ? unita[cento] : QString()) + u"cento"_s;
        if (numero % 100 / 10 == 8) // centottanta
            parole.chop(1);
    }
    const int resto = numero % 100;
    if (resto < 20)
        return parole + unita[resto];
    const int uno = resto % 10;
    QString decina = decine[resto / 10];
    if (uno == 1 || uno == 8) // ventuno, ventotto
        decina.chop(1);
    return parole + decina + (uno == 3 ? u"tré"_s : unita[uno]);
}

} // namespace

QString inLettere(qint64 numero)
{
    if (numero < 0)
        return u"meno "_s + inLettere(-numero);
    if (numero == 0)
        return u"zero"_s;
    const struct
    {
        qint64 valore;
        QString uno;
        QString molti;
    } ordini[]{{1'000'000'000, u"unmiliardo"_s, u"miliardi"_s},
               {1'000'000, u"unmilione"_s, u"milioni"_s},
               {1000, u"mille"_s, u"mila"_s}};
    QString parole;
    for (const auto &[valore, uno, molti] : ordini) {
        const qint64 quanti = numero / valore;
        // 1234 gives "mille" and leaves 234; 2000000 gives "duemilioni" and leaves 0, which adds
        // nothing.
        numero %= valore;
        if (quanti > 0)
            parole += quanti == 1 ? uno : inLettere(quanti) + molti;
    }
    return parole + (numero > 0 ? sottoMille(int(numero)) : QString());
}
