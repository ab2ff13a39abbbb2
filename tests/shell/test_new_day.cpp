/*
 * Checks that the work of a new day is tried again until it succeeds, without repeating the parts
 * already done or the messages already shown. The static task fails as long as tentativi is not
 * above aVuoto, and NuovoGiorno is given an interval of one millisecond to try it again. tentativi
 * is global and never reset, so the second test goes on from the count of the first.
 */
#include "core/daily_copy.h"
#include "core/setting_names.h"
#include "core/unattended.h"
#include "platform/values/files.h"
#include "shell/new_day.h"
#include "support/test_main.h"
#include "support/test_register.h"

namespace {

int tentativi = 0;
int aVuoto = 0; // as long as the clocks differ

const CompitoAutomatico giorno(Turno::NuovoGiorno, [](const Sessione &sessione) {
    if (++tentativi <= aVuoto)
        throw Errore(u"Gli orologi non concordano."_s);
    sessione.impostazioni.imposta(Impostazioni::UltimoGiorno, sessione.dialogo.oggi());
});

// Nobody is at the desk: the box stands until it has succeeded.
struct DialogoDiNotte : DialogoProva
{
    void mostra(const QString &testo, Icona icona, const QString &titolo) override
    {
        DialogoProva::mostra(testo, icona, titolo);
        // Waiting here runs the event loop, so the retries have to go on behind the open box; the
        // wait gives up after five seconds by default.
        riuscito = QTest::qWaitFor([] { return tentativi > aVuoto; });
    }
    bool riuscito = false;
};

} // namespace

class TestNuovoGiorno : public QObject
{
    Q_OBJECT

private slots:
    void siRiprovaFinoAQuandoRiesce();
    void siRiprovaSoloQuelloCheManca();
};

void TestNuovoGiorno::siRiprovaFinoAQuandoRiesce()
{
    DialogoDiNotte dialogo;
    RegistroProva prova(u"TESSAVORNE"_s, {}, {}, &dialogo);
    scriviFile(prova.sessione.cartelle.padre() + u"BackupAutomatico.txt"_s, {});
    const auto copie = [&] { return QDir(prova.sessione.cartelle.database).entryList({u"*BACKUP*.mdb"_s}).size(); };
    const NuovoGiorno nuovoGiorno(prova.sessione, std::chrono::milliseconds(1));
    // The constructor has run the task at once, and with aVuoto at 0 the first try succeeds.
    QCOMPARE(tentativi, 1);
    QCOMPARE(copie(), 1);
    QTest::qWait(50);
    QCOMPARE(tentativi, 1);

    // One try is already counted: tries 2 to 5 fail and 6 succeeds. Four failures give one
    // message, and the new day one more copy.
    aVuoto = 5;
    dialogo.impostaAdesso(dialogo.adesso().addDays(1));
    QTRY_COMPARE(prova.impostazioni(Impostazioni::UltimoGiorno), dialogo.oggi());
    QTest::qWait(50);
    QCOMPARE(tentativi, 6);
    QCOMPARE(copie(), 2);
    QCOMPARE(dialogo.detti(), QStringList{u"Gli orologi non concordano."_s});
    QVERIFY(dialogo.riuscito);
}

// Each look of a program at the register raises the mark that it leaves there.
void TestNuovoGiorno::siRiprovaSoloQuelloCheManca()
{
    RegistroProva prova;
    const Sessione &sessione = prova.sessione;
    scriviFile(sessione.cartelle.padre() + u"BackupAutomatico.txt"_s, {});
    // A folder standing under the name of the copy, with .nuovo added, makes the writing of it
    // fail.
    creaCartella(sessione.cartelle.database
                 + nomeBackup(sessione.postazione, sessione.edizione.codice, prova.dialogo.adesso()) + u".nuovo"_s);
    const auto segno = [&prova] {
        return prova.db.valore(u"SELECT Valore FROM VekGenerali WHERE Nome LIKE ?"_s,
                               Impostazioni::RegistroVisto.toString() + u" %"_s);
    };
    // The task can't succeed in this test.
    aVuoto = INT_MAX;
    const NuovoGiorno nuovoGiorno(sessione, std::chrono::milliseconds(1));
    const QVariant lasciato = segno();
    QVERIFY(lasciato.isValid());
    QTRY_VERIFY(tentativi > 20);
    // The retries have not looked at the register again: the mark is still the one that the
    // constructor left.
    QCOMPARE(segno(), lasciato);
    const QStringList detti = prova.dialogo.detti();
    QCOMPARE(detti.size(), 2);
    QVERIFY(detti[0].startsWith(u"Impossibile scrivere il file"_s));
    QCOMPARE(detti[1], u"Gli orologi non concordano."_s);
}

PROVA(TestNuovoGiorno)
#include "test_new_day.moc"
