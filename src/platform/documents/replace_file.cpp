#include "platform/documents/replace_file.h"

#include "platform/values/error.h"

void sostituisciFile(const QString &da, const QString &a)
{
    QFile finito(da);
    QSaveFile finale(a);
    if (!finito.open(QIODevice::ReadOnly))
        throw Errore(u"Impossibile leggere il file %1: %2"_s.arg(QDir::toNativeSeparators(da), finito.errorString()));
    if (!finale.open(QIODevice::WriteOnly) || finale.write(finito.readAll()) != finito.size() || !finale.commit())
        throw Errore(u"Impossibile scrivere il file %1: %2"_s.arg(QDir::toNativeSeparators(a), finale.errorString()));
}
