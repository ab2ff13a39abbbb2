#pragma once

#include "ui/dialogue.h"
#include "ui/save_choice.h"

namespace Quote {

// Where to save an Excel 97-2003 workbook; stops without a word when the user gives up.
inline QString scegliCartellaExcel(Dialogo &dialogo, const QString &titolo, const QString &proposta,
                                   const QString &filtro)
{
    const QString scelto = fileDaSalvare(dialogo, titolo, proposta, filtro);
    if (scelto.endsWith(u".xls"_s, Qt::CaseInsensitive))
        return scelto;
    // The dialog has asked about another name.
    const QString percorso = scelto + u".xls"_s;
    dialogo.rifiutaFileUfficio(percorso);
    proseguiSe(
        !QFileInfo::exists(percorso)
        || dialogo.confermaConNo(u"Il file %1 esiste già. Sostituirlo?"_s.arg(QDir::toNativeSeparators(percorso))));
    return percorso;
}

} // namespace Quote
