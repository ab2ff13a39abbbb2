#include "fee_register.h"
#include "fees/generation/yearly/payers.h"
#include "fees/generation/yearly/rates.h"
#include "support/impatient_user.h"
#include "support/member_life.h"
#include "support/stand_in.h"

using namespace Quote;

// The yearly run and its undo, from their window.
class TestEmissione : public QObject
{
    Q_OBJECT

private slots:
    void rifiuti_data();
    void rifiuti();
    void aRuolo();
    void ruoloDiUnIscritto();
    void nuoviIscritti();
    void iscrittoScoperto();
    void senzaCategoria();
    void nienteAMeta();
    void fermataDallUtente();
    void duePostazioni();
    void annullaSoloLeSue();
    void annullaDopoUnPassaggio();
    void giaPagata();
    void annoSeguente();
    void praticanti();
    void fasceDiEta();
};

namespace {

const ParametriQuota unica{.ambito = {2027}, .criteri = {.quotaUnica = true}, .importo = euro(70)};

struct Generazione : Pilota
{
    Generazione(RegistroQuote &prova, const ParametriQuota &parametri)
        : Pilota(prova.sessione, u"frmQuoteGenerazione",
                 {.classe = classe(parametri.ambito.soggetti), .dati = prova.salva(parametri)})
    {
        scegli(u"cmb_tip_pagamento", u"MAV");
        scrivi(u"scadenza0", u"31/03/2027");
    }
};

void emetti(RegistroQuote &prova, const ParametriQuota &parametri)
{
    const Emissione emissione{.parametri = parametri, .scadenze = {{2027, 3, 31}}};
    emetti(prova.sessione, emissione, calcolaQuote(prova.sessione, emissione).annuali, true);
}

bool vuoto(RegistroQuote &prova)
{
    return !prova.db.esiste(u"SELECT 1 FROM quote_dovute UNION SELECT 1 FROM quote_param UNION "
                            "SELECT 1 FROM ragioniere WHERE fl_web"_s);
}

} // namespace

void TestEmissione::rifiuti_data()
{
    QTest::addColumn<QStringList>("scritti");
    QTest::addColumn<QString>("detto");
    QTest::addColumn<QString>("fuoco");
    const QString agevolata =
        u"I parametri per la quota agevolata al Consiglio Nazionale non sono inseriti correttamente"_s;
    const auto caso = [](const char *nome, const QString &scritti, const QString &detto, const char16_t *fuoco) {
        QTest::newRow(nome) << scritti.split(u' ') << detto << QStringView(fuoco).toString();
    };
    caso("no day", u"del_nazio 31/02/2027"_s, u"Data non corretta\nCampo: Data delibera"_s, u"del_nazio");
    caso("no amount", u"txtQuota1 3,0,0"_s, u"Importo non valido !\nCampo: Quota Consiglio Nazionale"_s, u"txtQuota1");
    caso("third instalment", u"rata0 15 scadenza1 30/06/2027"_s, u"Data non corretta\nCampo: 3^a rata"_s, u"scadenza2");
    caso("share for nobody", u"QA_Quota 10"_s, agevolata, u"QA_AnnoIni");
    caso("years reversed", u"QA_Quota 10 QA_AnnoIni 2010 QA_AnnoFin 2005"_s, agevolata, u"QA_AnnoIni");
    caso("no share", u"QA_DataNascita 01/01/1990"_s, agevolata, u"QA_AnnoIni");
}

void TestEmissione::rifiuti()
{
    QFETCH(QStringList, scritti);
    RegistroQuote prova;
    prova.iscritto(u"ROSSI"_s, u"ANNA"_s);
    Generazione finestra(prova, unica);
    for (int i = 0; i < scritti.size(); i += 2)
        finestra.scrivi(scritti[i], scritti[i + 1]);
    finestra.premi(u"Esegui");
    QTEST(prova.detto(), "detto");
    QTEST(finestra.fuoco(), "fuoco");
    QVERIFY(vuoto(prova));
}

void TestEmissione::aRuolo()
{
    RegistroQuote prova;
    prova.iscritto(u"ROSSI"_s, u"ANNA"_s);
    prova.iscritto(u"VERDI"_s, u"UGO"_s, {{u"cd_tip_pagamento"_s, u"4"_s}});
    Generazione finestra(prova, unica);
    finestra.scegli(u"cmb_tip_pagamento", u"Ruolo");
    finestra.quandoSiApre(u"frmQuoteRuolo");
    finestra.premi(u"Esegui");
    QVERIFY(vuoto(prova) && prova.dialogo.detti().isEmpty());

    finestra.quandoSiApre(u"frmQuoteRuolo", [](Pilota &ruolo) {
        ruolo.premi(u"ButConferma");
        ruolo.scrivi(u"FldMese", u"4");
        ruolo.premi(u"ButConferma");
        ruolo.scegli(u"CmbTipoRuolo", u"Suppletivo");
        ruolo.scrivi(u"FldTributo", u"12");
        ruolo.premi(u"ButConferma");
        ruolo.scrivi(u"FldTributo", u"0540");
        ruolo.premi(u"ButConferma");
    });
    finestra.premi(u"Esegui");
    QCOMPARE(prova.dialogo.detti(),
             QStringList({u"Il Mese è obbligatorio!"_s, u"Il Tipo ruolo è obbligatorio!"_s,
                          u"Il Tributo è obbligatorio!"_s, u"Generazione quote eseguita\nNominativi: 2"_s}));
    QCOMPARE(prova.dovute(u"cd_tip_pagamento, anno_emissione_ruolo, mese_emissione_ruolo, cd_tipo_ruolo, cd_tributo"_s),
             u"3|2027|04|S|0540 4|2027|04|S|0540"_s);
    QCOMPARE(prova.righe(u"SELECT tipo_pagamento, cd_mese_ruolo, cd_tributo_ruolo FROM quote_param"_s), u"3|04|0540"_s);
}

void TestEmissione::ruoloDiUnIscritto()
{
    RegistroQuote prova;
    prova.iscritto(u"ROSSI"_s, u"ANNA"_s);
    prova.iscritto(u"VERDI"_s, u"UGO"_s, {{u"cd_tip_pagamento"_s, u"3"_s}});
    Generazione finestra(prova, unica);
    {
        const Controfigura ruolo(u"frmQuoteRuolo"); // given up
        finestra.premi(u"Esegui");
        QVERIFY(vuoto(prova));
    }
    const Controfigura ruolo(u"frmQuoteRuolo",
                             Passaggio{.dati = DatiRuolo{u"2027"_s, u"04"_s, u"P"_s, u"0540"_s}, .confermato = true});
    finestra.premi(u"Esegui");
    QCOMPARE(prova.dovute(u"cd_tip_pagamento, anno_emissione_ruolo, mese_emissione_ruolo, cd_tipo_ruolo, cd_tributo"_s),
             u"4|||| 3|2027|04|P|0540"_s);
    QCOMPARE(prova.righe(u"SELECT COALESCE(cd_anno_ruolo, '') FROM quote_param"_s), QString());
}

void TestEmissione::nuoviIscritti()
{
    RegistroQuote prova;
    for (const QString &nome : {u"ANNA"_s, u"UGO"_s, u"IDA"_s})
        prova.iscritto(u"ROSSI"_s, nome);
    inserisci(prova.db, Dovuta{.cdMatr = 1, .anno = 2027, .causale = u"Quota iscrizione anno 2027"_s});
    inserisci(prova.db, Dovuta{.cdMatr = 2, .anno = 2026, .causale = u"Quota iscrizione anno 2026"_s});
    inserisci(prova.db, Dovuta{.cdMatr = 3, .anno = 2027, .tipo = u"P"_s}); // by the Elenco Speciale's run
    inserisci(prova.db, Dovuta{.cdMatr = 2, .anno = 2027, .tipo = u"S"_s});
    inserisci(prova.db,
              Dovuta{.classe = u"P"_s, .cdMatr = 2, .anno = 2027, .causale = u"Quota iscrizione anno 2027"_s});
    prova.iscritto(u"ROSSI"_s, u"EVA"_s, {{u"fl_decesso"_s, u"S"_s}, {u"dt_decesso"_s, QDate(2026, 12, 28)}});
    prova.iscritto(u"ROSSI"_s, u"LIA"_s, {{u"fl_decesso"_s, u"S"_s}, {u"dt_decesso"_s, QDate(2027, 1, 2)}});
    Generazione finestra(prova, unica);
    prova.dialogo.rispondi(Risposta::Si);
    finestra.premi(u"Esegui");
    QCOMPARE(prova.detto(), u"Iscritti che hanno già la quota per l'anno 2027: 2.\n"
                            "Vuoi escluderli dalla generazione?"_s);
    QCOMPARE(prova.righe(u"SELECT cd_matr FROM quote_dovute WHERE tipo = 'P'"_s), u"3 2 5"_s);
}

void TestEmissione::iscrittoScoperto()
{
    RegistroQuote prova;
    prova.iscritto(u"ROSSI"_s, u"ANNA"_s, {{u"codice_trib"_s, 3}});
    prova.iscritto(u"VERDI"_s, u"UGO"_s, {{u"codice_trib"_s, 4}});
    Generazione finestra(prova, {.ambito = {2027}, .criteri = {.suddivisione = Suddivisione::Tribunale}});
    prova.db.esegui(u"INSERT INTO tb_quote_param (chiave, cd_anno, nr_albo, codice_trib, ip_quotaEuro) "
                    "VALUES ('k', 2027, 0, 3, 5000)"_s);
    prova.rispondi({Risposta::No, Risposta::Si});
    finestra.premi(u"Esegui");
    QCOMPARE(prova.dialogo.detti(),
             QStringList({u"I parametri per il calcolo delle quote del Perito Industriale VERDI UGO (102)\n"
                          "con data iscrizione 12/05/2010 non comprendono questo iscritto!\nVuoi proseguire?"_s,
                          u"Generazione quote interrotta"_s}));
    QVERIFY(vuoto(prova));
    finestra.premi(u"Esegui");
    QCOMPARE(prova.dovute(u"cd_matr, ip_quotaEuro"_s), u"1|5000"_s);
    QCOMPARE(prova.righe(u"SELECT fl_web FROM ragioniere ORDER BY cd_matr"_s), u"1 0"_s);
}

void TestEmissione::senzaCategoria()
{
    RegistroQuote prova(u"NEBROVA"_s);
    prova.iscritto(u"ROSSI"_s, u"ANNA"_s, {{u"cd_categoria"_s, 1}});
    prova.iscritto(u"VERDI"_s, u"UGO"_s);
    Generazione finestra(prova, {.ambito = {2027}, .criteri = {.suddivisione = Suddivisione::Categoria}});
    prova.db.esegui(u"INSERT INTO tb_quote_param (chiave, cd_anno, nr_albo, categoria, ip_quotaEuro) "
                    "VALUES ('k', 2027, 0, 1, 5000)"_s);
    finestra.premi(u"Esegui");
    QVERIFY(prova.dialogo.detti().first().contains(u"VERDI UGO (102) non sono corretti!\nManca la categoria"_s));

    prova.iscritto(u"NERI"_s, u"IDA"_s);
    const Controfigura elenco(u"frmParametri8");
    finestra.premi(u"Esegui");
    QCOMPARE(elenco.ricevuto().testo, u"Manca la categoria anagrafica!\n"
                                      "Va inserita nella scheda: \"Altri dati\", \"Dati della professione\".\n"
                                      "Nominativi: 2\n\nNERI IDA (103)\nVERDI UGO (102)"_s);
    QVERIFY(vuoto(prova));
}

void TestEmissione::nienteAMeta()
{
    RegistroQuote prova;
    prova.iscritto(u"ROSSI"_s, u"ANNA"_s);
    prova.iscritto(u"VERDI"_s, u"UGO"_s);
    prova.db.eseguiTutti(u"CREATE TRIGGER guasto BEFORE INSERT ON quote_dovute WHEN new.cd_matr = 2 "
                         "BEGIN SELECT RAISE(ABORT, 'guasto'); END"_s);
    QVERIFY_THROWS_EXCEPTION(ErroreDatabase, emetti(prova, unica));
    QVERIFY(vuoto(prova));
}

// What another workstation does while a question is open is seen all the same.
void TestEmissione::fermataDallUtente()
{
    RegistroQuote prova;
    prova.iscritto(u"ROSSI"_s, u"ANNA"_s);
    Generazione finestra(prova, unica);
    finestra.scrivi(u"rata0", u"2");
    finestra.scrivi(u"scadenza1", u"30/06/2027");
    {
        const UtenteImpaziente utente(50); // the first instalment is written by then
        finestra.premi(u"Esegui");
    }
    QCOMPARE(prova.dialogo.detti(), {u"Generazione quote interrotta"_s});
    QVERIFY(vuoto(prova));

    finestra.premi(u"Esegui");
    QCOMPARE(prova.dovute(u"ip_quotaEuro"_s), u"3500 3500"_s);
}

void TestEmissione::duePostazioni()
{
    RegistroQuote prova;
    prova.iscritto(u"ROSSI"_s, u"ANNA"_s);
    Generazione finestra(prova, unica);
    finestra.scegli(u"cmb_tip_pagamento", u"Ruolo");
    Controfigura ruolo(u"frmQuoteRuolo", Passaggio{.dati = DatiRuolo(), .confermato = true});
    ruolo.mentreAperta = [&](const Passaggio &) { emetti(prova, unica); };
    finestra.premi(u"Esegui");
    QCOMPARE(prova.detto(), u"Quote già generate con questi parametri!"_s);
    QCOMPARE(prova.dovute(u"cd_matr"_s), u"1"_s);

    prova.db.esegui(u"UPDATE quote_dovute SET fl_travaso = 1"_s);
    QCOMPARE(rifiuto([&] { annullaEmissione(prova.sessione, unica); }),
             u"Non è possibile eliminare le quote selezionate perchè sono state movimentate!\nROSSI ANNA"_s);
    QVERIFY(leggiEmissione(prova.db, unica));
}

void TestEmissione::annullaSoloLeSue()
{
    RegistroQuote prova;
    prova.iscritto(u"ROSSI"_s, u"ANNA"_s);
    ParametriQuota suppletiva = unica;
    suppletiva.tipo = u"S"_s;
    emetti(prova, unica);
    emetti(prova, suppletiva);
    for (const Dovuta &altra : {Dovuta{.cdMatr = 1, .anno = 2027, .tipo = u"P"_s, .mora = true, .travasata = true},
                                Dovuta{.classe = u"P"_s, .cdMatr = 1, .anno = 2027, .tipo = u"P"_s},
                                Dovuta{.cdMatr = 1, .anno = 2026, .tipo = u"P"_s}, Dovuta{.cdMatr = 1, .anno = 2027}})
        inserisci(prova.db, altra);
    prova.db.eseguiTutti(u"INSERT INTO tb_quote_mora (cd_anno, nr_albo, fl_eseguito) VALUES (2027, 0, 1), (2026, 0, 1);"
                         "UPDATE ragioniere SET fl_web = 0"_s);
    const QString more = u"SELECT fl_eseguito FROM tb_quote_mora ORDER BY id_quota"_s;
    annullaEmissione(prova.sessione, suppletiva);
    QCOMPARE(prova.dovute(u"progressivo"_s), u"1 3 4 5 6"_s);
    QCOMPARE(prova.righe(more), u"1 1"_s);
    prova.db.eseguiTutti(u"CREATE TEMP TRIGGER guasto BEFORE DELETE ON quote_param "
                         "BEGIN SELECT RAISE(ABORT, 'guasto'); END"_s);
    QVERIFY_THROWS_EXCEPTION(Errore, annullaEmissione(prova.sessione, unica));
    QCOMPARE(prova.dovute(u"progressivo"_s), u"1 3 4 5 6"_s);
    prova.db.esegui(u"DROP TRIGGER guasto"_s);
    annullaEmissione(prova.sessione, unica);
    QCOMPARE(prova.dovute(u"progressivo"_s), u"3 4 5 6"_s);
    QCOMPARE(prova.righe(more), u"0 1"_s);
    QCOMPARE(prova.righe(u"SELECT fl_web, (SELECT COUNT(*) FROM quote_param) FROM ragioniere"_s), u"1|0"_s);
}

void TestEmissione::annullaDopoUnPassaggio()
{
    RegistroQuote prova;
    prova.iscritto(u"ROSSI"_s, u"ANNA"_s);
    prova.iscritto(u"VERDI"_s, u"UGO"_s);
    scriviEvento(prova.db, 2, u"AL CA TE 2026-01-10"_s);
    scriviEvento(prova.db, 2, u"EL IS TA 2026-01-10"_s);
    ParametriQuota elenco = unica;
    elenco.ambito.soggetti = Soggetti::Elenco;
    emetti(prova, unica);
    emetti(prova, elenco);
    prova.db.esegui(u"UPDATE ragioniere SET fl_iscritto_elenco = 1"_s);
    {
        Transazione prima(prova.db);
        annullaEmissione(prova.sessione, elenco);
        QCOMPARE(prova.dovute(u"cd_matr"_s), u"1"_s);
    }
    // Dues from before don't name their run, but have its day.
    prova.db.eseguiTutti(u"UPDATE quote_dovute SET id_emissione = 0; UPDATE quote_param SET id_emissione = 0;"
                         "UPDATE quote_dovute SET dt_creazione = '2026-01-02' WHERE cd_matr = 1"_s);
    annullaEmissione(prova.sessione, elenco);
    QCOMPARE(prova.dovute(u"cd_matr"_s), u"1"_s);
}

void TestEmissione::giaPagata()
{
    RegistroQuote prova;
    prova.iscritto(u"ROSSI"_s, u"ANNA"_s);
    inserisci(prova.db, Versamento{.cdMatr = 1, .anno = 2027, .data = {2026, 12, 21}, .incassato = euro(70)});
    prova.dialogo.impostaAdesso({{2026, 12, 21}, {9, 0}});
    emetti(prova, unica);
    QCOMPARE(prova.dovute(u"quota_pagataEuro, data_pagamento"_s), u"7000|2026-12-21"_s);

    // An advance of that very day doesn't keep anybody from doing it again.
    annullaEmissione(prova.sessione, unica);
    emetti(prova, unica);
    QCOMPARE(prova.dovute(u"quota_pagataEuro"_s), u"7000"_s);
    prova.db.esegui(u"UPDATE quote_dovute SET ip_abbuonoEuro = 1500"_s);
    QCOMPARE(domandaAnnulla(prova.db, unica),
             u"Confermi la cancellazione delle quote relative ai parametri selezionati?\n"
             "Si perdono anche gli abbuoni: 1, per € 15,00. Una nuova generazione chiederà l'intero importo."_s);
    inserisci(prova.db,
              Versamento{.cdMatr = 1, .anno = 2027, .dovuta = 2, .data = {2026, 12, 22}, .incassato = euro(1)});
    QCOMPARE(rifiuto([&] { annullaEmissione(prova.sessione, unica); }),
             u"Non è possibile eliminare le quote selezionate perchè sono state movimentate!\nROSSI ANNA"_s);
}

void TestEmissione::annoSeguente()
{
    RegistroQuote prova;
    prova.iscritto(u"ROSSI"_s, u"ANNA"_s);
    Generazione finestra(prova, unica);
    finestra.premi(u"Spin1Su");
    finestra.scrivi(u"scadenza1", u"29/02/2028");
    finestra.premi(u"Esegui");
    QVERIFY(!finestra.attivo(u"scadenza0") && !finestra.attivo(u"Esegui"));
    finestra.premi(u"Nuovo");
    QCOMPARE(finestra.testo(u"anno") + finestra.testo(u"scadenza0") + finestra.testo(u"scadenza1"),
             u"202829/02/2029"_s);
    finestra.premi(u"Esegui");
    QCOMPARE(prova.ultimoDetto(), u"Quote già generate con questi parametri!"_s);
}

void TestEmissione::praticanti()
{
    RegistroQuote prova;
    ParametriQuota parametri = unica;
    parametri.ambito.soggetti = Soggetti::Praticanti;
    Generazione senza(prova, parametri);
    senza.premi(u"Esegui");
    QCOMPARE(prova.detto(), u"Non ci sono praticanti iscritti!"_s);
    QVERIFY(!senza.aperta());

    prova.iscritto(u"ROSSI"_s, u"ANNA"_s);
    const QString aggiungi =
        u"INSERT INTO praticante (cd_matr, ds_cognome, ds_nome, cd_stato_corr, dt_fine_pratica) VALUES "_s;
    prova.db.esegui(aggiungi + u"(3, 'GAMMA', 'C', 'IN', NULL)"_s);
    QCOMPARE(Quote::nessunIscritto(prova.db, Soggetti::Praticanti), QString());
    prova.db.esegui(aggiungi + u"(1, 'ALFA', 'A', 'IS', NULL), (2, 'BETA', 'B', 'IS', '2026-05-01')"_s);
    QCOMPARE(Quote::leggiContribuenti(prova.sessione, {.parametri = parametri}).size(), 2);
    QCOMPARE(Quote::leggiContribuenti(prova.sessione, {.parametri = parametri, .sospesi = true}).size(), 3);
    parametri.tipo = u"S"_s;
    Generazione finestra(prova, parametri);
    QVERIFY(!finestra.visibile(u"txtQuota1") && !finestra.visibile(u"fraQA"));
    finestra.scrivi(u"dt_fine_pratica", u"31/12/2026");
    Controfigura esclusi(u"frmTextBox");
    QStringList letti;
    esclusi.mentreAperta = [&](const Passaggio &aperta) { letti << aperta.titolo << aperta.testo; };
    finestra.premi(u"Esegui");
    QCOMPARE(letti, QStringList({u"Praticanti esclusi dalla generazione"_s,
                                 u"BETA B - Pratica terminata il 01/05/2026"_s, u"Sospesi esclusi dalla generazione"_s,
                                 u"La quota, se dovuta, si inserisce in «Estratto Conto».\nGAMMA C"_s}));
    QCOMPARE(prova.dovute(u"cd_tip_collegio, cd_matr, tipo"_s), u"P|1|S"_s);
    QCOMPARE(prova.righe(u"SELECT fl_web FROM ragioniere UNION ALL SELECT fl_web FROM praticante"_s), u"0 1 0 0"_s);
}

void TestEmissione::fasceDiEta()
{
    RegistroQuote prova(u"TESSAVORNE"_s, u"QZA-04"_s);
    const auto nato = [&](QDate nascita, QVariantMap altro = {}) {
        altro[u"dt_nascita"_s] = nascita;
        prova.iscritto(u"N%1"_s.arg(prova.righe(u"SELECT COUNT(*) FROM ragioniere"_s)), u"X"_s, altro);
    };
    for (const QDate nascita :
         {QDate(1992, 1, 1), QDate(1991, 12, 31), QDate(1958, 1, 1), QDate(1957, 12, 31), QDate(1995, 1, 1)})
        nato(nascita);
    nato({1980, 1, 1}, {{u"cd_stato_attuale"_s, u"SO"_s}});
    nato({1980, 1, 1}, {{u"cd_stato_attuale"_s, u"SO"_s}});
    nato({1980, 1, 1}, {{u"dt_iscrizione"_s, QDate(2027, 1, 1)}});
    nato({1980, 1, 1}, {{u"fl_decesso"_s, u"S"_s}, {u"dt_decesso"_s, QDate(2026, 12, 28)}});
    prova.db.eseguiTutti(
        u"INSERT INTO status_ragioniere (cd_matr, cd_evento, cd_tip_evento, cd_mot_evento, dt_evento, dt_fine_sosp, "
        "nr_sospensione) VALUES (6, 'AL', 'IS', 'SO', '2026-01-01', '2027-06-01', 1), "
        "(7, 'AL', 'IS', 'SO', '2011-01-01', '2011-06-01', 1), (7, 'AL', 'IS', 'SO', '2026-01-01', NULL, 2);"
        "INSERT INTO tb_altri_dati (tipo, cd_base, cd_dettaglio, descr) VALUES ('IF', 4, 27, 'Nati 2026');"
        "INSERT INTO altri_dati (cd_matr, tipo, cd_base, cd_dettaglio) VALUES (5, 'IF', 4, 27)"_s);
    Generazione finestra(prova, {.ambito = {2027},
                                 .criteri = {.nascita = true, .iscrizione = DataIscrizione::Prima},
                                 .importo = euro(70),
                                 .nuovi = {.nascita = {1992, 1, 1}, .importo = euro(100)},
                                 .senior = {.nascita = {1958, 1, 1}, .importo = euro(400)}});
    finestra.scrivi(u"txtQuota1", u"30");
    finestra.spunta(u"chkSospesi");
    prova.rispondi({Risposta::Si, Risposta::Si, Risposta::Si, Risposta::No});
    for (const QString &codice : {u"abc"_s, u"999"_s, u"27"_s})
        prova.dialogo.scrivi(codice);
    finestra.premi(u"Esegui");
    const QStringList detti = prova.dialogo.detti();
    QCOMPARE(detti.first(), u"[Junior] <=35 Da data nascita: 01/01/1992 Quota: € 100,00\n"
                            "[Senior] Da data nascita: 01/01/1958 Quota: € 400,00\n"
                            "[Senior ultra] >=70 Fino a data nascita: 31/12/1957 Quota: € 70,00\n"
                            "Confermi la generazione quote?"_s);
    QCOMPARE(detti.last(),
             u"Quote normali = 3 € 1.200,00\nQuote ridotte (Under 35) = 1 € 100,00\n"
             "Quote neogenitori = 1 € 40,00\nQuote ridotte (>= 70 anni) = 1 € 70,00\nTotale = 6 € 1.410,00\n"
             "Sospesi = 1\nN5 X 106\nNeoGenitori - Junior 1 Senior 0 SeniorUltra 0"_s);
    QCOMPARE(prova.dovute(u"cd_tip_pagamento || cd_tip_versamento, ip_quotaEuro"_s),
             u"cmCR|10000 cmC1|40000 cmC1|40000 cmC1|40000 cmCS|7000 cmNM|4000"_s);
    QVERIFY(!prova.db.esiste(u"SELECT 1 FROM ragioniere WHERE fl_web"_s));
    QVERIFY(!finestra.attivo(u"Esegui") && !finestra.attivo(u"Elimina"));
}

PROVA(TestEmissione)
#include "test_run.moc"
