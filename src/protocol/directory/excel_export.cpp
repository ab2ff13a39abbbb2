#include "protocol/directory/excel_export.h"

#include "ui/progress.h"

QString Excel::scegliFile(Dialogo &dialogo, const QString &titolo, const QString &proposto)
{
    const QString percorso = dialogo.salvaFile(titolo, proposto + u".xls"_s, u"File Excel (*.xls)"_s);
    proseguiSe(!percorso.isEmpty());
    return percorso;
}

void Excel::scrivi(const QString &percorso, const Tabella &tabella)
{
    const Clessidra attesa;
    ScrittoreFogli fogli(percorso);
    fogli.foglio(tabella.nome, tabella.colonne);
    for (const QVariantList &riga : tabella.righe)
        fogli.riga(riga);
    fogli.concludi();
}

void Excel::esporta(Dialogo &dialogo, const QString &proposto, const Tabella &tabella)
{
    const QString percorso = scegliFile(dialogo, u"Esportazione Excel"_s, proposto);
    scrivi(percorso, tabella);
    dialogo.mostra(u"Esportazione completata! (%1)"_s.arg(percorso));
}
