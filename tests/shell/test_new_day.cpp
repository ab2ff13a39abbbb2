#include "core/setting_names.h"
#include "core/unattended.h"
#include "platform/values/files.h"
#include "shell/new_day.h"
#include "support/test_main.h"
#include "support/test_register.h"

namespace {

int tentativi = 0;
int aVuoto = 0; // as long as the server is off

const CompitoAutomatico giorno(Turno::NuovoGiorno, [](const Sessione &sessione) {
    if (++tentativi <= aVuoto)
        throw Errore(u"Il server non risponde."_s);
    sessione.impostazioni.imposta(Impostazioni::UltimoGiorno, sessione.dialogo.oggi());
});

} // namespace

class TestNuovoGiorno : public QObject
{
    Q_OBJECT

private slots:
    void siRiprovaFinoAQuandoRiesce();
};

void TestNuovoGiorno::siRiprovaFinoAQuandoRiesce()
{
    RegistroProva prova;
    scriviFile(prova.sessione.cartelle.padre() + u"BackupAutomatico.txt"_s, {});
    const auto copie = [&] { return QDir(prova.sessione.cartelle.database).entryList({u"*BACKUP*.mdb"_s}).size(); };
    const NuovoGiorno nuovoGiorno(prova.sessione, std::chrono::milliseconds(1));
    QCOMPARE(tentativi, 1);
    QCOMPARE(copie(), 1);
    QTest::qWait(50);
    QCOMPARE(tentativi, 1);

    aVuoto = 5;
    prova.dialogo.impostaAdesso(prova.dialogo.adesso().addDays(1));
    QTRY_COMPARE(prova.impostazioni(Impostazioni::UltimoGiorno), prova.dialogo.oggi());
    QTest::qWait(50);
    QCOMPARE(tentativi, 6);
    QCOMPARE(copie(), 2);
    QCOMPARE(prova.dialogo.detti(), QStringList{u"Il server non risponde."_s});
}

PROVA(TestNuovoGiorno)
#include "test_new_day.moc"
