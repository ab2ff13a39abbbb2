/*
 * Holds the rules and the SQL for lists of correspondents. A list is a row of prot_liste, and its
 * members are rows of prot_lista_componenti that pair a key with a letter for the kind, since the
 * same number can occur in more than one table. SqlParte supplies the table and column expressions
 * for each letter, so the queries here differ only in what they fill in. Renaming and deleting
 * first test that no protocol entry names the list.
 */
#include "protocol/directory/lists/lists.h"

#include "prints/data/report_printing.h"
#include "protocol/directory/people_sql.h"

using namespace Protocollo;

namespace Liste {

namespace {

// A view takes no bound values; both are our own.
QString chiaviDi(int lista, const QString &tipo)
{
    return u"(SELECT id_componente FROM prot_lista_componenti WHERE id = %1 AND tipo_componente = '%2')"_s.arg(lista)
        .arg(tipo);
}

} // namespace

RigheTabella tabella()
{
    return {.nome = u"prot_liste"_s,
            .filtro = u"id >= 0"_s,
            .ordine = u"descr"_s,
            .numero = u"id"_s,
            .unici = {u"descr"_s},
            .duplicato = u"La lista è già presente in archivio !"_s};
}

void esigiNonMovimentata(Database &db, int lista, const QString &verbo)
{
    // The letter L marks the party as a list. An empty text means that no entry uses it; otherwise
    // the entries found are added to the error.
    const QString usi = ProtocolliDelCorrispondente(db, {u"L"_s, lista});
    esigi(usi.isEmpty(),
          u"Attenzione, Lista movimentata nei seguenti protocolli, non è possibile %1!\n"_s.arg(verbo) + usi);
}

void rinomina(Database &db, Record &letta, const QVariantMap &cambiati)
{
    // Test and change share one transaction, and conferma is reached only if neither throws.
    Transazione transazione(db);
    esigiNonMovimentata(db, letta.intero(u"id"), u"modificarla"_s);
    tabella().modifica(db, letta, cambiati);
    transazione.conferma();
}

void elimina(Database &db, const Record &letta)
{
    Transazione transazione(db);
    esigiNonMovimentata(db, letta.intero(u"id"), u"cancellarla"_s);
    // The members go while the list's row still exists, so no member is left pointing to a deleted
    // list.
    svuota(db, letta.intero(u"id"));
    tabella().elimina(db, letta);
    transazione.conferma();
}

bool vuota(Database &db, int lista)
{
    return !db.esiste(u"SELECT 1 FROM prot_lista_componenti WHERE id = ?"_s, lista);
}

QString sqlComponenti(const Sessione &sessione, int lista, bool inStampa)
{
    QStringList parti;
    // One SELECT for each letter, joined by UNION ALL. All must give the same columns in the same
    // order, as a union matches them by position.
    for (const QString &tipo : {u"A"_s, u"P"_s, u"S"_s, u"C"_s}) {
        const SqlParte parte = SqlParte::di(sessione, tipo);
        // This form of arg fills all nine places in one pass, so a percent sign inside an inserted
        // expression is not taken for a place. %1, the key, is used twice.
        parti << u"SELECT %1 AS id, %2 COLLATE NOCASE AS denominazione, %3 AS attenzione, '%4' AS tipo, "
                 "%5 AS indirizzo, %6 AS cap, %7 AS citta, %8 AS provincia FROM %9 WHERE %1 IN "_s.arg(
                     parte.chiave, inStampa ? parte.inStampa : parte.conNumero, parte.attenzione, tipo, parte.indirizzo,
                     parte.cap, parte.citta, parte.provincia, parte.tabella)
                     + chiaviDi(lista, tipo);
    }
    // The 2 is the position of denominazione; the order applies to the whole union, not to its
    // last part.
    return parti.join(u" UNION ALL ") + u" ORDER BY 2 COLLATE nomi"_s;
}

Condizione aggiungibili(const Sessione &sessione, int lista, const QString &tipo)
{
    const SqlParte parte = SqlParte::di(sessione, tipo);
    // Members already in the list are left out, so a party vanishes from the choice once it is
    // added. The keys are written into the text, hence no bound values.
    return {u"SELECT %1 AS id, %2 AS denominazione FROM %3 WHERE %1 NOT IN %4 ORDER BY %5"_s.arg(
                parte.chiave, parte.conNumero, parte.tabella, chiaviDi(lista, tipo), parte.ordine),
            {}};
}

void aggiungi(Database &db, int lista, const Corrispondente &componente)
{
    db.esegui(u"INSERT OR IGNORE INTO prot_lista_componenti (id, id_componente, tipo_componente) VALUES (?, ?, ?)"_s,
              lista, componente.id, componente.tipo);
}

void togli(Database &db, int lista, const Corrispondente &componente)
{
    db.esegui(u"DELETE FROM prot_lista_componenti WHERE id = ? AND id_componente = ? AND tipo_componente = ?"_s, lista,
              componente.id, componente.tipo);
}

void svuota(Database &db, int lista)
{
    db.esegui(u"DELETE FROM prot_lista_componenti WHERE id = ?"_s, lista);
}

Report stampa(const Sessione &sessione, int lista)
{
    Report report = Stampe::apriReport(sessione, u"stprotlista.rpt"_s);
    // The view carries this list's key in its text, so it has to be created again for each print.
    // With true the names take their printed form.
    sessione.db.creaVista(u"qProtLista"_s, sqlComponenti(sessione, lista, true));
    report.offri(u"Intestazione"_s, sessione.collegio.nome);
    report.offri(u"Lista"_s, sessione.db.valore(u"SELECT descr FROM prot_liste WHERE id = ?"_s, lista));
    return report;
}

} // namespace Liste
