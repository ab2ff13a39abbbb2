/*
 * Drives the fee parameter editor as a user would, pressing boxes and typing into fields, then
 * checks the messages shown and the rows left in tb_quote and tb_quote_param. A test makes its own
 * RegistroQuote, puts in the sets or courts it needs and opens an Editore on that register. From
 * there it starts a new set with nuovo() or opens a saved one with ricerca(). Two tests take their
 * cases from a _data slot; the others follow one longer course, where later steps build on what
 * earlier ones saved.
 */
#include "fee_register.h"
#include "fees/generation/parameters/detail_rows.h"

using namespace Quote;

// Qt Test pairs a slot with the _data slot of the same name and runs it once per row, so the two
// names must change together.
class TestParametri : public QObject
{
    Q_OBJECT

private slots:
    void caselle_data();
    void caselle();
    void conferma_data();
    void conferma();
    void giaRegistrati();
    void righePerTribunale();
    void intervalliDiUnTribunale();
    void righeDellaSuppletiva();
    void cancella();
};

namespace {

// Opens the parameter form with the given class, C by default. With P the form hides the court box
// and treats birth and registration as alternatives.
struct Editore : Pilota
{
    explicit Editore(RegistroQuote &prova, const QString &classe = u"C"_s)
        : Pilota(prova.sessione, u"frmQuoteParametri", {.classe = classe})
    {
    }
    // Begins a set without the single fee: "ckNascita" presses a box, "txtQuota=10" types.
    void nuovo(const QString &passi)
    {
        // A failure here returns from nuovo() alone; the calling test goes on.
        QVERIFY(!visibile(u"quotanno")); // there is no set yet
        premi(u"cmdinserisci");
        // A new set starts with the single fee ticked, so this press releases it; a row that wants
        // the single fee presses ckQuota again.
        premi(u"ckQuota");
        // Steps run from left to right and are cut at blanks, so a typed value can't contain one.
        // An empty value, as in "quotanno=", empties the field, and a field named twice keeps the
        // later text.
        for (const QString &passo : passi.split(u' ', Qt::SkipEmptyParts))
            passo.contains(u'=') ? scrivi(passo.section(u'=', 0, 0), passo.section(u'=', 1)) : premi(passo);
    }
    void ricerca(int riga)
    {
        // Set up before the press, because the list opens during it and the row has to be chosen
        // then.
        quandoSiApre(u"frmQuoteRicerca", [riga](Pilota &elenco) { elenco.apriRiga(u"Grid1", riga); });
        premi(u"cmdricerca");
    }
};

void tribunali(RegistroQuote &prova)
{
    prova.db.eseguiTutti(u"REPLACE INTO tribunale (codice_trib, ds_tribunale) VALUES (3, 'TERZO'), (5, 'QUINTO')"_s);
}

} // namespace

void TestParametri::caselle_data()
{
    QTest::addColumn<QString>("classe");
    QTest::addColumn<QString>("premute");
    QTest::addColumn<QString>("spuntate");
    const auto caso = [](const char *classe, const char *premute, const char *spuntate) {
        QTest::addRow("%s %s", classe, premute)
            << QString::fromLatin1(classe) << QString::fromLatin1(premute) << QString::fromLatin1(spuntate);
    };
    // The two registration boxes exclude each other: the later one stays, and birth is kept beside
    // it.
    caso("C", "ckNascita ckIscrizione ckPrimaIscrizione", "ckNascita ckPrimaIscrizione");
    caso("C", "ckNascita ckIscrizione ckTribunale", "ckNascita ckTribunale");
    caso("C", "ckNascita ckIscrizione ckSezione", "ckNascita ckSezione");
    // Once the fund state is pressed, neither the earlier section nor birth survives to the end;
    // registration may stand beside it.
    caso("C", "ckSezione ckNascita ckStatoCassa ckIscrizione", "ckIscrizione ckStatoCassa");
    caso("C", "ckTribunale ckNascita ckCategoriaAnagrafica", "ckCategoriaAnagrafica");
    caso("C", "ckCategoriaAnagrafica ckNascita", "ckNascita");
    // Two presses of birth cancel out, and ckQuota brings back the single fee that nuovo() had
    // released.
    caso("C", "ckNascita ckNascita ckQuota", "ckQuota");
    // For class P the last of the two pressed wins, in either order.
    caso("P", "ckIscrizione ckNascita", "ckNascita");
    caso("P", "ckNascita ckIscrizione", "ckIscrizione");
}

void TestParametri::caselle()
{
    QFETCH(QString, classe);
    QFETCH(QString, premute);
    RegistroQuote prova(u"NEBROVA"_s);
    Editore editore(prova, classe);
    editore.nuovo(premute);
    QStringList spuntate;
    for (const QCheckBox *casella : editore.finestra()->findChildren<QCheckBox *>()) {
        // ckTutti concerns the registers and not the model, as the "one register" row of
        // conferma_data() shows, so it is left out.
        if (casella->isChecked() && casella->objectName() != u"ckTutti")
            spuntate << casella->objectName();
    }
    // findChildren() follows the widget tree; sorting makes the result match the alphabetical
    // lists in the rows.
    spuntate.sort();
    QTEST(spuntate.join(u' '), "spuntate");
    QCOMPARE(editore.visibile(u"fraAgevolazioni"), spuntate.contains(u"ckPrimaIscrizione"));
    QCOMPARE(editore.visibile(u"ckTribunale"), classe == u"C");
}

void TestParametri::conferma_data()
{
    QTest::addColumn<QString>("passi");
    QTest::addColumn<QString>("detto");
    QTest::addColumn<QString>("salvato");
    const QString registrati = u"Parametri per calcolo quote registrati"_s;
    // Rows append steps that override one field: with "mskPrimaIscrAl=2019" added, the years run
    // from 2020 back to 2019.
    const QString nuovi = u"ckNascita ckPrimaIscrizione txtTuttiQuota=200 mskDataRifNascita=01/01/1990 txtQuota=80 "
                          "mskPrimaIscrDal=2020 mskPrimaIscrAl=2100 "_s;
    const QString abilitati = u"ckIscrizAbilitazione txtTuttiQuota1=200 txtQuota1=90 "_s;
    // Without salvato a row expects tb_quote to stay empty: a refused set leaves nothing behind.
    const auto caso = [](const char *nome, const QString &passi, const QString &detto, const QString &salvato = {}) {
        QTest::newRow(nome) << passi << detto << salvato;
    };
    caso("nothing ticked", {}, u"Nessun parametro è stato selezionato!"_s);
    caso("no year", u"ckQuota quotanno="_s, u"Occorre inserire l'anno di riferimento!"_s);
    caso("no amount", u"ckQuota"_s, u"Occorre inserire l'importo della quota!"_s);
    // Amounts are stored in cents, so 120 becomes 12000. Releasing ckTutti gives fl_albo and
    // nr_albo 1, and SpinannoSu moves the year from 2026 to 2027.
    caso("single fee, one register", u"ckQuota txtQuotaUnica=120 txtQuotaRidotta=60 ckTutti SpinannoSu"_s, registrati,
         u"2027|1|1|12000|6000|0|0|0|0"_s);
    caso("years reversed", nuovi + u"mskPrimaIscrAl=2019"_s,
         u"L'intervallo degli anni di iscrizione\nnon è corretto!"_s);
    // 2100, typed in nuovi, is the last year accepted.
    caso("year too late", nuovi + u"mskSeniorPrimaIscrAl=2101"_s, u"Gli anni specificati non sono corretti!"_s);
    caso("no birth date", nuovi + u"mskDataRifNascita="_s, u"Occorre inserire la data di riferimento di nascita!"_s);
    caso("no years", nuovi + u"mskPrimaIscrAl="_s, u"Occorre inserire l'intervallo degli\nanni"_s);
    caso("seniors younger", nuovi + u"mskSeniorDataRifNascita=02/01/1990"_s,
         u"La data di riferimento nascita Senior"_s);
    caso("overlap", nuovi + u"mskSeniorPrimaIscrAl=2021"_s, u"Gli intervalli degli anni di iscrizione"_s);
    // Seniors may end in 2020, the year in which the new members begin; 2021 was refused above.
    caso("new members", nuovi + u"mskSeniorPrimaIscrDal=1900 mskSeniorPrimaIscrAl=2020"_s, registrati,
         u"2026|0|0|20000|0|8000|2020|1900|0"_s);
    caso("no year to compare", abilitati, u"Inserire l'anno di iscrizione di confronto!"_s);
    caso("no years between", abilitati + u"mskPrimaIscr=2020"_s, u"Inserire il parametro:\nMassimo numero di anni"_s);
    // Ten years bring up a question, which conferma() answers with No, so nothing is saved. Nine,
    // below, go through without it.
    caso("ten years, declined", abilitati + u"mskPrimaIscr=2020 mskAbilitazione=10"_s,
         u"Sei sicuro che i parametro:\nMassimo numero di 10 anni"_s);
    caso("qualification", abilitati + u"mskPrimaIscr=2020 mskAbilitazione=9"_s, registrati,
         u"2026|0|0|20000|9000|0|2020|0|9"_s);
}

void TestParametri::conferma()
{
    QFETCH(QString, passi);
    QFETCH(QString, detto);
    RegistroQuote prova;
    Editore editore(prova);
    editore.nuovo(passi);
    // The answer has to be ready before cmdConferma is pressed, since the question comes up during
    // that press.
    prova.dialogo.rispondi(Risposta::No);
    editore.premi(u"cmdConferma");
    // Only the beginning is compared, so a row may give just the first words of a long message.
    QCOMPARE(prova.detto().left(detto.size()), detto);
    QTEST(prova.righe(u"SELECT cd_anno, fl_albo, nr_albo, ip_quota_fissaEuro, ip_quota_ridottaEuro, ip_quota_gEuro, "
                      "anno_iscr_g_dal, anno_iscr_s_dal, diff_iscr_abil FROM tb_quote"_s),
          "salvato");
}

void TestParametri::giaRegistrati()
{
    RegistroQuote prova;
    prova.salva({.ambito = {2026}, .criteri = {.quotaUnica = true}, .importo = euro(70)});
    Editore editore(prova);
    // The saved set has another model, yet the year is taken: the model does not tell two sets
    // apart. The editor then shows the stored 70 euro.
    editore.nuovo(u"ckNascita"_s);
    editore.premi(u"cmdConferma");
    QCOMPARE(prova.detto(), u"Parametri già registrati!"_s);
    QCOMPARE(editore.testo(u"txtQuotaUnica"), u"70,00"_s);
    // The type does tell them apart, so the same year can hold P and S.
    editore.scegli(u"Tipo", u"Suppletivo");
    editore.premi(u"cmdConferma");
    QCOMPARE(prova.righe(u"SELECT tipo FROM tb_quote ORDER BY 1"_s), u"P S"_s);
}

void TestParametri::righePerTribunale()
{
    RegistroQuote prova;
    tribunali(prova);
    Editore editore(prova);
    // The set is confirmed before its first row is entered. That row lacks a court and is refused,
    // but the 150 typed for it is still there at the next Conferma0.
    editore.nuovo(u"quotanno=2024 ckTribunale cmdConferma txtImporto0=150 Conferma0"_s);
    QCOMPARE(prova.ultimoDetto(), u"Occorre specificare il tribunale!"_s);
    editore.scegli(u"combo1", u"TERZO");
    editore.premi(u"Conferma0");
    // The key contains bars itself; the last two values are dt_fine and the cents. A row without
    // dates holds 30/12/1899 in their place.
    QCOMPARE(prova.righe(u"SELECT chiave, dt_fine, ip_quotaEuro FROM tb_quote_param"_s),
             u"2024|0|0|0|0|0|P|0|0|30/12/1899|3||0|0|1899-12-30|15000"_s);
    QCOMPARE(editore.cella(u"GridCombo", 0, u"valore"), u"TERZO"_s);
    QCOMPARE(editore.testo(u"cmdAnnulla"), u"Termina"_s);
    editore.premi(u"cmdAnnulla");
    QVERIFY(!editore.attivo(u"Conferma0"));
}

void TestParametri::intervalliDiUnTribunale()
{
    RegistroQuote prova;
    tribunali(prova);
    const ParametriQuota parametri =
        prova.salva({.ambito = {2024}, .criteri = {.suddivisione = Suddivisione::Tribunale, .nascita = true}});
    QVERIFY(aggiungiRiga(prova.db, parametri, {u"3"_s, {1950, 1, 1}, {1989, 12, 31}, euro(200)}));
    Editore editore(prova);
    editore.ricerca(0);
    QCOMPARE(editore.colonna(u"Grid", u"dt_inizio"), {u"01/01/1950"_s});
    editore.premi(u"cmdmodifica");
    editore.scegli(u"combo1", u"QUINTO");
    // The interval grid follows the chosen court, and QUINTO has none yet.
    QCOMPARE(editore.righe(u"Grid"), 0);
    // Enters one interval with the Return key and gives back what was said; an empty text means it
    // was accepted.
    const auto aggiungi = [&](QStringView dal, QStringView al) {
        editore.scrivi(u"datadal", dal);
        editore.scrivi(u"dataal", al);
        editore.digita(u"txtImporto1", u"100");
        editore.tasto(Qt::Key_Return);
        return prova.detto();
    };
    QCOMPARE(aggiungi(u"01/01/1990", u"31/12/1989"), u"Le date non sono congruenti!"_s);
    QCOMPARE(aggiungi(u"01/01/1990", u"31/12/1999"), QString());
    // Refused because this court already has an interval from 01/01/1990.
    QCOMPARE(aggiungi(u"01/01/1990", u"31/12/2005"), u"Parametri già registrati!"_s);
    // The same interval as TERZO's is accepted, since intervals are kept per court.
    QCOMPARE(aggiungi(u"01/01/1950", u"31/12/1989"), QString());
    QCOMPARE(editore.colonna(u"GridCombo", u"valore"), QStringList({u"TERZO"_s, u"QUINTO"_s}));
    // Row 0 is the interval from 1950, though it was entered last. Deleting it must leave TERZO's
    // row of the same dates alone.
    editore.vaiA(u"Grid", 0);
    editore.premi(u"Cancella1");
    QCOMPARE(prova.righe(u"SELECT codice_trib, fl_nascita, dt_inizio FROM tb_quote_param ORDER BY 1"_s),
             u"3|1|1950-01-01 5|1|1990-01-01"_s);
}

// The other emission's rows count only while the set has none of its own; the editor says whose they are.
void TestParametri::righeDellaSuppletiva()
{
    RegistroQuote prova;
    tribunali(prova);
    ParametriQuota principale{.ambito = {2024}, .criteri = {.suddivisione = Suddivisione::Tribunale}};
    ParametriQuota suppletiva = principale;
    suppletiva.tipo = u"S"_s;
    prova.salva(principale);
    QVERIFY(aggiungiRiga(prova.db, principale, {u"3"_s, {}, {}, euro(100)}));
    QVERIFY(aggiungiRiga(prova.db, principale, {u"5"_s, {}, {}, euro(110)}));
    prova.salva(suppletiva);
    Editore editore(prova);
    // The supplementary set is the second in the list and has no rows, so the two shown are the
    // principal's.
    editore.ricerca(1);
    QCOMPARE(editore.colonna(u"GridCombo", u"tipo"), QStringList({u"Principale"_s, u"Principale"_s}));
    editore.premi(u"cmdmodifica");
    editore.vaiA(u"GridCombo", 0);
    // Borrowed rows can't be deleted from here, as that would change the principal set.
    QVERIFY(!editore.attivo(u"Cancella0"));
    // One row of its own is enough to hide both borrowed ones: 20 replaces 100 and 110.
    QVERIFY(aggiungiRiga(prova.db, suppletiva, {u"3"_s, {}, {}, euro(20)}));
    const auto importi = [&](const ParametriQuota &parametri) {
        QList<Euro> trovati;
        for (const RigaParametri &riga : leggiRighe(prova.db, parametri))
            trovati << riga.importo;
        return trovati;
    };
    QCOMPARE(importi(suppletiva), QList({euro(20)}));
    QCOMPARE(importi(principale), QList({euro(100), euro(110)}));
    // Deleting the supplementary set takes its own row away and leaves the principal's.
    QVERIFY(eliminaParametri(prova.db, suppletiva));
    QCOMPARE(importi(principale), QList({euro(100), euro(110)}));
    QVERIFY(!prova.db.esiste(u"SELECT 1 FROM tb_quote_param WHERE tipo = 'S'"_s));
}

void TestParametri::cancella()
{
    RegistroQuote prova;
    ParametriQuota parametri = prova.salva({.ambito = {2024}, .criteri = {.nascita = true}});
    QVERIFY(aggiungiRiga(prova.db, parametri, {{}, {1950, 1, 1}, {1989, 12, 31}, euro(200)}));
    parametri.tipo = u"S"_s;
    prova.salva(parametri);
    prova.db.eseguiTutti(u"INSERT INTO tb_quote_mora (cd_anno, nr_albo) VALUES (2024, 0), (2024, 0)"_s);
    // This due refers to the second tb_quote_mora row, which therefore has to outlive both
    // deletions; the first row goes.
    inserisci(prova.db, Dovuta{.cdMatr = 1, .anno = 2024, .mora = true, .idMora = 2});
    Editore editore(prova);
    const auto cancella = [&] {
        editore.ricerca(0);
        prova.dialogo.rispondi(Risposta::Si);
        editore.premi(u"cmdCancella");
        return prova.righe(u"SELECT (SELECT group_concat(tipo) FROM tb_quote), (SELECT COUNT(*) FROM tb_quote_param), "
                           "group_concat(id_quota) FROM tb_quote_mora"_s);
    };
    QCOMPARE(cancella(), u"S|0|2"_s);
    // With no set left group_concat() gives null, shown as an empty first value.
    QCOMPARE(cancella(), u"|0|2"_s);
    QVERIFY(!editore.attivo(u"cmdCancella"));
}

PROVA(TestParametri)
#include "test_parameters.moc"
