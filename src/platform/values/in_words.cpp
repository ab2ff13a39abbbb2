/*
 * Spells whole numbers and amounts in Italian. inLettere deals with the sign, zero and the final
 * accent and leaves the rest to senzaZero, which splits off thousands, millions and milliards and
 * calls itself for what remains below a million or a milliard. A part that is zero gives an empty
 * text, so round numbers get no tail.
 */
#include "platform/values/in_words.h"

namespace {

const std::array<QString, 20> finoAVenti{
    u""_s,         u"uno"_s,    u"due"_s,         u"tre"_s,      u"quattro"_s,
    u"cinque"_s,   u"sei"_s,    u"sette"_s,       u"otto"_s,     u"nove"_s,
    u"dieci"_s,    u"undici"_s, u"dodici"_s,      u"tredici"_s,  u"quattordici"_s,
    u"quindici"_s, u"sedici"_s, u"diciassette"_s, u"diciotto"_s, u"diciannove"_s,
};
const std::array<QString, 10> decine{u""_s,          u""_s,         u"venti"_s,    u"trenta"_s,  u"quaranta"_s,
                                     u"cinquanta"_s, u"sessanta"_s, u"settanta"_s, u"ottanta"_s, u"novanta"_s};

QString sottoCento(int numero)
{
    if (numero < 20)
        return finoAVenti[size_t(numero)];
    QString decina = decine[size_t(numero / 10)];
    const int unita = numero % 10;
    if (unita == 1 || unita == 8) // ventuno, ventotto
        decina.chop(1);
    return decina + finoAVenti[size_t(unita)];
}

QString sottoMille(int numero)
{
    if (numero < 100)
        return sottoCento(numero);
    const int centinaia = numero / 100;
    const QString resto = sottoCento(numero % 100);
    QString risultato = centinaia == 1 ? u"cento"_s : finoAVenti[size_t(centinaia)] + u"cento"_s;
    if (resto.startsWith(u"ott")) // centotto, centottanta
        risultato.chop(1);
    return risultato + resto;
}

// "un milione", "tre milioni", with a blank before what follows.
QString conNome(qint64 quanti, const QString &singolare, const QString &plurale, const QString &resto)
{
    // The count goes through inLettere and gets an accent of its own: 23 million is "ventitré
    // milioni".
    const QString testa = quanti == 1 ? u"un "_s + singolare : inLettere(quanti) + u' ' + plurale;
    return resto.isEmpty() ? testa : testa + u' ' + resto;
}

QString senzaZero(qint64 numero)
{
    if (numero < 1000)
        return sottoMille(int(numero));
    if (numero < 1'000'000) {
        const qint64 migliaia = numero / 1000;
        // sottoMille sets no accent, so 23000 is "ventitremila". 1821 is "mille" and
        // "ottocentoventuno".
        return (migliaia == 1 ? u"mille"_s : sottoMille(int(migliaia)) + u"mila"_s) + sottoMille(int(numero % 1000));
    }
    if (numero < 1'000'000'000)
        return conNome(numero / 1'000'000, u"milione"_s, u"milioni"_s, senzaZero(numero % 1'000'000));
    return conNome(numero / 1'000'000'000, u"miliardo"_s, u"miliardi"_s, senzaZero(numero % 1'000'000'000));
}

} // namespace

QString inLettere(qint64 numero)
{
    if (numero < 0)
        return u"meno "_s + inLettere(-numero);
    if (numero == 0)
        return u"zero"_s;
    // The accent waits until the whole text stands, since only its last word counts: 1000003 is
    // "un milione tre", where "tre" is a word of its own and keeps its plain e.
    QString lettere = senzaZero(numero);
    // ventitré, centotré; but tre alone
    if (lettere.endsWith(u"tre") && lettere.section(u' ', -1).size() > 3)
        lettere.replace(lettere.size() - 1, 1, u'é');
    return lettere;
}

QString inLettere(Euro importo, bool conCentesimi)
{
    const qint64 centesimi = std::abs(importo.centesimi());
    // Taken from the whole amount, because the euros alone would lose it below one: -50 cents is
    // "meno zero/50". Cents take two digits, so 5 is "/05".
    const QString segno = importo.centesimi() < 0 ? u"meno "_s : QString();
    const QString euro = segno + inLettere(centesimi / 100);
    return conCentesimi ? euro + u"/%1"_s.arg(centesimi % 100, 2, 10, QChar(u'0')) : euro;
}
