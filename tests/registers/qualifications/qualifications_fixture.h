#pragma once

#include "support/driver.h"
#include "support/test_main.h"
#include "support/test_register.h"

// A register with one member in it.
struct RegistroQualifiche : RegistroProva
{
    explicit RegistroQualifiche(const QString &edizione, const QVariantMap &dati = {})
        : RegistroProva(edizione), membro(iscritto(u"D'AMICO"_s, u"UGO"_s, dati))
    {
    }

    Passaggio lui() const { return {.classe = u"C"_s, .cdMatr = membro}; }
    // "a|b c|d": the columns of each row.
    QString righe(const QString &sql)
    {
        QStringList tutte;
        for (const Record &riga : db.tutte(sql))
            tutte << QVariant(riga.valori()).toStringList().join(u'|');
        return tutte.join(u' ');
    }

    const int membro;
};
