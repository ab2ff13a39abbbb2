#include "core/unattended.h"
#include "support/test_main.h"
#include "support/test_register.h"

namespace {

// What the tasks of a run did; one of them fails when told to.
QStringList fatti;
Turno guasto = Turno::Sincronizzazione;

void lavora(Turno turno, const QString &nome)
{
    fatti << nome;
    if (turno == guasto)
        throw Errore(nome + u" non riuscita"_s);
}

const CompitoAutomatico giorno(Turno::NuovoGiorno, [](const Sessione &) { lavora(Turno::NuovoGiorno, u"giorno"_s); });
const CompitoAutomatico sincronizzazione(Turno::Sincronizzazione, [](const Sessione &sessione) {
    if (sessione.dialogo.conferma(u"Pubblicare tutto?"_s))
        fatti << u"tutto"_s;
    lavora(Turno::Sincronizzazione, u"sincronizzazione"_s);
});
const CompitoAutomatico invio([](const Sessione &, const CompitoAutomatico::Rapporto &rapporto) {
    fatti << u"a %1 da %2: %3"_s.arg(rapporto.indirizzo).arg(rapporto.idAccount).arg(rapporto.oggetto);
});

} // namespace

class TestAutomatico : public QObject
{
    Q_OBJECT

private slots:
    void compiti_data();
    void compiti();
    void registro();
};

void TestAutomatico::compiti_data()
{
    QTest::addColumn<QString>("valore");
    QTest::addColumn<QString>("note");
    QTest::addColumn<int>("fallisce");
    QTest::addColumn<QStringList>("attesi");
    const QString parole = u"SincronizzaSorvane"_s;
    const int nessuno = -1;
    QTest::newRow("spento") << u"0"_s << parole << nessuno << QStringList();
    QTest::newRow("solo il nuovo giorno") << u"1"_s << QString() << nessuno << QStringList{u"giorno"_s};
    QTest::newRow("nel loro ordine") << u"1"_s << parole << nessuno << QStringList{u"giorno"_s, u"sincronizzazione"_s};
    QTest::newRow("il primo fallisce") << u"1"_s << parole << int(Turno::NuovoGiorno) << QStringList{u"giorno"_s};
    QTest::newRow("il secondo fallisce") << u"1"_s << parole << int(Turno::Sincronizzazione)
                                         << QStringList{u"giorno"_s, u"sincronizzazione"_s};
    QTest::newRow("con rapporto") << u"1"_s << u"IdAccount=3 Email=ced@ordine.it"_s << nessuno
                                  << QStringList{u"giorno"_s, u"a ced@ordine.it da 3: Aggiornamenti automatici Ravi - "
                                                              "COLLEGIO DI PROVA DI Bologna"_s};
}

void TestAutomatico::compiti()
{
    QFETCH(QString, valore);
    QFETCH(QString, note);
    QFETCH(int, fallisce);
    RegistroProva prova;
    prova.impostazioni.ScriviByNome(u"AggiornamentiAutomatici"_s, valore, note);
    DialogoAutomatico dialogo(prova.sessione.cartelle.padre() + u"log.txt"_s);
    Sessione sessione{.db = prova.db,
                      .schema = prova.sessione.schema,
                      .edizione = prova.sessione.edizione,
                      .collegio = prova.sessione.collegio,
                      .cartelle = prova.sessione.cartelle,
                      .impostazioni = prova.impostazioni,
                      .dialogo = dialogo};
    fatti.clear();
    guasto = Turno(fallisce);
    eseguiAggiornamentiAutomatici(sessione, dialogo);
    QTEST(fatti, "attesi");
    QCOMPARE(dialogo.registro().contains(u"non riuscita"_s), fallisce >= 0);
}

void TestAutomatico::registro()
{
    const QTemporaryDir cartella;
    const QString file = cartella.filePath(u"AggiornamentiAutomaticiLog.txt"_s);
    DialogoAutomatico dialogo(file);
    dialogo.mostra(u"Prima riga"_s);
    QCOMPARE(dialogo.domanda(u"Vuoi?"_s, {}, {Risposta::Si, Risposta::No, Risposta::Annulla}, {}, {}), Risposta::No);
    QCOMPARE(dialogo.domanda(u"Oppure?"_s, {}, {Risposta::Ok, Risposta::Annulla}, {}, {}), Risposta::Annulla);
    QFile scritto(file);
    QVERIFY(scritto.open(QIODevice::ReadOnly));
    const QString testo = QString::fromUtf8(scritto.readAll());
    QCOMPARE(testo, dialogo.registro());
    const QRegularExpression riga(u"^\\d\\d/\\d\\d/\\d\\d \\d\\d:\\d\\d - Prima riga\n"_s);
    QVERIFY2(riga.match(testo).hasMatch(), qPrintable(testo));
}

PROVA(TestAutomatico)
#include "test_unattended.moc"
