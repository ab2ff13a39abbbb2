#include "platform/mail/smtp.h"
#include "support/impatient_user.h"
#include "support/mail_server.h"
#include "support/test_main.h"

#include <QTcpServer>
#include <QTcpSocket>

using namespace Posta;

namespace {

Server verso(const ServerSmtp &server, Cifratura cifratura)
{
    return {u"127.0.0.1"_s, server.porta(), u"ordine"_s, u"segreta"_s, cifratura};
}

Messaggio per(const QString &indirizzo)
{
    return {.mittente = {{}, u"ordine@esempio.it"_s},
            .ccn = {{{}, u"anna@esempio.it"_s}, {{}, indirizzo}},
            .oggetto = u"Avviso"_s,
            .testo = u"Prima\n.\nDopo\n"_s};
}

// What the sending fails with; "!" before it when the address is at fault.
QString errore(const Server &server, const QString &indirizzo = u"bruno@esempio.it"_s)
{
    try {
        Corriere(server).spedisci(per(indirizzo));
    } catch (const IndirizzoRifiutato &rifiutato) {
        return u'!' + rifiutato.indirizzo;
    } catch (const ErroreServer &altro) {
        return QString::fromUtf8(altro.what());
    }
    return {};
}

} // namespace

class TestSmtp : public QObject
{
    Q_OBJECT

private slots:
    void aMessageArrivesWhole()
    {
        for (const auto &[sua, nostra] :
             {std::pair{ServerSmtp::StartTls, Cifratura::StartTls}, {ServerSmtp::Implicita, Cifratura::Implicita}}) {
            ServerSmtp server(sua);
            bool viva = false;
            QTimer::singleShot(0, [&] { viva = true; });
            Corriere corriere(verso(server, nostra));
            const QByteArray eml = corriere.spedisci(per(u"bruno@esempio.it"_s));
            QVERIFY(viva);
            QVERIFY(corriere.congeda());
            const auto ricevuti = server.ricevuti();
            QCOMPARE(ricevuti.size(), 1);
            QCOMPARE(ricevuti[0].destinatari, (QStringList{u"anna@esempio.it"_s, u"bruno@esempio.it"_s}));
            QCOMPARE(ricevuti[0].eml, eml);
        }
    }

    // Some end the connection after a few messages, or while the list waits: the next one must go all the same.
    void aListSharesOneConnection()
    {
        QTcpServer server;
        QVERIFY(server.listen(QHostAddress::LocalHost));
        int collegamenti = 0;
        int ricevuti = 0;
        connect(&server, &QTcpServer::newConnection, [&] {
            ++collegamenti;
            QTcpSocket *linea = server.nextPendingConnection();
            linea->write("220 pronto\r\n");
            connect(linea, &QTcpSocket::readyRead,
                    [&, linea, testo = QByteArray(), inTesto = false, suoi = 0]() mutable {
                        testo += linea->readAll();
                        if (!testo.endsWith(inTesto ? "\r\n.\r\n" : "\r\n"))
                            return;
                        const QByteArray comando = std::exchange(testo, {}).left(4);
                        if (std::exchange(inTesto, comando == "DATA")) {
                            ++ricevuti;
                            ++suoi;
                        }
                        linea->write(inTesto                          ? "354 avanti\r\n"
                                     : comando == "MAIL" && suoi == 3 ? "421 troppi messaggi\r\n"
                                     : comando == "QUIT"              ? "221 arrivederci\r\n"
                                                                      : "250 bene\r\n");
                    });
        });
        Corriere corriere({u"127.0.0.1"_s, server.serverPort(), {}, {}, Cifratura::Nessuna});
        for (int i = 0; i < 5; ++i)
            corriere.spedisci(per(u"bruno@esempio.it"_s));
        QVERIFY(corriere.congeda());
        QCOMPARE(ricevuti, 5);
        QCOMPARE(collegamenti, 2);
    }

    void aSilentServerIsLeft()
    {
        QTcpServer muto;
        QVERIFY(muto.listen(QHostAddress::LocalHost));
        const UtenteImpaziente utente;
        QVERIFY_THROWS_EXCEPTION(Interrotto, errore({u"127.0.0.1"_s, muto.serverPort(), {}, {}, Cifratura::Nessuna}));
    }

    // Each mail ends so: a server that says no farewell would hold the desk for minutes.
    void aFarewellIsNotWaitedForLong()
    {
        QTcpServer server;
        QVERIFY(server.listen(QHostAddress::LocalHost));
        connect(&server, &QTcpServer::newConnection, [&server] {
            QTcpSocket *linea = server.nextPendingConnection();
            linea->write("220 pronto\r\n");
            connect(linea, &QTcpSocket::readyRead, [linea, inTesto = false]() mutable {
                const QByteArray detto = linea->readAll();
                if (detto == "QUIT\r\n" || (inTesto && !detto.endsWith("\r\n.\r\n")))
                    return;
                inTesto = detto == "DATA\r\n";
                linea->write(inTesto ? "354 avanti\r\n" : "250 bene\r\n");
            });
        });
        Corriere corriere({u"127.0.0.1"_s, server.serverPort(), {}, {}, Cifratura::Nessuna});
        corriere.spedisci(per(u"bruno@esempio.it"_s));
        QElapsedTimer orologio;
        orologio.start();
        QVERIFY(!corriere.congeda());
        QVERIFY(orologio.elapsed() < 60000);
    }

    // Or it would stay in the queue, and go twice.
    void aMessageThatHasLeftIsWaitedFor()
    {
        QTcpServer lento;
        QVERIFY(lento.listen(QHostAddress::LocalHost));
        connect(&lento, &QTcpServer::newConnection, [&lento] {
            QTcpSocket *linea = lento.nextPendingConnection();
            linea->write("220 pronto\r\n");
            connect(linea, &QTcpSocket::readyRead, [linea, testo = QByteArray(), inTesto = false]() mutable {
                testo += linea->readAll();
                if (!testo.endsWith(inTesto ? "\r\n.\r\n" : "\r\n"))
                    return;
                if (std::exchange(inTesto, testo == "DATA\r\n"))
                    QTimer::singleShot(5000, linea, [linea] { linea->write("250 preso\r\n"); });
                else
                    linea->write(inTesto ? "354 avanti\r\n" : "250 bene\r\n");
                testo.clear();
            });
        });
        const UtenteImpaziente utente;
        QCOMPARE(errore({u"127.0.0.1"_s, lento.serverPort(), {}, {}, Cifratura::Nessuna}), QString());
    }

    void aRefusalSendsToNobody()
    {
        ServerSmtp server;
        const Server giusto = verso(server, Cifratura::StartTls);
        QCOMPARE(errore(giusto, u"b@rifiutato.example"_s), u"!b@rifiutato.example"_s);
        QVERIFY(errore(giusto, u"b@esempio.it>\r\nRCPT TO:<spia@esempio.it"_s).startsWith(u"!b@"));
        QVERIFY(errore(giusto, u"b@occupato.example"_s).contains(u"451 4.3.0"));
        QVERIFY(errore(giusto, u"b@altrove.example"_s).contains(u"550 relay"));

        Server sbagliato = giusto;
        sbagliato.password = u"altra"_s;
        QVERIFY(errore(sbagliato).contains(u"non accetta il nome utente o la password"));
        qunsetenv("SSL_CERT_FILE");
        QVERIFY(errore(giusto).contains(u"non è attendibile"));
        server.ferma();
        QVERIFY(errore(giusto).contains(u"non è raggiungibile"));
        QVERIFY(server.ricevuti().isEmpty());
    }

    void encryptionIsNeverGivenUp()
    {
        ServerSmtp server(ServerSmtp::InChiaro);
        QVERIFY(errore(verso(server, Cifratura::StartTls)).contains(u"connessione cifrata"));
        QVERIFY(errore(verso(server, Cifratura::Implicita)).contains(u"connessione cifrata"));
        QVERIFY(server.ricevuti().isEmpty());
        QCOMPARE(errore(verso(server, Cifratura::Nessuna)), QString());
    }
};

PROVA(TestSmtp)
#include "test_smtp.moc"
