/*
 * Copies the database at most once a day, if the files beside its folder ask for it. Whether
 * today's copy exists is read from the file names alone, first without the table lock and then
 * under it.
 */
#include "core/daily_copy.h"

#include "platform/database/database_file.h"
#include "platform/database/locks.h"
#include "platform/values/long_work.h"

QString nomeBackup(const QString &postazione, const QString &applicazione, const QDateTime &momento)
{
    // Workstation PC1 and program Falcorin on 5 March 2024 at 08:30 give
    // PC1FALCORINBACKUP20240305083000.mdb.
    return (postazione + applicazione).toUpper() + u"BACKUP"_s + momento.toString(u"yyyyMMddHHmmss"_s) + u".mdb"_s;
}

void copiaDelGiorno(const Sessione &sessione)
{
    const QString accanto = sessione.cartelle.padre();
    if (!QFileInfo::exists(accanto + u"BackupAutomatico.txt"_s)
        || QFileInfo::exists(accanto + u"NoBackupAutomatico.txt"_s))
        return;
    const QDateTime adesso = sessione.dialogo.adesso();
    const QDir cartella(sessione.cartelle.database);
    const auto fatta = [&] {
        // The pattern ends in .mdb, so an interrupted copy ending in .nuovo doesn't count as made.
        return !cartella.entryList({u"*BACKUP%1*.mdb"_s.arg(adesso.toString(u"yyyyMMdd"_s))}).isEmpty();
    };
    if (fatta())
        return;
    try {
        const BloccoTabella unoPerVolta(sessione.db, u"#copia"_s);
        // Another workstation may have finished its copy between the first look and the lock.
        if (fatta())
            return;
        for (const QString &interrotta : cartella.entryList({u"*BACKUP*.mdb.nuovo"_s}))
            QFile::remove(cartella.filePath(interrotta));
        LavoroLungo lavoro(u"Copia di sicurezza del giorno ..."_s);
        FileDatabase::copiaInUso(
            sessione.db, cartella.filePath(nomeBackup(sessione.postazione, sessione.edizione.codice, adesso)), &lavoro);
    } catch (const TabellaInUso &) {
        // Another workstation is making it.
    }
}
