#include "office.h"
#include "platform/preservation/service.h"
#include "platform/xml/xml_files.h"
#include "preservation_server.h"
#include "protocol/prints/daily/submission.h"
#include "protocol/service/preservation_account.h"
#include "support/impatient_user.h"
#include "support/test_main.h"

using namespace Protocollo;
using enum Risposta;

class TestSubmission : public QObject
{
    Q_OBJECT

    // Friday's register is there, and not sent.
    void prepara(Segreteria &prova, int firma = ParametriSdC::SenzaFirma)
    {
        m_server->risponde(u"ok"_s);
        prova.impostazioni.imposta(Impostazioni::ConservazioneIndirizzo, m_server->indirizzo());
        SalvaParamSdC(prova.sessione, {u"ordine"_s, u"CL1"_s, u"ENTE1"_s, u"segreta"_s, u"42"_s, firma});
        prova.db.esegui(u"INSERT INTO prot_rgp (dt_protocollo, NomeFile, prot_ini, prot_fin, fl_pdf) "
                        "VALUES ('2026-03-13', 'RGP_20260313.pdf', 15, 17, 1)"_s);
        scriviFile(prova.pdf(), pdfDiProva());
    }
    static QString stato(Segreteria &prova)
    {
        return prova.leggi(u"SELECT fl_invio || COALESCE(IdPdV, '') FROM prot_rgp WHERE id_rgp = 2"_s).first();
    }

    std::unique_ptr<ServerConservazione> m_server;

private slots:
    void initTestCase() { m_server = std::make_unique<ServerConservazione>(); }
    void cleanupTestCase() { m_server.reset(); }

    void fromTheSettingsToTheService()
    {
        Segreteria prova;
        const auto finestra = prova.apri(3);
        prova.dialogo.scrivi(u"apriti"_s);
        prova.dialogo.scrivi(u"apriti"_s);
        finestra->quandoSiApre(u"frmProtParametri", [this](Pilota &parametri) {
            parametri.scrivi(u"txtIndirizzoSdC", m_server->indirizzo());
            parametri.scrivi(u"txtUserNameSdC", u"ordine");
            parametri.scrivi(u"txtPwdSoapSdC", u"segreta");
            parametri.scrivi(u"txtCodClienteSdC", u"CL1");
            parametri.scrivi(u"txtCodEnteSdC", u"ENTE1");
            parametri.scrivi(u"txtCodRgpSdC", u"42");
            parametri.scegli(u"optFirmaSdC", u"Invio senza firma elettronica");
            parametri.premi(u"cmdSalvaSdC");
        });
        finestra->tasto(Qt::Key_X, Qt::AltModifier);
        QVERIFY(finestra->visibile(u"cmdInviaRGP"));
        QCOMPARE(prova.premi(*finestra, u"cmdNuovoRGP"_s, {Si, Si}),
                 u"Vuoi inviare il registro elaborato al sistema di conservazione?");
        QCOMPARE(m_server->ricevuto(), u"/sdc/pacchetti?prova=0&firmato=0&formato= ENTE1_RGP_20260313 "
                                       "Files/RGP_20260313.pdf RGP_20260313.xml");
        QCOMPARE(finestra->cella(u"grdRGP", 0, u"IdPdV"), m_server->pacchetto);
        const QByteArray manifesto = leggiFile(prova.pdf().chopped(3) + u"xml"_s);
        for (const char *atteso : {"<PartitaIVA>IT:12345678903<", "<Value>13/03/2026<", "<Value>17<", "<IdSetup>CL1<"})
            QVERIFY2(manifesto.contains(atteso), atteso);
        QVERIFY(prova.leggi(u"SELECT attivita FROM prot_reg_att"_s)
                    .contains(u"Completato l'invio del registro di protocollo del 13/03/2026"));
    }

    void sentOnlyWithAnIdentifier()
    {
        // How the service answers, or what is wrong here; what the user reads.
        const std::vector<std::pair<QString, QString>> casi{
            {u"chiude"_s, u"collegamento con il servizio di conservazione non è riuscito"_s},
            {u"vuoto"_s, u"non ha restituito un identificativo"_s},
            {u"spento"_s, u"al momento non attivo!\n\nmanutenzione"_s},
            {u"corto"_s, u"Errore : 409 Documento già presente"_s},
            {u"UPDATE collegio_provinciale SET pwd_soap_SdC = 'altra'"_s, u"401 accesso negato"_s},
            {u"UPDATE collegio_provinciale SET cod_ipa = ' '"_s, u"Codice IPA non inserito"_s},
            {u"UPDATE collegio_provinciale SET cd_piva = '12345678901'"_s, u"Codice fiscale dell'Ente non corretto"_s},
            {u"UPDATE VekGenerali SET Valore = '' WHERE Valore LIKE 'https%'"_s, u"conservazione non inserito!"_s},
            {u"UPDATE VekGenerali SET Valore = replace(Valore, 'https', 'http')"_s, u"indirizzo https valido"_s}};
        for (const auto &[guasto, atteso] : casi) {
            Segreteria prova;
            prepara(prova);
            guasto.startsWith(u"UPDATE") ? prova.db.eseguiTutti(guasto) : m_server->risponde(guasto);
            QVERIFY(!InviaRGP(prova.sessione, prova.venerdi));
            const QString detto = prova.dialogo.detti().join(u' ');
            QVERIFY2(detto.startsWith(u"Errore durante l'invio in conservazione!") && detto.contains(atteso),
                     qPrintable(detto));
            QCOMPARE(stato(prova), u"0");
        }

        Segreteria prova;
        prepara(prova, ParametriSdC::RemotaMassiva);
        m_server->risponde(u"presente"_s);
        prova.dialogo.rispondi(Si);
        QVERIFY(InviaRGP(prova.sessione, prova.venerdi));
        QCOMPARE(stato(prova), u'1' + m_server->pacchetto);
        QVERIFY(m_server->ricevuto().contains(u"firmato=0&formato=PADES"));
    }

    void aStoppedSendingCountsAsNotSent()
    {
        Segreteria prova;
        prepara(prova);
        const UtenteImpaziente utente;
        QVERIFY(!InviaRGP(prova.sessione, prova.venerdi));
        QVERIFY(prova.dialogo.detti().join(u' ').contains(u"Operazione interrotta"));
        QCOMPARE(stato(prova), u"0");
    }

    void oldestFirstThenByHand()
    {
        Segreteria prova;
        prepara(prova);
        prova.impostazioni.imposta(Impostazioni::ProtocolloInformatico, 2);
        prova.db.esegui(u"INSERT INTO prot_rgp (dt_protocollo, fl_pdf) VALUES ('2026-03-14', 1)"_s);
        const auto finestra = prova.apri(3);
        finestra->vaiA(u"grdRGP", 0);
        QCOMPARE(prova.premi(*finestra, u"cmdInviaRGP"_s),
                 u"Il registro successivo da inviare è relativo al 13/03/2026!");
        QVERIFY(rifiutoDi([&] { InviaRGP(prova.sessione, {2026, 3, 14}); }).contains(u"13/03/2026"));
        QVERIFY(!finestra->attivo(u"cmdAggiornaVersamento"));

        m_server->risponde(u"chiude"_s);
        finestra->vaiA(u"grdRGP", 1);
        QVERIFY(
            prova.premi(*finestra, u"cmdInviaRGP"_s, {Si, Si}).startsWith(u"Si desidera abilitare temporaneamente"));
        QCOMPARE(prova.impostazioni(Impostazioni::ProtocolloDataTmpBypass), u"2026-03-16");
        for (const auto &[digitato, atteso] :
             {std::pair(u"0123456789"_s, u"0"_s), {u"0123456789A"_s, u"10123456789A"_s}}) {
            prova.dialogo.scrivi(digitato);
            prova.premi(*finestra, u"cmdAggiornaVersamento"_s, {Si});
            QCOMPARE(stato(prova), atteso);
        }
        QCOMPARE(prova.premi(*finestra, u"cmdAggiornaVersamento"_s),
                 u"Il registro risulta già inviato oppure PDF non disponibile!");
    }

    void signedByHand()
    {
        Segreteria prova;
        prepara(prova, ParametriSdC::Manuale);
        prova.dialogo.scrivi({});
        QVERIFY_THROWS_EXCEPTION(Rifiuto, InviaRGP(prova.sessione, prova.venerdi));
        scriviFile(prova.pdf() + u".p7m"_s, "firmato");
        prova.dialogo.scrivi(prova.pdf() + u".p7m"_s);
        QVERIFY(InviaRGP(prova.sessione, prova.venerdi));
        QVERIFY(m_server->ricevuto().contains(u"firmato=1&formato= ENTE1_RGP_20260313 Files/RGP_20260313.pdf.p7m"));
    }

    void olderLayoutAndLookup()
    {
        Segreteria prova;
        prepara(prova);
        const QString xml = prova.pdf() + u".xml"_s;
        QCOMPARE(CreaPdV_RegistroGiornaliero(prova.sessione, 2, prova.pdf(), xml, Conservazione::Versione::Precedente),
                 m_server->pacchetto);
        const QString schemaNuovo = prova.sessione.cartelle.trovaFileStampa(u"IPdV_106.xsd"_s);
        QVERIFY(rifiutoDi([&] { FileXml::convalida(leggiFile(xml), schemaNuovo); }).startsWith(u"XML non valido"));

        const Conservazione::Servizio servizio{.indirizzo = m_server->indirizzo(), .prova = true};
        QCOMPARE(servizio.RecuperaIdDoc(u"ENTE1"_s, u"a&b"_s), u"/sdc/documenti?prova=1&ente=ENTE1&ricerca=a%26b");
        const QByteArray fidato = qgetenv("SSL_CERT_FILE");
        const auto ripristina = qScopeGuard([&] { qputenv("SSL_CERT_FILE", fidato); });
        qunsetenv("SSL_CERT_FILE");
        QVERIFY(rifiutoDi([&] { servizio.RecuperaIdDoc({}, {}); }).contains(u"certificate"));
    }
};

PROVA(TestSubmission)
#include "test_submission.moc"
