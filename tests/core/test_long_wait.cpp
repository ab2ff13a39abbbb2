/*
 * Checks that a read which follows a confirmed save can't be stopped until a new action begins.
 * siFerma runs a long query while the wait hook answers "stop", and turns the resulting Interrotto
 * into true. The test asks it after an unconfirmed save, after a confirmed one and after
 * nuovaAzione, in that order, because the state carries over from step to step.
 */
#include "core/open_register.h"
#include "platform/database/locks.h"
#include "platform/database/long_wait.h"
#include "platform/values/long_work.h"
#include "support/test_main.h"
#include "support/test_register.h"

using namespace std::chrono_literals;

// The user stops whatever he is shown.
class TestAttesaDopoIlSalvataggio : public QObject
{
    Q_OBJECT

private slots:
    // Takes the hook away even when a check has left the test halfway.
    void cleanup() { AttesaLunga::mostraCon({}); }
    void cioCheSegueUnSalvataggioNonSiFerma();
};

void TestAttesaDopoIlSalvataggio::cioCheSegueUnSalvataggioNonSiFerma()
{
    RegistroProva registro;
    const auto aperto = RegistroAperto::apri(registro.db.percorso(), u"TESSAVORNE"_s, registro.dialogo);
    Database &db = aperto->sessione().db;
    const auto rileggi = [&] {
        return db.valore(
            u"WITH RECURSIVE c(n) AS (SELECT 1 UNION ALL SELECT n + 1 FROM c WHERE n < 20000) SELECT max(n) FROM c"_s);
    };
    const auto salva = [&](bool conferma) {
        Transazione transazione(db);
        db.esegui(u"INSERT INTO VekGenerali (Nome, Valore) VALUES ('Prova', '1')"_s);
        if (conferma)
            transazione.conferma();
    };
    // The engine also asks in the middle of short statements: only a long read may meet him.
    const auto siFerma = [&] {
        // The inner function's false means stop, and 0ms shows the wait at once instead of after a
        // delay.
        AttesaLunga::mostraCon([](const QString &, bool) { return [] { return false; }; }, 0ms);
        const auto basta = qScopeGuard([] { AttesaLunga::mostraCon({}); });
        try {
            rileggi();
            return false;
        } catch (const Interrotto &) {
            return true;
        }
    };

    AttesaLunga::nuovaAzione();
    salva(false);
    // A row in a work table and a record lock write too, but they don't count as a save: the read
    // can still be stopped.
    db.esegui(u"INSERT INTO tmp_rag (UserName, cd_matr) VALUES ('qui', 1)"_s);
    const BloccoRecord blocco(db, u"ragioniere"_s, 1);
    QVERIFY(siFerma());

    salva(true);
    QVERIFY(!siFerma());

    AttesaLunga::nuovaAzione();
    QVERIFY(siFerma());
}

PROVA(TestAttesaDopoIlSalvataggio)
#include "test_long_wait.moc"
