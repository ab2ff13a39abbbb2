#include "support/driver.h"
#include "support/test_main.h"
#include "support/test_register.h"
#include "ui/enter_key.h"
#include "ui/grid.h"

#include <QMenuBar>

class TestTastoInvio : public QObject
{
    Q_OBJECT

private slots:
    void premeIlPulsanteBlu_data();
    void premeIlPulsanteBlu();
    void siFermaDopoUnMessaggio();
    void unComandoDelMenuRendeLaTastiera();
};

namespace {

class Scheda : public Finestra
{
public:
    Scheda(const Sessione &sessione, const QString &principale) : Finestra(sessione, {}, nullptr)
    {
        const auto comando = [this](const QString &testo) {
            return pulsante(testo, testo, [this, testo] { fatti << testo; });
        };
        auto *cerca = conNome(u"cerca"_s, new QLineEdit);
        quando(cerca, &QLineEdit::returnPressed, [this] { fatti << u"cercato"_s; });
        disponi(this, Colonna{conNome(u"scelta"_s, new QCheckBox), conNome(u"griglia"_s, new Griglia), cerca,
                              conNome(u"nome"_s, new QLineEdit),
                              Pulsanti{{comando(u"Elimina"_s)}, {comando(principale), comando(u"Annulla"_s)}}});
    }

    QStringList fatti;
};

} // namespace

void TestTastoInvio::premeIlPulsanteBlu_data()
{
    QTest::addColumn<QString>("principale");
    QTest::addColumn<QString>("fuoco");
    QTest::addColumn<QString>("poi");
    QTest::addColumn<QString>("fatto");
    QTest::newRow("in a box") << "Conferma"
                              << "nome"
                              << ""
                              << "Conferma";
    QTest::newRow("a batch") << "Esegui"
                             << "nome"
                             << ""
                             << "";
    QTest::newRow("named by the window") << "Esegui"
                                         << "nome"
                                         << "nominato"
                                         << "Esegui";
    QTest::newRow("left out") << "Conferma"
                              << "nome"
                              << "escluso"
                              << "";
    QTest::newRow("a box that searches") << "Conferma"
                                         << "cerca"
                                         << ""
                                         << "cercato";
    QTest::newRow("an empty grid") << "Conferma"
                                   << "griglia"
                                   << ""
                                   << "";
    QTest::newRow("tabbed to a button") << "Conferma"
                                        << "nome"
                                        << "Tab"
                                        << "Elimina";
    QTest::newRow("pushed onto a button") << "Conferma"
                                          << "nome"
                                          << "spento"
                                          << "Conferma";
}

void TestTastoInvio::premeIlPulsanteBlu()
{
    QFETCH(QString, principale);
    QFETCH(QString, fuoco);
    QFETCH(QString, poi);
    QFETCH(QString, fatto);
    RegistroProva prova;
    Scheda scheda(prova.sessione, principale);
    Pilota pilota(&scheda);
    QApplication::setActiveWindow(&scheda);
    pilota.trova(fuoco)->setFocus();
    if (poi == u"Tab")
        pilota.tasto(Qt::Key_Tab);
    else if (poi == u"spento")
        pilota.trova(fuoco)->setEnabled(false);
    else if (poi == u"nominato")
        pilota.trova<QPushButton>(principale)->setDefault(true);
    else if (poi == u"escluso")
        TastoInvio::escludi(pilota.trova<QPushButton>(principale));

    const QPushButton *blu = TastoInvio::pulsante(&scheda);
    QCOMPARE(blu ? blu->text() : QString(), fatto == u"cercato" ? QString() : fatto);
    pilota.tasto(Qt::Key_Return);
    QCOMPARE(scheda.fatti.join(u' '), fatto);
}

void TestTastoInvio::siFermaDopoUnMessaggio()
{
    RegistroProva prova;
    Scheda scheda(prova.sessione, u"Conferma"_s);
    Pilota pilota(&scheda);
    QApplication::setActiveWindow(&scheda);
    auto *nome = pilota.trova<QLineEdit>(u"nome");
    nome->setFocus();
    scheda.quandoLascia(nome, [&] {
        QDialog messaggio(&scheda);
        messaggio.setModal(true);
        messaggio.show();
        pilota.trova<QCheckBox>(u"scelta")->setFocus(); // the message was about that
        scheda.fatti << u"avvisato"_s;
    });
    QTest::keyClicks(nome, u"x"_s);
    QTest::keyClick(nome, Qt::Key_Return);
    QCOMPARE(scheda.fatti.join(u' '), u"avvisato");
    QTest::keyClick(nome, Qt::Key_Return);
    QCOMPARE(scheda.fatti.join(u' '), u"avvisato Conferma");
}

// Chosen with Alt and Enter, a command of the menu bar opens a window. After that the box has the keys again, not the
// bar; and so it has after the letter of a command that is switched off.
void TestTastoInvio::unComandoDelMenuRendeLaTastiera()
{
    const RegistroProva prova;
    Scheda scheda(prova.sessione, u"Conferma"_s);
    auto *barra = new QMenuBar(&scheda);
    scheda.layout()->setMenuBar(barra);
    QDialog aperta(&scheda);
    QObject::connect(barra->addAction(u"Tabelle"_s), &QAction::triggered, &aperta, [&aperta] {
        QTimer::singleShot(0, &aperta, [&aperta] {
            QVERIFY(QTest::qWaitForWindowActive(&aperta));
            aperta.close();
        });
        aperta.exec();
    });
    scheda.show();
    QVERIFY(QTest::qWaitForWindowActive(&scheda));
    auto *nome = scheda.findChild<QLineEdit *>(u"nome"_s);
    nome->setFocus();

    const auto vaiAlMenu = [nome, barra] {
        QTest::keyPress(nome, Qt::Key_Alt, Qt::AltModifier);
        QTest::keyRelease(nome, Qt::Key_Alt);
        return QApplication::focusWidget() == barra;
    };
    QVERIFY(vaiAlMenu());
    QTest::keyClick(barra, Qt::Key_Return);
    scheda.activateWindow(); // as a desk does
    QTRY_COMPARE(QApplication::focusWidget(), nome);

    barra->addAction(u"&Esporta"_s)->setEnabled(false);
    QVERIFY(vaiAlMenu());
    for (const QChar tasto : u"e12"_s)
        QTest::keyClicks(QApplication::focusWidget(), tasto);
    QCOMPARE(nome->text(), u"12"_s);
}

PROVA(TestTastoInvio)
#include "test_enter_key.moc"
