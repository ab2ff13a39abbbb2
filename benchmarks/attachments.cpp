/*
 * Times the saving of a hundred PDFs attached to one incoming document, then sets the fingerprint
 * of a 100 MB file beside a plain OpenSSL loop. The first part works inside a transaction that is
 * left unconfirmed, the second on a file in a temporary folder.
 */
#include "protocol/service/attachments.h"

#include "benchmark.h"
#include "platform/values/files.h"
#include "protocol/service/fingerprint.h"
#include "support/sample_pdf.h"

#include <openssl/evp.h>

using namespace Protocollo;

static const Misurazione allegati(u"allegati", [](Banco &banco) {
    const Transazione daAnnullare(banco.db);
    banco.sessione.impostazioni.ScriviByNome(u"ProtocolloInformatico"_s, u"1"_s);
    banco.sessione.impostazioni.ScriviByNome(u"ProtocolloSegnatura"_s, u"T|6|8|N|0|"_s);
    cDocumento documento(banco.sessione, {2026, 0, 9'999'999, u"IN"_s}, banco.dialogo.oggi(), true);
    const QByteArray pdf = pdfDiProva();
    for (int i = 0; i < 100; ++i)
        documento.NuovoAllegato(u"lettera%1.pdf"_s.arg(i), pdf);
    // Measured by the clock, since the processor's time alone would leave out the disk.
    banco.misura(u"segnatura, impronta e archiviazione di 100 PDF"_s, [&] { documento.SalvaAllegati().metti(); }, 1500,
                 {.orologio = true});

    const QTemporaryDir cartella;
    const QString grande = cartella.filePath(u"grande"_s);
    scriviFile(grande, QByteArray(100'000'000, 'x'));
    const auto nudo = [&] {
        const std::unique_ptr<FILE, int (*)(FILE *)> file(std::fopen(qPrintable(grande), "rb"), &std::fclose);
        const std::unique_ptr<EVP_MD_CTX, decltype(&EVP_MD_CTX_free)> calcolo(EVP_MD_CTX_new(), &EVP_MD_CTX_free);
        std::array<uchar, 1 << 16> blocco;
        EVP_DigestInit_ex(calcolo.get(), EVP_sha256(), nullptr);
        // The last block is short: 100,000,000 bytes are 1,525 full blocks of 65,536 and one of
        // 57,600, so the digest takes the count read, not the size of the block.
        while (const size_t letti = std::fread(blocco.data(), 1, blocco.size(), file.get()))
            EVP_DigestUpdate(calcolo.get(), blocco.data(), letti);
        EVP_DigestFinal_ex(calcolo.get(), blocco.data(), nullptr);
    };
    banco.confronta(
        u"impronta di 100 MB"_s, [&] { CalcolaImpronta(grande); }, nudo);
});
