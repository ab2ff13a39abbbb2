/*
 * Checks how the bank's answer files on MAV payments are read into a table of dispositions, each
 * with a state, and how those that can be recorded become payments on dues. A test sets up dues in
 * a RegistroFile, builds a file of fixed-column records from a list of Esito, and has LeggiFileMav
 * turn it into a table. It then compares the states, or hands the table to AggiornaQuoteMav and
 * compares the payments. Some tests go through the window frmQuoteRecuperoMav instead, to cover
 * its buttons, questions and messages. Dues are named by number in the order in which they are
 * entered, so the order of the setup lines decides what the expected strings mean.
 */
#include "core/setting_names.h"
#include "fees/common/tying.h"
#include "fees/files/accounts.h"
#include "fees/files/file_register.h"
#include "fees/files/orders/dues_export.h"
#include "fees/files/results/mav_recording.h"
#include "fees/files/results/mav_results.h"
#include "platform/sheets/sheet_reader.h"
#include "support/impatient_user.h"

#include <sqlite3.h>

using namespace Quote;

namespace {

// One disposition of the bank's file. The defaults make a plain payment of 100 euros on due 1 by
// debtor 1 on 10 February 2026, so a case names just what differs. Designated initializers must
// follow the order of the fields, so moving a field breaks the cases.
struct Esito
{
    // Written into record 51 as the number of the due; a number that was not entered, such as 99,
    // stands for a lost due.
    int dovuta = 1;
    // Whole euros. The sign goes to a column of its own, so -100 is written as 0000000010000
    // followed by a minus.
    int euro = 100;
    QByteArray debitore = "41"; // the type of the code, then the code
    // The key by which a repeated disposition is known. Blank and twelve zeros both count as no
    // key, as the case where the debt runs on shows.
    QByteArray univoco = {};
    QByteArray causale = "07000";
    // Day, month and two digits of the year; six zeros mean not paid yet.
    QByteArray pagato = "100226";
    QByteArray fiscale = {};
    QByteArray nome = {};
    QByteArray coda = " 70"; // what follows its record 51
};
using Esiti = std::vector<Esito>;

// Positions count from 1, as in a record layout, hence the minus one. Each value overwrites as
// many blanks as it is long, so the record keeps its 120 characters as long as no value runs past
// the end. Where two values overlap, the later one in the list wins.
QByteArray record(std::initializer_list<std::pair<int, QByteArray>> campi)
{
    QByteArray testo(120, ' ');
    for (const auto &[posizione, valore] : campi)
        testo.replace(posizione - 1, valore.size(), valore);
    return testo + "\r\n";
}

// Puts a header before the dispositions; its name of the support tells one file from another when
// payments are looked up again. Each disposition is the records 14, 30 and 51 and then its tail,
// which decides whether it counts.
QByteArray fileEsiti(const Esiti &esiti, const QByteArray &supporto = "BANCA")
{
    QByteArray file = record({{2, "IM"}, {14, "110226"}, {20, supporto}});
    for (const Esito &esito : esiti) {
        // The amount is in cents and fills positions 34 to 46, with the sign right after it at 47.
        // The due date at 23 is the same for all dispositions, 31 January 2026, and serves to find
        // a due whose number is lost.
        file += record({{2, "14"},
                        {11, esito.pagato},
                        {23, "310126"},
                        {29, esito.causale},
                        {34, QByteArray::number(std::abs(esito.euro) * 100).rightJustified(13, '0')},
                        {47, esito.euro < 0 ? "-" : "+"},
                        {97, esito.debitore}})
                + record({{2, "30"}, {11, esito.nome}, {71, esito.fiscale}})
                + record({{2, "51"}, {11, QByteArray::number(esito.dovuta)}, {75, esito.univoco}, {110, "000000"}})
                + esito.coda + "\r\n";
    }
    return file;
}

// The table's name is made from the test's clock. A second passes after each name is taken, so
// that two readings in one test get tables of their own.
QString leggi(RegistroFile &prova, const QByteArray &file)
{
    const QString tabella = nuovaTabellaMav(prova.dialogo.adesso());
    prova.dialogo.attendi(std::chrono::seconds(1));
    LeggiFileMav(prova.sessione, prova.file(u"esiti.txt"_s, file), tabella);
    return tabella;
}

// Gives a row as state, due and debt in euros, with a blank between rows. As the tests expect
// them: 0 can be recorded, 1 does not update, 2 is recorded already, 3 is not paid, 4 has no due,
// 5 was paid in another way, 6 is repeated, 9 leaves a credit.
QString stati(RegistroFile &prova, const QString &tabella)
{
    return prova.righe(u"SELECT Stato, NumeroDisposizione, Debito / 100 FROM "_s + tabella);
}

} // namespace

// Each test makes its own RegistroFile, so none depends on what another has left behind.
class TestEsiti : public QObject
{
    Q_OBJECT

private slots:
    void dallOrdineAlPagamento();
    void passate_data();
    void passate();
    void perCodiceFiscale();
    void ripartizione_data();
    void ripartizione();
    void pagataInParte();
    void unaVoltaSola();
    void versataAMano();
    void inUnSecondoFile();
    void ridotteLoStessoGiorno();
    void codiciDiDue();
    void unCollegaIntanto_data();
    void unCollegaIntanto();
    void causaliSconosciute();
    void fileRifiutati();
    void letturaFermata();
    void anniDiDueCifre();
};

void TestEsiti::dallOrdineAlPagamento()
{
    RegistroFile prova;
    prova.deve(1, 2026, 230);
    prova.deve(2, 2026, 230);
    const clsExportQuote ordini{.PathFileExport = prova.percorso(u"Ruoli.txt"_s),
                                .anno = 2026,
                                .TipoPagamento = {},
                                .TipoPersonaProfessionisti = true,
                                .CodiceAzienda = u"A1234"_s,
                                .ABI = u"1"_s,
                                .CAB = u"2"_s};
    QVERIFY(ordini.PreparaFile(prova.sessione));
    Pilota finestra(prova.sessione, u"frmQuoteRecuperoMav");
    // Opens a file as the user would. The messages said so far are taken away here, so that the
    // later comparison meets only those of cmdAggiorna.
    const auto apri = [&](const QString &percorso) {
        prova.dialogo.scrivi(percorso);
        finestra.premi(u"cmdCerca");
        prova.dialogo.detti();
        return finestra.colonna(u"dbgMav", u"StatoDisposizione").join(u'|');
    };
    QCOMPARE(apri(ordini.PathFileExport), u"Disposizione di INVIO!|Disposizione di INVIO!"_s);

    QStringList righe = prova.record(u"Ruoli.txt"_s);
    righe[1].replace(10, 6, u"100226"_s).replace(46, 1, u'+');
    righe[8].replace(10, 6, u"110226"_s).replace(41, 6, u"25000+"_s);
    const QString risposta = prova.file(u"Esiti.txt"_s, inAnsi(righe.join(u"\r\n"_s)));
    QCOMPARE(apri(risposta), u"Aggiornabile|Pagamenti che generano un credito"_s);
    QCOMPARE(finestra.colonna(u"grdRiepilogo", u"conteggio").join(u' '), u"2 0 1 0 0 0 0 0 0 2"_s);
    QCOMPARE(finestra.cella(u"grdRiepilogo", 9, u"differenza"), u"-20,00"_s);

    finestra.premi(u"cmdAggiorna");
    QCOMPARE(prova.dialogo.detti(),
             QStringList({u"Credito verso iscritto per 20,00!\nVerificare l'estratto conto di D'AMICO ANNA 101"_s,
                          u"Disposizion M.Av. elaborate : 2\nQuote aggiornate: 2"_s}));
    QVERIFY(!finestra.attivo(u"cmdAggiorna"));
    QCOMPARE(prova.dovute(), u"4|23000 4|23000"_s);
    // The 250 euros are split: 230 fill due 1, and the other 20 become a payment with due 0, the
    // credit.
    QCOMPARE(prova.versamenti(), u"C2|2026|2|23000 C1|2026|1|23000 C1|2026|0|2000"_s);
    QCOMPARE(prova.righe(u"SELECT Causale, dt_versamento, cd_tip_pagamento, ds_supporto_mav FROM quote_pagate "
                         "WHERE progressivo = 3"_s),
             u"Eccedenza pagamento Mav|2026-02-11|4|260316VEK 160326"_s);
    QCOMPARE(prova.righe(u"SELECT fl_web FROM ragioniere UNION ALL SELECT fl_web FROM praticante"_s), u"1 1 0"_s);
    // The same answer opened again must offer nothing to record, or each payment would be entered
    // twice.
    QCOMPARE(apri(risposta), u"Già inserita|Già inserita"_s);

    prova.dialogo.scrivi(prova.percorso(u"esiti"_s));
    finestra.premi(u"cmdExport");
    const Foglio foglio = Foglio::leggi(prova.percorso(u"esiti.xls"_s));
    QCOMPARE(foglio.colonne.indexOf(u"DescrizioneDebito"_s), 16);
    QCOMPARE(foglio.testo(1, foglio.colonna(u"DescrizioneDebitore")), u"D'AMICO ANNA"_s);
    QVERIFY(
        std::ranges::any_of(foglio.righe, [](const QVariantList &riga) { return riga.value(0) == u"Riepiloghi"_s; }));
    // The totals are found by counting from the last row, so a line added at the end of the sheet
    // shifts them. The 480 euros are the 230 and 250 paid.
    QCOMPARE(foglio.euro(foglio.righe.size() - 6, 6), Euro());
    QCOMPARE(foglio.euro(foglio.righe.size() - 3, 6), Euro::daCentesimi(48000));
}

void TestEsiti::passate_data()
{
    QTest::addColumn<Esiti>("esiti");
    QTest::addColumn<QString>("attesi"); // state, due, debt
    const auto caso = [](const char *nome, const Esiti &esiti, const QString &attesi) {
        QTest::newRow(nome) << esiti << attesi;
    };
    // Due 1 is of 2026, so the debt is its 100 and the 50 of 2025. The 1000 of 2027 come later,
    // and the due of 2023 is paid.
    caso("the debt reaches up to the due's year", {{}}, u"0|1|150"_s);
    caso("found by its day and class", {{.dovuta = 99, .euro = 7, .debitore = "4P1"}}, u"0|4|7"_s);
    // The number from the file stays in the row when no due is found. It becomes 0 in the cases
    // below where the name or tax code speaks against the debtor.
    caso("no due", {{.dovuta = 99, .debitore = "49"}}, u"4|99|0"_s);
    caso("a code that does not update", {{.causale = "07006"}}, u"1|1|150"_s);
    caso("taken back by the bank", {{.euro = -100}, {.euro = -100, .causale = "07010"}}, u"1|1|150 0|1|150"_s);
    caso("not paid yet", {{.pagato = "000000"}}, u"3|1|150"_s);
    // A key seen before is enough: the third is marked as repeated although its due does not
    // exist.
    caso("repeated", {{.univoco = "7"}, {.univoco = "7"}, {.dovuta = 99, .univoco = "7"}}, u"0|1|150 6|1|150 6|99|0"_s);
    // Each disposition lowers the debt that the next of the same debtor and class meets. The first
    // takes 100 of 150 and leaves 50, the third takes 30 and leaves 20, so the fourth, again 30,
    // is too much and gets state 9. The 7 euros of class P have a debt of their own.
    caso("the debt runs on by class and key",
         {{.univoco = "000000000000"}, {.dovuta = 4, .euro = 7}, {.euro = 30, .univoco = "000000000000"}, {.euro = 30}},
         u"0|1|150 0|4|7 0|1|50 9|1|20"_s);
    // Due 5 is already paid, and the two dispositions differ just in the day. On the day of that
    // payment it is taken for the same money; on another day it is a second payment and gives a
    // credit.
    caso("paid that day with another file", {{.dovuta = 5, .pagato = "010223"}, {.dovuta = 5}}, u"5|5|0 9|5|0"_s);
    const QByteArray anna = "DMCNNA80A41A944X", ugo = "BNCGUO70A01A944Y";
    // None of the three differences may cost the debtor her payment: a tax code that differs in
    // its last letter, a new name beside the right code, and a name cut short without a code.
    caso("a corrected tax code, a new name, a cut one",
         {{.fiscale = "DMCNNA80A41A944Y", .nome = "D'AMICO ANNA c/o ROSSI"},
          {.euro = 1, .fiscale = anna, .nome = "SPOSATA ANNA"},
          {.euro = 1, .nome = "D'AMICO AN"}},
         u"0|1|150 0|1|50 0|1|49"_s);
    // Due 1 belongs to debtor 1, but the tax code and name are those of debtor 2, so the payment
    // moves to his due 6 with the same due date.
    caso("another's due, and he has one of that day", {{.euro = 80, .fiscale = ugo, .nome = "BIANCO' UGO"}},
         u"0|6|80"_s);
    caso("another's due and key, and nobody has his", {{.fiscale = "RSSMRA70A01A944Y", .nome = "ROSSI MARIO"}},
         u"4|0|0"_s);
    caso("a lost due, its debtor's key another's", {{.dovuta = 99, .nome = "ROSSI MARIO"}}, u"4|0|0"_s);
    caso("a trainee's due that is a company's now",
         {{.dovuta = 7, .euro = 7, .debitore = "4P1", .fiscale = "TRCCCC99A01A944Z", .nome = "TIROCINANTE C"}},
         u"0|4|7"_s);
    // The first disposition is followed by a record 10 and the last has no record 70 after it.
    // Both are left out, and just the middle one gets a row.
    caso("dropped, and cut", {{.coda = " 10\r\n 70"}, {.dovuta = 2, .euro = 50}, {.coda = ""}}, u"0|2|50"_s);
}

void TestEsiti::passate()
{
    QFETCH(Esiti, esiti);
    QFETCH(QString, attesi);
    RegistroFile prova;
    // The dues get the numbers 1 to 7 in this order, the paid one of 2023 being number 5. The
    // expected strings use these numbers, so a new due belongs at the end.
    prova.deve(1, 2026, 100);
    prova.deve(1, 2025, 50);
    prova.deve(1, 2027, 1000);
    prova.deve(1, 2026, 7, u"P"_s);
    prova.paga(prova.deve(1, 2023, 100), 100);
    // Marks the one payment as coming from another support than the BANCA of the file, so that it
    // cannot pass for an earlier reading of the same file.
    prova.db.esegui(u"UPDATE quote_pagate SET ds_supporto_mav = 'ALTRO'"_s);
    prova.deve(2, 2026, 80);
    prova.deve(1, 2026, 9, u"A"_s);
    QCOMPARE(stati(prova, leggi(prova, fileEsiti(esiti))), attesi);
}

void TestEsiti::perCodiceFiscale()
{
    RegistroFile prova;
    prova.deve(1, 2026, 100);
    prova.deve(2, 2026, 200);
    prova.deve(1, 2026, 300, u"A"_s);
    prova.impostazioni.imposta(Impostazioni::CodiceClienteDebitore, true);
    // With this setting, what follows the type in the debtor's code is a tax code. It leads to due
    // 2 although the file gives no due number.
    QCOMPARE(stati(prova, leggi(prova, fileEsiti({{.dovuta = 0, .debitore = "3BNCGUO70A01A944Y"}}))), u"0|2|200"_s);

    prova.impostazioni.imposta(Impostazioni::CodiceClienteDebitore, false);
    prova.impostazioni.imposta(Impostazioni::TipoRiconoscimentoMAV, 1);
    // A second person with the same tax code but another state must not draw the payment away from
    // debtor 2.
    prova.iscritto(u"BIANCO"_s, u"UGO"_s, {{u"cd_fiscale"_s, u"BNCGUO70A01A944Y"_s}, {u"cd_stato_attuale"_s, u"CA"_s}});
    // All three name due 1 by default, yet the tax code decides: the first goes to due 2, the
    // second to the company's due 3, and the third, which nobody has, finds none.
    const Esiti esiti{{.fiscale = "BNCGUO70A01A944Y"}, {.fiscale = "01234567890"}, {.fiscale = "XXXXXX70A01A944Y"}};
    QCOMPARE(stati(prova, leggi(prova, fileEsiti(esiti))), u"0|2|200 0|3|300 4|0|0"_s);

    prova.impostazioni.imposta(Impostazioni::TipoRiconoscimentoMAV, 0);
    prova.impostazioni.imposta(Impostazioni::MavRiga59LineaNumeroDisposizione, 2);
    prova.impostazioni.imposta(Impostazioni::MavRiga59ColonnaNumeroDisposizione, 1);
    // Two records 59 carry different numbers, 3 and 2. The setting asks for the second line, so
    // due 2 must be found, not 3 and not the 1 of record 51.
    const QByteArray coda = record({{2, "59"}, {26, "3"}}) + record({{2, "59"}, {26, "2"}}) + " 70";
    QCOMPARE(stati(prova, leggi(prova, fileEsiti({{.coda = coda}}))), u"0|2|200"_s);
}

void TestEsiti::ripartizione_data()
{
    QTest::addColumn<Esiti>("esiti");
    QTest::addColumn<MetodoMav>("metodo");
    QTest::addColumn<QString>("attesi"); // due, euro, receipt
    using enum MetodoMav;
    // An amount that matches its own due exactly goes there, although due 1 is older and still
    // open.
    QTest::newRow("its own amount") << Esiti{{.dovuta = 2}} << DallaMenoRecente << u"2|100|1"_s;
    // The 160 euros fill the 50 of 2025 and the 100 of 2026, and the last 10 go on to 2027.
    QTest::newRow("oldest first") << Esiti{{.dovuta = 2, .euro = 160}} << DallaMenoRecente
                                  << u"1|50|1 2|100|1 3|10|1"_s;
    // Going backwards starts from due 2 and never reaches 2027: after 100 and 50 the last 10 are a
    // credit, with due 0 and no receipt number.
    QTest::newRow("backwards") << Esiti{{.dovuta = 2, .euro = 160}} << ARitroso << u"2|100|1 1|50|1 0|10|0"_s;
    // The third payment finds 30 of the 50 on due 1 already paid, so it adds 20 there and puts 10
    // on due 3. Receipt numbers do not run through the whole file: the second payment on due 1
    // gets 2, the first on due 3 gets 1.
    QTest::newRow("one after another") << Esiti{{.dovuta = 2, .euro = 30}, {.dovuta = 2}, {.dovuta = 2, .euro = 30}}
                                       << DallaMenoRecente << u"1|30|1 2|100|1 1|20|2 3|10|1"_s;
}

void TestEsiti::ripartizione()
{
    QFETCH(Esiti, esiti);
    QFETCH(MetodoMav, metodo);
    QFETCH(QString, attesi);
    RegistroFile prova;
    prova.impostazioni.imposta(Impostazioni::NumeratoreRicevute, true);
    prova.deve(1, 2025, 50);
    prova.deve(1, 2026, 100);
    prova.deve(1, 2027, 70);
    // Older than the others but of another class, so no share may go to it.
    prova.deve(1, 2020, 5, u"P"_s);
    AggiornaQuoteMav(prova.sessione, leggi(prova, fileEsiti(esiti)), metodo, u"4"_s);
    QCOMPARE(
        prova.righe(u"SELECT link_dovuto, ip_versatoEuro / 100, nr_ricevuta FROM quote_pagate ORDER BY progressivo"_s),
        attesi);
}

// Who has paid a part before pays the whole due again by his MAV: the next instalment takes what it doesn't need.
void TestEsiti::pagataInParte()
{
    RegistroFile prova;
    prova.paga(prova.deve(1, 2026, 100), 30);
    prova.deve(1, 2026, 70);
    // Due 1 lacks just 70 of its 100, so the other 30 pass to due 2, which stays open and keeps
    // type 0.
    AggiornaQuoteMav(prova.sessione, leggi(prova, fileEsiti({{}})), MetodoMav::ARitroso, u"4"_s);
    QCOMPARE(prova.dovute(), u"4|10000 0|3000"_s);
    QCOMPARE(prova.versamenti(), u"C1|2026|1|3000 C1|2026|1|7000 C1|2026|2|3000"_s);
}

// The payment goes to an earlier year than its MAV's, and is known again all the same.
void TestEsiti::unaVoltaSola()
{
    RegistroFile prova;
    prova.deve(1, 2026, 100);
    prova.deve(1, 2025, 50);
    prova.deve(2, 2026, 100);
    const QByteArray file = fileEsiti({{.euro = 40}, {.dovuta = 3}});
    // Both tables are read before anything is recorded, so each still holds its dispositions as
    // recordable. Recording must therefore look at the payments again and not trust the stored
    // states.
    const QString qui = leggi(prova, file), altrove = leggi(prova, file);
    const auto registra = [&](const QString &tabella) {
        return AggiornaQuoteMav(prova.sessione, tabella, MetodoMav::DallaMenoRecente, u"4"_s);
    };
    // ABORT undoes just the failing insert and leaves the transaction open. Debtor 1 comes first
    // in the file, so dues without any payment show that AggiornaQuoteMav rolls back the rest
    // itself.
    prova.db.esegui(u"CREATE TEMP TRIGGER guasto BEFORE INSERT ON quote_pagate WHEN NEW.cd_matr = 2 "
                    "BEGIN SELECT RAISE(ABORT, 'guasto'); END"_s);
    QVERIFY_THROWS_EXCEPTION(ErroreDatabase, registra(qui));
    QCOMPARE(prova.dovute(), u"0|0 0|0 0|0"_s);
    prova.db.esegui(u"DROP TRIGGER guasto"_s);

    {
        // The block ends the impatience before the next recording, which has to run through.
        const UtenteImpaziente utente(1);
        QVERIFY_THROWS_EXCEPTION(Interrotto, registra(altrove));
    }
    QCOMPARE(prova.dovute(), u"0|0 0|0 0|0"_s);
    QCOMPARE(registra(altrove).elaborate, 2);
    // The other table has brought in both payments meanwhile, so both are passed over here.
    QCOMPARE(registra(qui).superate, 2);
    QCOMPARE(prova.versamenti(), u"C1|2025|2|4000 C2|2026|3|10000"_s);
    QCOMPARE(stati(prova, leggi(prova, file)), u"2|1|110 2|3|0"_s);
    // Creating the states also clears away the tables of earlier readings.
    CreaStatiMav(prova.sessione);
    QVERIFY(!prova.db.esisteTabella(qui));
}

// Each payment stands for one disposition of its amount: first for that of the due that it was meant for, wherever it
// lies now.
void TestEsiti::versataAMano()
{
    RegistroFile prova;
    for (int rata = 0; rata < 3; ++rata)
        prova.deve(1, 2026, 100);
    // Enters a payment by hand on the day that the dispositions carry; due 0 leaves it to
    // abbinaVersamenti to find one.
    const auto versa = [&](qint64 dovuta, int euro) {
        inserisci(prova.db, Versamento{.cdMatr = 1,
                                       .anno = 2026,
                                       .dovuta = dovuta,
                                       .data = {2026, 2, 10},
                                       .incassato = Euro::daCentesimi(euro * 100)});
        abbinaVersamenti(prova.db, u"C", 2026, {1});
    };
    const Esiti esiti{{.dovuta = 1}, {.dovuta = 2}, {.dovuta = 3}};
    QString tabella;
    const auto letti = [&] {
        return prova.righe(u"SELECT Stato FROM "_s + (tabella = leggi(prova, fileEsiti(esiti))));
    };
    versa(0, 100);
    QCOMPARE(letti(), u"5 0 0"_s);
    versa(3, 100);
    QCOMPARE(letti(), u"5 0 5"_s);
    // The 130 euros are not the amount of any disposition, so the second one is not taken as paid.
    // Yet 330 euros now stand against a debt of 300, and recording it can only give a credit.
    versa(0, 130);
    QCOMPARE(letti(), u"5 9 5"_s);
    QCOMPARE(AggiornaQuoteMav(prova.sessione, tabella, MetodoMav::DallaMenoRecente, u"4"_s).elaborate, 1);
}

// Also where its due was deleted since and entered again, and where it went to another year altogether.
void TestEsiti::inUnSecondoFile()
{
    RegistroFile prova;
    prova.deve(1, 2026, 100);
    prova.deve(1, 2025, 60);
    prova.deve(2, 2026, 100);
    const auto registra = [&](const QByteArray &supporto, const Esiti &esiti) {
        const QString tabella = leggi(prova, fileEsiti(esiti, supporto));
        AggiornaQuoteMav(prova.sessione, tabella, MetodoMav::DallaMenoRecente, u"4"_s);
        return prova.righe(u"SELECT Stato FROM "_s + tabella);
    };
    // The 60 euros are meant for due 1 but match due 2 of 2025, and are put there.
    QCOMPARE(registra("UNO", {{.euro = 60}, {.dovuta = 3}}), u"0 0"_s);
    eliminaDovute(prova.sessione, u"C", {u"progressivo = 3"_s, {}});
    const int nuova = int(prova.deve(2, 2026, 100));
    abbinaVersamenti(prova.db, u"C", 2026, {2});
    // From a file with another support, the first two are found again by debtor, day and amount
    // and get state 5. The 30 euros share debtor and day with the 60 but not the amount, so they
    // are a new payment.
    QCOMPARE(registra("DUE", {{.euro = 60}, {.dovuta = nuova}, {.euro = 30}}), u"5 5 0"_s);
    QCOMPARE(prova.versamenti(), u"C1|2025|2|6000 C2|2026|4|10000 C1|2026|1|3000"_s);
}

// Two instalments with a write-off are paid on one day, and the bank tells of each in a file of its own.
void TestEsiti::ridotteLoStessoGiorno()
{
    RegistroFile prova;
    prova.deve(1, 2026, 100);
    prova.deve(1, 2026, 100);
    prova.db.esegui(u"UPDATE quote_dovute SET ip_abbuonoEuro = 1000"_s);
    // With 10 euros written off, 90 settle a due of 100. Debtor, day and amount are the same in
    // both files, so just the due tells the second payment from the first, which must not hide it.
    for (const Esito &esito : Esiti{{.dovuta = 1, .euro = 90}, {.dovuta = 2, .euro = 90}}) {
        const QByteArray file = fileEsiti({esito}, "FILE" + QByteArray::number(esito.dovuta));
        AggiornaQuoteMav(prova.sessione, leggi(prova, file), MetodoMav::DallaMenoRecente, u"4"_s);
    }
    QCOMPARE(prova.versamenti(), u"C1|2026|1|9000 C1|2026|2|9000"_s);
}

// Her name is the beginning of the other's, but each has a good tax code.
void TestEsiti::codiciDiDue()
{
    RegistroFile prova;
    prova.deve(1, 2026, 100);
    prova.db.esegui(
        u"UPDATE ragioniere SET ds_nome = 'ANNAMARIA', cd_fiscale = 'DMCNMR80A41A944A' WHERE cd_matr = 1"_s);
    // The shorter name alone would pass as a cut one. Here the code differs in more than its last
    // letter, so the payment must find no due.
    const Esiti esiti{{.fiscale = "DMCNNA75A41A944O", .nome = "D'AMICO ANNA"}};
    QCOMPARE(stati(prova, leggi(prova, fileEsiti(esiti))), u"4|0|0"_s);
}

void TestEsiti::unCollegaIntanto_data()
{
    QTest::addColumn<QString>("modifica");
    QTest::addColumn<QString>("versamenti");
    // The new payment must follow the debtor's new key, with its share of 60 and the credit of 40.
    QTest::newRow("the debtor's key") << u"UPDATE quote_dovute SET cd_matr = 2; UPDATE quote_pagate SET cd_matr = 2"_s
                                      << u"C2|2026|1|4000 C2|2026|1|6000 C2|2026|0|4000"_s;
    // The earlier payment now bears the disposition's own day, so nothing more may be recorded.
    QTest::newRow("the payment's date") << u"UPDATE quote_dovute SET data_pagamento = '2026-02-10';"
                                           "UPDATE quote_pagate SET dt_versamento = '2026-02-10'"_s
                                        << u"C1|2026|1|4000"_s;
    // Writes to the database without changing a value, so the outcome is the plain one: 40 were
    // there, 60 fill the due and 40 are a credit.
    QTest::newRow("something else") << u"UPDATE VekGenerali SET note = note"_s
                                    << u"C1|2026|1|4000 C1|2026|1|6000 C1|2026|0|4000"_s;
}

// Somebody saves between working out the payments and writing them.
void TestEsiti::unCollegaIntanto()
{
    QFETCH(QString, modifica);
    QFETCH(QString, versamenti);
    RegistroFile prova;
    prova.deve(1, 2026, 100);
    inserisci(prova.db, Versamento{.cdMatr = 1,
                                   .anno = 2026,
                                   .dovuta = 1,
                                   .data = {2026, 2, 9},
                                   .incassato = Euro::daCentesimi(4000),
                                   .flusso = u"EC"_s});
    const QString tabella = leggi(prova, fileEsiti({{}}));
    std::function<void()> collega = [&] { Database(prova.db.percorso()).eseguiTutti(modifica); };
    // SQLite calls this as a statement starts to run, before BEGIN IMMEDIATE has taken the write
    // lock, so the second connection can still save. The exchange empties the function, so the
    // change is made once even if the recording starts another transaction.
    const auto primaDiScrivere = [](unsigned, void *suo, void *, void *sql) {
        if (qstrcmp(static_cast<const char *>(sql), "BEGIN IMMEDIATE") == 0) {
            if (const auto cosa = std::exchange(*static_cast<std::function<void()> *>(suo), {}))
                cosa();
        }
        return 0;
    };
    sqlite3_trace_v2(prova.db.maniglia(), SQLITE_TRACE_STMT, primaDiScrivere, &collega);
    AggiornaQuoteMav(prova.sessione, tabella, MetodoMav::DallaMenoRecente, u"4"_s);
    // The trace holds a pointer to a local variable and must be off before the test returns.
    sqlite3_trace_v2(prova.db.maniglia(), 0, nullptr, nullptr);
    // An empty function proves that the change was really made; otherwise the comparison below
    // would say nothing about it.
    QVERIFY(!collega);
    QCOMPARE(prova.versamenti(), versamenti);
}

// The grid does not show them, so none is recorded without the user's word.
void TestEsiti::causaliSconosciute()
{
    RegistroFile prova;
    for (int anno = 2023; anno <= 2026; ++anno)
        prova.deve(1, anno, 100);
    Pilota finestra(prova.sessione, u"frmQuoteRecuperoMav");
    // Just the first has a reason that the window lists. The others test two unknown codes, a
    // negative amount and a blank code.
    const Esiti esiti{{},
                      {.dovuta = 2, .causale = "07010"},
                      {.dovuta = 3, .causale = "07011"},
                      {.dovuta = 2, .euro = -50, .causale = "07011"},
                      {.dovuta = 4, .causale = " "}};
    prova.dialogo.scrivi(prova.file(u"esiti.txt"_s, fileEsiti(esiti)));
    finestra.premi(u"cmdCerca");
    QCOMPARE(finestra.testo(u"lblDisposizioni"), u"Disposizioni presenti:1"_s);

    // Answers are used up in the order of the questions. The second question is about 07010, and
    // cancelling there drops the whole recording, the listed disposition too.
    for (const Risposta risposta : {Risposta::No, Risposta::Annulla})
        prova.dialogo.rispondi(risposta);
    finestra.premi(u"cmdAggiorna");
    CONTIENE(prova.dialogo.detti().last(), u"07010: 1, per € 100,00");
    QCOMPARE(prova.versamenti(), QString());

    // This time 07010 is refused and a later question accepted, so due 3 is paid while dues 2 and
    // 4 stay open.
    for (const Risposta risposta : {Risposta::No, Risposta::No, Risposta::Si})
        prova.dialogo.rispondi(risposta);
    finestra.premi(u"cmdAggiorna");
    QCOMPARE(prova.dovute(), u"4|10000 0|0 4|10000 0|0"_s);
    QCOMPARE(prova.dialogo.detti().last(), u"Disposizion M.Av. elaborate : 2\nQuote aggiornate: 2\n"
                                           "Tralasciate perché nel frattempo già registrate o senza quota: 1"_s);
}

void TestEsiti::letturaFermata()
{
    RegistroFile prova;
    prova.deve(1, 2026, 100);
    Pilota finestra(prova.sessione, u"frmQuoteRecuperoMav");
    int sguardi = 0; // the second comes when the row is stored, but has no state yet
    LavoroLungo::mostraCon([&](const QString &, int) { return [&](int) { return ++sguardi < 2; }; }, {});
    // The progress function is shared by the whole program and refers to a local counter. A
    // failing QCOMPARE returns early, so the guard has to remove it on each way out.
    const auto spegni = qScopeGuard([] { LavoroLungo::mostraCon({}); });
    prova.dialogo.scrivi(prova.file(u"esiti.txt"_s, fileEsiti({{}})));
    finestra.premi(u"cmdCerca");
    QCOMPARE(prova.dialogo.detti(), {u"Operazione interrotta."_s});
    QCOMPARE(finestra.testo(u"lblDisposizioni"), u"Nessuna disposizione"_s);
    QVERIFY(!finestra.attivo(u"cmdAggiorna"));
}

void TestEsiti::anniDiDueCifre()
{
    RegistroFile prova;
    // Seen from 2026, the year 29 is still ahead but 30 already falls back to 1930; seen from 2030
    // it is 2030. The clock must therefore be set before reading.
    for (const auto &[anno, atteso] :
         {std::pair(2026, u"2029-02-10 1930-02-10"_s), {2030, u"2029-02-10 2030-02-10"_s}}) {
        prova.dialogo.impostaAdesso({{anno, 3, 1}, {9, 0}});
        const QString tabella = leggi(prova, fileEsiti({{.pagato = "100229"}, {.pagato = "100230"}}));
        QCOMPARE(prova.righe(u"SELECT DataPagamento FROM "_s + tabella), atteso);
    }
}

void TestEsiti::fileRifiutati()
{
    RegistroFile prova;
    prova.deve(1, 2026, 100);
    Pilota finestra(prova.sessione, u"frmQuoteRecuperoMav");
    const QByteArray buono = fileEsiti({{}});
    // The size is given because the bytes include a zero, which would end the string early. The
    // second file is good up to a disposition that has no record 51 and so no number.
    for (const QByteArray &file : {QByteArray("PK\3\4\0\xff", 6), buono + " 14\r\n 70\r\n"}) {
        // A good file is opened first each time, so that the button is on and the refusal is what
        // turns it off.
        prova.dialogo.scrivi(prova.file(u"buono.txt"_s, buono));
        finestra.premi(u"cmdCerca");
        QVERIFY(finestra.attivo(u"cmdAggiorna"));
        prova.dialogo.scrivi(prova.file(u"esiti.txt"_s, file));
        finestra.premi(u"cmdCerca");
        QVERIFY(!finestra.attivo(u"cmdAggiorna"));
    }
    CONTIENE(prova.dialogo.detti().last(), u"la disposizione 2 non ha il suo numero");
    QCOMPARE(finestra.testo(u"lblDisposizioni"), u"Disposizioni presenti:1"_s);
}

// The class is declared in a source file, so its moc output has to be included here as well.
PROVA(TestEsiti)
#include "test_results.moc"
