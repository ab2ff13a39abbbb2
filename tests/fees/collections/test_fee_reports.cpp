#include "fees/accounts.h"
#include "fees/collections/reports/fee_reports.h"
#include "registers/lists/requests.h"
#include "support/member_life.h"
#include "support/stand_in.h"

using namespace Quote;
using enum SceltaStampaQuote::Tipo;

class TestStampeQuote : public QObject
{
    Q_OBJECT

private slots:
    void contenuto_data();
    void contenuto();
    void soloScaduti();
    void chiEPassatoResta();
    void estrattoDiUnoSolo();
    void consiglioNazionale();
    void bollini();
};

void TestStampeQuote::contenuto_data()
{
    QTest::addColumn<SceltaStampaQuote>("scelta");
    QTest::addColumn<QString>("atteso");
    const auto caso = [](const char *nome, const SceltaStampaQuote &scelta, const QString &atteso) {
        QTest::newRow(nome) << scelta << atteso;
    };
    caso("defaulters, without their balanced year", {.tipo = EstrattiMorosi}, u"Totale generale 0,00 100,00 50,00"_s);
    caso("in credit", {.tipo = EstrattiACredito, .soloRiepilogo = true},
         u"Saldo 102 BIANCHI UGO 0,00 10,00 15,00 -5,00"_s);
    caso("up to a number", {.tipo = Estratti, .alNumero = 101}, u"Totale generale 20,00 180,00 130,00"_s);
    caso("two years open", {.tipo = Estratti, .almenoDueInsoluti = true}, u"Totale generale 20,00 180,00"_s);
    caso("trainees", {.tipo = Estratti, .soggetti = Soggetti::Praticanti}, u"Totale generale 0,00 7,00 3,00"_s);
    caso("companies", {.tipo = Estratti, .soggetti = Soggetti::Societa}, u"DITTA 2025"_s);
    caso("letter", {.tipo = LettereMorosi}, u"Gent.ma D'AMICO ANNA VIA ALTRA 1"_s);
    caso("payments", {.tipo = Pagamenti, .anno = 2025}, u"(righe: 2) 65,00"_s);
    caso("payments of a flow", {.tipo = Pagamenti, .anno = 2025, .flusso = u"L'UNO"_s}, u"(righe: 1) 15,00"_s);
    caso("payments received in a year", {.tipo = Pagamenti, .anno = 2026, .annoDelMovimento = true},
         u"(righe: 1) 15,00"_s);
    caso("payments by the day of credit, of which some have none",
         {.tipo = Pagamenti, .anno = 2025, .dal = {2026, 1, 10}, .al = {2026, 1, 10}, .perAccredito = true},
         u"(righe: 1) 15,00"_s);
    caso("who has paid, though his credit has no day",
         {.tipo = EstrattiMorosi, .al = {2026, 12, 31}, .perAccredito = true, .dallAnno = 2025},
         u"Totale generale 0,00 100,00 50,00"_s);
    caso("write-offs", {.tipo = Abbuoni, .anno = 2024}, u"(righe: 1) 100,00 80,00 20,00"_s);
    caso("a year with a write-off", {.tipo = Resoconto, .anno = 2024},
         u"Totale abbuoni 20,00 Totale versato 80,00 Da incassare 0,00"_s);
    caso("the year", {.tipo = Resoconto, .anno = 2025},
         u"Totale quote 110,00 Totale abbuoni 0,00 Totale versato 65,00 Da incassare 50,00 Versato in più 5,00"_s);
}

void TestStampeQuote::contenuto()
{
    QFETCH(SceltaStampaQuote, scelta);
    QFETCH(QString, atteso);
    RegistroConti prova;
    prova.paga(prova.deve(1, 2024, 100), 80);
    prova.paga(prova.deve(1, 2025, 100), 50);
    prova.paga(prova.deve(prova.iscritto(u"BIANCHI"_s, u"UGO"_s), 2025, 10), 15);
    prova.paga(prova.deve(1, 2025, 7, u"P"_s), 3);
    prova.deve(1, 2025, 9, u"A"_s);
    prova.db.eseguiTutti(u"UPDATE quote_dovute SET ip_abbuonoEuro = 2000 WHERE progressivo = 1;"
                         "UPDATE quote_pagate SET dt_versamento = '2026-01-10', ds_supporto_mav = 'L''UNO' "
                         "WHERE progressivo = 3;"
                         "INSERT INTO altri_recapiti (cd_classe, cd_matr, progressivo_recapito, ds_indirizzo, "
                         "flg_invio_corr) VALUES ('C', 1, 1, 'VIA ALTRA 1', 1)"_s);
    CONTIENE(prova.testo(stampaQuote(prova.sessione, scelta)), atteso);
}

// Next year's fee is there, and she has paid it: up to a day that doesn't settle this year's.
void TestStampeQuote::soloScaduti()
{
    RegistroConti prova;
    prova.deve(1, 2025, 275);
    prova.paga(prova.deve(1, 2027, 70), 70);
    prova.db.esegui(u"UPDATE quote_pagate SET dt_versamento = '2026-03-02'"_s);
    prova.deve(prova.iscritto(u"NERI"_s, u"UGO"_s), 2027, 70);
    prova.deve(prova.iscritto(u"VERDI"_s, u"EVA"_s, {{u"fl_decesso"_s, u"S"_s}}), 2025, 100);
    const QDate oggi = prova.dialogo.oggi();
    const auto stampa = [&](const SceltaStampaQuote &scelta) {
        return prova.testo(stampaQuote(prova.sessione, scelta));
    };
    CONTIENE(stampa({.tipo = EstrattiMorosi}), u"Totale generale 0,00 445,00 0,00"_s);
    CONTIENE(stampa({.tipo = EstrattiMorosi, .al = oggi}), u"Totale generale 0,00 375,00 0,00"_s);
    CONTIENE(stampa({.tipo = Estratti, .al = oggi}), u"Totale generale 0,00 375,00 70,00"_s);
    const QString lettere = stampa({.tipo = LettereMorosi, .al = oggi});
    QVERIFY(lettere.contains(u"275,00") && !lettere.contains(u"NERI") && !lettere.contains(u"VERDI"));

    Pilota stampe(prova.sessione, u"frmQuoteStampa2");
    stampe.scegli(u"cmb", u"Lettera E/C Morosi");
    QCOMPARE(stampe.testo(u"txtDataAl"), testoData(oggi));
    stampe.scegli(u"cmb", u"Elenco E/C Morosi");
    QCOMPARE(stampe.testo(u"txtDataAl"), QString());
    stampe.scrivi(u"txtDataAl", u"31/12/2026");
    stampe.scegli(u"cmb", u"Lettera E/C Morosi");
    stampe.scegli(u"cmb", u"Elenco E/C");
    QCOMPARE(stampe.testo(u"txtDataAl"), u"31/12/2026"_s);
}

// The Ravi's run charged her for 2025; in January she passed to the Elenco Speciale, whose run charges her for 2026.
void TestStampeQuote::chiEPassatoResta()
{
    RegistroConti prova;
    prova.paga(prova.deve(1, 2025, 100), 60);
    prova.paga(prova.deve(1, 2026, 30), 20);
    prova.paga(prova.deve(1, 2023, 9), 8); // charged by no run
    prova.db.eseguiTutti(
        u"INSERT INTO quote_param (cd_anno, nr_albo, tipo, id_emissione, fl_elenco) VALUES (2025, 0, 'P', 1, 0), "
        "(2026, 0, 'P', 2, 1);"
        "UPDATE quote_dovute SET id_emissione = cd_ann_comp - 2024 WHERE cd_ann_comp > 2023;"
        "UPDATE ragioniere SET fl_iscritto_elenco = 1, nr_collegio = 9, nr_elenco = 9;"
        "UPDATE status_ragioniere SET nr_collegio = 7"_s);
    scriviEvento(prova.db, 1, u"AL CA TE 2026-01-02 2026-01-02 - - 7"_s);
    scriviEvento(prova.db, 1, u"EL IS TA 2026-01-02 - - - 9"_s);
    const auto conto = [&](int anno, Soggetti soggetti, SceltaStampaQuote::Tipo tipo = Resoconto) {
        stampaQuote(prova.sessione, {.tipo = tipo, .soggetti = soggetti, .anno = anno});
        return prova.righe(u"SELECT NumeroTesto || ' ' || (ImportoVersato / 100) FROM qStampa"_s);
    };
    QCOMPARE(conto(2025, Soggetti::Albo), u"7 60"_s);
    QCOMPARE(conto(2025, Soggetti::Albo, Pagamenti), u"7 60"_s);
    QCOMPARE(conto(2025, Soggetti::Elenco), QString());
    QCOMPARE(conto(2026, Soggetti::Albo), QString());
    QCOMPARE(conto(2026, Soggetti::Elenco), u"9 20"_s);
    QCOMPARE(conto(2023, Soggetti::Elenco), u"9 8"_s);
}

void TestStampeQuote::estrattoDiUnoSolo()
{
    RegistroConti prova;
    prova.deve(1, 2025, 100);
    prova.deve(prova.iscritto(u"BIANCHI"_s, u"UGO"_s, {{u"nr_collegio"_s, 101}, {u"nr_albo"_s, 2}}), 2025, 10);
    Pilota conto(prova.sessione, u"frmQuoteEC", {.classe = u"C"_s, .cdMatr = 1});
    conto.quandoSiApre(u"frmQuoteStampa2", [](Pilota &stampe) {
        QCOMPARE(stampe.testo(u"cmb") + stampe.testo(u"mskNumAl"), u"Elenco E/C101"_s);
        QVERIFY(!stampe.attivo(u"mskAnno"));
        stampe.premi(u"cmdStampa1");
    });
    conto.premi(u"stampa_estratto_conto");
    QCOMPARE(prova.righe(u"SELECT CognomeNome FROM tmp_quote_dovute_pagate"_s), u"D'AMICO ANNA"_s);
}

void TestStampeQuote::consiglioNazionale()
{
    RegistroConti prova(u"NEBROVA"_s);
    Pilota stampe(prova.sessione, u"frmQuoteStampa2");
    stampe.scegli(u"cmb", u"Elenco E/C");
    QVERIFY(stampe.attivo(u"mskNrSezioneDal") && !stampe.attivo(u"cmbSezione")); // no sections to choose from
    QVERIFY_THROWS_EXCEPTION(Rifiuto, stampaQuote(prova.sessione, {Nazionale}));
    prova.paga(prova.deve(1, 2025, 150), 30);
    for (int rata = 0; rata < 3; ++rata)
        prova.paga(prova.deve(1, 2026, 75), 75);
    prova.db.eseguiTutti(u"UPDATE quote_dovute SET ip_quota_CN_Euro = 4000;"
                         "UPDATE quote_dovute SET max_rata = 2, pr_rata = progressivo - 1 WHERE progressivo IN (2, 3);"
                         "UPDATE quote_dovute SET fl_m = 1, ip_quota_CN_Euro = 500 WHERE progressivo = 4"_s);
    CONTIENE(prova.testo(stampaQuote(prova.sessione, {Nazionale})), u"(righe: 2) 30,00 0,00 40,00 5,00");
    stampe.scegli(u"cmb", u"Elenco Pagamenti per CNOG"); // all categories are chosen, and he has none
    stampe.premi(u"cmdStampa1");
    QCOMPARE(prova.dialogo.detti(), QStringList());

    // Two reports give the share once.
    prova.db.eseguiTutti(u"DELETE FROM quote_pagate WHERE cd_ann_comp = '2026';"
                         "UPDATE quote_dovute SET fl_m = 0, ip_quota_CN_Euro = 4000"_s);
    inserisci(
        prova.db,
        Versamento{.cdMatr = 1, .anno = 2025, .dovuta = 1, .data = {2025, 9, 1}, .incassato = Euro::daCentesimi(5000)});
    const auto semestre = [&](QDate dal, QDate al) {
        stampaQuote(prova.sessione, {.tipo = Nazionale, .dal = dal, .al = al});
        return prova.righe(u"SELECT QuotaCNAP, QuotaCNAA FROM tmp_quote_cn"_s);
    };
    QCOMPARE(semestre({2025, 1, 1}, {2025, 6, 30}), u"3000|"_s);
    QCOMPARE(semestre({2025, 7, 1}, {2025, 12, 31}), u"1000|"_s);
}

void TestStampeQuote::bollini()
{
    RegistroConti prova(u"TESSAVORNE"_s, u"QZA-08"_s);
    prova.paga(prova.deve(1, 2026, 100), 100);
    prova.db.esegui(u"INSERT INTO Settori_Rag (cd_matr, Sezione) VALUES (1, 'A')"_s);
    const int senzaSettori = prova.iscritto(u"NERI"_s, u"UGO"_s, {{u"Set"_s, u"B"_s}});
    prova.paga(prova.deve(senzaSettori, 2026, 100), 100);
    const Controfigura etichette(u"frmetic");
    const Controfigura avvisi(u"frmParametri8");
    Pilota stampe(prova.sessione, u"frmQuoteStampa2");
    stampe.scegli(u"cmb", u"Elenco Pagamenti");
    stampe.premi(u"cmdBollini");
    QCOMPARE(prova.dialogo.detti(), {u"Occorre indicare la data di partenza e di termine dei pagamenti"_s});
    stampe.scrivi(u"txtDataDal", u"01/01/2026");
    stampe.scrivi(u"txtDataAl", u"31/03/2026");
    stampe.premi(u"cmdBollini");
    QCOMPARE(avvisi.ricevuto().testo, u"Nessun tesserino valido rilevato per D'AMICO ANNA\n"
                                      "Nessun tesserino valido rilevato per NERI UGO\n"_s);
    const auto &richiesta = etichette.ricevuto().dati.come<RichiestaEtichette>();
    QCOMPARE(richiesta.chiavi, (QList{1, senzaSettori}));
    QCOMPARE(richiesta.parametri, u"DataRegIni=01/01/2026\r\nDataRegFin=31/03/2026\r\nTipo=P"_s);
}

PROVA(TestStampeQuote)
#include "test_fee_reports.moc"
