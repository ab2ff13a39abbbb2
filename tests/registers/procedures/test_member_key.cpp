#include "registers/procedures/member_key.h"
#include "support/test_main.h"
#include "support/test_register.h"

class TestChiaveMembro : public QObject
{
    Q_OBJECT

private slots:
    void nessunaTabellaDimenticata();
    void nuoveChiavi();
    void cambiaOvunque();
};

// A table added later with a member's key must follow him too.
void TestChiaveMembro::nessunaTabellaDimenticata()
{
    const QStringList senzaMembri{u"allegati_prat"_s,      u"altri_dati_prat"_s,
                                  u"controlli_prat"_s,     u"del_praticante"_s,
                                  u"praticante"_s,         u"esami_abilitazione_praticanti"_s,
                                  u"ragioniere"_s,         u"simpatizzante"_s,
                                  u"stato_attuale_prat"_s, u"status_praticante"_s,
                                  u"titolo_studio_prat"_s, u"status_prof_praticante"_s,
                                  u"tmp_altri_dati"_s,     u"tmp_rag"_s};
    QStringList conosciute;
    for (const ChiaveMembro::Colonna &c : ChiaveMembro::colonne)
        conosciute << c.tabella + u'.' + c.colonna;
    for (const TabellaSchema &tabella : RegistroProva::schema().tabelle()) {
        for (const ColonnaSchema &colonna : tabella.colonne) {
            if (colonna.nome.startsWith(u"cd_matr"_s) && !senzaMembri.contains(tabella.nome)) {
                const QString nome = tabella.nome + u'.' + colonna.nome;
                QVERIFY2(conosciute.contains(nome), qPrintable(nome));
            }
        }
    }
}

void TestChiaveMembro::nuoveChiavi()
{
    RegistroProva prova;
    QCOMPARE(ChiaveMembro::perRichiedente(prova.db), -1);
    QCOMPARE(ChiaveMembro::perIscritto(prova.db), 1);
    prova.iscritto(u"ROSSI"_s, u"ANNA"_s, {{u"cd_matr"_s, -1}});
    QCOMPARE(ChiaveMembro::perRichiedente(prova.db), -2);
    prova.iscritto(u"BIANCHI"_s, u"UGO"_s);
    prova.db.eseguiTutti(u"INSERT INTO lingue_rag VALUES (2, 1, 1, 1), (-2, 1, 1, 1)"_s); // left by deleted persons
    QCOMPARE(ChiaveMembro::perRichiedente(prova.db), -3);
    QCOMPARE(ChiaveMembro::perIscritto(prova.db), 3);
}

void TestChiaveMembro::cambiaOvunque()
{
    RegistroProva prova;
    prova.iscritto(u"ROSSI"_s, u"ANNA"_s, {{u"cd_matr"_s, -1}});
    prova.db.eseguiTutti(
        u"INSERT INTO etichette_prenotate (progressivo, classe, cd_matr) VALUES (1, 'C', -1), (2, 'P', -1);"
        "INSERT INTO prot_sviluppo_liste VALUES (2026, 0, 1, -1, 'A', -1), (2026, 0, 1, -1, 'C', -1)"_s);
    ChiaveMembro::cambia(prova.db, -1, 7);
    QVERIFY(prova.db.esiste(u"SELECT 1 FROM ragioniere WHERE cd_matr = 7"_s));
    QCOMPARE(prova.db.valore(u"SELECT group_concat(cd_matr) FROM etichette_prenotate"_s), u"7,-1"_s);
    QCOMPARE(prova.db.valore(u"SELECT group_concat(id_componente) FROM prot_sviluppo_liste"_s), u"7,-1"_s);
    QVERIFY(!prova.db.esiste(u"SELECT 1 FROM status_ragioniere WHERE cd_matr = -1"_s));
}

PROVA(TestChiaveMembro)
#include "test_member_key.moc"
