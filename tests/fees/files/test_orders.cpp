/*
 * Tests the export of dues as payment orders, in the MAV layout of 120 characters and the CO.RI.T
 * one of 512. The tests create dues, fill a clsExportQuote through scelteMav or the window, and
 * let PreparaFile select the debtors, add up their dues and write Ruoli.txt; a MAV run also writes
 * a readable RuoliEsteso.txt. The records are read back and cut by position, so the expected
 * values depend on fixed columns and on the order of the debtors. A run that fails or is stopped
 * must leave the earlier file in place.
 */
#include "fees/files/file_register.h"
#include "fees/files/orders/corit_file.h"
#include "fees/files/orders/mav_file.h"
#include "support/impatient_user.h"

using namespace Quote;

using Ritocco = std::function<void(clsExportQuote &)>;

class TestOrdini : public QObject
{
    Q_OBJECT

private slots:
    void dallaFinestra();
    void dubbi();
    void selezione_data();
    void selezione();
    void debitore_data();
    void debitore();
    void descrizioni();
    void estrattoConto();
    void erroreLasciaIlFile();
    void corit();
    void coritAllEstero();
    void coritSoloAperto();
    void periodicita();
};

namespace {

// These choices are enough for a MAV run on the members' dues of 2026; the tests then change what
// they are about.
clsExportQuote scelteMav(const RegistroFile &prova)
{
    return {.PathFileExport = prova.percorso(u"Ruoli.txt"_s),
            .note = u"Quota 2026"_s,
            .anno = 2026,
            .TipoPagamento = {},
            .TipoPersonaProfessionisti = true,
            .CodiceAzienda = u"A1234"_s,
            .ABI = u"03069"_s,
            .CAB = u"02400"_s};
}

// What the records of one type say after their number, with single blanks.
QStringList delTipo(const RegistroFile &prova, QStringView tipo)
{
    QStringList trovati;
    for (const QString &record : prova.record(u"Ruoli.txt"_s)) {
        // Positions 2 and 3 hold the record type and seven digits of order number follow, so the
        // text begins after ten characters.
        if (campo(record, 2, 3) == tipo)
            trovati << record.mid(10).simplified();
    }
    return trovati;
}

} // namespace

void TestOrdini::dallaFinestra()
{
    RegistroFile prova;
    prova.deve(1, 2026, 230);
    prova.deve(2, 2026, 230);
    // The tab and the line break must not reach the records, whose length is fixed, and the town
    // is longer than its 23 columns.
    prova.db.esegui(
        u"UPDATE ragioniere SET ds_ind_res = 'VIA\tROMA\r\n1', cd_cap_res = '40068', cd_sg_prov_res = 'BO', "
        "ds_comune_res = 'SAN LAZZARO DI SAVENA ALTA'"_s);
    prova.file(u"Ruoli.txt"_s, "quello di prima");
    Pilota finestra(prova.sessione, u"frmQuoteExport");
    finestra.premi(u"cmdElabora");
    // The missing ABI stops the run before the old file is touched, and the message says so. detti
    // hands over the messages and starts anew, so the later comparisons see just the new ones.
    const QString detto = prova.dialogo.detti().value(0);
    CONTIENE(detto, u"Elaborazione terminata a causa di un errore\nManca: ABI\nRuoli.txt è ancora il file del ");
    QFile::remove(prova.percorso(u"Ruoli.txt"_s));
    QCOMPARE(finestra.fuoco(), u"mskABI"_s);
    // Four digits will do: the ABI comes out as 03069 in the records.
    finestra.scrivi(u"mskABI", u"3069");
    finestra.scrivi(u"mskCAB", u"02400");
    finestra.scrivi(u"mskCodiceAzienda", u"A1234");
    finestra.scegli(u"optRecord59", u"Utilizza il record 59 (40 righe da 55 caratteri)");
    finestra.premi(u"cmdElabora");
    QCOMPARE(prova.dialogo.detti(), {u"Il testo per il record 59 non è stato specificato"_s});
    // The old file was removed above, so its absence proves that the run wrote nothing. The same
    // goes for the check after the no below.
    QVERIFY(!QFile::exists(prova.percorso(u"Ruoli.txt"_s)));
    finestra.scegli(u"optRecord59", u"Utilizza il record 50 (standard)");
    // Both dues expired on 31 January and the tests' day is 16 March 2026, so the window asks
    // before it writes.
    prova.dialogo.rispondi(Risposta::No);
    finestra.premi(u"cmdElabora");
    QCOMPARE(prova.dialogo.detti(),
             {u"Disposizioni già scadute: 2 (BIANCÒ UGO, D'AMICO ANNA)\n\nCreare comunque il file?"_s});
    QVERIFY(!QFile::exists(prova.percorso(u"Ruoli.txt"_s)));
    prova.dialogo.rispondi(Risposta::Si);
    finestra.premi(u"cmdElabora");
    QCOMPARE(prova.dialogo.detti().last(),
             u"Elaborazione terminata con successo\nDisposizioni scritte: 2\nImporto totale: € 460,00"_s);

    // A heading, seven records for each of the two debtors and a closing one make 16, of 120
    // characters plus CRLF.
    QCOMPARE(leggiFile(prova.percorso(u"Ruoli.txt"_s)).size(), 16 * 122);
    const QStringList record = prova.record(u"Ruoli.txt"_s);
    QCOMPARE(record[0], u" IMA123403069160326VEK 160326"_s.leftJustified(113) + u"E      "_s);
    // The amount fills positions 34 to 46, here 23000 cents, and the debtor's key starts at
    // position 98, after the company code and a 4.
    QCOMPARE(record[1], u" 140000001            310126070000000000023000-0306902400"_s.leftJustified(91)
                            + u"A123442"_s.leftJustified(28) + u'E');
    // The debtors go by name, so the member with key 2 comes first. The accented letter becomes a
    // plain one with an apostrophe.
    QCOMPARE(record[3].trimmed(), u"300000001"_s + u"BIANCO' UGO"_s.leftJustified(60) + u"BNCGUO70A01A944Y"_s);
    // Each control character becomes one blank, hence the two before the 1. ALTA does not fit into
    // the 23 columns and is dropped as a whole word, not cut to its first letter.
    QCOMPARE(campo(record[4], 11, 70), u"VIA ROMA  1"_s.leftJustified(30) + u"40068SAN LAZZARO DI SAVENA  BO"_s);
    QCOMPARE(campo(record[5], 51, 90).trimmed(), u"Iscritto all'albo N.102"_s);
    QCOMPARE(record[6].trimmed(), u"5100000010000000002"_s);
    QCOMPARE(campo(record[7], 94, 94), u"P"_s);
    // The closing record counts 2 orders, 46000 cents and 16 records, the heading and itself
    // included.
    QCOMPARE(campo(record[15], 46, 89), u"0000002"_s + u"000000000046000"_s + QString(15, u'0') + u"0000016"_s);
    const QStringList elenco = prova.record(u"RuoliEsteso.txt"_s);
    QCOMPARE(elenco.size(), 12);
    QCOMPARE(elenco[0].trimmed(), u"1  BIANCO' UGO"_s);
    QCOMPARE(elenco[3], u"Importo EUR 230,00"_s);
    QCOMPARE(elenco.last(), u"Importo totale € 460,00"_s);

    // Who is asked for his unpaid dues gets them all, whatever these say.
    const auto attive = [&] {
        return std::ranges::count_if(std::array{u"cmbTipoQuota", u"cmbRata", u"cmbPagamento0", u"cmbVersamento0"},
                                     [&](const char16_t *casella) { return finestra.attivo(casella); });
    };
    QCOMPARE(attive(), 4);
    finestra.scegli(u"optInsoluti", u"Aggiungi gli insoluti dell'anno di competenza");
    QCOMPARE(attive(), 0);
    finestra.spunta(u"chkPersone2");
    // This layout clears and locks chkPersone2 and gives the four boxes back. Its file has one
    // record of 512 characters plus CRLF for each of the two debtors, with no heading or closing
    // record.
    finestra.scegli(u"cmbTracciato", u"CO.RI.T - tracciato input ridotto");
    QVERIFY(!finestra.spuntato(u"chkPersone2") && !finestra.attivo(u"chkPersone2"));
    QCOMPARE(attive(), 4);
    finestra.premi(u"cmdElabora");
    QCOMPARE(leggiFile(prova.percorso(u"Ruoli.txt"_s)).size(), 2 * 514);
}

void TestOrdini::dubbi()
{
    RegistroFile prova;
    prova.deve(1, 2026, 230);
    // The due expires on the tests' own day, which does not yet count as expired.
    prova.db.eseguiTutti(
        u"UPDATE quote_dovute SET dt_scadenza = '2026-03-16';"
        "UPDATE ragioniere SET ds_ind_res = 'VIA PO', ds_comune_res = 'IMOLA', cd_cap_res = '40026'"_s);
    clsExportQuote scelte = scelteMav(prova);
    scelte.SiglaStato = u"IT"_s;
    scelte.CheckDigit = u"60"_s;
    scelte.Cin = u"X"_s;
    scelte.ABI = u"05428"_s;
    scelte.CAB = u"11101"_s;
    scelte.Conto = u"123456"_s;
    QCOMPARE(dubbiSuiMav(prova.sessione, scelte), QString());
    QVERIFY(scelte.PreparaFile(prova.sessione));
    // The account number is filled with zeros to twelve digits.
    QCOMPARE(delTipo(prova, u"16"), {u"IT60X0542811101000000123456"_s});
    // With 61 the IBAN fails its mod 97 check. The UPDATE below strikes both members, but only the
    // first has a due, so each line counts one debtor.
    scelte.CheckDigit = u"61"_s;
    prova.db.esegui(u"UPDATE ragioniere SET cd_cap_res = '', cd_fiscale = NULL"_s);
    QCOMPARE(dubbiSuiMav(prova.sessione, scelte), u"Le coordinate IBAN del conto da accreditare sono errate.\n"
                                                  "Debitori con indirizzo incompleto: 1 (D'AMICO ANNA)\n"
                                                  "Debitori senza codice fiscale: 1 (D'AMICO ANNA)"_s);
}

void TestOrdini::selezione_data()
{
    QTest::addColumn<QString>("sql");
    QTest::addColumn<Ritocco>("ritocco");
    QTest::addColumn<QString>("attesi"); // debtor:euro
    const auto caso = [](const char *nome, const QString &sql, const Ritocco &ritocco, const QString &attesi) {
        QTest::newRow(nome) << sql << ritocco << attesi;
    };
    const Ritocco niente = [](auto &) {};
    const Ritocco precedenti = [](auto &s) { s.insoluti = Insoluti::Precedenti; };
    const QString primo = u"UPDATE ragioniere SET %1 WHERE cd_matr = 1"_s;
    // The dues are those that selezione sets up. For 2026 the first member owes 90 of 100 and an
    // instalment of 50, together 140.
    caso("open amounts", {}, niente, u"2:30 1:140"_s);
    caso(
        "every class, up to the year", {},
        [](auto &s) {
            // The 55 of 2025 brings her to 195 and the company's 9 of 2024 comes in, while the
            // trainee's 1000 of 2027 stays out.
            s.insoluti = Insoluti::Precedenti;
            s.TipoPersonaPraticanti = s.TipoPersonaSTP = true;
        },
        u"2:30 1:195 P1:7 A1:9"_s);
    // What she has paid is part of what was asked, whoever got it.
    const QString conAggio = u"UPDATE quote_pagate SET ip_aggioEuro = 500, ip_incassatoEuro = 500"_s;
    // Of the 10 paid, 5 are now fee and 5 cashed. The first due must still be open for 90, not 95.
    caso(
        "of the year, with the agent's fee", conAggio, [](auto &s) { s.insoluti = Insoluti::DellAnno; },
        u"2:30 1:140"_s);
    caso("earlier, with the agent's fee", conAggio, precedenti, u"2:30 1:195"_s);
    caso(
        "instalments apart", {}, [](auto &s) { s.NumeroRata = clsExportQuote::Suddivise; }, u"2:30 1:90 1:50"_s);
    caso(
        "one instalment", {}, [](auto &s) { s.NumeroRata = 2; }, u"1:50"_s);
    // The 30 is below the minimum and drops out; the 50, equal to it, still counts within the 140.
    caso(
        "exactly the minimum", {}, [](auto &s) { s.ImportoMinimo = Euro::daCentesimi(5000); }, u"1:140"_s);
    // 3000 - 2999 leaves one cent, for which no order is made.
    caso("a single cent", u"UPDATE quote_dovute SET ip_abbuonoEuro = 2999 WHERE cd_matr = 2"_s, niente, u"1:140"_s);
    caso(
        "no channel", u"UPDATE quote_dovute SET cd_tip_versamento = NULL WHERE cd_matr = 2"_s,
        [](auto &s) { s.TipoVersamento = u"Null"_s; }, u"2:30"_s);
    // S keeps her due of 50 and drops the 90 typed P. The UPDATE goes by key alone and types the
    // trainee's due P as well, yet that one is kept.
    caso(
        "the type is for members alone; a single due has none",
        u"UPDATE quote_dovute SET tipo = IIF(ip_quotaEuro = 5000, 'S', 'P') WHERE cd_matr = 1"_s,
        [](auto &s) {
            s.TipoQuota = u"S"_s;
            s.TipoPersonaPraticanti = true;
        },
        u"1:50 P1:7"_s);
    caso("suspended", primo.arg(u"cd_stato_attuale = 'SO'"), niente, u"2:30"_s);
    caso(
        "cancelled, included", primo.arg(u"cd_stato_attuale = 'CA'"), [](auto &s) { s.IncludiCancellati = true; },
        u"2:30 1:140"_s);
    caso("dead, still to be cancelled", primo.arg(u"fl_decesso = 'S'"), niente, u"2:30 1:140"_s);
    caso("back from the special list", primo.arg(u"cd_stato_elenco = 'CA'"), niente, u"2:30 1:140"_s);
    // The swap asks for the special list without the register. She is cancelled from the register
    // but enrolled in the list, so her dues are taken.
    caso(
        "special list alone", primo.arg(u"fl_iscritto_elenco = 1, cd_stato_attuale = 'CA', cd_stato_elenco = 'IS'"),
        [](auto &s) { std::swap(s.TipoPersonaES, s.TipoPersonaProfessionisti); }, u"1:140"_s);
    // Enrolled on the first day of the year, she drops out altogether, her dues of 2026 included.
    caso("new members leave the unpaid dues", primo.arg(u"dt_iscrizione = '2026-01-01'"), precedenti, u"2:30"_s);
    caso(
        "the debtor's own kind", primo.arg(u"cd_tip_pagamento = '3'"), [](auto &s) { s.TipoPagamentoAnag = u"4"_s; },
        u"2:30"_s);
    // A lone quote is looked up like other values: no SQL error, no orders, and still a successful
    // run.
    caso("nobody", {}, [](auto &s) { s.TipoPagamento = u"'"_s; }, {});
}

void TestOrdini::selezione()
{
    QFETCH(QString, sql);
    QFETCH(Ritocco, ritocco);
    QFETCH(QString, attesi);
    RegistroFile prova;
    prova.deve(1, 2025, 55);
    prova.paga(prova.deve(1, 2026, 100), 10);
    prova.db.esegui(u"UPDATE quote_dovute SET pr_rata = '2' WHERE progressivo = ?"_s, prova.deve(1, 2026, 50));
    prova.deve(2, 2026, 30);
    prova.deve(1, 2026, 7, u"P"_s);
    prova.deve(1, 2027, 1000, u"P"_s);
    prova.deve(1, 2024, 9, u"A"_s);
    prova.db.eseguiTutti(sql);
    clsExportQuote scelte = scelteMav(prova);
    ritocco(scelte);
    QVERIFY(scelte.PreparaFile(prova.sessione));
    QStringList ordini;
    // A record 14 is one order. The division turns its cents into euros, so 14000 reads 140.
    for (const QString &record : prova.record(u"Ruoli.txt"_s)) {
        if (record.startsWith(u" 14"))
            ordini << u"%1:%2"_s.arg(campo(record, 98, 113).trimmed()).arg(campo(record, 34, 46).toInt() / 100.0);
    }
    QCOMPARE(ordini.join(u' '), attesi);
}

void TestOrdini::debitore_data()
{
    QTest::addColumn<QString>("edizione");
    QTest::addColumn<QString>("cliente");
    QTest::addColumn<QString>("colonne");
    QTest::addColumn<QString>("atteso");
    const auto caso = [](const char *nome, const QString &edizione, const QString &cliente, const QString &colonne,
                         const QString &atteso) { QTest::newRow(nome) << edizione << cliente << colonne << atteso; };
    // With fl_Cartella empty the office address asked for in debitore is used; if that is blank,
    // as in the next case, the home address steps in.
    caso("office", u"TESSAVORNE"_s, {}, u"fl_Cartella = NULL"_s, u"D'AMICO ANNA|STUDIO|Iscritto all'albo N.101"_s);
    caso("no office", u"TESSAVORNE"_s, {}, u"ds_ind_studio = ''"_s, u"D'AMICO ANNA|CASA|Iscritto all'albo N.101"_s);
    // With 1 the order goes to the office, and here the name also tells in care of whom. The cases
    // below with 2 and 9 go to the home address.
    caso("care of", u"DORVALIS"_s, {}, u"fl_Cartella = '1'"_s,
         u"D'AMICO ANNA c/o ALFA|STUDIO|Iscritto all'albo N. A 12"_s);
    // The number is filled to five digits and followed by its check letter, while the old order in
    // the next case prints a plain 12.
    caso("checked number", u"FALCORIN"_s, u"QZA-01"_s, u"fl_Cartella = '2', controllo_qza01 = 'K'"_s,
         u"D'AMICO ANNA|CASA|Iscritto all'albo N. 00012 K"_s);
    caso("old order", u"FALCORIN"_s, u"QZA-03"_s, u"fl_Cartella = '9', fl_old_ordinamento = 1"_s,
         u"D'AMICO ANNA|CASA|Iscritto all'albo N. 12"_s);
    caso("special list", u"MERIDANT"_s, {}, u"fl_Cartella = '2', fl_iscritto_elenco = 1, nr_elenco = 5"_s,
         u"D'AMICO ANNA|CASA|Elenco speciale N. 5"_s);
}

void TestOrdini::debitore()
{
    QFETCH(QString, edizione);
    QFETCH(QString, cliente);
    QFETCH(QString, colonne);
    QFETCH(QString, atteso);
    RegistroFile prova(edizione, cliente);
    prova.deve(1, 2026, 10);
    // colonne runs last, so it can overwrite what is set here for all cases, such as
    // ds_ind_studio. Without tax code and note, records 30, 40 and 50 hold just the name, the
    // address and the register text.
    prova.db.eseguiTutti(u"UPDATE ragioniere SET ds_ind_studio = 'STUDIO', ds_ind_res = 'CASA', cd_fiscale = NULL, "
                         "ds_presso_studio = 'ALFA', \"Set\" = 'A', nr_sezione = 12; UPDATE ragioniere SET "_s
                         + colonne);
    clsExportQuote scelte = scelteMav(prova);
    scelte.note.clear();
    scelte.TipoIndirizzo = 1;
    scelte.TipoPersonaES = scelte.TipoPersonaPraticanti = true;
    QVERIFY(scelte.PreparaFile(prova.sessione));
    QCOMPARE((delTipo(prova, u"30") + delTipo(prova, u"40") + delTipo(prova, u"50")).join(u'|'), atteso);
}

void TestOrdini::descrizioni()
{
    RegistroFile prova;
    prova.deve(1, 2026, 10);
    clsExportQuote scelte = scelteMav(prova);
    scelte.SiglaStato = u"IT"_s;
    scelte.CheckDigit = u"60"_s;
    scelte.Cin = u"X"_s;
    // A date chosen here takes the place of the due's own: 011226 in record 14, not 310126.
    scelte.DataScadenza = {2026, 12, 1};
    prova.impostazioni.ScriviByNome(u"MavRiga50Stringa55"_s, u"0"_s);
    QVERIFY(scelte.PreparaFile(prova.sessione));
    // No account is set, so the coordinates end after the CAB.
    QCOMPARE(delTipo(prova, u"16"), {u"IT60X0306902400"_s});
    QCOMPARE(campo(prova.record(u"Ruoli.txt"_s)[1], 23, 28), u"011226"_s);
    // The added record 16 moves record 50 to index 6. With the setting at 0 its second part starts
    // at position 66, after 55 characters, and not at 51, after 40.
    QCOMPARE(campo(prova.record(u"Ruoli.txt"_s)[6], 66, 73), u"Iscritto"_s);

    scelte.UsaMavRecord59 = DescrizioneDebito::DaFile;
    // A record 59 holds two lines of 55 characters, so three lines make two records. Record 50
    // gives way to them.
    scelte.FileTestoRecord59 = prova.file(u"testo.txt"_s, "uno\r\ndue\r\ntre\r\n");
    QVERIFY(scelte.PreparaFile(prova.sessione));
    QCOMPARE(delTipo(prova, u"59"), QStringList({u"uno due"_s, u"tre"_s}));
    QVERIFY(delTipo(prova, u"50").isEmpty());
    // Of the 45 lines just 40 are written, as the limit is 20 records.
    prova.file(u"testo.txt"_s, QByteArray("riga\n").repeated(45));
    QVERIFY(scelte.PreparaFile(prova.sessione));
    QCOMPARE(delTipo(prova, u"59").size(), 20);

    // With 62 characters the address is longer than a line of 55. It runs on into the second half
    // of its record instead of being cut, and the note follows in the next one.
    const QString lungo = QString(55, u'a') + u"@pec.it"_s;
    prova.db.esegui(u"UPDATE ragioniere SET ds_internet = 'a@b.it', ds_legalmail = ?"_s, lungo);
    scelte.UsaMavRecord59 = DescrizioneDebito::Pec;
    QVERIFY(scelte.PreparaFile(prova.sessione));
    QCOMPARE(delTipo(prova, u"59"), QStringList({u"EML"_s + lungo, u"Quota 2026 Iscritto all'albo N.101"_s}));
    scelte.UsaMavRecord59 = DescrizioneDebito::Email;
    QVERIFY(scelte.PreparaFile(prova.sessione));
    QCOMPARE(prova.record(u"RuoliEsteso.txt"_s)[2], u"Email a@b.it"_s);

    QVERIFY(Quote::descrizioneCreditore(prova.db).startsWith(u"COLLEGIO DI PROVA di "));
    prova.db.esegui(u"UPDATE collegio_provinciale SET ds_collegio = 'ORDINE DELL''EMILIA-ROMAGNA'"_s);
    QVERIFY(Quote::descrizioneCreditore(prova.db).startsWith(u"ORDINE DELL'EMILIA-ROMAGNA  "));
}

void TestOrdini::estrattoConto()
{
    RegistroFile prova;
    // This gives 25 dues, more than the 20 lines a statement can hold; the company with the same
    // key adds one of its own.
    for (int anno = 2002; anno <= 2026; ++anno)
        prova.deve(1, anno, 100);
    prova.deve(1, 2026, 5, u"A"_s);
    // The 250 cents marked as paid on the due of 2003 make the run warn about the amounts, yet the
    // statement still deducts them: 100 - 2,50 = 97,5.
    prova.db.eseguiTutti(u"UPDATE quote_dovute SET Causale = cd_tip_collegio || cd_ann_comp;"
                         "UPDATE quote_dovute SET quota_pagataEuro = 250 WHERE progressivo = 2"_s); // by no payment
    clsExportQuote scelte = scelteMav(prova);
    scelte.UsaMavRecord59 = DescrizioneDebito::EstrattoConto;
    scelte.insoluti = Insoluti::Precedenti;
    scelte.TipoPersonaSTP = true;
    QVERIFY(scelte.PreparaFile(prova.sessione));
    QCOMPARE(prova.dialogo.detti(), {u"Importi incongruenti D'AMICO ANNA cd_matr: 1"_s});
    const QStringList righe = delTipo(prova, u"59");
    // The member's statement stops at 20 records and the company's single one follows at index 20.
    // Here a record holds one due, unlike the two lines of a text file.
    QCOMPARE(righe.size(), 21);
    QCOMPARE(QStringList({righe[0], righe[1], righe[20]}),
             QStringList({u"C2002 100 EURO"_s, u"C2003 97,5 EURO"_s, u"A2026 5 EURO"_s}));
    QCOMPARE(prova.record(u"RuoliEsteso.txt"_s)[4], u"E/C MAGGIORE DI 20 RIGHE: D'AMICO ANNA cd_matr: 1"_s);
}

void TestOrdini::erroreLasciaIlFile()
{
    RegistroFile prova;
    prova.deve(1, 2026, 10);
    // This is 2,000,000,000 cents, ten digits where the CO.RI.T amount has nine.
    prova.deve(2, 2026, 20'000'000); // too much for the roll
    clsExportQuote scelte = scelteMav(prova);
    prova.file(u"Ruoli.txt"_s, "vecchio");
    scelte.tracciato = TracciatoExport::Corit;
    // A debtor who cannot be written gives false and a message with his name, whereas the
    // interruption below leaves PreparaFile as an exception.
    QVERIFY(!scelte.PreparaFile(prova.sessione));
    CONTIENE(prova.dialogo.detti().join(u'|'), u"BIANCÒ-UGO");
    // It lives to the end of the test and so stops both runs of the loop.
    const UtenteImpaziente utente;
    for (const auto tracciato : {TracciatoExport::Corit, TracciatoExport::Mav}) {
        scelte.tracciato = tracciato;
        QVERIFY_THROWS_EXCEPTION(Interrotto, scelte.PreparaFile(prova.sessione));
    }
    QCOMPARE(leggiFile(scelte.PathFileExport), "vecchio");
}

void TestOrdini::corit()
{
    RegistroFile prova;
    // Three instalments of 70 become one record: 03 for their number, TR for one every three
    // months, the first date and 21000 cents in all.
    for (const QString &giorno : {u"2026-01-31"_s, u"2026-04-30"_s, u"2026-07-31"_s}) {
        prova.db.esegui(u"UPDATE quote_dovute SET max_rata = 3, dt_scadenza = ? WHERE progressivo = ?"_s, giorno,
                        prova.deve(1, 2026, 70));
    }
    // This due goes into a record of its own, whose amount follows ip_quota: 15000000 gives
    // 000150000 cents, not the 7700 of the 77 euros.
    prova.db.esegui(u"UPDATE quote_dovute SET ip_quota = 15000000 WHERE progressivo = ?"_s, prova.deve(1, 2026, 77));
    prova.deve(1, 2026, 5, u"P"_s);
    prova.db.eseguiTutti(u"UPDATE ragioniere SET fl_recapito = '1', ds_ind_studio = 'STUDIO', cd_cap_studio = '184';"
                         "UPDATE collegio_provinciale SET cd_ente_pubblico = '42'"_s);
    clsExportQuote scelte = scelteMav(prova);
    scelte.tracciato = TracciatoExport::Corit;
    QVERIFY(scelte.PreparaFile(prova.sessione));
    const QStringList record = prova.record(u"Ruoli.txt"_s);
    QCOMPARE(record.size(), 2);
    // Two blanks stand where the other record has TR, as a single due has no interval.
    QCOMPARE(campo(record[0], 281, 312), u"01  3101202600015000020260000001"_s);
    // Short numbers are filled with zeros: 42 becomes 000042 and the postcode 184 becomes 00184.
    QCOMPARE(campo(record[1], 1, 76).simplified(), u"0000420000000002D'AMICO-ANNA STUDIO 00184"_s);
    QCOMPARE(campo(record[1], 109, 116), u"00000000"_s);
    QCOMPARE(campo(record[1], 281, 322), u"03TR3101202600002100020260000002Quota 2026"_s);
}

void TestOrdini::coritAllEstero()
{
    RegistroFile prova;
    prova.deve(1, 2026, 10);
    prova.deve(2, 2026, 10);
    // A postcode with letters does not fit the numeric field and becomes 00000. Key 1 comes first
    // in this layout, while the MAV file puts the second member ahead.
    prova.db.eseguiTutti(u"UPDATE ragioniere SET ds_ind_res = 'VIA PO', cd_cap_res = '40026', fl_recapito = '2';"
                         "UPDATE ragioniere SET cd_cap_res = 'SW1A' WHERE cd_matr = 2"_s);
    clsExportQuote scelte = scelteMav(prova);
    scelte.tracciato = TracciatoExport::Corit;
    QVERIFY(scelte.PreparaFile(prova.sessione));
    const QStringList record = prova.record(u"Ruoli.txt"_s);
    QCOMPARE(campo(record[0], 72, 76) + u' ' + campo(record.value(1), 72, 76), u"40026 00000"_s);
}

// The first instalment is paid, half of the second; another has nothing left to pay.
void TestOrdini::coritSoloAperto()
{
    RegistroFile prova;
    for (const int mese : {1, 4, 7}) {
        const qint64 dovuta = prova.deve(1, 2026, 70);
        prova.db.esegui(u"UPDATE quote_dovute SET max_rata = 3, dt_scadenza = ? WHERE progressivo = ?"_s,
                        QDate(2026, mese, 30), dovuta);
        if (mese < 7)
            prova.paga(dovuta, mese == 1 ? 70 : 35);
    }
    prova.paga(prova.deve(2, 2026, 70), 70);
    clsExportQuote scelte = scelteMav(prova);
    scelte.tracciato = TracciatoExport::Corit;
    QVERIFY(scelte.PreparaFile(prova.sessione));
    const QStringList record = prova.record(u"Ruoli.txt"_s);
    QCOMPARE(record.size(), 1);
    // Two instalments are left, from 30 April on, with 35 + 70 = 105 euros. The second member has
    // paid in full and gets no record.
    QCOMPARE(campo(record[0], 281, 305), u"02TR300420260000105002026"_s);
}

void TestOrdini::periodicita()
{
    // The code comes from the months between the first and last date, divided by the gaps between
    // instalments: January to June is 5, over 2 gaps.
    QCOMPARE(CodicePeriodicita(3, {2026, 1, 31}, {2026, 6, 1}), u"BI"_s); // 2,5 goes to the even number
    // The days do not count: 30 September to 1 March is taken as six months, over a single gap.
    QCOMPARE(CodicePeriodicita(2, {2025, 9, 30}, {2026, 3, 1}), u"SE"_s);
    // Eleven months match no code, and a missing date gives the same answer.
    QCOMPARE(CodicePeriodicita(2, {2026, 1, 31}, {2026, 12, 31}), u"errore"_s);
    QCOMPARE(CodicePeriodicita(2, {}, {2026, 12, 31}), u"errore"_s);
}

PROVA(TestOrdini)
#include "test_orders.moc"
