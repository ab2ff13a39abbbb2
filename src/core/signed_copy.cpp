/*
 * Puts a signed file in place only after a copy of it, made next to the target, has passed
 * verificaFirma. The copy lives in a temporary folder that vanishes when copiaFirmata ends, also
 * by an exception. provaScrittura tests a folder in the same way, by creating a temporary one in
 * it, and CopiaConRiprova repeats any copying function that throws an Errore.
 */
#include "core/signed_copy.h"

#include "core/error_log.h"
#include "core/signature.h"
#include "platform/values/file_copy.h"

namespace {

// An archive doesn't say so.
bool eProgramma(const QString &percorso)
{
    // A file that can't be opened gives no bytes and counts as no program.
    QFile file(percorso);
    const QByteArray inizio = file.open(QIODevice::ReadOnly) ? file.read(4) : QByteArray();
    return inizio == "\177ELF" || inizio.startsWith("#!");
}

[[noreturn]] void nonScrivibile(const QString &cartella, const QTemporaryDir &prova)
{
    throw Errore(u"Impossibile scrivere in %1: %2\nL'aggiornamento va fatto da un utente che può scrivere lì."_s.arg(
        QDir::toNativeSeparators(cartella), prova.errorString()));
}

} // namespace

void provaScrittura(const QString &cartella)
{
    if (const QTemporaryDir prova(cartella + u"/.prova"_s); !prova.isValid())
        nonScrivibile(cartella, prova);
}

void copiaFirmata(const Cartelle &cartelle, const QString &sorgente, const QString &destinazione,
                  const QVersionNumber &minima)
{
    const QFileInfo vecchio(destinazione);
    const QTemporaryDir accanto(vecchio.absolutePath() + u"/.nuovo"_s);
    if (!accanto.isValid())
        nonScrivibile(vecchio.absolutePath(), accanto);
    // The copy takes the name of the source, not of the target, because the signature covers the
    // name.
    const QString nuovo = accanto.filePath(QFileInfo(sorgente).fileName());
    copiaFile(sorgente, nuovo);
    copiaFile(sorgente + u".sig"_s, nuovo + u".sig"_s);
    // The default minima is a null version, below which nothing lies, so it refuses none.
    if (verificaFirma(cartelle, nuovo) < minima)
        throw Errore(u"Il file %1 non è della versione annunciata."_s.arg(QDir::toNativeSeparators(sorgente)));

    const bool programma = eProgramma(nuovo);
    // A replaced file hands its permissions on; a new one keeps those of the copy.
    QFile::Permissions permessi = vecchio.exists() ? vecchio.permissions() : QFile::permissions(nuovo);
    if (programma)
        permessi |= QFile::ExeOwner | QFile::ExeGroup | QFile::ExeOther;
    QFile::setPermissions(nuovo, permessi);
    mettiAlPosto(nuovo, destinazione);
    // This has to follow the line that puts the program in place: canonicalFilePath() is empty for
    // a file that doesn't exist. It also follows links, so the signature lands beside the real
    // file.
    if (programma)
        mettiAlPosto(nuovo + u".sig"_s, QFileInfo(destinazione).canonicalFilePath() + u".sig"_s);
}

bool CopiaConRiprova(Dialogo &dialogo, std::chrono::seconds limite, const std::function<void()> &copia)
{
    // The deadline is looked at only after a failure, so even a limit of 0 allows one attempt.
    for (const QDateTime scadenza = dialogo.adesso().addSecs(limite.count());;) {
        try {
            copia();
            return true;
        } catch (const Errore &errore) {
            if (dialogo.adesso() >= scadenza) {
                annotaErrorLog(dialogo, u"CopiaConRiprova"_s, QString::fromUtf8(errore.what()));
                return false;
            }
        }
        dialogo.attendi(std::chrono::milliseconds(500));
    }
}
