/*
 * Checks the window inforag and the 818 code that AltriDati proposes for a member. The window
 * tests follow one path: insert a member with chosen values, open the window, press cmdinserisci
 * to edit and cmdconferma to save, then read the record back from the database. Much of what they
 * guard is what a save must leave alone, such as values the window cannot show. The edition given
 * to Prova decides which professional fields exist and how the code is put together.
 */
#include "registers/members/record/other_data.h"
#include "registers/members/record/record.h"
#include "support/driver.h"
#include "support/test_main.h"
#include "support/test_register.h"

class TestAltriDati : public QObject
{
    Q_OBJECT

private slots:
    void codice818();
    void salvareSenzaCambiareLasciaTutto();
    void spunteDateECodiceDoppio();
    void datiDellaProfessione_data();
    void datiDellaProfessione();
    void psicoterapia();
};

namespace {

struct Prova : RegistroProva
{
    using RegistroProva::RegistroProva;

    // Adds a member with the given code. Each call makes a new one, always with the same name, so
    // tests tell them apart by the key returned.
    int con818(const QString &codice, const QVariantMap &altro = {})
    {
        QVariantMap valori{{u"legge818"_s, codice}};
        valori.insert(altro);
        return iscritto(u"ROSSI"_s, u"ANNA"_s, valori);
    }
    // The code that would be proposed now; the record is read again, and codes added since the
    // last call count.
    QString prossimo(int membro) { return AltriDati::prossimoCodice818(sessione, *SchedaIscritto::leggi(db, membro)); }
};

} // namespace

void TestAltriDati::codice818()
{
    Prova prova;
    const int primo = prova.con818({}, {{u"nr_collegio"_s, 123}});
    // Prefix, the member's number padded to five digits, a letter and a counter, which begins at 1
    // when no code exists.
    QCOMPARE(prova.prossimo(primo), u"BO00123P00001"_s);
    prova.con818(u"BO00007P00044"_s);
    prova.con818(u"PR00099"_s); // its only P is the province's
    // The counter goes on from the highest in the whole register, 44, and not from the member's
    // own number.
    QCOMPARE(prova.prossimo(primo), u"BO00123P00045"_s);
    // A number of six digits is kept whole, and a missing one below leaves its place empty without
    // zeros.
    QCOMPARE(prova.prossimo(prova.con818({}, {{u"nr_collegio"_s, 123456}})), u"BO123456P00045"_s);
    QCOMPARE(prova.prossimo(prova.con818({}, {{u"nr_collegio"_s, {}}})), u"BOP00045"_s);
    Prova ingegneri(u"FALCORIN"_s);
    // In this edition the number comes from nr_sezione.
    const int ingegnere = ingegneri.con818({}, {{u"nr_sezione"_s, 12}});
    QCOMPARE(ingegneri.prossimo(ingegnere), u"BO00012P00001"_s);
    // The second is read as 46 in spite of its blanks and small letters. The 99 follows a P and is
    // not counted beside the codes with I, so 47 comes next.
    for (const QString &codice : {u"BO00007I00044"_s, u"bo 8 i 46"_s, u"BO00009P00099"_s})
        ingegneri.con818(codice);
    QCOMPARE(ingegneri.prossimo(ingegnere), u"BO00012I00047"_s);
}

// Also values that the window can't show: a requirement and a title that its lists lack.
void TestAltriDati::salvareSenzaCambiareLasciaTutto()
{
    Prova prova;
    const int membro =
        prova.con818(u"BO00007P00044"_s, {{u"Requisiti818"_s, u"ART. 99"_s},
                                          {u"dt_delibera818"_s, QDate(2015, 1, 2)},
                                          {u"cd_titolo"_s, 999},
                                          {u"dt_abil_legge81/08"_s, QDate(2016, 3, 4)}, // both without their tick
                                          {u"nr_certificatore_energetico"_s, 12},
                                          {u"fl_legge81/08_CS"_s, 1}});
    // The complete row, so that a column lost by the save shows up whichever it is. fl_web is
    // blanked and may change.
    const auto riga = [&] {
        QVariantList valori;
        const Record letto = *SchedaIscritto::leggi(prova.db, membro);
        for (const QString &colonna : letto.colonne().nomi())
            valori << (colonna == u"fl_web" ? QVariant() : letto.valore(colonna));
        return valori;
    };
    // Taken before the window opens, so opening and editing are covered as well.
    const QVariantList prima = riga();
    Pilota finestra(prova.sessione, u"inforag", {.cdMatr = membro});
    finestra.premi(u"cmdinserisci");
    QCOMPARE(prova.dialogo.detti(), QStringList{u"Attenzione, requisito 818 non trovato (ART. 99)"_s});
    prova.dialogo.rispondi(Risposta::Si); // save without a requirement
    prova.dialogo.rispondi(Risposta::No); // nothing to tell the Ministry
    finestra.premi(u"cmdconferma");
    // The third message, after the two questions answered above.
    QCOMPARE(prova.dialogo.detti().value(2), u"Operazione correttamente eseguita!"_s);
    QCOMPARE(riga(), prima);
}

void TestAltriDati::spunteDateECodiceDoppio()
{
    Prova prova;
    prova.con818(u"BO00001P00001"_s);
    // The first flag depends on by others: it has a date and a second flag, RSPP, which react
    // differently when it is unticked.
    const int membro = prova.con818({}, {{u"fl_legge81/08"_s, 1},
                                         {u"dt_abil_legge81/08"_s, QDate(2015, 1, 2)},
                                         {u"fl_legge81/08_RSPP"_s, 1},
                                         {u"dt_delibera818"_s, QDate(2015, 1, 2)}});
    Pilota finestra(prova.sessione, u"inforag", {.cdMatr = membro});
    finestra.premi(u"cmdinserisci");
    finestra.spunta(u"chkLegge8108", false);
    // Unticking only turns the dependent box off. Its own value stays stored, as checked at the
    // end, while the date is cleared.
    QVERIFY(!finestra.attivo(u"chkLegge8108RSPP"));
    finestra.scrivi(u"mskLegge818", u"BO00001P00001"); // somebody else's
    finestra.scegli(u"cmbRequisiti818", finestra.voci(u"cmbRequisiti818")[3]);
    finestra.scrivi(u"mskDataDomanda818", u"31/02/2020");
    const auto conferma = [&] { finestra.premi(u"cmdconferma"); };
    QCOMPARE(prova.dialogo.detti().size(), 1); // on leaving the box, and again on confirming
    conferma();
    QCOMPARE(prova.dialogo.detti(), QStringList{u"Data non valida !\nCampo: Data Domanda"_s});
    finestra.scrivi(u"mskDataDomanda818", {});
    prova.dialogo.rispondi(Risposta::Si);
    conferma();
    // The code belongs to another member, so the save stops. The box gets a free one, with the
    // counter raised from 1 to 2, and the user has to confirm once more.
    QVERIFY(prova.dialogo.detti().last().contains(u"appartiene già a un altro iscritto"_s));
    QCOMPARE(finestra.testo(u"mskLegge818"), u"BO00102P00002"_s);
    const QString note = u"O'Brien \"50%\" _[<b>\n"_s.repeated(30); // whatever is typed is only text
    finestra.scrivi(u"txtnote", note);
    prova.dialogo.rispondi(Risposta::Si);
    conferma();
    const Record letto = *SchedaIscritto::leggi(prova.db, membro);
    QCOMPARE(letto.testo(u"legge818"), u"BO00102P00002"_s);
    // The changed code is stamped with the dialog's own today, not the system date, so the test
    // does not depend on the day it runs.
    QCOMPARE(letto.data(u"dt_modifica818"), prova.dialogo.oggi());
    QCOMPARE(letto.testo(u"ds_note"), note);
    QVERIFY(letto.nullo(u"dt_abil_legge81/08"));
    QVERIFY(letto.vero(u"fl_legge81/08_RSPP"));

    prova.dialogo.detti();
    finestra.premi(u"cmdinserisci");
    finestra.premi(u"cmdcancella");
    conferma();
    // After clearing, no question is asked: with the code gone, there is only the final message.
    QCOMPARE(prova.dialogo.detti(), QStringList{u"Operazione correttamente eseguita!"_s});
    const Record vuoto = *SchedaIscritto::leggi(prova.db, membro);
    QVERIFY(vuoto.nullo(u"legge818") && vuoto.nullo(u"ds_note"));
    QVERIFY(vuoto.vero(u"fl_legge81/08_RSPP"));
}

void TestAltriDati::datiDellaProfessione_data()
{
    // The tag of each row is the edition itself, which the test reads back to build its register.
    // The column names are parted by blanks.
    QTest::addColumn<QString>("colonne");
    const QString revisore = u"fl_revisore_conta nr_iscr_rev dt_decreto_rev nr_gazzetta_rev dt_gazzetta_rev"_s;
    const auto caso = [](const char *edizione, const QString &colonne) { QTest::newRow(edizione) << colonne; };
    caso("COLLEGIO", revisore);
    caso("KELVANTO", revisore);
    caso("MERIDANT", revisore);
    caso("DORVALIS", revisore + u" fl_perito_tribunale fl_gestore_crisi"_s);
    caso("SOLVARIS", u"fl_perito_tribunale collaud_opere fl_prof_tempo_pieno"_s);
    caso("FALCORIN", u"collaud_opere fl_prof_tempo_pieno perito_penale"_s);
    caso("LUMERADO", u"fl_perito_tribunale"_s);
    caso("CARVENTI", u"fl_perito_tribunale"_s);
    caso("GALDRONE", u"fl_perito_tribunale"_s);
    caso("NEBROVA", u"cd_categoria"_s);
    caso("TESSAVORNE", {});
}

// Each can be entered and is stored, and there are no others.
void TestAltriDati::datiDellaProfessione()
{
    QFETCH(QString, colonne);
    Prova prova(QString::fromLatin1(QTest::currentDataTag()));
    const int membro = prova.con818({});
    Pilota finestra(prova.sessione, u"inforag", {.cdMatr = membro});
    const auto *schede = finestra.finestra()->findChild<QTabWidget *>();
    // Three tabs are common to all; the one for professional data is added, in third place, only
    // when the edition has such columns.
    QCOMPARE(schede->count(), colonne.isEmpty() ? 3 : 4);
    if (colonne.isEmpty())
        return;
    QCOMPARE(schede->tabText(2), u"Dati della professione"_s);
    finestra.premi(u"cmdinserisci");
    const QStringList scritte = colonne.split(u' ');
    // The start of the column's name tells what to enter: a date for dt_, a number for nr_, a
    // choice for cd_categoria and a tick for the rest. The boxes are found by column name, so a
    // new column of another kind needs its own branch.
    for (const QString &colonna : scritte) {
        if (colonna == u"cd_categoria")
            finestra.scegli(colonna, u"Pubblicisti Pensionati");
        else if (colonna.startsWith(u"dt_"))
            finestra.scrivi(colonna, u"12/04/1995");
        else if (colonna.startsWith(u"nr_"))
            finestra.scrivi(colonna, u"31");
        else
            finestra.spunta(colonna);
    }
    finestra.premi(u"cmdconferma");
    const Record letto = *SchedaIscritto::leggi(prova.db, membro);
    // A "0" counts as not stored, since it is what a box without a tick would leave.
    for (const QString &colonna : scritte)
        QVERIFY2(!letto.testo(colonna).isEmpty() && letto.testo(colonna) != u"0", qPrintable(colonna));
    // As many boxes on the tab as columns expected: this is what catches a field that the edition
    // should not have.
    QCOMPARE(schede->widget(2)->findChildren<QCheckBox *>().size()
                 + schede->widget(2)->findChildren<QComboBox *>().size()
                 + schede->widget(2)->findChildren<QLineEdit *>().size(),
             scritte.size());
}

// The date of an article that no longer applies goes with it.
void TestAltriDati::psicoterapia()
{
    Prova prova(u"ZORVANTE"_s);
    // Value 1 goes with dt_annotazione and value 2 with dt_annotazione_art35; only the date of the
    // chosen article can be typed.
    const int membro = prova.con818({}, {{u"fl_psicoterapia"_s, 1}, {u"dt_annotazione"_s, QDate(2001, 2, 3)}});
    Pilota finestra(prova.sessione, u"inforag", {.cdMatr = membro});
    finestra.premi(u"cmdinserisci");
    QVERIFY(!finestra.attivo(u"dt_annotazione_art35"));
    finestra.scegli(u"fl_psicoterapia", u"Art. 35 L.56/89");
    QVERIFY(!finestra.attivo(u"dt_annotazione"));
    finestra.scrivi(u"dt_annotazione_art35", u"04/03/2002");
    finestra.premi(u"cmdconferma");
    const Record letto = *SchedaIscritto::leggi(prova.db, membro);
    QCOMPARE(letto.intero(u"fl_psicoterapia"), 2);
    QVERIFY(letto.nullo(u"dt_annotazione"));
    QCOMPARE(letto.data(u"dt_annotazione_art35"), QDate(2002, 3, 4));
}

PROVA(TestAltriDati)
#include "test_other_data.moc"
