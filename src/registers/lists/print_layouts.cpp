/*
 * Reads, saves and deletes named layouts in the table whose name the struct carries.
 */
#include "registers/lists/print_layouts.h"

#include "platform/values/refusal.h"

std::optional<Record> ProspettiStampa::leggi(Database &db, const QString &nome) const
{
    return db.primaRiga(u"SELECT * FROM %1 WHERE nome_stampa = ?"_s.arg(tabella), nome);
}

void ProspettiStampa::salva(Database &db, const QString &nome, QVariantMap spunte) const
{
    esigi(!nome.isEmpty(), u"non si può memorizzare una stampa senza nome!"_s, u"nome_stampa"_s);
    // The look for the name and the insertion share one transaction; a refusal leaves before
    // conferma, so nothing is written.
    Transazione transazione(db);
    esigi(!leggi(db, nome), u"Esiste già un prospetto di stampa con questo nome !"_s, u"nome_stampa"_s);
    spunte.insert(u"nome_stampa"_s, nome);
    db.inserisci(tabella, spunte);
    transazione.conferma();
}

void ProspettiStampa::elimina(Database &db, const QString &nome) const
{
    db.esegui(u"DELETE FROM %1 WHERE nome_stampa = ?"_s.arg(tabella), nome);
}
