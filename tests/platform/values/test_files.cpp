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

namespace {

QString errore(const std::function<void()> &azione)
try {
    azione();
    return {};
} catch (const Errore &errore) {
    return QString::fromUtf8(errore.what());
}

} // namespace

// Of what is shorter than a file keeps in memory no write has failed before the end; of what is longer a part has
// fitted.
void TestFile::unDiscoPienoLasciaIlVecchio()
{
    const QTemporaryDir cartella;
    const QString percorso = cartella.filePath(u"registro.pdf"_s);
    scriviFile(percorso, "vecchio");
    {
        const DiscoPieno pieno(1000);
        const QString motivo = qt_error_string(EFBIG);
        for (const qsizetype byte : {5000, 50000}) {
            const QByteArray lungo(byte, 'x');
            QVERIFY(errore([&] { scriviFile(percorso, lungo); }).endsWith(motivo));
            QVERIFY(
                errore([&] { componiFile(percorso, [&](QIODevice &file) { file.write(lungo); }); }).endsWith(motivo));
            QVERIFY(errore([&] { aggiungiFile(cartella.path(), u"registro.pdf"_s, lungo); }).endsWith(motivo));
            QVERIFY_THROWS_EXCEPTION(Errore, creaFile(cartella.filePath(u"chiave"_s), lungo, {}));
        }
        QVERIFY(errore([&] { copiaFile(QCoreApplication::applicationFilePath(), percorso); }).endsWith(motivo));
    }
    QCOMPARE(leggiFile(percorso), "vecchio");
    QCOMPARE(QDir(cartella.path()).entryList(QDir::Files | QDir::Hidden), QStringList{u"registro.pdf"_s});
}

PROVA(TestFile)
#include "test_files.moc"
