#include "platform/documents/libreoffice.h"
#include "platform/reports/document.h"
#include "platform/values/files.h"
#include "support/scripted_dialogue.h"
#include "support/test_main.h"
#include "ui/long_work_window.h"
#include "ui/progress.h"

#include <QPrinter>
#include <QSignalSpy>

using namespace std::chrono_literals;

class TestLavoroLungo : public QObject
{
    Q_OBJECT

private slots:
    void cleanup() { LavoroLungo::mostraCon({}); }
    void laConversioneSiInterrompeDallaSuaFinestra();
    void unClicDopoInterrompiNonArrivaSotto();
    void lePagineSiInterrompono();
};

void TestLavoroLungo::laConversioneSiInterrompeDallaSuaFinestra()
{
    const QTemporaryDir cartella;
    const QString finto = cartella.filePath(u"soffice"_s);
    scriviFile(finto, "#!/bin/sh\n/bin/sleep 600\n");
    QFile::setPermissions(finto, QFile::ReadOwner | QFile::ExeOwner);
    const auto ripristina = qScopeGuard([solito = qgetenv("PATH")] { qputenv("PATH", solito); });
    qputenv("PATH", QFile::encodeName(cartella.path()));
    const QString vecchio = cartella.filePath(u"elenco.xls"_s);
    scriviFile(vecchio, "di ieri");

    LavoroLungo::mostraCon(finestraDelLavoro);
    QTimer utente;
    utente.callOnTimeout([] {
        if (QWidget *davanti = QApplication::activeModalWidget())
            davanti->findChild<QPushButton *>()->click();
    });
    utente.start(10ms);
    QVERIFY_THROWS_EXCEPTION(Interrotto, LibreOffice::converti(finto, vecchio));
    QVERIFY(!QApplication::activeModalWidget());

    Avanzamento tutto(u"Esportazione"_s, 2); // no second window over this one
    QVERIFY_THROWS_EXCEPTION(Interrotto, LibreOffice::converti(finto, vecchio));
    QVERIFY(tutto.interrotto());
    QCOMPARE(leggiFile(vecchio), "di ieri");
}

// He has stopped it during a long step and, as nothing happened, pressed the command again.
void TestLavoroLungo::unClicDopoInterrompiNonArrivaSotto()
{
    QPushButton comando;
    comando.show();
    const QSignalSpy premuto(&comando, &QPushButton::clicked);
    const auto accoda = [&comando] {
        for (auto *pulsante : {QApplication::activeModalWidget()->findChild<QPushButton *>(), &comando}) {
            for (const QEvent::Type tipo : {QEvent::KeyPress, QEvent::KeyRelease})
                QCoreApplication::postEvent(pulsante, new QKeyEvent(tipo, Qt::Key_Space, Qt::NoModifier));
        }
    };
    {
        const LavoroLungo::Spia spia = finestraDelLavoro(u"Lettere"_s, 9);
        accoda();
        QVERIFY(!spia(1));
    }
    Avanzamento avanzamento(u"Lettere"_s, 9);
    QTRY_VERIFY(QApplication::activeModalWidget());
    accoda();
    QVERIFY(!avanzamento.avanza());
    QCOMPARE(premuto.count(), 0);

    QTest::keyClick(&comando, Qt::Key_Space);
    QCOMPARE(premuto.count(), 1);
}

void TestLavoroLungo::lePagineSiInterrompono()
{
    DocumentoStampa documento(QPageLayout(QPageSize(QPageSize::A4), QPageLayout::Portrait, {}), {});
    for (int i = 0; i < 5; ++i)
        documento.nuovaPagina();
    LavoroLungo::mostraCon([](const QString &, int) { return [](int fatte) { return fatte < 2; }; }, 0ms);

    const QTemporaryDir cartella;
    QVERIFY_THROWS_EXCEPTION(Interrotto, documento.salvaPdf(cartella.filePath(u"elenco.pdf"_s)));
    QVERIFY(QDir(cartella.path()).isEmpty());
    DialogoProva dialogo;
    try {
        documento.stampa(*dialogo.apriStampante({}));
        QFAIL("La stampa non si è fermata");
    } catch (const Interrotto &fermata) {
        QCOMPARE(fermata.testo, u"Stampa interrotta: la stampante ha ricevuto 2 pagine su 5."_s);
    }
}

PROVA(TestLavoroLungo)
#include "test_long_work.moc"
