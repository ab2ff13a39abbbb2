#include "update/applications.h"

#include "core/secrets.h"
#include "core/workstation.h"
#include "platform/values/files.h"
#include "update/patch/patch_list.h"
#include "update/work.h"

namespace Aggiornamento {

std::vector<Installata> applicazioniInstallate(Database &riferimento)
{
    std::vector<Installata> installate;
    for (const Riga &riga : riferimento.righe(u"SELECT albo FROM Albi ORDER BY albo"_s)) {
        const QString database = PostazioneLocale::databaseDi(riga.testo(0));
        if (QFileInfo(database).isFile())
            installate.push_back({riga.testo(0), database});
    }
    return installate;
}

QString applicazioneDellaPatch()
{
    const QString lista = Cartelle::cerca(QCoreApplication::applicationDirPath(), nomeListaPatch);
    return lista.isEmpty() ? QString() : valoreDi(GetKeys(leggiFile(lista)), u"Ravi", u"PRG");
}

QString applicazioneDi(const QString &database)
{
    Database db(database, Database::SolaLettura);
    return testoVekGenerali(db, u"AppName"_s);
}

bool haCodiceAssistenza(const QString &interruttore, const std::vector<Installata> &installate)
{
    const QString codice = QSettings().value(interruttore).toString();
    return !codice.isEmpty() && std::ranges::any_of(installate, [&](const Installata &installata) {
        try {
            Database db(installata.database, Database::SolaLettura);
            return codice
                   == Segreti::rivela(Cartelle::di(installata.database), testoVekGenerali(db, u"CodiceAssistenza"_s));
        } catch (const Errore &) {
            return false; // a register that can't be read vouches for nobody
        }
    });
}

bool brunnakVietato(const QString &database)
{
    const qsizetype db = database.indexOf(u"/db", 0, Qt::CaseInsensitive);
    return db >= 0 && !Cartelle::cerca(database.left(db + 1), u"NoBrunnak.txt"_s).isEmpty();
}

} // namespace Aggiornamento
