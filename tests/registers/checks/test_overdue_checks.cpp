/*
 * Checks that the overdue notice is absent 14 days after registration, present at 15, and absent
 * even at 30 once the entry in allegati_albo is marked finished. Registration dates are counted
 * back from the dialogue's own today, so the rows hold on whatever day they run.
 */
#include "core/notices.h"
#include "support/test_main.h"
#include "support/test_register.h"

class TestNotificheScadute : public QObject
{
    Q_OBJECT

private slots:
    void notificheScadute_data();
    void notificheScadute();
};

void TestNotificheScadute::notificheScadute_data()
{
    QTest::addColumn<int>("giorni"); // since the registration
    QTest::addColumn<bool>("finita");
    QTest::addColumn<bool>("avvisa");
    QTest::newRow("ancora un giorno") << 14 << false << false;
    QTest::newRow("quindici giorni") << 15 << false << true;
    QTest::newRow("gestione conclusa") << 30 << true << false;
}

void TestNotificheScadute::notificheScadute()
{
    QFETCH(int, giorni);
    QFETCH(bool, finita);
    RegistroProva prova;
    const int socio =
        prova.iscritto(u"ROSSI"_s, u"ANNA"_s, {{u"dt_iscrizione"_s, prova.dialogo.oggi().addDays(-giorni)}});
    prova.db.inserisci(u"allegati_albo"_s, {{u"cd_matr"_s, socio}, {u"fine_gestione"_s, int(finita)}});
    // One column judges both results, so the menu mark and the collected notices must agree.
    QTEST(SegnaleMenu::di(prova.sessione, u"Info"_s).daVedere, "avvisa");
    QTEST(Avvisi::raccogli(prova.sessione).contains(u"scadut"_s), "avvisa");
}

PROVA(TestNotificheScadute)
#include "test_overdue_checks.moc"
