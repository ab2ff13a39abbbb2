/*
 * Tests what the dialogue does about printers, file names, pauses, notices and documents to open.
 * The tests of printers and file names use the scripted DialogoProva, with its answers queued
 * beforehand; the others use DialogoUtente and real windows. Those that open documents replace
 * PATH or Qt's handler for file URLs, which are global to the program, and scope guards put them
 * back even when a check fails.
 */
#include "support/scripted_dialogue.h"
#include "support/test_main.h"

#include "platform/values/error.h"
#include "platform/values/files.h"

#include <QDesktopServices>
#include <QPrinter>

using namespace std::chrono_literals;

class TestDialogo : public QObject
{
    Q_OBJECT

public slots:
    // Qt calls this by the name given to setUrlHandler, so the strings below must change along
    // with it.
    void apreSenzaMostrare(const QUrl &) { ++m_aperti; } // as the desk's opener does when it finds no program

private slots:
    void stampantiPerNome();
    // QTest calls the _data slot first and then repeats the test of the same name for each row.
    void unNomeConUnPuntoHaLaSuaEstensione_data();
    void unNomeConUnPuntoHaLaSuaEstensione();
    void unaPausaLasciaVivereLeFinestre();
    void gliAvvisiSiRaccolgonoSenzaFermareIlLavoro();
    void senzaUnProgrammaApreLibreOffice();
    void senzaUnLettoreLoDice();
    void unProgrammaNonVieneAperto_data();
    void unProgrammaNonVieneAperto();

private:
    int m_aperti = 0;
};

void TestDialogo::stampantiPerNome()
{
    DialogoProva dialogo;
    // Without a name the default printer is meant, which the first check expects to be "Laser".
    dialogo.apriStampante();
    dialogo.apriStampante(u"Tesserini"_s);
    const auto stampati = dialogo.stampati();
    QCOMPARE(stampati.at(0).stampante, u"Laser"_s);
    QCOMPARE(stampati.at(1).stampante, u"Tesserini"_s);
    QVERIFY_THROWS_EXCEPTION(Errore, dialogo.apriStampante(u"Dismessa"_s)); // never another one in its place
    // With no printers at all, even asking for the default must throw.
    dialogo.impostaStampanti({});
    QVERIFY_THROWS_EXCEPTION(Errore, dialogo.apriStampante());
}

// The name of each row is also the name typed. ".12" ends a date and is no extension, so ".xls" is
// added; ".XLS" and ".xlsx" stay as typed. The filter for all files has nothing to add.
void TestDialogo::unNomeConUnPuntoHaLaSuaEstensione_data()
{
    QTest::addColumn<QString>("filtri");
    QTest::addColumn<QString>("atteso");
    const QString excel = u"File Excel (*.xls)"_s;
    QTest::newRow("Elenco al 31.12") << excel << u"Elenco al 31.12.xls"_s;
    QTest::newRow("Elenco") << excel << u"Elenco.xls"_s;
    QTest::newRow("Elenco.XLS") << excel << u"Elenco.XLS"_s;
    QTest::newRow("Elenco.xlsx") << excel << u"Elenco.xlsx"_s;
    QTest::newRow("nota.txt") << u"Rich Text Format (*.rtf);;File di testo (*.txt)"_s << u"nota.txt"_s;
    QTest::newRow("fattura.p7m") << u"Tutti i file (*)"_s << u"fattura.p7m"_s;
}

void TestDialogo::unNomeConUnPuntoHaLaSuaEstensione()
{
    QFETCH(QString, filtri);
    QFETCH(QString, atteso);
    const QTemporaryDir cartella;
    const QString nome = cartella.filePath(QString::fromUtf8(QTest::currentDataTag()));
    DialogoProva dialogo;
    dialogo.scrivi(nome);
    QCOMPARE(dialogo.salvaFile({}, u"Proposto.xls"_s, filtri), cartella.filePath(atteso));

    // Now the target exists. For "Elenco" the extension is added after the file dialog, so the
    // question about replacing comes separately: it gets No, and the next request for a name gets
    // an empty one, hence an empty result. "nota.txt" was complete from the start and is returned
    // again.
    scriviFile(cartella.filePath(atteso), "suo");
    dialogo.scrivi(nome);
    if (!nome.endsWith(atteso)) { // the file dialog has not seen that there is one
        dialogo.rispondi(Risposta::No);
        dialogo.scrivi({});
    }
    QCOMPARE(dialogo.salvaFile({}, {}, filtri).isEmpty(), !nome.endsWith(atteso));
}

void TestDialogo::unaPausaLasciaVivereLeFinestre()
{
    bool viva = false;
    // A timer of zero fires only if events are processed during the pause.
    QTimer::singleShot(0, this, [&viva] { viva = true; });
    QElapsedTimer orologio;
    orologio.start();
    DialogoUtente().attendi(60ms);
    QVERIFY(viva);
    // One millisecond of slack, as elapsed counts whole milliseconds.
    QVERIFY(orologio.elapsed() >= 59);
}

void TestDialogo::gliAvvisiSiRaccolgonoSenzaFermareIlLavoro()
{
    DialogoUtente dialogo;
    QDialog scheda; // he goes on working here
    scheda.show();
    QVERIFY(QTest::qWaitForWindowActive(&scheda));
    // The tag must show up as typed, which proves that notices are not read as rich text.
    dialogo.avvisa(u"ROSSI <b>"_s);
    dialogo.avvisa(u"BIANCHI"_s);
    QStringList inVista;
    for (QWidget *finestra : QApplication::topLevelWidgets()) {
        if (finestra->isVisible() && finestra->windowTitle() == u"Avvisi Importanti") {
            inVista << finestra->findChild<QPlainTextEdit *>()->toPlainText();
            // Escape goes to his own dialog, which it would normally close. Here it must close the
            // notices and leave that dialog open, as checked after the loop.
            QTest::keyClick(&scheda, Qt::Key_Escape);
            QVERIFY(!finestra->isVisible());
        }
    }
    QVERIFY(scheda.isVisible());
    QCOMPARE(inVista, QStringList{u"ROSSI <b>\nBIANCHI"_s});
    // Closing the window doesn't empty the list: both notices can still be asked for.
    QCOMPARE(dialogo.avvisi().size(), 2);
}

void TestDialogo::senzaUnProgrammaApreLibreOffice()
{
    const QTemporaryDir cartella;
    QFile finto(cartella.filePath(u"soffice"_s));
    QVERIFY(finto.open(QIODevice::WriteOnly, QFile::ReadOwner | QFile::WriteOwner | QFile::ExeOwner));
    // The script leaves an empty file named after its second argument, so the document must be
    // passed there. It uses nothing but the shell's own commands, because PATH will hold only this
    // folder.
    finto.write("#!/bin/sh\n: > \"$2.aperta\"\n");
    finto.close();
    const auto ripristina = qScopeGuard([solito = qgetenv("PATH")] { qputenv("PATH", solito); });
    qputenv("PATH", QFile::encodeName(cartella.path()));

    const QString lettera = cartella.filePath(u"Conferma d'iscrizione.dotx"_s);
    DialogoUtente().mostraDocumento(lettera);
    // The program runs on its own, so its trace may appear only after the call has returned.
    QTRY_VERIFY(QFileInfo::exists(lettera + u".aperta"_s));
}

void TestDialogo::senzaUnLettoreLoDice()
{
    const auto ripristina = qScopeGuard([solito = qgetenv("PATH")] {
        qputenv("PATH", solito);
        QDesktopServices::unsetUrlHandler(u"file"_s);
    });
    // No program can be found here, and the handler set next accepts the file without showing it.
    // The user must get an error instead of silence, also for an extension in capitals.
    qputenv("PATH", "/nessuno");
    QDesktopServices::setUrlHandler(u"file"_s, this, "apreSenzaMostrare");
    for (const QString &documento : {u"/tmp/Registro.PDF"_s, u"/tmp/12.eml"_s})
        QVERIFY_THROWS_EXCEPTION(Errore, DialogoUtente().mostraDocumento(documento));
}

// The row's name becomes the file name. Refusal can rest on the extension, or on the contents, as
// for "fattura", which has none but begins like a script. A PNG called ".jpg" still opens: a
// mismatch alone is no reason to refuse.
void TestDialogo::unProgrammaNonVieneAperto_data()
{
    QTest::addColumn<QByteArray>("contenuto");
    QTest::addColumn<bool>("aperto");
    QTest::newRow("fattura.pdf.desktop") << "[Desktop Entry]\nExec=touch x\n"_ba << false;
    QTest::newRow("Fattura.EXE") << "MZ"_ba << false;
    QTest::newRow("fattura.jar") << "PK"_ba << false;
    QTest::newRow("fattura.sh") << "echo"_ba << false;
    QTest::newRow("fattura.bat") << "echo"_ba << false;
    QTest::newRow("fattura") << "#!/bin/sh\necho"_ba << false;
    QTest::newRow("fattura.jpg") << "\x89PNG\r\n\x1a\n"_ba << true;
    QTest::newRow("fattura.xml.p7m") << "<?xml version=\"1.0\"?>"_ba << true;
    QTest::newRow("posta.msg") << "From: a@b.it\n\nCiao"_ba << true;
}

void TestDialogo::unProgrammaNonVieneAperto()
{
    QFETCH(QByteArray, contenuto);
    QFETCH(bool, aperto);
    const QTemporaryDir cartella;
    const QString file = cartella.filePath(QString::fromUtf8(QTest::currentDataTag()));
    scriviFile(file, contenuto);
    const auto ripristina = qScopeGuard([] { QDesktopServices::unsetUrlHandler(u"file"_s); });
    QDesktopServices::setUrlHandler(u"file"_s, this, "apreSenzaMostrare");
    QStringList finestre; // the notice, then where to save it
    QTimer risponde;
    // mostraDocumento blocks while a modal window is open, so the timer looks every 10 ms for one
    // and rejects it.
    risponde.callOnTimeout([&finestre] {
        if (auto *finestra = qobject_cast<QDialog *>(QApplication::activeModalWidget())) {
            finestre << QString::fromLatin1(finestra->metaObject()->className());
            finestra->reject();
        }
    });
    risponde.start(10ms);
    // The same test object serves all the rows, so the count starts again for each.
    m_aperti = 0;
    DialogoUtente().mostraDocumento(file);
    QCOMPARE(m_aperti, int(aperto));
    // A refused file must bring up exactly two windows, an accepted one none.
    QCOMPARE(finestre.size(), aperto ? 0 : 2);
}

PROVA(TestDialogo)
#include "test_dialogue.moc"
