/*
 * Checks how keys are given to persons and moved with them. Applicants get negative keys counting
 * down and registered persons positive ones counting up, separately for each class. A new key must
 * avoid those still found in related tables, even if the person is gone, and a change of key must
 * reach those tables without touching another class's rows. The first test compares the known
 * columns with the schema, so a new table cannot be forgotten unnoticed.
 */
#include "registers/common/people/person_class.h"
#include "registers/common/people/person_key.h"
#include "support/test_main.h"
#include "support/test_register.h"

class TestChiavePersona : public QObject
{
    Q_OBJECT

private slots:
    void nessunaTabellaDimenticata();
    void nuoveChiavi();
    void ogniClasseHaLeSue();
    void cambiaOvunque();
    void quelloDiUnRichiedenteNonPassaAdAltri();
};

// A table added later with a person's key must follow him too.
void TestChiavePersona::nessunaTabellaDimenticata()
{
    // Holds "table.column" names: the person's own table with its key, then the columns that refer
    // to it, for each class.
    QStringList conosciute;
    for (const QStringView classe : {u"C", u"P", u"S", u"E", u"A", u"G"}) {
        conosciute << tabellaPersona(classe).nome + u'.' + tabellaPersona(classe).chiave;
        for (const ChiavePersona::Colonna &c : ChiavePersona::colonne(classe))
            conosciute << c.tabella + u'.' + c.colonna;
    }
    for (const TabellaSchema &tabella : RegistroProva::schema().tabelle()) {
        for (const ColonnaSchema &colonna : tabella.colonne) {
            // The prefix match also catches columns whose names go on after cd_matr or cd_gruppo.
            // Tables starting with tmp are exempt.
            if ((colonna.nome.startsWith(u"cd_matr"_s) || colonna.nome.startsWith(u"cd_gruppo"_s))
                && !tabella.nome.startsWith(u"tmp"_s)) {
                const QString nome = tabella.nome + u'.' + colonna.nome;
                // The message names the column to be added to ChiavePersona::colonne.
                QVERIFY2(conosciute.contains(nome), qPrintable(nome));
            }
        }
    }
}

void TestChiavePersona::nuoveChiavi()
{
    RegistroProva prova;
    QCOMPARE(ChiavePersona::perRichiedente(prova.db, u"C"), -1);
    QCOMPARE(ChiavePersona::nuova(prova.db, u"C"), 1);
    prova.iscritto(u"ROSSI"_s, u"ANNA"_s, {{u"cd_matr"_s, -1}});
    QCOMPARE(ChiavePersona::perRichiedente(prova.db, u"C"), -2);
    prova.iscritto(u"BIANCHI"_s, u"UGO"_s);
    // No member has 2 or -2, yet the next keys must go past them, to 3 and -3. Otherwise a new
    // person would inherit these rows.
    prova.db.eseguiTutti(u"INSERT INTO lingue_rag VALUES (2, 1, 1, 1), (-2, 1, 1, 1)"_s); // left by deleted persons
    QCOMPARE(ChiavePersona::perRichiedente(prova.db, u"C"), -3);
    QCOMPARE(ChiavePersona::nuova(prova.db, u"C"), 3);
}

void TestChiavePersona::ogniClasseHaLeSue()
{
    RegistroProva prova;
    const QStringList classi{u"C"_s, u"P"_s, u"S"_s, u"E"_s, u"A"_s, u"G"_s};
    for (const QString &classe : classi) {
        QCOMPARE(ChiavePersona::nuova(prova.db, classe), 1); // whatever the classes before have left
        // The classes share this table and differ by cd_classe, so key 1 in one class must not
        // push the next one to 2.
        prova.db.esegui(
            u"INSERT INTO documenti (cd_classe, cd_matr, ds_documento, dt_documento) VALUES (?, 1, 'x', '2026-01-01')"_s,
            classe);
        QCOMPARE(ChiavePersona::nuova(prova.db, classe), 2);
    }
    // To the protocol, A is a member and C a correspondent.
    prova.db.esegui(u"INSERT INTO prot_sviluppo_liste VALUES (2026, 0, 1, -1, 'A', 2), (2026, 0, 1, -1, 'C', 3)"_s);
    // The row marked 'A' with 2 belongs to class C, so C goes on to 3. Class A stays at 2, because
    // neither row is its own.
    QCOMPARE(ChiavePersona::nuova(prova.db, u"C"), 3);
    QCOMPARE(ChiavePersona::nuova(prova.db, u"A"), 2);
}

void TestChiavePersona::cambiaOvunque()
{
    RegistroProva prova;
    prova.iscritto(u"ROSSI"_s, u"ANNA"_s, {{u"cd_matr"_s, -1}});
    // Each table gets two rows with the same key -1 but different letters, so a change that
    // ignored the class would move both.
    prova.db.eseguiTutti(
        u"INSERT INTO etichette_prenotate (progressivo, classe, cd_matr) VALUES (1, 'C', -1), (2, 'P', -1);"
        "INSERT INTO prot_sviluppo_liste VALUES (2026, 0, 1, -1, 'A', -1), (2026, 0, 1, -1, 'C', -1)"_s);
    ChiavePersona::cambia(prova.db, u"C", -1, 7);
    QVERIFY(prova.db.esiste(u"SELECT 1 FROM ragioniere WHERE cd_matr = 7"_s));
    QCOMPARE(prova.db.valore(u"SELECT group_concat(cd_matr) FROM etichette_prenotate"_s), u"7,-1"_s);
    // Here the row of class C is the one marked 'A', so that is the one that becomes 7.
    QCOMPARE(prova.db.valore(u"SELECT group_concat(id_componente) FROM prot_sviluppo_liste"_s), u"7,-1"_s);
    QVERIFY(!prova.db.esiste(u"SELECT 1 FROM status_ragioniere WHERE cd_matr = -1"_s));
}

// An entry, a letter or a window that was open meanwhile may still hold it.
void TestChiavePersona::quelloDiUnRichiedenteNonPassaAdAltri()
{
    RegistroProva prova;
    // In the first round -1 is given out and then replaced by a positive key, so the member's row
    // no longer holds it. The second round must still answer -2.
    for (const int attesa : {-1, -2}) {
        const int chiave = ChiavePersona::perRichiedente(prova.db, u"C");
        QCOMPARE(chiave, attesa);
        prova.iscritto(u"ROSSI"_s, u"ANNA"_s, {{u"cd_matr"_s, chiave}});
        ChiavePersona::cambia(prova.db, u"C", chiave, ChiavePersona::nuova(prova.db, u"C"));
    }
    prova.db.esegui(u"INSERT INTO lingue_rag VALUES (-3, 1, 1, 1)"_s); // left by a deleted person, in earlier years
    QCOMPARE(ChiavePersona::perRichiedente(prova.db, u"C"), -4);
    // Class P starts from -1, because the keys given out to C do not count for it.
    QCOMPARE(ChiavePersona::perRichiedente(prova.db, u"P"), -1);
}

PROVA(TestChiavePersona)
#include "test_person_key.moc"
