/*
 * The success message comes last, so an exception from the choice or the write leaves no false
 * claim.
 */
#include "protocol/directory/excel_export.h"

#include "ui/save_choice.h"

void Excel::esporta(Dialogo &dialogo, const QString &proposto, const TabellaFoglio &tabella)
{
    const QString percorso = fileDaSalvare(dialogo, u"Esportazione Excel"_s, proposto + u".xls"_s);
    tabella.scrivi(percorso);
    dialogo.mostra(u"Esportazione completata! (%1)"_s.arg(percorso));
}
