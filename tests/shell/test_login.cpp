/*
 * Drives the login windows with key events and checks who gets in, which messages appear and how
 * long wrong passwords are made to wait. conTasti() is given one list of texts per window; a
 * repeating timer types each list with scrivi() while chiediAccesso() blocks. Once the lists are
 * used up it closes the windows that are still open, which plays a user who gives up.
 */
#include "core/users.h"
#include "platform/values/files.h"
#include "shell/login_window.h"
#include "support/test_main.h"
#include "support/test_register.h"

// Logging in at the keyboard, as it happens every morning.
namespace {

// A tab between two texts, Enter at the end.
void scrivi(const QStringList &testi)
{
    for (const QString &testo : testi) {
        QTest::keyClicks(QApplication::focusWidget(), testo);
        // Compares addresses and not texts: in a list with the same password twice only the second
        // entry is the last, so the Tab between them is still sent.
        if (&testo != &testi.last())
            QTest::keyClick(QApplication::focusWidget(), Qt::Key_Tab);
    }
    QTest::keyClick(QApplication::focusWidget(), Qt::Key_Return);
}

} // namespace

class TestAccesso : public QObject
{
    Q_OBJECT

private slots:
    void entra();
    void primoAvvio();
    void passwordDiAltri();
    void chiIndovinaAspetta();

private:
    // Types into the windows that open one after the other, and closes what is left.
    static std::optional<Utente> conTasti(RegistroProva &prova, const std::vector<QStringList> &finestre);
};

std::optional<Utente> TestAccesso::conTasti(RegistroProva &prova, const std::vector<QStringList> &finestre)
{
    size_t prossima = 0;
    // The pending timer call is tied to this object: when it goes out of scope the call is
    // dropped, and passo never runs on locals that are gone.
    QObject aperto;
    // Each step arranges the next one first: the keys may open a window that waits for it.
    std::function<void()> passo = [&] {
        QTimer::singleShot(20, &aperto, passo);
        QWidget *finestra = QApplication::activeModalWidget();
        // A window that doesn't hold the focus yet gets nothing in this turn and is tried again 20
        // ms later, as the keys would go elsewhere.
        if (finestra && prossima == finestre.size())
            finestra->close();
        else if (finestra && finestra->isAncestorOf(QApplication::focusWidget()))
            scrivi(finestre[prossima++]);
    };
    passo();
    return chiediAccesso(prova.sessione);
}

void TestAccesso::entra()
{
    RegistroProva prova;
    Utenti::creaAmministratore(prova.db, prova.sessione.edizione, u"segreta-1"_s, prova.dialogo.oggi());
    // The second list has the password alone: after the refusal the user name is still there and
    // only the password is typed again.
    const auto utente = conTasti(prova, {{u"sysadm"_s, u"sbagliata"_s}, {u"segreta-1"_s}});
    QVERIFY(utente && utente->amministratore());
    QCOMPARE(prova.dialogo.detti(), QStringList{u"Utente o password errati!"_s});
    QVERIFY(!conTasti(prova, {}));
}

void TestAccesso::primoAvvio()
{
    RegistroProva prova;
    // The first password is not accepted, the second list sets one by typing it twice, and the
    // third logs in with it.
    const auto utente =
        conTasti(prova, {{u"corta"_s}, {u"segreta-1"_s, u"segreta-1"_s}, {u"SYSADM"_s, u"segreta-1"_s}});
    QVERIFY(utente && utente->amministratore());
    QCOMPARE(prova.dialogo.detti().size(), 1);
}

void TestAccesso::passwordDiAltri()
{
    RegistroProva prova;
    const Edizione &edizione = prova.sessione.edizione;
    Utenti::creaAmministratore(prova.db, edizione, u"segreta-1"_s, prova.dialogo.oggi());
    Utenti::crea(prova.db, edizione, {.codice = u"ANNA"_s, .livello = u"2"_s}, u"provvisoria"_s);
    const QStringList entra{u"ANNA"_s, u"provvisoria"_s};
    QVERIFY(!conTasti(prova, {entra})); // she closed the change of password
    const auto utente = conTasti(prova, {entra, {u"provvisoria"_s, u"solo mia!"_s, u"solo mia!"_s}});
    QVERIFY(utente && utente->codice == u"ANNA"_s);
    QVERIFY(!Utenti::accedi(prova.db, edizione, u"ANNA"_s, u"solo mia!"_s)->cambiaPassword);
}

void TestAccesso::chiIndovinaAspetta()
{
    RegistroProva prova;
    Utenti::creaAmministratore(prova.db, prova.sessione.edizione, u"segreta-1"_s, prova.dialogo.oggi());
    // Ten wrong passwords, the first with the user name before it.
    std::vector<QStringList> finestre(10, {u"sbagliata"_s});
    finestre.front().prepend(u"sysadm"_s);
    const QDateTime inizio = prova.dialogo.adesso();
    QVERIFY(!conTasti(prova, finestre));
    // The ten tries cost seven waits on the dialog's clock, doubling from 1 and then staying at
    // 32: 95 seconds.
    QCOMPARE(inizio.secsTo(prova.dialogo.adesso()), 1 + 2 + 4 + 8 + 16 + 32 + 32);
    const QString registro = QCoreApplication::applicationDirPath() + u"/error.log"_s;
    QVERIFY(leggiFile(registro).contains("Password errata 10 volte di seguito, l'ultima per l'utente SYSADM"));

    // The log already has text in it, so only what is added after this size is searched below.
    const qint64 prima = QFileInfo(registro).size();
    finestre.resize(4);
    finestre.front().front() = u"segreta-1"_s; // his password in the wrong box
    QVERIFY(!conTasti(prova, finestre));
    QVERIFY(leggiFile(registro).mid(prima).contains("l'ultima per un utente che non esiste"));
}

PROVA(TestAccesso)
#include "test_login.moc"
