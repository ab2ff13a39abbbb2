/*
 * Encrypts the passwords that the program stores, and reads them back. A protected text is a
 * prefix and the base64 of IV, seal and ciphertext, in that order; proteggi puts it together and
 * rivela takes it apart. Both read the key from its file at each use, and the file is made when it
 * is missing.
 */
#include "core/secrets.h"

#include "core/aes.h"
#include "platform/values/files.h"

namespace {

// Part of the stored layout: with another length rivela would cut the existing texts in the wrong
// places.
constexpr int lunghezzaIv = 12;
const QString segno = u"aes:"_s;

// Made by the first workstation that needs it. Who may read the folder may read the key.
void creaChiave(const QString &percorso)
{
    // The key takes over the folder's read permissions and no others: a folder with 750 gives a
    // file with 440.
    creaFile(percorso, Aes::casuali(Aes::lunghezzaChiave),
             QFileInfo(QFileInfo(percorso).path()).permissions()
                 & (QFile::ReadOwner | QFile::ReadGroup | QFile::ReadOther));
}

QByteArray leggiChiave(const Cartelle &cartelle)
{
    // A full disk has left some offices an empty one. It stays, and the next takes its place: of two workstations that
    // deleted it at the same time, one could delete the key with which the other has already encrypted something.
    QString percorso = cartelle.padre() + u"segreti.key"_s;
    const QString seconda = cartelle.padre() + u"segreti2.key"_s;
    // Once the second file exists it is used whatever the first holds, so that all workstations
    // stay with one key.
    if (const QFileInfo prima(percorso); QFileInfo::exists(seconda) || (prima.exists() && prima.size() == 0))
        percorso = seconda;
    if (!QFileInfo::exists(percorso))
        creaChiave(percorso);
    QFile file(percorso);
    // Read back even when just made, so that the key in use is the one on disk. A file that does
    // not open leaves an empty array, which the length check refuses.
    const QByteArray chiave = file.open(QIODevice::ReadOnly) ? file.readAll() : QByteArray();
    if (chiave.size() != Aes::lunghezzaChiave)
        throw Errore(u"Il file %1 non è leggibile: le password memorizzate restano protette."_s.arg(percorso));
    return chiave;
}

} // namespace

QString Segreti::proteggi(const Cartelle &cartelle, const QString &testo)
{
    if (testo.isEmpty())
        return {};
    // A new IV each time, so that the same password does not give the same text twice.
    const QByteArray iv = Aes::casuali(lunghezzaIv);
    QByteArray sigillo;
    const auto cifrato = Aes::cifra(leggiChiave(cartelle), iv, testo.toUtf8(), &sigillo);
    if (!cifrato)
        throw Errore(u"Impossibile proteggere la password."_s);
    return segno + QString::fromLatin1((iv + sigillo + *cifrato).toBase64());
}

QString Segreti::rivelaOAvvisa(const Sessione &sessione, const QString &protetto, const QString &diChi)
{
    // For callers that can go on without the password: the error becomes a warning that begins
    // with diChi, and the result is empty.
    try {
        return rivela(sessione.cartelle, protetto);
    } catch (const Errore &errore) {
        sessione.dialogo.avvisa(diChi + u": "_s + QString::fromUtf8(errore.what()));
        return {};
    }
}

bool Segreti::protetto(const QString &memorizzato)
{
    return memorizzato.startsWith(segno);
}

QString Segreti::rivela(const Cartelle &cartelle, const QString &protetto)
{
    // A text without the prefix was stored unencrypted and is returned as it is.
    if (!protetto.startsWith(segno))
        return protetto;
    const QByteArray dati = QByteArray::fromBase64(protetto.mid(segno.size()).toLatin1());
    QByteArray sigillo = dati.mid(lunghezzaIv, Aes::lunghezzaSigillo);
    // Data too short to hold a whole seal is not decrypted at all, and ends in the same error as a
    // failed decryption.
    const auto chiaro = sigillo.size() == Aes::lunghezzaSigillo
                            ? Aes::decifra(leggiChiave(cartelle), dati.left(lunghezzaIv),
                                           dati.mid(lunghezzaIv + Aes::lunghezzaSigillo), &sigillo)
                            : std::nullopt;
    if (!chiaro)
        throw Errore(u"Una password memorizzata non è più leggibile: va inserita di nuovo."_s);
    return QString::fromUtf8(*chiaro);
}

bool Segreti::chiediCodice(const Sessione &sessione, const Testuale &codice)
{
    return chiediUnCodice(sessione, {codice});
}

bool Segreti::chiediUnCodice(const Sessione &sessione, std::initializer_list<Testuale> codici)
{
    QStringList attesi;
    // A code that cannot be decrypted throws here, before the user is asked.
    for (const Testuale &codice : codici)
        attesi << rivela(sessione.cartelle, sessione.impostazioni(codice));
    const auto digitato = sessione.dialogo.chiediPassword(u"Inserisci la password"_s, u"Richesta Password"_s);
    // An empty entry is refused before the comparison; otherwise it would match a code that is not
    // set, which is revealed as an empty text.
    return digitato && !digitato->isEmpty() && attesi.contains(*digitato);
}
