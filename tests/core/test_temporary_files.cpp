#include "core/temporary_files.h"
#include "support/test_main.h"

class TestTemporanei : public QObject
{
    Q_OBJECT

private slots:
    void leLettereDiIeriSpariscono();
};

void TestTemporanei::leLettereDiIeriSpariscono()
{
    const QTemporaryDir cartella;
    const QStringList restano{u"Local0123-1.mdb"_s, u"Local0123-1.mdb-journal"_s};
    for (const QString &nome : restano + QStringList{u"Locali in affitto.dotx"_s})
        QVERIFY(QFile(cartella.filePath(nome)).open(QIODevice::WriteOnly));
    eliminaVecchiTemporanei(cartella.path(), QDateTime::currentDateTime().addSecs(3600));
    QCOMPARE(QDir(cartella.path()).entryList(QDir::Files).size(), 3);
    eliminaVecchiTemporanei(cartella.path(), QDateTime::currentDateTime().addDays(1));
    QCOMPARE(QDir(cartella.path()).entryList(QDir::Files), restano);
}

PROVA(TestTemporanei)
#include "test_temporary_files.moc"
