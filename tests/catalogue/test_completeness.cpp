#include "core/catalogue.h"
#include "core/window_names.h"
#include "letters/engine/letter_templates.h"
#include "support/controls.h"
#include "support/driver.h"
#include "support/test_main.h"
#include "support/test_register.h"

// Nothing is switched off for want of a window, a template or a program.
class TestCompletezza : public QObject
{
    Q_OBJECT

private slots:
    void ogniNomeHaLaSuaFinestra();
    void ogniEdizioneHaTutto_data();
    void ogniEdizioneHaTutto();
};

// So Catalogo::apribile, which every door asks, says no only for want of a right.
void TestCompletezza::ogniNomeHaLaSuaFinestra()
{
    QStringList assenti = nomiDiFinestra();
    assenti.removeIf(Catalogo::contiene);
    QCOMPARE(assenti.join(u' '), u"");
}

void TestCompletezza::ogniEdizioneHaTutto_data()
{
    QTest::addColumn<QString>("edizione");
    QTest::addColumn<QString>("principale");
    for (const Edizione &edizione : Edizione::tutte()) {
        if (!edizione.e({u"PROTOCOLLO", u"VEKMAILPEC"}))
            QTest::newRow(qPrintable(edizione.codice)) << edizione.codice << "frmMain";
    }
    QTest::newRow("PROTOCOLLO") << "PROTOCOLLO"
                                << "frmProtMenu";
    QTest::newRow("VEKMAILPEC") << "VEKMAILPEC"
                                << "frmVekMailFax";
}

void TestCompletezza::ogniEdizioneHaTutto()
{
    QFETCH(QString, edizione);
    QFETCH(QString, principale);
    RegistroProva prova(edizione);
    prova.sessione.cartelle.programma = QCoreApplication::applicationDirPath() + u"/../app/"_s;

    Pilota finestra(prova.sessione, principale);
    QStringList spente;
    int voci = 0;
    for (const QObject *controllo : Controlli::tutti(finestra.finestra())) {
        const auto *voce = qobject_cast<const QAction *>(controllo);
        if (!voce || !voce->isVisible() || voce->isSeparator())
            continue;
        ++voci;
        if (!voce->isEnabled())
            spente << voce->objectName();
    }
    QVERIFY(voci > 0);
    spente.removeAll(u"Sorvane"_s); // until the office has said where its online service is
    QCOMPARE(spente.join(u' '), u"");

    // Certificates and notices are offered by rows, which name their templates.
    for (const Riga &riga : prova.db.righe(u"SELECT cd_rep_nome FROM tb_certificati UNION "
                                           "SELECT cd_rep_nome FROM tb_notifiche"_s))
        QVERIFY2(ModelliLettera::esiste(prova.sessione, riga.testo(0)), qPrintable(riga.testo(0)));
    // Each kind of letter has one to begin with.
    for (const QString &genere : {u"L_"_s, u"LA_"_s, u"LC_"_s, u"LP_"_s, u"LX_"_s, u"LCT_"_s})
        QVERIFY2(!ModelliLettera::elenco(prova.sessione, genere).isEmpty(), qPrintable(genere));
}

PROVA(TestCompletezza)
#include "test_completeness.moc"
