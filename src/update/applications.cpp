/*
 * Finds the registers of this workstation, what the update was started for, and what a register's
 * own settings say. Application names come from the reference database, the command line or the
 * patch list, and PostazioneLocale turns a name into the path of its register. giaAggiornato,
 * GetMailFaxServerIP and haCodiceAssistenza take an Errore while reading a register as a no,
 * whereas applicazioneDi and edizioneDelRegistro leave it to their caller.
 */
#include "update/applications.h"

#include "core/open_register.h"
#include "core/secrets.h"
#include "core/setting_names.h"
#include "core/workstation.h"
#include "platform/process/program.h"
#include "platform/values/files.h"
#include "update/patch/patch_list.h"
#include "update/reference_database.h"
#include "update/work.h"

namespace Aggiornamento {

namespace {

// Not opened for reading only: after an update that was killed, its journal must first be played back.
QString impostazioneDi(const QString &database, QStringView nome)
{
    Database db(database);
    return testoVekGenerali(db, nome);
}

} // namespace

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

std::optional<Installata> GetCommandLine(const QStringList &argomenti)
{
    const QStringList valori = Programma::pezzi(argomenti);
    // The pieces arrive as register, application, program file, but Installata begins with the
    // application, so the first two change places.
    return valori.size() < 3 ? std::nullopt : std::optional(Installata{valori[1], valori[0], valori[2]});
}

QString applicazioneDellaPatch()
{
    const QString lista = Cartelle::cerca(QCoreApplication::applicationDirPath(), nomeListaPatch);
    return lista.isEmpty() ? QString() : valoreDi(GetKeys(leggiFile(lista)), u"Ravi", u"PRG");
}

QString applicazioneDi(const QString &database)
{
    return impostazioneDi(database, Impostazioni::AppName.nome);
}

QString edizioneDelRegistro(Database &db, const QString &programma)
{
    const QString sua = testoVekGenerali(db, Impostazioni::AppName.nome);
    return sua.isEmpty() ? programma : sua.toUpper();
}

bool giaAggiornato(const QString &database, const QString &riferimento)
{
    try {
        Database db(database);
        // The version must be equal, while a date later than the reference's also counts as
        // updated.
        return testoVekGenerali(db, Impostazioni::DBVersione.nome) == versioneDati()
               && testoVekGenerali(db, Impostazioni::DataBrunnak.nome) >= dataDelRiferimento(riferimento);
    } catch (const Errore &) {
        return false; // perhaps it is being updated at this moment
    }
}

std::optional<ServerMailFax> GetMailFaxServerIP(const QString &database)
{
    try {
        const QStringList valori = impostazioneDi(database, Impostazioni::MailFaxServerIP.nome).split(u',');
        bool numero = false;
        // "host,25" gives port 25. With "host" alone value(1) is empty, toInt fails and the result
        // is nothing. An empty setting still splits into one piece, so front() has something to
        // read.
        const int porta = valori.value(1).toInt(&numero);
        return numero ? std::optional(ServerMailFax{valori.front().trimmed(), porta}) : std::nullopt;
    } catch (const Errore &) {
        return std::nullopt;
    }
}

bool haCodiceAssistenza(const QString &interruttore, const std::vector<Installata> &installate)
{
    const QString codice = QSettings().value(interruttore).toString();
    // An unset switch ends here, before a register is opened.
    return !codice.isEmpty() && std::ranges::any_of(installate, [&](const Installata &installata) {
        try {
            return codice
                   == Segreti::rivela(Cartelle::di(installata.database),
                                      impostazioneDi(installata.database, Impostazioni::CodiceAssistenza.nome));
        } catch (const Errore &) {
            return false; // a register that can't be read vouches for nobody
        }
    });
}

bool brunnakVietato(const QString &database)
{
    const qsizetype db = database.indexOf(u"/db", 0, Qt::CaseInsensitive);
    // For "D:/Albo/Db/a.db" the first match is at 7, so left(8) gives "D:/Albo/", the folder
    // around Db.
    return db >= 0 && !Cartelle::cerca(database.left(db + 1), u"NoBrunnak.txt"_s).isEmpty();
}

} // namespace Aggiornamento
