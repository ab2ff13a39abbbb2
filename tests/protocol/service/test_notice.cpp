#include "core/setting_names.h"
#include "mail/sender/sent_mail.h"
#include "protocol/service/notice.h"
#include "support/mail_server.h"
#include "support/test_main.h"
#include "support/test_register.h"

using namespace Protocollo;

class TestNotice : public QObject
{
    Q_OBJECT

private slots:
    void whoWroteIsToldHisNumber_data()
    {
        QTest::addColumn<bool>("pec");
        QTest::newRow("mail") << false;
        QTest::newRow("certified mail") << true;
    }
    void whoWroteIsToldHisNumber()
    {
        QFETCH(bool, pec);
        ServerSmtp server(pec ? ServerSmtp::Implicita : ServerSmtp::StartTls);
        RegistroProva prova;
        const auto posta = Spedizione::ApriDB(prova.sessione);
        posta->inserisci(u"Account"_s, server.account());
        const int account = int(posta->ultimaChiave());

        const QByteArray scritto = Posta::Messaggio{.mittente = {u"Anna"_s, u"anna@esempio.it"_s},
                                                    .oggetto = u"html <img src=/etc/foto.png>"_s,
                                                    .data = QDateTime(QDate(2026, 3, 13), QTime(9, 5))}
                                       .eml();
        const QByteArray busta = Posta::Messaggio{
            .mittente = {{}, u"gestore@pec.it"_s},
            .allegati = {{u"postacert.eml"_s, u"message/rfc822"_s,
                          scritto}}}.eml();
        cDocumento documento(prova.sessione, {2026, 0, 42, u"IN"_s}, QDate(2026, 3, 16));
        documento.NuovoAllegato(u"rotto.eml"_s, {});
        documento.NuovoAllegato(u"lettera.txt"_s, "x");
        documento.NuovoAllegato(u"ricevuta.eml"_s, "X-Ricevuta: avvenuta-consegna\r\n" + busta); // nobody waits
        documento.NuovoAllegato(u"messaggio.EML"_s, pec ? busta : scritto);
        PreparaInviaNotifica(prova.sessione, documento); // no account is set: no question

        prova.impostazioni.imposta(Impostazioni::ProtocolloAccountNotifiche, account);
        for (const Risposta risposta : {Risposta::Si, Risposta::Annulla, Risposta::Si})
            prova.dialogo.rispondi(risposta);
        PreparaInviaNotifica(prova.sessione, documento);
        QVERIFY(prova.dialogo.finito() && prova.dialogo.detti().value(1).contains(u"rotto.eml"));
        const auto ricevuti = server.ricevuti();
        QCOMPARE(ricevuti.size(), 1);
        QCOMPARE(ricevuti[0].destinatari, QStringList{u"anna@esempio.it"_s});
        const Posta::Messaggio notifica = Posta::Messaggio::leggi(ricevuti[0].eml);
        QCOMPARE(notifica.oggetto,
                 u"Conferma protocollazione Vostro messaggio - Protocollo n. 0000042 del 16/03/2026"_s);
        QCOMPARE(
            notifica.testoSemplice().trimmed(),
            u"Il Vostro messaggio del 13/03/2026 09:05:00 avente per oggetto 'html ‹img src=/etc/foto.png›', è stato "
            "protocollato al n. 0000042 del 16/03/2026"_s);
    }
};

PROVA(TestNotice)
#include "test_notice.moc"
