/*
 * Fills a throwaway register with people of known state, age and sex, opens the statistics windows
 * on its session through Pilota, and compares the counts they show. The operation code given to
 * the window picks the statistic, so one register serves several windows. The first test also
 * follows a chart to paper, clipboard and file.
 */
#include "prints/lists/printed_pages.h"
#include "prints/lists/statistics.h"
#include "support/test_main.h"
#include "ui/chart.h"

class TestStatistiche : public QObject
{
    Q_OBJECT

private slots:
    void perStatoEdEta();
    void perAnzianitaESesso();
};

void TestStatistiche::perStatoEdEta()
{
    RegistroConStampe prova;
    // The code XX matches no row of Grid1: its counts add up to 6 while the total says 7. With 31
    // December birthdays, on any earlier day of 2026 these people are still a year younger than
    // written here.
    const std::pair<QStringView, int> persone[]{{u"IS", 19}, {u"IS", 20}, {u"IS", 30}, {u"SO", 31},
                                                {u"IS", 70}, {u"XX", 71}, {u"CA", 40}};
    for (const auto &[stato, anni] : persone)
        prova.iscritto(u"ROSSI"_s, u"UGO"_s,
                       {{u"cd_stato_attuale"_s, stato.toString()}, {u"dt_nascita"_s, QDate(2026 - anni, 12, 31)}});
    Pilota ravi(prova.sessione, u"frmstat", {.operazione = u"PC"_s});
    QCOMPARE(ravi.colonna(u"Grid1", u"quanti").join(u' '), u"4 1 1"_s);
    QCOMPARE(ravi.testo(u"lbltotale1"), u"7"_s);
    QCOMPARE(ravi.colonna(u"Grid2", u"quanti").join(u' '), u"2 1 0 0 1 1"_s);
    QCOMPARE(ravi.trova<Grafico>(u"Graph1")->massimo(), 7);
    // The scale is rounded up: 2345 alone gives 2500.
    QCOMPARE(Grafico({}, {u"a"_s}, {2345}).massimo(), 2500);

    ravi.premi(u"cmdstampa1");
    QCOMPARE(mancanti(prova.testoPdf(prova.dialogo.stampati().at(0).pdf), {u"per fasce d'età", u"Oltre 70 anni"}),
             QString());
    ravi.premi(u"cmdcopia0");
    // detti() hands over the messages and forgets them, so the next one is again at index 0.
    QCOMPARE(prova.dialogo.detti(), QStringList{u"Il grafico è stato copiato negli appunti!"_s});
    QVERIFY(!QApplication::clipboard()->image().isNull());
    ravi.premi(u"cmdfile0");
    QVERIFY(prova.dialogo.detti().value(0).startsWith(u"Salvato grafico come GRAF1.BMP"));
    // Compares with the image that cmdcopia0 left on the clipboard, so the copy must come before
    // the save.
    QCOMPARE(QImage(prova.sessione.cartelle.stampe() + u"GRAF1.BMP"_s), QApplication::clipboard()->image());

    // With nothing to count the window still opens, but hides the chart and disables printing.
    Pilota vuoto(prova.sessione, u"frmstat", {.operazione = u"PE"_s});
    QVERIFY(!vuoto.visibile(u"Graph1") && !vuoto.attivo(u"cmdstampa0"));

    // The row numbered -1 is not counted, although its state is IS: the five counts add up to 2,
    // from trainees 1 and 2.
    prova.db.esegui(
        u"INSERT INTO praticante (cd_matr, ds_cognome, ds_nome, cd_stato_corr, dt_nascita) VALUES "
        "(1, 'A', 'A', 'PD', '2000-01-01'), (2, 'A', 'A', 'FP', '2000-01-01'), (-1, 'A', 'A', 'IS', NULL)"_s);
    Pilota praticanti(prova.sessione, u"frmstat", {.operazione = u"PP"_s});
    QCOMPARE(praticanti.colonna(u"Grid1", u"quanti").join(u' '), u"0 0 1 1 0"_s);
    QCOMPARE(praticanti.testo(u"lbltotale2"), u"1"_s);
}

void TestStatistiche::perAnzianitaESesso()
{
    RegistroProva prova;
    prova.iscritto(u"QUINDICI"_s, u"ANNI"_s, {{u"cd_sesso"_s, u"F"_s}});
    prova.iscritto(u"TORNATO"_s, u"DOPO"_s);
    prova.iscritto(u"CANCELLATO"_s, u"UGO"_s, {{u"cd_stato_attuale"_s, u"CA"_s}});
    // Members 1 and 2 differ only in sex and in these events, yet fall into different classes, so
    // the time off the register matters. Member 3 stays cancelled and is counted in neither
    // window.
    prova.db.esegui(
        u"INSERT INTO status_ragioniere (cd_matr, cd_evento, cd_tip_evento, cd_mot_evento, dt_evento, dt_dec_canc) "
        "VALUES (2, 'AL', 'CA', 'RI', '2019-01-01', '2012-01-01'), (2, 'AL', 'IS', 'RE', '2020-01-01', NULL), "
        "(3, 'AL', 'CA', 'RI', '2019-01-01', '2012-01-01')"_s);
    Pilota anzianita(prova.sessione, u"frmstat3", {.operazione = u"RE"_s});
    QCOMPARE(anzianita.colonna(u"Grid1", u"quanti").join(u' '), u"1 1 0 0"_s);
    Pilota sesso(prova.sessione, u"frmstat3", {.operazione = u"SS"_s});
    QCOMPARE(sesso.colonna(u"Grid1", u"quanti").join(u' '), u"1 1"_s);
    QVERIFY(sesso.attivo(u"cmdcopia0") && !sesso.attivo(u"cmdcopia1"));
}

PROVA(TestStatistiche)
#include "test_statistics.moc"
