#include "platform/values/euro.h"

std::optional<Euro> Euro::daTesto(QStringView testo)
{
    static const QRegularExpression contorno(uR"(^\s*(?:€\s*)?([+-]?)\s*(?:€\s*)?([\d.,]*\d[.,]?)\s*€?\s*$)"_s);
    // Units and cents: the Italian way, then with a decimal point. Thousands come in threes and cents are two at most,
    // so "1.234" is the first kind and "0.125" neither.
    static const std::array forme{QRegularExpression(uR"(^(\d{0,13}|[1-9]\d{0,2}(?:\.\d{3}){1,3})(?:,(\d{0,2}))?$)"_s),
                                  QRegularExpression(uR"(^(\d{0,13}|[1-9]\d{0,2}(?:,\d{3}){1,3})\.(\d{0,2})$)"_s)};
    const auto scritto = contorno.match(testo.toString().simplified());
    if (!scritto.hasMatch())
        return std::nullopt;
    for (const QRegularExpression &forma : forme) {
        if (const auto parti = forma.match(scritto.captured(2)); parti.hasMatch()) {
            const QString cifre =
                parti.captured(1).remove(u'.').remove(u',') + parti.captured(2).leftJustified(2, u'0');
            return Euro((scritto.captured(1) + cifre).toLongLong());
        }
    }
    return std::nullopt;
}

QString Euro::testo() const
{
    static const QLocale italiano(QLocale::Italian, QLocale::Italy);
    const qint64 valore = std::abs(m_centesimi);
    const QString cifre = italiano.toString(valore / 100);
    return (m_centesimi < 0 ? u"-"_s : QString()) + cifre + u','
           + QString::number(valore % 100).rightJustified(2, u'0');
}
