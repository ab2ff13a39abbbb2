/*
 * Replaces a program file in up to three steps: back up the target, copy the signed source over
 * it, and put the backup back if that copy fails. Progress goes out as text through the caller's
 * function, and a failed step is reported there rather than returned.
 */
#include "programs/ferrumac/replacement.h"

#include "core/signed_copy.h"
#include "core/workstation.h"
#include "platform/process/program.h"
#include "platform/values/file_copy.h"

Sostituzione Sostituzione::GetCommandLine(const QStringList &argomenti)
{
    const QStringList valori = Programma::pezzi(argomenti);
    // A missing argument reads as an empty string here, so one test covers both cases. Source and
    // version aren't checked.
    if (valori.value(1).isEmpty())
        throw Errore(u"Manca il programma da aggiornare."_s);
    return {valori.value(0), valori.value(1), valori.value(2)};
}

QString Sostituzione::backup() const
{
    // A three-letter suffix is replaced, any other is kept: "a.exe" gives "a.BAK", "a.so" gives
    // "a.so.BAK".
    return QFileInfo(destinazione).suffix().size() == 3 ? destinazione.chopped(3) + u"BAK"_s : destinazione + u".BAK"_s;
}

void Sostituzione::esegui(Dialogo &dialogo, const std::function<void(const QString &)> &scrivi) const
{
    const auto passo = [&](const QString &testo, const QString &seFallisce, const std::function<void()> &copia) {
        scrivi(testo);
        const bool fatto = CopiaConRiprova(dialogo, std::chrono::seconds(60), copia);
        scrivi(fatto ? u" fatto!\n"_s : u" ERRORE!\n\n"_s + seFallisce + u'\n');
        return fatto;
    };
    const auto BackupVersione = [this] { copiaFile(destinazione, backup()); };
    // With the key of the installation: this program lies in the shared folder, where anybody may put another.
    const auto AggiornaVersione = [this] {
        copiaFirmata(PostazioneLocale::installazioneDi(destinazione), sorgente, destinazione,
                     QVersionNumber::fromString(versione));
    };
    const auto RipristinaVersione = [this] { copiaFile(backup(), destinazione); };

    // The order matters: without a backup the target isn't touched, and the restore runs only when
    // the backup succeeded and the update didn't.
    if (passo(u"Eseguo il backup della versione corrente..."_s, u"Impossibile fare il Backup del programma !"_s,
              BackupVersione)
        && !passo(u"Aggiorno alla versione %1..."_s.arg(versione), u"Impossibile aggiornare il  programma !"_s,
                  AggiornaVersione))
        passo(u"Ripristino la vecchia versione..."_s, u"Impossibile ripristinare la vecchia versione !"_s,
              RipristinaVersione);
}
