/*
 * Brings a new register into use in two steps. nuovoRegistro works from the command line, creates
 * the empty file and stores its path in the settings; completaPrimoAvvio works on a session after
 * the login and has an administrator fill in the order's data. A register without a city counts as
 * not yet filled in.
 */
#include "shell/first_start.h"

#include "core/empty_register.h"
#include "core/window.h"
#include "core/workstation.h"

int nuovoRegistro(const QStringList &argomenti)
{
    const QString programma = QFileInfo(argomenti.first()).completeBaseName().toUpper();
    // The option must be among the arguments: without it indexOf gives -1 and the sum is 0, the
    // program's own path. If it comes last, value() gives an empty string and the usual path is
    // taken.
    const QString scelto = argomenti.value(argomenti.indexOf(opzioneNuovoRegistro) + 1);
    const QString percorso = scelto.isEmpty() ? PostazioneLocale::databaseUsuale(QCoreApplication::applicationDirPath())
                                              : QFileInfo(scelto).absoluteFilePath();
    try {
        const Edizione &edizione = Edizione::trova(programma);
        if (edizione.codice != programma)
            throw Errore(u"Un registro si crea con il programma della propria professione, non con "_s + programma);
        if (!percorso.endsWith(u".mdb", Qt::CaseInsensitive))
            throw Errore(u"Indicare il file del registro, per esempio /srv/ordine/Db/Kestrova.mdb"_s);
        creaRegistroVuoto(percorso, edizione);
    } catch (const std::exception &errore) {
        QTextStream(stderr) << QString::fromUtf8(errore.what()) << Qt::endl;
        return 1;
    }
    PostazioneLocale::presenta(programma);
    // Comes after the try block, so a failed creation returns before the path is stored.
    QSettings().setValue(PostazioneLocale::percorsoDatabase, percorso);
    QTextStream(stdout) << u"Creato il registro %1\nAvviare %2: chiederà l'amministratore e i dati dell'ente."_s.arg(
        percorso, programma)
                        << Qt::endl;
    return 0;
}

bool completaPrimoAvvio(Sessione &sessione)
{
    sessione.collegio = Collegio::leggi(sessione.db); // another workstation may have done it during the login
    if (!sessione.collegio.citta.isEmpty() || !sessione.utente.amministratore())
        return true;
    Catalogo::apri(sessione, u"frm03"_s, {.operazione = u"A"_s}, nullptr);
    sessione.collegio = Collegio::leggi(sessione.db);
    return !sessione.collegio.citta.isEmpty();
}
