/*
 * Rebuilds the text of professional data kept on the member's row from the entries declared in
 * dati_professionali_dich, first for one member and then for everybody.
 */
#include "registers/common/people/declared_data.h"
#include "support/test_main.h"
#include "support/test_register.h"

class TestDatiDichiarati : public QObject
{
    Q_OBJECT

private slots:
    void unTestoPerIscritto();
};

void TestDatiDichiarati::unTestoPerIscritto()
{
    RegistroProva prova;
    const int anna = prova.iscritto(u"ROSSI"_s, u"ANNA"_s);
    const int ugo = prova.iscritto(u"BIANCHI"_s, u"UGO"_s, {{u"DatiProfessionali"_s, u"vecchi"_s}});
    prova.db.eseguiTutti(u"INSERT INTO dati_professionali VALUES ('Progettista'), ('Docente')"_s);
    prova.db.esegui(
        u"INSERT INTO dati_professionali_dich (cd_matr, DatiProf) VALUES (?, 'Progettista'), (?, 'Docente')"_s, anna,
        anna);
    const auto dati = [&](int chiave) {
        return prova.db.valore(u"SELECT DatiProfessionali FROM ragioniere WHERE cd_matr = ?"_s, chiave).toString();
    };
    aggiornaDatiProfessionali(prova.db, anna);
    // The entries were added as Progettista, then Docente; the text has them in alphabetical
    // order.
    QCOMPARE(dati(anna), u"Docente, Progettista"_s);
    QCOMPARE(dati(ugo), u"vecchi"_s);
    // Without a key the other members are rebuilt too. Ugo has declared nothing, so his old text
    // is emptied.
    aggiornaDatiProfessionali(prova.db);
    QCOMPARE(dati(ugo), QString());
}

PROVA(TestDatiDichiarati)
#include "test_declared_data.moc"
