#include "platform/database/row_update.h"

CambiatoNelFrattempo::CambiatoNelFrattempo(const QStringList &valori)
    : Errore(u"Un altro utente ha modificato nel frattempo gli stessi dati, che ora sono: "_s + valori.join(u", "_s)
             + u".\nLe tue modifiche non sono state registrate: confermale di nuovo per sostituire le sue."_s)
{
}

void aggiornaLetta(Database &db, const QString &tabella, Record &letta, const QVariantMap &cambiati,
                   const Condizione &dove)
{
    if (cambiati.isEmpty())
        return;
    Transazione transazione(db);
    const auto attuale =
        db.primaRiga(u"SELECT * FROM "_s + identificatore(tabella) + u" WHERE "_s + dove.testo, dove.valori);
    if (!attuale)
        throw Errore(u"Il record è stato cancellato da un altro utente."_s);
    QStringList altrui;
    for (const QString &colonna : cambiati.keys()) {
        const QVariant adesso = attuale->valore(colonna);
        if (adesso == letta.valore(colonna))
            continue;
        altrui << u'«' + adesso.toString() + u'»';
        letta.imposta(colonna, adesso);
    }
    if (!altrui.isEmpty())
        throw CambiatoNelFrattempo(altrui);
    db.aggiorna(tabella, cambiati, dove);
    transazione.conferma();
}
