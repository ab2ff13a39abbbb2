/*
 * Checks that a report made for one person holds that person's data, and what becomes of the
 * output file when the report cannot be made. The PDF is read back with pdftotext.
 */
#include "prints/data/person_report.h"

#include "platform/process/program.h"
#include "support/test_main.h"
#include "support/test_register.h"

class TestReportPersona : public QObject
{
    Q_OBJECT

private slots:
    void ilSuoFoglioONessuno();
};

void TestReportPersona::ilSuoFoglioONessuno()
{
    RegistroProva prova;
    // Quotes, an apostrophe, a line break and an accent have to survive the way into the report;
    // the break is expected as a space.
    prova.sessione.collegio.nome = u"ORDINE \"D'ESTE\"\nDI FORLÌ"_s;
    prova.iscritto(u"ROSSI"_s, u"ANNA"_s);
    // The second member is the one asked for, so a report that ignored the key would show ROSSI.
    const int chiave = prova.iscritto(u"BIANCHI"_s, u"UGO"_s);
    const QString pdf = prova.sessione.cartelle.stampe() + u"l'allegato, 1.pdf"_s;
    const auto genera = [&](const QString &report, const QString &file) {
        return Stampe::GeneraPdfReport(prova.sessione, u"C"_s, chiave,
                                       prova.sessione.cartelle.dati + u"stampe/"_s + report, file);
    };

    QVERIFY(genera(u"DUV_C_Dati.rpt"_s, pdf));
    QCOMPARE(prova.dialogo.detti(), QStringList());
    const QString testo = QString::fromUtf8(Programma{u"pdftotext"_s, {pdf, u"-"_s}}.leggi());
    for (const QString &atteso : {u"ORDINE \"D'ESTE\" DI FORLÌ"_s, u"BIANCHI UGO"_s, u"N. iscr. 102"_s})
        QVERIFY2(testo.contains(atteso), qPrintable(testo));
    QVERIFY(!testo.contains(u"ROSSI"_s));

    QVERIFY(!genera(u"DUV_C_Sparito.rpt"_s, pdf));
    // The PDF of the successful run must be gone, or it could pass for the result of the failed
    // one.
    QVERIFY(!QFileInfo::exists(pdf));
    QVERIFY(prova.dialogo.detti().value(0).contains(u"DUV_C_Sparito.rpt"_s));

    // The output path is the open database: the call must throw and leave that file in place.
    QVERIFY_THROWS_EXCEPTION(Errore, genera(u"DUV_C_Dati.rpt"_s, prova.db.percorso()));
    QVERIFY(QFileInfo::exists(prova.db.percorso()));
}

PROVA(TestReportPersona)
#include "test_person_report.moc"
