/*
 * Fills a register with sample data and checks by SQL that the data is varied and consistent. The
 * data function makes one row per edition, and the test runs once for each with a register of its
 * own.
 */
#include "support/test_main.h"
#include "support/test_register.h"

class TestCampione : public QObject
{
    Q_OBJECT

private slots:
    void ogniEdizione_data();
    void ogniEdizione();
};

void TestCampione::ogniEdizione_data()
{
    QTest::addColumn<QString>("edizione");
    for (const Edizione &edizione : Edizione::tutte())
        QTest::newRow(qPrintable(edizione.codice)) << edizione.codice;
}

// The people stand in every state that the searches know, and nothing points at a record that is not there.
void TestCampione::ogniEdizione()
{
    QFETCH(QString, edizione);
    RegistroProva prova(edizione);
    prova.popola();
    // Joins the first column of the result with spaces, so that a whole result set compares with
    // one string.
    const auto presenti = [&prova](const QString &sql) {
        QStringList valori;
        for (const Riga &riga : prova.db.righe(sql))
            valori << riga.testo(0);
        return valori.join(u' ');
    };
    // The leading space comes from an empty first text: an empty text and CA join to a space and
    // CA.
    QCOMPARE(presenti(u"SELECT DISTINCT cd_stato_attuale FROM ragioniere WHERE cd_matr > 0 ORDER BY 1"_s),
             u" CA IS SO"_s);
    QCOMPARE(presenti(u"SELECT DISTINCT cd_stato_elenco FROM ragioniere WHERE cd_matr > 0 ORDER BY 1"_s),
             u" CA IS SO"_s);
    QCOMPARE(presenti(u"SELECT DISTINCT cd_stato_corr FROM praticante WHERE cd_matr > 0 ORDER BY 1"_s),
             u"CA FP IN IS PD"_s);
    // Only the two lowest statuses are fixed, 0 and 4; left(3) cuts off whatever follows.
    QCOMPARE(presenti(u"SELECT DISTINCT cd_status FROM quote_dovute ORDER BY 1"_s).left(3), u"0 4"_s);
    QVERIFY(prova.db.esiste(u"SELECT 1 FROM quote_dovute JOIN tb_quote_mora USING (id_quota) WHERE fl_m"_s));
    // SQLite returns a row for each broken reference, so no row means that they all hold.
    QVERIFY(!prova.db.esiste(u"PRAGMA foreign_key_check"_s));
    QVERIFY(!prova.db.esiste(
        u"SELECT 1 FROM status_ragioniere WHERE cd_evento <> 'CS' AND NOT EXISTS (SELECT 1 FROM motivo_evento AS m "
        u"WHERE "
        "m.cd_evento = status_ragioniere.cd_evento AND m.cd_tip_evento = status_ragioniere.cd_tip_evento "
        "AND m.cd_mot_evento = status_ragioniere.cd_mot_evento)"_s));
    // The quotes are needed because SET is an SQL keyword.
    if (prova.sessione.edizione.conLettera())
        QVERIFY(!prova.db.esiste(u"SELECT 1 FROM ragioniere WHERE cd_matr > 0 AND \"Set\" IS NULL"_s));
}

PROVA(TestCampione)
#include "test_sample.moc"
