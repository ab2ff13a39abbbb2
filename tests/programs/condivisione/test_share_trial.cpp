/*
 * Runs provaCondivisione against a second process on the same temporary folder, as two
 * workstations would on a share, and checks its verdict: steps lost, file damaged, or file seen
 * too late. Faults are staged from outside, by lowering the counter or by faking the other side's
 * marker files.
 */
#include "programs/condivisione/share_trial.h"

#include "platform/database/child_process.h"
#include "platform/database/database.h"
#include "platform/values/files.h"
#include "support/test_main.h"

class TestCondivisione : public QObject
{
    Q_OBJECT

private slots:
    void dueProgrammi_data();
    void dueProgrammi();
    void unFileNuovoNonSiVede();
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
        // Nothing can be taken away until the trial has written its counter file. With tolti at 0
        // both loops are skipped and the process ends at once.
        while (tolti > 0 && !QFileInfo(contatore).size())
            QThread::msleep(1);
        for (int i = 0; i < tolti; ++i)
            Database(contatore).esegui(u"UPDATE contatore SET passi = passi - 1"_s);
    });
    const ProvaCondivisione esito = provaCondivisione(cartella.path());
    QVERIFY(altra.aspettaLaFine() && ladra.aspettaLaFine());
    QVERIFY(!esito.danneggiato && !esito.tardiva);
    // Each stolen update lowers the counter by one, so five of them must show up as exactly five
    // lost steps.
    QCOMPARE(esito.persi, tolti);
    QVERIFY(QDir(cartella.path()).isEmpty());
}

// The other workstation says that it has made the file, and raises no counter.
void TestCondivisione::unFileNuovoNonSiVede()
{
    const QTemporaryDir cartella;
    const QString altra = cartella.filePath(u"ProvaCondivisione/altra"_s);
    // These names stand in for the other side's part of the exchange. The trial therefore does not
    // wait for a partner, but never finds the new file where it looks.
    creaCartella(cartella.filePath(u"ProvaCondivisione/cerca/altra"_s));
    for (const QString &segno : {u".pronta"_s, u".cercata"_s, u".fatta"_s, u".finita"_s})
        scriviFile(altra + segno, {});
    const ProvaCondivisione esito = provaCondivisione(cartella.path());
    QVERIFY(esito.tardiva && !esito.danneggiato);
    // The partner's whole share of steps is missing, and the trial's own are all there.
    QCOMPARE(esito.persi, ProvaCondivisione::passi);
}

PROVA(TestCondivisione)
#include "test_share_trial.moc"
