#pragma once

#include "platform/database/database.h"

// Some columns of a query's rows as one text: values between "|", rows between "; ", Null as "-".
inline QString righeDi(Database &db, const Condizione &query, const QString &colonne)
{
    QStringList righe;
    for (const Riga &riga : db.righe(query.testo, query.valori)) {
        QStringList valori;
        for (const QString &colonna : colonne.split(u' '))
            valori << (riga.nullo(QStringView(colonna)) ? u"-"_s : riga.testo(QStringView(colonna)));
        righe << valori.join(u'|');
    }
    return righe.join(u"; "_s);
}
