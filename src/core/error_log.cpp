/*
 * Records an error as a block of text at the end of error.log and shows it in a box.
 * scriviErrorLog() composes the details, annotaErrorLog() puts procedure, date and time before
 * them, and aggiungi() writes to the first folder that accepts it.
 */
#include "core/error_log.h"

#include "platform/database/errors.h"
#include "platform/values/format.h"

namespace {

// An installation may give its users no right to write into the program folder.
void aggiungi(const QString &blocco)
{
    const QString nome = u"/error.log"_s;
    // When neither folder takes the block, nothing is reported.
    for (const QString &cartella : {QCoreApplication::applicationDirPath(),
                                    QStandardPaths::writableLocation(QStandardPaths::AppLocalDataLocation)}) {
        QFile file(cartella + nome);
        if (QDir().mkpath(cartella) && file.open(QIODevice::Append | QIODevice::Text)
            && file.write(blocco.toUtf8()) >= 0)
            return;
    }
}

} // namespace

void annotaErrorLog(const Dialogo &dialogo, const QString &procedura, const QString &testo)
{
    const QDateTime adesso = dialogo.adesso();
    aggiungi(u"Procedura: "_s + procedura + u"\nData: "_s + testoData(adesso.date()) + u"\nOra: "_s
             + adesso.toString(u"HH:mm:ss"_s) + u'\n' + testo + u"\n\n"_s);
}

void scriviErrorLog(Dialogo &dialogo, const QString &procedura, const std::exception &errore, bool fatale)
{
    // The pointer cast gives null for other exceptions, which are then logged as number 0.
    const auto *database = dynamic_cast<const ErroreDatabase *>(&errore);
    const QString numero = u"Errore N° "_s + QString::number(database ? database->numero() : 0);
    const QString dettagli =
        u"Sorgente: "_s + QCoreApplication::applicationName() + u"\nDescrizione: "_s + QString::fromUtf8(errore.what());
    // Written first, so the entry exists even if the program ends while the box is open.
    annotaErrorLog(dialogo, procedura, numero + u'\n' + dettagli);

    const QString titolo = QCoreApplication::applicationName();
    dialogo.mostra(procedura + u'\n' + numero + u'\n' + dettagli, Icona::Avviso, titolo);
    if (fatale)
        dialogo.mostra(u"Errore irreversibile.\nIl programma verrà terminato."_s, Icona::Errore, titolo);
}
