#include "prints/data/report_printing.h"
#include "registers/certificates/certificates.h"
#include "registers/certificates/stamps.h"
#include "support/driver.h"
#include "support/member_life.h"
#include "support/test_main.h"
#include "support/test_register.h"

using namespace Certificati;

namespace {

struct Ufficio : RegistroProva
{
    explicit Ufficio(const QString &edizione = u"TESSAVORNE"_s) : RegistroProva(edizione)
    {
        db.esegui(u"UPDATE collegio_provinciale SET cd_matr_pres = 99, ds_nome_pres = 'Ugo', ds_cognome_pres = 'Re'"_s);
    }

    void praticante(const QString &stato, QDate iscrizione, QDate fine, QDate certificato = {})
    {
        db.esegui(u"INSERT INTO praticante (cd_matr, ds_cognome, ds_nome, cd_sesso, cd_stato_corr, dt_iscrizione, "
                  "dt_fine_pratica, dt_certfineprat) VALUES (1, 'NERI', 'LUCA', 'M', ?, ?, ?, ?)"_s,
                  stato, iscrizione, fine, certificato);
        const QString evento =
            u"INSERT INTO status_praticante (cd_matr, cd_prg, cd_tip_evento, cd_mot_evento, dt_evento) "
            "VALUES (1, ?, ?, ?, ?)"_s;
        db.esegui(evento, 1, u"IS"_s, u"IS"_s, iscrizione);
        if (stato == u"FP")
            db.esegui(evento, 2, stato, u"00"_s, fine);
        db.esegui(u"INSERT INTO status_prof_praticante (cd_matr, progressivo, nome, cognome) "
                  "VALUES (1, 1, 'EVA', 'BLU'), (1, 2, 'STUDIO ALFA', NULL)"_s);
    }

    QString stampato() { return DocumentoWord(dialogo.documenti().value(0)).testo(); }
};

} // namespace

class TestCertificati : public QObject
{
    Q_OBJECT

private slots:
    void diIscrizione();
    void dellElencoAnnesso();
    void diCancellazione();
    void titoloDiUnAltroSettore();
    void delRegistroEPeriodo_data();
    void delRegistroEPeriodo();
    void conRiserva_data();
    void conRiserva();
    void diRevisore();
    void nullaOsta();
    void validita_data();
    void validita();
    void diCompiutoTirocinio();
    void duranteIlTirocinio();
    void timbri();
    void elencoTimbri();
};

void TestCertificati::diIscrizione()
{
    Ufficio prova;
    const int lei = prova.iscritto(u"ROSSI"_s, u"ANNA"_s, {{u"cd_sesso"_s, u"F"_s}});
    prova.db.esegui(u"INSERT INTO tb_certificati (ds_certificato, progressivo, cd_rep_nome, cd_tipo) "
                    "VALUES ('Altro', 20, 'nessuno.doc', 'CO')"_s);
    Pilota finestra(prova.sessione, u"frm04", {.classe = u"C"_s, .cdMatr = lei});
    QCOMPARE(finestra.testo(u"statoa"), u"Iscritto"_s);
    QVERIFY(!finestra.attivo(u"Stampa"));
    finestra.vaiA(u"lista_cert", 0);
    finestra.premi(u"Stampa");
    const QString testo = prova.stampato();
    for (const QString &atteso : {u"ANNA ROSSI, nata"_s, u"della stessa"_s, u"in carta libera"_s, u"IL PRESIDENTE"_s})
        QVERIFY2(testo.contains(atteso), qPrintable(atteso));
    finestra.spunta(u"sscUsoBollo");
    finestra.premi(u"Stampa");
    QVERIFY(prova.stampato().contains(u"marca da bollo"));

    finestra.vaiA(u"lista_cert", 2);
    QCOMPARE(prova.dialogo.detti(),
             QStringList{u"Il certificato selezionato e' incompatibile con lo stato corrente !"_s});
    QVERIFY(!finestra.attivo(u"Stampa"));
    finestra.vaiA(u"lista_cert", 5);
    finestra.premi(u"Stampa");
    QCOMPARE(prova.dialogo.detti(), QStringList{u"Non esiste la stampa di questo certificato !"_s});

    // Whoever may open somebody's record certifies what it says: older registers know no right of its own to that.
    prova.sessione.utente.diritti = {{Area::Albo, Aprire}};
    QVERIFY(Catalogo::apribile(prova.sessione, u"frm04"_s));
}

// The same number stands on the Ravi for somebody else.
void TestCertificati::dellElencoAnnesso()
{
    Ufficio prova(u"NEBROVA"_s);
    const int lei = prova.iscritto(u"SMITH"_s, u"EVE"_s, {{u"Set"_s, u"D"_s}, {u"nr_sezione"_s, 1}});
    const QString testo = certificatoIscritto(prova.sessione, lei, {u"certis3.doc"_s}).documento().testo();
    QVERIFY2(testo.contains(u"(Elenco Stranieri di "), qPrintable(testo));
}

void TestCertificati::diCancellazione()
{
    Ufficio prova;
    const int altro = prova.iscritto(u"VERDI"_s, u"UGO"_s, {{u"nr_collegio"_s, 7}});
    const int lei = prova.iscritto(u"ROSSI"_s, u"ANNA"_s,
                                   {{u"cd_sesso"_s, u"F"_s},
                                    {u"fl_iscritto_elenco"_s, 1},
                                    {u"nr_elenco"_s, 7},
                                    {u"dt_iscrizione_elenco"_s, QDate(2001, 2, 3)},
                                    {u"dt_decesso"_s, QDate(2020, 4, 5)}});
    prova.db.esegui(
        u"INSERT INTO status_ragioniere (cd_matr, nr_collegio, cd_evento, cd_tip_evento, fl_iscritto_elenco, "
        "dt_evento) VALUES (?, 7, 'EL', 'CA', 1, '2020-05-06'), (?, 7, 'AL', 'CA', 0, '2024-01-01')"_s,
        lei, altro);
    const QString testo =
        certificatoIscritto(
            prova.sessione, lei,
            {.modello = u"certcan.doc"_s, .firma = Firma::SegretarioEPresidente, .elencoSpeciale = true})
            .documento()
            .testo();
    QVERIFY2(testo.contains(u"dal 03/02/2001, deceduta il 05/04/2020 e ne è stata cancellata in data 06/05/2020"),
             qPrintable(testo));
    QVERIFY(testo.contains(u"Elenco Speciale") && !testo.contains(u"PRESIDENTE")); // there is no secretary

    // An office's own template may tell of the deliberation.
    prova.db.esegui(u"UPDATE status_ragioniere SET dt_dec_canc = '2020-06-30' WHERE cd_matr = ?"_s, lei);
    Word::Documento modello;
    for (const QString &campo : {u"datacanc"_s, u"decorrenzacanc"_s})
        modello.testo.push_back(Word::Paragrafo{{{.testo = campo, .tipo = Word::Brano::Campo}}});
    DocumentoWord(modello).salva(prova.sessione.cartelle.stampe() + u"certcan.docx"_s);
    const DocumentoWord suo =
        certificatoIscritto(prova.sessione, lei, {.modello = u"certcan.doc"_s, .elencoSpeciale = true}).documento();
    QCOMPARE(suo.risultato(0) + u' ' + suo.risultato(1), u"06/05/2020 30/06/2020"_s);
}

// Each sector's title counts from its own day.
void TestCertificati::titoloDiUnAltroSettore()
{
    Ufficio prova(u"SOLVARIS"_s);
    const int lei = prova.iscritto(u"VERDI"_s, u"EVA"_s, {{u"Set"_s, u"A"_s}, {u"nr_collegio"_s, 1}});
    prova.db.esegui(u"DELETE FROM status_ragioniere"_s);
    scriviEvento(prova.db, lei, u"AL IS IS 2015-06-17 - - - 1 A 1"_s);
    prova.db.esegui(u"UPDATE ragioniere SET dt_iscrizione = '2015-06-17'"_s);
    prova.db.esegui(
        u"INSERT INTO Settori_Rag (cd_matr, Sezione, Settore, DataIscr) VALUES (1, 'A', 'a', '2026-05-20'), "
        "(1, 'A', 'c', '2015-06-17')"_s);
    const QString testo = certificatoIscritto(prova.sessione, lei, {u"certis3.doc"_s}).documento().testo();
    QVERIFY2(testo.contains(u"di paesaggista, architetto (dal 20/05/2026), al n. A 1 dal 17/06/2015"),
             qPrintable(testo));
}

void TestCertificati::delRegistroEPeriodo_data()
{
    QTest::addColumn<QString>("edizione");
    QTest::addColumn<QStringList>("eventi");
    QTest::addColumn<QString>("scheda");
    QTest::addColumn<QString>("modello");
    QTest::addColumn<bool>("elenco");
    QTest::addColumn<QString>("testo");
    const QStringList passato{u"AL IS IS 2010-02-01 - - - 7"_s, u"AL CA TE 2014-12-10 2015-01-01 - - 7"_s,
                              u"EL IS TA 2015-01-01 - - - 9"_s};
    const QString sullElenco = u"nr_collegio = 9, nr_elenco = 9, dt_iscrizione = '2010-02-01', dt_iscrizione_elenco = "
                               "'2015-01-01', fl_iscritto_elenco = 1"_s;
    QTest::newRow("cancelled from the Ravi by a passage")
        << u"TESSAVORNE"_s << passato + QStringList{u"EL CA RI 2018-05-01 2018-05-01 - - 9"_s} << sullElenco
        << u"certcan.doc"_s << false
        << u"(Ravi Professionale di Bologna), con il titolo professionale di Perito Industriale, al n. 7 dal "
           u"01/02/2010, e "
           "ne è stato cancellato in data 01/01/2015"_s;
    QTest::newRow("and registered on the Elenco Speciale")
        << u"TESSAVORNE"_s << passato << sullElenco << u"certis3.doc"_s << true
        << u"(Elenco Speciale di Bologna), con il titolo professionale di Perito Industriale, al n. 9 dal 01/01/2015"_s;
    QTest::newRow("from section B to A") << u"FALCORIN"_s << QStringList{u"AL IS IS 2010-02-01 - - - 7 B 5"_s}
                                         << u"\"Set\" = 'A', nr_sezione = 5, dt_iscrizione = '2010-02-01'"_s
                                         << u"certis3.doc"_s << false << u"al n. A 5 dal 03/04/2020"_s;
    QTest::newRow("without a section") << u"FALCORIN"_s << QStringList{u"AL IS IS 2010-02-01 - - - 7 - 5"_s}
                                       << u"nr_sezione = 5, dt_iscrizione = '2010-02-01'"_s << u"certis3.doc"_s << false
                                       << u"al n. 5 dal 01/02/2010"_s;
    QTest::newRow("in two") << u"CARVENTI"_s << QStringList{u"AL IS IS 2010-02-01 - - - 7 B 5"_s}
                            << u"\"Set\" = 'B', nr_sezione = 5, SetBis = 'A', nr_sezioneBis = 6, "
                               "dt_iscrizione = '2010-02-01'"_s
                            << u"certis3.doc"_s << false << u"al n. B 5 dal 01/02/2010, A 6 dal 03/04/2020"_s;
}

void TestCertificati::delRegistroEPeriodo()
{
    QFETCH(const QString, edizione);
    QFETCH(const QStringList, eventi);
    QFETCH(const QString, scheda);
    QFETCH(const QString, modello);
    QFETCH(const bool, elenco);
    QFETCH(const QString, testo);
    Ufficio prova(edizione);
    const int lui = prova.iscritto(u"VERDI"_s, u"UGO"_s);
    prova.db.esegui(u"DELETE FROM status_ragioniere"_s);
    for (const QString &evento : eventi)
        scriviEvento(prova.db, lui, evento);
    prova.db.esegui(u"UPDATE ragioniere SET "_s + scheda);
    prova.db.esegui(
        u"INSERT INTO Settori_Rag (cd_matr, Sezione, Settore, DataIscr) VALUES (1, 'A', 'a', '2020-04-03')"_s);
    const QString scritto =
        certificatoIscritto(prova.sessione, lui, {.modello = modello, .elencoSpeciale = elenco}).documento().testo();
    QVERIFY2(scritto.contains(testo), qPrintable(scritto));
}

void TestCertificati::conRiserva_data()
{
    QTest::addColumn<QString>("stato");
    QTest::addColumn<int>("certificato");
    QTest::addColumn<QString>("riserva");
    QTest::newRow("sospeso") << u"IS SO"_s << 0 << u"sospensione in corso"_s;
    QTest::newRow("deceduto") << u"IS DE"_s << 0 << u"risulta il decesso"_s;
    QTest::newRow("non revisore") << u"IS IS"_s << 1 << u"Revisore Legale"_s;
    QTest::newRow("dimesso") << u"CA RI"_s << 3 << u"per radiazione"_s;
    QTest::newRow("radiato") << u"CA RA"_s << 3 << QString();
    QTest::newRow("nulla osta in bollo") << u"CA RA"_s << 4 << u"domanda di trasferimento"_s;
}

// What the record does not bear out is certified only on purpose.
void TestCertificati::conRiserva()
{
    QFETCH(QString, stato);
    QFETCH(int, certificato);
    QFETCH(QString, riserva);
    Ufficio prova;
    const int lui = prova.iscritto(u"VERDI"_s, u"UGO"_s);
    prova.db.esegui(u"UPDATE stato_attuale SET cd_tip_evento_al = ?, cd_mot_evento_al = ?"_s, stato.left(2),
                    stato.right(2));
    if (stato == u"IS DE")
        prova.db.esegui(u"UPDATE ragioniere SET fl_decesso = 'S'"_s);
    Pilota finestra(prova.sessione, u"frm04", {.classe = u"C"_s, .cdMatr = lui});
    finestra.vaiA(u"lista_cert", certificato);
    finestra.spunta(u"sscUsoBollo", certificato == 4);
    if (!riserva.isEmpty()) {
        prova.dialogo.rispondi(Risposta::No);
        finestra.premi(u"Stampa");
        QVERIFY(prova.dialogo.detti().value(0).contains(riserva));
        QVERIFY(prova.dialogo.documenti().isEmpty());
        prova.dialogo.rispondi(Risposta::Si);
    }
    finestra.premi(u"Stampa");
    QVERIFY(prova.stampato().contains(u"UGO VERDI"));
}

void TestCertificati::diRevisore()
{
    Ufficio prova;
    const int lui = prova.iscritto(u"VERDI"_s, u"UGO"_s, {{u"dt_decreto_rev"_s, QDate(2001, 4, 12)}});
    const auto dice = [&](const QString &testo) {
        for (const bool bollo : {false, true}) {
            const Lettera lettera = certificatoIscritto(
                prova.sessione, lui, {.modello = bollo ? u"bcertis5.doc"_s : u"certis5.doc"_s, .usoBollo = bollo});
            QVERIFY2(lettera.documento().testo().contains(testo), qPrintable(lettera.documento().testo()));
        }
    };
    dice(u"decreto del 12/04/2001."_s);
    prova.db.esegui(u"UPDATE ragioniere SET nr_gazzetta_rev = '31 bis', dt_gazzetta_rev = '2001-04-21'"_s);
    dice(u"decreto del 12/04/2001, pubblicato nella Gazzetta Ufficiale n. 31 bis del 21/04/2001."_s);
}

void TestCertificati::nullaOsta()
{
    Ufficio prova;
    const int lui = prova.iscritto(u"VERDI"_s, u"UGO"_s, {{u"cd_sesso"_s, u"M"_s}});
    const auto domanda = [&](const QString &provincia, bool elenco, const QString &stato = u"CA"_s) {
        prova.db.esegui(u"INSERT INTO tb_domande_rag (cd_tipo_domanda, cd_mot_evento, cd_sg_prov_collegio, "
                        "fl_iscritto_elenco, cd_matr, st_istruttoria) VALUES ('CA', 'TR', ?, ?, ?, ?)"_s,
                        provincia, elenco, lui, stato);
    };
    domanda(u"TO"_s, true);
    QVERIFY_THROWS_EXCEPTION(Rifiuto, certificatoIscritto(prova.sessione, lui, {u"certno.doc"_s}));
    domanda(u"RE"_s, false);
    domanda(u"MO"_s, false);
    domanda(u"FE"_s, false, u"DR"_s); // refused
    const QString testo = certificatoIscritto(prova.sessione, lui, {u"certno.doc"_s}).documento().testo();
    QVERIFY(testo.contains(u"è stato iscritto") && testo.contains(u"provincia di modena", Qt::CaseInsensitive));
}

void TestCertificati::validita_data()
{
    QTest::addColumn<QDate>("fine");
    QTest::addColumn<QDate>("rilascio");
    QTest::addColumn<QDate>("validita");
    QTest::newRow("prima della riforma") << QDate(2012, 8, 10) << QDate(2013, 3, 5) << QDate(2017, 8, 13);
    QTest::newRow("dopo") << QDate(2012, 8, 20) << QDate(2013, 3, 5) << QDate(2018, 3, 5);
    QTest::newRow("mai rilasciato") << QDate(2012, 8, 20) << QDate() << QDate(2031, 3, 16);
}

void TestCertificati::validita()
{
    QFETCH(QDate, fine);
    QFETCH(QDate, rilascio);
    Ufficio prova;
    prova.praticante(u"FP"_s, QDate(2010, 2, 1), fine, rilascio);
    QTEST(leggi(prova.sessione, true, 1, false).validita, "validita");
}

void TestCertificati::diCompiutoTirocinio()
{
    Ufficio prova;
    prova.iscritto(u"ROSSI"_s, u"ANNA"_s);
    prova.praticante(u"FP"_s, QDate(2024, 2, 1), QDate(2025, 8, 1));
    prova.db.esegui(
        u"INSERT OR REPLACE INTO tb_certificati (ds_certificato, progressivo, cd_rep_nome, cd_tipo, cd_stato) "
        "VALUES ('DPR', 0, 'certpratbis.doc', 'PR', 'F2')"_s);
    Pilota finestra(prova.sessione, u"frm04", {.classe = u"P"_s, .cdMatr = 1});
    QCOMPARE(finestra.testo(u"nomecognome"), u"NERI LUCA"_s);
    finestra.vaiA(u"lista_cert", 0);
    prova.dialogo.rispondi(Risposta::Si);
    finestra.premi(u"Stampa");
    const QString testo = prova.stampato();
    QVERIFY2(testo.contains(u"dal 01/02/2024 al 01/08/2025 presso gli studi:\n\nEVA BLU\n\nSTUDIO ALFA\n")
                 && testo.contains(u"fino al 16/03/2031"),
             qPrintable(testo));
    QCOMPARE(prova.db.valore(u"SELECT dt_certfineprat || (fl_web <> 0) FROM praticante"_s).toString(),
             u"2026-03-161"_s);

    // With a history of a former traineeship alone, the place that his record names.
    prova.db.eseguiTutti(u"UPDATE status_prof_praticante SET data_fine = '2020-01-01';"
                         "UPDATE praticante SET ds_nome_prof = 'ADA', ds_cognome_prof = 'VERDI'"_s);
    prova.dialogo.rispondi(Risposta::Si);
    finestra.premi(u"Stampa");
    QVERIFY(DocumentoWord(prova.dialogo.documenti().last()).testo().contains(u"presso lo Studio:\n\nADA VERDI\n"));
}

void TestCertificati::duranteIlTirocinio()
{
    Ufficio prova;
    prova.praticante(u"IS"_s, QDate(2025, 2, 1), {});
    const Intestatario chi = leggi(prova.sessione, true, 1, false);
    QVERIFY(certificatoPraticante(prova.sessione, chi, {u"bcertprat_all10.doc"_s})
                .documento()
                .testo()
                .contains(u"gli studi:\nEVA BLU\nSTUDIO ALFA\n"));
    prova.db.esegui(u"UPDATE status_prof_praticante SET data_cambio = IIF(progressivo = 1, '2020-02-01', "
                    "'2025-02-01')"_s); // the first in a former traineeship
    QVERIFY(certificatoPraticante(prova.sessione, chi, {u"bcertprat_all10.doc"_s})
                .documento()
                .testo()
                .contains(u"lo Studio:\nSTUDIO ALFA\n"));
    QVERIFY_THROWS_EXCEPTION(Rifiuto,
                             certificatoPraticante(prova.sessione, chi, {u"certprat3.doc"_s, Firma::Segretario}));
    // Who came from another order is registered too.
    prova.db.esegui(u"UPDATE status_praticante SET cd_mot_evento = 'TR' WHERE cd_mot_evento = 'IS'"_s);
    QCOMPARE(certificatoPraticante(prova.sessione, chi, {u"certprat3.doc"_s}).modello(), u"certprat3.doc");
    // His supervisor here has had him since then.
    prova.db.esegui(u"UPDATE praticante SET dt_inizio_pratica = '2024-03-01'"_s);
    const QString testo = certificatoPraticante(prova.sessione, chi, {u"certprat_all10.doc"_s}).documento().testo();
    QVERIFY2(testo.contains(u"dal 01/03/2024 (in altro Collegio prima del 01/02/2025) presso"), qPrintable(testo));
}

void TestCertificati::timbri()
{
    Ufficio prova;
    const int lui = prova.iscritto(u"VERDI"_s, u"UGO"_s, {{u"nr_collegio"_s, 7}, {u"legge818"_s, u"BO00007P00042"_s}});
    Pilota finestra(prova.sessione, u"frmsigillo", {.cdMatr = lui});
    const auto registra = [&finestra](const QStringList &caselle, QStringView verso, QStringView data = u"01/02/2021") {
        finestra.premi(u"cmimposta");
        for (const QString &casella : caselle)
            finestra.premi(casella);
        finestra.scegli(u"opzione", verso);
        finestra.scrivi(u"data_sigillo", data);
        finestra.premi(u"cmdconferma");
    };
    registra({}, u"Consegnato");
    registra({u"chkLegge818"_s, u"chkFirmaDigitale"_s}, u"Restituito");
    registra({u"chkLegge818"_s}, u"Consegnato");
    QCOMPARE(finestra.colonna(u"Grid1", u"descrizione"),
             QStringList({u"Consegnato timbro n° 7"_s, u"Restituito KIT"_s, u"Consegnato timbro n° 00042"_s}));
    finestra.vaiA(u"Grid1", 1);
    prova.dialogo.rispondi(Risposta::Si);
    finestra.premi(u"cmdcancella");
    QCOMPARE(finestra.colonna(u"Grid1", u"Progressivo"), QStringList({u"1"_s, u"2"_s}));
    registra({}, u"Consegnato", u"31/02/2021");
    QCOMPARE(prova.dialogo.detti().last(), u"Data non corretta!\nCampo: in data"_s);
    QCOMPARE(prova.db.valore(u"SELECT COUNT(*) FROM tb_sigilli"_s).toInt(), 2);
}

void TestCertificati::elencoTimbri()
{
    Ufficio prova(u"FALCORIN"_s);
    const auto timbro = [&](const QString &cognome, int iscrizione, int numero, int giorno, bool consegnato = true) {
        const int chi =
            prova.iscritto(cognome, u"X"_s, {{u"nr_collegio"_s, iscrizione}, {u"nr_sezione"_s, iscrizione}});
        prova.db.esegui(u"INSERT INTO tb_sigilli (cd_matr, Progressivo, numero, dt_sigillo, fl_consegnato) "
                        "VALUES (?, 1, ?, ?, ?)"_s,
                        chi, numero, QDate(2020, 1, giorno), consegnato);
    };
    timbro(u"B"_s, 9, 3, 1);
    timbro(u"A"_s, 100, 2, 3);
    timbro(u"C"_s, 20, 1, 2);
    timbro(u"D"_s, 1, 4, 4, false);
    timbro(u"E"_s, 2, 5, 5);
    prova.db.esegui(u"INSERT INTO tb_sigilli (cd_matr, Progressivo, dt_sigillo, fl_consegnato) "
                    "SELECT cd_matr, 2, '2021-01-01', 0 FROM ragioniere WHERE ds_cognome = 'E'"_s);
    using enum Timbri::Ordine;
    for (const auto &[ordine, atteso] :
         {std::pair{Nome, u"ABC"_s}, {Iscrizione, u"BCA"_s}, {Numero, u"CAB"_s}, {Data, u"BCA"_s}}) {
        Report report = Stampe::apriReport(prova.sessione, Timbri::nomeReport(ordine));
        Timbri::prepara(prova.sessione, report, ordine);
        QString iniziali;
        report.quandoStampa = [&iniziali](SezioneInStampa &sezione) {
            if (sezione.nome == u"Consegna")
                iniziali += sezione.valore(u"Nome"_s).toString().left(1);
        };
        report.componi(prova.db);
        QCOMPARE(iniziali, atteso);
    }
}

PROVA(TestCertificati)
#include "test_certificates.moc"
