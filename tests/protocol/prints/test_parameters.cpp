#include "core/secrets.h"
#include "office.h"
#include "protocol/service/mailboxes.h"
#include "support/stand_in.h"
#include "support/test_main.h"

using namespace Protocollo;
using namespace Impostazioni;

class TestParameters : public QObject
{
    Q_OBJECT

private slots:
    void accessCode()
    {
        Segreteria prova;
        const Controfigura parametri(u"frmProtParametri");
        const auto finestra = prova.apri(2);
        const auto apre = [&](const QString &livello, const QStringList &digitati) {
            prova.sessione.utente.livello = livello;
            for (const QString &digitato : digitati)
                prova.dialogo.scrivi(digitato);
            const int prima = parametri.aperture();
            finestra->premi(u"cmdApriSdC");
            return parametri.aperture() > prima;
        };
        QVERIFY(!apre(u"2"_s, {})); // there is none to type
        QVERIFY(!apre(u"1"_s, {u"uno"_s, u"due"_s}));
        QVERIFY(apre(u"1"_s, {u"uno"_s, u"uno"_s}));
        QVERIFY(Segreti::protetto(prova.impostazioni(ProtocolloCodiceAccesso)));
        QVERIFY(!apre(u"1"_s, {u"due"_s}));
        QVERIFY(apre(u"2"_s, {u"uno"_s}));
        QVERIFY(prova.dialogo.finito());
    }

    void checkedFirstThenWrittenTogether()
    {
        Segreteria prova;
        prova.impostazioni.imposta(ProtocolloEtichetteWord, 3);
        prova.impostazioni.imposta(ProtocolloAccountNotifiche, 4);
        prova.impostazioni.imposta(VekMailFaxDB, u"/non/esiste.mdb"_s);
        Pilota finestra(prova.sessione, u"frmProtParametri");
        QCOMPARE(finestra.testo(u"optListe"), u"Sviluppa tutte le liste");
        QVERIFY(finestra.spuntato(u"chkRgpOggi") && !finestra.attivo(u"txtUtentiAnnotazioniExt"));
        finestra.scrivi(u"txtCodEnteSdC", u"ENTE1");
        finestra.scrivi(u"mskDataRGP", u"02/03/2026");
        finestra.scegli(u"optListe", u"Sviluppa le liste fino a: (nr. elementi)");
        finestra.spunta(u"chkMailto");
        finestra.spunta(u"chkMailEML");
        finestra.spunta(u"chkNotificheManuali");
        finestra.scrivi(u"txtUtentiAnnotazioniExt", u"lucia");
        finestra.scrivi(u"txtProtocolloCodiceEsportazione", u"fuori");
        finestra.spunta(u"chkSegnaturaPDF0");
        finestra.spunta(u"chkSegnaturaPDF1");
        QVERIFY(!finestra.attivo(u"mskPosX"));
        finestra.scrivi(u"mskSegnaturaDatiAgg", u"U");
        finestra.scrivi(u"mskDataUO", u"31/02/2026");

        const QString tutto =
            u"SELECT Nome || Valore FROM VekGenerali UNION SELECT cod_ente_SdC FROM collegio_provinciale"_s;
        const QStringList prima = prova.leggi(tutto);
        const auto rifiuta = [&](const QString &inizio) {
            return prova.premi(finestra, u"cmdSalvaSdC"_s).startsWith(inizio) && prova.leggi(tutto) == prima;
        };
        QVERIFY(rifiuta(u"Data unità organizzative non valida!"_s));
        finestra.scrivi(u"mskDataUO", u"01/02/2026");
        QVERIFY(rifiuta(u"Occorre indicare il numero degli elementi"_s));
        finestra.scrivi(u"txtNumComponenti", u"12");
        QVERIFY(rifiuta(u"Occorre selezionare la posizione"_s));
        finestra.scegli(u"cmbPosSegnaturaPDF", u"DX-Centrato");
        QVERIFY(rifiuta(u"Non è ammessa la posizione centrale"_s));
        finestra.scegli(u"cmbPosSegnaturaPDF", u"DX-Basso");
        QCOMPARE(prova.premi(finestra, u"cmdSalvaSdC"_s), QString());
        QVERIFY(!finestra.aperta());

        const clsVekGenerali &lette = prova.impostazioni;
        QCOMPARE(lette(ProtocolloSegnatura), u"T|4|8|N|0|U");
        QCOMPARE(
            QList({lette(ProtocolloInformatico), lette(ProtSviluppoListe), lette(ProtocolloMailto),
                   lette(ProtocolloAnnotazioniExt), lette(ProtocolloEtichetteWord), lette(ProtocolloAccountNotifiche)}),
            QList({1, 12, 2, 2, 3, 4}));
        QCOMPARE(lette(DataProtocolloInformatico), QDate(2026, 3, 2));
        QVERIFY(Segreti::protetto(lette(ProtocolloCodiceEsportazione)));

        Pilota ancora(prova.sessione, u"frmProtParametri");
        QCOMPARE(QStringList({ancora.testo(u"mskDataUO"), ancora.testo(u"txtUtentiAnnotazioniExt"),
                              ancora.testo(u"cmbPosSegnaturaPDF"), ancora.testo(u"txtCodEnteSdC")}),
                 QStringList({u"01/02/2026"_s, u"lucia"_s, u"DX-Basso"_s, u"ENTE1"_s}));
    }

    // Else no day would ever be closed.
    void theElectronicRegisterNeedsADayToBeginOn()
    {
        RegistroProva prova;
        prova.impostazioni.imposta(DataProtocolloInformatico, QDate(2025, 10, 1)); // it was tried and switched off
        Pilota finestra(prova.sessione, u"frmProtParametri");
        finestra.scrivi(u"mskDataRGP", u"09/03/2026"); // as it was typed
        finestra.scegli(u"optParam", u"Protocollo Informatico attivo - controllo base");
        QCOMPARE(finestra.testo(u"mskDataRGP"), u"09/03/2026");
        finestra.scegli(u"optParam", u"Protocollo Informatico non attivo");
        finestra.scrivi(u"mskDataRGP", u"01/10/2025");
        finestra.scegli(u"optParam", u"Protocollo Informatico attivo - controllo base");
        QCOMPARE(finestra.testo(u"mskDataRGP"), u"16/03/2026");
        finestra.scrivi(u"mskDataRGP", {});
        prova.dialogo.rispondi(Risposta::No);
        finestra.premi(u"cmdSalvaSdC");
        QVERIFY(prova.dialogo.detti().value(0).contains(u"nessun giorno viene mai chiuso"));
        QVERIFY(finestra.aperta() && prova.impostazioni(ProtocolloInformatico) == 0);
        prova.dialogo.rispondi(Risposta::Si);
        finestra.premi(u"cmdSalvaSdC");
        QCOMPARE(prova.impostazioni(ProtocolloInformatico), 1);
    }

    void mailboxes()
    {
        Segreteria prova;
        SalvaCfgImap(prova.sessione, 3, {.nome = u"Terza"_s, .ImapPassword = u"segreta"_s});
        Controfigura account(u"frmParametri11", Passaggio{.dati = AccountImap{.nome = u"Nuova"_s}, .confermato = true});
        Pilota finestra(prova.sessione, u"frmProtParametri");
        finestra.premi(u"cmdEmailIMAP");
        QCOMPARE(LeggiCfgImap(prova.sessione, 1).nome, u"Nuova");
        account.esito.reset();
        finestra.apriRiga(u"lstIMAP", 1);
        QCOMPARE(account.ricevuto().dati.come<AccountImap>().ImapPassword, u"segreta");
        finestra.vaiA(u"lstIMAP", 1);
        prova.dialogo.rispondi(Risposta::Si);
        finestra.tasto(Qt::Key_Delete);
        QCOMPARE(finestra.voci(u"lstIMAP"), QStringList{u"Nuova"_s});
        QVERIFY(LeggiCfgImap(prova.sessione, 3) == AccountImap());
    }
};

PROVA(TestParameters)
#include "test_parameters.moc"
