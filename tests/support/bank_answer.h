#pragma once

#include "platform/values/euro.h"

// The bank's answer to a file of MAV orders: everybody has paid on the day it was due. Whose order has these words (a
// name or a tax code) has paid only that much, or nothing.
inline QByteArray rispostaDellaBanca(const QByteArray &ordini, const QByteArray &moroso, Euro pagato = {})
{
    QByteArrayList risposta;
    qsizetype apertura = 0;
    bool suo = false;
    for (QByteArray record : ordini.split('\n')) {
        const QByteArray tipo = record.mid(1, 2);
        if (tipo == "14") {
            record.replace(10, 6, record.mid(22, 6)).replace(46, 1, "+");
            apertura = risposta.size();
            suo = false;
        }
        risposta << record;
        suo |= !moroso.isEmpty() && record.contains(moroso);
        if (tipo != "70" || !suo)
            continue;
        if (pagato > Euro())
            risposta[apertura].replace(33, 13, QByteArray::number(pagato.centesimi()).rightJustified(13, '0'));
        else
            risposta.resize(apertura);
    }
    return risposta.join('\n');
}
