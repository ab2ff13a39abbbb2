#include "core/secrets.h"
#include "core/setting_names.h"
#include "exchange/online/link/declared_keys.h"
#include "exchange/online/link/passwords.h"
#include "exchange/online/link/pending.h"
#include "exchange/online/link/remote_rows.h"
#include "support/test_main.h"
#include "support/test_online_service.h"
#include "support/test_register.h"

#include <QTcpServer>
#include <QUrlQuery>

using namespace Sorvane;

class TestCollegamento : public QObject
{
    Q_OBJECT

private slots:
    void laDirectoryIndicaIlServer();
    void rifiutaChiNonRiconosce();
    void leggeLeOpzioni();
    void contaCioCheAttende();
    void unServerMutoNonTrattiene();
    void chiaviEAttivita();
    void moltiInsieme();
    void passwordELinkDiReset();
    void accessoAllAreaRiservata();
};

namespace {

QString rifiuto(const std::function<void()> &azione)
{
    try {
        azione();
    } catch (const Rifiuto &errore) {
        return errore.testo;
    }
    return u"accettato"_s;
}

QString versoPorta(int porta)
{
    return u"DRIVER={PostgreSQL Unicode};Server=127.0.0.1;Port=%1;Database=x;Uid=u;Pwd=segretissima"_s.arg(porta);
}

} // namespace

void TestCollegamento::laDirectoryIndicaIlServer()
{
    RegistroProva prova;
    const SorvaneProva secondo(prova.sessione);
    const SorvaneProva directory(prova.sessione);
    secondo.db->esegui(u"UPDATE OpzioneGlobale SET ValoreB = 0"_s);
    const auto sulSecondo = [&] { return !clsSorvane(prova.sessione).FlNewPwd(); };
    prova.impostazioni.imposta(Impostazioni::SorvaneCnnServer2, secondo.connessione);
    QVERIFY(!sulSecondo());
    QCOMPARE(clsSorvane(prova.sessione).server(), u"127.0.0.1"_s);
    QVERIFY(Segreti::protetto(prova.impostazioni(Impostazioni::SorvaneCnnServer2)));

    directory.db->esegui(u"INSERT INTO Z_Opzioni VALUES ('FPC', 'NumeroServer', '2')"_s);
    QVERIFY(sulSecondo());
    prova.impostazioni.imposta(Impostazioni::SorvaneCnnDirectory, versoPorta(1));
    const QString errore = rifiuto(sulSecondo);
    QVERIFY(errore.startsWith(u"Si è verificato un errore sulla connessione al database Sorvane: "));
    QVERIFY(!errore.contains(u"segretissima"));
    prova.impostazioni.imposta(Impostazioni::SorvaneCnnRiserva, directory.connessione);
    QVERIFY(sulSecondo());

    const auto dopo = qScopeGuard([] { QSettings().remove(u"DBSECTION/SorvaneCnn"_s); });
    QSettings().setValue(u"DBSECTION/SorvaneCnn"_s, directory.connessione);
    QVERIFY(!sulSecondo());
}

void TestCollegamento::rifiutaChiNonRiconosce()
{
    RegistroProva prova;
    const SorvaneProva servizio(prova.sessione);
    for (const auto &[codice, testo] : {std::pair{u""_s, u"Attenzione il codice cliente non è stato attivato!"_s},
                                        {u"BO1' OR ''='"_s, u"Cliente non riconosciuto nella gestione Sorvane!"_s},
                                        {u"ALTRO"_s, u"ID Cliente non riconosciuto nella gestione Sorvane!"_s}}) {
        prova.sessione.collegio.codiceCliente = codice;
        QCOMPARE(rifiuto([&] { ControllaSorvane(prova.sessione); }), testo);
        QCOMPARE(rifiuto([&] { ControllaSorvaneSoggetto(prova.sessione, u"G"_s, 1); }), testo);
    }
    prova.impostazioni.imposta(Impostazioni::Sorvane, 0);
    QVERIFY(!ControllaSorvane(prova.sessione));
    ControllaSorvaneSoggetto(prova.sessione, u"G"_s, 1);
}

void TestCollegamento::leggeLeOpzioni()
{
    RegistroProva prova;
    const SorvaneProva servizio(prova.sessione, u"FlgFotoAgg FlgAutocertificazione"_s);
    servizio.imposta(u"FlgStp"_s, u"True"_s);
    servizio.imposta(u"FlgGruppi"_s, u"forse"_s);
    servizio.imposta(u"QuoteCaricaDaAnno"_s, u"2019"_s);
    servizio.db->esegui(u"INSERT INTO ClienteOpzione VALUES ('ALTRO', 'FlgFoto', '1')"_s);
    const auto leggi = [&] { return LeggiOpzioni(clsSorvane(prova.sessione), prova.dialogo); };
    const Opzioni opzioni = leggi();
    QVERIFY(opzioni.FlFotoAgg && opzioni.flSTP && !opzioni.FlFoto && !opzioni.FlGruppi);
    QCOMPARE(opzioni.QuoteAnnoIni, 2019);
    QCOMPARE(prova.dialogo.detti(), {u"Attenzione, valore non valido per l'opzione FlgGruppi: forse"_s});

    servizio.imposta(u"FlgGruppi"_s, u"0"_s);
    servizio.db->esegui(u"UPDATE TipoAutocertificazione SET CodCliente = 'ALTRO'"_s);
    QCOMPARE(rifiuto(leggi), u"Attenzione, record 'TipoAutocertificazione' non inserito! "_s);
    servizio.db->esegui(u"DELETE FROM L_Opzione WHERE CodOpzione = 'FlgCTU'"_s);
    QCOMPARE(rifiuto(leggi), QString());
    QCOMPARE(prova.dialogo.detti(), {u"Attenzione, opzione non prevista: FlgCTU"_s});
}

void TestCollegamento::contaCioCheAttende()
{
    RegistroProva prova;
    const SorvaneProva servizio(prova.sessione, u"FlgStp"_s);
    QCOMPARE(ControllaSorvane(prova.sessione).value(), QString());
    servizio.db->esegui(u"INSERT INTO Anagrafica (CodCliente, CdMatr, flgModificato, flgFotoAggiornata) "
                        "VALUES ('BO1', 1, 1, 0), ('BO1', 2, 1, 1), ('ALTRO', 1, 1, 1)"_s);
    prova.iscritto(u"ROSSI"_s, u"MARIO"_s, {{u"fl_web"_s, true}});
    prova.iscritto(u"SENZA"_s, u"STATO"_s, {{u"fl_web"_s, true}, {u"cd_stato_attuale"_s, QVariant()}});
    prova.db.esegui(u"INSERT INTO associati (cd_gruppo, cd_stato_attuale, fl_web) VALUES (1, 'IS', 1), (2, NULL, 1)"_s);
    QCOMPARE(ControllaSorvane(prova.sessione).value(),
             u"2 anagrafiche da scaricare dal Web\r\n1 foto da scaricare dal Web\r\n"
             "1 anagrafiche da aggiornare sul Web\r\n1 STP da aggiornare sul Web\r\n"_s);
}

void TestCollegamento::unServerMutoNonTrattiene()
{
    RegistroProva prova;
    const SorvaneProva servizio(prova.sessione);
    QTcpServer muto;
    QVERIFY(muto.listen(QHostAddress::LocalHost));
    prova.impostazioni.imposta(Impostazioni::SorvaneCnnDirectory, versoPorta(muto.serverPort()));
    prova.impostazioni.imposta(Impostazioni::SorvaneCnnRiserva, servizio.connessione);
    // The fallback lets us in, and then doesn't answer either: it would not before this test has ended.
    Transazione occupato(*servizio.db);
    servizio.db->esegui(u"LOCK TABLE Anagrafica"_s);
    QVERIFY(rifiuto([&] { ControllaSorvane(prova.sessione); }).endsWith(u"il server non risponde."));
}

void TestCollegamento::chiaviEAttivita()
{
    QCOMPARE(SetChiaveDoppia(-1, 0), u"-1_0"_s);
    QVERIFY(GetChiaveDoppia(u"1_2_3"_s) == std::pair(1, 2));
    QVERIFY(!GetChiaveDoppia(u"12"_s) && !GetChiaveDoppia(u"a_3"_s));

    RegistroProva prova(u"DORVALIS"_s);
    QCOMPARE(VerificaTipoAttivita(prova.sessione, {}), QString());
    const Opzioni opzioni{.FlAttivitaSpecificheAgg = true};
    QVERIFY(rifiuto([&] { VerificaTipoAttivita(prova.sessione, opzioni); }).contains(u"manca la definizione"));
    prova.impostazioni.ScriviByNome(u"Sorvane"_s, u"1"_s, u"<AltreAbilitazioni>P</AltreAbilitazioni>"_s);
    QCOMPARE(VerificaTipoAttivita(prova.sessione, opzioni), u"P"_s);
}

// Each gets his own values and password, also with a text that goes alone; who has changed his data keeps them.
void TestCollegamento::moltiInsieme()
{
    RegistroProva prova;
    const SorvaneProva servizio(prova.sessione);
    const QString lungo = u"à"_s.repeated(200);
    std::vector<Valori> nuove;
    std::vector<Valori> cambiate;
    QStringList attese;
    QList<int> chiavi;
    for (int i = 1; i <= 700; ++i) {
        chiavi << i;
        nuove.push_back({{u"CdMatr"_s, i}, {u"flgModificato"_s, i % 3 == 0}});
        const QString nome = i % 5 == 0 ? lungo + QString::number(i) : u"n%1"_s.arg(i);
        cambiate.push_back({{u"IDAnagrafica"_s, i}, {u"Nome"_s, nome}, {u"datanascita"_s, QVariant()}});
        attese << (i % 3 == 0 ? u"%1;Null;Null"_s.arg(i) : u"%1;%2;X"_s.arg(i).arg(nome));
    }
    inserisciTutte(*servizio.db, u"Anagrafica"_s, nuove, {{u"CodCliente"_s, u"BO1"_s}});
    aggiornaTutte(*servizio.db, u"Anagrafica"_s, u"IDAnagrafica"_s, u"flgModificato"_s, cambiate,
                  {{u"Cognome"_s, u"X"_s}});
    QCOMPARE(servizio.leggi(u"SELECT CdMatr, Nome, Cognome FROM Anagrafica ORDER BY CdMatr"_s), attese);

    servizio.db->esegui(u"UPDATE Cliente SET SalvaPasswordPerInvioEmail = 1"_s);
    creaPrimePassword(prova.sessione, clsSorvane(prova.sessione), chiavi);
    const std::vector<Record> password =
        servizio.db->tutte(u"SELECT PrimaPasswordPerInvioEmail, PwdHash, PwdSalt FROM Password"_s);
    QCOMPARE(password.size(), size_t(chiavi.size()));
    for (const Record &riga : password)
        QVERIFY(VerificaPw(riga.testo(0), riga.testo(1), riga.testo(2)));
}

void TestCollegamento::passwordELinkDiReset()
{
    QCOMPARE(CalcolaHash(u"ABCD1234"_s, u"0123456789ABCDEFGHILMNOPQ"_s),
             u"2ab643a0b904a6232b90b13d52c668fe4c737a3c852efbe73dc2f88b1d8f1738"_s);

    RegistroProva prova;
    prova.db.esegui(u"INSERT INTO ragioniere (cd_matr) VALUES (5), (6), (7)"_s);
    const SorvaneProva servizio(prova.sessione);
    servizio.db->esegui(u"INSERT INTO Anagrafica (CodCliente, CdMatr) VALUES ('BO1', 5), ('BO1', 6), ('ALTRO', 7)"_s);
    servizio.db->esegui(u"UPDATE Cliente SET SalvaPasswordPerInvioEmail = 1"_s);
    creaPrimePassword(prova.sessione, clsSorvane(prova.sessione), {1});
    const QString prima = servizio.leggi(u"SELECT PrimaPasswordPerInvioEmail FROM Password"_s).first();
    QVERIFY(QRegularExpression(u"^[1-9A-NP-Z]{8}$"_s).match(prima).hasMatch());
    QCOMPARE(servizio.leggi(u"SELECT Password FROM Password"_s), {u"Eijjayuewa Cslm"_s});
    QVERIFY(PasswordIscritto(prova.sessione, 5).corretta(prima));
    QVERIFY(!PasswordIscritto(prova.sessione, 5).corretta(u"Eijjayuewa Cslm"_s));
    for (const int senza : {6, 7})
        QCOMPARE(rifiuto([&] { PasswordIscritto(prova.sessione, senza); }),
                 u"Errore sulla ricerca del nominativo selezionato!"_s);

    prova.impostazioni.imposta(Impostazioni::SorvaneSitoPubblico, u"https://albo.example.org/"_s);
    const auto linkDopo = [&](int giorni) {
        prova.dialogo.impostaAdesso(prova.dialogo.adesso().addDays(giorni));
        return PasswordIscritto(prova.sessione, 5).linkReset();
    };
    const QString link = linkDopo(0);
    QCOMPARE(link, u"https://albo.example.org/Sorvane/RecuperoPassword.aspx?t="_s
                       + servizio.leggi(u"SELECT ResetPasswordToken FROM Password"_s).first());
    QCOMPARE(linkDopo(4), link);
    QCOMPARE(linkDopo(4), link);
    QVERIFY(linkDopo(5) != link);

    servizio.db->esegui(u"UPDATE OpzioneGlobale SET ValoreB = 0"_s);
    QCOMPARE(rifiuto([&] { PasswordIscritto(prova.sessione, 6); }), u"Errore sulla ricerca della password!"_s);
    creaPrimePassword(prova.sessione, clsSorvane(prova.sessione), {2});
    const QString inChiaro = servizio.leggi(u"SELECT Password FROM Password WHERE PwdHash IS NULL"_s).first();
    QVERIFY(PasswordIscritto(prova.sessione, 6).corretta(inChiaro));
    QVERIFY(!PasswordIscritto(prova.sessione, 6).corretta(inChiaro + u' '));
}

void TestCollegamento::accessoAllAreaRiservata()
{
    struct Browser : DialogoProva
    {
        void apriIndirizzo(const QUrl &indirizzo) override { aperto = indirizzo; }
        QUrl aperto;
    } browser;
    RegistroProva prova(u"TESSAVORNE"_s, u"BO1"_s, {}, &browser);
    const auto apri = [&] { ApriSorvaneLogin(prova.sessione, u"RSSMRA70A01A944X"_s, Sito::Interno); };
    prova.impostazioni.imposta(Impostazioni::SorvaneSitoInterno, u"http://interno"_s);
    QCOMPARE(rifiuto(apri), u"Attenzione, manca il parametro SorvaneChiave1 nella tabella VekGenerali!"_s);
    const QString chiavi[] = {QString(64, u'1'), QString(64, u'b')};
    prova.impostazioni.imposta(Impostazioni::SorvaneChiave1, chiavi[0]);
    prova.impostazioni.imposta(Impostazioni::SorvaneChiave2, chiavi[1]);
    prova.impostazioni.imposta(Impostazioni::SorvaneVekParam, u"fisso"_s);
    apri();
    QCOMPARE(browser.aperto.toString(QUrl::RemoveQuery),
             u"http://interno/Sorvane/ExternalLogin/ExternalLoginPage.aspx"_s);
    QCOMPARE(QUrlQuery(browser.aperto).queryItemValue(u"VekParam"_s), u"fisso"_s);

    const auto decifra = [](const QString &dati, const QString &chiave) {
        QProcess openssl;
        openssl.start(u"openssl"_s, {u"enc"_s, u"-d"_s, u"-aes-256-cbc"_s, u"-K"_s, chiave, u"-iv"_s, dati.left(32)});
        openssl.write(QByteArray::fromHex(dati.mid(32).toLatin1()));
        openssl.closeWriteChannel();
        openssl.waitForFinished(-1);
        return QString::fromUtf8(openssl.readAllStandardOutput());
    };
    const QString dati = QUrlQuery(browser.aperto).queryItemValue(u"VekData"_s);
    QCOMPARE(decifra(dati.left(160), chiavi[0]), u"16032026103000BO1"_s + QString(34, u' '));
    QCOMPARE(decifra(dati.mid(160), chiavi[1]), u"16032026103000RSSMRA70A01A944X"_s);
    QVERIFY(dati.left(32) != dati.mid(160, 32));
}

PROVA(TestCollegamento)
#include "test_link.moc"
