#include "fees/common/dues.h"
#include "fees/menu/fee_lists.h"
#include "platform/values/files.h"
#include "prints/data/report_printing.h"
#include "support/driver.h"
#include "support/sample_pdf.h"
#include "support/stand_in.h"
#include "support/test_main.h"
#include "support/test_register.h"

using namespace Quote;

class TestMenuQuote : public QObject
{
    Q_OBJECT

private slots:
    void unAnnoDiQuote();
    void vociPerEdizioneEUtente();
    void estrattoConto();
    void elenchi_data();
    void elenchi();
    void parametriDiStampa();
};

namespace {

QString stampato(RegistroProva &prova, const SceltaElencoQuote &scelta, bool aRuolo = false)
{
    Stampe::stampa(prova.sessione, (aRuolo ? elencoQuoteARuolo : elencoQuoteEmesse)(prova.sessione, scelta), {}, false,
                   nullptr);
    return testoDelPdf(leggiFile(prova.dialogo.stampati().at(0).pdf), u"-layout"_s).simplified();
}

void genera(Pilota &menu, const std::function<void(Pilota &)> &azioni)
{
    menu.quandoSiApre(u"frmQuoteRicerca", [](Pilota &elenco) {
        QCOMPARE(elenco.cella(u"Grid1", 0, u"descrizione"), u"Quota fissa di € 70,00"_s);
        elenco.apriRiga(u"Grid1", 0);
    });
    menu.quandoSiApre(u"frmQuoteGenerazione", azioni);
    menu.premi(u"gen_ragionieri");
}

} // namespace

void TestMenuQuote::unAnnoDiQuote()
{
    RegistroProva prova;
    prova.iscritto(u"D'AMICO"_s, u"ANNA"_s);
    Pilota menu(prova.sessione, u"frmQuoteMain");
    QVERIFY(!menu.visibile(u"statoQuote"));
    menu.quandoSiApre(u"frmQuoteParametri", [](Pilota &parametri) {
        parametri.premi(u"cmdinserisci");
        parametri.scrivi(u"quotanno", u"2027");
        parametri.scrivi(u"txtQuotaUnica", u"70,00");
        parametri.premi(u"cmdConferma");
    });
    menu.premi(u"param_albo");
    genera(menu, [](Pilota &generazione) {
        generazione.scegli(u"cmb_tip_pagamento", u"MAV");
        generazione.scrivi(u"txtQuota1", u"30,00");
        generazione.scrivi(u"rata0", u"3");
        for (const int rata : {0, 1, 2})
            generazione.scrivi(u"scadenza%1"_s.arg(rata), u"30/0%1/2027"_s.arg(3 + 3 * rata));
        generazione.premi(u"Esegui");
    });
    QCOMPARE(prova.dialogo.detti().last(), u"Generazione quote eseguita\nNominativi: 1"_s);
    const QString dovute = u"SELECT group_concat(ip_quotaEuro || '/' || ip_quota_CN_Euro, ' ') FROM quote_dovute"_s;
    QCOMPARE(prova.db.valore(dovute).toString(), u"3333/3000 3333/3000 3334/3000"_s);
    QVERIFY(prova.db.valore(u"SELECT fl_web FROM ragioniere"_s).toBool());
    QCOMPARE(menu.cella(u"statoQuote", 0, u"Rate") + menu.cella(u"statoQuote", 0, u"ds_tip_pagamento"), u"3MAV"_s);
    const QString pagina = stampato(prova, {2027, true});
    QVERIFY2(pagina.contains(u"101 D'AMICO ANNA MAV 3/3 30/09/2027 33,34")
                 && pagina.contains(u"Totale generale (quote: 3) 100,00"),
             qPrintable(pagina));

    prova.db.esegui(u"UPDATE quote_dovute SET quota_pagataEuro = 1 WHERE pr_rata = '2'"_s);
    genera(menu, [&](Pilota &generazione) {
        QCOMPARE(generazione.testo(u"txtQuota1"), u"30,00"_s);
        generazione.premi(u"Elimina");
        QCOMPARE(prova.dialogo.detti(),
                 {u"Non è possibile eliminare le quote selezionate perchè sono state movimentate!\nD'AMICO ANNA"_s});
        prova.db.esegui(u"UPDATE quote_dovute SET quota_pagataEuro = 0"_s);
        prova.dialogo.rispondi(Risposta::Si);
        generazione.premi(u"Elimina");
        QVERIFY(generazione.attivo(u"Esegui"));
    });
    QVERIFY(prova.db.valore(dovute).isNull() && !menu.visibile(u"statoQuote"));
}

void TestMenuQuote::vociPerEdizioneEUtente()
{
    RegistroProva prova(u"MERIDANT"_s);
    prova.sessione.utente.livello = u"3"_s;
    prova.sessione.utente.diritti[Area::Quote] = 13;
    Pilota menu(prova.sessione, u"frmQuoteMain");
    QVERIFY(menu.attivo(u"StmQuote") && !menu.attivo(u"gen_ragionieri") && !menu.attivo(u"gen_imp_csv"));
    QVERIFY(menu.visibile(u"param_albo") && !menu.visibile(u"param_elenco") && !menu.visibile(u"mnuControlloMorosi"));
}

void TestMenuQuote::estrattoConto()
{
    RegistroProva prova;
    Controfigura scelta(u"RicPrat");
    const Controfigura estratto(u"frmQuoteEC");
    Pilota menu(prova.sessione, u"frmQuoteMain");
    menu.premi(u"ec_praticanti");
    QCOMPARE(estratto.aperture(), 0);
    scelta.esito = Passaggio{.cdMatr = 7, .confermato = true};
    menu.premi(u"ec_praticanti");
    QVERIFY(estratto.ricevuto().classe == u"P" && estratto.ricevuto().cdMatr == 7);
}

void TestMenuQuote::elenchi_data()
{
    QTest::addColumn<bool>("aRuolo");
    QTest::addColumn<SceltaElencoQuote>("scelta");
    QTest::addColumn<QString>("nomi");
    using Scelta = SceltaElencoQuote;
    QTest::newRow("Ravi") << false << Scelta{2027, true} << u"ALBO"_s;
    QTest::newRow("the others, who have a member's key")
        << false << Scelta{2027, false, true, true, true} << u"SPECIALE TIROCINANTE DITTA"_s;
    QTest::newRow("one amount") << false << Scelta{2027, true, true, true, true, Euro::daCentesimi(15050)}
                                << u"DITTA"_s;
    QTest::newRow("roll") << true << Scelta{2027, true, true} << u"ALBO"_s;
    QTest::newRow("roll of members and trainees") << true << Scelta{2027, true, true, true} << u"ALBO TIROCINANTE"_s;
    QTest::newRow("roll of companies") << true << Scelta{2027, false, false, false, true} << u"DITTA"_s;
}

void TestMenuQuote::elenchi()
{
    QFETCH(bool, aRuolo);
    QFETCH(SceltaElencoQuote, scelta);
    RegistroProva prova;
    prova.iscritto(u"ALBO"_s, u"A"_s);
    prova.iscritto(u"SPECIALE"_s, u"B"_s, {{u"fl_iscritto_elenco"_s, true}});
    prova.db.eseguiTutti(
        u"INSERT INTO praticante (cd_matr, ds_cognome, ds_nome) VALUES (1, 'TIROCINANTE', 'C');"
        "INSERT INTO associati (cd_gruppo, ds_descrizione) VALUES (1, 'DITTA');"
        "INSERT INTO quote_dovute (cd_tip_collegio, cd_matr, cd_ann_comp, cd_tip_pagamento, ip_quotaEuro) VALUES "
        "('C', 1, '2027', '3', 1), ('C', 2, '2027', '4', 1), ('P', 1, '2027', '3', 1), ('A', 1, '2027', '3', 15050)"_s);
    const QString pagina = stampato(prova, scelta, aRuolo);
    QStringList nomi{u"ALBO"_s, u"SPECIALE"_s, u"TIROCINANTE"_s, u"DITTA"_s};
    nomi.removeIf([&](const QString &nome) { return !pagina.contains(nome); });
    QTEST(nomi.join(u' '), "nomi");
}

void TestMenuQuote::parametriDiStampa()
{
    RegistroProva prova;
    Pilota menu(prova.sessione, u"frmQuoteMain");
    menu.quandoSiApre(u"frmQuoteStampa", [](Pilota &parametri) {
        for (const QStringView anno : {u"", u"1899", u"2027"}) {
            parametri.scrivi(u"FldAnno", anno);
            parametri.premi(u"ButConferma");
        }
        parametri.spunta(u"fl_albo");
        parametri.premi(u"ButConferma");
    });
    menu.premi(u"StmRuolo");
    QCOMPARE(prova.dialogo.detti(), QStringList({u"L'Anno è obbligatorio!"_s, u"L'Anno è errato!"_s,
                                                 u"Occorre selezionare almeno una categoria di iscritti!"_s,
                                                 u"Non ci sono quote a ruolo da stampare!"_s}));
}

PROVA(TestMenuQuote)
#include "test_fee_menu.moc"
