#include "core/daily_copy.h"

#include "platform/database/database.h"

QString nomeBackup(const QString &postazione, const QString &applicazione, const QDateTime &momento)
{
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
    if (!cartella.entryList({u"*BACKUP%1*.mdb"_s.arg(adesso.toString(u"yyyyMMdd"_s))}).isEmpty())
        return;
    const QString nome = cartella.filePath(nomeBackup(sessione.postazione, sessione.edizione.codice, adesso));
    const QString inCorso = nome + u".nuovo"_s;
    const auto pulisci = qScopeGuard([&inCorso] { QFile::remove(inCorso); });
    sessione.db.esegui(u"VACUUM INTO ?"_s, inCorso);
    if (!QFile::rename(inCorso, nome))
        throw Errore(u"Impossibile scrivere la copia di sicurezza %1."_s.arg(nome));
}
