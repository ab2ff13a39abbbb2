/*
 * Checks how settings stored as text are read as a flag, a number, a text or a length, and how the
 * codes among them are encrypted. ScriviByNome stores raw text under a name, imposta writes
 * through a typed view, and calling impostazioni with a view reads the value or its default.
 * Segreti::proteggi encrypts with a key file in the office's parent folder and rivela needs that
 * same key, so the tests also start from an empty key file and from four desks at once.
 */
#include "core/secrets.h"
#include "core/setting_names.h"
#include "platform/values/files.h"
#include "support/test_main.h"
#include "support/test_register.h"

#include <barrier>
#include <future>

// The views of the shared settings, and the codes among them that only a key reveals.
class TestImpostazioni : public QObject
{
    Q_OBJECT

private slots:
    void letture_data();
    void letture();
    void fuoriDaiLimiti();
    void scritture();
    void segreti();
    void piuPostazioniSenzaChiave();
    void codiceDiAccesso_data();
    void codiceDiAccesso();
};

void TestImpostazioni::letture_data()
{
    QTest::addColumn<QString>("valore"); // Null: no row
    QTest::addColumn<bool>("logica");
    QTest::addColumn<bool>("logicaVera"); // one that is true unless somebody says no
    QTest::addColumn<int>("intera"); // -1 when nobody has set it
    QTest::addColumn<QString>("testuale"); // "4" when it is empty
    QTest::addColumn<int>("lunghezza"); // 5880 when nobody has set it
    QTest::newRow("senza riga") << QString() << false << true << -1 << "4" << 5880;
    // An empty value isn't a missing one: the flag that is true by default turns false here, while
    // number, text and length fall back as if there were no row.
    QTest::newRow("vuota") << "" << false << false << -1 << "4" << 5880;
    QTest::newRow("uno") << "1" << true << true << 1 << "1" << 1;
    // As a flag -1 is true, but a length can't be negative and falls back to 5880.
    QTest::newRow("meno uno") << "-1" << true << true << -1 << "-1" << 5880;
    // An inch counts 1440 units, so 2,5 cm is 2.5 / 2.54 * 1440 = 1417.3, stored as 1417, and 2"
    // is 2880. A bare number, as in "uno", is taken as units already.
    QTest::newRow("centimetri") << "2,5 cm" << false << false << -1 << "2,5 cm" << 1417;
    QTest::newRow("pollici") << "2\"" << false << false << -1 << "2\"" << 2880;
}

void TestImpostazioni::letture()
{
    QFETCH(QString, valore);
    RegistroProva prova;
    // The sample register brings settings of its own; without this the row "senza riga" would not
    // test a missing one.
    prova.db.esegui(u"DELETE FROM VekGenerali"_s);
    if (!valore.isNull()) {
        // One name for each kind of view, all given the same text.
        for (const char16_t *nome :
             {u"AlboOnore", u"EtichetteEgrGent", u"ProtSviluppoListe", u"TipoPagamentoMav", u"EDPassoOrizzontale"})
            prova.impostazioni.ScriviByNome(QStringView(nome).toString(), valore);
    }
    QTEST(prova.impostazioni(Impostazioni::AlboOnore), "logica");
    QTEST(prova.impostazioni(Impostazioni::EtichetteEgrGent), "logicaVera");
    QTEST(prova.impostazioni(Impostazioni::ProtSviluppoListe), "intera");
    QTEST(prova.impostazioni(Impostazioni::TipoPagamentoMav), "testuale");
    QTEST(prova.impostazioni(Impostazioni::EDPassoOrizzontale), "lunghezza");
}

void TestImpostazioni::fuoriDaiLimiti()
{
    RegistroProva prova;
    // 3 is outside what this setting allows: it reads as 0, and the user is told once which
    // parameter is wrong.
    prova.impostazioni.ScriviByNome(u"ProtocolloInformatico"_s, u"3"_s);
    QCOMPARE(prova.impostazioni(Impostazioni::ProtocolloInformatico), 0);
    QCOMPARE(prova.dialogo.detti(), QStringList{u"Parametro 'ProtocolloInformatico' errato!"_s});
}

void TestImpostazioni::scritture()
{
    RegistroProva prova;
    const QDate primo(2026, 1, 7);
    // Date and number belong to the same setting, so writing one must leave the other alone: first
    // the date with the number still 0, then the number with the date kept.
    prova.impostazioni.imposta(Impostazioni::DataProtocolloInformatico, primo);
    QCOMPARE(prova.impostazioni(Impostazioni::ProtocolloInformatico), 0);
    prova.impostazioni.imposta(Impostazioni::ProtocolloInformatico, 1);
    QCOMPARE(prova.impostazioni(Impostazioni::DataProtocolloInformatico), primo);
    QCOMPARE(prova.impostazioni(Impostazioni::ProtocolloInformatico), 1);
    // The third argument is the date, day first: 07/01/2026 is 7 January.
    prova.impostazioni.ScriviByNome(u"ProtocolloInformatico"_s, u"1"_s, u"07/01/2026"_s); // as older versions wrote it
    QCOMPARE(prova.impostazioni(Impostazioni::DataProtocolloInformatico), primo);
}

void TestImpostazioni::segreti()
{
    RegistroProva prova;
    const Cartelle &cartelle = prova.sessione.cartelle;
    const QString password = u"pässword dell'account"_s;
    // A key file without a single byte must not be used as a key; proteggi has to manage all the
    // same.
    scriviFile(cartelle.padre() + u"segreti.key"_s, {}); // a full disk has left it so
    const QString protetta = Segreti::proteggi(cartelle, password);
    QVERIFY(!protetta.contains(u"account"_s));
    // The same password gives a different text each time, so two stored texts can't be compared to
    // see whether the passwords match.
    QVERIFY(protetta != Segreti::proteggi(cartelle, password));
    QCOMPARE(Segreti::rivela(cartelle, protetta), password);
    // A text that was never encrypted comes back as it is.
    QCOMPARE(Segreti::rivela(cartelle, u"scritta in chiaro"_s), u"scritta in chiaro"_s);
    // Neither a changed text nor the key of another installation gives anything away.
    QString alterata = protetta;
    // Picks B if the character is A and A otherwise, so that the text really changes whatever
    // stood there.
    alterata[20] = alterata[20] == u'A' ? u'B' : u'A';
    QVERIFY_THROWS_EXCEPTION(Errore, Segreti::rivela(cartelle, alterata));
    const RegistroProva altrove;
    QVERIFY_THROWS_EXCEPTION(Errore, Segreti::rivela(altrove.sessione.cartelle, protetta));
}

// A key with which one of them has encrypted something must never go.
void TestImpostazioni::piuPostazioniSenzaChiave()
{
    const RegistroProva prova;
    const Cartelle &cartelle = prova.sessione.cartelle;
    const QString chiave = cartelle.padre() + u"segreti.key"_s;
    for (int giro = 0; giro < 20; ++giro) {
        QFile::remove(chiave);
        QFile::remove(cartelle.padre() + u"segreti2.key"_s);
        // Rounds 0, 4, 8, 12 and 16 start with no key file at all, the other fifteen with an empty
        // one.
        if (giro % 4 != 0)
            scriviFile(chiave, {});
        // Lets the four threads go together, so that they really compete to create the key.
        std::barrier insieme(4);
        // Must stay below the barrier: futures from std::async wait for their thread when
        // destroyed, so even if a check leaves early the threads end before the barrier they refer
        // to.
        std::array<std::future<QString>, 4> protette;
        for (std::future<QString> &sua : protette)
            sua = std::async(std::launch::async, [&] {
                insieme.arrive_and_wait();
                return Segreti::proteggi(cartelle, u"password"_s);
            });
        // The first text may be revealed while other threads are still encrypting, so a key
        // already used must not be replaced by a later one.
        for (std::future<QString> &sua : protette)
            QCOMPARE(Segreti::rivela(cartelle, sua.get()), u"password"_s);
    }
}

void TestImpostazioni::codiceDiAccesso_data()
{
    QTest::addColumn<QString>("memorizzato");
    QTest::addColumn<bool>("protetto");
    QTest::addColumn<QString>("digitato"); // Null: the user gave up
    QTest::addColumn<bool>("apre");
    QTest::newRow("giusto") << "apriti" << true << "apriti" << true;
    QTest::newRow("giusto, scritto in chiaro") << "apriti" << false << "apriti" << true;
    // Capitals count: Apriti is not apriti.
    QTest::newRow("sbagliato") << "apriti" << true << "Apriti" << false;
    QTest::newRow("rinuncia") << "apriti" << true << QString() << false;
    // With no code set, an empty answer matches what is stored and still must not open.
    QTest::newRow("codice mai impostato") << "" << false << "" << false;
}

void TestImpostazioni::codiceDiAccesso()
{
    QFETCH(QString, memorizzato);
    QFETCH(bool, protetto);
    QFETCH(QString, digitato);
    RegistroProva prova;
    // Stores the code either encrypted or as typed; chiediCodice has to accept both forms.
    prova.impostazioni.imposta(Impostazioni::ProtocolloCodiceAccesso,
                               protetto ? Segreti::proteggi(prova.sessione.cartelle, memorizzato) : memorizzato);
    // The answer has to be ready before the question, since chiediCodice asks the dialog at once.
    prova.dialogo.scrivi(digitato);
    QTEST(Segreti::chiediCodice(prova.sessione, Impostazioni::ProtocolloCodiceAccesso), "apre");
}

PROVA(TestImpostazioni)
#include "test_settings.moc"
