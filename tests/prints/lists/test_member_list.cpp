#include "core/window.h"
#include "prints/lists/member_list.h"
#include "support/test_main.h"
#include "support/test_register.h"
#include "ui/fields.h"
#include "ui/report_preview.h"

class TestElencoIscritti : public QObject
{
    Q_OBJECT

private slots:
    void chiSiTrova_data();
    void chiSiTrova();
    void finestraStampa();
    void periodoConUnaSolaData();
    void finestraSenzaNominativi();
};

namespace {

struct Prova : RegistroProva
{
    Prova()
    {
        sessione.cartelle.installaStampe();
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
    }
    void stato(const QString &cognome, const QString &stato, QDate giorno, int albo = 1)
    {
        const int chiave = iscritto(cognome, u"UGO"_s, {{u"cd_stato_attuale"_s, stato}, {u"nr_albo"_s, albo}});
        db.esegui(u"UPDATE stato_attuale SET nr_albo = ?, cd_tip_evento_al = ?, dt_evento_al = ? WHERE cd_matr = ?"_s,
                  albo, stato, giorno, chiave);
    }
    // Their initials, as the report prints them.
    QString stampati(const ElencoIscritti &elenco)
    {
        Report report(sessione.cartelle.trovaFileStampa(u"elenco.rpt"_s));
        report.seleziona(elenco.selezione());
        report.ordina(elenco.campiOrdine());
        QString iniziali;
        report.quandoStampa = [&](SezioneInStampa &sezione) {
            if (sezione.nome == u"Iscritto")
                iniziali += sezione.valore(u"Nome"_s).toString().front();
        };
        report.componi(db);
        return iniziali;
    }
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
    QTest::newRow("lettere") << ElencoIscritti{.periodo = oggi, .dallaLettera = u"B"_s, .allaLettera = u"C"_s}
                             << u"BC"_s;
    QTest::newRow("iscritti per data d'iscrizione")
        << ElencoIscritti{.stato = u"IS"_s, .periodo = {{}, QDate(2010, 5, 11)}} << QString();
    QTest::newRow("elenco speciale") << ElencoIscritti{.elencoSpeciale = true, .stato = u"IS"_s, .periodo = anno}
                                     << u"F"_s;
}

void TestElencoIscritti::chiSiTrova()
{
    QFETCH(ElencoIscritti, elenco);
    QFETCH(QString, atteso);
    Prova prova;
    QCOMPARE(prova.stampati(elenco), atteso);
    QCOMPARE(elenco.esiste(prova.db), !atteso.isEmpty());
}

void TestElencoIscritti::finestraStampa()
{
    Prova prova;
    const auto finestra = Catalogo::crea(prova.sessione, u"frmstampa"_s, {}, nullptr);
    finestra->show();
    const auto premi = [&](const QString &nome) { finestra->findChild<QAbstractButton *>(nome)->click(); };
    auto *al = finestra->findChild<CampoData *>(u"DataIscrizione"_s);
    QVERIFY(!al->isEnabled());

    finestra->findChild<CampoOpzioni *>(u"tipo"_s)->imposta(u"CA"_s);
    al->clear();
    premi(u"Stampa"_s);
    QCOMPARE(prova.dialogo.detti(), QStringList{u"Occorre almeno una data!"_s});

    finestra->findChild<CampoData *>(u"dataiscrizione2"_s)->setText(u"01/01/2024"_s);
    al->setText(u"31/12/2024"_s);
    premi(u"Stampa"_s);
    QCOMPARE(prova.dialogo.detti(), QStringList());
    const auto testata = prova.db.primaRiga(u"SELECT * FROM tb_certificati_setup"_s);
    QCOMPARE(testata->testo(u"dt_iscrizione") + testata->testo(u"dt_iscrizione2") + testata->testo(u"tipo_stampa"),
             u"31/12/202401/01/20242"_s);

    auto *anteprima = finestra->findChild<AnteprimaReport *>();
    QVERIFY(anteprima);
    const QString pdf = prova.sessione.cartelle.padre() + u"elenco.pdf"_s;
    prova.dialogo.scrivi(pdf);
    anteprima->findChild<QPushButton *>(u"cmdSalva"_s)->click();
    QProcess lettore;
    lettore.start(u"pdftotext"_s, {u"-layout"_s, pdf, u"-"_s});
    QVERIFY(lettore.waitForFinished());
    const QString testo = QString::fromUtf8(lettore.readAllStandardOutput());
    for (const QString &atteso :
         {u"COLLEGIO DI PROVA DI Bologna"_s, u"Elenco dei cancellati"_s, u"Situazione dal 01/01/2024 al 31/12/2024"_s,
          u"BASSI UGO"_s, u"CONTI UGO"_s, u"Nominativi in elenco: 2"_s, u"Pagina 1 di 1"_s})
        QVERIFY2(testo.contains(atteso), qPrintable(atteso + u'\n' + testo));
}

void TestElencoIscritti::periodoConUnaSolaData()
{
    Prova prova;
    Report report(prova.sessione.cartelle.trovaFileStampa(u"elenco.rpt"_s));
    PeriodoLista{{}, QDate(2026, 3, 16)}.scriviTestata(report, 0);
    QStringList testi;
    const DocumentoStampa documento = report.componi(prova.db);
    for (const Segno &segno : documento.segni(0))
        testi << segno.testo;
    QVERIFY2(testi.contains(u"Situazione al 16/03/2026"_s), qPrintable(testi.join(u'\n')));
}

void TestElencoIscritti::finestraSenzaNominativi()
{
    RegistroProva prova;
    const auto finestra = Catalogo::crea(prova.sessione, u"frmstampa"_s, {}, nullptr);
    finestra->findChild<QAbstractButton *>(u"Stampa"_s)->click();
    QCOMPARE(prova.dialogo.detti(), QStringList{u"Non ci sono Periti Industriali da stampare!"_s});
    prova.iscritto(u"ROSSI"_s, u"ANNA"_s);
    finestra->findChild<QAbstractButton *>(u"Stampa"_s)->click();
    QCOMPARE(prova.dialogo.detti(), QStringList{u"Manca il report elenco.rpt"_s});
}

PROVA(TestElencoIscritti)
#include "test_member_list.moc"
