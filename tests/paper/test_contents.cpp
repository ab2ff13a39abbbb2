/*
 * Checks the text of printed lists and letters against rows written so that a wrong column, key or
 * grouping would show. Each test opens a register of its own, writes the telling values into it,
 * prints with the program's functions and searches the text that comes out. D'AMICO and
 * TIROCINANTE are already in that register; the others are added by the tests.
 */
#include "fees/accounts.h"
#include "fees/reminders/defaulters_list.h"
#include "fees/reminders/defaulters_report.h"
#include "fees/reminders/reminder_letter.h"
#include "prints/data/exam_query.h"
#include "prints/data/report_printing.h"
#include "prints/lists/custom_print.h"
#include "prints/lists/member_list.h"
#include "prints/lists/user_reports.h"
#include "registers/lists/selection.h"
#include "registers/other/groups/groups.h"
#include "registers/trainees/print/custom_print.h"

// Where a page can look right and say something else: a column that has a twin, a key that looks like a number.
class TestContenuti : public QObject
{
    Q_OBJECT

private slots:
    void ilGiornoDellElencoSpeciale();
    void ilNumeroDeiPraticanti_data();
    void ilNumeroDeiPraticanti();
    void ilRichiedenteNonHaNumero();
    void gruppiConLoStessoNome();
    void ilCanaleDeiMorosi();
    void laMoraNonELaQuota();
};

// He left the Ravi for the special list, and that one years later.
void TestContenuti::ilGiornoDellElencoSpeciale()
{
    RegistroConti prova;
    // Register and special list get different days, 2015-02-03 and 2024-06-07. The line must show
    // number 5 and 07/06/2024; with the day of the register it would not match.
    prova.db.eseguiTutti(u"UPDATE ragioniere SET fl_iscritto_elenco = 1, nr_elenco = 5, cd_stato_attuale = 'CA', "
                         "cd_stato_elenco = 'CA';"
                         "UPDATE stato_attuale SET fl_iscritto_elenco = 1, dt_evento_al = '2015-02-03', "
                         "dt_evento_el = '2024-06-07'"_s);
    const ElencoIscritti elenco{.elencoSpeciale = true, .stato = u"CA"_s, .periodo = {.al = prova.dialogo.oggi()}};
    CONTIENE(prova.testo(elenco.prepara(prova.sessione)), QRegularExpression(u" 5 D'AMICO.*Cancellato 07/06/2024"_s));
}

// The same trainee has key 71, section B and number 4; each row says which of these the edition is
// to print.
void TestContenuti::ilNumeroDeiPraticanti_data()
{
    QTest::addColumn<QString>("edizione");
    QTest::addColumn<QString>("numero");
    QTest::newRow("la chiave") << u"TESSAVORNE"_s << u"71"_s;
    QTest::newRow("sezione e numero") << u"DORVALIS"_s << u"B ?4"_s; // the reader of PDF may lose the blank
    QTest::newRow("il numero della sezione") << u"MERIDANT"_s << u"4"_s;
}

// Three prints are made in three different ways, and all must show the same number.
void TestContenuti::ilNumeroDeiPraticanti()
{
    QFETCH(QString, edizione);
    QFETCH(QString, numero);
    RegistroConti prova(edizione);
    // The UPDATE has no condition and must come before the INSERT, or the applicant would lose his
    // key -2 and become a second 71.
    prova.db.eseguiTutti(
        u"UPDATE praticante SET cd_matr = 71, sezione = 'B', nr_sezione = 4, cd_stato_corr = 'IS', "
        "fl_compiuto_tirocinio = 1, dt_fine_pratica = '2026-01-01';"
        "INSERT INTO praticante (cd_matr, ds_cognome, ds_nome) VALUES (-2, 'RICHIEDENTE', 'D');"
        "INSERT INTO tb_st_praticante (nome_stampa, nominativo, iscrizione) VALUES ('Numeri', 1, 1)"_s);
    Selezione::scriviPraticanti(prova.sessione, {71, -2});

    const QString elenco = prova.testo(StampeUtente::prepara(prova.sessione, u"P"_s, u"Utp_Elenco.rpt"_s, 0));
    CONTIENE(elenco, QRegularExpression(u" %1 TIROCINANTE"_s.arg(numero)));
    // The applicant has to be listed by name, but his negative key may not appear anywhere in the
    // text.
    QVERIFY2(elenco.contains(u"RICHIEDENTE") && !elenco.contains(u"-2"), qPrintable(elenco));

    // The training ended on 2026-01-01, before this day of the exam, so the trainee belongs in the
    // list opened next.
    Stampe::SQLPraticantiAmmessiEsame(prova.db, QDate(2026, 10, 15), true);
    CONTIENE(prova.testo(Stampe::apriElenco(prova.sessione, u"elprat_abil.rpt"_s, u"P")),
             QRegularExpression(u" %1 TIROCINANTE"_s.arg(numero)));

    // Reads back the row 'Numeri' inserted above. No report is returned here, so the text is taken
    // from stampato().
    StampaPraticanti::stampa(prova.sessione, *StampaPraticanti::prospetti.leggi(prova.db, u"Numeri"_s),
                             StampaPraticanti::PerNome, false, nullptr);
    CONTIENE(prova.stampato(), QRegularExpression(u"TIROCINANTE C Iscrizione n. %1 "_s.arg(numero)));
}

void TestContenuti::ilRichiedenteNonHaNumero()
{
    RegistroConti prova;
    // NERI has -2 where D'AMICO has a number. The expected text goes straight from UGO to the next
    // heading, so anything printed for him in between fails the test.
    Selezione::scrivi(prova.sessione, {1, prova.iscritto(u"NERI"_s, u"UGO"_s, {{u"nr_collegio"_s, -2}})});
    CONTIENE(
        prova.testo(StampaPersonalizzata::prepara(prova.sessione, {}, {{u"nominativo"_s, true}, {u"collegio"_s, true}},
                                                  StampaPersonalizzata::PerCognome)),
        u"D'AMICO ANNA Ravi n. 101 NERI UGO Nominativi");
}

void TestContenuti::gruppiConLoStessoNome()
{
    RegistroConti prova;
    prova.iscritto(u"NERI"_s, u"UGO"_s);
    // The keys are crossed: NERI, who must have received key 2 above, is in group 1 and D'AMICO in
    // group 2. Joined by their common name, the groups would give one heading PARCELLE instead of
    // the two expected.
    prova.db.eseguiTutti(u"INSERT INTO gruppi (cd_gruppo, ds_descrizione) VALUES (1, 'PARCELLE'), (2, 'PARCELLE');"
                         "INSERT INTO componenti (cd_gruppo, cd_classe, cd_matr) VALUES (1, 'C', 2), (2, 'C', 1)"_s);
    Report report = Stampe::apriReport(prova.sessione, u"stmgrp.rpt"_s);
    Gruppi::preparaStampa(prova.sessione, report, 0);
    CONTIENE(prova.testo(report), QRegularExpression(u"PARCELLE NERI.*PARCELLE D'AMICO"_s));
}

void TestContenuti::ilCanaleDeiMorosi()
{
    RegistroConti prova;
    prova.deve(1, 2025, 100);
    // Between year and sum the kind of due must stand in words.
    CONTIENE(prova.testo(Quote::elencoMorosi(prova.sessione, {.perVersamento = true})), u"2025 Quote normali 100,00");
}

// The letter is given the due that falls last, whatever it is.
void TestContenuti::laMoraNonELaQuota()
{
    RegistroConti prova;
    prova.deve(1, 2025, 100);
    // The argument is evaluated first: it adds a second due of 15 and returns its number, so the
    // deadline moves for that one alone.
    prova.db.esegui(u"UPDATE quote_dovute SET dt_scadenza = '2025-06-30' WHERE progressivo = ?"_s,
                    prova.deve(1, 2025, 15));
    const Condizione morosi = Quote::sqlMorosi(prova.sessione, {{.soloMorosi = true}});
    const Record moroso = *prova.db.primaRiga(morosi.testo, morosi.valori);
    // Each type of letter must show the 15,00 beside the words on surcharges, and the total of
    // both dues, 100 + 15 = 115,00. simplified() turns line breaks into blanks, so the pattern can
    // run across lines.
    for (const int tipo : {1, 2, 3})
        CONTIENE(Quote::StampaSollecito(prova.sessione, moroso, tipo)->lettera.documento().testo().simplified(),
                 QRegularExpression(u"o mora\\) € 15,00 .* 30/06/2025 Totale ancora dovuto € 115,00"_s));
}

PROVA(TestContenuti)
#include "test_contents.moc"
