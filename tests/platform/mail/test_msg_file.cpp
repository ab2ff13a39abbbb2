/*
 * Builds Outlook messages in memory as trees of named streams and storages, has emlDaMsg turn them
 * into mail text, and in most checks reads that text back with Messaggio::leggi, so that writer
 * and reader are tested as a pair. The sender and the body are given in more than one form, to see
 * which one wins. Signed messages must come out byte for byte, and damaged input has to end in
 * Errore.
 */
#include "platform/mail/message.h"
#include "platform/mail/msg_file.h"
#include "platform/values/error.h"
#include "support/sample_msg.h"
#include "support/test_main.h"

using namespace MsgProva;

class TestMsgFile : public QObject
{
    Q_OBJECT

private slots:
    void anOutlookMessageBecomesAnEml()
    {
        const QDateTime spedito(QDate(2026, 3, 13), QTime(9, 5));
        // Dates are stored as 100-nanosecond steps since 1601, so the seconds since 1970 are first
        // moved by 11,644,473,600 and then multiplied: second 0 of 1970 becomes
        // 116,444,736,000,000,000.
        const QByteArray msg = msgDi({
            testo("001A", u"IPM.Note"_s),
            testo("0037", u"Novità"_s),
            testo("0C1A", u"Anna Rossi"_s),
            testo("0C1F", u"/O=STUDIO/CN=ANNA"_s),
            testo("007D", u"Microsoft Mail Internet Headers Version 2.0\r\nFrom: anna@esempio.it\r\n"_s),
            testo("1035", u"<uno@esempio.it>"_s),
            {"__substg1.0_10090102",
             rtfCompresso(
                 R"(\fromhtml1{\fonttbl{\f0 Arial;}}{\*\htmltag84 <b>}\htmlrtf {\b x\htmlrtf0 Cos\'ec \u8364?\htmlrtf }\htmlrtf0{\*\htmltag92 </b>}})")},
            {"__substg1.0_1000001E", "Cos\xEC"},
            numero(32, 0x00390040, (spedito.toSecsSinceEpoch() + 11'644'473'600) * 10'000'000),
            {"__recip_version1.0_#00000000", {}, {testo("3003", u"ordine@esempio.it"_s), numero(8, 0x0C150003, 1)}},
            {"__recip_version1.0_#00000001", {}, {testo("39FE", u"ugo@esempio.it"_s), numero(8, 0x0C150003, 2)}},
            {"__attach_version1.0_#00000000", {}, {testo("3707", u"domanda.pdf"_s), {"__substg1.0_37010102", "%PDF"}}},
            {"__attach_version1.0_#00000001",
             {},
             {testo("3001", u"postacert"_s), {"__substg1.0_3701000D", {}, {testo("0037", u"Dentro"_s)}}}},
        });
        const auto letto = Posta::Messaggio::leggi(Posta::emlDaMsg(msg));
        QCOMPARE(letto.oggetto, u"Novità");
        // The sender's own property holds a directory name without an @, so the address has to
        // come from the From line of the transport headers.
        QCOMPARE(letto.mittente.indirizzo, u"anna@esempio.it");
        QCOMPARE(letto.data, spedito);
        QCOMPARE(letto.intestazione(u"Message-ID"), u"<uno@esempio.it>");
        QCOMPARE(letto.testo.trimmed(), u"Così");
        QCOMPARE(letto.html.trimmed(), u"<b>Così €</b>");
        QCOMPARE(letto.a.value(0).indirizzo, u"ordine@esempio.it");
        QCOMPARE(letto.cc.value(0).indirizzo, u"ugo@esempio.it");
        QCOMPARE(letto.allegati.value(0).dati, "%PDF");
        QCOMPARE(letto.messaggioCertificato().value().oggetto, u"Dentro");

        // The last one is a container with no message in it, so recognising the container is not
        // enough.
        for (const QByteArray &rotto :
             {QByteArray(), QByteArray("testo"), msg.left(700), msgDi({{"WordDocument", "x"}})})
            QVERIFY_THROWS_EXCEPTION(Errore, Posta::emlDaMsg(rotto));
    }

    // Each certified mail is one. The headers that it travelled with may be missing.
    void aSignedMessageIsTheOneThatCame()
    {
        const QByteArray contenuto =
            "Content-Type: multipart/signed; boundary=f\r\n\r\n--f\r\n"
            "Content-Type: message/rfc822; name=postacert.eml\r\n\r\nSubject: Domanda\r\n\r\nEcco\r\n--f--\r\n";
        const std::vector<Nodo> firmato{
            testo("001A", u"IPM.Note.SMIME.MultipartSigned"_s),
            testo("0037", u"POSTA CERTIFICATA: Domanda"_s),
            testo("1035", u"<uno@pec.example>"_s),
            {"__attach_version1.0_#00000000", {}, {{"__substg1.0_37010102", contenuto}}},
        };
        std::vector<Nodo> viaggiato = firmato;
        // These headers have a folded Content-Type of their own with another boundary. It must go
        // together with its continuation line, since the attachment brings the one that fits its
        // parts.
        viaggiato.push_back(testo("007D",
                                  u"Microsoft Mail Internet Headers Version 2.0\r\nX-Trasporto: "
                                  "posta-certificata\r\nMIME-Version: 1.0\r\nContent-Type: multipart/signed;\r\n"
                                  "\tboundary=altro\r\nMessage-ID: <uno@pec.example>\r\n\r\n"_s));
        const QByteArray intero = Posta::emlDaMsg(msgDi(viaggiato));
        QCOMPARE(intero, "X-Trasporto: posta-certificata\r\nMessage-ID: <uno@pec.example>\r\n" + contenuto);
        // Wrapped in another message, it must keep the same bytes, as a signature covers exact
        // bytes.
        const QByteArray fuori =
            Posta::emlDaMsg(msgDi({testo("001A", u"IPM.Note"_s),
                                   {"__attach_version1.0_#00000000", {}, {{"__substg1.0_3701000D", {}, viaggiato}}}}));
        QCOMPARE(Posta::Messaggio::leggi(fuori).allegati.value(0).dati, intero);

        const auto letto = Posta::Messaggio::leggi(Posta::emlDaMsg(msgDi(firmato)));
        QCOMPARE(letto.oggetto, u"POSTA CERTIFICATA: Domanda"_s);
        QCOMPARE(letto.intestazione(u"Message-ID"), u"<uno@pec.example>"_s);
        QCOMPARE(letto.messaggioCertificato().value().oggetto, u"Domanda"_s);
    }

    void aColleagueInsideTheOfficeHasANameButNoAddress()
    {
        const auto letto = Posta::Messaggio::leggi(Posta::emlDaMsg(msgDi({
            testo("001A", u"IPM.Note"_s),
            testo("0C1A", u"Rossi, Nicolò"_s),
            testo("0C1F", u"/O=STUDIO/CN=ANNA"_s),
            testo("007D", u"Subject: Domanda\r\n"_s),
            {"__attach_version1.0_#00000000", {}, {{"__substg1.0_37010102", "%PDF-1.4"}}},
            {"__attach_version1.0_#00000001", {}, {{"__substg1.0_3701000D", {}, {testo("0037", u"Dentro"_s)}}}},
        })));
        // The comma or the ò would split or garble the name on its way through a From line unless
        // it is quoted or encoded.
        QCOMPARE(letto.mittente, (Posta::Indirizzo{u"Rossi, Nicolò"_s, {}}));
        // Neither attachment has a name: the ending follows from the content in one case and from
        // the kind of storage in the other.
        QCOMPARE(letto.allegati.value(0).nome, u"allegato.pdf"_s);
        QCOMPARE(letto.allegati.value(1).nome, u"allegato.eml"_s);
    }
};

PROVA(TestMsgFile)
#include "test_msg_file.moc"
