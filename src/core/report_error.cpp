/*
 * Shows an exception to the user in words chosen by its dynamic type: a Rifiuto brings its own
 * text, icon and title, a database error is shown with source and number, except for a record in
 * use, and the rest give their what().
 */
#include "core/report_error.h"

#include "platform/database/errors.h"

namespace {

QString descrivi(const std::exception &errore, const QString &sorgente)
{
    const auto *database = dynamic_cast<const ErroreDatabase *>(&errore);
    if (!database)
        return QString::fromUtf8(errore.what());
    if (dynamic_cast<const RecordInUso *>(database))
        return database->descrizione();
    return sorgente + u"\nSi è verificato l'errore: "_s + QString::number(database->numero()) + u'\n'
           + database->descrizione() + u'!';
}

} // namespace

void segnalaErrore(Dialogo &dialogo, const std::exception &errore, const QString &sorgente)
{
    if (const auto *rifiuto = dynamic_cast<const Rifiuto *>(&errore)) {
        // A Rifiuto without text ends in silence.
        if (!rifiuto->testo.isEmpty())
            dialogo.mostra(rifiuto->testo, rifiuto->icona, rifiuto->titolo);
        return;
    }
    dialogo.mostra(descrivi(errore, sorgente), Icona::Errore, u"Attenzione!"_s);
}
