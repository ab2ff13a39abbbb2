/*
 * Builds and runs the SQL that lists and changes a table's rows as a RigheTabella describes them.
 * Conditions carry their text and values together, so that joining them keeps both in step.
 * Changes pass through scrivi, which puts the checks, the write and the insieme hook into one
 * transaction and commits last.
 */
#include "platform/database/table_rows.h"

#include "platform/database/row_update.h"
#include "platform/values/refusal.h"

namespace {

Condizione uguali(const QVariantMap &valori)
{
    // Begins with "1", true for any row, so that an empty map still gives a valid condition. IS,
    // unlike =, also finds Null equal to Null.
    Condizione tutti{u"1"_s, {}};
    for (const auto &[colonna, valore] : valori.asKeyValueRange())
        tutti += eAnche({identificatore(colonna) + u" IS ?"_s, {valore}});
    return tutti;
}

Condizione sue(const RigheTabella &righe)
{
    return uguali(righe.proprietario) + eAnche({righe.filtro, {}});
}

// Leaves the filter out, so a row that isn't listed can still be read by its place; the owner must
// match all the same.
Condizione questa(const RigheTabella &righe, qint64 riga)
{
    return uguali(righe.proprietario) + eAnche({u"rowid = ?"_s, {riga}});
}

Condizione seleziona(const QString &cosa, const RigheTabella &righe, const Condizione &dove)
{
    return Condizione{u"SELECT %1 FROM %2 WHERE "_s.arg(cosa, identificatore(righe.nome)), {}} + dove;
}

void esigiNuova(Database &db, const RigheTabella &righe, const QVariantMap &valori)
{
    if (righe.unici.isEmpty())
        return;
    // A column missing from the new values is compared as Null, and so collides with a row that
    // has Null there.
    QVariantMap chiave;
    for (const QString &colonna : righe.unici)
        chiave.insert(colonna, valori.value(colonna));
    const Condizione gemella = seleziona(u"1"_s, righe, sue(righe) + eAnche(uguali(chiave)));
    esigi(!db.esiste(gemella.testo, gemella.valori), righe.duplicato, righe.unici.front());
}

void esigiLibera(Database &db, const RigheTabella &righe, const Record &riga)
{
    for (const QString &uso : righe.usi) {
        // The first column of the primary key; a table without one is referred to by its number
        // column.
        const QString chiave =
            db.valore(u"SELECT name FROM pragma_table_info(?) WHERE pk = 1"_s, righe.nome).toString();
        esigi(!db.esiste(u"SELECT 1 FROM %1 WHERE %2 = ?"_s.arg(identificatore(uso.section(u'.', 0, 0)),
                                                                identificatore(uso.section(u'.', 1))),
                         riga.valore(chiave.isEmpty() ? righe.numero : chiave)),
              righe.inUso);
    }
}

// A place that was freed is given again: what stands there now may be another row.
bool stessa(const RigheTabella &righe, const Record &letta, Record attuale)
{
    // Another deletion may have shifted the number, which is no change to the row itself.
    // "attuale" is a copy, so overwriting it here is harmless.
    if (righe.senzaBuchi)
        attuale.imposta(righe.numero, letta.valore(righe.numero));
    return attuale.valori() == letta.valori();
}

// One change as a whole; what the database refuses is said in the table's own words.
template<class Azione> void scrivi(Database &db, const RigheTabella &righe, Azione azione)
{
    try {
        Transazione transazione(db);
        azione();
        // Before the commit, so that the hook's writes are committed with the change.
        if (righe.insieme)
            righe.insieme();
        transazione.conferma();
    } catch (const ChiaveDuplicata &) {
        throw Rifiuto(righe.duplicato, righe.unici.value(0, righe.numero));
    }
}

} // namespace

Condizione RigheTabella::elenco() const
{
    // The given order wins, then the number column, then the place in the table.
    const QString come = !ordine.isEmpty() ? ordine : numero.isEmpty() ? u"rowid"_s : identificatore(numero);
    return seleziona(u"rowid AS riga, *"_s, *this, sue(*this)) + Condizione{u" ORDER BY "_s + come, {}};
}

std::optional<Record> RigheTabella::leggi(Database &db, qint64 riga) const
{
    const Condizione lettura = seleziona(u"rowid AS riga, *"_s, *this, questa(*this, riga));
    return db.primaRiga(lettura.testo, lettura.valori);
}

qint64 RigheTabella::aggiungi(Database &db, QVariantMap valori) const
{
    qint64 riga = 0;
    // Overwrites what the caller gave for the owner's columns.
    valori.insert(proprietario);
    scrivi(db, *this, [&] {
        esigiNuova(db, *this, valori);
        if (!numero.isEmpty() && valori.value(numero).isNull()) {
            // Looks at all the owner's rows, even those that the filter hides, so their numbers
            // aren't given twice. A highest of 7 gives 8; no rows, or only negative numbers, give
            // 1.
            const Condizione ultimo = seleziona(u"MAX(%1)"_s.arg(identificatore(numero)), *this, uguali(proprietario));
            valori[numero] = std::max(db.valore(ultimo.testo, ultimo.valori).toInt(), 0) + 1;
        }
        db.inserisci(nome, valori);
        // Read before the hook runs, since an insert there would change the last key.
        riga = db.ultimaChiave();
    });
    return riga;
}

void RigheTabella::modifica(Database &db, Record &letta, const QVariantMap &cambiati) const
{
    // Without changes there is no transaction, and the hook isn't called.
    if (!cambiati.isEmpty())
        scrivi(db, *this, [&] { aggiornaLetta(db, nome, letta, cambiati, questa(*this, letta.lungo(u"riga"))); });
}

void RigheTabella::elimina(Database &db, const Record &letta) const
{
    const qint64 riga = letta.lungo(u"riga");
    try {
        scrivi(db, *this, [&] {
            // Read again inside the transaction, to compare with what the user saw before
            // deleting.
            const auto attuale = leggi(db, riga);
            esigi(attuale && stessa(*this, letta, *attuale),
                  u"Il record è stato modificato o cancellato da un altro utente."_s);
            esigiLibera(db, *this, letta);
            db.esegui(u"DELETE FROM %1 WHERE rowid = ?"_s.arg(identificatore(nome)), riga);
            if (senzaBuchi)
                rinumera(db, nome, sue(*this), numero);
        });
    } catch (const RecordCollegato &) {
        // A relation in the database refuses in the same words as the check on "usi".
        throw Rifiuto(inUso);
    }
}
