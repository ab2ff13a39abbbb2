/*
 * Rounds exact halves to the even neighbour, for quotients, doubles and percentages.
 * percentoAlPari computes in integers and leaves the rounding to cents to dividiAlPari.
 */
#include "platform/values/rounding.h"

#include "platform/values/error.h"

qint64 dividiAlPari(qint64 dividendo, qint64 divisore)
{
    if (divisore == 0)
        throw Errore(u"Divisione per zero."_s);
    const qint64 quoziente = dividendo / divisore;
    const qint64 resto = std::abs(dividendo % divisore);
    const qint64 mancante = std::abs(divisore) - resto;
    if (resto < mancante || (resto == mancante && quoziente % 2 == 0))
        return quoziente;
    // 5 / 2 has returned the even 2 above; 7 / 2 goes from 3 to 4. The operands give the
    // direction, since the quotient may be 0: -3 / 4 becomes -1.
    return quoziente + ((dividendo < 0) == (divisore < 0) ? 1 : -1);
}

qint64 arrotondaAlPari(double valore)
{
    // A half that binary fractions just miss (1,015 × 100) is a half.
    constexpr double precisione = 1e7;
    return qint64(std::nearbyint(std::round(valore * precisione) / precisione));
}

Euro percentoAlPari(Euro importo, double percento, int parti, int su)
{
    constexpr qint64 decimali = 10000;
    qint64 prodotto = 0;
    // The limit on percento keeps its scaled value within 64 bits. 100 euro at 2.5 for 30 days of
    // 365: 7500000000 / 365000000 is about 20.55, so 21 cents.
    if (std::abs(percento) > 1e9 || qMulOverflow(importo.centesimi(), qRound64(percento * decimali), &prodotto)
        || qMulOverflow(prodotto, qint64(parti), &prodotto))
        throw Errore(u"L'importo è troppo grande."_s);
    return Euro::daCentesimi(dividiAlPari(prodotto, 100 * decimali * su));
}
