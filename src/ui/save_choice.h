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
