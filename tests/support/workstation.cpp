/*
 * Points Qt's settings, the XDG folders and SANE at one folder, so that tests leave those of the
 * real user alone.
 */
#include "support/workstation.h"

#include "platform/values/files.h"

void preparaPostazione(const QString &cartella)
{
    QCoreApplication::setOrganizationName(u"Prove"_s);
    QSettings::setDefaultFormat(QSettings::IniFormat);
    QSettings::setPath(QSettings::IniFormat, QSettings::UserScope, cartella);
    for (const char *nome : {"XDG_CONFIG_HOME", "XDG_DATA_HOME", "XDG_CACHE_HOME", "XDG_RUNTIME_DIR"})
        qputenv(nome, QFile::encodeName(cartella));
    // SANE loads the backends that dll.conf names, here only its test one.
    scriviFile(cartella + u"/dll.conf"_s, "test\n");
    scriviFile(cartella + u"/test.conf"_s, "number_of_devices 2\ntest-picture \"Color pattern\"\n");
    qputenv("SANE_CONFIG_DIR", QFile::encodeName(cartella));
}
