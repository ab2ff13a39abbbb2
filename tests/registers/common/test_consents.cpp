/*
 * Checks which consents a member has given, for one publication profile or for the negative codes
 * that stand for a rule across profiles. concedi writes rows of the privacy table, Consensi::leggi
 * reads them back, and letti turns the result into three digits, so that one string compares the
 * flags. The list of profiles offered for choice is checked as text and code.
 */
#include "core/setting_names.h"
#include "registers/common/people/consents.h"
#include "support/test_main.h"
#include "support/test_register.h"

class TestConsensi : public QObject
{
    Q_OBJECT

private slots:
    void leggi_data();
    void leggi();
    void senzaConsensi();
    void profili();
};

namespace {

// Residence, e-mail, certified e-mail.
QString letti(const std::optional<Consensi> &consensi)
{
    if (!consensi)
        return u"nessuno"_s;
    return QString::number(consensi->residenza) + QString::number(consensi->email) + QString::number(consensi->pec);
}

void concedi(RegistroProva &prova, int profilo, const QString &classe, bool residenza, bool email, bool pec)
{
    prova.db.inserisci(u"privacy"_s, {{u"id"_s, profilo},
                                      {u"classe"_s, classe},
                                      {u"cd_matr"_s, 1},
                                      {u"aut_res"_s, residenza},
                                      {u"aut_email"_s, email},
                                      {u"aut_legalmail"_s, pec}});
}

} // namespace

void TestConsensi::leggi_data()
{
    QTest::addColumn<int>("profilo");
    QTest::addColumn<QString>("atteso");
    QTest::newRow("solo obbligatori") << -1 << u"000"_s;
    QTest::newRow("tutti") << -2 << u"111"_s;
    // What both profiles grant is left: 011 and 101 have just the last flag in common, hence 001.
    QTest::newRow("concessi ovunque") << -3 << u"001"_s;
    QTest::newRow("un profilo") << 1 << u"011"_s;
    // Profile 1 plus 1000000 reads the same row but forces residence on, so its 011 becomes 111.
    QTest::newRow("residenza obbligatoria") << 1000001 << u"111"_s;
    QTest::newRow("senza consenso per il profilo") << 7 << u"000"_s;
}

void TestConsensi::leggi()
{
    QFETCH(const int, profilo);
    RegistroProva prova;
    concedi(prova, 1, u"C"_s, false, true, true);
    concedi(prova, 2, u"C"_s, true, false, true);
    concedi(prova, 1, u"P"_s, false, false, false); // somebody else with the same key
    QTEST(letti(Consensi::leggi(prova.sessione, profilo, u"C", 1)), "atteso");
}

void TestConsensi::senzaConsensi()
{
    RegistroProva prova(u"DORVALIS"_s);
    // No privacy row has been written. Consents granted everywhere then come back as an empty
    // optional, which letti keeps distinct from 000.
    QCOMPARE(letti(Consensi::leggi(prova.sessione, Consensi::ConcessiOvunque, u"C", 1)), u"nessuno"_s);
    QCOMPARE(letti(Consensi::leggi(prova.sessione, Consensi::SoloObbligatori, u"C", 1)), u"111"_s);
}

void TestConsensi::profili()
{
    RegistroProva prova;
    prova.db.eseguiTutti(u"INSERT INTO tb_privacy VALUES (3, 'Sito')"_s);
    const auto testi = [&] {
        QStringList elenco;
        for (const VoceLista &voce : Consensi::profili(prova.sessione))
            elenco << voce.testo + u'=' + voce.codice.toString();
        // The first two entries are dropped, so the comparisons begin with the profile inserted
        // above.
        return elenco.mid(2).join(u", "_s);
    };
    QCOMPARE(testi(), u"Sito=3"_s);
    // With this setting on, the profile is followed by a variant whose code is 1000000 higher: 3
    // gives 1000003.
    prova.impostazioni.imposta(Impostazioni::AggiungiProfiloPrivacyResidenza, true);
    QCOMPARE(testi(), u"Sito=3, Sito (Residenza obbligatoria)=1000003"_s);
}

PROVA(TestConsensi)
#include "test_consents.moc"
