#pragma once

#include "protocol/service/entry_key.h"
#include "support/test_register.h"

// An entry of the day that the tests' clock shows; the map adds or changes columns.
inline Protocollo::Chiave registra(RegistroProva &prova, const Protocollo::Chiave &chiave, QVariantMap altro = {})
{
    QVariantMap riga{{u"anno"_s, chiave.anno},
                     {u"mese"_s, chiave.mese},
                     {u"id_prot"_s, chiave.numero},
                     {u"dt_protocollo"_s, prova.dialogo.oggi()}};
    if (!chiave.interno())
        riga[u"tipo"_s] = chiave.tipo;
    riga.insert(altro);
    prova.db.inserisci(chiave.tabella(), riga);
    return chiave;
}

// What an action refuses with; empty when it is done.
inline QString rifiutoDi(const std::function<void()> &azione)
{
    try {
        azione();
        return {};
    } catch (const Errore &errore) {
        return QString::fromUtf8(errore.what());
    }
}

// The first column of a query.
inline QStringList colonnaDi(Database &db, const QString &sql, const QVariantList &valori = {})
{
    QStringList testi;
    for (const Riga &riga : db.righe(sql, valori))
        testi << riga.testo(0);
    return testi;
}
