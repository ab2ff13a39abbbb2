#include "core/setting_names.h"
#include "fee_register.h"
#include "fees/generation/late_fees/late_fees.h"
#include "platform/sheets/sheet_reader.h"
#include "support/stand_in.h"

using namespace Quote;

class TestMore : public QObject
{
    Q_OBJECT

private slots:
    void importi_data();
    void importi();
    void chiLaDeve();
    void senzaDataDiPagamento();
    void generaEsportaElimina();
    void aScaglioni();
    void regolamentoPrecedente();
    void secondaMoraDopoUnAnno();
    void dueVolteLeStesse();
    void ruoloDiUnIscritto();
};

namespace {

const QDate scadenza(2026, 3, 31);

int deve(RegistroQuote &prova, double importo, QDate pagata = {}, const QVariantMap &altro = {})
{
    const int chiave = prova.iscritto(u"N%1"_s.arg(prova.righe(u"SELECT COUNT(*) FROM ragioniere"_s)), u"X"_s, altro);
    const qint64 dovuta = inserisci(prova.db, Dovuta{.cdMatr = chiave,
                                                     .anno = 2026,
                                                     .importo = euro(importo),
                                                     .quotaNazionale = euro(50),
                                                     .scadenza = scadenza});
    if (pagata.isValid()) {
        inserisci(
            prova.db,
            Versamento{.cdMatr = chiave, .anno = 2026, .dovuta = dovuta, .data = pagata, .incassato = euro(importo)});
        RicalcolaDovuto(prova.db, dovuta);
    }
    return chiave;
}

QString more(RegistroQuote &prova, const QString &colonne = u"cd_matr, ip_quotaEuro"_s)
{
    return prova.righe(u"SELECT %1 FROM quote_dovute WHERE fl_m ORDER BY cd_matr"_s.arg(colonne));
}

RichiestaMore richiesta(RegolaMora regola, double importo = 0)
{
    RichiestaMore nuova{
        .regola = regola, .anno = 2026, .scadenza = scadenza, .scadenzaMora = {2026, 12, 31}, .importo = euro(importo)};
    nuova.anchePagate = nuova.soloSaldate = nuova.dalPagamento();
    return nuova;
}

struct Morosi : Pilota
{
    explicit Morosi(RegistroQuote &prova) : Pilota(prova.sessione, u"frmQuoteMora")
    {
        prova.dialogo.impostaAdesso({scadenza.addDays(1), {9, 0}});
    }
    void inserisci()
    {
        premi(u"cmdInserisci");
        scegli(u"cmbAnno", u"2026");
        scegli(u"cmbDataScadenza", u"31/03/2026");
        scrivi(u"mskScadenzaMora", u"31/12/2026");
        scegli(u"cmb_tip_pagamento", u"MAV");
    }
};

QStringList primaRiga(const QString &percorso)
{
    const Foglio foglio = Foglio::leggi(percorso);
    QStringList celle;
    for (int i = 0; i < foglio.colonne.size(); ++i)
        celle << foglio.colonne[i] + u'=' + foglio.testo(0, i);
    return celle;
}

} // namespace

void TestMore::importi_data()
{
    using enum RegolaMora;
    QTest::addColumn<RichiestaMore>("chiesta");
    QTest::addColumn<QString>("attese");
    QTest::newRow("fixed") << richiesta(ImportoFisso, 12) << u"1|1200 2|1200 3|1200"_s;
    QTest::newRow("halves to the even cent") << richiesta(Percentuale, 5) << u"1|512 2|514 3|50000"_s;
    QTest::newRow("2015") << richiesta(Regolamento2015, 1) << u"1|612 2|614 3|50100"_s;
    RichiestaMore chiesta = richiesta(Regolamento2005, 1);
    chiesta.interessi = euro(2.5);
    chiesta.scadenzaPenale = {2026, 4, 30};
    QTest::newRow("2005") << chiesta << u"5|1141 6|2142 7|2225"_s;
    chiesta = richiesta(Ritardo);
    chiesta.penali = {{{{2026, 4, 30}, euro(3)}, {{2026, 5, 31}, euro(7)}}};
    QTest::newRow("steps of euros, none after the last") << chiesta << u"5|300 6|700"_s;
    chiesta.interessi = euro(2.5);
    chiesta.penaliInPercentuale = true;
    QTest::newRow("steps of per cent, and interest") << chiesta << u"5|641 6|1442 7|125"_s;
}

void TestMore::importi()
{
    QFETCH(RichiestaMore, chiesta);
    RegistroQuote prova;
    for (const double aperta : {102.5, 102.7, 10000.0})
        deve(prova, aperta);
    for (const int giorni : {0, 30, 31, 91})
        deve(prova, 200, scadenza.addDays(giorni));
    GeneraMore(prova.sessione, chiesta);
    QTEST(more(prova), "attese");
    // Those that go by the payment charge nobody twice; that of 2015 not before its time.
    QCOMPARE(GeneraMore(prova.sessione, chiesta).empty(),
             chiesta.dalPagamento() || chiesta.regola == RegolaMora::Regolamento2015);
}

void TestMore::chiLaDeve()
{
    RegistroQuote prova(u"NEBROVA"_s);
    RichiestaMore chiesta = richiesta(RegolaMora::Percentuale, 10);
    QCOMPARE(rifiuto([&] { GeneraMore(prova.sessione, chiesta); }),
             u"Attenzione, non esistono quote emesse per il calcolo della mora indicata!"_s);
    deve(prova, 100, {}, {{u"cd_tip_pagamento"_s, u"3"_s}});
    deve(prova, 100, {}, {{u"cd_stato_attuale"_s, u"SO"_s}});
    deve(prova, 100, {}, {{u"cd_stato_attuale"_s, u"CA"_s}});
    deve(prova, 100, {}, {{u"fl_iscritto_elenco"_s, true}, {u"cd_stato_elenco"_s, u"IS"_s}});
    deve(prova, 100, scadenza.addDays(1), {{u"nr_albo"_s, 2}});
    deve(prova, 100, {}, {{u"fl_decesso"_s, u"S"_s}}); // the council has yet to cancel him
    inserisci(prova.db, Dovuta{.cdMatr = 1, .anno = 2026, .importo = euro(900), .scadenza = scadenza});
    inserisci(prova.db,
              Dovuta{.classe = u"P"_s, .cdMatr = 5, .anno = 2026, .importo = euro(900), .scadenza = scadenza});
    chiesta.tipoPagamento = u"4"_s;
    GeneraMore(prova.sessione, chiesta);
    QCOMPARE(more(prova, u"cd_matr, ip_quotaEuro, ip_quota_CN_Euro, cd_tip_pagamento"_s),
             u"1|1000|500|3 2|1000|500|4 6|1000|500|4"_s);

    const auto chi = [&](const std::function<void(RichiestaMore &)> &cambia) {
        RichiestaMore altra = chiesta;
        cambia(altra);
        QList<int> chiavi;
        for (const Mora &mora : GeneraMore(prova.sessione, altra))
            chiavi << mora.cdMatr;
        return chiavi;
    };
    QCOMPARE(chi([](auto &r) { r.senzaSospesi = r.anchePagate = true; }), QList({1, 5, 6}));
    QCOMPARE(chi([](auto &r) { r.anchePagate = true, r.pagateDal = scadenza.addDays(2); }), QList({1, 2, 6}));
    QCOMPARE(chi([](auto &r) { r.anchePagate = true, r.nrAlbo = 2; }), QList({5}));
    QCOMPARE(chi([](auto &r) { r.soloSaldate = true; }), QList({5}));
    QCOMPARE(chi([](auto &r) { r.elencoSpeciale = true; }), QList({4}));
}

void TestMore::senzaDataDiPagamento()
{
    RegistroQuote prova;
    deve(prova, 100);
    RichiestaMore chiesta = richiesta(RegolaMora::Ritardo);
    chiesta.soloSaldate = false;
    QCOMPARE(rifiuto([&] { GeneraMore(prova.sessione, chiesta); }),
             u"Attenzione, data di pagamento non trovata! (N0 X)"_s);
    QVERIFY(!prova.db.esiste(u"SELECT 1 FROM tb_quote_mora"_s));
}

void TestMore::generaEsportaElimina()
{
    RegistroQuote prova;
    prova.impostazioni.imposta(Impostazioni::MorePercentuale, true);
    deve(prova, 102.5, {}, {{u"cd_fiscale"_s, u"RSSNNA85D52E289X"_s}});
    Morosi finestra(prova);
    finestra.inserisci();
    finestra.premi(u"cmdEsegui");
    QCOMPARE(prova.detto(), u"Occorre inserire la percentuale della mora!"_s);
    finestra.scrivi(u"mskScadenzaMora", u"31/02/2026");
    finestra.premi(u"cmdEsegui");
    QCOMPARE(prova.detto(), u"La data di scadenza della mora non è corretta!"_s);
    finestra.scrivi(u"mskScadenzaMora", u"31/12/2026");
    finestra.scrivi(u"txtImportoMora", u"-5");
    finestra.premi(u"cmdEsegui");
    QCOMPARE(prova.detto(), u"L'importo non può essere negativo!"_s);
    finestra.scrivi(u"txtImportoMora", u"5");
    prova.dialogo.impostaAdesso({scadenza, {9, 0}});
    finestra.premi(u"cmdEsegui");
    QCOMPARE(prova.detto(), u"Le quote con questa scadenza possono ancora essere pagate in tempo!"_s);
    prova.dialogo.impostaAdesso({scadenza.addDays(1), {9, 0}});
    prova.dialogo.rispondi(Risposta::Si);
    finestra.premi(u"cmdEsegui");
    QCOMPARE(prova.ultimoDetto(), u" 1 more create correttamente!"_s);
    QCOMPARE(more(prova, u"ip_quotaEuro, dt_scadenza, id_quota, (SELECT fl_web FROM ragioniere)"_s),
             u"512|2026-12-31|1|1"_s);
    QCOMPARE(finestra.cella(u"dbgMora", 0, u"ip_moraEuro"), u"5,00"_s);

    const QTemporaryDir cartella;
    prova.dialogo.scrivi(cartella.filePath(u"more"_s));
    finestra.premi(u"cmdEsporta");
    QCOMPARE(primaRiga(cartella.filePath(u"more.xls"_s)).join(u' '),
             u"Cognome=N0 Nome=X CodiceFiscale=RSSNNA85D52E289X Anno=2026 ImportoMora=5,12 DataScadenza=31/12/2026"_s);

    prova.db.esegui(u"UPDATE quote_dovute SET quota_pagataEuro = 1 WHERE fl_m"_s);
    finestra.premi(u"cmdElimina");
    QCOMPARE(prova.ultimoDetto(),
             u"Non è possibile eliminare le more selezionate perchè sono state movimentate!\nN0 X"_s);
    // As after the undo of the yearly run.
    prova.db.eseguiTutti(u"UPDATE quote_dovute SET quota_pagataEuro = 0; UPDATE tb_quote_mora SET fl_eseguito = 0"_s);
    Morosi riaperta(prova);
    prova.dialogo.rispondi(Risposta::Si);
    riaperta.premi(u"cmdElimina");
    QCOMPARE(prova.dovute(u"fl_m"_s), u"0"_s);
    QCOMPARE(riaperta.righe(u"dbgMora"), 0);
}

void TestMore::aScaglioni()
{
    RegistroQuote prova;
    prova.impostazioni.imposta(Impostazioni::MorePercentuale, true);
    prova.impostazioni.imposta(Impostazioni::MorePagamentiInRitardo, true);
    deve(prova, 200, scadenza.addDays(30), {{u"fl_recapito"_s, u"2"_s}, {u"ds_ind_res"_s, u"VIA ROMA"_s}});
    Morosi finestra(prova);
    finestra.inserisci();
    QCOMPARE(finestra.voci(u"cmbDataPagate"), QStringList({u"01/04/2026"_s, u"30/04/2026"_s}));
    finestra.premi(u"cmdEsegui");
    QCOMPARE(finestra.fuoco(), u"mskDtPenale0"_s);
    finestra.scrivi(u"mskDtPenale0", u"30/06/2026");
    finestra.premi(u"cmdEsegui");
    QCOMPARE(prova.ultimoDetto(), u"Specificare percentuale interessi o penale!"_s);
    finestra.scrivi(u"txtPenale0", u"2,5");
    finestra.scrivi(u"mskInteressi", u"2.5");
    const QTemporaryDir cartella;
    prova.rispondi({Risposta::Si, Risposta::Si});
    prova.dialogo.scrivi(cartella.filePath(u"more.xlsx"_s));
    finestra.premi(u"cmdEsegui");
    QCOMPARE(primaRiga(cartella.filePath(u"more.xlsx"_s)).join(u' '),
             u"Cognome=N0 Nome=X Presso= Indirizzo=VIA ROMA Localita= CAP= Provincia= Anno=2026 Quota=200 "
             "DataScadenza=31/03/2026 DataPagamento=30/04/2026 Mora=5,41 Penale=5 Interessi=0,41 Contributo=0"_s);
}

void TestMore::regolamentoPrecedente()
{
    RegistroQuote prova(u"MERIDANT"_s);
    deve(prova, 200, scadenza.addDays(30));
    inserisci(prova.db, Dovuta{.cdMatr = 1, .anno = 2025, .importo = euro(5), .mora = true}); // last year's
    Morosi finestra(prova);
    QVERIFY(finestra.testo(u"lblQuote").contains(u"2015") && !finestra.visibile(u"mskScadPenale"));
    QTest::mouseDClick(finestra.trova(u"lblQuote"), Qt::LeftButton);
    finestra.inserisci();
    QVERIFY(finestra.spuntato(u"ckPagate") && !finestra.attivo(u"ckPagate"));
    finestra.scrivi(u"mskScadPenale", u"30/03/2026");
    finestra.premi(u"cmdEsegui");
    QCOMPARE(prova.detto(), u"La data della penale non può essere antecedente la data della quota!"_s);
    finestra.scrivi(u"mskScadPenale", u"29/04/2026");
    prova.rispondi({Risposta::Si, Risposta::No});
    finestra.premi(u"cmdEsegui");
    QCOMPARE(more(prova), u"1|500 1|2000"_s);
}

// The second run of the year is for who has paid late; a late fee for another due, or a trainee's, is no reason to pass
// somebody over.
void TestMore::secondaMoraDopoUnAnno()
{
    RegistroQuote prova(u"MERIDANT"_s);
    RichiestaMore chiesta = richiesta(RegolaMora::Regolamento2015);
    deve(prova, 100);
    GeneraMore(prova.sessione, chiesta);
    deve(prova, 200, scadenza.addDays(30));
    deve(prova, 300);
    const QDate altra = scadenza.addMonths(3);
    inserisci(prova.db, Dovuta{.cdMatr = 3, .anno = 2026, .importo = euro(40), .scadenza = altra});
    RichiestaMore altraRata = chiesta;
    altraRata.scadenza = altra;
    GeneraMore(prova.sessione, altraRata);
    prova.db.esegui(u"INSERT INTO quote_dovute (cd_tip_collegio, cd_matr, cd_ann_comp, fl_m, id_quota) "
                    "VALUES ('P', 2, '2026', 1, 1)"_s);
    chiesta.anchePagate = true;
    const auto addebitati = [&](QDate giorno) {
        prova.dialogo.impostaAdesso({giorno, {9, 0}});
        QList<int> chi;
        for (const Mora &mora : GeneraMore(prova.sessione, chiesta))
            chi << mora.cdMatr;
        return chi;
    };
    QCOMPARE(addebitati(scadenza.addMonths(4)), QList({2, 3}));
    QCOMPARE(addebitati(scadenza.addYears(1)), QList<int>());
    QCOMPARE(addebitati(scadenza.addYears(1).addDays(1)), QList({1, 2, 3}));
}

// A colleague has run them already. A later day is a second late fee; one for the due of another year, or a trainee's,
// is no reason to ask.
void TestMore::dueVolteLeStesse()
{
    RegistroQuote prova;
    RichiestaMore sue = richiesta(RegolaMora::ImportoFisso, 5);
    deve(prova, 100);
    deve(prova, 100);
    GeneraMore(prova.sessione, sue);
    deve(prova, 100);
    inserisci(prova.db, Dovuta{.cdMatr = 3, .anno = 2025, .importo = euro(40), .scadenza = scadenza});
    sue.anno = 2025;
    GeneraMore(prova.sessione, sue);
    inserisci(prova.db, Dovuta{.classe = u"P"_s, .cdMatr = 3, .anno = 2026, .mora = true, .idMora = 1});
    Morosi finestra(prova);
    finestra.inserisci();
    finestra.scrivi(u"txtImportoMora", u"5");
    prova.dialogo.rispondi(Risposta::No);
    finestra.premi(u"cmdEsegui");
    const QString domanda = u"Confermi la generazione delle more con i parametri selezionati?"_s;
    QCOMPARE(prova.ultimoDetto(),
             u"Iscritti che hanno già una mora con queste scadenze: 2. Ne avranno una seconda.\n"_s + domanda);
    QCOMPARE(prova.dialogo.predefinita(), Risposta::No);
    finestra.scrivi(u"mskScadenzaMora", u"01/01/2027");
    prova.dialogo.rispondi(Risposta::Si);
    finestra.premi(u"cmdEsegui");
    QCOMPARE(prova.dialogo.detti(), QStringList({domanda, u" 3 more create correttamente!"_s}));
}

void TestMore::ruoloDiUnIscritto()
{
    RegistroQuote prova;
    deve(prova, 100);
    deve(prova, 100, {}, {{u"cd_tip_pagamento"_s, u"3"_s}});
    Morosi finestra(prova);
    finestra.inserisci();
    finestra.scrivi(u"txtImportoMora", u"5");
    const Controfigura ruolo(u"frmQuoteRuolo",
                             Passaggio{.dati = DatiRuolo{u"2026"_s, u"09"_s, u"S"_s, u"0540"_s}, .confermato = true});
    prova.dialogo.rispondi(Risposta::Si);
    finestra.premi(u"cmdEsegui");
    QCOMPARE(ruolo.aperture(), 1);
    QCOMPARE(more(prova, u"cd_tip_pagamento, anno_emissione_ruolo, cd_tipo_ruolo"_s), u"4|| 3|2026|S"_s);
}

PROVA(TestMore)
#include "test_late_fees.moc"
