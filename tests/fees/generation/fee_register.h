#pragma once

#include "fees/common/dues.h"
#include "fees/generation/parameters/fee_set.h"
#include "support/driver.h"
#include "support/test_main.h"
#include "support/test_register.h"

inline Euro euro(double importo)
{
    return Euro::arrotonda(importo);
}

struct RegistroQuote : RegistroProva
{
    using RegistroProva::RegistroProva;

    // The rows of a query on one line: "1|a 2|b".
    QString righe(const QString &sql)
    {
        QStringList tutte;
        for (const Record &riga : db.tutte(sql))
            tutte << QVariant(riga.valori()).toStringList().join(u'|');
        return tutte.join(u' ');
    }
    QString dovute(const QString &colonne)
    {
        return righe(u"SELECT %1 FROM quote_dovute ORDER BY progressivo"_s.arg(colonne));
    }
    Quote::ParametriQuota salva(const Quote::ParametriQuota &parametri)
    {
        if (!Quote::salvaParametri(db, parametri))
            throw std::logic_error("the set is there already");
        return *Quote::leggiParametri(db, parametri);
    }
    void rispondi(std::initializer_list<Risposta> risposte)
    {
        for (const Risposta risposta : risposte)
            dialogo.rispondi(risposta);
    }
    QString detto() { return dialogo.detti().value(0); }
    QString ultimoDetto() { return (QStringList{QString()} + dialogo.detti()).last(); }
};

// The text of the refusal, empty without one.
inline QString rifiuto(const std::function<void()> &azione)
try {
    azione();
    return {};
} catch (const Rifiuto &rifiutato) {
    return rifiutato.testo;
}
