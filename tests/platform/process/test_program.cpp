/*
 * Runs small system commands through Programma and checks what goes in, what comes out and how
 * failures are told. esegui() hands back the exit code, while leggi() returns the output and
 * throws when the program fails.
 */
#include "platform/process/program.h"
#include "support/test_main.h"

using namespace std::chrono_literals;

class TestProgramma : public QObject
{
    Q_OBJECT

private slots:
    void argomentiEIngressoArrivanoIntatti();
    void guasti_data();
    void guasti();
    void chiNonFinisceEFermatoConISuoi();
};

void TestProgramma::argomentiEIngressoArrivanoIntatti()
{
    // printf repeats its format for each argument, so the brackets show where each one begins and
    // ends, even the empty one.
    const Programma eco{u"printf"_s, {u"[%s]"_s, u"l'atto; rm $HOME *"_s, u""_s, u"\"è\""_s}};
    QCOMPARE(eco.leggi(), "[l'atto; rm $HOME *][][\"è\"]");
    // Input and output must move at the same time, or cat and its caller would wait for each
    // other.
    const QByteArray molto(1 << 20, 'x'); // more than a pipe holds
    QCOMPARE((Programma{.nome = u"cat"_s, .ingresso = molto}.leggi()), molto);
    QCOMPARE((Programma{u"sh"_s, {u"-c"_s, u"exit 3"_s}}.esegui().codice), 3);
}

void TestProgramma::guasti_data()
{
    QTest::addColumn<QString>("nome");
    QTest::addColumn<QString>("comando");
    QTest::addColumn<QString>("messaggio");
    QTest::newRow("manca") << u"/opt/nessuno/VekScanNet"_s << u""_s << u"Il programma VekScanNet non è installato!"_s;
    QTest::newRow("fallisce") << u"sh"_s << u"echo occupato >&2; exit 2"_s
                              << u"Il programma sh è terminato con l'errore 2.\noccupato"_s;
    QTest::newRow("cade") << u"sh"_s << u"kill -KILL $$"_s << u"Il programma sh si è interrotto."_s;
}

void TestProgramma::guasti()
{
    QFETCH(QString, nome);
    QFETCH(QString, comando);
    try {
        Programma{nome, {u"-c"_s, comando}}.leggi();
        QFAIL("nessun errore");
    } catch (const Errore &errore) {
        QTEST(QString::fromUtf8(errore.what()), "messaggio");
    }
}

void TestProgramma::chiNonFinisceEFermatoConISuoi()
{
    const QTemporaryDir cartella;
    const QString traccia = cartella.filePath(u"traccia"_s);
    bool viva = false;
    QTimer::singleShot(0, this, [&viva] { viva = true; });
    // The argument after the script becomes $0. The background shell would create the file after
    // one second, but the limit of 500 ms comes first.
    const Programma lento{u"sh"_s, {u"-c"_s, u"(sleep 1; touch \"$0\") & sleep 30"_s, traccia}, {}, 500ms};
    QVERIFY_THROWS_EXCEPTION(Errore, lento.esegui());
    QVERIFY(viva);
    // By now at least 1.7 seconds have passed, so a surviving child would have left its file.
    QTest::qWait(1200);
    QVERIFY(!QFileInfo::exists(traccia));
}

PROVA(TestProgramma)
#include "test_program.moc"
