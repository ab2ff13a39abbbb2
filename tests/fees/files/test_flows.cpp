/*
 * Follows a payment file from reading to recording. elabora writes the text to disk, reads it into
 * rows and builds a Flusso, which matches them with the open dues and leaves the result in
 * tmpFlusso. Rows that do not fit get an error code, applica settles them with a chosen solution,
 * and registraFlusso writes the payments and returns the names of payers whose accounts have
 * changed meanwhile. Some tests take the same path through the window, with the user's answers
 * queued beforehand. Expected ids and due numbers depend on the order in which rows and dues are
 * created.
 */
#include "fees/common/tying.h"
#include "fees/files/file_register.h"
#include "fees/files/flows/flow_reader.h"
#include "fees/files/flows/flow_recording.h"
#include "platform/sheets/sheet_reader.h"
#include "support/impatient_user.h"

using namespace Quote;

namespace {

// "anna" stands for the first member's tax code.
QByteArray csv(const QString &righe)
{
    // The replacement is case-sensitive, so a name such as d'amico Anna stays as it is. The rows
    // go under a heading that the reader has to skip.
    return QString(u"intestazione\r\n"_s + righe).replace(u"anna"_s, u"DMCNNA80A41A944X"_s).toUtf8();
}

// The caller may drop the Flusso at once: tmpFlusso keeps the rows for the queries that follow.
Flusso elabora(RegistroFile &prova, const QString &righe, const OpzioniFlusso &opzioni = {},
               const QString &nome = u"flusso.csv"_s)
{
    return {prova.sessione, opzioni, leggiFlusso(prova.sessione, opzioni.tracciato, prova.file(nome, csv(righe)))};
}

// A refusal gives its text and a run without one gives accettato, so a refusal that fails to come
// shows up in the comparison. Other exceptions pass through.
QString rifiuto(const std::function<void()> &azione)
try {
    azione();
    return u"accettato"_s;
} catch (const Rifiuto &rifiuto) {
    return rifiuto.testo;
}

} // namespace

class TestFlussi : public QObject
{
    Q_OBJECT

private slots:
    void interessiDallaFinestra();
    void abbinamento_data();
    void abbinamento();
    void soluzioni_data();
    void soluzioni();
    void aTutteLeSeguenti();
    void anagraficaAMano();
    void f24();
    void esclusoLaPrimaVolta();
    void esclusoDiDueUguali();
    void praticanteEIscritta();
    void poste();
    void codifiche();
    void senzaIntestazione();
    void celleTraVirgolette();
    void fileRifiutati();
    void unaVoltaSola();
    void contoCambiato();
    void dueSullaStessaQuota();
    void conAnticipo();
    void fermatoERipreso();
};

// The due is 230 and the file brings 250: error 4 for the 20 in excess, which end up in a second
// due of their own.
void TestFlussi::interessiDallaFinestra()
{
    RegistroFile prova;
    prova.deve(1, 2026, 230);
    Pilota finestra(prova.sessione, u"frmQuoteRecuperoExt");
    // The fields are tax code, name, year, payment day, amount, credit day and flow code. The last
    // one has characters that matter in a path, and must come out unchanged in the Causale.
    prova.dialogo.scrivi(prova.file(u"flusso.csv"_s, csv(u"anna;;2026;10/02/2026;250,00;;../F:1\r\n"_s)));
    finestra.premi(u"cmdCerca");
    finestra.premi(u"cmdElabora");
    QCOMPARE(prova.dialogo.detti().last(), u"Occorre indicare il tipo di tracciato da elaborare!"_s);
    finestra.scegli(u"cmbTracciato", finestra.voci(u"cmbTracciato").last());
    finestra.premi(u"cmdElabora");
    QCOMPARE(finestra.colonna(u"dbgErrati", u"CodErrore"), {u"4"_s});
    QCOMPARE(finestra.testo(u"txtImportoErrati"), u"€ 250,00"_s);
    // A row in error keeps the update locked until a solution moves it among the good ones.
    QVERIFY(!finestra.attivo(u"cmdAggiorna"));
    finestra.scegli(u"cmbSoluzione", u"Aggiungi interessi/sanzioni per la parte eccedente");
    finestra.premi(u"cmdConferma");
    QCOMPARE(finestra.colonna(u"dbgOK", u"Mora"), {u"20,00"_s});
    // Nothing is recorded yet, so closing asks first, and a no leaves the window open.
    prova.dialogo.rispondi(Risposta::No);
    finestra.chiudi();
    QVERIFY(finestra.aperta());

    // Answers and file name are queued before the press, because the window asks for them while
    // cmdAggiorna runs.
    for (const Risposta risposta : {Risposta::Si, Risposta::Si, Risposta::Si})
        prova.dialogo.rispondi(risposta);
    prova.dialogo.scrivi(prova.percorso(u"elenco.xls"_s));
    finestra.premi(u"cmdAggiorna");
    QVERIFY(prova.dialogo.finito());
    QCOMPARE(prova.dovute(), u"4|23000 4|2000"_s);
    QCOMPARE(
        prova.righe(u"SELECT ip_quotaEuro, fl_m, cd_tip_versamento, Causale FROM quote_dovute WHERE progressivo = 2"_s),
        u"2000|1|C1|Interessi e sanzioni su riscossione quota 2026"_s);
    // The 25000 cents are split into 23000 on the old due and 2000 on the new one. One row of the
    // file thus makes two payments, which is what dbgFlussi counts.
    QCOMPARE(prova.versamenti(), u"C1|2026|1|23000 C1|2026|2|2000"_s);
    QCOMPARE(prova.righe(u"SELECT DISTINCT Causale FROM quote_pagate"_s), u"Riscossione flusso ../F:1 di € 250,00"_s);
    const Foglio foglio = Foglio::leggi(prova.percorso(u"elenco.xls"_s));
    QCOMPARE(foglio.testo(0, foglio.colonna(u"Anagrafica")), u"D'AMICO ANNA"_s);
    QCOMPARE(finestra.colonna(u"dbgFlussi", u"Conta"), {u"2"_s});
    QVERIFY(!finestra.attivo(u"cmdAggiorna"));
}

void TestFlussi::abbinamento_data()
{
    QTest::addColumn<QString>("righe");
    QTest::addColumn<QString>("attese"); // Id, error, excluded, cents paid, open, in excess
    const auto caso = [](const char *nome, const QString &righe, const QString &attese) {
        QTest::newRow(nome) << righe << attese;
    };
    const auto anna = [](QStringView anno, QStringView importo, QStringView accredito = {}) {
        return u"anna;d'amico Anna;%1;10/02/2026;%2;%3\n"_s.arg(anno, importo, accredito);
    };
    caso("exact", anna(u"2026", u"100"), u"1|0|0|10000|10000|0"_s);
    caso("a cent less", anna(u"2026", u"99,99"), u"1|6|0|9999|10000|0"_s);
    // A due already paid leaves 0 open and the whole 10 in excess. Where there is no due at all,
    // as in the next case, both columns are empty instead.
    caso("paid already", anna(u"2024", u"10"), u"1|3|0|1000|0|1000"_s);
    caso("no due", anna(u"2020", u"10"), u"1|2|0|1000||"_s);
    // Without a year the payment is set against all her open dues: 50 of 2025 plus 100 of 2026.
    caso("every year", anna(u"", u"150"), u"1|0|0|15000|15000|0"_s);
    caso("nobody", u"XXXXXX70A01A944Y;X;2026;10/02/2026;1"_s, u"1|1|0|100||"_s);
    caso("another name", u"anna;ROSSI;2026;10/02/2026;100"_s, u"1|7|0|10000||"_s);
    caso("the same key in other classes",
         u"trcccc99a01a944z;TIROCINANTE C;2026;10/02/2026;7\n01234567890;DITTA;2026;10/02/2026;9"_s,
         u"1|0|0|700|700|0 2|0|0|900|900|0"_s);
    // The two rows share payer, year and credit day and are joined: the first is excluded with
    // amount 0, the last carries 60 + 40.
    caso("grouped", anna(u"2026", u"60", u"11/02/2026") + anna(u"2026", u"40", u"11/02/2026"),
         u"1|6|1|0|10000|0 2|0|0|10000|10000|0"_s);
    // Without a credit day the rows stay apart: the first takes the due, the second finds 0 open
    // and is all in excess.
    caso("twice, without a day of credit", anna(u"2026", u"100") + anna(u"2026", u"100"),
         u"1|0|0|10000|10000|0 2|5|0|10000|0|10000"_s);
    caso("below zero", anna(u"2026", u"100") + anna(u"2026", u"-10"), u"1|0|0|10000|10000|0 2|9|0|-1000|0|0"_s);
    // The 30 is read first, as Id 1, but the 100 fits the due exactly and takes it. The 30 comes
    // back after it as Id 3, with nothing open and all of it in excess.
    caso("the better one takes the due", anna(u"2026", u"30") + anna(u"2026", u"100"),
         u"2|0|0|10000|10000|0 3|5|0|3000|0|3000"_s);
}

void TestFlussi::abbinamento()
{
    QFETCH(QString, righe);
    QFETCH(QString, attese);
    RegistroFile prova;
    // The data rows count on these dues: 10 of 2024 already paid, 50 and 100 still open, and one
    // each for the trainee and the company, who share key 1.
    prova.paga(prova.deve(1, 2024, 10), 10);
    prova.deve(1, 2025, 50);
    prova.deve(1, 2026, 100);
    prova.deve(1, 2026, 7, u"P"_s);
    prova.deve(1, 2026, 9, u"A"_s);
    elabora(prova, righe, {.controllaNomi = true, .raggruppa = true});
    QCOMPARE(prova.righe(u"SELECT Id, CodErrore, FlEscludi, Importo, DaRiscuotere, Differenza FROM tmpFlusso"_s),
             attese);
}

void TestFlussi::soluzioni_data()
{
    QTest::addColumn<QString>("pagamento"); // year and amount
    QTest::addColumn<Soluzione>("soluzione");
    QTest::addColumn<QString>("attesi"); // year, due, euro, receipt
    const auto caso = [](const char *nome, const QString &pagamento, Soluzione soluzione, const QString &attesi) {
        QTest::newRow(nome) << pagamento << soluzione << attesi;
    };
    using enum Soluzione;
    // Receipts start at 41 because the payment already stored has 40. The 150 covers the 50 of
    // 2025 and the 100 of 2026, and each of the two years gets its own number.
    caso("earlier years", u"2026 150"_s, PeriodiPrecedenti, u"2025|1|50|41 2026|2|100|42"_s);
    caso("later years", u"2025 150"_s, PeriodiSuccessivi, u"2025|1|50|41 2026|2|100|42"_s);
    // The 10 above the due goes to the year of payment, 2026, where it lands on the open due 2.
    caso("credit", u"2025 60"_s, Accetta, u"2025|1|50|41 2026|2|10|42"_s);
    caso("all a credit", u"2020 60"_s, Accetta, u"2026|2|60|41"_s);
    caso("part payment", u"2026 60"_s, Accetta, u"2026|2|60|41"_s);
    // The text starts with its blank, so the year field before the date stays empty.
    caso("the last year", u" 100"_s, SoloUltimoAnno, u"2026|2|100|41"_s);
    // Interest creates a new due, number 4 after the three that soluzioni sets up. Both payments
    // are of 2025 and share receipt 41. In the next case 2020 has no due, and the new one is put
    // in 2026.
    caso("interest, kept in the due's year", u"2025 60"_s, Interessi, u"2025|1|50|41 2025|4|10|41"_s);
    caso("all interest", u"2020 60"_s, Interessi, u"2026|4|60|41"_s);
    caso("excluded", u"2025 60"_s, Escludi, {});
}

void TestFlussi::soluzioni()
{
    QFETCH(QString, pagamento);
    QFETCH(Soluzione, soluzione);
    QFETCH(QString, attesi);
    RegistroFile prova;
    prova.deve(1, 2025, 50);
    prova.deve(1, 2026, 100);
    // This payment of another member carries receipt 40, from which the numbering goes on.
    prova.paga(prova.deve(2, 2019, 1), 1);
    prova.db.esegui(u"UPDATE quote_pagate SET nr_ricevuta = 40"_s);
    // The blank in pagamento is where the date goes: "2025 60" becomes "2025;10/02/2026;60".
    Flusso flusso = elabora(prova, u"anna;;"_s + pagamento.replace(u' ', u";10/02/2026;"_s));
    flusso.applica(1, soluzione, false);
    prova.dialogo.rispondi(Risposta::No);
    QCOMPARE(registraFlusso(prova.sessione, flusso), QStringList());
    QCOMPARE(prova.righe(u"SELECT cd_ann_comp, link_dovuto, ip_versatoEuro / 100, nr_ricevuta FROM quote_pagate "
                         "WHERE cd_matr = 1 ORDER BY progressivo"_s),
             attesi);
}

void TestFlussi::aTutteLeSeguenti()
{
    RegistroFile prova;
    prova.deve(1, 2025, 50);
    prova.deve(1, 2026, 50);
    prova.deve(2, 2026, 50);
    Flusso flusso = elabora(prova, u"anna;;2025;1/2/2026;1\nanna;;2026;1/2/2026;2\nanna;;2020;1/2/2026;3\n"
                                   "BNCGUO70A01A944Y;;2026;1/2/2026;4"_s);
    // From row 2 on, the rows with its same error 6 go to the end under new ids: 2 becomes 5 and 4
    // becomes 6. Row 1 comes before the chosen one and row 3 has error 2, so both stay as they
    // are.
    flusso.applica(2, Soluzione::Posponi, true);
    QCOMPARE(prova.righe(u"SELECT Id, CodErrore, Importo FROM tmpFlusso"_s), u"1|6|100 3|2|300 5|6|200 6|6|400"_s);
    // Accepting from row 1 on clears error 6 in rows 1, 5 and 6, but not the error 2 of row 3.
    flusso.applica(1, Soluzione::Accetta, true);
    QCOMPARE(prova.righe(u"SELECT CodErrore FROM tmpFlusso"_s), u"0 2 0 0"_s);
}

void TestFlussi::anagraficaAMano()
{
    RegistroFile prova;
    prova.deve(1, 2026, 100);
    prova.deve(1, 2026, 9, u"A"_s);
    Pilota finestra(prova.sessione, u"frmQuoteRecuperoExt");
    prova.dialogo.scrivi(prova.file(u"flusso.csv"_s, csv(u"anna;;2026;1/2/2026;100\n99999999999;;2026;1/2/2026;9"_s)));
    finestra.premi(u"cmdCerca");
    finestra.scegli(u"cmbTracciato", finestra.voci(u"cmbTracciato").last());
    finestra.premi(u"cmdElabora");
    // Each of the three classes opens a search window of its own. No handler is given here, so
    // nobody is picked and the row must keep error 1.
    for (const auto &[classe, scelta] : {std::pair{finestra.testo(u"cmbClasse"), u"frm00"},
                                         {u"Praticante"_s, u"RicPrat"},
                                         {u"Società tra professionisti"_s, u"frmAssociati"}}) {
        finestra.scegli(u"cmbClasse", classe);
        finestra.quandoSiApre(scelta);
        finestra.premi(u"cmdAnagrafica");
        QCOMPARE(finestra.colonna(u"dbgErrati", u"CodErrore"), {u"1"_s}); // he gave up
    }
    // cmbClasse is still on the companies from the last round, so the button opens frmAssociati
    // again. The handler empties the filter, searches, and picks the first company found by
    // opening its row.
    finestra.quandoSiApre(u"frmAssociati", [](Pilota &societa) {
        societa.premi(u"cmdSvuotaFiltro");
        societa.premi(u"cmdCerca");
        societa.apriRiga(u"dbgRicerca", 0);
    });
    finestra.premi(u"cmdAnagrafica");
    QCOMPARE(finestra.colonna(u"dbgOK", u"CognomeNomeAlbo"), QStringList({u"D'AMICO ANNA"_s, u"DITTA"_s}));

    Flusso flusso = elabora(prova, u"anna;;2026;1/2/2026;100\n99999999999;;2026;1/2/2026;9"_s);
    // The first member is already the payer of row 1; giving her row 2 as well is refused.
    CONTIENE(rifiuto([&] { flusso.assegna(2, *CaricaAnagraficaScelta(prova.db, {u"C"_s, 1})); }), u"già associata");
}

void TestFlussi::f24()
{
    RegistroFile prova;
    prova.deve(1, 2026, 100);
    // 2026.Dettagli.csv gets its credit day from this companion file: 20/02/2026 is what is
    // recorded, not the 12/02/2026 in its own rows.
    prova.file(u"2026.Accrediti.csv"_s, csv(u";;;;;20/02/2026"_s));
    // The amount is the difference of the last two columns, 110 - 10 = 100. The flow code is 60
    // characters long, and SUBSTR below compares just the start of the Causale.
    const QString riga =
        QString(60, u'F') + u";E000;anna;D'AMICO;ANNA;%1;12/02/2026;%2;01/2026;12/2026;110,00;10,00\n"_s;
    // Of these three rows only the first makes a payment; the one without a payment day and the
    // one with XXXX make none.
    const QString righe = riga.arg(u"10/02/2026", u"7") + riga.arg(u"", u"7") + riga.arg(u"10/02/2026", u"XXXX");
    // Without the 110,00 only the 10,00 to deduct is left, so the amount falls below zero.
    const QString storno = riga.arg(u"10/02/2026", u"7").remove(u"110,00"_s);
    QCOMPARE(elabora(prova, storno, {TracciatoFlusso::F24}).righe().at(1).CodErrore, ErroreFlusso::ImportoNegativo);
    const auto leggi = [&] { return elabora(prova, righe, {TracciatoFlusso::F24, true}, u"2026.Dettagli.csv"_s); };
    Flusso flusso = leggi();
    QCOMPARE(registraFlusso(prova.sessione, flusso), QStringList());
    QCOMPARE(
        prova.righe(u"SELECT dt_versamento, dt_accredito, data_pagamento, ip_versatoEuro, SUBSTR(p.Causale, 1, 12) "
                    "FROM quote_pagate p, quote_dovute"_s),
        u"2026-02-10|2026-02-20|2026-02-10|10000|Delega F24 F"_s);

    // The flow is recorded by now, so reading it again asks first. A no ends in a refusal with
    // empty text; a yes reads on and marks the row as already processed.
    prova.dialogo.rispondi(Risposta::No);
    QCOMPARE(rifiuto(leggi), QString());
    QCOMPARE(prova.dialogo.detti(),
             {u"Esistono già 1 riscossioni elaborate per questo flusso. Vuoi continuare comunque?"_s});
    prova.dialogo.rispondi(Risposta::Si);
    QCOMPARE(leggi().righe().at(1).CodErrore, ErroreFlusso::GiaElaborato);
}

// One of her two payments was left out at first, and is put right now.
void TestFlussi::esclusoLaPrimaVolta()
{
    RegistroFile prova;
    prova.deve(1, 2025, 60);
    prova.deve(1, 2026, 100);
    const QString riga = u"F1;E000;anna;D'AMICO;ANNA;10/02/2026;12/02/2026;7;01/%1;12/%1;%2;\n"_s;
    const auto leggi = [&] {
        return elabora(prova, riga.arg(u"2025", u"70,00") + riga.arg(u"2026", u"100,00"), {TracciatoFlusso::F24});
    };
    Flusso flusso = leggi();
    flusso.applica(1, Soluzione::Escludi, false);
    QCOMPARE(registraFlusso(prova.sessione, flusso), QStringList());
    prova.dialogo.rispondi(Risposta::Si);
    Flusso ancora = leggi();
    // Row 1 brings 70 against the 60 due for 2025 and is in error as before, while row 2 is
    // recognised as recorded.
    QCOMPARE(ancora.righe().at(1).CodErrore, ErroreFlusso::QuotaInsufficiente);
    QCOMPARE(ancora.righe().at(2).CodErrore, ErroreFlusso::GiaElaborato);
    ancora.applica(1, Soluzione::Accetta, false);
    ancora.applica(2, Soluzione::Escludi, false);
    QCOMPARE(registraFlusso(prova.sessione, ancora), QStringList());
    // The 70 is split into 60 for 2025 and 10 for 2026, which with the 100 of the first run makes
    // 110.
    QCOMPARE(prova.righe(u"SELECT cd_ann_comp, SUM(ip_versatoEuro) FROM quote_pagate GROUP BY 1"_s),
             u"2025|6000 2026|11000"_s);
}

// Both are of one amount: which one it was is told by its year.
void TestFlussi::esclusoDiDueUguali()
{
    RegistroFile prova;
    prova.deve(1, 2025, 60);
    prova.deve(1, 2026, 100);
    const QString riga = u"F1;E000;anna;D'AMICO;ANNA;10/02/2026;12/02/2026;7;01/%1;12/%1;100,00;\n"_s;
    const auto leggi = [&] { return elabora(prova, riga.arg(2025) + riga.arg(2026), {TracciatoFlusso::F24}); };
    Flusso flusso = leggi();
    flusso.applica(1, Soluzione::Escludi, false);
    QCOMPARE(registraFlusso(prova.sessione, flusso), QStringList());
    prova.dialogo.rispondi(Risposta::Si);
    const Flusso ancora = leggi();
    // The row left out before is judged afresh: 100 against the 60 due for 2025.
    QCOMPARE(ancora.righe().at(1).CodErrore, ErroreFlusso::QuotaInsufficiente);
    QCOMPARE(ancora.righe().at(2).CodErrore, ErroreFlusso::GiaElaborato);
}

// The trainee has applied for the register, where she has a record too.
void TestFlussi::praticanteEIscritta()
{
    RegistroFile prova;
    prova.db.esegui(u"UPDATE praticante SET cd_fiscale = 'DMCNNA80A41A944X'"_s);
    prova.deve(1, 2026, 70, u"P"_s);
    prova.deve(1, 2027, 90);
    elabora(prova, u"anna;;2026;10/02/2026;70\nanna;;2027;10/02/2027;90\nanna;;2020;10/02/2020;5"_s);
    // One tax code fits two records, and the due of the year decides: trainee for 2026, register
    // for 2027. For 2020 neither class has a due, and the register is taken.
    QCOMPARE(prova.righe(u"SELECT Classe, CodErrore FROM tmpFlusso"_s), u"P|0 C|0 C|2"_s);

    // Now both classes have a due of 2026, but the register's one is paid, so the open one of the
    // trainee still wins.
    prova.paga(prova.deve(1, 2026, 200), 200); // registered in the year in which she still owes as a trainee
    elabora(prova, u"anna;;2026;10/02/2026;70"_s);
    QCOMPARE(prova.righe(u"SELECT Classe, CodErrore FROM tmpFlusso"_s), u"P|0"_s);
}

void TestFlussi::poste()
{
    RegistroFile prova(u"FALCORIN"_s, u"QZA-14"_s);
    prova.deve(2, 2025, 100);
    prova.db.esegui(u"UPDATE ragioniere SET Nr_SezioneB = 77, cd_stato_attuale = 'SO' WHERE cd_matr = 2"_s);
    // Amounts are in cents in this layout: 10000 meets the due of 100 euros. The payer is found by
    // the 77 in the last field, stored in Nr_SezioneB; 78 finds nobody and gives error 1. The flow
    // code is built from the credit day and stays empty where that is missing.
    elabora(prova, u"10/02/2026;;;10000;11/02/2026;0000000000772026\n10/02/2026;;;500;;0000000000782026"_s,
            {TracciatoFlusso::Personalizzato});
    QCOMPARE(prova.righe(u"SELECT CodFlusso, CdMatr, CodErrore, StatoAttuale FROM tmpFlusso"_s),
             u"Poste-2026-02-11|2|0|*** SOSPESO *** ||1|"_s);
}

void TestFlussi::codifiche()
{
    RegistroFile prova;
    // The accented name tells whether the encoding was recognised, and the line of bare separators
    // must not count as a row.
    const QString testo = u"CodFlusso\r\nBNCGUO70A01A944Y;BIANCÒ UGO;2026;10/02/2026;1.000,50\r\n;;;\r\n"_s;
    // The same text in ANSI, in UTF-8, in UTF-8 with a byte order mark, and with lone carriage
    // returns as line ends.
    for (const QByteArray &contenuto : {inAnsi(testo), testo.toUtf8(), QByteArray("\xef\xbb\xbf" + testo.toUtf8()),
                                        testo.toUtf8().replace("\r\n", "\r")}) {
        const QString percorso = prova.file(u"flusso.csv"_s, contenuto);
        QVERIFY(VerificaFileF24(percorso));
        const std::vector<RigaFlusso> lette = leggiFlusso(prova.sessione, TracciatoFlusso::Generico, percorso);
        QCOMPARE(lette.size(), 1);
        QCOMPARE(lette[0].CognomeNome, u"BIANCÒ UGO"_s);
        QCOMPARE(lette[0].Importo, Euro::daCentesimi(100050));
        // The row brings no flow code, so one is made from the time of reading, which in the tests
        // is 16 March 2026 at 10:30.
        QCOMPARE(lette[0].CodFlusso, u"Flusso20260316_1030"_s);
    }
}

void TestFlussi::senzaIntestazione()
{
    RegistroFile prova;
    // Gives the rows read when primaRiga comes first: two if it is taken for data, one if for a
    // heading. csv would not do here, as it puts a heading of its own on top.
    const auto lette = [&](const QString &primaRiga) {
        const QString righe = primaRiga + u"\nBNCGUO70A01A944Y;;2026;10/02/2026;2\n"_s;
        return leggiFlusso(prova.sessione, TracciatoFlusso::Generico, prova.file(u"flusso.csv"_s, righe.toUtf8()))
            .size();
    };
    // Lower case and a trailing blank still make a tax code, and so do the eleven digits of a
    // company. CodiceFiscaleCli has sixteen characters like a personal code and is a heading all
    // the same.
    QCOMPARE(lette(u"dmcnna80a41a944x ;;2026;10/02/2026;1"_s), 2u);
    QCOMPARE(lette(u"01234567890;DITTA;2026;10/02/2026;1"_s), 2u);
    QCOMPARE(lette(u"CodiceFiscaleCli;Nome;Anno;Data;Importo"_s), 1u);
}

void TestFlussi::celleTraVirgolette()
{
    RegistroFile prova;
    // A quoted cell may hold separators and doubled quotes. In the last line the quotes close
    // before the cell ends, so they stay part of the name. The line of bare separators is skipped.
    const QByteArray righe = R"("BNCGUO70A01A944Y";"UGO; ""BIS""";2026;10/02/2026;"1.000,50";;"F;1"
;;;;;;
"BNCGUO70A01A944Y";"UGO" BELLO;"2026";"11/02/2026";2)";
    const auto lette = leggiFlusso(prova.sessione, TracciatoFlusso::Generico, prova.file(u"flusso.csv"_s, righe));
    QCOMPARE(lette.size(), 2);
    QCOMPARE(lette[0].CognomeNome, u"UGO; \"BIS\""_s);
    QCOMPARE(lette[0].Importo, Euro::daCentesimi(100050));
    QCOMPARE(lette[0].CodFlusso, u"F;1"_s);
    QCOMPARE(lette[1].CognomeNome, u"\"UGO\" BELLO"_s);
    QCOMPARE(lette[1].DataVersamento, QDate(2026, 2, 11));
}

void TestFlussi::fileRifiutati()
{
    RegistroFile prova;
    const auto esito = [&](const QString &righe) { return rifiuto([&] { elabora(prova, righe); }); };
    // One bad row refuses the whole file: the first row is good, the second breaks off inside its
    // date.
    CONTIENE(esito(u"anna;;2026;10/02/2026;1\nanna;;2026;10/0"_s), u"(DataVersamento - campo 4)");
    CONTIENE(esito(u"anna;;2026;10/02/2026;molto"_s), u"(Importo - campo 5)");
    CONTIENE(esito(QString(40, u'\1')), u"(CodiceFiscale - campo 1)");
    QCOMPARE(esito(u"ABC;;2026;10/02/2026;1"_s),
             u"Attenzione, codice fiscale non corretto per la riga: [ABC;;2026;10/02/2026;1]"_s);
}

void TestFlussi::unaVoltaSola()
{
    RegistroFile prova;
    prova.deve(1, 2026, 100);
    // The second row pays for 2020, which has no due: it becomes a credit with due 0 in the year
    // of payment, 2025.
    for (const QString &riga : {u"anna;;2026;1/2/2026;40"_s, u"anna;;2020;1/2/2025;5"_s}) {
        // Both flows are matched before either is recorded, as on two desks. altrove goes first;
        // qui then finds the account changed, records nothing and returns the payer's name.
        Flusso qui = elabora(prova, riga), altrove = elabora(prova, riga);
        qui.applica(1, Soluzione::Accetta, false);
        altrove.applica(1, Soluzione::Accetta, false);
        QCOMPARE(registraFlusso(prova.sessione, altrove), QStringList());
        QCOMPARE(registraFlusso(prova.sessione, qui), {u"D'AMICO ANNA"_s});
        QVERIFY(qui.righe().at(1).errata()); // matched with what is left
    }
    QCOMPARE(prova.versamenti(), u"C1|2026|1|4000 C1|2025|0|500"_s);
}

// What a colleague does meanwhile concerns the rows of that payer alone.
void TestFlussi::contoCambiato()
{
    RegistroFile prova;
    const qint64 dovuta = prova.deve(1, 2026, 100);
    prova.deve(2, 2026, 100);
    Flusso flusso = elabora(prova, u"anna;;2026;1/2/2026;100\nBNCGUO70A01A944Y;;2026;1/2/2026;130"_s);
    flusso.applica(2, Soluzione::Interessi, false);
    prova.deve(1, 2027, 5); // of no matter to the flow
    prova.db.esegui(u"UPDATE quote_dovute SET ip_abbuonoEuro = 1000 WHERE progressivo = ?"_s, dovuta);
    // The reduction of 10 leaves 90 to pay, so the match with 100 no longer holds. Her row turns
    // to error 4 with 1000 cents in excess, while the other payer's row keeps its 3000 of
    // interest.
    QCOMPARE(registraFlusso(prova.sessione, flusso), {u"D'AMICO ANNA"_s});
    QCOMPARE(prova.righe(u"SELECT CodErrore, Differenza, COALESCE(Mora, 0) FROM tmpFlusso"_s), u"4|1000|0 0|0|3000"_s);
    flusso.applica(1, Soluzione::Accetta, false);
    QCOMPARE(registraFlusso(prova.sessione, flusso), QStringList());
    // The second member's payments come after hers, so the first attempt wrote nothing for him
    // either. The due of 2027 is number 3, hence his interest becomes due 4.
    QCOMPARE(prova.versamenti(), u"C1|2026|1|9000 C1|2026|0|1000 C2|2026|2|10000 C2|2026|4|3000"_s);
}

void TestFlussi::dueSullaStessaQuota()
{
    RegistroFile prova;
    prova.deve(1, 2026, 50);
    prova.deve(2, 2026, 100);
    Flusso flusso =
        elabora(prova, u"anna;;2026;1/2/2026;50\nanna;;;1/2/2026;50\nBNCGUO70A01A944Y;;2026;1/2/2026;100"_s);
    const auto errori = [&] {
        return prova.righe(u"SELECT CodErrore, Differenza FROM tmpFlusso WHERE NOT FlEscludi"_s);
    };
    // The second row has no year and looks at all her dues, but the first row has already taken
    // the 50.
    QCOMPARE(errori(), u"0|0 5|5000 0|0"_s);
    // Accepting clears the error and keeps the 5000 in excess, recorded as a credit with due 0.
    // That row 1 settles the due in the same run must not pass for a change of the account.
    flusso.applica(2, Soluzione::Accetta, false);
    QCOMPARE(errori(), u"0|0 0|5000 0|0"_s);
    QCOMPARE(registraFlusso(prova.sessione, flusso), QStringList());
    QCOMPARE(prova.versamenti(), u"C1|2026|1|5000 C1|2026|0|5000 C2|2026|2|10000"_s);
}

// What was paid for none of them before counts beside what the file brings.
void TestFlussi::conAnticipo()
{
    RegistroFile prova;
    for (int rata = 0; rata < 2; ++rata)
        prova.deve(1, 2026, 100);
    inserisci(prova.db,
              Versamento{.cdMatr = 1, .anno = 2026, .data = {2026, 1, 20}, .incassato = Euro::daCentesimi(3000)});
    // The 30 euros were paid without a due; this puts them on the first instalment, which stays
    // open at 3000 of 10000 cents.
    abbinaVersamenti(prova.db, u"C", 2026, {1});
    QCOMPARE(prova.dovute(), u"0|3000 0|0"_s);
    // 30 + 170 covers the two dues of 100 exactly. Both take the flow's payment day, also the one
    // begun on 20 January.
    Flusso flusso = elabora(prova, u"anna;;2026;1/2/2026;170"_s);
    QCOMPARE(registraFlusso(prova.sessione, flusso), QStringList());
    QCOMPARE(prova.dovute(), u"4|10000 4|10000"_s);
    QCOMPARE(prova.righe(u"SELECT data_pagamento FROM quote_dovute"_s), u"2026-02-01 2026-02-01"_s);
}

void TestFlussi::fermatoERipreso()
{
    RegistroFile prova;
    for (const int anno : {2024, 2025, 2026})
        prova.deve(1, anno, 100);
    Pilota finestra(prova.sessione, u"frmQuoteRecuperoExt");
    prova.dialogo.scrivi(prova.file(u"flusso.csv"_s, csv(u"anna;;2024;1/2/2026;100\nanna;;2025;1/2/2026;100\n"
                                                         "anna;;2026;1/2/2026;100"_s)));
    finestra.premi(u"cmdCerca");
    finestra.scegli(u"cmbTracciato", finestra.voci(u"cmbTracciato").last());
    // The impatient user acts as long as the object lives, so a press outside this lambda runs to
    // its end. With 2 the stop comes at the third row, when there is already work to undo.
    const auto fermaAlTerzo = [&](const Pilota::Nome &pulsante) {
        const UtenteImpaziente utente(2);
        finestra.premi(pulsante);
        return prova.dialogo.detti().last();
    };
    QCOMPARE(fermaAlTerzo(u"cmdElabora"), u"Operazione interrotta."_s);
    QVERIFY(!finestra.attivo(u"cmdAggiorna"));
    // A stopped run leaves nothing in the way: the same button starts over and gets all three
    // rows.
    finestra.premi(u"cmdElabora");
    QCOMPARE(finestra.righe(u"dbgOK"), 3);

    prova.dialogo.rispondi(Risposta::Si);
    QCOMPARE(fermaAlTerzo(u"cmdAggiorna"), u"Operazione interrotta."_s);
    // The stopped recording has touched no due, and the receipts below start from 1, so it has
    // used up no number either.
    QCOMPARE(prova.dovute(), u"0|0 0|0 0|0"_s);
    for (const Risposta risposta : {Risposta::Si, Risposta::No, Risposta::No})
        prova.dialogo.rispondi(risposta);
    finestra.premi(u"cmdAggiorna");
    QCOMPARE(prova.righe(u"SELECT link_dovuto, nr_ricevuta FROM quote_pagate"_s), u"1|1 2|2 3|3"_s);
}

PROVA(TestFlussi)
#include "test_flows.moc"
