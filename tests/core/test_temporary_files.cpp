#include "core/temporary_files.h"
#include "platform/database/child_process.h"
#include "platform/values/files.h"
#include "support/test_main.h"

class TestTemporanei : public QObject
{
    Q_OBJECT

private slots:
    void leLettereDiIeriSpariscono();
    void quelloCheEApertoResta();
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

void TestTemporanei::quelloCheEApertoResta()
{
    const QDir cartella(Cartelle::temporanea());
    const auto file = [&cartella] {
        qsizetype quanti = 0;
        for (const QString &dentro : cartella.entryList(QDir::Dirs | QDir::NoDotAndDotDot))
            quanti += QDir(cartella.filePath(dentro)).entryList(QDir::Files).size();
        return quanti;
    };
    auto aperta = std::make_unique<CartellaProvvisoria>();
    const QString guardata = Cartelle::perDaFuori() + u"Allegato.pdf"_s;
    Figlio ucciso([](const Figlio &io) {
        const CartellaProvvisoria lasciata;
        scriviFile(lasciata.filePath(u"Pagina.pic"_s), {});
        io.fermati();
    });
    ucciso.aspettaCheSiFermi();
    scriviFile(aperta->filePath(u"Pagina.pic"_s), {});
    scriviFile(guardata, {});
    const QDateTime domani = QDateTime::currentDateTime().addDays(1);
    eliminaVecchiTemporanei(cartella.path(), domani);
    QCOMPARE(file(), 2);
    ucciso.uccidi();
    eliminaVecchiTemporanei(cartella.path(), domani);
    QCOMPARE(file(), 1);
    aperta.reset();
    QVERIFY(cartella.isEmpty(QDir::Dirs | QDir::NoDotAndDotDot));
}

PROVA(TestTemporanei)
#include "test_temporary_files.moc"
