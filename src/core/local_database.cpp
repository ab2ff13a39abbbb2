#include "core/local_database.h"

static const QString locale = u"locale"_s;

DatabaseLocale::DatabaseLocale(Database &db, const QString &edizione, const QString &cartella)
{
    const QString usuale = QDir(cartella).absoluteFilePath(u"Local"_s + edizione);
    m_percorso = usuale + u".mdb"_s;
    m_blocco = std::make_unique<QLockFile>(m_percorso + u".lock"_s);
    m_blocco->setStaleLockTime(0);
    m_provvisorio = !m_blocco->tryLock();
    if (m_provvisorio)
        m_percorso = usuale + QString::number(QCoreApplication::applicationPid()) + u".mdb"_s;

    const QString aggiornamento = db.valore(u"SELECT Valore FROM VekGenerali WHERE Nome = 'DataBrunnak'"_s).toString();
    apri(db);
    if (db.esiste(u"SELECT 1 FROM locale.sqlite_master WHERE name = 'VekLocal'"_s)) {
        if (db.valore(u"SELECT Valore FROM locale.VekLocal WHERE Nome = 'DataBrunnak'"_s).toString() == aggiornamento)
            return;
        // What is still to be mailed is no print's, and nobody could make it again.
        for (const Record &tabella : db.tutte(u"SELECT name FROM locale.sqlite_master WHERE type = 'table' "
                                              "AND name NOT LIKE 'tmpMailFax%' AND name NOT LIKE 'sqlite_%' "
                                              "ORDER BY name = 'VekLocal'"_s)) // that says that others are left
            db.esegui(u"DROP TABLE locale."_s + identificatore(tabella.testo(0)));
        db.esegui(u"VACUUM locale"_s);
    }
    db.esegui(u"CREATE TABLE locale.VekLocal (Nome TEXT COLLATE NOCASE PRIMARY KEY, Valore TEXT)"_s);
    db.esegui(u"INSERT INTO locale.VekLocal VALUES ('DataBrunnak', ?)"_s, aggiornamento);
}

void DatabaseLocale::apri(Database &db)
{
    db.allega(locale, m_percorso);
    // What a crash loses here, the next print makes again.
    db.eseguiTutti(u"PRAGMA locale.synchronous = OFF"_s);
}

DatabaseLocale::~DatabaseLocale()
{
    if (m_provvisorio)
        QFile::remove(m_percorso);
}

QString DatabaseLocale::percorso(Database &db)
{
    return db.valore(u"SELECT file FROM pragma_database_list WHERE name = ?"_s, locale).toString();
}
