/*
 * Checks how a member's section columns in ragioniere are derived from the sector rows in
 * Settori_Rag and from the events in status_ragioniere, and how enrolment periods are read from
 * the history. The fixture replaces the sector titles of one edition and adds one member; the
 * tests then insert sectors and events, run the update and read the columns back. Those columns
 * are stored values, so the update has to run again after new rows before they can be compared.
 */
#include "registers/common/status/sections.h"
#include "support/test_main.h"
#include "support/test_register.h"

class TestSezioni : public QObject
{
    Q_OBJECT

private slots:
    void colonneDerivate_data();
    void colonneDerivate();
    void altriMembriRestano();
    void sezioneDagliEventi();
    void iscrizioni();
};

namespace {

struct Prova : RegistroProva
{
    explicit Prova(const QString &edizione) : RegistroProva(edizione)
    {
        // Leaves the two titles inserted below as the only ones, so the expected strings can be
        // written out in full.
        db.eseguiTutti(u"DELETE FROM tb_settori"_s);
        for (const QString &sezione : {u"A"_s, u"B"_s}) {
            db.inserisci(u"tb_settori"_s, {{u"AppName"_s, edizione.toLower()},
                                           {u"Sezione"_s, sezione},
                                           {u"Settore"_s, u"c"_s},
                                           {u"Titolo"_s, u"titolo "_s + sezione + u" (EU)"_s}});
        }
        membro = iscritto(u"ROSSI"_s, u"ANNA"_s);
    }
    void settore(int chiave, const QString &sezione, QDate dal, const QVariantMap &altro = {})
    {
        QVariantMap valori{
            {u"cd_matr"_s, chiave}, {u"Sezione"_s, sezione}, {u"Settore"_s, u"c"_s}, {u"DataIscr"_s, dal}};
        // Equal keys are replaced, so altro can override the defaults above as well as add
        // columns.
        valori.insert(altro);
        db.inserisci(u"Settori_Rag"_s, valori);
    }
    // Writes for the fixture's own member only, unlike settore, which takes the key of whoever
    // should get the row.
    void evento(const QString &tipo, const QString &motivo, QDate giorno, const QString &sezione, int numero)
    {
        db.inserisci(u"status_ragioniere"_s, {{u"cd_matr"_s, membro},
                                              {u"cd_evento"_s, u"AL"_s},
                                              {u"cd_tip_evento"_s, tipo},
                                              {u"cd_mot_evento"_s, motivo},
                                              {u"dt_evento"_s, giorno},
                                              {u"Set"_s, sezione},
                                              {u"nr_sezione"_s, numero}});
    }
    // Returns the values in the order of nomi, with an empty string where a column holds nothing.
    // The row is dereferenced straight away, so the member must already exist.
    QStringList colonne(const QStringList &nomi)
    {
        const auto riga = db.primaRiga(u"SELECT * FROM ragioniere WHERE cd_matr = ?"_s, membro);
        QStringList valori;
        for (const QString &nome : nomi)
            valori << riga->testo(QStringView(nome));
        return valori;
    }
    int membro;
};

} // namespace

void TestSezioni::colonneDerivate_data()
{
    QTest::addColumn<QString>("edizione");
    QTest::addColumn<QStringList>("atteso");
    // Dates are printed day first: the B row of 2003-02-01 shows as 01/02/2003. Only the long form
    // in SettoriExt carries them, and in the last case not even that one.
    QTest::newRow("con settore") << u"TESSAVORNE"_s
                                 << QStringList{u"B - c titolo B (EU), A - c titolo A (EU)"_s,
                                                u"Sezione B Settore c titolo B (EU) (01/02/2003), "
                                                "Sezione A Settore c titolo A (EU) (01/01/2004)"_s,
                                                u"A"_s, u"0"_s};
    QTest::newRow("senza settore") << u"QUINTAVE"_s
                                   << QStringList{u"B titolo B (EU), A titolo A (EU)"_s,
                                                  u"Sezione B titolo B (EU) (01/02/2003), "
                                                  "Sezione A titolo A (EU) (01/01/2004)"_s,
                                                  u"A"_s, u"0"_s};
    QTest::newRow("senza data") << u"DORVALIS"_s
                                << QStringList{u"B titolo B (EU), A titolo A (EU)"_s,
                                               u"Sezione B titolo B (EU), Sezione A titolo A (EU)"_s, u"A"_s, u"0"_s};
}

void TestSezioni::colonneDerivate()
{
    QFETCH(const QString, edizione);
    Prova prova(edizione);
    // The old-rules flag sits on the B row alone. The expected results are Set = A and flag 0, so
    // the flag of the section left behind must not carry over.
    prova.settore(prova.membro, u"B"_s, {2003, 2, 1}, {{u"fl_old_ordinamento"_s, 1}});
    prova.settore(prova.membro, u"A"_s, {2004, 1, 1});
    Sezioni::aggiorna(prova.sessione, prova.membro);
    QTEST(prova.colonne({u"Settori"_s, u"SettoriExt"_s, u"Set"_s, u"fl_old_ordinamento"_s}), "atteso");
}

void TestSezioni::altriMembriRestano()
{
    Prova prova(u"ZORVANTE"_s);
    // The value prima is one that no update would produce, so finding it again proves the row was
    // not touched.
    const int altro = prova.iscritto(u"BIANCHI"_s, u"UGO"_s, {{u"Settori"_s, u"prima"_s}});
    prova.settore(altro, u"A"_s, {2003, 2, 1});
    // The exam session is put together from two columns: SessioneAbil, then the year of DataAbil,
    // giving 1° Sessione 2002.
    prova.settore(
        prova.membro, u"A"_s, {2003, 2, 1},
        {{u"DataAbil"_s, QDate(2002, 6, 1)}, {u"SessioneAbil"_s, u"1° Sessione"_s}, {u"LuogoAbil"_s, u"PADOVA"_s}});
    Sezioni::aggiorna(prova.sessione, prova.membro);
    QCOMPARE(prova.colonne({u"ds_sessione_esame"_s, u"ds_prov_abil"_s}),
             (QStringList{u"1° Sessione 2002"_s, u"PADOVA"_s}));
    const auto settori = [&] {
        return prova.db.valore(u"SELECT Settori FROM ragioniere WHERE cd_matr = ?"_s, altro).toString();
    };
    QCOMPARE(settori(), u"prima"_s);
    // Without a member key the update covers everyone, so the other member's marker is now
    // replaced.
    Sezioni::aggiorna(prova.sessione);
    QCOMPARE(settori(), u"A - c titolo A (EU)"_s);
}

void TestSezioni::sezioneDagliEventi()
{
    Prova prova(u"NEBROVA"_s);
    prova.settore(prova.membro, u"A"_s, {2012, 1, 1});
    // Two enrolments are open at once: the earlier one, B 40, fills Set and nr_sezione, the later
    // one, A 7, the Bis pair.
    prova.evento(u"IS"_s, u"IS"_s, {2011, 1, 1}, u"B"_s, 40);
    prova.evento(u"IS"_s, u"IS"_s, {2012, 1, 1}, u"A"_s, 7);
    const QStringList colonne{u"Set"_s, u"nr_sezione"_s, u"SetBis"_s, u"nr_sezioneBis"_s};
    Sezioni::aggiorna(prova.sessione, prova.membro);
    QCOMPARE(prova.colonne(colonne), (QStringList{u"B"_s, u"40"_s, u"A"_s, u"7"_s}));
    // Once B is cancelled, A 7 moves up into the main pair and the Bis pair must be emptied, not
    // left with its old values.
    prova.evento(u"CA"_s, u"TR"_s, {2013, 1, 1}, u"B"_s, 40);
    Sezioni::aggiorna(prova.sessione, prova.membro);
    QCOMPARE(prova.colonne(colonne), (QStringList{u"A"_s, u"7"_s, {}, {}}));
}

void TestSezioni::iscrizioni()
{
    Prova prova(u"FALCORIN"_s);
    // Earlier than the first enrolment event of 2011, and it is this date that the period is
    // expected to start from.
    prova.settore(prova.membro, u"A"_s, {2009, 9, 9});
    prova.evento(u"IS"_s, u"IS"_s, {2011, 1, 1}, u"A"_s, 7);
    // Dated one day after the test's own today, so it must not open a second period.
    prova.evento(u"IS"_s, u"SO"_s, prova.dialogo.oggi().addDays(1), u"B"_s, 8); // not yet
    prova.evento(u"CA"_s, u"RA"_s, {2012, 1, 1}, u"A"_s, 7);
    prova.evento(u"CA"_s, u"TR"_s, {2014, 1, 1}, u"A"_s, 7);
    const auto iscrizioni = Sezioni::iscrizioni(prova.sessione, Storia::di(prova.sessione, prova.membro));
    // QCOMPARE leaves the test when it fails, so element 0 is read only if there is one.
    QCOMPARE(iscrizioni.size(), size_t(1));
    QCOMPARE(iscrizioni[0].dal, QDate(2009, 9, 9));
    QVERIFY(!iscrizioni[0].attuale);
}

PROVA(TestSezioni)
#include "test_sections.moc"
