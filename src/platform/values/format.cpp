#include "platform/values/format.h"

#include "platform/values/euro.h"

QString testoDi(const QVariant &valore, Formato formato)
{
    if (valore.isNull())
        return {};
    switch (formato) {
    case Formato::Data: return testoData(QDate::fromString(valore.toString().left(10), Qt::ISODate));
    case Formato::DataOra: return QDateTime::fromString(valore.toString(), Qt::ISODate).toString(u"dd/MM/yyyy HH:mm"_s);
    case Formato::Euro: return Euro::daCentesimi(valore.toLongLong()).testo();
    case Formato::Spunta: return valore.toInt() != 0 ? u"Sì"_s : QString();
    case Formato::Testo:
    case Formato::Numero: break;
    }
    return valore.toString();
}

QDate dataDaTesto(const QString &testo)
{
    // With both separators, or with none and then two digits each: anything between would have to be guessed.
    static const QRegularExpression forma(
        uR"(^\s*(?|(\d{1,2})[/.\- ](\d{1,2})[/.\- ]|(\d{2})(\d{2}))(\d{4}|\d{2})\s*$)"_s);
    const auto parti = forma.match(testo);
    if (!parti.hasMatch())
        return {};
    int anno = parti.captured(3).toInt();
    if (parti.capturedLength(3) == 2)
        anno += anno < 30 ? 2000 : 1900; // as the system has always read two digits
    const QDate giorno(anno, parti.captured(2).toInt(), parti.captured(1).toInt());
    // Other years are slips of the finger, but for the day that stands for "without end".
    return (anno >= 1800 && anno < 2200) || giorno == QDate(9999, 12, 31) ? giorno : QDate();
}
