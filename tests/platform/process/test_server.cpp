/*
 * Tries out ServerProva, the helper that runs a server program for other tests, with openssl as
 * the server and as its client. A server that ends at once must be reported with what it wrote.
 */
#include "support/test_server.h"

#include "platform/process/program.h"
#include "support/test_main.h"

class TestServerProva : public QObject
{
    Q_OBJECT

private slots:
    void rispondeConIlSuoCertificatoFincheVive();
    void chiNonParteDiceIlPerche();
};

void TestServerProva::rispondeConIlSuoCertificatoFincheVive()
{
    ServerProva server(ServerProva::SenzaPrivilegi);
    QVERIFY(server.utente() != u"root");
    const auto [certificato, chiave] = server.certificato();
    const QString indirizzo = u"127.0.0.1:%1"_s.arg(server.porta());
    server.avvia(u"openssl"_s,
                 {u"s_server"_s, u"-www"_s, u"-accept"_s, indirizzo, u"-cert"_s, certificato, u"-key"_s, chiave});
    const Programma cliente{u"openssl"_s,
                            {u"s_client"_s, u"-connect"_s, indirizzo, u"-CAfile"_s, certificato, u"-verify_ip"_s,
                             u"127.0.0.1"_s, u"-verify_return_error"_s}};
    // With -verify_return_error the client fails on a certificate that does not fit, so 0 means
    // that both the certificate and its address were accepted.
    QCOMPARE(cliente.esegui().codice, 0);
    server.ferma();
    // The same client must fail now, which shows that the earlier answer came from this server.
    QVERIFY(cliente.esegui().codice != 0);
}

void TestServerProva::chiNonParteDiceIlPerche()
{
    try {
        ServerProva().avvia(u"sh"_s, {u"-c"_s, u"echo regole sbagliate >&2"_s});
        QFAIL("nessun errore");
    } catch (const Errore &errore) {
        QVERIFY(QByteArray(errore.what()).contains("regole sbagliate"));
    }
}

PROVA(TestServerProva)
#include "test_server.moc"
