#include "platform/values/error.h"
#include "platform/values/file_copy.h"
#include "platform/values/files.h"
#include "support/full_disk.h"
#include "support/test_main.h"

class TestFile : public QObject
{
    Q_OBJECT

private slots:
    void unDiscoPienoLasciaIlVecchio();
};

// Shorter than what a file keeps in memory till it is closed: no write has failed before the end.
void TestFile::unDiscoPienoLasciaIlVecchio()
{
    const QTemporaryDir cartella;
    const QString percorso = cartella.filePath(u"registro.pdf"_s);
    scriviFile(percorso, "vecchio");
    {
        const DiscoPieno pieno(1000);
        QVERIFY_THROWS_EXCEPTION(Errore, scriviFile(percorso, QByteArray(5000, 'x')));
        QVERIFY_THROWS_EXCEPTION(Errore, creaFile(cartella.filePath(u"chiave"_s), QByteArray(5000, 'x'), {}));
        QVERIFY_THROWS_EXCEPTION(Errore, aggiungiFile(cartella.path(), u"registro.pdf"_s, QByteArray(5000, 'x')));
    }
    QCOMPARE(leggiFile(percorso), "vecchio");
    QCOMPARE(QDir(cartella.path()).entryList(QDir::Files | QDir::Hidden), QStringList{u"registro.pdf"_s});
}

PROVA(TestFile)
#include "test_files.moc"
