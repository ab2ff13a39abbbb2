/*
 * Reduces text to capitals without accents, so that names typed in different ways can be compared;
 * nomeDiLuogo also drops punctuation and surplus blanks.
 */
#include "platform/values/plain_letters.h"

QString senzaAccenti(const QString &testo)
{
    // Letters that Unicode does not take apart into a base and a mark.
    static const QHash<QChar, QString> intere{{u'Đ', u"D"_s}, {u'Ð', u"D"_s},  {u'Ł', u"L"_s},  {u'Ø', u"O"_s},
                                              {u'Ħ', u"H"_s}, {u'Æ', u"AE"_s}, {u'Œ', u"OE"_s}, {u'Þ', u"TH"_s}};
    QString risultato;
    risultato.reserve(testo.size());
    // Form D splits "ì" into a letter and a mark, which the loop drops. Capitals come before the
    // lookup, as intere has only those.
    for (const QChar c : testo.normalized(QString::NormalizationForm_D).toUpper()) {
        if (c.unicode() < 0x80)
            risultato += c;
        else if (!c.isMark())
            risultato += intere.value(c, c);
    }
    return risultato;
}

QString nomeDiLuogo(const QString &nome)
{
    QString risultato = senzaAccenti(nome);
    // "Sant' Agata" and "SANT'AGATA" both end as SANT AGATA once simplified has merged the blanks.
    std::ranges::replace_if(
        risultato, [](QChar c) { return !c.isLetterOrNumber(); }, u' ');
    return std::move(risultato).simplified();
}
