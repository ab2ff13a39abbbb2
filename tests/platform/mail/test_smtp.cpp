/*
 * Sends mail with Corriere over real connections to this machine. ServerSmtp stands at the other
 * end where encryption, login and delivery matter, ServerFinto where a test needs to dictate the
 * single answers. Many tests go through errore(), which opens a connection for one message and
 * turns the outcome into a string: empty for success, "!" and the address for a refused recipient,
 * otherwise the text of the error.
 */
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
    // The address under test comes second, so a server has already accepted anna when it refuses
    // the other one. The text has a line with nothing but a dot, which would end the message early
    // in SMTP if it were sent as it is.
    return {.mittente = {{}, u"ordine@esempio.it"_s},
            .ccn = {{{}, u"anna@esempio.it"_s}, {{}, indirizzo}},
            .oggetto = u"Avviso"_s,
            .testo = u"Prima\n.\nDopo\n"_s};
}

// Gives each command, and "." for a text that has come whole, the answer that the test wants.
class ServerFinto
{
public:
    using Risposta = std::function<void(QTcpSocket *linea, const QByteArray &comando)>;

    // The system picks a free port. The server lives in the test's own thread, so it can answer
    // only while the sending lets this thread's events run.
    explicit ServerFinto(const Risposta &risposta)
    {
        m_server.listen(QHostAddress::LocalHost);
        QObject::connect(&m_server, &QTcpServer::newConnection, [this, risposta] {
            QTcpSocket *linea = m_server.nextPendingConnection();
            linea->write("220 pronto\r\n");
            QObject::connect(linea, &QTcpSocket::readyRead,
                             [linea, risposta, detto = QByteArray(), inTesto = false]() mutable {
                                 detto += linea->readAll(); // a text may come in pieces
                                 // Commands must come one at a time: two that arrived together
                                 // would be taken for one and get one answer.
                                 if (!detto.endsWith(inTesto ? "\r\n.\r\n" : "\r\n"))
                                     return;
                                 const QByteArray comando = std::exchange(detto, {}).left(4);
                                 // After "DATA" the next input is a text: inTesto becomes true and
                                 // the handler gets "DATA". Once the text has ended, the exchange
                                 // returns that true, the handler gets "." and inTesto is false
                                 // again for the next command.
                                 const bool intero = std::exchange(inTesto, comando == "DATA");
                                 risposta(linea, intero ? "." : comando);
                             });
        });
    }

    static void comeSempre(QTcpSocket *linea, const QByteArray &comando)
    {
        // EHLO gets a bare 250 too, which offers neither STARTTLS nor AUTH. That is why
        // indirizzo() asks for no encryption and gives no user.
        linea->write(comando == "DATA" ? "354 avanti\r\n" : comando == "QUIT" ? "221 arrivederci\r\n" : "250 bene\r\n");
    }

    Server indirizzo() const { return {u"127.0.0.1"_s, m_server.serverPort(), {}, {}, Cifratura::Nessuna}; }

private:
    QTcpServer m_server;
};

// What the sending fails with; "!" before it when the address is at fault.
QString errore(const Server &server, const QString &indirizzo = u"bruno@esempio.it"_s)
{
    // Other exceptions pass through to the caller: aSilentServerIsLeft relies on that for
    // Interrotto.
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
            // This fires only if events are handled while the message is being sent, so it shows
            // that the window would not freeze.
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
        // Counts the texts on each connection. The first one takes three and answers the fourth
        // MAIL with 421, so that message has to go again over a new connection, which ends with
        // two. The map is declared before the server because the handler refers to it.
        std::map<QTcpSocket *, int> ricevuti;
        const ServerFinto server([&](QTcpSocket *linea, const QByteArray &comando) {
            int &suoi = ricevuti[linea];
            if (comando == ".")
                ++suoi;
            if (comando == "MAIL" && suoi == 3)
                linea->write("421 troppi messaggi\r\n");
            else
                ServerFinto::comeSempre(linea, comando);
        });
        Corriere corriere(server.indirizzo());
        for (int i = 0; i < 5; ++i)
            corriere.spedisci(per(u"bruno@esempio.it"_s));
        QVERIFY(corriere.congeda());
        const auto perLinea = std::views::values(ricevuti);
        // The keys are pointers, whose order says nothing, so the counts are compared as a set.
        QCOMPARE(std::multiset<int>(perLinea.begin(), perLinea.end()), (std::multiset<int>{2, 3}));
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
        const ServerFinto server([](QTcpSocket *linea, const QByteArray &comando) {
            if (comando != "QUIT")
                ServerFinto::comeSempre(linea, comando);
        });
        Corriere corriere(server.indirizzo());
        corriere.spedisci(per(u"bruno@esempio.it"_s));
        QElapsedTimer orologio;
        orologio.start();
        QVERIFY(!corriere.congeda());
        QVERIFY(orologio.elapsed() < 60000);
    }

    // Or it would stay in the queue, and go twice.
    void aMessageThatHasLeftIsWaitedFor()
    {
        const ServerFinto lento([](QTcpSocket *linea, const QByteArray &comando) {
            // With linea as its context, a delayed answer is dropped if the connection is gone by
            // then.
            QTimer::singleShot(comando == "." ? 5000 : 0, linea,
                               [linea, comando] { ServerFinto::comeSempre(linea, comando); });
        });
        // The same user as in aSilentServerIsLeft, but here the wait must go on: after the final
        // dot the server may already have taken the message.
        const UtenteImpaziente utente;
        QCOMPARE(errore(lento.indirizzo()), QString());
    }

    void aRefusalSendsToNobody()
    {
        ServerSmtp server;
        const Server giusto = verso(server, Cifratura::StartTls);
        for (const QString &suo : {u"b@rifiutato.example"_s, u"b@pieno.example"_s,
                                   u"b@rifiutàto.example"_s}) // for which the server reads "xn--..."
            QCOMPARE(errore(giusto, suo), u'!' + suo);
        // Put into a command as it stands, the line break would start a second RCPT and add a
        // recipient.
        QVERIFY(errore(giusto, u"b@esempio.it>\r\nRCPT TO:<spia@esempio.it"_s).startsWith(u"!b@"));
        // Finding the server's words in the result proves that no address was blamed, for a
        // refused address would give just "!" and itself. The same holds for the relay answer
        // below.
        QVERIFY(errore(giusto, u"b@occupato.example"_s).contains(u"451 4.3.0"));
        QVERIFY(errore(giusto, u"b@altrove.example"_s).contains(u"550 relay"));

        Server sbagliato = giusto;
        sbagliato.password = u"altra"_s;
        QVERIFY(errore(sbagliato).contains(u"non accetta il nome utente o la password"));
        // Without this variable the test server's certificate is unknown to OpenSSL, so the checks
        // that need an encrypted session come before it.
        qunsetenv("SSL_CERT_FILE");
        QVERIFY(errore(giusto).contains(u"non è attendibile"));
        server.ferma();
        QVERIFY(errore(giusto).contains(u"non è raggiungibile"));
        QVERIFY(server.ricevuti().isEmpty());
    }

    // The rest of a circular waits: nothing is wrong with its addresses.
    void aFullMeasureIsNoWrongAddress()
    {
        QByteArray rifiuto;
        const ServerFinto server([&](QTcpSocket *linea, const QByteArray &comando) {
            comando == "RCPT" ? void(linea->write(rifiuto + "\r\n")) : ServerFinto::comeSempre(linea, comando);
        });
        for (const char *misura : {"550-Domain esempio.it has exceeded the max emails per hour\r\n550 allowed",
                                   "550 Too many recipients", "550 5.1.0 Rate limit exceeded"}) {
            rifiuto = misura;
            // The lines of a reply are joined without the repeated code: the first case must read
            // "... per hour allowed".
            QVERIFY2(errore(server.indirizzo()).contains(QString::fromUtf8(rifiuto).remove(u"\r\n550"_s)), misura);
        }
        rifiuto = "550 No such user";
        QCOMPARE(errore(server.indirizzo()), u"!anna@esempio.it"_s);
    }

    void aServerThatAlsoOffersKerberosTakesThePassword()
    {
        // Of the methods offered, LOGIN is the one that works with a password. Four characters of
        // base64 hold three bytes, so "b3Jk" stands for "ord" and "c2Vn" for "seg".
        const ServerFinto server([](QTcpSocket *linea, const QByteArray &comando) {
            if (comando == "EHLO")
                linea->write("250-pronto\r\n250 AUTH GSSAPI NTLM LOGIN\r\n");
            else if (comando == "AUTH" || comando == "b3Jk") // the beginning of the user's name in base64
                linea->write("334 \r\n");
            else if (comando == "c2Vn") // and of the password
                linea->write("235 bene\r\n");
            else
                ServerFinto::comeSempre(linea, comando);
        });
        Server accesso = server.indirizzo();
        accesso.utente = u"ordine@esempio.it"_s;
        accesso.password = u"segreta"_s;
        QCOMPARE(errore(accesso), QString());
    }

    void encryptionIsNeverGivenUp()
    {
        ServerSmtp server(ServerSmtp::InChiaro);
        QVERIFY(errore(verso(server, Cifratura::StartTls)).contains(u"connessione cifrata"));
        QVERIFY(errore(verso(server, Cifratura::Implicita)).contains(u"connessione cifrata"));
        // Checked before the last sending, which does arrive.
        QVERIFY(server.ricevuti().isEmpty());
        QCOMPARE(errore(verso(server, Cifratura::Nessuna)), QString());
    }
};

PROVA(TestSmtp)
#include "test_smtp.moc"
