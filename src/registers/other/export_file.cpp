#include "registers/other/export_file.h"

#include "ui/progress.h"

namespace {

// The file that was written; none when the user gave up.
QString chiediEScrivi(Dialogo &dialogo, const QString &proposta, const QString &filtro,
                      const AltriRegistri::Esportazione &scrivi)
{
    const QString percorso = dialogo.salvaFile(u"Esportazione Excel"_s, proposta, filtro);
    if (!percorso.isEmpty()) {
        const Clessidra attesa;
        scrivi(percorso);
    }
    return percorso;
}

} // namespace

void AltriRegistri::esportaElenco(Dialogo &dialogo, QString &proposta, const Esportazione &scrivi)
{
    const QString percorso = chiediEScrivi(dialogo, proposta, u"File Excel (*.xls)"_s, scrivi);
    if (percorso.isEmpty())
        return;
    proposta = percorso;
    dialogo.mostra(u"Esportazione terminata correttamente!"_s);
}

void AltriRegistri::esportaDaMenu(Dialogo &dialogo, const QString &proposta, const Esportazione &scrivi)
{
    const QString percorso = chiediEScrivi(dialogo, proposta, u"Foglio Excel (*.xls)"_s, scrivi);
    if (!percorso.isEmpty())
        dialogo.mostra(u"Esportazione completata! (%1)"_s.arg(QDir::toNativeSeparators(percorso)));
}
