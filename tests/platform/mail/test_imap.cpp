/*
 * Tests the reading of mail with Imap against a test server that consegna fills with messages, in
 * the inbox or in a named folder. The usual path is elenco, which gives the headers, the date and
 * the uid of each message, then messaggio, which fetches the whole text by folder and uid. Reading
 * has to leave the mail marked as unread. Other tests cover servers that are silent, cannot be
 * found or show a strange certificate, and an Imap object that has to go on working after a
 * failure.
 */
#include "platform/mail/imap.h"
#include "support/imap_server.h"
#include "support/impatient_user.h"
#include "support/test_main.h"

#include <QTcpServer>

using namespace Posta;

class TestImap : public QObject
{
    Q_OBJECT

private slots:
    // The messages must come back byte for byte, however long they are and whatever they contain,
    // and listing or fetching them must not mark them as read.
    void messagesArriveWholeAndStayUnread()
    {
        ServerImap server;
        const QDateTime marzo(QDate(2024, 3, 5), QTime(15, 45, 10));
        const QByteArray primo = Messaggio{.mittente = {u"Niccolò"_s, u"n@esempio.it"_s},
                                           .oggetto = u"Quota già pagata"_s,
                                           .testo = u"Ecco"_s,
                                           .allegati = {{u"a.pdf"_s, u"application/pdf"_s, QByteArray(3'000'000, 'x')}}}
                                     .eml();
        // Lines that look like the server's own, and a very long one.
        const QByteArray secondo = "Subject: Strano\r\n\r\n* 1 FETCH (UID 1 BODY[] {3}\r\n+ avanti\r\n)\r\n"
                                   + "* Punto dell'ordine del giorno\r\n"_ba.repeated(60) + QByteArray(200'000, 'y')
                                   + "\r\nfine";
        server.consegna(primo, marzo.addMonths(-1));
        server.consegna(secondo, marzo);

        Imap imap(server.accesso());
        const std::vector<Imap::Voce> voci = imap.elenco(Imap::inArrivo);
        QCOMPARE(voci.size(), 2);
        QCOMPARE(voci[0].intestazioni.oggetto, u"Quota già pagata"_s);
        QCOMPARE(voci[0].intestazioni.mittente.nome, u"Niccolò"_s);
        // The date comes from the server's record of the arrival: this message has no Date header
        // at all.
        QCOMPARE(voci[1].ricevuto, marzo);
        QVERIFY(imap.messaggio(Imap::inArrivo, voci[0].uid) == primo);
        QVERIFY(imap.messaggio(Imap::inArrivo, voci[1].uid) == secondo);
        // Only what arrived from that day on: the first message is dated 5 February, the second 5
        // March.
        QCOMPARE(imap.elenco(Imap::inArrivo, QDate(2024, 3, 3)).size(), 1);
        QCOMPARE(server.letti(), 0);
        QVERIFY_THROWS_EXCEPTION(ErroreServer, imap.messaggio(Imap::inArrivo, 99));

        // The counter-proof: a plain fetch does set the mark, so the zero above means something.
        Posta::Connessione(u"imap"_s, server.accesso()).esegui(u"INBOX;UID=1"_s); // as a mail program reads
        QCOMPARE(server.letti(), 1);
    }

    void theWaitForASilentServerCanBeStopped()
    {
        QTcpServer muto;
        QVERIFY(muto.listen(QHostAddress::LocalHost));
        const UtenteImpaziente utente;
        // Started before the connection, so that it covers the whole wait. Interrotto, and not
        // ErroreServer, tells that the user gave up.
        const QDeadlineTimer primaCheScada(std::chrono::seconds(20));
        QVERIFY_THROWS_EXCEPTION(
            Interrotto, Imap({u"127.0.0.1"_s, muto.serverPort(), {}, {}, Cifratura::Nessuna}).elenco(Imap::inArrivo));
        QVERIFY(!primaCheScada.hasExpired());
    }

    void aServerThatIsNotFoundIsLookedForAgain()
    {
        // Names under .invalid are reserved and never resolve. The same object is used twice,
        // because the first failure must not spoil the next attempt.
        Imap imap({.host = u"posta.invalid"_s});
        for (int tentativo = 0; tentativo < 2; ++tentativo)
            QVERIFY_THROWS_EXCEPTION(ErroreServer, imap.messaggio(Imap::inArrivo, 1));
    }

    void aLongListIsStoppedAndReadAgain()
    {
        ServerImap server;
        // Each message has 101 recipients, about 4 KB of headers, or some 240 KB for the whole
        // list: enough for the user to step in before it is complete.
        for (int i = 0; i < 60; ++i) // circulars to many
            server.consegna("To: " + "\"Rossi Anna\" <anna.rossi@esempio.it>,\r\n "_ba.repeated(100)
                                + "ultimo@esempio.it\r\nSubject: Uno\r\n\r\n",
                            QDateTime::currentDateTime());
        Imap imap(server.accesso());
        {
            // The inner block ends this user's life before the second listing, which has to run
            // undisturbed.
            const UtenteImpaziente utente(1);
            QVERIFY_THROWS_EXCEPTION(Interrotto, imap.elenco(Imap::inArrivo));
        }
        // The same connection object again: nothing left over from the broken reply may get into
        // the new list, which must be complete.
        const std::vector<Imap::Voce> voci = imap.elenco(Imap::inArrivo);
        QCOMPARE(voci.size(), 60);
        QCOMPARE(voci.back().intestazioni.oggetto, u"Uno"_s);
        QCOMPARE(voci.back().intestazioni.a.value(0).indirizzo, u"anna.rossi@esempio.it"_s);
    }

    void foldersKeepTheirNames()
    {
        ServerImap server;
        const QByteArray eml = "Subject: Uno\r\n\r\n";
        // The server's spelling of folder names, modified UTF-7: &AOA- stands for à and &- for the
        // ampersand itself. The quotes, the semicolon and %25 must survive the way to the server
        // and back without being decoded.
        server.consegna(eml, QDateTime::currentDateTime(), u"Novit&AOA- &- \"altro\"; 100%25"_s);
        const QString nome = u"Novità & \"altro\"; 100%25"_s;
        Imap imap(server.accesso());
        QStringList cartelle = imap.cartelle();
        // The order in which a server lists its folders is not fixed.
        cartelle.sort();
        QCOMPARE(cartelle, QStringList({Imap::inArrivo, nome}));
        const std::vector<Imap::Voce> voci = imap.elenco(nome);
        QCOMPARE(voci.size(), 1);
        QCOMPARE(imap.messaggio(nome, voci[0].uid), eml);
        QVERIFY(imap.elenco(Imap::inArrivo).empty());
        QVERIFY_THROWS_EXCEPTION(ErroreServer, imap.elenco(u"Assente"_s));
    }

    void hundredsOfFoldersAreListed()
    {
        ServerImap server;
        for (int i = 0; i < 300; ++i)
            server.consegna({}, QDateTime::currentDateTime(), u"Corrispondenza con lo studio %1"_s.arg(i));
        // The 300 folders and the inbox.
        QCOMPARE(Imap(server.accesso()).cartelle().size(), 301);
    }

    void aWrongPasswordOrAStrangeCertificateOpensNothing_data()
    {
        QTest::addColumn<Cifratura>("cifratura");
        QTest::newRow("from the start") << Cifratura::Implicita;
        QTest::newRow("after STARTTLS") << Cifratura::StartTls;
    }
    void aWrongPasswordOrAStrangeCertificateOpensNothing()
    {
        QFETCH(Cifratura, cifratura);
        const ServerImap server(cifratura);
        // Shows first that the right password and a known certificate do open the mailbox, so that
        // the failures below have one cause each.
        QVERIFY(Imap(server.accesso()).elenco(Imap::inArrivo).empty());
        Server accesso = server.accesso();
        accesso.password = u"sbagliata"_s;
        QVERIFY_THROWS_EXCEPTION(ErroreServer, Imap(accesso).cartelle());
        // The password is right again, but nothing vouches for the server's certificate any more,
        // so the connection must be refused.
        qunsetenv("SSL_CERT_FILE");
        QVERIFY_THROWS_EXCEPTION(ErroreServer, Imap(server.accesso()).cartelle());
    }
};

PROVA(TestImap)
#include "test_imap.moc"
