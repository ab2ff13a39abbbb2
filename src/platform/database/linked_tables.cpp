/*
 * Lets one connection use another file's table by dropping its own table of that name and
 * attaching the file, so no rows are copied.
 */
#include "platform/database/linked_tables.h"

namespace {

void eliminaPropria(Database &db, const QString &tabella)
{
    // Without "main." a second call would find the name in an attached file and drop the source's
    // table.
    db.esegui(u"DROP TABLE IF EXISTS main."_s + identificatore(tabella));
}

} // namespace

// The engine looks in the attached files for a name that the database itself lacks.
void TabelleCollegate::RicollegaTabelle(Database &origine, Database &destinazione, const QString &tabella)
{
    eliminaPropria(destinazione, tabella);
    if (!origine.esiste(u"SELECT 1 FROM main.sqlite_master WHERE type = 'table' AND name = ? "
                        "AND name NOT GLOB 'MSys*' AND name NOT GLOB 'sqlite_*'"_s,
                        tabella))
        return;
    const QString file = QFileInfo(origine.percorso()).canonicalFilePath();
    // Further tables from the same source find its file listed already, so it is attached once.
    if (!destinazione.esiste(u"SELECT 1 FROM pragma_database_list WHERE file = ?"_s, file))
        destinazione.allega(file, file);
}

void TabelleCollegate::EliminaDefTabella(Database &db, const QString &tabella)
{
    // Only database errors end here as a warning; other exceptions reach the caller.
    try {
        eliminaPropria(db, tabella);
    } catch (const ErroreDatabase &errore) {
        qWarning("La tabella %s resta: %s", qPrintable(tabella), errore.what());
    }
}
