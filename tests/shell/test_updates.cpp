/*
 * Checks the signature rules, the search for a newer version and the daily copy of the database.
 * The tests that need signatures make their own Ed25519 keys, install the public one as firma.pem
 * and write .sig files through firmaDi(), in the form that verificaFirma() reads. Two tests run a
 * TCP server on the local machine, one that is silent and one that never finishes.
 */
#include "core/daily_copy.h"
#include "core/signature.h"
#include "platform/database/reading.h"
#include "platform/values/files.h"
#include "shell/updates.h"
#include "support/impatient_user.h"
#include "support/test_main.h"
#include "support/test_register.h"

#include <QTcpServer>
#include <QTcpSocket>
#include <openssl/evp.h>
#include <openssl/pem.h>

// What comes from outside runs only with the maker's signature; a copy of the database is one that opens again.
class TestAggiornamenti : public QObject
{
    Q_OBJECT

private slots:
    void programmaAccantoAlDatabase();
    void unaDataNuovaNonBasta();
    void firma();
    void versione_data();
    void versione();
    void senzaSito();
    void unSitoMutoSiInterrompe();
    void unSitoSenzaFineSiInterrompe();
    void copia();
};

namespace {

using Chiave = std::unique_ptr<EVP_PKEY, decltype(&EVP_PKEY_free)>;

// Replaces the whole content of a file that exists, which the tests rely on to swap programs and
// signatures. A failed check here ends this function only, not the test that called it.
void scrivi(const QString &percorso, const QByteArray &contenuto)
{
    QFile file(percorso);
    QVERIFY(file.open(QIODevice::WriteOnly) && file.write(contenuto) == contenuto.size());
}

QByteArray pubblica(const Chiave &chiave)
{
    BIO *memoria = BIO_new(BIO_s_mem());
    PEM_write_bio_PUBKEY(memoria, chiave.get());
    char *testo = nullptr;
    const long lunghezza = BIO_get_mem_data(memoria, &testo);
    // Copies the text, because testo points into the memory that BIO_free releases.
    const QByteArray pem(testo, lunghezza);
    BIO_free(memoria);
    return pem;
}

// Signs the file name, the version and the contents, parted by line breaks: Ferrumac, 1.2,
// programma. As name and version are covered too, a signature doesn't fit another file or version.
// The result is the version, a line break and the 64 raw bytes of the signature.
QByteArray firmaDi(const Chiave &chiave, const QString &percorso, const QByteArray &versione = "1.2")
{
    QFile file(percorso);
    file.open(QIODevice::ReadOnly);
    const QByteArray contenuto = QFileInfo(percorso).fileName().toUtf8() + '\n' + versione + '\n' + file.readAll();
    QByteArray firma(64, '\0');
    size_t lunghezza = 64;
    EVP_MD_CTX *contesto = EVP_MD_CTX_new();
    // No digest is named, since Ed25519 does its own hashing and signs the whole message in one
    // call.
    EVP_DigestSignInit(contesto, nullptr, nullptr, nullptr, chiave.get());
    EVP_DigestSign(contesto, reinterpret_cast<uchar *>(firma.data()), &lunghezza,
                   reinterpret_cast<const uchar *>(contenuto.constData()), size_t(contenuto.size()));
    EVP_MD_CTX_free(contesto);
    return versione + '\n' + firma;
}

} // namespace

void TestAggiornamenti::firma()
{
    const QTemporaryDir cartella;
    Cartelle cartelle;
    cartelle.dati = cartella.path() + u'/';
    const QString programma = cartella.filePath(u"Ferrumac"_s);
    const Chiave casa(EVP_PKEY_Q_keygen(nullptr, nullptr, "ED25519"), &EVP_PKEY_free);
    const Chiave estraneo(EVP_PKEY_Q_keygen(nullptr, nullptr, "ED25519"), &EVP_PKEY_free);
    scrivi(programma, "programma");

    // From here each step changes one thing and builds on the files that the step before has left.
    QVERIFY_THROWS_EXCEPTION(Errore, verificaFirma(cartelle, programma)); // no key installed
    scrivi(cartelle.dati + u"firma.pem"_s, pubblica(casa));
    QVERIFY_THROWS_EXCEPTION(Errore, verificaFirma(cartelle, programma)); // not signed
    scrivi(programma + u".sig"_s, firmaDi(estraneo, programma));
    QVERIFY_THROWS_EXCEPTION(Errore, verificaFirma(cartelle, programma)); // by somebody else
    // Turns 1.2 in the first line into 9.2 and leaves the signature itself alone.
    scrivi(programma + u".sig"_s, firmaDi(casa, programma).replace(0, 1, "9"));
    QVERIFY_THROWS_EXCEPTION(Errore, verificaFirma(cartelle, programma)); // for another version
    scrivi(programma + u".sig"_s, firmaDi(casa, programma));
    QCOMPARE(verificaFirma(cartelle, programma), QVersionNumber(1, 2));
    scrivi(programma, "programma cambiato");
    QVERIFY_THROWS_EXCEPTION(Errore, verificaFirma(cartelle, programma));
}

void TestAggiornamenti::versione_data()
{
    QTest::addColumn<QString>("readMe");
    QTest::addColumn<QVersionNumber>("versione");
    // Only the number after Vers. counts, not the date or the 2.5 further down, and the last part
    // of 1.0.10 is read as ten.
    QTest::newRow("fra altre righe") << u"Ravi\r\nVers. 1.0.10 del 3/2/2026\r\nNovità: 2.5"_s
                                     << QVersionNumber(1, 0, 10);
    // A number without Vers. before it gives a null version.
    QTest::newRow("senza versione") << u"Ravi 3.0"_s << QVersionNumber();
}

void TestAggiornamenti::versione()
{
    QFETCH(QString, readMe);
    QTEST(Aggiornamenti::versioneDichiarata(readMe), "versione");
}

void TestAggiornamenti::senzaSito()
{
    RegistroProva prova;
    QVERIFY(!Aggiornamenti::controllaAllAvvio(prova.sessione));
    QVERIFY(prova.dialogo.detti().isEmpty());
}

void TestAggiornamenti::unSitoMutoSiInterrompe()
{
    RegistroProva prova;
    QTcpServer sito;
    // The system accepts the connection but nothing ever replies, so the wait ends only when the
    // user breaks it off.
    QVERIFY(sito.listen(QHostAddress::LocalHost));
    prova.impostazioni.ScriviByNome(u"SitoAggiornamenti"_s, u"http://127.0.0.1:%1"_s.arg(sito.serverPort()));
    // Must exist before the call below, which blocks until it is interrupted.
    const UtenteImpaziente utente;
    QVERIFY_THROWS_EXCEPTION(Interrotto, Aggiornamenti::controllaSito(prova.sessione));
}

void TestAggiornamenti::unSitoSenzaFineSiInterrompe()
{
    RegistroProva prova;
    QTcpServer sito;
    QVERIFY(sito.listen(QHostAddress::LocalHost));
    connect(&sito, &QTcpServer::newConnection, this, [&sito] {
        QTcpSocket *linea = sito.nextPendingConnection();
        // There is no Content-Length, and each write that gets through leads to the next, so the
        // reply has no end. The version stands in its first line; the reading must stop by itself,
        // as no user interrupts it here.
        linea->write("HTTP/1.1 200 OK\r\n\r\nVers. 0.1\n");
        connect(linea, &QTcpSocket::bytesWritten, linea, [linea] { linea->write(QByteArray(10'000, 'x')); });
    });
    prova.impostazioni.ScriviByNome(u"SitoAggiornamenti"_s, u"http://127.0.0.1:%1"_s.arg(sito.serverPort()));
    // The site's 0.1 is lower than 1.2, so there is nothing new.
    QCoreApplication::setApplicationVersion(u"1.2"_s);
    QVERIFY(!Aggiornamenti::controllaSito(prova.sessione, u"Niente di nuovo"_s));
    QCOMPARE(prova.dialogo.detti(), QStringList{u"Niente di nuovo"_s});
}

void TestAggiornamenti::copia()
{
    RegistroProva prova;
    const QDir cartella(prova.sessione.cartelle.database);
    // Without BackupAutomatico.txt no copy is made; an empty one, as written below, is enough.
    copiaDelGiorno(prova.sessione);
    QVERIFY(cartella.entryList({u"*BACKUP*"_s}).isEmpty());

    scrivi(prova.sessione.cartelle.padre() + u"BackupAutomatico.txt"_s, {});
    prova.iscritto(u"ROSSI"_s, u"ANNA"_s);
    {
        // The copy must also work while a reading is open, and leave that reading usable.
        const Lettura insieme(prova.db);
        QVERIFY(prova.db.esiste(u"SELECT 1 FROM ragioniere"_s));
        copiaDelGiorno(prova.sessione);
        QVERIFY(prova.db.esiste(u"SELECT 1 FROM ragioniere"_s));
    }
    // Now it is 11:30 on the same day: there is still one file, and its name has the time of the
    // first call, 10:30:00.
    prova.dialogo.impostaAdesso(prova.dialogo.adesso().addSecs(3600));
    copiaDelGiorno(prova.sessione); // the day's first start has done it
    QCOMPARE(cartella.entryList({u"*BACKUP*"_s}), QStringList{u"BANCOTESSAVORNEBACKUP20260316103000.mdb"_s});
    Database copia(cartella.filePath(u"BANCOTESSAVORNEBACKUP20260316103000.mdb"_s));
    QVERIFY(copia.esiste(u"SELECT 1 FROM ragioniere WHERE ds_cognome = 'ROSSI'"_s));
}

void TestAggiornamenti::programmaAccantoAlDatabase()
{
    const QTemporaryDir installata;
    const QTemporaryDir condivisa;
    const Cartelle cartelle{installata.path() + u'/', condivisa.path() + u'/', installata.path() + u'/'};
    const Chiave casa(EVP_PKEY_Q_keygen(nullptr, nullptr, "ED25519"), &EVP_PKEY_free);
    scrivi(cartelle.dati + u"firma.pem"_s, pubblica(casa));
    const QString nome = u"Corvessa"_s;
    const auto metti = [&nome](const QString &cartella) {
        scrivi(cartella + nome, "programma");
        QFile::setPermissions(cartella + nome, QFile::ReadOwner | QFile::ExeOwner);
    };

    metti(cartelle.database);
    // There is no .sig beside it yet, so a program in the database folder is refused.
    QVERIFY_THROWS_EXCEPTION(Errore, trovaProgramma(cartelle, nome));
    scrivi(cartelle.database + nome + u".sig"_s, firmaDi(casa, cartelle.database + nome));
    // The signed program comes back as a copy, not as its path in the database folder.
    const QString copia = trovaProgramma(cartelle, nome);
    scrivi(cartelle.database + nome, "scambiato dopo il controllo");
    QCOMPARE(leggiFile(copia), "programma");
    QVERIFY(QFileInfo(copia).isExecutable());
    // The program folder comes first: its file is returned by its own path and needs no .sig.
    metti(cartelle.programma);
    QCOMPARE(trovaProgramma(cartelle, nome), cartelle.programma + nome);
}

void TestAggiornamenti::unaDataNuovaNonBasta()
{
    RegistroProva prova;
    const QTemporaryDir condivisa;
    prova.sessione.cartelle.dati = condivisa.path() + u'/';
    QCoreApplication::setApplicationVersion(u"1.2"_s);
    QSettings().setValue(u"DBSECTION/dbshare"_s, condivisa.path());
    // Removes the setting also when a failed check leaves the test early.
    const auto pulisci = qScopeGuard([] { QSettings().remove(u"DBSECTION/dbshare"_s); });
    const Chiave casa(EVP_PKEY_Q_keygen(nullptr, nullptr, "ED25519"), &EVP_PKEY_free);
    scrivi(condivisa.filePath(u"firma.pem"_s), pubblica(casa));
    // The update is looked for under the running program's own file name.
    const QString programma = condivisa.filePath(QFileInfo(QCoreApplication::applicationFilePath()).fileName());
    scrivi(programma, "programma");

    // The file has just been written, but its signed version 1.1 is below the running 1.2, so
    // nothing is offered.
    scrivi(programma + u".sig"_s, firmaDi(casa, programma, "1.1"));
    QVERIFY(!Aggiornamenti::controllaAllAvvio(prova.sessione));
    QCOMPARE(prova.dialogo.detti(), QStringList());
    // Versions compare part by part as numbers: 10 is above 2, so 1.10 is newer than 1.2, though
    // not as text.
    scrivi(programma + u".sig"_s, firmaDi(casa, programma, "1.10"));
    prova.dialogo.rispondi(Risposta::No);
    QVERIFY(!Aggiornamenti::controllaAllAvvio(prova.sessione));
    QVERIFY(prova.dialogo.detti().join(u' ').startsWith(u"È disponibile"_s));
}

PROVA(TestAggiornamenti)
#include "test_updates.moc"
