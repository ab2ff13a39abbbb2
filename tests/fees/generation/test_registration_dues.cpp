#include "core/setting_names.h"
#include "fee_register.h"
#include "fees/common/automatic_dues.h"
#include "fees/generation/parameters/detail_rows.h"
#include "fees/generation/registration/registration_dues.h"
#include "platform/sheets/sheet_reader.h"
#include "registers/procedures/applications.h"
#include "registers/procedures/deliberations.h"

using namespace Quote;

class TestQuoteIscrizione : public QObject
{
    Q_OBJECT

private slots:
    void proposta_data();
    void proposta();
    void quantoLaGenerazione();
    void primaDellaGenerazione();
    void altroRegistro();
    void pagateConRicevuta();
    void rigaCorretta();
    void rigaConErrore_data();
    void rigaConErrore();
    void chiTorna();
    void annoSeguente();
    void annoSenzaParametri();
    void parametriAutomatici();
};

namespace {

struct Prova : RegistroQuote
{
    explicit Prova(const QString &edizione = u"TESSAVORNE"_s, const QString &cliente = {})
        : RegistroQuote(edizione, cliente)
    {
        salva({.ambito = {2026},
               .criteri = {.nascita = true, .iscrizione = DataIscrizione::Prima},
               .importo = euro(200),
               .nuovi = {.nascita = {1990, 1, 1}, .importo = euro(80)}});
    }
    // Admitted on the day of February that is his key.
    void ammesso(const QString &motivo = u"IS"_s, QDate nascita = {1980, 1, 1}, int cassa = 0, QDate dal = {})
    {
        const int chiave = iscritto(u"ROSSI"_s, motivo, {{u"dt_nascita"_s, nascita}, {u"iscr_eppi"_s, cassa}});
        db.esegui(
            u"UPDATE status_ragioniere SET nr_protocollo = cd_matr, dt_protocollo = '2026-01-10', cd_mot_evento = ?, "
            "dt_evento = ? WHERE cd_matr = ?"_s,
            motivo, dal.isValid() ? dal : QDate(2026, 2, chiave), chiave);
        db.esegui(
            u"INSERT INTO tb_domande_rag (cd_matr, nr_protocollo, dt_protocollo, cd_tipo_domanda, "
            "cd_mot_domanda, cd_mot_evento, st_istruttoria, dt_istruttoria) VALUES (?1, ?1, '2026-01-10', 'IS', 'AL', ?2, 'IS', ?3)"_s,
            chiave, motivo, QDate(2026, 2, chiave));
    }
};

struct Elenco : Pilota
{
    explicit Elenco(Prova &prova) : Pilota(prova.sessione, u"frmQuoteDaIscrizione")
    {
        scegli(u"cmbTipoPagamento0", u"MAV");
        for (const int tipo : {0, 1, 3})
            scegli(u"cmbTipoVersamento%1"_s.arg(tipo), u"Quote normali");
        premi(u"cmdRicerca");
    }
    void creaTutte()
    {
        premi(u"cmdSeleziona1");
        premi(u"cmdElabora");
    }
};

} // namespace

void TestQuoteIscrizione::proposta_data()
{
    QTest::addColumn<QString>("cliente");
    QTest::addColumn<QString>("importi");
    QTest::newRow("who comes for the first time, and is young") << QString() << u"80,00 200,00 200,00 80,00"_s;
    QTest::newRow("by three bands of age") << u"QZA-04"_s << u"115,00 185,00 115,00 115,00"_s;
    QTest::newRow("in the pension fund") << u"QZA-10"_s << u"80,00 200,00 80,00 200,00"_s;
}

void TestQuoteIscrizione::proposta()
{
    QFETCH(QString, cliente);
    Prova prova(u"LUMERADO"_s, cliente);
    if (cliente == u"QZA-04")
        prova.db.esegui(u"UPDATE tb_quote SET dt_rif_nascita_s = '1956-01-01', ip_quota_sEuro = 15000"_s);
    prova.db.esegui(u"INSERT INTO quote_param (cd_anno, nr_albo, tipo, data_emissione, quota_contributoEuro, "
                    "quota_nazionaleEuro, qa_dt_nascita, qa_quotaEuro) "
                    "VALUES (2026, 0, 'P', '2026-01-02', 500, 3000, '1999-01-01', 1000)"_s);
    prova.ammesso(u"IS"_s, {1990, 1, 1});
    inserisci(prova.db, Dovuta{.classe = u"P"_s, .cdMatr = 1, .anno = 2026}); // a trainee's
    prova.ammesso(u"IS"_s, {1989, 12, 31});
    prova.ammesso(u"TR"_s, {1995, 1, 1});
    prova.ammesso(u"IS"_s, {1995, 1, 1}, 1);
    prova.db.esegui(u"UPDATE ragioniere SET cd_titolo = NULL WHERE cd_matr = 1"_s); // his further data were emptied
    Elenco elenco(prova);
    QTEST(elenco.colonna(u"grdElenco", u"importo").join(u' '), "importi");
    QVERIFY(!elenco.attivo(u"optTipo1"));
    QCOMPARE(elenco.testo(u"txtQuota0") + u' ' + elenco.testo(u"txtQuota1"), u"200,00 80,00"_s);
    QCOMPARE(elenco.testo(u"lblAggiunta"),
             cliente == u"QZA-04" ? QString()
                                  : u"La generazione dell'anno vi ha aggiunto € 35,00, con l'agevolazione € 15,00"_s);

    const QStringList tipi = elenco.colonna(u"grdElenco", u"tipo_quota");
    elenco.apriCella(u"grdElenco", 2, u"tipo_quota"); // a transfer, whom the list offers no reduced rate
    elenco.vaiA(u"grdElenco", 1);
    QCOMPARE(elenco.colonna(u"grdElenco", u"tipo_quota"), tipi);
    QTEST(elenco.colonna(u"grdElenco", u"importo").join(u' '), "importi");

    QVERIFY(!elenco.attivo(u"cmdElabora"));
    elenco.vaiA(u"grdElenco", 1);
    QTest::keyClick(elenco.trova(u"grdElenco"), Qt::Key_Return);
    QVERIFY(elenco.attivo(u"cmdElabora"));
}

// The set has an amount for each court, and none for that of the third.
void TestQuoteIscrizione::quantoLaGenerazione()
{
    Prova prova;
    for (int i = 0; i < 3; ++i)
        prova.ammesso();
    prova.db.eseguiTutti(u"UPDATE ragioniere SET codice_trib = cd_matr; DELETE FROM tb_quote;"
                         "INSERT INTO quote_param (cd_anno, nr_albo, tipo, data_emissione, quota_nazionaleEuro) "
                         "VALUES (2026, 0, 'P', '2026-01-02', 3000)"_s);
    const ParametriQuota parametri =
        prova.salva({.ambito = {2026}, .criteri = {.suddivisione = Suddivisione::Tribunale}});
    QVERIFY(aggiungiRiga(prova.db, parametri, {.valore = u"1"_s, .importo = euro(150)}));
    QVERIFY(aggiungiRiga(prova.db, parametri, {.valore = u"2"_s, .importo = euro(90)}));
    Elenco elenco(prova);
    QVERIFY(prova.detto().contains(u"non comprendono questo iscritto!"));
    QCOMPARE(elenco.colonna(u"grdElenco", u"importo"), QStringList({u"180,00"_s, u"120,00"_s, u"0,00"_s}));
    elenco.apriCella(u"grdElenco", 1, u"tipo_quota");
    elenco.scegli(u"cella", u"Ridotta");
    prova.dialogo.rispondi(Risposta::Ok);
    elenco.creaTutte();
    QCOMPARE(prova.ultimoDetto(), u"Righe elaborate: 2\nRighe con errori: 1"_s);
    QCOMPARE(prova.dovute(u"ip_quotaEuro, ip_quota_CN_Euro, dt_scadenza"_s),
             u"18000|3000|2026-02-01 12000|3000|2026-02-02"_s);
}

// The national council's share is known from the run of the year before; new members had a smaller one.
void TestQuoteIscrizione::primaDellaGenerazione()
{
    Prova prova(u"NEBROVA"_s);
    prova.ammesso();
    prova.ammesso();
    prova.db.eseguiTutti(
        u"UPDATE ragioniere SET dt_prima_iscrizione = IIF(cd_matr = 1, '2026-02-01', '2001-05-04');"
        "INSERT INTO quote_param (cd_anno, nr_albo, tipo, data_emissione, quota_nazionaleEuro, "
        "qa_anno_ini, qa_anno_fin, qa_quotaEuro) VALUES (2025, 0, 'P', '2025-01-02', 3000, 2023, 2025, 1000)"_s);
    Elenco elenco(prova);
    QVERIFY(prova.detto().contains(u"è quella della generazione precedente, € 30,00"));
    QCOMPARE(elenco.colonna(u"grdElenco", u"importo"), QStringList({u"210,00"_s, u"230,00"_s}));
}

// The second has only ever been on the Elenco Speciale, where the fee is another one.
void TestQuoteIscrizione::altroRegistro()
{
    Prova prova;
    prova.salva({.ambito = {2026, Soggetti::Elenco}, .criteri = {.quotaUnica = true}, .importo = euro(120)});
    prova.ammesso();
    prova.ammesso();
    prova.db.eseguiTutti(u"UPDATE status_ragioniere SET cd_evento = 'EL' WHERE cd_matr = 2;"
                         "UPDATE tb_domande_rag SET cd_mot_domanda = 'EL', fl_iscritto_elenco = 1 WHERE cd_matr = 2;"
                         "UPDATE ragioniere SET dt_iscrizione = NULL, fl_iscritto_elenco = 1, cd_stato_elenco = 'IS', "
                         "cd_stato_attuale = NULL WHERE cd_matr = 2"_s);
    Elenco elenco(prova);
    QCOMPARE(elenco.colonna(u"grdElenco", u"importo"), QStringList({u"200,00"_s, u"200,00"_s}));
    for (const Soggetti registro : {Soggetti::Albo, Soggetti::Elenco})
        QCOMPARE(quoteProposte(prova.sessione, *emissioneIscrizione(prova.db, 2026, registro), {}).size(), 1u);
    prova.dialogo.rispondi(Risposta::Si);
    elenco.creaTutte();
    QCOMPARE(prova.dialogo.detti(),
             QStringList({u"Selezionati per i quali è proposta la quota di un registro che non è il loro: 1.\n"
                          "Vuoi escluderli?"_s,
                          u"Righe elaborate: 1\nRighe con errori: 0"_s}));
    elenco.premi(u"optTipo1");
    elenco.premi(u"cmdRicerca");
    elenco.creaTutte();
    QCOMPARE(prova.dovute(u"cd_matr, ip_quotaEuro"_s), u"1|20000 2|12000"_s);
}

void TestQuoteIscrizione::pagateConRicevuta()
{
    Prova prova;
    prova.impostazioni.imposta(Impostazioni::NumeratoreRicevute, true);
    inserisci(prova.db,
              Versamento{.cdMatr = 9, .anno = 2026, .data = {2026, 1, 5}, .tipoVersamento = u"C1"_s, .ricevuta = 41});
    for (const int giorno : {1, 2}) {
        Domande::registra(prova.db,
                          {.persona = {{u"ds_cognome"_s, u"ROSSI"_s},
                                       {u"ds_nome"_s, giorno == 1 ? u"ANNA"_s : u"UGO"_s},
                                       {u"dt_nascita"_s, u"1985-04-12"_s},
                                       {u"cd_sesso"_s, u"F"_s},
                                       {u"ds_luogo_nascita"_s, u"IMOLA"_s},
                                       {u"cd_sg_prov_nascita"_s, u"BO"_s},
                                       {u"cd_sta_nascita"_s, u"ITA"_s},
                                       {u"ds_ind_res"_s, u"VIA EMILIA 1"_s},
                                       {u"ds_comune_res"_s, u"IMOLA"_s},
                                       {u"cd_cap_res"_s, u"40026"_s},
                                       {u"cd_sg_prov_res"_s, u"BO"_s},
                                       {u"cd_fiscale"_s, giorno == 1 ? u"RSSNNA85D52E289X"_s : u"RSSMRA85T10A562S"_s},
                                       {u"codice_trib"_s, 1}},
                           .dati = {{u"cd_data_pres"_s, u"2026-01-10"_s},
                                    {u"dt_protocollo"_s, u"2026-01-10"_s},
                                    {u"nr_protocollo"_s, QString::number(giorno)},
                                    {u"cd_mot_evento"_s, u"IS"_s}}});
        Delibere::decidi(prova.sessione, {.domanda = giorno, .data = {2026, 2, giorno}});
    }
    Elenco elenco(prova);
    elenco.spunta(u"chkQuotePagate");
    elenco.spunta(u"chkFlusso");
    elenco.creaTutte();
    QCOMPARE(prova.detto(), u"Righe elaborate: 2\nRighe con errori: 0"_s);
    QCOMPARE(elenco.colonna(u"grdElenco", u"ricevuta"), QStringList({u"42"_s, u"43"_s}));
    QCOMPARE(prova.dovute(u"cd_status, quota_pagataEuro, dt_scadenza"_s), u"4|20000|2026-02-01 4|20000|2026-02-02"_s);
    QCOMPARE(prova.righe(u"SELECT nr_ricevuta, ds_supporto_mav, Causale FROM quote_pagate WHERE link_dovuto = 2"_s),
             u"43|CQ-20260202|Quota iscrizione anno 2026"_s);
    elenco.premi(u"cmdSeleziona1");
    QVERIFY(!elenco.attivo(u"cmdElabora"));

    elenco.premi(u"cmdExcel2");
    const Foglio foglio = Foglio::leggi(prova.dialogo.documenti().value(0));
    QCOMPARE(foglio.righe.size(), 2u);
    QCOMPARE(foglio.euro(1, 6), euro(200));
    QCOMPARE(foglio.testo(1, 11) + foglio.testo(1, 14) + foglio.testo(1, 19), u"MAV434"_s);
    elenco.premi(u"cmdRicerca");
    QCOMPARE(elenco.righe(u"grdElenco"), 0);
    QVERIFY(Pilota(prova.sessione, u"frmQuoteDaIscrizione").spuntato(u"chkQuotePagate"));
    prova.sessione.utente.diritti[Area::Quote] = Modificare; // its way leads through the applications
    QVERIFY(!Catalogo::apribile(prova.sessione, u"frmQuoteDaIscrizione"_s));
}

void TestQuoteIscrizione::rigaCorretta()
{
    Prova prova;
    prova.impostazioni.imposta(Impostazioni::NumeratoreRicevute, true);
    for (const QString &motivo : {u"TR"_s, u"IS"_s, u"IS"_s})
        prova.ammesso(motivo);
    Elenco elenco(prova);
    elenco.apriCella(u"grdElenco", 0, u"tipo_quota");
    QCOMPARE(elenco.voci(u"cella"), QStringList({u"Intera"_s, u"Zero"_s}));
    elenco.scegli(u"cella", u"Zero");
    for (const int riga : {1, 2}) {
        elenco.apriCella(u"grdElenco", riga, u"pagamento");
        elenco.scrivi(u"cella", u"10/01/2027");
    }
    elenco.spunta(u"chkQuotePagate");
    elenco.creaTutte();
    QCOMPARE(prova.righe(u"SELECT ip_quotaEuro, cd_status, Causale FROM quote_dovute WHERE cd_matr = 1"_s),
             u"0|4|Quota iscrizione non dovuta"_s);
    // Paid in the next year, they are numbered among its receipts.
    QCOMPARE(prova.righe(u"SELECT cd_matr, dt_versamento, nr_ricevuta FROM quote_pagate"_s),
             u"2|2027-01-10|1 3|2027-01-10|2"_s);
}

void TestQuoteIscrizione::rigaConErrore_data()
{
    QTest::addColumn<Risposta>("risposta");
    QTest::addColumn<QString>("riepilogo");
    QTest::addColumn<QString>("dovute");
    QTest::newRow("goes on") << Risposta::Ok << u"Righe elaborate: 2\nRighe con errori: 1"_s << u"2 1 3"_s;
    QTest::newRow("stops") << Risposta::Annulla << u"Righe elaborate: 1\nRighe con errori: 1"_s << u"2 1"_s;
}

void TestQuoteIscrizione::rigaConErrore()
{
    QFETCH(Risposta, risposta);
    Prova prova;
    for (int i = 0; i < 3; ++i)
        prova.ammesso();
    Elenco elenco(prova);
    inserisci(prova.db, Dovuta{.cdMatr = 2, .anno = 2026}); // from another workstation
    prova.dialogo.rispondi(risposta);
    elenco.creaTutte();
    QTEST(prova.ultimoDetto(), "riepilogo");
    QTEST(prova.dovute(u"cd_matr"_s), "dovute");
}

// Who left and came back is charged once, on account of the last registration.
void TestQuoteIscrizione::chiTorna()
{
    Prova prova;
    prova.ammesso();
    prova.db.esegui(u"INSERT INTO status_ragioniere (cd_matr, cd_evento, cd_tip_evento, cd_mot_evento, dt_evento, "
                    "nr_protocollo, dt_protocollo) VALUES (1, 'AL', 'IS', 'RE', '2026-03-02', 9, '2026-03-01')"_s);
    prova.db.esegui(u"INSERT INTO tb_domande_rag (cd_matr, nr_protocollo, dt_protocollo, cd_tipo_domanda, "
                    "cd_mot_domanda, cd_mot_evento, st_istruttoria, dt_istruttoria) "
                    "VALUES (1, 9, '2026-03-01', 'IS', 'AL', 'RE', 'IS', '2026-03-02')"_s);
    Elenco elenco(prova);
    QCOMPARE(elenco.colonna(u"grdElenco", u"dt_istruttoria"), QStringList(u"02/03/2026"_s));
}

// The second was registered after the run for next year, the third is from its first day on: they owe what it charged.
// The fourth was decided during that year.
void TestQuoteIscrizione::annoSeguente()
{
    Prova prova;
    prova.ammesso();
    prova.ammesso();
    prova.ammesso(u"IS"_s, {1980, 1, 1}, 0, {2027, 1, 1});
    prova.ammesso(u"IS"_s, {1980, 1, 1}, 0, {2027, 2, 4});
    prova.db.esegui(u"UPDATE tb_domande_rag SET dt_istruttoria = '2027-02-04' WHERE cd_matr = 4"_s);
    prova.salva({.ambito = {2027}, .criteri = {.quotaUnica = true}, .importo = euro(210)});
    prova.db.esegui(u"INSERT INTO quote_param (cd_anno, nr_albo, tipo, data_emissione, quota_nazionaleEuro) "
                    "VALUES (2027, 0, 'P', '2026-02-02', 3000)"_s);
    inserisci(prova.db, Dovuta{.cdMatr = 1, .anno = 2027, .tipo = u"P"_s, .scadenza = {2027, 3, 31}});
    inserisci(prova.db, Dovuta{.classe = u"P"_s, .cdMatr = 1, .anno = 2027, .tipo = u"P"_s, .scadenza = {2027, 1, 31}});
    Elenco elenco(prova);
    QCOMPARE(elenco.colonna(u"grdElenco", u"numero"), QStringList({u"101"_s, u"102"_s}));
    elenco.scegli(u"cmbAnno", u"2027");
    elenco.premi(u"cmdRicerca");
    elenco.creaTutte();
    QCOMPARE(
        prova.righe(
            u"SELECT cd_matr, cd_ann_comp, ip_quotaEuro, dt_scadenza, Causale FROM quote_dovute WHERE tipo IS NULL"_s),
        u"2|2027|24000|2027-03-31|Quota iscrizione anno 2027 3|2027|24000|2027-03-31|Quota iscrizione anno 2027 "
        "4|2027|21000|2027-02-04|Quota iscrizione anno 2027"_s);
}

// In January the council has yet to set the year's fee.
void TestQuoteIscrizione::annoSenzaParametri()
{
    Prova prova;
    prova.db.esegui(u"UPDATE tb_quote SET cd_anno = 2025"_s);
    Pilota finestra(prova.sessione, u"frmQuoteDaIscrizione");
    const auto *elenco = finestra.trova<QGroupBox>(u"fraElenco");
    QVERIFY(!finestra.attivo(u"cmdRicerca"));
    QCOMPARE(elenco->title(), u"Elenco quote da generare: mancano i parametri delle quote del 2026"_s);
    finestra.scegli(u"cmbAnno", u"2025");
    QCOMPARE(elenco->title(), u"Elenco quote da generare"_s);
}

void TestQuoteIscrizione::parametriAutomatici()
{
    RegistroQuote prova;
    Pilota finestra(prova.sessione, u"frmQuoteParamGenAutomatica",
                    {.dati = QuoteAutomatiche{2027, {}, u"Quota"_s, u"zz"_s}});
    finestra.premi(u"Esegui");
    finestra.scrivi(u"mskScadenza0", u"30/04/2027");
    finestra.premi(u"Esegui");
    QCOMPARE(prova.dialogo.detti(),
             QStringList({u"Inserire una data di scadenza."_s, u"Inserire un tipo di pagamento"_s}));
    finestra.scegli(u"cmb_tip_pagamento", u"MAV");
    finestra.premi(u"Esegui");
    const auto &scelte = finestra.esito().dati.come<QuoteAutomatiche>();
    QVERIFY(finestra.esito().confermato && scelte.ScadenzaQuote == QDate(2027, 4, 30) && scelte.TipoPagamento == u"4");
}

PROVA(TestQuoteIscrizione)
#include "test_registration_dues.moc"
