#include "platform/database/database.h"
#include "support/test_main.h"

// The user is told what happened to the file, in words without SQL.
class TestGuasti : public QObject
{
    Q_OBJECT

private slots:
    void discoPienoEFileSparito();
};

void TestGuasti::discoPienoEFileSparito()
{
    const QTemporaryDir cartella;
    Database db(cartella.filePath(u"Kestrova.mdb"_s), Database::CreaSeManca);
    db.eseguiTutti(u"CREATE TABLE note (testo TEXT); PRAGMA max_page_count = 3"_s);
    const auto scrivi = [&db](int lunghezza) {
        try {
            db.esegui(u"INSERT INTO note VALUES (?)"_s, QString(lunghezza, u'x'));
            return QString();
        } catch (const ErroreDatabase &errore) {
            return errore.descrizione();
        }
    };
    const QString pieno = scrivi(100000);
    QVERIFY2(pieno.contains(u"Liberare spazio"_s) && !pieno.contains(u"INSERT"_s), qPrintable(pieno));
    QFile::remove(db.percorso());
    QVERIFY2(scrivi(1).contains(u"Kestrova.mdb è stato spostato"_s), qPrintable(scrivi(1)));
}

PROVA(TestGuasti)
#include "test_file_trouble.moc"
