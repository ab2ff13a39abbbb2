/*
 * Checks what a member's history says about any given day: position, suspensions, periods of
 * registration, seniority text, and numbers with their dates. Events are written as short texts
 * into status_ragioniere and read back through Storia::di, which has to be called after they are
 * in place. Simulated lives provide a broad comparison day by day, and hand-written cases cover
 * the rules one at a time. The last group also fills the member's own row and his sectors, since a
 * registration is pieced together from those and the events.
 */
#include "core/setting_names.h"
#include "registers/common/status/history.h"
#include "registers/common/status/status_conditions.h"
#include "registers/common/status/status_seniority.h"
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
    void anzianita();
    void iscrizione_data();
    void iscrizione();
};

namespace {

// One member with an empty history. storia() builds a new Storia at each call, so events written
// between two calls are seen by the second.
struct Prova : RegistroProva
{
    explicit Prova(const QString &edizione = u"TESSAVORNE"_s) : RegistroProva(edizione)
    {
        membro = iscritto(u"ROSSI"_s, u"ANNA"_s);
        // Clears whatever events the member was created with, so that the history holds just what
        // a case writes.
        db.esegui(u"DELETE FROM status_ragioniere"_s);
    }
    // The text lists register, event, reason, date, effective date, end of suspension and
    // suspension number, then registration number, section and section number. A dash skips a
    // field and the tail can be left off: "AL IS IS 2010-02-01 - - - 7" is a registration with
    // number 7.
    void evento(const QString &testo, int albo = 1) { scriviEvento(db, membro, testo, albo); }
    Storia storia() { return Storia::di(sessione, membro); }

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
    // The seed decides the life, and the failure message prints it, so a failing life can be
    // repeated on its own.
    for (uint seme = 0; seme < 40; ++seme) {
        // Never committed, so that the events of one seed don't stay in the history of the next.
        const Transazione vitaDaDimenticare(prova.db);
        Vita vita(prova.db, prova.membro, seme, perDecorrenza);
        QStringList attesi;
        // The expected states are noted while the life goes on, before later events exist. The
        // history is read once, at the end, and must give the same answer for those past days
        // without being swayed by what came after.
        for (int giorno = 0; giorno < 500; ++giorno) {
            vita.vivi(inizio.addDays(giorno));
            attesi << vita.stato(false) + u'/' + vita.stato(true);
        }
        // What he does on the college's other register is no business of this one.
        prova.evento(u"AL IS IS 2020-12-31"_s, 2);
        // Both dates fall within the 500 days, which end on 2021-05-14, so mixing up the registers
        // would show in the comparison.
        prova.evento(u"AL CA RI 2021-02-01"_s, 2);
        const Storia storia = prova.storia();
        for (int giorno = 0; giorno < attesi.size(); ++giorno) {
            const QDate oggi = inizio.addDays(giorno);
            const QString trovato = storia.posizione(false, oggi).stato + u'/' + storia.posizione(true, oggi).stato;
            QVERIFY2(trovato == attesi[giorno], qPrintable(u"life %1, %2: %3 instead of %4"_s.arg(seme).arg(
                                                    oggi.toString(Qt::ISODate), trovato, attesi[giorno])));
            // The SQL query is compared on every twentieth day, 25 times in each life.
            if (giorno % 20 != 0)
                continue;
            const Storia::Evento *ultimo =
                storia.ultimo([](const Storia::Evento &evento) { return evento.cancella() || evento.iscrive(); }, oggi);
            // The SQL form of the same question must pick the same row as the C++ one, suspensions
            // and their ends left aside. With no event yet the query gives null, which reads as 0
            // and matches the 0 used for a missing event.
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
    // This suspension has no end of its own. It lasts until the cancellation of 2016-03-01, and
    // the registration of 2024 doesn't revive it.
    QCOMPARE(inCorso({2016, 2, 28}), u"2015-02-01"_s);
    QCOMPARE(inCorso({2016, 3, 1}), QString());
    QCOMPARE(inCorso({2024, 5, 31}), QString());
    QCOMPARE(inCorso({2024, 8, 31}), u"2024-06-01"_s);
    // From its first day the second event numbered 1 replaces the earlier one, although that was
    // to last until 2024-12-31.
    QCOMPARE(inCorso({2024, 9, 1}), u"2024-09-01"_s);
    // Different numbers can overlap, and the last day of the short one still counts.
    QCOMPARE(inCorso({2025, 1, 31}), u"2024-09-01 2025-01-01"_s);
    QCOMPARE(storia.posizione(false, QDate(2025, 2, 1)).stato, u"SO"_s); // the short one is over, the long one isn't
    // No RS event was written: the day after the last end, 2025-06-30, the position goes back to
    // registered, with RS as its reason and that day as its date.
    const Storia::Posizione libero = storia.posizione(false, QDate(2025, 7, 1));
    QCOMPARE(libero.stato + libero.motivo + libero.data.toString(Qt::ISODate), u"ISRS2025-07-01"_s);
}

void TestStoria::periodi()
{
    Prova prova;
    QVERIFY(prova.storia().periodi(false, QDate(2020, 1, 1)).empty());
    prova.evento(u"AL IS IS 2010-01-01"_s);
    prova.evento(u"AL IS SO 2011-01-01 2011-01-01 2011-06-30 1"_s);
    prova.evento(u"AL CA TE 2012-01-01 2012-01-01"_s);
    prova.evento(u"EL IS TA 2012-01-01"_s);
    prova.evento(u"AL IS IS 2013-01-01"_s, 2);
    prova.evento(u"AL IS IS 2014-01-01"_s);
    prova.evento(u"AL CA RI 2015-01-01 2015-02-01"_s, 2);
    const auto testo = [&](bool elenco) {
        QStringList parti;
        for (const auto &[dal, al] : prova.storia().periodi(elenco, QDate(2020, 1, 1)))
            parti << dal.toString(Qt::ISODate) + u'/' + al.toString(Qt::ISODate);
        return parti.join(u' ');
    };
    // Periods join the two registers. The second one starts on register 2 in 2013, and the
    // cancellation there in 2015 doesn't end it, because register 1 has been running since 2014.
    // The suspension of 2011 splits nothing, and an open period has no end after the slash.
    QCOMPARE(testo(false), u"2010-01-01/2012-01-01 2013-01-01/"_s);
    QCOMPARE(testo(true), u"2012-01-01/"_s);
}

// The text follows also when only an end has come, unless the office has written its own.
void TestStoria::anzianita()
{
    Prova prova;
    const auto scritta = [&] {
        const Storia storia = prova.storia();
        Anzianita::aggiorna(prova.db, storia, {2010, 1, 1});
        return prova.db.valore(u"SELECT ds_anzianita FROM ragioniere"_s).toString();
    };
    prova.evento(u"AL IS IS 2010-01-01"_s);
    prova.db.esegui(u"UPDATE ragioniere SET ds_anzianita = 'Iscritto dal 01/01/2010'"_s);
    prova.evento(u"AL CA RI 2015-02-01 2015-02-01"_s);
    // The old text was just what the history gave before the cancellation, so it is taken as
    // generated and gets its end date.
    QCOMPARE(scritta(), u"Iscritto dal 01/01/2010 al 01/02/2015"_s);
    prova.db.esegui(u"DELETE FROM status_ragioniere WHERE cd_tip_evento = 'CA'"_s);
    // With the cancellation deleted, the end disappears from the text again.
    QCOMPARE(scritta(), u"Iscritto dal 01/01/2010"_s);
    prova.evento(u"AL CA RI 2015-02-01 2015-02-01"_s);
    prova.db.esegui(u"UPDATE ragioniere SET ds_anzianita = 'Iscritto dal 01/01/2010 a Imola'"_s);
    // The words about Imola don't come from the history, so the text is kept although a
    // cancellation has arrived.
    QCOMPARE(scritta(), u"Iscritto dal 01/01/2010 a Imola"_s);
}

// Today is 16/03/2026.
void TestStoria::iscrizione_data()
{
    using Testi = QStringList;
    QTest::addColumn<QString>("edizione");
    QTest::addColumn<Testi>("eventi");
    QTest::addColumn<QString>("scheda"); // of today, as columns and values
    QTest::addColumn<QString>("sezioni"); // his sectors
    QTest::addColumn<Testi>("attese"); // "AL 2015-01-01: what he had then"

    const Testi passato{u"AL IS IS 2010-02-01 - - - 7"_s, u"AL CA TE 2015-01-01 2015-01-01 - - 7"_s,
                        u"EL IS TA 2015-01-01 - - - 9"_s};
    const QString sullElenco = u"nr_collegio = 9, nr_elenco = 9, dt_iscrizione = '2010-02-01', "
                               "dt_iscrizione_elenco = '2015-01-01'"_s;
    // The member's row now holds 9, the number on the Elenco, so the earlier 7 must come from the
    // events. For AL the answer is still the last registration held there, even after it has
    // ended.
    QTest::newRow("passed to the Elenco Speciale")
        << u"TESSAVORNE"_s << passato << sullElenco << QString()
        << Testi{u"AL 2012-01-01: 7 dal 2010-02-01"_s, u"AL 2026-03-16: 7 dal 2010-02-01"_s,
                 u"EL 2026-03-16: 9 dal 2015-01-01"_s};
    // Each register keeps its own past: on the last day before the return AL still gives 7, and
    // from 2020-01-01 it gives 12.
    QTest::newRow("and back") << u"TESSAVORNE"_s
                              << passato
                                     + Testi{u"EL CA TA 2020-01-01 2020-01-01 - - 9"_s,
                                             u"AL IS TE 2020-01-01 - - - 12"_s}
                              << u"nr_collegio = 12, nr_elenco = 9, dt_iscrizione = '2020-01-01', "
                                 "dt_iscrizione_elenco = '2015-01-01'"_s
                              << QString()
                              << Testi{u"AL 2014-12-31: 7 dal 2010-02-01"_s, u"AL 2019-12-31: 7 dal 2010-02-01"_s,
                                       u"EL 2021-01-01: 9 dal 2015-01-01"_s, u"AL 2020-01-01: 12 dal 2020-01-01"_s};
    // For the registration in force the member's row wins over the event, so 8 and not 7; the one
    // to come is known from its event alone.
    QTest::newRow("will pass on 1 January")
        << u"TESSAVORNE"_s
        << Testi{u"AL IS IS 2010-02-01 - - - 7"_s, u"AL CA TE 2026-12-01 2027-01-01 - - 7"_s,
                 u"EL IS TA 2027-01-01 - - - 9"_s}
        << u"nr_collegio = 8, dt_iscrizione = '2010-02-01'"_s // corrected there alone, by an older program
        << QString() << Testi{u"AL 2026-12-31: 8 dal 2010-02-01"_s, u"EL 2027-01-01: 9 dal 2027-01-01"_s};
    // The registration of 1990 takes its number, 7, from the cancellation that closes it.
    QTest::newRow("registered again; the old events have no number")
        << u"TESSAVORNE"_s
        << Testi{u"AL IS IS 1990-02-01"_s, u"AL CA RI 2024-06-10 2024-06-30 - - 7"_s, u"AL IS RE 2025-09-01 - - - 12"_s}
        << u"nr_collegio = 12, dt_iscrizione = '2025-09-01'"_s << QString()
        << Testi{u"AL 2000-01-01: 7 dal 1990-02-01"_s, u"AL 2024-12-31: 7 dal 1990-02-01"_s,
                 u"AL 2026-01-01: 12 dal 2025-09-01"_s};
    const Testi sezioneB{u"AL IS IS 2010-02-01 - - - 30 B 5"_s,
                         u"AL IS SO 2019-01-01 2019-01-01 2019-02-01 - 30 B 5"_s};
    // Set is an SQL keyword, so the column name has to be quoted.
    const QString oraA = u"nr_collegio = 30, dt_iscrizione = '2010-02-01', \"Set\" = 'A', nr_sezione = 8"_s;
    // The events know only section B. The change is dated by the sector in A, which starts on
    // 2020-05-01: the day before still gives B 5.
    QTest::newRow("from section B to A") << u"FALCORIN"_s << sezioneB << oraA << u"B 2010-02-01 A 2020-05-01"_s
                                         << Testi{u"AL 2020-04-30: 30 dal 2010-02-01, B 5 dal 2010-02-01"_s,
                                                  u"AL 2020-05-01: 30 dal 2010-02-01, A 8 dal 2020-05-01"_s};
    // Here the sector in A is as old as the registration, so there was no change, and A 8 holds
    // from the start despite the B in the events.
    QTest::newRow("a section that was mistyped has no date of its own")
        << u"FALCORIN"_s << sezioneB << oraA << u"A 2010-02-01"_s
        << Testi{u"AL 2015-01-01: 30 dal 2010-02-01, A 8 dal 2010-02-01"_s};
    // The cancellation shows that he left as A 8, and the sector dates the change to 2020-05-01.
    // The new registration is later than that sector, so A 21 counts from 2024-01-01.
    QTest::newRow("from B to A before he was registered again")
        << u"ZORVANTE"_s
        << sezioneB + Testi{u"AL CA RI 2022-01-01 2022-01-01 - - 30 A 8"_s, u"AL IS RE 2024-01-01 - - - 44 A 21"_s}
        << u"nr_collegio = 44, dt_iscrizione = '2024-01-01', \"Set\" = 'A', nr_sezione = 21"_s << u"A 2020-05-01"_s
        << Testi{u"AL 2019-12-31: 30 dal 2010-02-01, B 5 dal 2010-02-01"_s,
                 u"AL 2021-12-31: 30 dal 2010-02-01, A 8 dal 2020-05-01"_s,
                 u"AL 2024-12-31: 44 dal 2024-01-01, A 21 dal 2024-01-01"_s};
    // The second section is added to the first instead of replacing it, and appears from the date
    // of its sector.
    QTest::newRow("a doctor who is a dentist too")
        << u"CARVENTI"_s << Testi{u"AL IS IS 2010-02-01 - - - 30 A 12"_s}
        << u"nr_collegio = 30, dt_iscrizione = '2010-02-01', \"Set\" = 'A', nr_sezione = 12, SetBis = 'B', "
           "nr_sezioneBis = 5"_s
        << u"A 2010-02-01 B 2020-05-01"_s
        << Testi{u"AL 2020-04-30: 30 dal 2010-02-01, A 12 dal 2010-02-01"_s,
                 u"AL 2020-05-01: 30 dal 2010-02-01, A 12 dal 2010-02-01, B 5 dal 2020-05-01"_s};
    // The first section starts afresh with the new registration, while the second keeps its date
    // of 2020 across the passage.
    QTest::newRow("... and has passed to the Elenco Speciale since")
        << u"CARVENTI"_s
        << Testi{u"AL IS IS 2010-02-01 - - - 30 A 12"_s, u"AL CA TE 2026-01-01 2026-01-01 - - 30 A 12"_s,
                 u"EL IS TA 2026-01-01 - - - 44 A 21"_s}
        << u"nr_collegio = 44, nr_elenco = 44, dt_iscrizione = '2010-02-01', dt_iscrizione_elenco = '2026-01-01', "
           "\"Set\" = 'A', nr_sezione = 21, SetBis = 'B', nr_sezioneBis = 5"_s
        << u"B 2020-05-01"_s
        << Testi{u"AL 2020-04-30: 30 dal 2010-02-01, A 12 dal 2010-02-01"_s,
                 u"AL 2025-12-31: 30 dal 2010-02-01, A 12 dal 2010-02-01, B 5 dal 2020-05-01"_s,
                 u"EL 2026-01-01: 44 dal 2026-01-01, A 21 dal 2026-01-01, B 5 dal 2020-05-01"_s};
    // With no events the member's row is the only source for number and date.
    QTest::newRow("without any event") << u"TESSAVORNE"_s << Testi()
                                       << u"nr_collegio = 3, dt_iscrizione = '1980-01-01'"_s << QString()
                                       << Testi{u"AL 2026-01-01: 3 dal 1980-01-01"_s};
}

void TestStoria::iscrizione()
{
    QFETCH(const QString, edizione);
    QFETCH(const QStringList, eventi);
    QFETCH(const QString, scheda);
    QFETCH(const QString, sezioni);
    QFETCH(const QStringList, attese);
    Prova prova(edizione);
    for (const QString &evento : eventi)
        prova.evento(evento);
    prova.db.esegui(u"UPDATE ragioniere SET "_s + scheda);
    // The words go in pairs, a section and the date of its sector.
    const QStringList date = sezioni.split(u' ', Qt::SkipEmptyParts);
    for (qsizetype i = 0; i < date.size(); i += 2)
        prova.db.esegui(u"INSERT INTO Settori_Rag (cd_matr, Sezione, Settore, DataIscr) VALUES (?, ?, 'a', ?)"_s,
                        prova.membro, date[i], date[i + 1]);

    const Storia storia = prova.storia();
    for (const QString &attesa : attese) {
        const bool elenco = attesa.startsWith(u"EL");
        const auto sua = storia.iscrizione(elenco, QDate::fromString(attesa.mid(3, 10), Qt::ISODate));
        QString testo = u"%1 dal %2"_s.arg(sua.numero).arg(sua.dal.toString(Qt::ISODate));
        // The main section and the second one print alike; an empty letter means there is none.
        for (const auto &[lettera, numero, dal] : {sua.sezione, sua.seconda}) {
            if (!lettera.isEmpty())
                testo += u", %1 %2 dal %3"_s.arg(lettera).arg(numero).arg(dal.toString(Qt::ISODate));
        }
        // The first 15 characters, as in "AL 2015-01-01: ", are the question, so they are copied
        // and the answer is compared after them.
        QCOMPARE(attesa.left(15) + testo, attesa);
    }
}

PROVA(TestStoria)
#include "test_history.moc"
