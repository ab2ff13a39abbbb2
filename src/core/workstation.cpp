/*
 * Finds programs, databases and installation folders from the INI files that each program keeps
 * for the user; presenta has to run first, since leggi builds on the organization name.
 */
#include "core/workstation.h"

namespace {

QString leggi(const QString &applicazione, const QString &nome)
{
    // Upper case as in presenta, so that both reach the same file.
    return QSettings(QSettings::IniFormat, QSettings::UserScope, QCoreApplication::organizationName(),
                     applicazione.toUpper())
        .value(nome)
        .toString();
}

} // namespace

void PostazioneLocale::presenta(const QString &programma)
{
    QCoreApplication::setOrganizationName(u"Tessavorne"_s);
    QCoreApplication::setApplicationName(programma.toUpper());
    QSettings::setDefaultFormat(QSettings::IniFormat);
}

QString PostazioneLocale::programmaDi(const QString &applicazione)
{
    return leggi(applicazione, percorsoProgramma);
}

QString PostazioneLocale::databaseDi(const QString &applicazione)
{
    const QString scelto = leggi(applicazione, percorsoDatabase);
    const QString programma = programmaDi(applicazione);
    // A chosen path wins; otherwise /a/x.exe gives /a/Db/Kestrova.mdb, and with no program known
    // the result is empty.
    return scelto.isEmpty() && !programma.isEmpty() ? databaseUsuale(QFileInfo(programma).path()) : scelto;
}

QString PostazioneLocale::databaseUsuale(const QString &cartellaProgramma)
{
    return cartellaProgramma + u"/Db/Kestrova.mdb"_s;
}

Cartelle PostazioneLocale::installazioneDi(const QString &programma)
{
    Cartelle cartelle = Cartelle::di({});
    cartelle.programma = QFileInfo(programma).absolutePath() + u'/';
    // Climbs to the nearest folder with data/firma.pem. A folder with only data/schema ends the
    // search, and dati stays as Cartelle::di gave it.
    for (QDir cerca(cartelle.programma); !cerca.isRoot();) {
        if (cerca.exists(u"data/firma.pem"_s)) {
            cartelle.dati = cerca.absoluteFilePath(u"data/"_s);
            break;
        }
        if (cerca.exists(u"data/schema"_s) || !cerca.cdUp())
            break;
    }
    return cartelle;
}
