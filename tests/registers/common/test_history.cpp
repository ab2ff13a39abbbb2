#include "core/setting_names.h"
#include "registers/common/status/history.h"
#include "registers/common/status/status_conditions.h"
#include "support/member_life.h"
#include "support/test_main.h"
#include "support/test_register.h"

class TestStoria : public QObject
{
    Q_OBJECT

private slots:
    void ogniGiorno_data();
    void ogniGiorno();
    void sospensioni();
    void periodi();
};

namespace {

struct Prova : RegistroProva
{
    explicit Prova(const QString &edizione = u"TESSAVORNE"_s) : RegistroProva(edizione)
    {
        membro = iscritto(u"ROSSI"_s, u"ANNA"_s);
        db.esegui(u"DELETE FROM status_ragioniere"_s);
    }
    void evento(const QString &testo, int albo = 1) { scriviEvento(db, membro, testo, albo); }
    Storia storia() { return Storia::di(db, sessione.edizione, membro); }

    int membro;
};

} // namespace

void TestStoria::ogniGiorno_data()
{
    QTest::addColumn<QString>("edizione");
    QTest::addColumn<bool>("perDecorrenza");
    for (const QString &edizione : {u"TESSAVORNE"_s, u"DORVALIS"_s}) {
        QTest::addRow("%s", qPrintable(edizione)) << edizione << false;
        QTest::addRow("%s, suspensions from their first day", qPrintable(edizione)) << edizione << true;
    }
}

void TestStoria::ogniGiorno()
{
    QFETCH(const QString, edizione);
    QFETCH(const bool, perDecorrenza);
    Prova prova(edizione);
    prova.impostazioni.imposta(Impostazioni::SospensioniPerDataDecorrenza, perDecorrenza);
    const QDate inizio(2020, 1, 1);
    for (uint seme = 0; seme < 40; ++seme) {
        const Transazione vitaDaDimenticare(prova.db);
        Vita vita(prova.db, prova.membro, seme, perDecorrenza);
        QStringList attesi;
        for (int giorno = 0; giorno < 500; ++giorno) {
            vita.vivi(inizio.addDays(giorno));
            attesi << vita.stato(false) + u'/' + vita.stato(true);
        }
        // What he does on the college's other register is no business of this one.
        prova.evento(u"AL IS IS 2020-12-31"_s, 2);
        prova.evento(u"AL CA RI 2021-02-01"_s, 2);
        const Storia storia = prova.storia();
        for (int giorno = 0; giorno < attesi.size(); ++giorno) {
            const QDate oggi = inizio.addDays(giorno);
            const QString trovato = storia.posizione(false, oggi).stato + u'/' + storia.posizione(true, oggi).stato;
            QVERIFY2(trovato == attesi[giorno], qPrintable(u"life %1, %2: %3 instead of %4"_s.arg(seme).arg(
                                                    oggi.toString(Qt::ISODate), trovato, attesi[giorno])));
            if (giorno % 20 != 0)
                continue;
            const Storia::Evento *ultimo =
                storia.ultimo(oggi, [](const Storia::Evento &evento) { return evento.cancella() || evento.iscrive(); });
            const QString inSql = Stato::ultimoEvento(u"evento.rowid"_s, u"r.cd_matr"_s,
                                                      u"evento.cd_mot_evento NOT IN ('SO', 'RS')"_s, oggi);
            QCOMPARE(prova.db.valore(u"SELECT "_s + inSql + u" FROM ragioniere r"_s).toLongLong(),
                     ultimo ? ultimo->riga : 0);
        }
    }
}

void TestStoria::sospensioni()
{
    Prova prova;
    prova.evento(u"AL IS IS 2010-05-12"_s);
    prova.evento(u"AL IS SO 2015-01-10 2015-02-01 - 1"_s);
    prova.evento(u"AL CA RA 2016-03-01 2016-03-01"_s);
    prova.evento(u"AL IS RE 2024-01-01"_s);
    prova.evento(u"AL IS SO 2024-06-01 2024-06-01 2024-12-31 1"_s); // the number of a suspension that seemed open
    prova.evento(u"AL IS SO 2024-09-01 2024-09-01 2025-06-30 1"_s); // takes the place of the one before
    prova.evento(u"AL IS SO 2025-01-01 2025-01-01 2025-01-31 2"_s);
    const Storia storia = prova.storia();
    const auto inCorso = [&](QDate giorno) {
        QStringList trovate;
        for (const Storia::Sospensione &sospensione : storia.sospensioni()) {
            if (sospensione.inCorso(giorno))
                trovate << sospensione.evento->data.toString(Qt::ISODate);
        }
        return trovate.join(u' ');
    };
    QCOMPARE(inCorso({2016, 2, 28}), u"2015-02-01"_s);
    QCOMPARE(inCorso({2016, 3, 1}), QString());
    QCOMPARE(inCorso({2024, 5, 31}), QString());
    QCOMPARE(inCorso({2024, 8, 31}), u"2024-06-01"_s);
    QCOMPARE(inCorso({2024, 9, 1}), u"2024-09-01"_s);
    QCOMPARE(inCorso({2025, 1, 31}), u"2024-09-01 2025-01-01"_s);
    QCOMPARE(storia.posizione(false, {2025, 2, 1}).stato, u"SO"_s); // the short one is over, the long one isn't
    const Storia::Posizione libero = storia.posizione(false, {2025, 7, 1});
    QCOMPARE(libero.stato + libero.motivo + libero.data.toString(Qt::ISODate), u"ISRS2025-07-01"_s);
}

void TestStoria::periodi()
{
    Prova prova;
    QVERIFY(prova.storia().periodi(false, {2020, 1, 1}).empty());
    prova.evento(u"AL IS IS 2010-01-01"_s);
    prova.evento(u"AL IS SO 2011-01-01 2011-01-01 2011-06-30 1"_s);
    prova.evento(u"AL CA TE 2012-01-01 2012-01-01"_s);
    prova.evento(u"EL IS TA 2012-01-01"_s);
    prova.evento(u"AL IS IS 2013-01-01"_s, 2);
    prova.evento(u"AL IS IS 2014-01-01"_s);
    prova.evento(u"AL CA RI 2015-01-01 2015-02-01"_s, 2);
    const auto testo = [&](bool elenco) {
        QStringList parti;
        for (const auto &[dal, al] : prova.storia().periodi(elenco, {2020, 1, 1}))
            parti << dal.toString(Qt::ISODate) + u'/' + al.toString(Qt::ISODate);
        return parti.join(u' ');
    };
    QCOMPARE(testo(false), u"2010-01-01/2012-01-01 2013-01-01/"_s);
    QCOMPARE(testo(true), u"2012-01-01/"_s);
}

PROVA(TestStoria)
#include "test_history.moc"
