/*
 * Turns a login password into a text that carries all that is needed to check it later: scheme,
 * cost, salt and hash, separated by dollar signs. The check repeats the same computation with the
 * stored salt and cost, so hashes made at another cost remain valid.
 */
#include "core/password.h"

#include "platform/values/error.h"

#include <openssl/crypto.h>
#include <openssl/evp.h>
#include <openssl/rand.h>

namespace {

constexpr int lunghezzaSale = 16;
constexpr int lunghezzaHash = 32;

struct Costo
{
    int log2n = 15;
    int r = 8;
    int p = 3;
};

QByteArray scrypt(const QString &password, const QByteArray &sale, Costo costo)
{
    // An accented letter may arrive as one character or as letter and accent; normalising gives
    // both the same bytes, and so the same hash.
    const QByteArray testo = password.normalized(QString::NormalizationForm_C).toUtf8();
    QByteArray hash(lunghezzaHash, '\0');
    const quint64 n = quint64(1) << costo.log2n;
    // Twice the 128 * n * r bytes of scrypt's main table. With the default cost: 256 * 32768 * 8 =
    // 64 MiB.
    const quint64 memoria = 256 * n * quint64(costo.r);
    if (EVP_PBE_scrypt(testo.constData(), size_t(testo.size()), reinterpret_cast<const uchar *>(sale.constData()),
                       size_t(sale.size()), n, quint64(costo.r), quint64(costo.p), memoria,
                       reinterpret_cast<uchar *>(hash.data()), lunghezzaHash)
        != 1)
        throw Errore(u"Impossibile verificare la password."_s);
    return hash;
}

} // namespace

QString Password::cifra(const QString &password)
{
    QByteArray sale(lunghezzaSale, '\0');
    if (RAND_bytes(reinterpret_cast<uchar *>(sale.data()), lunghezzaSale) != 1)
        throw Errore(u"Impossibile cifrare la password."_s);
    const Costo costo;
    return u"scrypt$%1$%2$%3$%4$%5"_s.arg(costo.log2n)
        .arg(costo.r)
        .arg(costo.p)
        .arg(QString::fromLatin1(sale.toBase64()), QString::fromLatin1(scrypt(password, sale, costo).toBase64()));
}

bool Password::corrisponde(const QString &password, const QString &cifrata)
{
    const QStringList parti = cifrata.split(u'$');
    if (parti.size() != 6 || parti[0] != u"scrypt")
        return false;
    // toInt gives 0 for what is no number, and the lower bounds below refuse it.
    const Costo costo{parti[1].toInt(), parti[2].toInt(), parti[3].toInt()};
    // A tampered cost must not stop the workstation.
    if (costo.log2n < 1 || costo.log2n > 20 || costo.r < 1 || costo.r > 32 || costo.p < 1 || costo.p > 16)
        return false;
    const QByteArray attesa = QByteArray::fromBase64(parti[5].toLatin1());
    const QByteArray trovata = scrypt(password, QByteArray::fromBase64(parti[4].toLatin1()), costo);
    // The sizes come first because CRYPTO_memcmp reads the same count from both; its time does not
    // depend on where they differ.
    return attesa.size() == trovata.size()
           && CRYPTO_memcmp(attesa.constData(), trovata.constData(), size_t(attesa.size())) == 0;
}
