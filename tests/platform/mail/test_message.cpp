/*
 * Tests how messages are written as mail text, read back, and turned into plain text or into HTML
 * that can be shown. Messaggio::eml and Messaggio::leggi are checked against each other and
 * against text written by hand as other programs send it. pocoAnnidata has to flatten pages nested
 * so deeply that QTextEdit would take too long over them, and leave ordinary ones alone. Several
 * tests only bound the processor time for very large input. The last ones save attachments and
 * embed pictures, with a folder of their own for each test.
 */
#include "platform/mail/html.h"
#include "platform/values/error.h"
#include "support/test_main.h"

#include <QTextEdit>

using namespace Posta;

class TestMessage : public QObject
{
    Q_OBJECT

private slots:
    void whatIsWrittenIsReadBack()
    {
        // Twelve bytes with what tends to get lost on the way: a zero, a dot alone on its line, a
        // byte above 127 and a line feed without its CR.
        const QByteArray binario("%PDF\0\r\n.\r\n\xff\n", 12);
        const Messaggio scritto{.mittente = {u"Ordine, Segreteria \"è\""_s, u"ordine@esempio.it"_s},
                                .a = {{u"D'Amico Niccolò"_s, u"damico@esempio.it"_s}},
                                .cc = {{{}, u"copia@esempio.it"_s}},
                                .ccn = {{{}, u"nascosto@esempio.it"_s}},
                                .oggetto = u"Quota 2026: € 120 già dovuti"_s,
                                .data = QDateTime(QDate(2026, 3, 16), QTime(10, 30)),
                                .testo = u"Perché sì\n.\nFine\n"_s,
                                .allegati = {{u"verbale è.pdf"_s, u"application/pdf"_s, binario}},
                                .confermaLettura = true};
        const QByteArray eml = scritto.eml();
        // The blind copy must not show in what the recipients get. Only a draft keeps it, as the
        // last check says, so that it is still there when the draft is opened again.
        QVERIFY(!eml.contains("nascosto"));
        // Only seven-bit characters and no zero bytes, so all else has to be encoded. The next
        // check wants a CR before every line feed, as mail requires.
        QVERIFY(std::ranges::all_of(eml, [](char c) { return c > 0; }));
        QCOMPARE(eml.count('\n'), eml.count("\r\n"));

        const Messaggio letto = Messaggio::leggi(eml);
        QCOMPARE(letto.mittente, scritto.mittente);
        QCOMPARE(letto.a, scritto.a);
        QCOMPARE(letto.cc, scritto.cc);
        QCOMPARE(letto.oggetto, scritto.oggetto);
        QCOMPARE(letto.data, scritto.data);
        QCOMPARE(letto.testo, scritto.testo);
        QVERIFY(letto.confermaLettura);
        QCOMPARE(letto.allegati.size(), 1);
        QCOMPARE(letto.allegati[0].nome, u"verbale è.pdf"_s);
        QCOMPARE(letto.allegati[0].dati, binario);
        QCOMPARE(Messaggio::leggi(scritto.eml(Messaggio::Bozza)).ccn, scritto.ccn);
    }

    void longHeadersAreReadWhole()
    {
        const QByteArray parole =
            "=?UTF-8?B?QWxibyAtIGF0dGl2aXTDoA==?=\r\n =?utf-8?b?IF9nacOgXw==?= =?UTF-8?B?IHN2b2x0YQ==?=";
        const QString testo = u"Albo - attività _già_ svolta"_s;
        // The same encoded words serve as subject, as display name and as file name within quotes.
        // The line break and blanks between two such words do not belong to the text; the blanks
        // expected come from inside them.
        const auto letto = Messaggio::leggi("Subject: " + parole + "\r\nFrom: " + parole + " <anna@esempio.it>\r\n"
                                            + "Content-Type: application/pdf; name=\"" + parole + "\"\r\n\r\nx");
        QCOMPARE(letto.oggetto, testo);
        QCOMPARE(letto.mittente, (Indirizzo{testo, u"anna@esempio.it"_s}));
        QCOMPARE(letto.allegati.value(0).nome, testo);
        // Some programs cut a letter, or its base64, in two.
        QCOMPARE(Messaggio::leggi("Subject: =?UTF-8?B?Z2nD?= =?UTF-8?B?oA==?=\n\n").oggetto, u"già"_s);
        // Base64 works in groups of four characters. Here five stand in the first word and eleven
        // in the second, so neither can be decoded alone, only the sixteen together.
        QCOMPARE(Messaggio::leggi("Subject: =?UTF-8?B?Z2nDo?= =?UTF-8?B?CBzdm9sdGE=?=\n\n").oggetto, u"già svolta"_s);
        // A folded line goes on with a tab. Each fold becomes one blank, even where a blank
        // already stood before the line break.
        QCOMPARE(Messaggio::leggi("Subject: 31 dicembre\r\n\tcon gli \r\n\tallegati\r\n\r\n").oggetto,
                 u"31 dicembre con gli allegati"_s);
    }

    // Written or read one by one, their time grows with the square of their number.
    void thousandsOfAddressesOrPicturesTakeNoTime()
    {
        // std::clock counts processor time, so the limit does not depend on what else the machine
        // is doing.
        const std::clock_t inizio = std::clock();
        // The > inside the alt text must not end the tag, or "b' src=..." would show up in the
        // plain text.
        const Messaggio molti{.a = QList<Indirizzo>(20'000, {u"Anna"_s, u"anna@esempio.it"_s}),
                              .html = u"<IMG alt='a>b' src=\"c.png\">"_s.repeated(40'000) + u"fine"_s};
        QCOMPARE(Messaggio::leggi(molti.eml()).a, molti.a);
        QCOMPARE(molti.testoSemplice(), u"fine"_s);
        // Each of the 20,000 lines is a To header of its own, and their addresses are gathered
        // into one list.
        const QByteArray a = "To: =?UTF-8?B?QQ==?= =?UTF-8?B?QQ==?= <a@b.it>\n";
        QCOMPARE(Messaggio::leggi(a.repeated(20'000) + "\n").a.size(), 20'000);
        QVERIFY(std::clock() - inizio < 10 * CLOCKS_PER_SEC);
    }

    void pagesWithinPagesAreReadAtOnce_data()
    {
        QTest::addColumn<QString>("inizio");
        QTest::addColumn<QString>("fine");
        // The closing tag takes the name up to the first >: "table><tr><td" opens with
        // <table><tr><td> and closes with </table> alone, so the inner tags stay open, as they do
        // in real pages.
        for (const QString &nome :
             {u"table><tr><td"_s, u"div"_s, u"ul><li"_s, u"b"_s, u"li"_s, u"td"_s, u"p"_s, u"div></b"_s, u"ignoto"_s})
            QTest::newRow(qPrintable(nome)) << u'<' + nome + u'>' << u"</"_s + nome.section(u'>', 0, 0) + u'>';
        // What only Qt takes for a tag, or doesn't.
        for (const QString &mai : {u"<table><td>"_s, u"< table><td>"_s, u"<table a'><td>"_s, u"<\"table\"><td>"_s,
                                   u"<t&#97;ble><td>"_s, u"<table><td><!--</table>-->"_s, u"<!><table b=\"'\"><td>"_s,
                                   u"<p><li>"_s, u"<dt><dd><p>"_s, u"<li><col><p>"_s, u"<dl><dd><p>"_s, u"<input>"_s,
                                   u"<table><tr><td><!--></table>-->"_s, u"<li><a b=''c='>'><p>"_s})
            QTest::newRow(qPrintable(mai)) << mai << QString();
    }

    void pagesWithinPagesAreReadAtOnce()
    {
        QFETCH(QString, inizio);
        QFETCH(QString, fine);
        const std::clock_t prima = std::clock();
        // 20,000 levels between the first word and the last. None of the three words may be lost,
        // whatever the tags do to the layout.
        const Messaggio messaggio{.html = u"Prima"_s + inizio.repeated(20'000) + u"dentro"_s + fine.repeated(20'000)
                                          + u"dopo"_s};
        // Tags differ in the line breaks and blanks they leave, so only the words and their order
        // are compared.
        QCOMPARE(messaggio.testoSemplice().split(u'\n', Qt::SkipEmptyParts).join(QString()).remove(u' '),
                 u"Primadentrodopo"_s);
        QTextEdit finestra;
        finestra.setHtml(pocoAnnidata(messaggio.html));
        // Drawing the window forces the layout, so its time counts as well and not just that of
        // reading the page.
        finestra.grab();
        QVERIFY(std::clock() - prima < 3 * CLOCKS_PER_SEC);
    }

    void cellsOverThousandsOfRowsTakeNoTime()
    {
        const std::clock_t prima = std::clock();
        // The plain spelling, then forms with a blank, quotes or a no-break space before or around
        // the name, which have to be treated as cells as well.
        for (const QString &cella : {u"<td"_s, u"< TD"_s, u"<\"td\""_s, u"<\u00a0Th"_s}) {
            const Messaggio messaggio{.html = u"<table>"_s
                                              + (u"<tr>"_s + cella + u" rowspan=9999 colspan=9999>x"_s).repeated(20)
                                              + u"</table>y"_s};
            // Each of the 20 cells claims 9999 rows by 9999 columns, almost a hundred million
            // places. The text must come out without filling them in.
            QCOMPARE(messaggio.testoSemplice().remove(u'\n'), QString(20, u'x') + u'y');
        }
        QVERIFY(std::clock() - prima < 5 * CLOCKS_PER_SEC);
    }

    void manyCellsDeepInTablesAreShownAtOnce()
    {
        const QString dentro = u"<table><tr><td>"_s;
        // Both pages reach a depth of ten tables. The first goes on with 5000 rows in the
        // innermost one, the second puts 5000 small tables side by side in the ninth.
        for (const QString &pagina : {dentro.repeated(10) + u"<tr><td>x"_s.repeated(5000),
                                      dentro.repeated(9) + (dentro + u"x</table>"_s).repeated(5000)}) {
            const std::clock_t prima = std::clock();
            QTextEdit finestra;
            finestra.setHtml(pocoAnnidata(pagina));
            finestra.grab();
            QVERIFY(std::clock() - prima < 5 * CLOCKS_PER_SEC);
            // Flattening may change the structure but not lose content: each cell's letter is
            // still there.
            QCOMPARE(finestra.toPlainText().count(u'x'), 5000);
        }
    }

    void aPageThatLeavesItsTagsOpenStaysAsItIs()
    {
        // HTML lets the next p, li, dt, dd, tr or td close the one before it. These pages have a
        // thousand open tags but hardly any depth, so they must come back unchanged, to the
        // letter. The last has entities and a tag inside a comment, which opens nothing.
        for (const QString &pagina :
             {u"<table>"_s + u"<tr><td align=right><p>a"_s.repeated(1000) + u"</table><b>fine"_s,
              u"<ul>"_s + u"<li>a"_s.repeated(1000) + u"</ul>"_s, u"<dl>"_s + u"<dt>a<dd>b"_s.repeated(1000),
              u"<p>a<br><o:p/><img src='x'>"_s.repeated(1000), u"1 &lt; 2 <!-- <b> -->"_s.repeated(1000)})
            QCOMPARE(pocoAnnidata(pagina), pagina);
    }

    // The parser's stack would be full.
    void groupsWithinGroupsAreNoMessage()
    {
        // An address group is written "name: members;". Here 30,000 of them are opened one inside
        // the other around a single address.
        const QByteArray gruppi = "To: "_ba + "a: "_ba.repeated(30'000) + "x@y.it" + "; "_ba.repeated(30'000);
        QVERIFY_THROWS_EXCEPTION(Errore, Messaggio::leggi("From: a@b.it\n"_ba + gruppi + "\n\nCiao"));
        // The same header inside an enclosed message, with every blank turned into a folded line:
        // the depth has to be noticed there too.
        QVERIFY_THROWS_EXCEPTION(Errore, Messaggio::leggi("Content-Type: message/rfc822\n\n"_ba
                                                          + QByteArray(gruppi).replace(" ", "\n\t") + "\n\nCiao"));
        // One group with 2000 addresses and one more is long but not deep, and has to be read. In
        // the next check the many colons stand in the body, where they are no groups.
        QCOMPARE(Messaggio::leggi("To: Soci: "_ba + "a@b.it, "_ba.repeated(2000) + "a@b.it;\n\nCiao").a.size(), 2001);
        QCOMPARE(Messaggio::leggi("To: a@b.it\n\n{\n"_ba + "  a: 1,\n"_ba.repeated(5000) + "}").a.size(), 1);
    }

    void lineBreaksAddNoHeader()
    {
        // Goes into every text of the message that ends up in a header: names, addresses, the
        // subject, and the name and type of the attachment. The read receipt is asked for so that
        // its header is written as well.
        const QString veleno = u"x\r\nBcc: spia@esempio.it\r\n"_s;
        const QByteArray eml = Messaggio{.mittente = {veleno, u"a@esempio.it"_s + veleno},
                                         .a = {{veleno, u"b@esempio.it"_s + veleno}},
                                         .oggetto = veleno,
                                         .allegati = {{veleno, u"text/plain"_s + veleno, "x"}},
                                         .confermaLettura = true}
                                   .eml();
        // The word itself may remain within a value, but no line may begin with it.
        QVERIFY2(!eml.contains("\nBcc"), eml.constData());
    }

    void certifiedMailCarriesItsMessage()
    {
        // The envelope of certified mail: a signed part that holds a readable note and the real
        // message, postacert.eml, followed by the signature. The note is in ISO 8859-1, where the
        // byte E8 is è.
        const Messaggio busta = Messaggio::leggi(
            "From: posta-certificata@pec.example\nSubject: POSTA CERTIFICATA: Domanda\nX-Trasporto: posta-certificata\n"
            "Content-Type: multipart/signed; boundary=f\n\n--f\nContent-Type: multipart/mixed; boundary=m\n\n"
            "--m\nContent-Type: text/plain; charset=iso-8859-1\n\nIl messaggio \xe8 allegato\n"
            "--m\nContent-Type: message/rfc822; name=postacert.eml\n\n"
            "From: Anna Rossi <anna@pec.example>\nSubject: =?utf-8?q?Domanda_=C3=A8?=\nContent-Type: text/html\n\n"
            "<p>Chiedo <b>l'iscrizione</b></p>\n--m--\n"
            "--f\nContent-Type: application/pkcs7-signature; name=smime.p7s\n\nfirma\n--f--\n");
        QCOMPARE(busta.testo, u"Il messaggio è allegato"_s);
        QCOMPARE(busta.intestazione(u"x-trasporto"), u"posta-certificata"_s);
        // The enclosed message and the signature, which lie at different depths but come in one
        // list.
        QCOMPARE(busta.allegati.size(), 2);
        const auto interno = busta.messaggioCertificato();
        QVERIFY(interno);
        QCOMPARE(interno->mittente.testo(), u"Anna Rossi <anna@pec.example>"_s);
        QCOMPARE(interno->oggetto, u"Domanda è"_s);
        QCOMPARE(interno->testoSemplice(), u"Chiedo l'iscrizione"_s);
        // The message inside is an ordinary one, which ends the search: only an envelope gives a
        // certified message.
        QVERIFY(!interno->messaggioCertificato());
        // Text without a single header is refused, not read as an empty message.
        QVERIFY_THROWS_EXCEPTION(Errore, Messaggio::leggi("<html>nessun messaggio</html>"));
    }

    void aPartWithoutANameGetsOneThatOpens()
    {
        QByteArray eml = "Content-Type: multipart/mixed; boundary=m\n\n";
        // The ending comes from the type where that is known. For the general octet-stream the
        // content decides, here %PDF at its start, and for an unknown type the name stays without
        // an ending.
        for (const char *parte : {"application/pdf\n\nx", "message/rfc822\n\nSubject: Dentro\n\ntesto",
                                  "application/octet-stream\n\n%PDF-1.4\n", "application/x-ignoto\n\n\1\2"})
            eml += "--m\nContent-Type: " + QByteArray(parte) + '\n';
        QStringList nomi;
        for (const Allegato &allegato : Messaggio::leggi(eml + "--m--\n").allegati)
            nomi << allegato.nome;
        QCOMPARE(nomi, (QStringList{u"allegato.pdf"_s, u"allegato.eml"_s, u"allegato.pdf"_s, u"allegato"_s}));
    }

    void attachmentsStayInTheirFolder()
    {
        const QTemporaryDir cartella;
        // The order matters, since all are saved in the same folder. Only the last piece of a path
        // is kept, with either kind of slash. The second a.txt finds the name taken and becomes "a
        // (2).txt". A name of dots alone is replaced by "allegato", and the question mark and the
        // line break each turn into an underscore.
        for (const auto &[nome, salvato] : {std::pair{u"../../a.txt", u"a.txt"},
                                            {u"C:\\x\\a.txt", u"a (2).txt"},
                                            {u"..", u"allegato"},
                                            {u"b?\n.pdf", u"b__.pdf"}}) {
            QCOMPARE((Allegato{.nome = QString::fromUtf16(nome)}.salvaIn(cartella.path())),
                     cartella.filePath(QString::fromUtf16(salvato)));
        }
    }

    void onlyRealPicturesAreEmbedded()
    {
        const QTemporaryDir cartella;
        QImage logo(8, 8, QImage::Format_RGB32);
        logo.fill(Qt::red);
        QVERIFY(logo.save(cartella.filePath(u"il logo.png"_s)));
        // The same file twice, once by a relative name with a blank and once as a file URL with
        // %20, and then a picture on the web.
        Messaggio messaggio{.html = u"<img alt=x src='il logo.png'><IMG SRC=\"file://%1/il%20logo.png\">"
                                    "<img src=\"https://esempio.it/a?b&amp;c\">"_s.replace(u"%1"_s, cartella.path())};
        incorporaImmagini(messaggio, cartella.path());
        const Messaggio letto = Messaggio::leggi(messaggio.eml());
        // The file is embedded once, and both tags point to its one cid. The web address stays as
        // it was, with its &amp; untouched.
        QCOMPARE(letto.immagini.size(), 1);
        QVERIFY(letto.allegati.isEmpty());
        QCOMPARE(letto.html.count(u"src=\"cid:"_s + letto.immagini[0].cid), 2);
        QVERIFY(letto.html.contains(u"https://esempio.it/a?b&amp;c"));
        // The folder already holds "il logo.png", so the extracted copy gets a number, and its
        // blanks are encoded for use in the page.
        QVERIFY(estraiImmagini(letto, cartella.path()).contains(u"il%20logo%20(2).png"));

        // The name ends in .png but the content is no picture. Such a file must stop the embedding
        // with an error, and so must one that is missing.
        const QString segreto = Allegato{.nome = u"segreto.png"_s, .dati = "password"}.salvaIn(cartella.path());
        for (const QString &file : {segreto, cartella.filePath(u"manca.png"_s)}) {
            Messaggio spia{.html = u"<img src=\"file://%1\">"_s.arg(file)};
            QVERIFY_THROWS_EXCEPTION(Errore, incorporaImmagini(spia));
        }
    }
};

PROVA(TestMessage)
#include "test_message.moc"
