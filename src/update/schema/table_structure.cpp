#include "update/schema/table_structure.h"

#include "platform/database/sqlite_statement.h"

#include <sqlite3.h>

namespace Aggiornamento {

namespace {

// The member pointer picks the side of a relation: Name by default, ForeignName for the fields of
// the table that holds the relation. Fields a and b, with b descending, give a, b DESC.
QString elenco(const campi &tutti, QString Campo::*nome = &Campo::Name)
{
    QStringList nomi;
    for (const Campo &campo : tutti)
        nomi << identificatore(campo.*nome) + (campo.Attributes & Decrescente ? u" DESC"_s : QString());
    return nomi.join(u", "_s);
}

Definizione leggiColonna(Database &db, const QString &tabella, const Record &riga)
{
    const char *collazione = nullptr;
    int contatore = 0;
    if (sqlite3_table_column_metadata(db.maniglia(), "main", tabella.toUtf8().constData(),
                                      riga.testo(u"name").toUtf8().constData(), nullptr, &collazione, nullptr, nullptr,
                                      &contatore)
        != SQLITE_OK)
        segnalaErrore(db.maniglia());
    QString tipo = riga.testo(u"type").toUpper();
    // BINARY is SQLite's default and is left unsaid. Any other collation travels inside the type,
    // as in TEXT COLLATE NOCASE, or the rewritten column would lose it.
    if (qstricmp(collazione, "BINARY") != 0)
        tipo += u" COLLATE "_s + QString::fromUtf8(collazione).toUpper();
    return {riga.testo(u"name"), tipo, riga.vero(u"notnull"), riga.testo(u"dflt_value"), contatore != 0};
}

Indici leggiIndici(Database &db, const QString &tabella)
{
    Indici indici;
    for (const Record &riga : db.tutte(u"SELECT L.*, M.sql FROM pragma_index_list(?) L "
                                       "LEFT JOIN sqlite_master M ON M.name = L.name ORDER BY seq DESC"_s,
                                       tabella)) {
        indice &letto = indici.emplace_back(indice{riga.testo(u"name"),
                                                   riga.testo(u"origin") == u"pk",
                                                   riga.vero(u"unique"),
                                                   riga.vero(u"partial"),
                                                   {},
                                                   riga.testo(u"sql")});
        for (const Riga &campo :
             db.righe(u"SELECT name, \"desc\" FROM pragma_index_xinfo(?) WHERE key ORDER BY seqno"_s, letto.Name))
            letto.campi.push_back({campo.testo(0), {}, campo.intero(1)});
    }
    // A key that is one whole number needs no index.
    const QVariant chiave = db.valore(u"SELECT name FROM pragma_table_info(?) WHERE pk = 1"_s, tabella);
    // An INTEGER PRIMARY KEY is the rowid itself and is missing from the index list, so it is
    // added here by hand. A key with an index of its own has already been read as Primary and must
    // not appear twice.
    if (!chiave.isNull() && std::ranges::none_of(indici, &indice::Primary))
        indici.push_back({.Primary = true, .Unique = true, .campi = {{chiave.toString()}}});
    return indici;
}

Relazioni leggiRelazioni(Database &db, const QString &tabella)
{
    Relazioni relazioni;
    for (const Riga &riga : db.righe(u"SELECT * FROM pragma_foreign_key_list(?) ORDER BY id DESC, seq"_s, tabella)) {
        // There is one row for each pair of fields. A relation on two fields gives seq 0, which
        // opens it, and seq 1, which adds its pair to the same one; the sorting by id and seq is
        // what makes back() the right relation.
        if (riga.intero(u"seq") == 0) {
            relazioni.push_back({riga.testo(u"table"), tabella,
                                 (riga.testo(u"on_update") == u"CASCADE" ? AggiornaACascata : 0)
                                     | (riga.testo(u"on_delete") == u"CASCADE" ? EliminaACascata : 0)});
        }
        // The "to" value is NULL when the relation names no fields of the other table and so means
        // its primary key; vincolo then leaves out the list in brackets.
        relazioni.back().campi.push_back({riga.testo(u"to"), riga.testo(u"from")});
    }
    return relazioni;
}

QString vincolo(const relazione &legame)
{
    const auto azione = [&](Attributo cascata) { return legame.Attributes & cascata ? u"CASCADE"_s : u"RESTRICT"_s; };
    const QString riferite = legame.campi.front().Name.isEmpty() ? QString() : u" (%1)"_s.arg(elenco(legame.campi));
    return u"FOREIGN KEY (%1) REFERENCES %2%3 ON UPDATE %4 ON DELETE %5 DEFERRABLE INITIALLY DEFERRED"_s.arg(
        elenco(legame.campi, &Campo::ForeignName), identificatore(legame.Table), riferite, azione(AggiornaACascata),
        azione(EliminaACascata));
}

void copiaRighe(Database &db, const Struttura &tabella, const QString &vecchia,
                const std::map<QString, QString> &valori)
{
    const QStringList presenti = db.colonne(vecchia);
    // The rowid is copied too, so that rows keep their number even where no column shows it.
    QStringList nomi{u"rowid"_s};
    QStringList sorgenti = nomi;
    for (const Definizione &colonna : tabella.colonne) {
        const auto dato = valori.find(colonna.nome);
        // A column that is neither in the old table nor in valori stays out of the INSERT and
        // takes its default. The old names are compared without regard to case, the keys of valori
        // exactly.
        if (dato == valori.end() && !presenti.contains(colonna.nome, Qt::CaseInsensitive))
            continue;
        nomi << identificatore(colonna.nome);
        sorgenti << (dato == valori.end() ? nomi.back() : dato->second);
    }
    db.esegui(u"INSERT INTO %1 (%2) SELECT %3 FROM %4 ORDER BY rowid"_s.arg(
        identificatore(tabella.nome), nomi.join(u','), sorgenti.join(u','), identificatore(vecchia)));
}

// A key that was given once is not given again, even when its row is gone.
void copiaContatore(Database &db, const QString &tabella, const QString &vecchia)
{
    // SQLite's counter row follows the renamed table, while the copy starts a new one from the
    // keys it receives. If 12 was given and deleted and 9 is the highest left, the rows say 9 and
    // 12, and the maximum keeps 12. This must run before the old table is dropped, since its
    // counter row goes with it.
    const QVariant ultima = db.valore(u"SELECT MAX(seq) FROM sqlite_sequence WHERE name IN (?, ?)"_s, tabella, vecchia);
    if (ultima.isNull())
        return;
    db.esegui(u"DELETE FROM sqlite_sequence WHERE name = ?"_s, tabella);
    db.esegui(u"INSERT INTO sqlite_sequence VALUES (?, ?)"_s, tabella, ultima);
}

} // namespace

Struttura Struttura::leggi(Database &db, const QString &tabella)
{
    // From here on the name has the spelling stored in the database, whatever case the caller
    // used.
    const QString nome =
        db.valore(u"SELECT name FROM sqlite_master WHERE type = 'table' AND name = ? COLLATE NOCASE"_s, tabella)
            .toString();
    if (nome.isEmpty())
        throw ErroreDatabase(3078, u"Impossibile trovare la tabella '%1'."_s.arg(tabella));
    Struttura letta{nome, {}, leggiIndici(db, nome), leggiRelazioni(db, nome)};
    for (const Record &riga : db.tutte(u"SELECT * FROM pragma_table_info(?)"_s, nome))
        letta.colonne.push_back(leggiColonna(db, nome, riga));
    return letta;
}

// The pointer leads into colonne and is no longer valid once columns are added or removed.
Definizione *Struttura::colonna(const QString &campo)
{
    const auto trovata = std::ranges::find_if(colonne, [&](const Definizione &c) { return stessoNome(c.nome, campo); });
    return trovata == colonne.end() ? nullptr : &*trovata;
}

void Struttura::crea(Database &db) const
{
    QStringList definizioni;
    for (const Definizione &colonna : colonne)
        definizioni << colonna.sql();
    for (const indice &suo : indici) {
        // SQLite accepts AUTOINCREMENT only within the column's own primary key, so a table with a
        // counter gets no separate clause. Indexes that have SQL of their own are left to
        // riscrivi.
        if (suo.Primary && std::ranges::none_of(colonne, &Definizione::contatore))
            definizioni << u"PRIMARY KEY (%1)"_s.arg(elenco(suo.campi));
        else if (!suo.Primary && suo.sql.isEmpty())
            definizioni << u"UNIQUE (%1)"_s.arg(elenco(suo.campi));
    }
    for (const relazione &legame : relazioni)
        definizioni << vincolo(legame);
    db.esegui(u"CREATE TABLE %1 (\n  %2\n)"_s.arg(identificatore(nome), definizioni.join(u",\n  "_s)));
}

// With IgnoreNulls the index is partial and skips only the rows where all its fields are null: for
// a and b the condition is a IS NOT NULL OR b IS NOT NULL.
void Struttura::creaIndice(Database &db, const indice &nuovo) const
{
    QStringList pieni;
    for (const Campo &campo : nuovo.campi)
        pieni << identificatore(campo.Name) + u" IS NOT NULL"_s;
    db.esegui(u"CREATE %1INDEX %2 ON %3 (%4)%5"_s.arg(
        nuovo.Unique ? u"UNIQUE "_s : QString(), identificatore(nuovo.Name), identificatore(nome), elenco(nuovo.campi),
        nuovo.IgnoreNulls ? u" WHERE "_s + pieni.join(u" OR "_s) : QString()));
}

void Struttura::riscrivi(Database &db, const std::map<QString, QString> &valori) const
{
    if (db.valore(u"PRAGMA foreign_keys"_s).toBool())
        throw std::logic_error("A table is rebuilt only with foreign keys off");
    Transazione transazione(db);
    // Dropping the old table takes its triggers along, so their SQL is read while they still
    // exist.
    const std::vector<Record> inneschi =
        db.tutte(u"SELECT sql FROM sqlite_master WHERE type = 'trigger' AND tbl_name = ? COLLATE NOCASE"_s, nome);
    const QString vecchia = u"TEMP"_s + nome;
    // In the old manner, so that views and relations go on naming the table and don't follow the copy.
    db.eseguiTutti(
        u"PRAGMA legacy_alter_table = ON; ALTER TABLE %1 RENAME TO %2; PRAGMA legacy_alter_table = OFF"_s.arg(
            identificatore(nome), identificatore(vecchia)));
    crea(db);
    copiaRighe(db, *this, vecchia, valori);
    if (std::ranges::any_of(colonne, &Definizione::contatore))
        copiaContatore(db, nome, vecchia);
    // Index names are unique in the database, so the old indexes must go before the same SQL can
    // run again. Triggers come last and don't fire for the copied rows.
    db.esegui(u"DROP TABLE "_s + identificatore(vecchia));
    for (const indice &suo : indici) {
        if (!suo.sql.isEmpty())
            db.esegui(suo.sql);
    }
    for (const Record &innesco : inneschi)
        db.esegui(innesco.testo(0));
    transazione.conferma();
}

void eliminaCampo(Database &db, const QString &tabella, const QString &campo)
{
    const auto loUsa = [&](const relazione &legame) { return legame.usa(tabella, campo); };
    Transazione transazione(db);
    for (const Record &riga :
         db.tutte(u"SELECT DISTINCT M.name FROM sqlite_master M, pragma_foreign_key_list(M.name) F "
                  "WHERE M.type = 'table' AND F.\"table\" = ? COLLATE NOCASE"_s,
                  tabella)) {
        Struttura figlia = Struttura::leggi(db, riga.testo(0));
        if (std::erase_if(figlia.relazioni, loUsa) > 0)
            figlia.riscrivi(db);
    }
    // Read only after the loop, because a table that refers to itself may just have been rewritten
    // there.
    Struttura sua = Struttura::leggi(db, tabella);
    std::erase_if(sua.relazioni, loUsa);
    // An index goes entirely, even when it has other fields too.
    std::erase_if(sua.indici, [&](const indice &suo) { return suo.usa(campo); });
    std::erase_if(sua.colonne, [&](const Definizione &colonna) { return stessoNome(colonna.nome, campo); });
    sua.riscrivi(db);
    transazione.conferma();
}

} // namespace Aggiornamento
