/*
 * Rebuilds members' current state from their history of events and compares it with what is
 * expected on a fixed day. Prova writes compact event strings into status_ragioniere, has
 * clsStatus rebuild, then reads stato_attuale and the state columns of ragioniere back as one line
 * of text. The stored state does not follow by itself, so a test that adds events, changes a
 * setting or moves the clock must rebuild before it looks again. The last two tests go other ways:
 * one uses the state conditions as SQL filters, the other asks for the situation on a given date
 * without a rebuild.
 */
#include "core/setting_names.h"
#include "registers/common/status/status_conditions.h"
#include "registers/common/status/status_engine.h"
#include "support/test_main.h"
#include "support/test_register.h"

// Events are written as "AL IS SO 2020-01-10 2020-02-01 2020-06-30": register, type, motive, date, effective date, end.
class TestStatus : public QObject
{
    Q_OBJECT

private slots:
    // Qt pairs this with statoDagliEventi by the _data suffix and runs that test once for each
    // row, so the two names must change together.
    void statoDagliEventi_data();
    void statoDagliEventi();
    void registriDellaStessaPersona();
    void soltantoIlProprioRegistro();
    void sospensioneFutura();
    void eventiSenzaAnagrafica();
    void segnalaChiCambia();
    void condizioni();
    void situazioneAllaData();
};

namespace {

struct Prova : RegistroProva
{
    using RegistroProva::RegistroProva;

    // Events are inserted in list order, which matters when two fall on the same day. The state
    // columns of ragioniere are left as iscritto() set them, so before a rebuild stato() gives " |
    // IS - 0".
    int membro(const QStringList &eventi, int albo = 1)
    {
        const int chiave = iscritto(u"ROSSI"_s, u"ANNA"_s);
        // Clears both tables for the new key, so that the history consists of the given events and
        // nothing else.
        db.esegui(u"DELETE FROM status_ragioniere WHERE cd_matr = ?"_s, chiave);
        db.esegui(u"DELETE FROM stato_attuale WHERE cd_matr = ?"_s, chiave);
        for (const QString &evento : eventi)
            aggiungi(chiave, evento, albo);
        return chiave;
    }
    void aggiungi(int chiave, const QString &evento, int albo = 1)
    {
        // The fields go by position: an end date needs an effective date before it. The first four
        // are required because they are indexed directly, while value() gives an empty string for
        // a missing fifth or sixth.
        const QStringList parti = evento.split(u' ');
        db.inserisci(u"status_ragioniere"_s, {{u"cd_matr"_s, chiave},
                                              {u"cd_evento"_s, parti[0]},
                                              {u"cd_tip_evento"_s, parti[1]},
                                              {u"cd_mot_evento"_s, parti[2]},
                                              {u"dt_evento"_s, parti[3]},
                                              {u"dt_dec_canc"_s, testoONull(parti.value(4))},
                                              {u"dt_fine_sosp"_s, testoONull(parti.value(5))},
                                              {u"fl_iscritto_elenco"_s, parti[0] == u"EL"},
                                              {u"nr_albo"_s, albo}});
    }
    bool ricostruisci(int chiave = 0)
    {
        // A new clsStatus for each call keeps warnings and counts from carrying over. Key 0
        // rebuilds everybody.
        clsStatus status(sessione);
        return status.ricostruisci(chiave);
    }
    // "AL IS IS 2010-05-12, EL CA TA 2012-01-01 | IS CA 0"
    QString stato(int chiave)
    {
        QStringList righe;
        // The order is part of the expected text: albo rows come before EL rows, then by nr_albo,
        // whatever the dates.
        for (const Riga &riga : db.righe(u"SELECT fl_iscritto_elenco, cd_tip_evento_al, cd_mot_evento_al, dt_evento_al "
                                         "FROM stato_attuale WHERE cd_matr = ? ORDER BY fl_iscritto_elenco, nr_albo"_s,
                                         chiave)) {
            righe << QStringList{riga.vero(0) ? u"EL"_s : u"AL"_s, riga.testo(1), riga.testo(2), riga.testo(3)}.join(
                u' ');
        }
        // Dereferenced unchecked, so the key must belong to a row in ragioniere. A key used just
        // for events, like 999 below, cannot be passed here.
        const Record persona = *db.primaRiga(
            u"SELECT cd_stato_attuale, cd_stato_elenco, fl_iscritto_elenco FROM ragioniere WHERE cd_matr = ?"_s,
            chiave);
        return righe.join(u", "_s) + u" | "_s + (persona.nullo(0) ? u"-"_s : persona.testo(0)) + u' '
               + (persona.nullo(1) ? u"-"_s : persona.testo(1)) + u' ' + persona.testo(2);
    }
};

} // namespace

// Today is 16/03/2026.
void TestStatus::statoDagliEventi_data()
{
    QTest::addColumn<QStringList>("eventi");
    QTest::addColumn<QString>("atteso");

    const QString iscrizione = u"AL IS IS 2010-05-12"_s;
    QTest::newRow("nessun evento") << QStringList{} << u" | - - 0"_s;
    QTest::newRow("iscritto") << QStringList{iscrizione} << u"AL IS IS 2010-05-12 | IS - 0"_s;
    // The row is written with its future date but with empty type and motive, hence the three
    // spaces after AL, and the person gets no state.
    QTest::newRow("iscritto da domani: si trova, ma non è ancora iscritto")
        << QStringList{u"AL IS IS 2026-03-17"_s} << u"AL   2026-03-17 | - - 0"_s;
    QTest::newRow("sospeso dalla decorrenza")
        << QStringList{iscrizione, u"AL IS SO 2020-01-10 2020-02-01"_s} << u"AL IS SO 2020-02-01 | SO - 0"_s;
    // The end date is the last day of the suspension. Ending on 16/03 it still holds today; ending
    // on 15/03 it gives way to an RS dated the day after, 16/03.
    QTest::newRow("sospeso fino a oggi") << QStringList{iscrizione, u"AL IS SO 2026-01-10 2026-02-01 2026-03-16"_s}
                                         << u"AL IS SO 2026-02-01 | SO - 0"_s;
    QTest::newRow("sospensione finita ieri")
        << QStringList{iscrizione, u"AL IS SO 2026-01-10 2026-02-01 2026-03-15"_s} << u"AL IS RS 2026-03-16 | IS - 0"_s;
    QTest::newRow("revocata prima della fine")
        << QStringList{iscrizione, u"AL IS SO 2026-01-10 2026-02-01 2026-12-31"_s, u"AL IS RS 2026-02-20"_s}
        << u"AL IS RS 2026-02-20 | IS - 0"_s;
    // The cancellation is listed first and still counts last, dated by its effective date,
    // 2019-12-31, and not by its event date, 2020-03-01.
    QTest::newRow("cancellato dalla decorrenza")
        << QStringList{u"AL CA RI 2020-03-01 2019-12-31"_s, iscrizione} << u"AL CA RI 2019-12-31 | CA - 0"_s;
    // The suspension would have run to 2020-06-30. Its end must not bring the member back after
    // the cancellation of 2020-03-01.
    QTest::newRow("cancellato durante la sospensione a termine")
        << QStringList{iscrizione, u"AL IS SO 2020-01-10 2020-02-01 2020-06-30"_s, u"AL CA DE 2020-03-01"_s}
        << u"AL CA DE 2020-03-01 | CA - 0"_s;
    // In this row and the next the order of entry does not decide. Here nothing comes before that
    // day, so the enrolment goes first and CA wins though entered first. In the next the member is
    // enrolled since 2010, so the cancellation goes first and IS wins though CA was entered last.
    QTest::newRow("iscritto e cancellato nello stesso giorno")
        << QStringList{u"AL CA AN 2010-05-12"_s, iscrizione} << u"AL CA AN 2010-05-12 | CA - 0"_s;
    QTest::newRow("passaggio di ritorno nello stesso giorno")
        << QStringList{iscrizione, u"AL IS TE 2015-01-01"_s, u"AL CA TE 2015-01-01"_s}
        << u"AL IS TE 2015-01-01 | IS - 0"_s;
    QTest::newRow("stesso giorno: vale l'ultimo registrato")
        << QStringList{iscrizione, u"AL IS SO 2020-01-10"_s, u"AL IS RS 2020-01-10"_s}
        << u"AL IS RS 2020-01-10 | IS - 0"_s;
    // Albo and elenco each keep their own row and their own state for the person; the final 1 says
    // that the enrolment in force is the one in the elenco.
    QTest::newRow("passato all'Elenco Speciale")
        << QStringList{iscrizione, u"AL CA TE 2015-01-01"_s, u"EL IS TA 2015-01-01"_s}
        << u"AL CA TE 2015-01-01, EL IS TA 2015-01-01 | CA IS 1"_s;
    QTest::newRow("tornato all'albo") << QStringList{iscrizione, u"AL CA TE 2015-01-01"_s, u"EL IS TA 2015-01-01"_s,
                                                     u"EL CA TA 2018-01-01"_s, u"AL IS TE 2018-01-01"_s}
                                      << u"AL IS TE 2018-01-01, EL CA TA 2018-01-01 | IS CA 0"_s;
    QTest::newRow("cariche e pensioni non contano")
        << QStringList{iscrizione, u"CS PRE XX 2020-01-01"_s, u"PE IS PE 2021-01-01"_s}
        << u"AL IS IS 2010-05-12 | IS - 0"_s;
}

void TestStatus::statoDagliEventi()
{
    QFETCH(QStringList, eventi);
    QFETCH(QString, atteso);
    Prova prova;
    const int uno = prova.membro(eventi);
    // A twin with the same history shows that rebuilding one key leaves the others alone, and that
    // the full rebuild then reaches the same result.
    const int due = prova.membro(eventi);
    QVERIFY(prova.ricostruisci(uno));
    QCOMPARE(prova.stato(uno), atteso);
    QCOMPARE(prova.stato(due), u" | IS - 0"_s); // as it was
    QVERIFY(prova.ricostruisci());
    QCOMPARE(prova.stato(due), atteso);
}

void TestStatus::registriDellaStessaPersona()
{
    Prova prova;
    // The cancellation in albo 2 is later than the enrolment in albo 1, yet the person stays IS:
    // being enrolled in one outweighs a newer cancellation in the other.
    const int chiave = prova.membro({u"AL IS IS 2010-05-12"_s, u"AL CA RI 2012-01-01"_s}, 2);
    prova.aggiungi(chiave, u"AL IS TR 2011-01-01"_s, 1);
    prova.ricostruisci();
    QCOMPARE(prova.stato(chiave), u"AL IS TR 2011-01-01, AL CA RI 2012-01-01 | IS - 0"_s);
}

void TestStatus::soltantoIlProprioRegistro()
{
    // In this edition an event in albo 2 gets its row in stato_attuale and still sets
    // dt_prima_iscrizione, but gives the person no state.
    Prova prova(u"DORVALIS"_s);
    const int chiave = prova.membro({u"AL IS IS 2010-05-12"_s}, 2);
    prova.ricostruisci(chiave);
    QCOMPARE(prova.stato(chiave), u"AL IS IS 2010-05-12 | - - 0"_s);
    QCOMPARE(prova.db.valore(u"SELECT dt_prima_iscrizione FROM ragioniere"_s), u"2010-05-12"_s);
}

void TestStatus::sospensioneFutura()
{
    // The suspension was decided on 10/03 and takes effect on 01/04, so today, 16/03, lies between
    // the two. By default it counts at once; with the setting on it waits, and applies from the
    // effective date itself.
    Prova prova;
    const int chiave = prova.membro({u"AL IS IS 2010-05-12"_s, u"AL IS SO 2026-03-10 2026-04-01"_s});
    prova.ricostruisci();
    QCOMPARE(prova.stato(chiave), u"AL IS SO 2026-04-01 | SO - 0"_s);

    prova.impostazioni.imposta(Impostazioni::SospensioniPerDataDecorrenza, true);
    prova.ricostruisci();
    QCOMPARE(prova.stato(chiave), u"AL IS IS 2010-05-12 | IS - 0"_s);
    prova.dialogo.impostaAdesso({{2026, 4, 1}, {8, 0}});
    prova.ricostruisci();
    QCOMPARE(prova.stato(chiave), u"AL IS SO 2026-04-01 | SO - 0"_s);
}

// One leftover event must not keep everybody else from being right.
void TestStatus::eventiSenzaAnagrafica()
{
    Prova prova;
    const int chiave = prova.membro({u"AL IS IS 2010-05-12"_s, u"AL CA RI 2020-01-01"_s});
    prova.aggiungi(999, u"AL IS IS 2010-05-12"_s);
    clsStatus status(prova.sessione);
    QVERIFY(!status.ricostruisci());
    QVERIFY(status.Warnings().startsWith(u"Anagrafica professionista inesistente!"));
    QCOMPARE(prova.stato(chiave), u"AL CA RI 2020-01-01 | CA - 0"_s);
    // The same object succeeds on a sound member, so the earlier failure does not stick.
    QVERIFY(status.ricostruisci(chiave));
}

void TestStatus::segnalaChiCambia()
{
    Prova prova;
    const int chiave = prova.membro({u"AL IS IS 2010-05-12"_s});
    prova.iscritto(u"BIANCHI"_s, u"UGO"_s);
    clsStatus status(prova.sessione);
    // The first run brings the stored state into line. The second finds nothing to change, and its
    // count and warnings speak of that run alone.
    status.ricostruisci();
    status.ricostruisci();
    QCOMPARE(status.ContaCambiStatoAttuale(), 0);
    QCOMPARE(status.Warnings(), QString());

    prova.aggiungi(chiave, u"AL CA RI 2020-01-01"_s);
    status.ricostruisci();
    QCOMPARE(status.ContaCambiStatoAttuale(), 1);
    QCOMPARE(status.Warnings(), u"ROSSI ANNA: Iscritto (IS) -> Cancellato (RI)"_s);

    // With ds_nome null the message must still be built and begin with the surname.
    prova.db.esegui(u"UPDATE ragioniere SET ds_nome = NULL"_s); // one name alone
    prova.aggiungi(chiave, u"AL IS RE 2021-01-01"_s);
    status.ricostruisci();
    QVERIFY(status.Warnings().startsWith(u"ROSSI"));
}

void TestStatus::condizioni()
{
    Prova prova;
    prova.membro({u"AL IS IS 2010-05-12"_s});
    prova.membro({u"AL IS PC 2010-05-12"_s});
    prova.membro({u"AL IS IS 2010-05-12"_s, u"AL IS SO 2020-01-01"_s});
    prova.membro({u"AL IS IS 2010-05-12"_s, u"AL CA RI 2020-01-01"_s});
    prova.ricostruisci();
    // The condition's text is appended to "WHERE 1", so eAnche() has to supply the joining
    // operator; the values are bound separately. The expected strings are the keys 1 to 4, given
    // to the members in the order they are created above.
    const auto trovati = [&](const Condizione &condizione) {
        QStringList chiavi;
        for (const Riga &riga : prova.db.righe(
                 u"SELECT cd_matr FROM stato_attuale WHERE 1"_s + eAnche(condizione).testo, condizione.valori))
            chiavi << riga.testo(0);
        return chiavi.join(u' ');
    };
    QCOMPARE(trovati(Stato::iscritto()), u"1 2"_s);
    // Member 2, enrolled with motive PC, is the one that DiScelta leaves out.
    QCOMPARE(trovati(Stato::iscritto(Stato::Motivi::DiScelta)), u"1"_s);
    QCOMPARE(trovati(Stato::iscrittoOSospeso()), u"1 2 3"_s);
    QCOMPARE(trovati(Stato::sospeso()), u"3"_s);
    QCOMPARE(trovati(Stato::cancellato()), u"4"_s);
}

void TestStatus::situazioneAllaData()
{
    Prova prova;
    prova.membro({u"AL IS IS 2010-05-12"_s, u"AL CA RI 2020-01-01"_s});
    prova.membro({u"AL IS IS 2010-05-12"_s, u"AL IS SO 2019-01-01 2019-02-01 2019-06-30"_s});
    prova.membro({u"AL IS IS 2021-05-12"_s});
    prova.db.eseguiTutti(
        u"CREATE TEMP TABLE tmpStampaAlbo (CdMatr, FlIscrittoElenco, StatoAttuale, NrAlbo, FlSospTempoDet, "
        "FlSospTempoInd, TipEventoStatus, MotEventoStatus, DtEventoStatus, DtDecCancStatus, "
        "DtFineSospStatus, NumeroStatus, DataIscrStatus, SezioneStatus, NrSezioneStatus, SezioneBisStatus, "
        "NrSezioneBisStatus, DataIscrBisStatus)"_s);
    // The calls share one temporary table, and each result must hold nothing left by the call
    // before. A null dal sets no lower limit on cancellations.
    const auto situazione = [&](const QString &stati, QDate giorno, QDate dal = {}) {
        clsStatus(prova.sessione)
            .CoerenzaStatoAttualeAlboElenco(u"tmpStampaAlbo"_s,
                                            {.stati = stati, .giorno = giorno, .cancellatiDal = dal});
        QStringList righe;
        for (const Riga &riga : prova.db.righe(u"SELECT CdMatr, StatoAttuale FROM tmpStampaAlbo ORDER BY CdMatr"_s))
            righe << riga.testo(0) + riga.testo(1);
        return righe.join(u' ');
    };
    // On 01/03/2019 member 1 is not yet cancelled, member 2 is inside the suspension from 01/02 to
    // 30/06, and member 3, enrolled in 2021, does not appear.
    QCOMPARE(situazione(u"IS-SO-CA"_s, {2019, 3, 1}), u"1IS 2SO"_s);
    QCOMPARE(situazione(u"IS"_s, {2019, 3, 1}), u"1IS"_s);
    QCOMPARE(situazione(u"IS-SO-CA"_s, {2022, 1, 1}), u"1CA 2IS 3IS"_s);
    // Member 1 was cancelled on 01/01/2020, before the limit of 01/01/2021, and drops out.
    QCOMPARE(situazione(u"IS-SO-CA"_s, {2022, 1, 1}, {2021, 1, 1}), u"2IS 3IS"_s);
}

PROVA(TestStatus)
#include "test_status_engine.moc"
