#include "catalogue/inspection.h"
#include "catalogue/samples.h"
#include "support/test_main.h"
#include "support/test_screen.h"
#include "ui/style.h"

#include <QThreadPool>

// Every window of the program, on the sample register and in every edition:
// - opens without an error, has a title and fits a screen of 1366 x 768 as it is, whatever is pressed; in one edition
//   also in letters larger by a quarter, where its parts may scroll above the buttons;
// - has the common manners (manners.h), and Enter neither deletes nor writes many rows unasked;
// - reports no fault of the program when everything in it is pressed, saves over no file of the office, and only
//   workbooks that LibreOffice opens;
// - writes nothing to the register for a view-only user;
// - where it edits, holds a lock meanwhile, and "modify, confirm" changes nothing, however untidy the row;
// - where it changes a member or a trainee, marks him for the web.
//
//   FINESTRE="frm01 frm15" EDIZIONI="COLLEGIO FALCORIN" ./test catalogue TestCatalogo
//
// tries only these; with RACCONTA=1 a window that fails tells each press.
//
// Each window has a process of its own, so that all processors work and a crash names its window.
class TestCatalogo : public QObject
{
    Q_OBJECT

private slots:
    void initTestCase();
    void ogniFinestra_data();
    void ogniFinestra();

private:
    const QString m_campioni = qEnvironmentVariable("CAMPIONI"); // given to the processes that do the work
    std::map<QString, QStringList> m_difetti;
};

namespace {

constexpr int attesaMassimaMs = 300'000;

QStringList finestre()
{
    QStringList nomi = qEnvironmentVariable("FINESTRE").replace(u',', u' ').split(u' ', Qt::SkipEmptyParts);
    if (!nomi.isEmpty())
        return nomi;
    for (const auto &[nome, voce] : Catalogo::tutte())
        nomi << nome;
    return nomi;
}

QStringList inAltroProcesso(const QString &finestra, const QString &campioni, const QString &schermo)
{
    QProcessEnvironment ambiente = QProcessEnvironment::systemEnvironment();
    ambiente.insert(u"FINESTRE"_s, finestra);
    ambiente.insert(u"CAMPIONI"_s, campioni);
    ambiente.insert(u"QT_QPA_PLATFORM"_s, schermo);
    ambiente.insert(u"QTEST_DISABLE_STACK_DUMP"_s, u"1"_s);
    QProcess processo;
    processo.setProcessEnvironment(ambiente);
    processo.setProcessChannelMode(QProcess::MergedChannels);
    processo.start(QCoreApplication::applicationFilePath(), {u"TestCatalogo"_s});
    const bool finito = processo.waitForFinished(attesaMassimaMs);
    processo.kill();
    processo.waitForFinished();

    static const QRegularExpression daNiente(
        u"^(PASS|Config|Totals|\\*\\*\\*|   Loc|FAIL!.*returned FALSE|.*This plugin|QStandardPaths)"_s);
    QStringList righe = QString::fromUtf8(processo.readAll()).split(u'\n', Qt::SkipEmptyParts);
    righe.removeIf([](const QString &riga) { return daNiente.match(riga).hasMatch(); });
    if (finito && processo.exitStatus() == QProcess::NormalExit && processo.exitCode() == 0)
        return {};
    if (!finito || processo.exitStatus() == QProcess::CrashExit)
        righe << (finito ? u"il programma è caduto"_s : u"il programma si è fermato"_s);
    return righe.isEmpty() ? QStringList{u"il programma è finito male"_s} : righe;
}

} // namespace

void TestCatalogo::initTestCase()
{
    if (!m_campioni.isEmpty()) {
        impostaStile(*qApp, Cartelle::di({}).dati);
        const auto difetti = Ispezione::lettereGrandi() ? Ispezione::aLettereGrandi : Ispezione::difetti;
        m_difetti[finestre().first()] = difetti(finestre().first(), m_campioni);
        return;
    }
    const QTemporaryDir campioni;
    Campioni::crea(campioni.path());
    const QString schermo = schermoDiProva(campioni.path());
    const QString aLettereGrandi = schermoDiProva(campioni.path(), 120);

    QThreadPool processi;
    for (const QString &nome : finestre()) {
        QVERIFY2(Catalogo::contiene(nome), qPrintable(nome));
        processi.start([&, nome, &difetti = m_difetti[nome]] {
            difetti = inAltroProcesso(nome, campioni.path(), schermo);
            difetti += inAltroProcesso(nome, campioni.path(), aLettereGrandi);
        });
    }
}

void TestCatalogo::ogniFinestra_data()
{
    QTest::addColumn<QStringList>("difetti");
    for (const auto &[nome, difetti] : m_difetti)
        QTest::newRow(qPrintable(nome)) << difetti;
}

void TestCatalogo::ogniFinestra()
{
    QFETCH(QStringList, difetti);
    for (const QString &difetto : difetti)
        std::printf("  %s%s\n", m_campioni.isEmpty() ? QTest::currentDataTag() : "", qUtf8Printable(difetto));
    QVERIFY(difetti.isEmpty());
}

PROVA(TestCatalogo)
#include "test_catalogue.moc"
