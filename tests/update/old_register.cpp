#include "update/old_register.h"

#include "platform/values/file_copy.h"
#include "platform/values/files.h"

namespace {

QString righe(Database &db, const QString &sql)
{
    QStringList tutte;
    for (const Record &riga : db.tutte(sql))
        tutte << QVariant(riga.valori()).toStringList().join(u',');
    return tutte.join(u';');
}

QStringList tabelle(Database &db)
{
    return righe(db, u"SELECT name FROM sqlite_master WHERE type = 'table' ORDER BY name"_s).split(u';');
}

} // namespace

RegistroVecchio::RegistroVecchio(const QString &edizione, bool popolato) : applicazione(edizione.toLower())
{
    RegistroProva nuovo(edizione);
    if (popolato)
        nuovo.popola();
    creaCartella(QFileInfo(percorso).path());
    Database db(nuovo.db.percorso());
    db.esegui(u"PRAGMA page_size = 4096"_s);
    db.esegui(u"VACUUM INTO ?"_s, percorso);
    copiaFile(QCoreApplication::applicationDirPath() + u"/../app/Brunnak.mdb"_s, riferimento);
}

void RegistroVecchio::sql(const QString &istruzioni) const
{
    Database(percorso).eseguiTutti(u"PRAGMA foreign_keys = OFF; PRAGMA synchronous = OFF;"_s + istruzioni);
}

QString RegistroVecchio::valore(const QString &sql) const
{
    Database db(percorso);
    return righe(db, sql);
}

QStringList RegistroVecchio::schema() const
{
    Database db(percorso);
    QStringList voci;
    for (const QString &tabella : tabelle(db)) {
        for (
            const QString &domanda :
            {u"SELECT * FROM pragma_table_info('%1')"_s,
             u"SELECT \"table\", \"from\", \"to\", on_update, on_delete FROM pragma_foreign_key_list('%1') ORDER BY 1, 2"_s,
             u"SELECT L.name, \"unique\", X.name, coll FROM pragma_index_list('%1') L, pragma_index_xinfo(L.name) X "
             "ORDER BY 1, seqno"_s,
             u"SELECT length(sql) - length(replace(replace(sql, 'NOCASE', ''), 'AUTOINCREMENT', '')) "
             "FROM sqlite_master WHERE name = '%1'"_s})
            voci << tabella + u": "_s + righe(db, domanda.arg(tabella));
    }
    return voci;
}

QMap<QString, QString> RegistroVecchio::dati() const
{
    Database db(percorso);
    QMap<QString, QString> tutti;
    for (const QString &tabella : tabelle(db))
        tutti[tabella] = righe(db, u"SELECT * FROM %1 ORDER BY rowid"_s.arg(identificatore(tabella)));
    return tutti;
}

Aggiornamento::Esito RegistroVecchio::aggiorna(const QString &programma)
{
    log.clear();
    Database fonte(riferimento, Database::SolaLettura);
    return Aggiornamento::AggiornaDatabase(
        {percorso, programma.isEmpty() ? applicazione : programma}, fonte, dialogo,
        {[this](const QString &testo, bool nuovaRiga) { log += nuovaRiga ? u'\n' + testo : testo; }});
}
