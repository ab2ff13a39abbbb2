#include "core/register_put_back.h"
#include "core/setting_names.h"
#include "support/test_main.h"
#include "support/test_register.h"

namespace {

struct Ufficio : RegistroProva
{
    Ufficio()
    {
        iscritto(u"ROSSI"_s, u"ANNA"_s);
        prossima(u"quote_dovute"_s);
        prossima(u"documenti"_s);
    }

    // Returns what the user of that workstation is told.
    QString avvia(const QString &postazione)
    {
        QCoreApplication::setApplicationName(postazione); // has settings of its own
        dialogo.attendi(std::chrono::hours(1));
        RegistroRimesso::controlla(sessione);
        return dialogo.detti().join(u'|');
    }
    void copia()
    {
        db.eseguiTutti(u"CREATE TEMP TABLE copia AS SELECT * FROM VekGenerali;"
                       "CREATE TEMP TABLE chiavi AS SELECT * FROM main.sqlite_sequence"_s);
    }
    void rimetti()
    {
        db.eseguiTutti(u"DELETE FROM VekGenerali; INSERT INTO VekGenerali SELECT * FROM copia;"
                       "DELETE FROM main.sqlite_sequence; INSERT INTO main.sqlite_sequence SELECT * FROM chiavi"_s);
    }
    qint64 prossima(const QString &tabella)
    {
        if (tabella == u"documenti")
            db.inserisci(tabella, {{u"ds_documento"_s, u"Lettera"_s}, {u"dt_documento"_s, dialogo.oggi()}});
        else
            db.inserisci(tabella, {{u"cd_tip_collegio"_s, u"C"_s}, {u"cd_matr"_s, 1}, {u"cd_ann_comp"_s, u"2026"_s}});
        return db.ultimaChiave();
    }
};

} // namespace

class TestRegistroRimesso : public QObject
{
    Q_OBJECT

private slots:
    void siNota_data()
    {
        QTest::addColumn<QStringList>("prima"); // who starts between the copy and its return
        QTest::addColumn<QStringList>("dopo");
        QTest::addColumn<int>("avvisato"); // which of them
        QTest::newRow("by the first who finds it") << QStringList{u"A"_s, u"B"_s} << QStringList{u"B"_s, u"A"_s} << 0;
        QTest::newRow("though others were there before him")
            << QStringList{u"A"_s} << QStringList{u"B"_s, u"C"_s, u"B"_s, u"A"_s, u"B"_s} << 3;
        QTest::newRow("nothing was lost") << QStringList() << QStringList{u"A"_s, u"B"_s} << -1;
    }
    void siNota()
    {
        QFETCH(QStringList, prima);
        QFETCH(QStringList, dopo);
        QFETCH(int, avvisato);
        Ufficio ufficio;
        for (const QString &postazione : {u"A"_s, u"B"_s, u"A"_s})
            QCOMPARE(ufficio.avvia(postazione), QString());
        ufficio.copia();
        for (int volta = 0; volta < (avvisato < 0 ? 1 : 2); ++volta) { // noticed the second time as well
            for (const QString &postazione : prima)
                QCOMPARE(ufficio.avvia(postazione), QString());
            ufficio.rimetti();
            QList<int> avvisati;
            for (int i = 0; i < dopo.size(); ++i) {
                if (ufficio.avvia(dopo[i]).contains(u"copia precedente del 16/03/2026"))
                    avvisati << i;
            }
            QCOMPARE(avvisati.size(), avvisato < 0 ? 0 : 1);
            QVERIFY(volta > 0 || avvisati.value(0, -1) == avvisato);
            QCOMPARE(ufficio.impostazioni.LeggiByNome(Impostazioni::ProtocolloRipristino.toString()).has_value(),
                     avvisato >= 0);
            for (const QString &tabella : {u"quote_dovute"_s, u"quote_pagate"_s, u"documenti"_s})
                QCOMPARE(ufficio.prossima(tabella) > 1'000'000, avvisato >= 0);
        }
    }

    void unRegistroNuovo()
    {
        RegistroProva ufficio;
        ufficio.db.esegui(u"INSERT INTO ragioniere (cd_matr) VALUES (1)"_s);
        RegistroRimesso::controlla(ufficio.sessione);
        ufficio.db.eseguiTutti(u"DELETE FROM ragioniere; DELETE FROM VekGenerali"_s);
        RegistroRimesso::controlla(ufficio.sessione);
        QCOMPARE(ufficio.dialogo.detti(), QStringList());
    }
};

PROVA(TestRegistroRimesso)
#include "test_register_put_back.moc"
