/*
 * Computes the SHA-256 of a file block by block, and reads back the one kept in a file beside it.
 * The two functions don't call each other: comparing the results is left to the caller.
 */
#include "protocol/service/fingerprint.h"

#include "platform/values/error.h"
#include "platform/values/files.h"

#include <openssl/evp.h>

namespace Protocollo {

QString CalcolaImpronta(const QString &FilePath)
{
    const std::unique_ptr<EVP_MD_CTX, decltype(&EVP_MD_CTX_free)> calcolo(EVP_MD_CTX_new(), &EVP_MD_CTX_free);
    QFile file(FilePath);
    bool riuscito = file.open(QIODevice::ReadOnly | QIODevice::Unbuffered)
                    && EVP_DigestInit_ex(calcolo.get(), EVP_sha256(), nullptr);
    QByteArray blocco(1 << 17, Qt::Uninitialized);
    // read() gives 0 at the end, which ends the loop, and -1 on an error, which clears riuscito,
    // so a half-read file throws instead of yielding a digest.
    for (qint64 letti = 0; riuscito && (letti = file.read(blocco.data(), blocco.size())) != 0;)
        riuscito = letti > 0 && EVP_DigestUpdate(calcolo.get(), blocco.constData(), size_t(letti));

    QByteArray impronta(32, Qt::Uninitialized);
    if (!riuscito || !EVP_DigestFinal_ex(calcolo.get(), reinterpret_cast<uchar *>(impronta.data()), nullptr))
        throw Errore(u"Impossibile calcolare l'impronta del file %1: %2"_s.arg(QDir::toNativeSeparators(FilePath),
                                                                               file.errorString()));
    return QString::fromLatin1(impronta.toHex().toUpper());
}

std::optional<QString> improntaArchiviata(const QString &percorso)
{
    if (!QFileInfo::exists(percorso + estensioneImpronta))
        return std::nullopt;
    // Only the first line counts, without the blanks around it.
    return QString::fromLatin1(leggiFile(percorso + estensioneImpronta)).section(u'\n', 0, 0).trimmed();
}

} // namespace Protocollo
