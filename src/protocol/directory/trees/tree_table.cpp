/*
 * Builds the SQL for tables whose rows point to a parent row, with table and column names taken
 * from the TabellaAlbero in use, so topics and files share the same statements. A change to an
 * existing row first takes that row's lock. Moving and deleting then check and write inside one
 * transaction, with the check first, so a refusal comes before anything is written. The recursive
 * query from ramo() serves both the check on a move and the closing of a whole branch.
 */
#include "protocol/directory/trees/tree_table.h"

#include "platform/database/locks.h"
#include "platform/values/refusal.h"

namespace Protocollo {

namespace {

// Under the name that a list of the same table locks it by.
BloccoRecord blocca(Database &db, const TabellaAlbero &albero, int id)
{
    return BloccoRecord(db, albero.tabella, u"riga %1"_s.arg(id));
}

// The top is 0 in the program but NULL in the table, so both adding and moving must pass the
// parent through here.
QVariant comePadre(int id)
{
    return id == 0 ? QVariant() : QVariant(id);
}

// The keys of a row and of all under it; UNION ends even where rows are one another's parents.
QString ramo(const TabellaAlbero &albero)
{
    // The one placeholder is the starting key. Whoever embeds this text binds that key where it
    // falls: second in esigiSpostabile, after the new parent.
    return u"(WITH RECURSIVE ramo (nodo) AS (SELECT ? UNION SELECT %1 FROM %2 JOIN ramo ON %3 = nodo) "
           "SELECT nodo FROM ramo)"_s.arg(albero.chiave, albero.tabella, albero.padre);
}

void scrivi(Database &db, const TabellaAlbero &albero, int id, const QVariantMap &valori)
{
    // If no row was updated, the key no longer exists, and the user is told so instead of
    // believing that the change was saved.
    esigi(db.aggiorna(albero.tabella, valori, {albero.chiave + u" = ?"_s, {id}}) == 1,
          u"Il record è stato cancellato da un altro utente."_s);
}

void esigiArgomentoLibero(Database &db, int id)
{
    const QString titolo = u"Elimina argomento"_s;
    esigi(!db.esiste(u"SELECT 1 FROM prot_contenuti WHERE id_padre = ?"_s, id),
          u"Non è consentito eliminare argomenti non vuoti!"_s, {}, Icona::Errore, titolo);
    esigi(!argomentoUsato(db, id) && !db.esiste(u"SELECT 1 FROM prot_int_contenuti WHERE id_contenuti = ?"_s, id),
          u"Non è consentito eliminare argomenti movimentati!"_s, {}, Icona::Errore, titolo);
}

void esigiFascicoloVuoto(Database &db, int id)
{
    // The numbered ?1 lets a single bound id serve all four lookups; one row from any of them is
    // enough to refuse.
    esigi(!db.esiste(u"SELECT 1 FROM fascicoli WHERE id_fascicolo_rif = ?1 "
                     "UNION ALL SELECT 1 FROM prot_registrazione WHERE id_fascicolo = ?1 "
                     "UNION ALL SELECT 1 FROM prot_reg_fascicoli WHERE id_fascicolo = ?1 "
                     "UNION ALL SELECT 1 FROM documenti WHERE id_fascicolo = ?1"_s,
                     id),
          u"Non è consentito eliminare fascicoli non vuoti!"_s, {}, Icona::Errore, u"Elimina fascicolo"_s);
}

} // namespace

TabellaAlbero TabellaAlbero::argomenti()
{
    return {u"prot_contenuti"_s, u"id"_s, u"id_padre"_s, u"descr"_s, esigiArgomentoLibero};
}

TabellaAlbero TabellaAlbero::fascicoli()
{
    return {u"fascicoli"_s, u"id_fascicolo"_s, u"id_fascicolo_rif"_s, u"ds_fascicolo"_s, esigiFascicoloVuoto};
}

std::vector<Record> TabellaAlbero::righe(Database &db, bool ancheChiuse) const
{
    // A true first operand lets every row through. When it is false, an open row under a closed
    // one still comes out, with an id_padre that is not among the rows returned.
    return db.tutte(u"SELECT %1 AS id, %2 AS id_padre, %3 AS descr, fl_chiuso FROM %4 WHERE ? OR NOT fl_chiuso "
                    "ORDER BY %3, %1"_s.arg(chiave, padre, nome, tabella),
                    ancheChiuse);
}

int TabellaAlbero::aggiungi(Database &db, int sotto, const QString &testo) const
{
    Transazione transazione(db);
    db.inserisci(tabella, {{padre, comePadre(sotto)}, {nome, testo}}); // the engine gives the highest key plus one
    const int id = int(db.ultimaChiave());
    transazione.conferma();
    return id;
}

void TabellaAlbero::rinomina(Database &db, int id, const QString &testo) const
{
    const BloccoRecord blocco = blocca(db, *this, id);
    scrivi(db, *this, id, {{nome, testo}});
}

void TabellaAlbero::esigiSpostabile(Database &db, int id, int sotto) const
{
    // If 5 hangs under 3, moving 3 under 5 is refused, because the branch of 3 is {3, 5}. Moving 5
    // under 3 passes, because the branch of 5 is {5}.
    esigi(sotto == 0 || !db.valore(u"SELECT ? IN "_s + ramo(*this), sotto, id).toBool(),
          u"Non è possibile spostare una voce sotto se stessa o sotto una di quelle che contiene!"_s);
}

void TabellaAlbero::sposta(Database &db, int id, int sotto) const
{
    const BloccoRecord blocco = blocca(db, *this, id);
    Transazione transazione(db);
    esigiSpostabile(db, id, sotto);
    scrivi(db, *this, id, {{padre, comePadre(sotto)}});
    transazione.conferma();
}

void TabellaAlbero::ChiudiRamo(Database &db, int id, bool chiuso) const
{
    const BloccoRecord blocco = blocca(db, *this, id);
    db.aggiorna(tabella, {{u"fl_chiuso"_s, int(chiuso)}}, {chiave + u" IN "_s + ramo(*this), {id}});
}

void TabellaAlbero::elimina(Database &db, int id) const
{
    const BloccoRecord blocco = blocca(db, *this, id);
    Transazione transazione(db);
    // The function that argomenti() or fascicoli() put in the structure; its refusal leaves before
    // the DELETE is reached.
    esigiEliminabile(db, id);
    db.esegui(u"DELETE FROM %1 WHERE %2 = ?"_s.arg(tabella, chiave), id);
    transazione.conferma();
}

bool argomentoUsato(Database &db, int id)
{
    return db.esiste(u"SELECT 1 FROM prot_reg_contenuti WHERE id_contenuti = ?"_s, id);
}

} // namespace Protocollo
