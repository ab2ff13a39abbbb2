#include "platform/values/euro.h"

std::optional<Euro> Euro::daTesto(QStringView testo)
{
    QString cifre;
    for (const QChar c : testo) {
        if (!c.isSpace() && c != u'€')
            cifre += c;
    }
    // The last separator is the decimal one; a lone point before three digits separates thousands.
    const qsizetype virgola = cifre.lastIndexOf(u',');
    const qsizetype punto = cifre.lastIndexOf(u'.');
    if (virgola >= 0 && virgola > punto) {
        cifre.remove(u'.').replace(u',', u'.');
    } else {
        cifre.remove(u',');
        if (cifre.count(u'.') > 1 || (cifre.contains(u'.') && cifre.size() - cifre.indexOf(u'.') == 4))
            cifre.remove(u'.');
    }
    static const QRegularExpression forma(u"^[+-]?\\d{1,13}(\\.\\d*)?$"_s);
    if (!forma.match(cifre).hasMatch())
        return std::nullopt;
    return arrotonda(cifre.toDouble());
}

QString Euro::testo() const
{
    static const QLocale italiano(QLocale::Italian, QLocale::Italy);
    const qint64 valore = std::abs(m_centesimi);
    const QString cifre = italiano.toString(valore / 100);
    return (m_centesimi < 0 ? u"-"_s : QString()) + cifre + u','
           + QString::number(valore % 100).rightJustified(2, u'0');
}

QString Euro::testoNeutro() const
{
    const qint64 valore = std::abs(m_centesimi);
    return (m_centesimi < 0 ? u"-"_s : QString()) + QString::number(valore / 100) + u'.'
           + QString::number(valore % 100).rightJustified(2, u'0');
}

std::vector<Euro> Euro::dividi(int parti) const
{
    std::vector<Euro> risultato;
    qint64 resto = m_centesimi;
    for (int mancanti = parti; mancanti > 0; --mancanti) {
        const qint64 parte = (resto + (resto > 0 ? mancanti - 1 : 0)) / mancanti;
        risultato.push_back(daCentesimi(parte));
        resto -= parte;
    }
    return risultato;
}
