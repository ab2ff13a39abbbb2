/*
 * Unwraps the content of a CMS envelope with OpenSSL. The file name alone decides whether
 * unwrapping is tried; the bytes are then read as binary and, if that fails, as Base64.
 */
#include "protocol/service/signed_file.h"

#include <openssl/cms.h>

namespace Protocollo {

namespace {

// Nothing when it is no signed file, or holds its content elsewhere.
std::optional<QByteArray> contenutoDi(const QByteArray &firmato)
{
    // The BIO reads straight from the caller's bytes without copying them, so they must outlive
    // it.
    const std::unique_ptr<BIO, decltype(&BIO_free)> file(BIO_new_mem_buf(firmato.constData(), int(firmato.size())),
                                                         &BIO_free);
    const std::unique_ptr<CMS_ContentInfo, decltype(&CMS_ContentInfo_free)> busta(d2i_CMS_bio(file.get(), nullptr),
                                                                                  &CMS_ContentInfo_free);
    ASN1_OCTET_STRING **const contenuto = busta ? CMS_get0_content(busta.get()) : nullptr;
    // A detached signature has an envelope but no content, and ends here like an unreadable file.
    if (!contenuto || !*contenuto)
        return std::nullopt;
    return QByteArray(reinterpret_cast<const char *>(ASN1_STRING_get0_data(*contenuto)),
                      ASN1_STRING_length(*contenuto));
}

} // namespace

std::optional<QByteArray> senzaFirma(const QString &nome, const QByteArray &file)
{
    if (!nome.endsWith(u".p7m", Qt::CaseInsensitive))
        return file;
    std::optional<QByteArray> contenuto = contenutoDi(file);
    if (!contenuto) // some programs write it as text
        contenuto = contenutoDi(QByteArray::fromBase64(file));
    return contenuto;
}

} // namespace Protocollo
