#include "platform/values/format.h"

#include "platform/values/euro.h"

QString testoDi(const QVariant &valore, Formato formato)
{
    if (valore.isNull())
        return {};
    switch (formato) {
    case Formato::Data: return QDate::fromString(valore.toString().left(10), Qt::ISODate).toString(u"dd/MM/yyyy"_s);
    case Formato::DataOra: return QDateTime::fromString(valore.toString(), Qt::ISODate).toString(u"dd/MM/yyyy HH:mm"_s);
    case Formato::Euro: return Euro::daCentesimi(valore.toLongLong()).testo();
    case Formato::Spunta: return valore.toInt() != 0 ? u"Sì"_s : QString();
    case Formato::Testo:
    case Formato::Numero: break;
    }
    return valore.toString();
}
