#include "platform/values/files.h"
#include "platform/values/refusal.h"
#include "prints/lists/criterion_list.h"
#include "prints/lists/printed_pages.h"
#include "support/test_main.h"

class TestElencoIscritti : public QObject
{
    Q_OBJECT

private slots:
    void chiSiTrova_data();
    void chiSiTrova();
    void finestraStampa();
    void perIlNumeroCheStampa();
    void dueStampeInsieme();
    void uscitoDallElenco();
    void finestraSenzaNominativi();
    void perCriterio();
    void finestraPerCriterio();
    void scheda();
};

namespace {

struct Prova : RegistroConStampe
{
    Prova()
    {
        stato(u"ALFIERI"_s, u"IS"_s, QDate(2010, 5, 12));
        stato(u"BASSI"_s, u"CA"_s, QDate(2024, 1, 1));
        stato(u"CONTI"_s, u"CA"_s, QDate(2024, 12, 31), 2);
        stato(u"DORIA"_s, u"CA"_s, QDate(2025, 1, 1));
        stato(u"ESTE"_s, u"SO"_s, QDate(2024, 6, 1));
        const int speciale = iscritto(u"FERRI"_s, u"UGO"_s,
                                      {{u"nr_elenco"_s, 5},
                                       {u"fl_iscritto_elenco"_s, true},
                                       {u"cd_stato_attuale"_s, QVariant()},
                                       {u"cd_stato_elenco"_s, u"IS"_s},
                                       {u"dt_iscrizione_elenco"_s, QDate(2024, 2, 2)}});
        db.esegui(u"UPDATE stato_attuale SET fl_iscritto_elenco = 1 WHERE cd_matr = ?"_s, speciale);
        const int uscito =
            iscritto(u"GALLO"_s, u"UGO"_s,
                     {{u"nr_elenco"_s, 4711}, {u"cd_stato_attuale"_s, QVariant()}, {u"cd_stato_elenco"_s, u"CA"_s}});
        db.esegui(u"UPDATE stato_attuale SET fl_iscritto_elenco = 1, dt_evento_el = '2024-03-03' WHERE cd_matr = ?"_s,
                  uscito);
    }
    void stato(const QString &cognome, const QString &stato, QDate giorno, int albo = 1)
    {
        const int chiave = iscritto(cognome, u"UGO"_s, {{u"cd_stato_attuale"_s, stato}, {u"nr_albo"_s, albo}});
        db.esegui(u"UPDATE stato_attuale SET nr_albo = ?, cd_tip_evento_al = ?, dt_evento_al = ? WHERE cd_matr = ?"_s,
                  albo, stato, giorno, chiave);
    }
    // Their initials, as the report prints them.
    QString stampati(const Report &report) { return nomi(report).remove(QRegularExpression(u"\\B\\w| "_s)); }
};

} // namespace

Q_DECLARE_METATYPE(ElencoIscritti)

void TestElencoIscritti::chiSiTrova_data()
{
    QTest::addColumn<ElencoIscritti>("elenco");
    QTest::addColumn<QString>("atteso");
    const PeriodoLista anno{QDate(2024, 1, 1), QDate(2024, 12, 31)};
    const PeriodoLista oggi{{}, QDate(2026, 3, 16)};

    QTest::newRow("tutti: il periodo non conta") << ElencoIscritti{.periodo = anno} << u"ABCDE"_s;
    QTest::newRow("cancellati nell'anno, estremi compresi")
        << ElencoIscritti{.stato = u"CA"_s, .periodo = anno} << u"BC"_s;
    QTest::newRow("solo il primo giorno: fino a quello")
        << ElencoIscritti{.stato = u"CA"_s, .periodo = {QDate(2024, 1, 1), {}}} << u"B"_s;
    QTest::newRow("un albo soltanto") << ElencoIscritti{.nrAlbo = 2, .stato = u"CA"_s, .periodo = oggi} << u"C"_s;
    QTest::newRow("lettere") << ElencoIscritti{.periodo = oggi, .iniziali = {u"B"_s, u"C"_s}} << u"BC"_s;
    QTest::newRow("iscritti per data d'iscrizione")
        << ElencoIscritti{.stato = u"IS"_s, .periodo = {{}, QDate(2010, 5, 11)}} << QString();
    QTest::newRow("elenco speciale") << ElencoIscritti{.elencoSpeciale = true, .stato = u"IS"_s, .periodo = anno}
                                     << u"F"_s;
    QTest::newRow("cancellati dall'elenco speciale")
        << ElencoIscritti{.elencoSpeciale = true, .stato = u"CA"_s, .periodo = anno} << u"G"_s;
}

void TestElencoIscritti::chiSiTrova()
{
    QFETCH(ElencoIscritti, elenco);
    QFETCH(QString, atteso);
    Prova prova;
    if (atteso.isEmpty())
        QVERIFY_THROWS_EXCEPTION(Rifiuto, elenco.prepara(prova.sessione));
    else
        QCOMPARE(prova.stampati(elenco.prepara(prova.sessione)), atteso);
}

void TestElencoIscritti::finestraStampa()
{
    Prova prova;
    Pilota finestra(prova.sessione, u"frmstampa");
    QVERIFY(!finestra.attivo(u"DataIscrizione"));
    QVERIFY(!finestra.visibile(u"anagrafiche"));
    finestra.scegli(u"tipo", u"Cancellati");
    finestra.scrivi(u"DataIscrizione", u"");
    finestra.premi(u"Stampa");
    QCOMPARE(prova.dialogo.detti(), QStringList{u"Occorre almeno una data!"_s});

    finestra.scrivi(u"dataiscrizione2", u"01/01/2024");
    finestra.scrivi(u"DataIscrizione", u"31/12/2024");
    finestra.premi(u"Stampa");
    const auto testata = prova.db.primaRiga(u"SELECT * FROM tb_certificati_setup"_s);
    QCOMPARE(testata->testo(u"dt_iscrizione") + testata->testo(u"dt_iscrizione2") + testata->testo(u"tipo_stampa"),
             u"31/12/202401/01/20242"_s);
    QCOMPARE(mancanti(prova.anteprima(finestra), {u"COLLEGIO DI PROVA DI Bologna", u"Elenco dei cancellati",
                                                  u"Situazione dal 01/01/2024 al 31/12/2024", u"BASSI UGO",
                                                  u"CONTI UGO", u"Nominativi in elenco: 2", u"Pagina 1 di 1"}),
             QString());
}

void TestElencoIscritti::perIlNumeroCheStampa()
{
    RegistroConStampe prova(u"FALCORIN"_s);
    const auto iscritto = [&](const QString &cognome, const QString &sezione, int numero, int collegio) {
        prova.iscritto(cognome, u"UGO"_s,
                       {{u"Set"_s, sezione}, {u"nr_sezione"_s, numero}, {u"nr_collegio"_s, collegio}});
    };
    iscritto(u"DORIA"_s, u"B"_s, 2, 1);
    iscritto(u"CONTI"_s, u"A"_s, 12, 2);
    iscritto(u"BASSI"_s, u"A"_s, 9, 3);
    QCOMPARE(prova.nomi(ElencoIscritti{.periodo = {{}, QDate(2026, 3, 16)}}.prepara(prova.sessione)),
             u"BASSI CONTI DORIA"_s);
}

// The register's one heading row is the second print's by the time that the first is composed.
void TestElencoIscritti::dueStampeInsieme()
{
    Prova prova;
    const Report primo = ElencoIscritti{.periodo = {{}, QDate(2026, 3, 16)}}.prepara(prova.sessione);
    ElencoIscritti{.stato = u"CA"_s, .periodo = {QDate(2024, 1, 1), QDate(2024, 12, 31)}}.prepara(prova.sessione);
    QStringList testi;
    const DocumentoStampa documento = primo.componi(prova.db);
    for (const Segno &segno : documento.segni(0))
        testi << segno.testo;
    QCOMPARE(mancanti(testi.join(u'\n'), {u"Elenco generale", u"Situazione al 16/03/2026"}), QString());
}

void TestElencoIscritti::uscitoDallElenco()
{
    Prova prova;
    const Report report =
        ElencoIscritti{.elencoSpeciale = true, .stato = u"CA"_s, .periodo = {{}, QDate(2026, 3, 16)}}.prepara(
            prova.sessione);
    QStringList testi;
    const DocumentoStampa documento = report.componi(prova.db);
    for (const Segno &segno : documento.segni(0))
        testi << segno.testo;
    QCOMPARE(mancanti(testi.join(u'\n'), {u"GALLO UGO", u"4711", u"Cancellato 03/03/2024"}), QString());
}

void TestElencoIscritti::finestraSenzaNominativi()
{
    RegistroProva prova;
    Pilota finestra(prova.sessione, u"frmstampa");
    finestra.premi(u"Stampa");
    QCOMPARE(prova.dialogo.detti(), QStringList{u"Non ci sono Periti Industriali da stampare!"_s});
    prova.iscritto(u"ROSSI"_s, u"ANNA"_s);
    scriviFile(prova.sessione.cartelle.stampe() + u"elenco.rpt"_s, "guasto"); // by the office
    finestra.premi(u"Stampa");
    QVERIFY(prova.dialogo.detti().join(u' ').contains(u"elenco.rpt"));
}

void TestElencoIscritti::perCriterio()
{
    Prova prova;
    prova.db.eseguiTutti(
        u"INSERT INTO titolo_studio (cd_titolo, tipo_studio, ds_titolo) VALUES (1, 'D', 'Edile'), (2, 'D', "
        u"'Meccanica');"
        "INSERT INTO titolo_studio_rag (cd_matr, progressivo, cd_titolo) VALUES (1, 1, 1), (1, 2, 2), (2, 1, 2), (3, "
        "1, 2);"
        "INSERT INTO strumentazioni VALUES ('Misuratore d''onda'), ('Altro');"
        "INSERT INTO strumentazioni_dichiarate VALUES (2, 'Misuratore d''onda'), (2, 'Altro'), (4, 'Altro');"
        "UPDATE ragioniere SET legge818 = CASE cd_matr WHEN 1 THEN '' WHEN 5 THEN 'BO1' END, \"legge494/96\" = cd_matr > 3"_s);
    const auto stampati = [&](ElencoPerCriterio::Tipo tipo, const QVariant &scelto, ElencoIscritti elenco = {}) {
        elenco.periodo.al = prova.dialogo.oggi();
        return prova.stampati(ElencoPerCriterio{tipo, scelto, elenco}.ImpostaSelezione(prova.sessione));
    };
    using enum ElencoPerCriterio::Tipo;
    QCOMPARE(stampati(Specializzazione, 0), u"ABCDE"_s);
    QCOMPARE(stampati(Specializzazione, 2), u"ABC"_s);
    QCOMPARE(stampati(Specializzazione, 2, {.nrAlbo = 2, .stato = u"CA"_s}), u"C"_s);
    QCOMPARE(stampati(Strumentazione, 0), u"BD"_s);
    QCOMPARE(stampati(Strumentazione, u"Misuratore d'onda"_s), u"B"_s);
    QCOMPARE(stampati(Abilitazione, 0), u"DE"_s);
    QCOMPARE(stampati(Abilitazione, 1), u"E"_s);
    for (int qualifica = 2; qualifica <= 12; ++qualifica)
        QCOMPARE(stampati(Abilitazione, qualifica), QString());
}

void TestElencoIscritti::finestraPerCriterio()
{
    RegistroConStampe prova(u"LUMERADO"_s);
    prova.iscritto(u"ZETA"_s, u"UGO"_s, {{u"fl_ctg"_s, true}});
    prova.iscritto(u"ALFA"_s, u"UGO"_s, {{u"fl_ctg"_s, true}});
    Pilota finestra(prova.sessione, u"frmstampa2", {.operazione = u"AB"_s});
    QCOMPARE(finestra.voci(u"cmbSelezione").join(u'|'),
             u"Legge 494/96|Legge 818|Perito del tribunale|Consulente del tribunale"_s);
    finestra.scegli(u"cmbSelezione", u"Consulente del tribunale");
    finestra.spunta(u"Video", false);
    finestra.premi(u"Stampa");
    const QString pagina = prova.testoPdf(prova.dialogo.stampati().at(0).pdf);
    QCOMPARE(mancanti(pagina, {u"Consulente del Tribunale", u"Nominativi in elenco: 2"}), QString());
    QVERIFY(pagina.indexOf(u"ALFA") < pagina.indexOf(u"ZETA"));

    prova.iscritto(u"BETA"_s, u"UGO"_s, {{u"legge818"_s, u"BO1"_s}, {u"fl_sosp818"_s, true}});
    prova.iscritto(u"GAMMA"_s, u"UGO"_s, {{u"legge818"_s, u"BO2"_s}});
    finestra.scegli(u"cmbSelezione", u"Legge 818");
    finestra.premi(u"Stampa");
    const QString abilitati = prova.testoPdf(prova.dialogo.stampati().at(0).pdf);
    QCOMPARE(mancanti(abilitati, {u"BO1 sospeso", u"BO2"}), QString());
    QCOMPARE(abilitati.count(u"sospeso"), 1);
}

void TestElencoIscritti::scheda()
{
    Prova prova;
    prova.db.esegui(u"INSERT INTO status_ragioniere (cd_matr, cd_evento, cd_tip_evento, cd_mot_evento, dt_evento) "
                    "VALUES (2, 'AL', 'CA', 'DE', '2024-01-01'), (3, 'AL', 'CA', 'RA', '2024-12-31')"_s);
    Pilota finestra(prova.sessione, u"frmstampa", {.operazione = u"SS"_s, .cdMatr = 2, .numero = 3});
    QVERIFY(!finestra.attivo(u"tipo") && !finestra.visibile(u"sort01"));
    finestra.premi(u"Stampa");
    const QString pagina = prova.anteprima(finestra);
    QCOMPARE(
        mancanti(pagina, {u"BASSI UGO", u"12/05/2010 Iscritto Prima iscrizione", u"01/01/2024 Cancellato Deceduto"}),
        QString());
    QVERIFY(!pagina.contains(u"Radiazione"));
}

PROVA(TestElencoIscritti)
#include "test_member_list.moc"
