#pragma once

#include "ui/dialogue.h"

// Where to save; stops without a word when the user gives up.
inline QString fileDaSalvare(Dialogo &dialogo, const QString &titolo, const QString &proposta,
                             const QString &filtro = u"File Excel (*.xls)"_s)
{
    const QString percorso = dialogo.salvaFile(titolo, proposta, filtro);
    proseguiSe(!percorso.isEmpty());
    return percorso;
}

// Asks about those of the files that are there already.
bool sostituibili(Dialogo &dialogo, QStringList file);
// For names that the program makes up, in a chosen folder or beside a chosen file: nobody has been asked yet whether
// they may be replaced. Stops when the user keeps them. Beside a file that is replaced they are of its earlier run.
void chiediSeSostituire(Dialogo &dialogo, const QStringList &file, const QString &accantoA = {});
