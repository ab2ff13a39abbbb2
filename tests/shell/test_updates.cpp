#include "core/daily_copy.h"
#include "core/signature.h"
#include "shell/updates.h"
#include "support/test_main.h"
#include "support/test_register.h"

#include <openssl/evp.h>
#include <openssl/pem.h>

// What comes from outside runs only with the maker's signature; a copy of the database is one that opens again.
class TestAggiornamenti : public QObject
{
    Q_OBJECT

private slots:
    void firma();
    void versione_data();
    void versione();
    void senzaSito();
    void copia();
};

namespace {

using Chiave = std::unique_ptr<EVP_PKEY, decltype(&EVP_PKEY_free)>;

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
    const QByteArray pem(testo, lunghezza);
    BIO_free(memoria);
    return pem;
}

QByteArray firmaDi(const Chiave &chiave, const QByteArray &contenuto)
{
    QByteArray firma(64, '\0');
    size_t lunghezza = 64;
    EVP_MD_CTX *contesto = EVP_MD_CTX_new();
    EVP_DigestSignInit(contesto, nullptr, nullptr, nullptr, chiave.get());
    EVP_DigestSign(contesto, reinterpret_cast<uchar *>(firma.data()), &lunghezza,
                   reinterpret_cast<const uchar *>(contenuto.constData()), size_t(contenuto.size()));
    EVP_MD_CTX_free(contesto);
    return firma;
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

    QVERIFY_THROWS_EXCEPTION(Errore, verificaFirma(cartelle, programma)); // no key installed
    scrivi(cartelle.dati + u"firma.pem"_s, pubblica(casa));
    QVERIFY_THROWS_EXCEPTION(Errore, verificaFirma(cartelle, programma)); // not signed
    scrivi(programma + u".sig"_s, firmaDi(estraneo, "programma"));
    QVERIFY_THROWS_EXCEPTION(Errore, verificaFirma(cartelle, programma)); // by somebody else
    scrivi(programma + u".sig"_s, firmaDi(casa, "programma"));
    verificaFirma(cartelle, programma);
    scrivi(programma, "programma cambiato");
    QVERIFY_THROWS_EXCEPTION(Errore, verificaFirma(cartelle, programma));
}

void TestAggiornamenti::versione_data()
{
    QTest::addColumn<QString>("readMe");
    QTest::addColumn<QVersionNumber>("versione");
    QTest::newRow("fra altre righe") << u"Ravi\r\nVers. 1.0.10 del 3/2/2026\r\nNovità: 2.5"_s
                                     << QVersionNumber(1, 0, 10);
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

void TestAggiornamenti::copia()
{
    RegistroProva prova;
    const QDir cartella(prova.sessione.cartelle.database);
    copiaDelGiorno(prova.sessione);
    QVERIFY(cartella.entryList({u"*BACKUP*"_s}).isEmpty());

    scrivi(prova.sessione.cartelle.padre() + u"BackupAutomatico.txt"_s, {});
    prova.iscritto(u"ROSSI"_s, u"ANNA"_s);
    copiaDelGiorno(prova.sessione);
    prova.dialogo.impostaAdesso(prova.dialogo.adesso().addSecs(3600));
    copiaDelGiorno(prova.sessione); // the day's first start has done it
    QCOMPARE(cartella.entryList({u"*BACKUP*"_s}), QStringList{u"BANCOTESSAVORNEBACKUP20260316103000.mdb"_s});
    Database copia(cartella.filePath(u"BANCOTESSAVORNEBACKUP20260316103000.mdb"_s));
    QVERIFY(copia.esiste(u"SELECT 1 FROM ragioniere WHERE ds_cognome = 'ROSSI'"_s));
}

PROVA(TestAggiornamenti)
#include "test_updates.moc"
