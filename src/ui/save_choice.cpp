/*
 * Asks for leave before files are overwritten, with one question for them all.
 */
#include "ui/save_choice.h"

bool sostituibili(Dialogo &dialogo, QStringList file)
{
    // Only files already there count: if three remain, the question names the first and mentions 2
    // others.
    file.removeIf([](const QString &percorso) { return !QFileInfo::exists(percorso); });
    if (file.isEmpty())
        return true;
    const QString primo = QDir::toNativeSeparators(file.first());
    return dialogo.confermaConNo(file.size() == 1 ? u"Il file %1 esiste già. Sostituirlo?"_s.arg(primo)
                                                  : u"Il file %1 e altri %2 esistono già. Sostituirli?"_s.arg(
                                                      primo, QString::number(file.size() - 1)));
}

void chiediSeSostituire(Dialogo &dialogo, const QStringList &file, const QString &accantoA)
{
    for (const QString &percorso : file)
        dialogo.rifiutaFileUfficio(percorso);
    // If accantoA exists, the question is skipped.
    proseguiSe(QFileInfo::exists(accantoA) || sostituibili(dialogo, file));
}
