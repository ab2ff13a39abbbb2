#include "platform/documents/libreoffice.h"
#include "platform/values/files.h"
#include "registers/common/people/tax_code.h"
#include "registers/lists/selection.h"
#include "support/driver.h"
#include "support/sample_pdf.h"
#include "support/test_main.h"
#include "support/test_register.h"
#include "ui/grid_export.h"

// What the exports propose by themselves is a file that the office's programs open, and they say where it lies.
class TestInLibreOffice : public QObject
{
    Q_OBJECT

private slots:
    void siApre_data();
    void siApre();
    void griglia();
    void iniPec();
};

namespace {

QString letto(const QString &file)
{
    const QTemporaryDir cartella;
    const bool testo = file.endsWith(u".txt");
    const QString copia = cartella.filePath(testo ? u"letto.pdf"_s : u"letto.csv"_s);
    LibreOffice::converti(file, copia);
    return testo ? testoDelPdf(leggiFile(copia)) : QString::fromUtf8(leggiFile(copia));
}

} // namespace

void TestInLibreOffice::siApre_data()
{
    QTest::addColumn<QString>("campo");
    QTest::addColumn<QString>("scritto");
    QTest::addColumn<QString>("file"); // of those it writes
    QTest::newRow("frmUnloadData") << u"txtNomeFile"_s << u"elenco.xls"_s << u"elenco.xls"_s;
    QTest::newRow("frmUnloadDataPrat") << u"txtNomeFile"_s << u"elenco.xls"_s << u"elenco.xls"_s;
    QTest::newRow("frmTiravel") << u"txtFileAccess"_s << u"web.mdb"_s << u"web.xls"_s;
    QTest::newRow("frmTiravelPrat") << u"txtFileAccess"_s << u"web.mdb"_s << u"web.xls"_s;
    QTest::newRow("frmEsportazioneAlboUnico") << u"txtFile"_s << u"albo"_s << u"albo_Anagrafiche.xls"_s;
    QTest::newRow("frmExport818") << QString() << u"818.txt"_s << u"818.txt"_s;
}

void TestInLibreOffice::siApre()
{
    QFETCH(QString, campo);
    QFETCH(QString, scritto);
    QFETCH(QString, file);
    RegistroProva prova;
    const QTemporaryDir cartella;
    const QString finestra = QString::fromLatin1(QTest::currentDataTag());
    Selezione::scrivi(
        prova.sessione,
        {prova.iscritto(u"D'ADDA"_s, u"EVA"_s, {{u"legge818"_s, u"BO1"_s}, {u"dt_delibera818"_s, QDate(2025, 1, 1)}})});
    prova.db.esegui(u"INSERT INTO praticante (cd_matr, ds_cognome, cd_stato_corr) VALUES (1, 'D''ADDA', 'IS')"_s);
    Selezione::scriviPraticanti(prova.sessione, {1});

    Pilota pilota(prova.sessione, finestra);
    if (finestra.startsWith(u"frmUnload"))
        pilota.spunta(u"chkSelezione0");
    if (campo.isEmpty()) {
        pilota.scrivi(u"mskAnno", u"2025");
        prova.dialogo.scrivi(cartella.filePath(scritto));
        pilota.premi(u"cmdExport");
    } else {
        pilota.scrivi(campo, cartella.filePath(scritto));
        pilota.premi(u"cmdAvvio");
    }
    const QString detto = prova.dialogo.detti().value(0) + prova.dialogo.documenti().join(u' ');
    QVERIFY2(detto.contains(cartella.filePath(file)) || finestra.startsWith(u"frmTiravel"), qPrintable(detto));
    QVERIFY(letto(cartella.filePath(file)).contains(u"D'ADDA"));
}

void TestInLibreOffice::griglia()
{
    RegistroProva prova;
    const QTemporaryDir cartella;
    const QString file = cartella.filePath(u"elenco.csv"_s);
    Griglia elenco({{u"nome"_s, u"Nome"_s}});
    elenco.mostra(prova.db, u"SELECT 'D''ADDA' AS nome"_s);
    esportaGriglia(elenco, file, {});
    QVERIFY(letto(file).contains(u"D'ADDA"));
}

void TestInLibreOffice::iniPec()
{
    RegistroProva prova;
    const QString codice = CodiceFiscale::calcola({u"D'ADDA"_s, u"EVA"_s, u"F"_s, {1980, 1, 1}}, u"A944"_s);
    prova.iscritto(u"D'ADDA"_s, u"EVA"_s, {{u"cd_fiscale"_s, codice}, {u"ds_legalmail"_s, u"eva@pec.it"_s}});
    const QTemporaryDir cartella;
    Pilota pilota(prova.sessione, u"frmParametri5");
    pilota.scrivi(u"txtCodIPA", u"ord_bo");
    prova.dialogo.rispondi(Risposta::Si);
    prova.dialogo.scrivi(cartella.filePath(u"pec.csv"_s));
    pilota.premi(u"cmdINI_PEC");
    QVERIFY(letto(cartella.filePath(u"pec.csv"_s)).contains(u"D'ADDA"));
}

PROVA(TestInLibreOffice)
#include "test_in_libreoffice.moc"
