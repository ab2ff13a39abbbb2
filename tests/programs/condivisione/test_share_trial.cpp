#include "programs/condivisione/share_trial.h"

#include "platform/database/child_process.h"
#include "platform/database/database.h"
#include "support/test_main.h"

class TestCondivisione : public QObject
{
    Q_OBJECT

private slots:
    void dueProgrammi_data();
    void dueProgrammi();
};

void TestCondivisione::dueProgrammi_data()
{
    QTest::addColumn<int>("tolti");
    QTest::newRow("a share that keeps everything") << 0;
    QTest::newRow("one that loses some") << 5;
}

void TestCondivisione::dueProgrammi()
{
    QFETCH(int, tolti);
    const QTemporaryDir cartella;
    Figlio altra([&cartella](const Figlio &) { provaCondivisione(cartella.path()); });
    Figlio ladra([&cartella, tolti](const Figlio &) {
        const QString contatore = cartella.filePath(u"ProvaCondivisione/contatore.db"_s);
        while (tolti > 0 && !QFileInfo(contatore).size())
            QThread::msleep(1);
        for (int i = 0; i < tolti; ++i)
            Database(contatore).esegui(u"UPDATE contatore SET passi = passi - 1"_s);
    });
    const ProvaCondivisione esito = provaCondivisione(cartella.path());
    QVERIFY(altra.aspettaLaFine() && ladra.aspettaLaFine());
    QVERIFY(!esito.danneggiato);
    QCOMPARE(esito.persi, tolti);
    QVERIFY(QDir(cartella.path()).isEmpty());
}

PROVA(TestCondivisione)
#include "test_share_trial.moc"
