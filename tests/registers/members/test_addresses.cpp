#include "core/window.h"
#include "registers/members/contacts/addresses.h"
#include "support/test_main.h"
#include "support/test_register.h"
#include "ui/fields.h"
#include "ui/grid.h"

class TestAltriRecapiti : public QObject
{
    Q_OBJECT

private slots:
    void numeriEPrincipaleSeguonoLaCancellazione();
    void unSoloRecapitoPrincipale();
    void stessoIndirizzoUnaVoltaPerPersona();
    void finestraInserisceModificaCancella();
};

namespace {

struct Prova : RegistroProva
{
    Prova() : membro(iscritto(u"ROSSI"_s, u"ANNA"_s)) { }
    Record recapito(const QString &via, const QString &classe = u"C"_s, int chiave = 0)
    {
        const qint64 riga = *AltriRecapiti::aggiungi(sessione, classe, chiave ? chiave : membro,
                                                     {{u"ds_indirizzo"_s, via},
                                                      {u"ds_localita"_s, u"BOLOGNA"_s},
                                                      {u"cd_cap"_s, u"40121"_s},
                                                      {u"cd_provincia"_s, u"BO"_s}});
        return *AltriRecapiti::cerca(db, riga);
    }
    // "1VIA ROMA 2VIA PO*": the numbers, and a star at the mailing address
    QString recapiti(const QString &classe = u"C"_s)
    {
        QStringList trovati;
        for (const Riga &riga : db.righe(AltriRecapiti::elenco, classe, membro))
            trovati << riga.testo(u"progressivo_recapito") + riga.testo(u"ds_indirizzo")
                           + (riga.nullo(u"corrispondenza") ? QString() : u"*"_s);
        return trovati.join(u' ');
    }
    int membro;
};

} // namespace

void TestAltriRecapiti::numeriEPrincipaleSeguonoLaCancellazione()
{
    Prova prova;
    const Record primo = prova.recapito(u"VIA ROMA"_s);
    const int altro = prova.iscritto(u"BIANCHI"_s, u"UGO"_s);
    prova.recapito(u"VIA ALTRUI"_s, u"C"_s, altro);
    const Record terzo = prova.recapito(u"VIA PO"_s);
    QCOMPARE(prova.recapiti(), u"1VIA ROMA 3VIA PO"_s);
    AltriRecapiti::scambiaPrincipale(prova.sessione, terzo);
    prova.db.eseguiTutti(
        u"INSERT INTO SorvaneAnagrafica (IdAggiornamento, CDMATR, CLASSE, Stato) VALUES (7, %1, 'C', 'N'), (8, %1, "
        u"'C', "
        "'E');"
        "INSERT INTO SorvaneIndirizzo (IdAggiornamento, PROGRESSIVOINDIRIZZOALBO) VALUES (7, 1), (7, 3), (8, 3)"_s.arg(
            prova.membro));

    AltriRecapiti::elimina(prova.sessione, primo);
    QCOMPARE(prova.recapiti(), u"1VIA PO*"_s);
    QCOMPARE(prova.db.valore(u"SELECT progressivo_recapito FROM ragioniere WHERE cd_matr = ?"_s, prova.membro).toInt(),
             1);
    // Online edits that wait for review follow; those already applied are history.
    QCOMPARE(prova.db.valore(u"SELECT group_concat(COALESCE(PROGRESSIVOINDIRIZZOALBO, '-')) FROM SorvaneIndirizzo"_s)
                 .toString(),
             u"-,1,3"_s);
    QVERIFY_THROWS_EXCEPTION(Errore, AltriRecapiti::elimina(prova.sessione, primo));
    QCOMPARE(prova.recapiti(), u"1VIA PO*"_s);
}

void TestAltriRecapiti::unSoloRecapitoPrincipale()
{
    Prova prova;
    const Record roma = prova.recapito(u"VIA ROMA"_s);
    const Record po = prova.recapito(u"VIA PO"_s);
    prova.db.inserisci(u"praticante"_s, {{u"cd_matr"_s, prova.membro}});
    AltriRecapiti::scambiaPrincipale(prova.sessione, prova.recapito(u"VIA TRENTO"_s, u"P"_s));
    AltriRecapiti::scambiaPrincipale(prova.sessione, roma);
    AltriRecapiti::scambiaPrincipale(prova.sessione, po);
    QCOMPARE(prova.recapiti(), u"1VIA ROMA 2VIA PO*"_s);
    QCOMPARE(prova.recapiti(u"P"_s), u"3VIA TRENTO*"_s); // another person with the same key
    AltriRecapiti::scambiaPrincipale(prova.sessione, po);
    QCOMPARE(prova.recapiti(), u"1VIA ROMA 2VIA PO"_s);
}

void TestAltriRecapiti::stessoIndirizzoUnaVoltaPerPersona()
{
    Prova prova;
    const QVariantMap valori{{u"ds_indirizzo"_s, u"VIA \"DELL'ORSO\" 5%"_s}, {u"ds_localita"_s, u"BOLOGNA"_s}};
    QVERIFY(AltriRecapiti::aggiungi(prova.sessione, u"C"_s, prova.membro, valori));
    QVERIFY(!AltriRecapiti::aggiungi(prova.sessione, u"C"_s, prova.membro, valori));
    QVERIFY(AltriRecapiti::aggiungi(prova.sessione, u"S"_s, prova.membro, valori));
}

void TestAltriRecapiti::finestraInserisceModificaCancella()
{
    Prova prova;
    const auto finestra =
        Catalogo::crea(prova.sessione, u"frmrecap"_s, {.classe = u"C"_s, .cdMatr = prova.membro}, nullptr);
    finestra->show();
    const auto premi = [&](const QString &nome) { finestra->findChild<QPushButton *>(nome)->click(); };
    const auto scrivi = [&](const QString &colonna, const QString &testo) {
        auto *campo = finestra->findChild<CampoTesto *>(colonna);
        campo->clear();
        QTest::keyClicks(campo, testo);
    };

    premi(u"ButNuovo"_s);
    scrivi(u"ds_localita"_s, u"bologna"_s);
    scrivi(u"cd_provincia"_s, u"bo"_s);
    scrivi(u"cd_cap"_s, u"40121"_s);
    premi(u"ButConferma"_s);
    QCOMPARE(prova.dialogo.detti(), QStringList{u" L'indirizzo e' obbligatorio!"_s});
    scrivi(u"ds_indirizzo"_s, u"via roma"_s);
    premi(u"ButConferma"_s);
    QCOMPARE(prova.recapiti(), u"1VIA ROMA"_s);

    premi(u"cmdModifica"_s);
    scrivi(u"ds_indirizzo"_s, u"via po"_s);
    premi(u"ButAnnulla"_s);
    QCOMPARE(prova.recapiti(), u"1VIA ROMA"_s);
    premi(u"cmdModifica"_s);
    scrivi(u"ds_indirizzo"_s, u"via po"_s);
    premi(u"ButConferma"_s);
    premi(u"But_invio_ok"_s);
    QCOMPARE(prova.recapiti(), u"1VIA PO*"_s);

    prova.dialogo.rispondi(Risposta::Si);
    premi(u"ButCancella"_s);
    QCOMPARE(prova.recapiti(), QString());
    QVERIFY(!finestra->findChild<QPushButton *>(u"ButCancella"_s)->isEnabled());
}

PROVA(TestAltriRecapiti)
#include "test_addresses.moc"
