#include "registers/reference/code_tables.h"
#include "support/driver.h"
#include "support/test_main.h"
#include "support/test_register.h"

class TestTabelleCodici : public QObject
{
    Q_OBJECT

private slots:
    void ogniTabellaStaNelloSchema();
    void finestra();
    void ogniTabellaSiApreDopoUnAltra();
    void leCaricheCheFirmanoTengonoIlNome();
};

void TestTabelleCodici::ogniTabellaStaNelloSchema()
{
    RegistroProva prova;
    const auto colonna = [](const QString &tabella, const QString &nome) {
        return RegistroProva::schema().tabella(tabella) && RegistroProva::schema().colonna(tabella, nome);
    };
    for (const TabellaCodici &tabella : TabellaCodici::tutte()) {
        for (const auto &[nome, titolo] : tabella.didascalie())
            QVERIFY2(colonna(tabella.nome, nome) && !titolo.isEmpty(), qPrintable(tabella.nome + u'.' + nome));
        for (const QString &uso : tabella.usi.split(u' ', Qt::SkipEmptyParts))
            QVERIFY2(colonna(uso.section(u'.', 0, 0), uso.section(u'.', 1)), qPrintable(uso));
    }
}

void TestTabelleCodici::finestra()
{
    RegistroProva prova;
    const int membro = prova.iscritto(u"ROSSI"_s, u"ANNA"_s);
    Pilota finestra(prova.sessione, u"frmTabelle", {.dati = SolaTabella{u"titolo"_s}});
    const int prima = prova.db.valore(u"SELECT MAX(cd_titolo) FROM titolo"_s).toInt();

    finestra.premi(u"cmdInserisci");
    finestra.scrivi(u"titolo", u"Cav.");
    finestra.premi(u"cmdConferma");
    QCOMPARE(prova.db.valore(u"SELECT cd_titolo FROM titolo WHERE titolo = 'Cav.'"_s).toInt(), prima + 1);

    finestra.premi(u"cmdModifica");
    QVERIFY(!finestra.attivo(u"cd_titolo"));
    finestra.scrivi(u"titolo", u"Comm.");
    finestra.premi(u"cmdConferma");
    QVERIFY(prova.db.esiste(u"SELECT 1 FROM titolo WHERE titolo = 'Comm.'"_s));

    finestra.premi(u"cmdInserisci");
    finestra.scrivi(u"cd_titolo", QString::number(prima + 1));
    finestra.premi(u"cmdConferma");
    QCOMPARE(prova.dialogo.detti().size(), 1); // the code is taken; what was typed stays
    QVERIFY(finestra.attivo(u"cmdConferma"));
    finestra.premi(u"cmdAnnulla");

    prova.db.esegui(u"UPDATE ragioniere SET cd_titolo = ? WHERE cd_matr = ?"_s, prima + 1, membro);
    finestra.vaiA(u"elenco", u"cd_titolo"_s, prima + 1);
    prova.dialogo.rispondi(Risposta::Si);
    finestra.premi(u"cmdCancella");
    QCOMPARE(prova.dialogo.detti().last(), u"Il codice è utilizzato e non può essere cancellato!"_s);
    prova.db.eseguiTutti(u"UPDATE ragioniere SET cd_titolo = 0"_s);
    prova.dialogo.rispondi(Risposta::Si);
    finestra.premi(u"cmdCancella");
    QVERIFY(!prova.db.esiste(u"SELECT 1 FROM titolo WHERE titolo = 'Comm.'"_s));
}

void TestTabelleCodici::ogniTabellaSiApreDopoUnAltra()
{
    RegistroProva prova;
    Pilota finestra(prova.sessione, u"frmTabelle");
    for (const TabellaCodici &tabella : TabellaCodici::tutte()) {
        finestra.scegli(u"cmbTabelle", tabella.titolo);
        QCOMPARE(prova.dialogo.detti(), QStringList());
        QCOMPARE(finestra.righe(u"elenco"), prova.db.valore(u"SELECT count(*) FROM "_s + tabella.nome).toInt());
    }
}

void TestTabelleCodici::leCaricheCheFirmanoTengonoIlNome()
{
    RegistroProva prova;
    Pilota finestra(prova.sessione, u"frmTabelle", {.dati = SolaTabella{u"tb_cariche"_s}});
    const auto rinomina = [&](const QString &carica, const QString &nuova) {
        const QVariant codice =
            prova.db.valore(u"SELECT cd_tip_evento FROM tb_cariche WHERE ds_tip_evento = ?"_s, carica);
        finestra.vaiA(u"elenco", u"cd_tip_evento", codice);
        finestra.premi(u"cmdModifica");
        finestra.scrivi(u"ds_tip_evento", nuova);
        finestra.premi(u"cmdConferma");
        if (finestra.attivo(u"cmdAnnulla"))
            prova.dialogo.rispondi(Risposta::Si), finestra.premi(u"cmdAnnulla");
        return prova.db.valore(u"SELECT ds_tip_evento FROM tb_cariche WHERE cd_tip_evento = ?"_s, codice).toString();
    };
    QCOMPARE(rinomina(u"Presidente"_s, u"Presidente dell'Ordine"_s), u"Presidente"_s);
    QCOMPARE(rinomina(u"Presidente"_s, u"PRESIDENTE"_s), u"PRESIDENTE"_s);
    QCOMPARE(rinomina(u"Consigliere"_s, u"Membro del consiglio"_s), u"Membro del consiglio"_s);
}

PROVA(TestTabelleCodici)
#include "test_code_tables.moc"
