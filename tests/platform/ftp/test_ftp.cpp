/*
 * Drives the FTP client cFtpDotNet against a test server whose files can be looked at on disk, and
 * against bare sockets that answer badly or not at all. Its calls report success or failure, and
 * the reason is then read from UltimoErrore. InitFtp opens the connection that the other calls
 * share. The server's count of logins shows whether that connection was kept or made again.
 */
#include "platform/ftp/ftp_client.h"
#include "platform/values/files.h"
#include "support/ftp_server.h"
#include "support/impatient_user.h"
#include "support/test_main.h"

#include <QTcpServer>
#include <QTcpSocket>

class TestFtp : public QObject
{
    Q_OBJECT

private slots:
    void cartelleEFile_data();
    void cartelleEFile();
    void allineaPerDimensione();
    void erroriSenzaDanni();
    void chiEraStancoSiRichiama();
    void chiTaceSiLascia();
    void nessunoAspettaIlCongedo();
};

static AccessoFtp accessoA(const ServerFtp &server)
{
    return {u"ftp://127.0.0.1"_s, u"ordine"_s, u"segreta"_s, server.porta()};
}

void TestFtp::cartelleEFile_data()
{
    // Each row runs cartelleEFile once against a server with that kind of encryption.
    QTest::addColumn<ServerFtp::Cifratura>("cifratura");
    QTest::newRow("in chiaro") << ServerFtp::Nessuna;
    QTest::newRow("TLS") << ServerFtp::Esplicita;
    QTest::newRow("SSL implicito") << ServerFtp::Implicita;
}

void TestFtp::cartelleEFile()
{
    QFETCH(ServerFtp::Cifratura, cifratura);
    const ServerFtp server(cifratura);
    const AccessoFtp accesso = accessoA(server);
    const QTemporaryDir cartella;
    // The length is given because of the zero byte, where the string would otherwise end. CR LF
    // next to a lone LF would show a transfer in text mode, which changes line ends.
    const QByteArray contenuto("a\r\nb\n\0c", 7);
    scriviFile(cartella.filePath(u"a"_s), contenuto);
    cFtpDotNet ftp;
    // First the wrong way round: TLS asked of the plain server, none of the one that demands it.
    // The connection must fail and not fall back to the other way, and the attempt does not count
    // among the logins checked below.
    ftp.flTls = cifratura == ServerFtp::Nessuna;
    QVERIFY(cifratura == ServerFtp::Implicita || !ftp.InitFtp(accesso)); // that one would only stay silent
    ftp.flTls = cifratura == ServerFtp::Esplicita;
    ftp.flSsl = cifratura == ServerFtp::Implicita;

    // Connects by itself, since the attempts above opened nothing, and has to create Foto, which a
    // fresh server lacks.
    QVERIFY2(ftp.CheckAndChangeDir(accesso, u"Foto"_s), qPrintable(ftp.UltimoErrore));
    QCOMPARE(ftp.RemoteDir, u"Foto"_s);
    // The accent, the blank, the percent sign and, in the new name, the hash would be changed or
    // cut off if the name went into a URL without being encoded.
    QVERIFY(ftp.UploadFile(accesso, cartella.filePath(u"a"_s), u"l'età 100%.jpg"_s));
    QVERIFY(ftp.RenameFile(accesso, u"l'età 100%.jpg"_s, u"b #1.jpg"_s));
    QCOMPARE(leggiFile(server.percorso(u"/Foto/b #1.jpg"_s)), contenuto);
    QStringList nomi{u"prima"_s};
    // Finding nothing is a success and leaves the list as it was. With a match, as on the next
    // line, the list is replaced and "prima" is gone.
    QVERIFY(ftp.FindFiles(accesso, u"*.png"_s, nomi) && nomi == QStringList{u"prima"_s});
    QVERIFY(ftp.FindFiles(accesso, u"*.jpg"_s, nomi) && nomi == QStringList{u"b #1.jpg"_s});
    QVERIFY(ftp.CheckDir(accesso, u"/"_s) && ftp.CheckAndChangeDir(accesso, u"Foto"_s));
    QVERIFY(ftp.DownloadFile(cartella.filePath(u"b"_s), u"/Foto/b #1.jpg"_s));
    QCOMPARE(leggiFile(cartella.filePath(u"b"_s)), contenuto);
    QVERIFY(ftp.DeleteFile(u"b #1.jpg"_s) && !ftp.DeleteFile(u"b #1.jpg"_s));
    // The same address in capitals counts as the same server, so the open connection stays: the
    // other user and port 1 are not even tried, and there is still one login.
    QVERIFY(ftp.InitFtp({u"FTP://127.0.0.1"_s, u"altro"_s, {}, 1}));
    QCOMPARE(server.accessi(), 1);
    // Without the scheme the address counts as another one: the client logs in again and forgets
    // the remote folder.
    QVERIFY(ftp.InitFtp({u"127.0.0.1"_s, u"ordine"_s, u"segreta"_s, server.porta()}) && ftp.RemoteDir.isEmpty());
    QCOMPARE(server.accessi(), 2);
}

void TestFtp::allineaPerDimensione()
{
    using enum cFtpDotNet::Esito;
    const ServerFtp server;
    const QTemporaryDir cartella;
    const QString locale = cartella.filePath(u"a"_s);
    cFtpDotNet ftp;
    const auto allinea = [&] { return ftp.SincronizzaRemoto(locale, u"/Foto/"_s, u"1.jpg"_s); };
    // The connection is never opened on the quiet here: without InitFtp the call fails and says
    // so.
    QVERIFY(allinea() == Fallito && ftp.UltimoErrore == u"UploadFile: la connessione FTP non è attiva!");
    QVERIFY(ftp.InitFtp(accessoA(server)));
    QVERIFY(allinea() == Fallito && ftp.UltimoErrore.startsWith(u"Errore nella cartella remota: 550"));
    creaCartella(server.percorso(u"/Foto"_s));
    // Neither side has the file, so there is nothing to do and no error.
    QCOMPARE(allinea(), Invariato);
    // Only the size is compared. "uno" is sent, "due" has the same three bytes and is taken as
    // unchanged, "quattro" has seven and is sent.
    for (const auto &[contenuto, esito] : {std::pair{"uno", Inviato}, {"due", Invariato}, {"quattro", Inviato}}) {
        scriviFile(locale, contenuto);
        QCOMPARE(allinea(), esito);
    }
    QCOMPARE(leggiFile(server.percorso(u"/Foto/1.jpg"_s)), "quattro");
    // With the local file gone, the remote one has to go too.
    eliminaFile(locale);
    QCOMPARE(allinea(), Eliminato);
    QVERIFY(!QFile::exists(server.percorso(u"/Foto/1.jpg"_s)));
    QCOMPARE(server.accessi(), 1);
}

void TestFtp::erroriSenzaDanni()
{
    const ServerFtp server;
    const QTemporaryDir cartella;
    const QString locale = cartella.filePath(u"a"_s);
    scriviFile(locale, "vecchia");
    scriviFile(server.percorso(u"/rotta.jpg"_s), "tutta la foto");
    cFtpDotNet ftp;
    QVERIFY(!ftp.InitFtp({u"127.0.0.1"_s, u"ordine"_s, u"sbagliata"_s, server.porta()}) && !ftp.Connected());
    // The reason for the refusal may be shown to the user, so it must not repeat the password.
    QVERIFY(!ftp.UltimoErrore.isEmpty() && !ftp.UltimoErrore.contains(u"sbagliata"));
    QVERIFY(ftp.InitFtp(accessoA(server)));
    // A line break in a name would end the command and start a second one, a DELE for a file that
    // exists. The name must be refused, and the file still be there.
    QVERIFY(!ftp.DeleteFile(u"x\r\nDELE rotta.jpg"_s) && QFile::exists(server.percorso(u"/rotta.jpg"_s)));
    // A missing file is an error of that one call and does not cost the connection.
    QVERIFY(!ftp.DownloadFile(locale, u"/manca.jpg"_s) && ftp.Connected());
    QVERIFY(!ftp.DownloadFile(locale, u"/rotta.jpg"_s));
    // Both failed downloads aimed at this file. Its old content may be replaced only once the new
    // one has arrived whole.
    QCOMPARE(leggiFile(locale), "vecchia");
}

// Many servers hang up after some minutes without a file, whatever else was asked of them.
void TestFtp::chiEraStancoSiRichiama()
{
    const ServerFtp server;
    const QTemporaryDir cartella;
    scriviFile(cartella.filePath(u"a"_s), "foto");
    cFtpDotNet ftp;
    QVERIFY(ftp.InitFtp(accessoA(server)));
    const auto esito = ftp.SincronizzaRemoto(cartella.filePath(u"a"_s), u"/"_s, u"attesa.jpg"_s);
    QVERIFY2(esito == cFtpDotNet::Esito::Inviato, qPrintable(ftp.UltimoErrore));
    // The test calls InitFtp once, so the second login is the client's own, made to finish the
    // upload.
    QCOMPARE(server.accessi(), 2);
}

void TestFtp::chiTaceSiLascia()
{
    // The system accepts the connection, but nobody ever writes a greeting, so the client waits
    // until the impatient user breaks it off.
    QTcpServer muto;
    QVERIFY(muto.listen(QHostAddress::LocalHost));
    const UtenteImpaziente utente;
    cFtpDotNet ftp;
    QVERIFY(!ftp.InitFtp({u"127.0.0.1"_s, u"ordine"_s, u"segreta"_s, muto.serverPort()}));
    QCOMPARE(ftp.UltimoErrore, u"Il collegamento al server FTP è stato interrotto."_s);
}

// Nor does a server that is gone since hold the desk.
void TestFtp::nessunoAspettaIlCongedo()
{
    QTcpServer server;
    QVERIFY(server.listen(QHostAddress::LocalHost));
    // This server lives in the test's own thread and can answer only while events are processed,
    // so InitFtp has to keep them going as it waits.
    connect(&server, &QTcpServer::newConnection, [&server] {
        QTcpSocket *linea = server.nextPendingConnection();
        linea->write("220 pronto\r\n");
        // PWD gets a folder and everything else the same 230, so the user name alone already
        // completes the login.
        connect(linea, &QTcpSocket::readyRead,
                [linea] { linea->write(linea->readAll() == "PWD\r\n" ? "257 \"/\"\r\n" : "230 bene\r\n"); });
    });
    cFtpDotNet ftp;
    QVERIFY2(ftp.InitFtp({u"127.0.0.1"_s, u"ordine"_s, u"segreta"_s, server.serverPort()}),
             qPrintable(ftp.UltimoErrore));
    QElapsedTimer orologio;
    orologio.start();
    ftp.Disconnect();
    // A bound for a goodbye that gets no proper answer.
    QVERIFY(orologio.elapsed() < 10000);
}

PROVA(TestFtp)
#include "test_ftp.moc"
