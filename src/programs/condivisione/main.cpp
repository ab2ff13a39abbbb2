// Started on two workstations at once, tells whether a folder on the network can hold a register: ProvaCondivisione
// PATH

#include "programs/condivisione/share_trial.h"

// Runs the trial of the folder given as the one argument and turns its result into messages and an
// exit code. The code is 0 when the folder passed or help was asked for, 2 for wrong arguments,
// and 1 when a fault was found or the trial threw.
int main(int argc, char **argv)
{
    const QCoreApplication app(argc, argv);
    const QStringList argomenti = QCoreApplication::arguments();
    if (argomenti.size() != 2 || argomenti[1].startsWith(u'-')) {
        qInfo("ProvaCondivisione CARTELLA, nello stesso momento su due postazioni");
        return argomenti.value(1) == u"--help" ? 0 : 2;
    }
    try {
        qInfo("In attesa dell'altra postazione ...");
        const ProvaCondivisione esito = provaCondivisione(argomenti[1]);
        QStringList guasti;
        // Damage comes first because persi keeps its 0 when the counter can't be read. Otherwise
        // the loss is told out of 2 * 300 = 600 steps.
        if (esito.danneggiato)
            guasti << u"il file della prova si è danneggiato o non ha risposto"_s;
        else if (esito.persi != 0)
            guasti << u"%1 passi su %2 sono andati persi"_s.arg(esito.persi).arg(2 * ProvaCondivisione::passi);
        if (esito.tardiva)
            guasti << u"una postazione non vede subito i file che l'altra crea"_s;
        if (guasti.isEmpty()) {
            qInfo("La cartella va bene: nessun passo è andato perso.");
            return 0;
        }
        qCritical("Questa cartella rovinerebbe il registro: %s.\nVedere OFFICE.md, \"The share\".",
                  qPrintable(guasti.join(u"; "_s)));
    } catch (const std::exception &errore) {
        qCritical("%s", errore.what());
    }
    return 1;
}
