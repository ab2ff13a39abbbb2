#include "registers/common/people/honorary_title.h"
#include "registers/common/people/person_class.h"
#include "registers/common/status/professional_title.h"
#include "support/test_main.h"
#include "support/test_register.h"

class TestTitoli : public QObject
{
    Q_OBJECT

private slots:
    void comeCiSiRivolge_data();
    void comeCiSiRivolge();
    void titoloDaiSettori();
    void titoloDalDiploma();
};

void TestTitoli::comeCiSiRivolge_data()
{
    QTest::addColumn<QString>("edizione");
    QTest::addColumn<QString>("classe");
    QTest::addColumn<QString>("uomo");
    QTest::addColumn<QString>("donna");
    QTest::newRow("ingegneri") << u"FALCORIN"_s << u"C"_s << u"Ing."_s << u"Ing."_s;
    QTest::newRow("medici") << u"CARVENTI"_s << u"C"_s << u"Dott."_s << u"Dott.ssa"_s;
    QTest::newRow("senza professione") << u"GALDRONE"_s << u"C"_s << u"Sig."_s << u"Sig.ra"_s;
    QTest::newRow("praticanti") << u"FALCORIN"_s << u"P"_s << u"Sig."_s << u"Sig.ra"_s;
    QTest::newRow("esterni") << u"CARVENTI"_s << u"S"_s << u"Sig."_s << u"Sig.ra"_s;
}

void TestTitoli::comeCiSiRivolge()
{
    QFETCH(const QString, edizione);
    QFETCH(const QString, classe);
    RegistroProva prova(edizione);
    const QString tabella = tabellaPersona(classe).nome;
    const auto titolo = [&](const QString &sesso, const QVariant &codice, int chiave = 1) {
        prova.db.esegui(u"DELETE FROM "_s + tabella);
        prova.db.inserisci(tabella, {{u"cd_matr"_s, chiave}, {u"cd_sesso"_s, sesso}, {u"cd_titolo"_s, codice}});
        return prova.db
            .valore(u"SELECT %1 FROM %2 p"_s.arg(sqlTitoloOnorifico(prova.sessione.edizione, classe, u"p"), tabella))
            .toString();
    };
    QTEST(titolo(u"M"_s, 0), "uomo");
    QTEST(titolo(u"F"_s, 0), "donna");
    QCOMPARE(titolo(u"F"_s, 3), u"Ing."_s); // his own holds everywhere
    QCOMPARE(titolo(u""_s, 0), QString());
    QCOMPARE(titolo(u"M"_s, 0, -2), u"Sig."_s); // who has only applied
}

// Who has passed from section B to A keeps the sector of B.
void TestTitoli::titoloDaiSettori()
{
    RegistroProva prova(u"FALCORIN"_s);
    const int membro = prova.iscritto(u"ROSSI"_s, u"ANNA"_s);
    QCOMPARE(titoloProfessionale(prova.sessione, membro), QString());
    prova.db.eseguiTutti(u"INSERT INTO Settori_Rag (cd_matr, Sezione, Settore, DataIscr) VALUES "
                         "(1, 'B', 'a', '2010-01-01'), (1, 'A', 'b', '2021-01-01'), (1, 'A', 'a', '2020-01-01')"_s);
    QCOMPARE(titoloProfessionale(prova.sessione, membro, u"A"_s),
             u"ingegnere civile e ambientale, ingegnere industriale"_s);
    QCOMPARE(titoloProfessionale(prova.sessione, membro, u"B"_s), u"ingegnere civile e ambientale iunior"_s);
}

void TestTitoli::titoloDalDiploma()
{
    RegistroProva prova;
    const int membro = prova.iscritto(u"ROSSI"_s, u"ANNA"_s);
    const int senzaTitoli = prova.iscritto(u"VERDI"_s, u"UGO"_s);
    prova.db.eseguiTutti(
        u"INSERT INTO titolo_studio (cd_titolo, tipo_studio, ds_titolo, ds_specializzazione) VALUES "
        "(901, 'D', 'Perito', 'Edilizia'), (902, 'D', 'Perito', 'NON SPECIFICATA'), (903, 'L', 'Fisica', NULL);"
        "INSERT INTO titolo_studio_rag (cd_matr, progressivo, cd_titolo) VALUES (1, 1, 902), (1, 2, 903)"_s);
    QCOMPARE(titoloProfessionale(prova.sessione, membro), u"Perito Industriale Laureato"_s);
    QCOMPARE(titoloProfessionale(prova.sessione, senzaTitoli), u"Perito Industriale"_s);
    prova.db.esegui(u"INSERT INTO titolo_studio_rag (cd_matr, progressivo, cd_titolo) VALUES (1, 3, 901)"_s);
    QCOMPARE(titoloProfessionale(prova.sessione, membro), u"Perito Industriale, specializzazione Edilizia"_s);
}

PROVA(TestTitoli)
#include "test_titles.moc"
