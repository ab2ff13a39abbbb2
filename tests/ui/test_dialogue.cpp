#include "support/scripted_dialogue.h"
#include "support/test_main.h"

#include "platform/values/error.h"

#include <QDesktopServices>
#include <QPrinter>

using namespace std::chrono_literals;

class TestDialogo : public QObject
{
    Q_OBJECT

public slots:
    void apreSenzaMostrare(const QUrl &) { } // as the desk's opener does when it finds no program

private slots:
    void stampantiPerNome();
    void unaPausaLasciaVivereLeFinestre();
    void gliAvvisiSiRaccolgonoSenzaFermareIlLavoro();
    void senzaUnProgrammaApreLibreOffice();
    void senzaUnLettoreDiPdfLoDice();
};

void TestDialogo::stampantiPerNome()
{
    DialogoProva dialogo;
    dialogo.apriStampante();
    dialogo.apriStampante(u"Tesserini"_s);
    const auto stampati = dialogo.stampati();
    QCOMPARE(stampati.at(0).stampante, u"Laser"_s);
    QCOMPARE(stampati.at(1).stampante, u"Tesserini"_s);
    QVERIFY_THROWS_EXCEPTION(Errore, dialogo.apriStampante(u"Dismessa"_s)); // never another one in its place
    dialogo.impostaStampanti({});
    QVERIFY_THROWS_EXCEPTION(Errore, dialogo.apriStampante());
}

void TestDialogo::unaPausaLasciaVivereLeFinestre()
{
    bool viva = false;
    QTimer::singleShot(0, this, [&viva] { viva = true; });
    QElapsedTimer orologio;
    orologio.start();
    DialogoUtente().attendi(60ms);
    QVERIFY(viva);
    QVERIFY(orologio.elapsed() >= 59);
}

void TestDialogo::gliAvvisiSiRaccolgonoSenzaFermareIlLavoro()
{
    DialogoUtente dialogo;
    dialogo.avvisa(u"ROSSI <b>"_s);
    dialogo.avvisa(u"BIANCHI"_s);
    QStringList inVista;
    for (QWidget *finestra : QApplication::topLevelWidgets()) {
        if (finestra->isVisible() && finestra->windowTitle() == u"Avvisi Importanti") {
            inVista << finestra->findChild<QPlainTextEdit *>()->toPlainText();
            finestra->close();
        }
    }
    QCOMPARE(inVista, QStringList{u"ROSSI <b>\nBIANCHI"_s});
    QCOMPARE(dialogo.avvisi().size(), 2);
}

void TestDialogo::senzaUnProgrammaApreLibreOffice()
{
    const QTemporaryDir cartella;
    QFile finto(cartella.filePath(u"soffice"_s));
    QVERIFY(finto.open(QIODevice::WriteOnly, QFile::ReadOwner | QFile::WriteOwner | QFile::ExeOwner));
    finto.write("#!/bin/sh\n: > \"$2.aperta\"\n");
    finto.close();
    const auto ripristina = qScopeGuard([solito = qgetenv("PATH")] { qputenv("PATH", solito); });
    qputenv("PATH", QFile::encodeName(cartella.path()));

    const QString lettera = cartella.filePath(u"Conferma d'iscrizione.dotx"_s);
    DialogoUtente().mostraDocumento(lettera);
    QTRY_VERIFY(QFileInfo::exists(lettera + u".aperta"_s));
}

void TestDialogo::senzaUnLettoreDiPdfLoDice()
{
    const auto ripristina = qScopeGuard([solito = qgetenv("PATH")] {
        qputenv("PATH", solito);
        QDesktopServices::unsetUrlHandler(u"file"_s);
    });
    qputenv("PATH", "/nessuno");
    QDesktopServices::setUrlHandler(u"file"_s, this, "apreSenzaMostrare");
    QVERIFY_THROWS_EXCEPTION(Errore, DialogoUtente().mostraDocumento(u"/tmp/Registro.PDF"_s));
}

PROVA(TestDialogo)
#include "test_dialogue.moc"
