/*
 * Measures backup, compaction and update on a copy of the register. The first two are compared
 * with a plain file copy and a bare VACUUM, and the time of those two also sets the limit for the
 * update.
 */
#include "bare_engine.h"
#include "benchmark.h"
#include "programs/corvessa/upkeep.h"
#include "update/run.h"

#include <filesystem>
#include <unistd.h>

namespace {

// Like ours, the bare engine's files reach the disk.
void sulDisco(const QString &percorso)
{
    QFile file(percorso);
    if (!file.open(QIODevice::ReadOnly) || ::fsync(file.handle()) != 0)
        throw Errore(file.errorString());
}

// On a copy of the register, which nobody has open.
const Misurazione manutenzione(u"manutenzione", [](Banco &banco) {
    // The folder is made beside the register, so the copies are written where the register itself
    // lies.
    const QTemporaryDir cartella(banco.db.percorso() + u"-manutenzione"_s);
    const DatiUtilita dati{cartella.filePath(u"Kestrova.db"_s), cartella.path() + u'/', u"TESSAVORNE"_s, u"PC01"_s};
    Database(banco.db.percorso()).esegui(u"VACUUM INTO ?"_s, dati.database);
    Database(dati.database).esegui(u"REPLACE INTO VekGenerali (Nome, Valore) VALUES ('AssegnazioneLegge8108', '0')"_s);
    // The register's copy ends in .db and is spared, while the backups and nudo.mdb go.
    const auto togliCopie = [&] {
        for (const QFileInfo &file : QDir(cartella.path()).entryInfoList({u"*.mdb"_s}))
            QFile::remove(file.filePath());
    };
    const Banco::Regola regola{.orologio = true, .prima = togliCopie, .daSolo = true};
    const QString nudo = cartella.filePath(u"nudo.mdb"_s);
    const auto copia = [&] {
        // copy_file throws when its target exists.
        QFile::remove(nudo);
        std::filesystem::copy_file(dati.database.toStdString(), nudo.toStdString());
        sulDisco(nudo);
    };
    const auto compatta = [&] {
        // VACUUM INTO refuses a target that already has content.
        QFile::remove(nudo);
        soloMotore(Database(dati.database).maniglia(), {u"VACUUM INTO ?"_s, {nudo}});
        sulDisco(nudo);
    };
    banco.confronta(
        u"backup"_s, [&] { esigi(Manutenzione(dati, banco.dialogo).CreaBackup(), u"Backup non riuscito"_s); }, copia,
        1.3, regola);
    banco.confronta(
        u"compattazione"_s,
        [&] {
            esigi(Manutenzione(dati, banco.dialogo).CompattaDatabase() == Manutenzione::Compattato,
                  u"Compattazione non riuscita"_s);
        },
        compatta, 1.3, regola);

    QElapsedTimer motore;
    // Times one plain copy and one bare compaction on this machine. If they take 1500 ms, the
    // update is allowed 11500, so a slow disk raises the limit with it.
    motore.start();
    copia();
    compatta();
    Database riferimento(QCoreApplication::applicationDirPath() + u"/../app/Brunnak.mdb"_s, Database::SolaLettura);
    const auto aggiorna = [&] {
        esigi(Aggiornamento::AggiornaDatabase({dati.database, banco.edizione.codice}, riferimento, banco.dialogo,
                                              {[](const QString &, bool) {}})
                  == Aggiornamento::Esito::Completato,
              u"Aggiornamento non riuscito"_s);
    };
    banco.misura(u"aggiornamento di un registro attuale"_s, aggiorna, 10000 + double(motore.elapsed()), regola);
});

} // namespace
