/*
 * Checks signatures with OpenSSL and finds the path from which a program is to be started.
 * trovaProgramma takes the installed file as it is; one beside the database goes through
 * copiaDaEseguire, whose call of copiaFirmata comes back to verificaFirma for the copy. A failed
 * check throws, so no path is returned then.
 */
#include "core/signature.h"

#include "core/session.h"
#include "core/signed_copy.h"

#include <openssl/evp.h>
#include <openssl/pem.h>

namespace {

QByteArray leggi(const QString &percorso)
{
    QFile file(percorso);
    if (!file.open(QIODevice::ReadOnly))
        throw Errore(u"Manca il file %1: la firma del programma non può essere verificata."_s.arg(
            QDir::toNativeSeparators(percorso)));
    return file.readAll();
}

const uchar *byte(const QByteArray &dati)
{
    return reinterpret_cast<const uchar *>(dati.constData());
}

} // namespace

QVersionNumber verificaFirma(const Cartelle &cartelle, const QString &file)
{
    const QByteArray pem = leggi(cartelle.dati + u"firma.pem"_s);
    const QByteArray sigillo = leggi(file + u".sig"_s); // a line with the version, then the signature
    // The line keeps its newline: "1.4\n" takes four bytes and the signature starts at the fifth.
    // Without a newline indexOf() gives -1, versione is empty and the file is refused below.
    const QByteArray versione = sigillo.left(sigillo.indexOf('\n') + 1);
    const QByteArray firma = sigillo.mid(versione.size());
    // The signing side must join the same bytes in the same order. As the name is among them, a
    // renamed file no longer matches.
    const QByteArray contenuto = QFileInfo(file).fileName().toUtf8() + '\n' + versione + leggi(file);

    const std::unique_ptr<BIO, decltype(&BIO_free)> testo(BIO_new_mem_buf(pem.constData(), int(pem.size())), &BIO_free);
    const std::unique_ptr<EVP_PKEY, decltype(&EVP_PKEY_free)> chiave(
        PEM_read_bio_PUBKEY(testo.get(), nullptr, nullptr, nullptr), &EVP_PKEY_free);
    const std::unique_ptr<EVP_MD_CTX, decltype(&EVP_MD_CTX_free)> verifica(EVP_MD_CTX_new(), &EVP_MD_CTX_free);
    // The key is tested before it is used. EVP_DigestVerify() returns 0 for a mismatch and may
    // return a negative number for other errors, so only 1 counts as success.
    if (versione.isEmpty() || !chiave
        || EVP_DigestVerifyInit(verifica.get(), nullptr, nullptr, nullptr, chiave.get()) != 1
        || EVP_DigestVerify(verifica.get(), byte(firma), size_t(firma.size()), byte(contenuto),
                            size_t(contenuto.size()))
               != 1) {
        throw Errore(u"La firma del file %1 non è valida: il file non viene usato.\nAvvisa l'assistenza."_s.arg(
            QDir::toNativeSeparators(file)));
    }
    // Parsing stops at the newline, which therefore does no harm.
    return QVersionNumber::fromString(QString::fromLatin1(versione));
}

QString trovaProgramma(const Cartelle &cartelle, const QString &nome)
{
    if (const QString installato = cartelle.programma + nome; QFileInfo(installato).isExecutable())
        return installato;
    const QString condiviso = cartelle.database + nome;
    if (!QFileInfo(condiviso).isExecutable())
        throw Errore(u"Il programma %1 non è installato!"_s.arg(nome));
    return copiaDaEseguire(cartelle, condiviso);
}

QString copiaDaEseguire(const Cartelle &cartelle, const QString &programma)
{
    const QString propria = Cartelle::perDaFuori();
    const QString copia = propria + QFileInfo(programma).fileName();
    copiaFirmata(cartelle, programma, copia);
    QFile::link(cartelle.dati, propria + u"data"_s); // it looks for them from its own folder upwards
    return copia;
}

bool programmaPresente(const Cartelle &cartelle, const QString &nome)
{
    return QFileInfo(cartelle.programma + nome).isExecutable() || QFileInfo(cartelle.database + nome).isExecutable();
}
