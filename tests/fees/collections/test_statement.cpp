#include "core/setting_names.h"
#include "fees/accounts.h"
#include "fees/collections/multiple/multiple_collection.h"
#include "fees/collections/receipts/receipt_prints.h"
#include "fees/collections/reports/fee_reports.h"
#include "fees/collections/statement/payments.h"
#include "fees/collections/statement/single_dues.h"
#include "platform/values/long_work.h"
#include "support/impatient_user.h"
#include "support/stand_in.h"

using namespace Quote;

class TestEstratto : public QObject
{
    Q_OBJECT

private slots:
    void dallaQuotaAllaRicevuta();
    void annoDelVersamento();
    void pagatoAltrove();
    void rifiuti();
    void rimborso();
    void resoDelCredito();
    void aggioNellImporto();
    void anniENote();
    void accoppiamento();
    void inQualunqueOrdine_data();
    void inQualunqueOrdine();
    void sullaQuotaAperta();
    void unSoloVersamento();
    void primaDellaQuota();
    void numeriDiRicevuta();
    void abbuonoRidotto();
    void riscossioneInterrotta();
    void ricevute();
    void ricevuteDiIscrizione();
    void vecchioOrdinamento();
};

namespace {

const Passaggio iscritta{.classe = u"C"_s, .cdMatr = 1};
const QString statoDovute = u"SELECT quota_pagataEuro, cd_status FROM quote_dovute ORDER BY progressivo"_s;

Versamento versamento(int euro, QDate giorno = {2026, 3, 5})
{
    return {.cdMatr = 1,
            .anno = 2026,
            .data = giorno,
            .tipoPagamento = u"4"_s,
            .tipoVersamento = u"C1"_s,
            .incassato = Euro::daCentesimi(euro * 100)};
}

} // namespace

void TestEstratto::dallaQuotaAllaRicevuta()
{
    RegistroConti prova;
    {
        Pilota conto(prova.sessione, u"frmQuoteEC", iscritta);
        QCOMPARE(conto.testo(u"PanDs_Nominativo"), u"101 - D'AMICO ANNA"_s);
        prova.dialogo.rispondi(Risposta::Si);
        conto.premi(u"dovute_inserisci");
        conto.scegli(u"CmbPagamento", u"MAV");
        conto.scrivi(u"FldData", u"31/01/2026");
        conto.scrivi(u"txtImporto", u"100");
        conto.scrivi(u"txtAbbuono", u"10");
        conto.scrivi(u"FldDataAbbuono", u"01/02/2026");
        conto.premi(u"ButConferma");
        conto.vaiA(u"GrdDovuto", 0);
        conto.finestra()->findChild<QWidget *>(u"txtNote"_s)->setFocus();
        prova.dialogo.rispondi(Risposta::Si);
        conto.premi(u"dovute_inserisci_versato");
        QCOMPARE(conto.testo(u"txtImporto"), u"90,00"_s);
        conto.scrivi(u"txtImporto", u"30");
        conto.premi(u"ButConferma");
        QCOMPARE(conto.finestra()->focusWidget()->objectName(), u"GrdDovuto"_s);
        QCOMPARE(conto.testo(u"PanDaVersare"), u"€ 60,00"_s);
    }
    prova.db.esegui(u"UPDATE quote_pagate SET nr_ricevuta = 517"_s);
    prova.dialogo.impostaAdesso({{2026, 3, 20}, {9, 0}});

    Pilota multiple(prova.sessione, u"frmQuoteMultiple");
    multiple.scrivi(u"txtAnno", u"2026");
    multiple.scegli(u"OptScelta", u"Tutti");
    QCOMPARE(multiple.cella(u"GrdDovuto", 0, u"importo"), u"60,00"_s);
    multiple.spunta(u"chkCausale");
    prova.dialogo.scrivi(u"Saldo dell'anno"_s);
    multiple.segna(u"GrdDovuto", 0);
    multiple.scrivi(u"FldData", u"20/03/2026");
    prova.dialogo.rispondi(Risposta::Si);
    multiple.premi(u"butConferma");
    QCOMPARE(prova.dialogo.detti().last(), u"Versamenti registrati: 1\nImporto totale: € 60,00"_s);
    QCOMPARE(multiple.righe(u"GrdDovuto"), 0);
    QCOMPARE(prova.righe(statoDovute), u"9000|4"_s);

    Pilota ricevute(prova.sessione, u"frmQuoteStampaRicevute");
    ricevute.scegli(u"optStato", u"Ricerca su tutte le quote pagate nel periodo");
    ricevute.premi(u"cmdRicerca");
    QCOMPARE(ricevute.colonna(u"lvwElenco", u"nr_ricevuta"), {u"518"_s});
    ricevute.premi(u"cmdSeleziona1");
    ricevute.premi(u"cmdStampa1");
    const QString ricevuta = prova.stampato();
    CONTIENE(ricevuta, u"RICEVUTA n. 518 del 20/03/2026 Ricevuto da D'AMICO ANNA");
    CONTIENE(ricevuta, u"Saldo dell'anno MAV 60,00 Euro sessanta/00");
    QCOMPARE(prova.righe(u"SELECT fl_ricevuta_stampata FROM quote_pagate"_s), u"0 1"_s);
    CONTIENE(prova.testo(stampaQuote(prova.sessione, {SceltaStampaQuote::Estratti})),
             u"Totali 10,00 90,00 90,00 Saldo da versare 0,00");

    Pilota conto(prova.sessione, u"frmQuoteEC", iscritta);
    QCOMPARE(conto.cella(u"GrdDovuto", 0, u"cd_status"), u"Pagato"_s);
    conto.vaiA(u"GrdVersato", 1);
    prova.dialogo.rispondi(Risposta::Si);
    conto.premi(u"versate_cancella");
    QCOMPARE(prova.righe(statoDovute), u"3000|0"_s);
    QCOMPARE(conto.righe(u"GrdVersato"), 1);
}

// What isn't entered on a due goes to today's year, while another stays open.
void TestEstratto::annoDelVersamento()
{
    RegistroConti prova;
    prova.deve(1, 2024, 50, u"P"_s);
    prova.deve(prova.iscritto(u"NERI"_s, u"UGO"_s), 2024, 50);
    prova.deve(1, 2025, 280);
    prova.deve(1, 2026, 280);
    prova.db.esegui(u"INSERT INTO quote_param (cd_anno, nr_albo, tipo) VALUES (2025, 0, 'P'), (2026, 0, 'P')"_s);
    Pilota conto(prova.sessione, u"frmQuoteEC", iscritta);
    const auto conferma = [&](QStringView importo) {
        conto.scrivi(u"txtImporto", importo);
        conto.premi(u"ButConferma");
        return prova.dialogo.detti().join(u' ');
    };
    conto.premi(u"versate_inserisci");
    QCOMPARE(conto.trova<QGroupBox>(u"FrmEstremi")->title(), u"Estremi del versamento (ID 0) - 2026"_s);
    conto.scegli(u"CmbPagamento", u"MAV");
    prova.dialogo.rispondi(Risposta::No);
    CONTIENE(conferma(u"560"), u"Restano da pagare:\n2025: € 280,00\n2026: € 280,00\n");
    QCOMPARE(prova.dialogo.predefinita(), Risposta::No);
    prova.dialogo.rispondi(Risposta::No);
    CONTIENE(conferma(u"280"), u"usare «Inserisci Versamento»");
    conto.premi(u"ButAnnulla");

    conto.vaiA(u"GrdDovuto", 0);
    conto.premi(u"dovute_inserisci_versato");
    QCOMPARE(conto.trova<QGroupBox>(u"FrmEstremi")->title(), u"Estremi del versamento (ID 0) - 2025"_s);
    prova.dialogo.rispondi(Risposta::No);
    CONTIENE(conferma(u"280,01"), u"registrato per il 2025");
    QCOMPARE(conferma(u"280"), QString());
    conto.vaiA(u"GrdDovuto", 1);
    conto.premi(u"versate_inserisci");
    conto.scegli(u"CmbPagamento", u"MAV");
    QCOMPARE(conferma(u"300"), QString()); // no other year is open
    QCOMPARE(prova.righe(u"SELECT cd_ann_comp, SUM(ip_versatoEuro) FROM quote_pagate GROUP BY 1"_s),
             u"2025|28000 2026|30000"_s);
}

// Else two desks record the payment that one member has made.
void TestEstratto::pagatoAltrove()
{
    RegistroConti prova;
    const qint64 dovuta = prova.deve(1, 2026, 100);
    Pilota conto(prova.sessione, u"frmQuoteEC", iscritta);
    conto.vaiA(u"GrdDovuto", 0);
    prova.paga(dovuta, 100);
    prova.dialogo.rispondi(Risposta::Si);
    conto.premi(u"dovute_inserisci_versato");
    QCOMPARE(conto.testo(u"txtImporto"), u"0,00"_s);
    QCOMPARE(conto.cella(u"GrdDovuto", 0, u"cd_status"), u"Pagato"_s);
    QCOMPARE(conto.testo(u"PanVersato"), u"€ 100,00"_s);
    conto.premi(u"ButAnnulla");
    QVERIFY(conto.attivo(u"dovute_modifica")); // it is still chosen
}

void TestEstratto::rifiuti()
{
    RegistroConti prova;
    prova.impostazioni.imposta(Impostazioni::NumeratoreRicevute, true);
    prova.paga(prova.deve(1, 2026, 100), 30);
    prova.db.esegui(u"UPDATE quote_pagate SET fl_travaso = 1"_s);
    Pilota conto(prova.sessione, u"frmQuoteEC", iscritta);
    const auto rifiuta = [&](QStringView campo, QStringView testo, const QString &perche) {
        conto.scrivi(campo.toString(), testo);
        conto.premi(u"ButConferma");
        QCOMPARE(prova.dialogo.detti(), {perche});
    };
    conto.vaiA(u"GrdVersato", 0);
    conto.premi(u"versate_modifica");
    QCOMPARE(conto.trova(u"CmbVersamento")->accessibleDescription(), u"obbligatorio");
    rifiuta(u"FldData", u"", u"La data è obbligatoria!\nCampo: Data pagamento"_s);
    rifiuta(u"FldData", u"31/02/2026", u"Data non corretta\nCampo: Data pagamento"_s);
    prova.dialogo.rispondi(Risposta::No);
    rifiuta(u"FldData", u"02/02/2062", u"La data 02/02/2062 è fra più di un anno. È giusta?"_s);
    rifiuta(u"FldData", u"02/02/2026", u"Il tipo di versamento è obbligatorio!"_s);
    rifiuta(u"fldDataAccredito", u"99", u"Data Accredito non corretta"_s);
    conto.premi(u"ButAnnulla");

    prova.dialogo.rispondi(Risposta::Si);
    prova.dialogo.rispondi(Risposta::No);
    conto.premi(u"versate_cancella");
    QCOMPARE(prova.dialogo.detti().last(),
             u"Attenzione, il versamento è collegato ad un movimento contabile: continuo?"_s);

    const Controfigura ruolo(u"frmQuoteRuolo"); // given up
    conto.vaiA(u"GrdDovuto", 0);
    conto.premi(u"dovute_modifica");
    rifiuta(u"txtAbbuono", u"101", u"L'importo dell'abbuono non può superare l'importo della quota!"_s);
    conto.scrivi(u"txtAbbuono", u"0");
    conto.scegli(u"CmbPagamento", u"Ruolo");
    conto.premi(u"ButConferma");
    QCOMPARE(ruolo.aperture(), 1);
    QCOMPARE(prova.righe(u"SELECT cd_tip_pagamento, quota_pagataEuro FROM quote_dovute"_s), u"4|3000"_s);
}

void TestEstratto::rimborso()
{
    RegistroConti prova;
    const qint64 dovuta = prova.deve(1, 2026, 100);
    prova.paga(dovuta, -20);
    prova.paga(dovuta, 100);
    Pilota conto(prova.sessione, u"frmQuoteEC", iscritta);
    conto.vaiA(u"GrdVersato", 0);
    conto.premi(u"versate_modifica");
    conto.scrivi(u"txtImporto", u"-30");
    conto.premi(u"ButConferma");
    QCOMPARE(prova.dialogo.detti(), {u"L'importo non può essere negativo!"_s});
    conto.scrivi(u"txtImporto", u"-20");
    conto.scrivi(u"txtCausale", u"Rimborso");
    conto.premi(u"ButConferma");
    QCOMPARE(prova.righe(u"SELECT ip_versatoEuro FROM quote_pagate WHERE Causale = 'Rimborso'"_s), u"-2000"_s);
    QCOMPARE(prova.righe(statoDovute), u"8000|0"_s);

    // Money given back later makes no due late, whatever is corrected.
    prova.db.eseguiTutti(u"UPDATE quote_dovute SET ip_quotaEuro = 8000;"
                         "UPDATE quote_pagate SET dt_versamento = '2026-05-10' WHERE ip_versatoEuro < 0"_s);
    Versamento corretto = leggiVersamento(prova.db, 2);
    corretto.causale = u"Quota"_s;
    modificaVersamento(prova.sessione, 2, corretto, false);
    QCOMPARE(prova.righe(u"SELECT cd_status, data_pagamento FROM quote_dovute"_s), u"4|2026-02-01"_s);
}

// She has paid twice: what she gets back leaves nothing in credit, and her fee paid when it was.
void TestEstratto::resoDelCredito()
{
    RegistroConti prova;
    prova.paga(prova.deve(1, 2026, 100), 100);
    prova.db.esegui(u"INSERT INTO quote_param (cd_anno, nr_albo, tipo) VALUES (2026, 0, 'P'), (2027, 0, 'P')"_s);
    Pilota conto(prova.sessione, u"frmQuoteEC", iscritta);
    const auto versa = [&](QStringView importo) {
        conto.premi(u"versate_inserisci");
        conto.scegli(u"CmbPagamento", u"MAV");
        conto.scrivi(u"txtImporto", importo);
        conto.premi(u"ButConferma");
    };
    versa(u"150");
    prova.dialogo.detti();
    conto.premi(u"OptAnno0");
    conto.scrivi(u"FldAnno", u"2027"); // in January
    versa(u"-150");
    QCOMPARE(prova.dialogo.detti().last(), u"Per il 2027 non c'è nulla da rendere. È stato versato in più per il 2026 "
                                           "(€ 150,00): scegliere quel singolo anno."_s);
    conto.premi(u"ButAnnulla");
    conto.scrivi(u"FldAnno", u"2026");
    conto.vaiA(u"GrdVersato", 0);
    conto.premi(u"versate_modifica");
    conto.scrivi(u"txtImporto", u"-10");
    conto.premi(u"ButConferma");
    QCOMPARE(prova.dialogo.detti(), {u"L'importo non può essere negativo!"_s});
    conto.premi(u"ButAnnulla");
    versa(u"-151");
    QCOMPARE(prova.dialogo.detti(),
             {u"Si può rendere al massimo quanto è stato versato in più per l'anno: € 150,00."_s});
    conto.scrivi(u"txtImporto", u"-150");
    prova.dialogo.rispondi(Risposta::Si);
    conto.premi(u"ButConferma");
    QCOMPARE(prova.righe(u"SELECT SUM(ip_versatoEuro), MAX(link_dovuto * (ip_versatoEuro < 0)) FROM quote_pagate"_s),
             u"10000|0"_s);
    QCOMPARE(prova.righe(u"SELECT cd_status, data_pagamento, quota_pagataEuro FROM quote_dovute"_s),
             u"4|2026-02-01|10000"_s);
}

void TestEstratto::aggioNellImporto()
{
    RegistroConti prova;
    prova.deve(1, 2026, 100);
    prova.deve(1, 2026, 100);
    prova.db.eseguiTutti(u"UPDATE quote_dovute SET cd_tip_pagamento = '3';"
                         "INSERT INTO quote_param (cd_anno, nr_albo, tipo) VALUES (2026, 0, 'P')"_s);
    Pilota conto(prova.sessione, u"frmQuoteEC", iscritta);
    conto.vaiA(u"GrdDovuto", 0);
    conto.premi(u"dovute_inserisci_versato");
    conto.scrivi(u"txtAggio", u"3,50");
    conto.scrivi(u"txtIva", u"0,50");
    QCOMPARE(conto.testo(u"txtImporto"), u"96,00"_s);
    conto.premi(u"ButConferma");
    QCOMPARE(prova.righe(u"SELECT quota_pagataEuro FROM quote_dovute ORDER BY progressivo"_s), u"10000 0"_s);
    CONTIENE(prova.testo(stampaQuote(prova.sessione, {SceltaStampaQuote::EstrattiMorosi})),
             u"Totale generale 0,00 200,00 100,00");
}

void TestEstratto::anniENote()
{
    RegistroConti prova;
    prova.paga(prova.deve(1, 2024, 50), 50);
    prova.deve(1, 2025, 70);
    prova.deve(1, 2023, 999, u"P"_s);
    prova.db.esegui(u"UPDATE quote_dovute SET fl_m = 1"_s);
    Pilota conto(prova.sessione, u"frmQuoteEC", iscritta);
    conto.spunta(u"chkOrdinamentoInverso");
    QCOMPARE(conto.colonna(u"GrdDovuto", u"cd_ann_comp"), QStringList({u"2025"_s, u"2024"_s}));
    conto.premi(u"OptAnno2");
    QVERIFY(conto.righe(u"GrdDovuto") == 1 && conto.righe(u"GrdVersato") == 0 && conto.visibile(u"stato"));
    QVERIFY(!conto.attivo(u"versate_inserisci"));
    conto.premi(u"OptAnno0");
    conto.scrivi(u"FldAnno", u"2024");
    QVERIFY(conto.testo(u"PanVersato") == u"€ 50,00" && !conto.visibile(u"stato"));

    conto.scrivi(u"txtNote", u"Paga in contanti");
    prova.dialogo.rispondi(Risposta::No);
    conto.chiudi();
    prova.db.esegui(u"UPDATE ragioniere SET ds_note_ec = 'Di un collega'"_s);
    conto.premi(u"cmdAggNote");
    CONTIENE(prova.dialogo.detti().last(), u"ora sono: «Di un collega»");
    conto.premi(u"cmdAggNote");
    conto.chiudi();
    QVERIFY(!conto.aperta());
    QCOMPARE(prova.righe(u"SELECT ds_note_ec FROM ragioniere"_s), u"Paga in contanti"_s);
}

void TestEstratto::accoppiamento()
{
    RegistroConti prova;
    prova.deve(1, 2026, 40, u"P"_s);
    const qint64 prima = prova.deve(1, 2026, 60);
    prova.deve(1, 2026, 40);
    const qint64 uguale = registraVersamento(prova.sessione, versamento(40), true);
    Versamento scelto = versamento(40, {2026, 3, 1});
    scelto.dovuta = prima;
    scelto.aggio = Euro::daCentesimi(100);
    scelto.incassato -= scelto.aggio;
    const qint64 secondo = registraVersamento(prova.sessione, scelto, false);
    QCOMPARE(prova.righe(statoDovute), u"0|0 4000|0 4000|4"_s);
    QCOMPARE(prova.righe(u"SELECT link_dovuto, ds_supporto_mav, ip_aggioEuro FROM quote_pagate"_s),
             u"3|EC-20260305-4|0 2||100"_s);

    modificaVersamento(prova.sessione, secondo, versamento(60), false);
    prova.db.esegui(u"UPDATE ragioniere SET fl_web = 0"_s);
    eliminaVersamento(prova.sessione, uguale);
    QVERIFY(prova.db.valore(u"SELECT fl_web FROM ragioniere"_s).toBool());
    QCOMPARE(prova.righe(statoDovute), u"0|0 6000|4 0|0"_s);

    prova.db.eseguiTutti(u"CREATE TEMP TRIGGER guasto BEFORE UPDATE ON quote_dovute "
                         "BEGIN SELECT RAISE(ABORT, 'guasto'); END"_s);
    QVERIFY_THROWS_EXCEPTION(Errore, registraVersamento(prova.sessione, versamento(5), false));
    QVERIFY_THROWS_EXCEPTION(Errore, eliminaVersamento(prova.sessione, secondo));
    QCOMPARE(prova.righe(u"SELECT ip_versatoEuro FROM quote_pagate"_s), u"6000"_s);
}

void TestEstratto::inQualunqueOrdine_data()
{
    QTest::addColumn<QStringList>("fatti"); // dues and payments, euro and day
    QTest::addColumn<QString>("attese"); // euro paid, and when
    QTest::newRow("too much, then too little")
        << QStringList{u"due 100 2026-03-31"_s,  u"due 100 2026-06-30"_s,  u"due 100 2026-09-30"_s,
                       u"paid 110 2026-03-20"_s, u"paid 100 2026-06-20"_s, u"paid 90 2026-09-20"_s}
        << u"100|2026-03-20 100|2026-06-20 100|2026-09-20"_s;
    QTest::newRow("twice") << QStringList{u"due 100 2026-03-31"_s, u"paid 100 2026-03-10"_s, u"paid 100 2026-06-05"_s}
                           << u"100|2026-03-10"_s;
    QTest::newRow("late fees last") << QStringList{
        u"due 100 2026-03-31"_s, u"fee 15 2026-04-30"_s, u"due 100 2026-06-30"_s, u"paid 120 2026-05-10"_s,
        u"paid 80 2026-06-20"_s} << u"100|2026-05-10 0| 100|2026-06-20"_s;
}

void TestEstratto::inQualunqueOrdine()
{
    QFETCH(QStringList, fatti);
    QFETCH(const QString, attese);
    RegistroConti prova;
    for (int cdMatr = 1; cdMatr <= fatti.size(); ++cdMatr) {
        for (const QString &fatto : fatti) {
            const QStringList parole = fatto.split(u' ');
            const Euro importo = Euro::daCentesimi(parole[1].toInt() * 100);
            const QDate giorno = QDate::fromString(parole[2], Qt::ISODate);
            if (parole[0] == u"paid") {
                registraVersamento(prova.sessione,
                                   {.cdMatr = cdMatr, .anno = 2026, .data = giorno, .incassato = importo}, false);
                continue;
            }
            Scadenza scadenza;
            scadenza.cdMatr = cdMatr;
            scadenza.anno = 2026;
            scadenza.importo = importo;
            scadenza.scadenza = giorno;
            scadenza.mora = parole[0] == u"fee";
            salvaScadenza(prova.sessione, 0, scadenza);
        }
        QCOMPARE(prova.righe(u"SELECT quota_pagataEuro / 100, data_pagamento FROM quote_dovute WHERE cd_matr = %1 "
                             "ORDER BY dt_scadenza"_s.arg(cdMatr)),
                 attese);
        std::ranges::rotate(fatti, fatti.begin() + 1);
    }
}

// The due that the window proposes is no choice: who has paid both in time is late with none, whichever was typed
// first.
void TestEstratto::sullaQuotaAperta()
{
    RegistroConti prova;
    prova.dialogo.impostaAdesso({{2026, 7, 15}, {9, 0}});
    const auto deve = [&](int euro, QDate scadenza) {
        inserisci(prova.db, Dovuta{.cdMatr = 1,
                                   .anno = scadenza.year(),
                                   .importo = Euro::daCentesimi(euro * 100),
                                   .scadenza = scadenza,
                                   .tipoPagamento = u"4"_s});
    };
    deve(100, {2025, 3, 31});
    deve(60, {2025, 6, 30});
    deve(100, {2026, 3, 31});
    deve(100, {2026, 6, 30});
    Pilota conto(prova.sessione, u"frmQuoteEC", iscritta);
    const auto paga = [&](int riga, const QString &giorno, const QString &euro) {
        conto.vaiA(u"GrdDovuto", riga);
        prova.dialogo.rispondi(Risposta::Si);
        conto.premi(u"dovute_inserisci_versato");
        conto.scrivi(u"FldData", giorno);
        conto.scrivi(u"txtImporto", euro);
        conto.premi(u"ButConferma");
    };
    paga(0, u"20/03/2025"_s, u"60"_s); // just what the other asks
    paga(2, u"25/06/2026"_s, u"100"_s);
    paga(3, u"20/03/2026"_s, u"100"_s);
    QCOMPARE(prova.righe(u"SELECT quota_pagataEuro / 100, data_pagamento FROM quote_dovute"_s),
             u"60|2025-03-20 0| 100|2026-03-20 100|2026-06-25"_s);
}

// Whatever dues it pays.
void TestEstratto::unSoloVersamento()
{
    RegistroConti prova;
    for (int rata = 0; rata < 3; ++rata)
        prova.deve(1, 2026, 100);
    prova.db.esegui(u"UPDATE quote_dovute SET cd_tip_versamento = 'NM' WHERE progressivo = 2"_s);
    const qint64 chiave = registraVersamento(prova.sessione, versamento(1000), false);
    QCOMPARE(prova.righe(u"SELECT link_dovuto, ip_versatoEuro / 100, cd_tip_versamento FROM quote_pagate"_s),
             u"1|100|C1 2|100|NM 3|100|C1 0|700|C1"_s);
    CONTIENE(prova.testo(preparaRicevute(prova.sessione, versamentiDellaRicevuta(prova.db, chiave))),
             u"1.000,00 Euro mille/00 Totale 1.000,00");
    scriviFile(prova.sessione.cartelle.stampe() + u"ricevuta.rpt"_s, // an office's own may know nothing of parts
               "formula Titolo = ''\ndati tmp_morosi JOIN quote_pagate ON quote_pagate.progressivo = "
               "tmp_morosi.Progressivo LEFT JOIN quote_dovute ON quote_dovute.progressivo = quote_pagate.link_dovuto\n"
               "dettaglio Riga altezza 5\n  campo Importo 0 0 90 5 euro = {quote_pagate.ip_versatoEuro}\n"
               "  campo Quota 100 0 60 5 = {quote_dovute.cd_ann_comp}\n");
    CONTIENE(prova.testo(preparaRicevute(prova.sessione, versamentiDellaRicevuta(prova.db, chiave))), u"1.000,00 2026");
    const Condizione ricevute = sqlRicevute({false, {2026, 1, 1}, {2026, 12, 31}});
    QCOMPARE(prova.db.tutte(ricevute.testo, ricevute.valori).size(), 1);
    for (const auto &[tipo, attesa] :
         {std::pair(SceltaStampaQuote::Estratti, u"2026 05/03/2026 Versamento MAV 0,00 1.000,00"_s),
          {SceltaStampaQuote::Pagamenti, u"2026 MAV Quote normali 1.000,00 Totale generale (righe: 1)"_s},
          {SceltaStampaQuote::Resoconto, u"300,00 0,00 05/03/2026 1.000,00"_s}})
        CONTIENE(prova.testo(stampaQuote(prova.sessione, {.tipo = tipo, .anno = 2026})), attesa);

    Pilota conto(prova.sessione, u"frmQuoteEC", iscritta);
    QCOMPARE(conto.colonna(u"GrdVersato", u"totale"), {u"1.000,00"_s});
    conto.vaiA(u"GrdVersato", 0);
    conto.premi(u"versate_modifica");
    QCOMPARE(conto.testo(u"txtImporto"), u"1.000,00"_s);
    conto.scrivi(u"txtImporto", u"150");
    conto.premi(u"ButConferma");
    QCOMPARE(prova.righe(statoDovute), u"10000|4 5000|0 0|0"_s);
    QCOMPARE(prova.righe(u"SELECT link_dovuto, ip_versatoEuro / 100, parte_di FROM quote_pagate"_s),
             u"1|100|1 2|50|1"_s);
    conto.vaiA(u"GrdVersato", 0);
    prova.dialogo.rispondi(Risposta::Si);
    conto.premi(u"versate_cancella");
    QCOMPARE(prova.righe(statoDovute), u"0|0 0|0 0|0"_s);
    QVERIFY(!prova.db.esiste(u"SELECT 1 FROM quote_pagate"_s));
}

// Whoever has paid is asked for nothing, whatever came first.
void TestEstratto::primaDellaQuota()
{
    RegistroConti prova;
    Versamento senzaCanale = versamento(130);
    senzaCanale.tipoVersamento.clear();
    const qint64 anticipo = registraVersamento(prova.sessione, senzaCanale, false);
    QCOMPARE(prova.righe(u"SELECT link_dovuto FROM quote_pagate"_s), u"0"_s);
    Scadenza scadenza;
    scadenza.cdMatr = 1;
    scadenza.anno = 2026;
    scadenza.rata = 0;
    scadenza.importo = Euro::daCentesimi(10000);
    scadenza.tipoVersamento = u"C1"_s;
    salvaScadenza(prova.sessione, 0, scadenza);
    QCOMPARE(prova.righe(u"SELECT link_dovuto, ip_versatoEuro, cd_tip_versamento FROM quote_pagate"_s),
             u"1|10000|C1 0|3000|"_s);
    QCOMPARE(prova.righe(u"SELECT max_rata FROM quote_dovute"_s), u"1"_s);

    // The second due takes what the first has too much, and all of it when that is deleted.
    salvaScadenza(prova.sessione, 0, scadenza);
    QCOMPARE(prova.righe(statoDovute), u"10000|4 3000|0"_s);
    eliminaScadenza(prova.sessione, 1);
    QCOMPARE(prova.righe(statoDovute), u"10000|4"_s);

    // A register from before, with a payment that was never tied.
    prova.db.eseguiTutti(
        u"UPDATE quote_dovute SET quota_pagataEuro = 0; DELETE FROM quote_pagate WHERE progressivo > 1;"
        "UPDATE quote_pagate SET link_dovuto = 0"_s);
    Versamento corretto = leggiVersamento(prova.db, anticipo);
    corretto.causale = u"Anticipo"_s;
    modificaVersamento(prova.sessione, anticipo, corretto, false);
    QCOMPARE(prova.righe(statoDovute), u"10000|4"_s);
}

void TestEstratto::numeriDiRicevuta()
{
    RegistroConti prova;
    prova.impostazioni.imposta(Impostazioni::NumeratoreRicevute, true);
    registraVersamento(prova.sessione, versamento(1), false);
    registraVersamento(prova.sessione, versamento(1), false);
    prova.impostazioni.imposta(Impostazioni::NumeratoreRicevutePerData, true);
    Versamento altro = versamento(1, {2026, 4, 1});
    registraVersamento(prova.sessione, altro, false);
    registraVersamento(prova.sessione, altro, false);
    altro.classe = u"P"_s;
    registraVersamento(prova.sessione, altro, false);
    QCOMPARE(prova.righe(u"SELECT nr_ricevuta FROM quote_pagate"_s), u"1 2 3 3 4"_s);
}

void TestEstratto::abbuonoRidotto()
{
    RegistroConti prova;
    const qint64 dovuta = prova.deve(1, 2026, 100);
    Scadenza scadenza = leggiScadenza(prova.db, dovuta);
    for (const auto &[abbuono, atteso] : {std::pair(10000, u"0|5"_s), {2000, u"0|0"_s}}) {
        scadenza.abbuono = Euro::daCentesimi(abbuono);
        salvaScadenza(prova.sessione, dovuta, scadenza);
        QCOMPARE(prova.righe(statoDovute), atteso);
    }
}

void TestEstratto::riscossioneInterrotta()
{
    RegistroConti prova;
    std::vector<DaRiscuotere> quote;
    for (const QString &classe : {u"C"_s, u"C"_s, u"P"_s, u"A"_s, u"C"_s})
        quote.push_back({prova.deve(1, 2025, 10, classe)}); // each is paid for its own year
    prova.paga(quote[1].dovuta, 10); // at another workstation
    {
        const UtenteImpaziente utente(3);
        QVERIFY_THROWS_EXCEPTION(Interrotto, riscuoti(prova.sessione, quote, {2026, 3, 5}, true));
        QCOMPARE(prova.righe(statoDovute), u"0|0 1000|4 0|0 0|0 0|0"_s);
    }
    prova.db.eseguiTutti(u"CREATE TEMP TRIGGER guasto BEFORE UPDATE ON quote_dovute WHEN old.cd_tip_collegio = 'A' "
                         "BEGIN SELECT RAISE(ABORT, 'guasto'); END"_s);
    QVERIFY_THROWS_EXCEPTION(Errore, riscuoti(prova.sessione, quote, {2026, 3, 5}, true));
    QCOMPARE(prova.righe(statoDovute), u"1000|4 1000|4 1000|4 0|0 0|0"_s);
    QCOMPARE(prova.righe(u"SELECT cd_ann_comp, link_dovuto, nr_ricevuta, cd_tip_versamento, ds_supporto_mav "
                         "FROM quote_pagate"_s),
             u"2025|2||| 2025|1|1|C1|RM-20260305 2025|3|2|C1|RM-20260305"_s);
}

void TestEstratto::ricevute()
{
    RegistroConti prova;
    const qint64 dovuta = prova.deve(1, 2026, 100);
    const qint64 primo = prova.paga(dovuta, 30);
    prova.paga(dovuta, 21);
    prova.paga(prova.deve(1, 2026, 5, u"P"_s), 5);
    QCOMPARE(versamentiDellaRicevuta(prova.db, primo).size(), 1);
    prova.db.esegui(u"UPDATE quote_pagate SET nr_ricevuta = 7"_s);
    prova.sessione.postazione = u"SEGRETERIA-PC-1"_s;
    const Report mia = preparaRicevute(prova.sessione, versamentiDellaRicevuta(prova.db, primo));
    prova.sessione.postazione = u"SEGRETERIA-PC-2"_s;
    preparaRicevute(prova.sessione, {3});
    const QString pagina = prova.testo(mia);
    CONTIENE(pagina, u"ventuno/00 Totale 51,00");
    QVERIFY(!pagina.contains(u"TIROCINANTE"));

    Pilota ricevute(prova.sessione, u"frmQuoteStampaRicevute");
    ricevute.scegli(u"optStato", u"Ricerca su tutte le quote pagate nel periodo");
    ricevute.premi(u"cmdRicerca");
    ricevute.premi(u"cmdSeleziona1");
    scriviFile(prova.sessione.cartelle.stampe() + u"ricevuta.rpt"_s, "guasto");
    ricevute.premi(u"cmdStampa1");
    CONTIENE(prova.dialogo.detti().join(u' '), u"ricevuta.rpt");
    QCOMPARE(prova.righe(u"SELECT SUM(fl_ricevuta_stampata) FROM quote_pagate"_s), u"0"_s);
    const Condizione deliberate = sqlRicevute({true, {2026, 1, 1}, {2026, 12, 31}});
    QVERIFY(!prova.db.esiste(deliberate.testo, deliberate.valori));
}

void TestEstratto::ricevuteDiIscrizione()
{
    RegistroConti prova;
    prova.paga(prova.deve(1, 2025, 100), 30);
    prova.paga(prova.deve(1, 2026, 100), 40);
    prova.db.eseguiTutti(u"INSERT INTO tb_domande_rag (cd_matr, nr_protocollo, cd_mot_domanda, cd_tipo_domanda, "
                         "st_istruttoria, dt_istruttoria) VALUES (1, 77, 'AL', 'IS', 'IS', '2026-02-01');"
                         "INSERT INTO status_ragioniere (cd_matr, nr_protocollo, dt_evento, cd_evento, cd_tip_evento) "
                         "VALUES (1, 77, '2026-02-01', 'AL', 'IS')"_s);
    const Condizione sql = sqlRicevute({true, {2025, 1, 1}, {2026, 12, 31}});
    const std::vector<Record> trovate = prova.db.tutte(sql.testo, sql.valori);
    QVERIFY(trovate.size() == 1 && trovate[0].euro(u"ip_versatoEuro") == Euro::daCentesimi(4000));

    // Stopped after its first month, the list keeps that and still counts them all.
    prova.db.esegui(u"UPDATE quote_pagate SET dt_versamento = '2025-02-01' WHERE ip_versatoEuro = 3000"_s);
    const auto elencate = [&] { return prova.righe(u"SELECT SUM(ip_versatoEuro) FROM "_s + tabellaRicevute); };
    QCOMPARE(elencaRicevute(prova.db, {false, {2025, 1, 1}, {2026, 2, 1}}), 2);
    QCOMPARE(elencate(), u"7000"_s);
    LavoroLungo::mostraCon([](const QString &, int) { return [](int giorni) { return giorni == 0; }; }, {});
    const auto spegni = qScopeGuard([] { LavoroLungo::mostraCon({}); });
    QCOMPARE(elencaRicevute(prova.db, {false, {2025, 1, 1}, {2026, 2, 1}}), 2);
    QCOMPARE(elencate(), u"3000"_s);
}

void TestEstratto::vecchioOrdinamento()
{
    RegistroConti prova(u"DORVALIS"_s, u"QZA-03"_s);
    for (const auto &[vecchio, atteso] : {std::pair(false, u"B12 - D'AMICO ANNA"_s), {true, u"12 - D'AMICO ANNA"_s}}) {
        prova.db.esegui(u"UPDATE ragioniere SET \"Set\" = 'B', nr_sezione = 12, fl_old_ordinamento = ?"_s, vecchio);
        Pilota conto(prova.sessione, u"frmQuoteEC", iscritta);
        QCOMPARE(conto.testo(u"PanDs_Nominativo"), atteso);
    }
}

PROVA(TestEstratto)
#include "test_statement.moc"
