#include "core/secrets.h"

#include <openssl/evp.h>
#include <openssl/rand.h>

namespace {

constexpr int lunghezzaChiave = 32;
constexpr int lunghezzaIv = 12;
constexpr int lunghezzaSigillo = 16;
const QString segno = u"aes:"_s;

uchar *byte(QByteArray &dati, int da = 0)
{
    return reinterpret_cast<uchar *>(dati.data()) + da;
}

QByteArray casuali(int quanti)
{
    QByteArray dati(quanti, '\0');
    if (RAND_bytes(byte(dati), quanti) != 1)
        throw Errore(u"Impossibile generare una chiave."_s);
    return dati;
}

// Made by the first workstation that needs it. Renaming never replaces the key that another one has just made.
void creaChiave(const QString &percorso)
{
    QTemporaryFile nuova(percorso);
    if (!nuova.open() || nuova.write(casuali(lunghezzaChiave)) != lunghezzaChiave)
        throw Errore(u"Impossibile scrivere il file %1: %2"_s.arg(percorso, nuova.errorString()));
    nuova.close();
    // Who may read the folder may read the key.
    nuova.setPermissions(QFileInfo(QFileInfo(percorso).path()).permissions()
                         & (QFile::ReadOwner | QFile::ReadGroup | QFile::ReadOther));
    if (nuova.rename(percorso))
        nuova.setAutoRemove(false);
}

QByteArray leggiChiave(const Cartelle &cartelle)
{
    const QString percorso = cartelle.padre() + u"segreti.key"_s;
    if (!QFileInfo::exists(percorso))
        creaChiave(percorso);
    QFile file(percorso);
    const QByteArray chiave = file.open(QIODevice::ReadOnly) ? file.readAll() : QByteArray();
    if (chiave.size() != lunghezzaChiave)
        throw Errore(u"Il file %1 non è leggibile: le password memorizzate restano protette."_s.arg(percorso));
    return chiave;
}

using Cifrario = std::unique_ptr<EVP_CIPHER_CTX, decltype(&EVP_CIPHER_CTX_free)>;

// AES-256-GCM in one go; the seal is written when ciphering and checked when deciphering.
std::optional<QByteArray> aes(bool cifra, QByteArray chiave, QByteArray iv, QByteArray dati, QByteArray &sigillo)
{
    const Cifrario contesto(EVP_CIPHER_CTX_new(), &EVP_CIPHER_CTX_free);
    QByteArray risultato(dati.size(), '\0');
    int scritti = 0;
    if (EVP_CipherInit_ex(contesto.get(), EVP_aes_256_gcm(), nullptr, byte(chiave), byte(iv), cifra) != 1
        || EVP_CipherUpdate(contesto.get(), byte(risultato), &scritti, byte(dati), int(dati.size())) != 1)
        return std::nullopt;
    if (!cifra && EVP_CIPHER_CTX_ctrl(contesto.get(), EVP_CTRL_GCM_SET_TAG, lunghezzaSigillo, byte(sigillo)) != 1)
        return std::nullopt;
    if (EVP_CipherFinal_ex(contesto.get(), byte(risultato, scritti), &scritti) != 1)
        return std::nullopt;
    if (cifra && EVP_CIPHER_CTX_ctrl(contesto.get(), EVP_CTRL_GCM_GET_TAG, lunghezzaSigillo, byte(sigillo)) != 1)
        return std::nullopt;
    return risultato;
}

} // namespace

QString Segreti::proteggi(const Cartelle &cartelle, const QString &testo)
{
    if (testo.isEmpty())
        return {};
    const QByteArray iv = casuali(lunghezzaIv);
    QByteArray sigillo(lunghezzaSigillo, '\0');
    const auto cifrato = aes(true, leggiChiave(cartelle), iv, testo.toUtf8(), sigillo);
    if (!cifrato)
        throw Errore(u"Impossibile proteggere la password."_s);
    return segno + QString::fromLatin1((iv + sigillo + *cifrato).toBase64());
}

QString Segreti::rivelaOAvvisa(const Sessione &sessione, const QString &protetto, const QString &diChi)
{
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
    if (!protetto.startsWith(segno))
        return protetto;
    const QByteArray dati = QByteArray::fromBase64(protetto.mid(segno.size()).toLatin1());
    QByteArray sigillo = dati.mid(lunghezzaIv, lunghezzaSigillo);
    const auto chiaro = sigillo.size() == lunghezzaSigillo ? aes(false, leggiChiave(cartelle), dati.left(lunghezzaIv),
                                                                 dati.mid(lunghezzaIv + lunghezzaSigillo), sigillo)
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
    for (const Testuale &codice : codici)
        attesi << rivela(sessione.cartelle, sessione.impostazioni(codice));
    const auto digitato = sessione.dialogo.chiediPassword(u"Inserisci la password"_s, u"Richesta Password"_s);
    return digitato && !digitato->isEmpty() && attesi.contains(*digitato);
}
