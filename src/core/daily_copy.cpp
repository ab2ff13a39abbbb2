#include "core/daily_copy.h"

#include "platform/database/database.h"

void copiaDelGiorno(const Sessione &sessione)
{
    const QString accanto = sessione.cartelle.padre();
    if (!QFileInfo::exists(accanto + u"BackupAutomatico.txt"_s)
        || QFileInfo::exists(accanto + u"NoBackupAutomatico.txt"_s))
        return;
    // Under the names that the database utility lists and restores.
    const QDateTime adesso = sessione.dialogo.adesso();
    const QDir cartella(sessione.cartelle.database);
    if (!cartella.entryList({u"*BACKUP%1*.mdb"_s.arg(adesso.toString(u"yyyyMMdd"_s))}).isEmpty())
        return;
    const QString nome = cartella.filePath(sessione.postazione.toUpper() + sessione.edizione.codice + u"BACKUP"_s
                                           + adesso.toString(u"yyyyMMddHHmmss"_s) + u".mdb"_s);
    const QString inCorso = nome + u".nuovo"_s;
    const auto pulisci = qScopeGuard([&inCorso] { QFile::remove(inCorso); });
    sessione.db.esegui(u"VACUUM INTO ?"_s, inCorso);
    if (!QFile::rename(inCorso, nome))
        throw Errore(u"Impossibile scrivere la copia di sicurezza %1."_s.arg(nome));
}
