/*
 * Writes to rows within a Transazione that is confirmed after the last write. aggiornaLetta
 * compares the row as it stands with the caller's copy before it changes anything; rinumera closes
 * the gaps in a numbering.
 */
#include "platform/database/row_update.h"

CambiatoNelFrattempo::CambiatoNelFrattempo(const QStringList &valori)
    : Errore(u"Un altro utente ha modificato nel frattempo gli stessi dati, che ora sono: "_s + valori.join(u", "_s)
             + u".\nQueste modifiche non sono state registrate: confermarle di nuovo per sostituire le sue."_s)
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
        // Say 5 was read, the user enters 7 and the row now holds 6: letta takes the 6 and the
        // call throws. A second call finds 6 in both places and writes 7.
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

void rinumera(Database &db, const QString &tabella, const Condizione &dove, const QString &numero)
{
    Transazione transazione(db);
    // The present numbers give the order: after 2 is gone from 1, 2, 3, 4, the rows with 1, 3, 4
    // get 1, 2, 3.
    const auto righe =
        db.tutte(u"SELECT rowid FROM %1 WHERE %2 ORDER BY %3"_s.arg(tabella, dove.testo, numero), dove.valori);
    int posto = 0; // in ascending order, so that no number is taken twice on the way
    for (const Record &riga : righe)
        db.esegui(u"UPDATE %1 SET %2 = ? WHERE rowid = ?"_s.arg(tabella, numero), ++posto, riga.valore(0));
    transazione.conferma();
}
