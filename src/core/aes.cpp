/*
 * Ciphers and deciphers whole byte arrays through OpenSSL's EVP functions. Both directions share
 * one routine, in which the presence of a seal chooses GCM and its absence CBC. A failure there
 * gives an empty optional, while a failure to get random bytes throws.
 */
#include "core/aes.h"

#include "platform/values/error.h"

#include <openssl/evp.h>
#include <openssl/rand.h>

namespace {

const uchar *byte(const QByteArray &dati)
{
    return reinterpret_cast<const uchar *>(dati.constData());
}

uchar *byte(QByteArray &dati, int da = 0)
{
    // The non-const data() detaches an array that shares its bytes, so writing here leaves other
    // copies of it alone.
    return reinterpret_cast<uchar *>(dati.data()) + da;
}

std::optional<QByteArray> esegui(bool cifra, const QByteArray &chiave, const QByteArray &iv, const QByteArray &dati,
                                 QByteArray *sigillo)
{
    const std::unique_ptr<EVP_CIPHER_CTX, decltype(&EVP_CIPHER_CTX_free)> contesto(EVP_CIPHER_CTX_new(),
                                                                                   &EVP_CIPHER_CTX_free);
    const EVP_CIPHER *modo = sigillo ? EVP_aes_256_gcm() : EVP_aes_256_cbc();
    // CBC pads up to a whole block, so the result can be longer than the input by as much as one
    // block.
    QByteArray risultato(dati.size() + EVP_CIPHER_block_size(modo), '\0');
    int corpo = 0;
    int coda = 0;
    // OpenSSL reads the key and the vector through bare pointers, so their lengths are checked
    // before it sees them. When deciphering with GCM, the seal has to be set before the final
    // call, which is what compares it.
    if (chiave.size() != Aes::lunghezzaChiave || iv.size() != EVP_CIPHER_iv_length(modo)
        || EVP_CipherInit_ex(contesto.get(), modo, nullptr, byte(chiave), byte(iv), cifra) != 1
        || EVP_CipherUpdate(contesto.get(), byte(risultato), &corpo, byte(dati), int(dati.size())) != 1
        || (sigillo && !cifra
            && EVP_CIPHER_CTX_ctrl(contesto.get(), EVP_CTRL_GCM_SET_TAG, int(sigillo->size()), byte(*sigillo)) != 1)
        || EVP_CipherFinal_ex(contesto.get(), byte(risultato, corpo), &coda) != 1)
        return std::nullopt;
    // The seal covers the whole text, so it can be read only after the final call.
    if (sigillo && cifra) {
        sigillo->resize(Aes::lunghezzaSigillo);
        if (EVP_CIPHER_CTX_ctrl(contesto.get(), EVP_CTRL_GCM_GET_TAG, Aes::lunghezzaSigillo, byte(*sigillo)) != 1)
            return std::nullopt;
    }
    // Ciphering 20 bytes with CBC reserves 36: the update writes 16 and the final call 16 more, so
    // 32 are kept.
    return risultato.first(corpo + coda);
}

} // namespace

QByteArray Aes::casuali(int quanti)
{
    QByteArray dati(quanti, '\0');
    if (RAND_bytes(byte(dati), quanti) != 1)
        throw Errore(u"Impossibile generare una chiave."_s);
    return dati;
}

std::optional<QByteArray> Aes::cifra(const QByteArray &chiave, const QByteArray &iv, const QByteArray &chiaro,
                                     QByteArray *sigillo)
{
    return esegui(true, chiave, iv, chiaro, sigillo);
}

std::optional<QByteArray> Aes::decifra(const QByteArray &chiave, const QByteArray &iv, const QByteArray &cifrato,
                                       QByteArray *sigillo)
{
    return esegui(false, chiave, iv, cifrato, sigillo);
}
