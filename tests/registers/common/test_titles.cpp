/*
 * Checks two kinds of title. The honorary one is an SQL fragment that is run against the three
 * tables of people, once also on a join of two of them. The professional one is computed for a
 * single member, from the sectors of a section in one edition and from the diplomas held in the
 * default one.
 */
#include "registers/common/people/honorary_title.h"
#include "registers/common/people/person_class.h"
#include "registers/common/status/professional_title.h"
#include "support/test_main.h"
#include "support/test_register.h"

class TestTitoli : public QObject
{
    Q_OBJECT

private slots:
    void titoloOnorifico();
    void titoloDaiSettori();
    void titoloDalDiploma();
};

// Each by his own, whatever the profession; who has none has none.
void TestTitoli::titoloOnorifico()
{
    RegistroProva prova(u"FALCORIN"_s);
    // Code 90 is padded with spaces to see them trimmed. Codes 0 and NULL both stand for no title.
    prova.db.eseguiTutti(
        u"INSERT INTO titolo VALUES (90, ' Arch. ');"
        "INSERT INTO ragioniere (cd_matr, cd_sesso, cd_titolo) VALUES (1, 'F', 90), (2, 'M', 0), (3, 'M', NULL);"
        "INSERT INTO praticante (cd_matr, cd_sesso, cd_titolo) VALUES (1, 'M', 0), (2, 'F', 2);"
        "INSERT INTO simpatizzante (cd_matr, cd_sesso, cd_titolo) VALUES (1, 'F', 0), (3, 'M', 3)"_s);
    // group_concat skips NULL, so the empty places in Arch.|| prove that the expression returns an
    // empty string and not NULL.
    const auto titoli = [&prova](const QString &di, const QString &chi) {
        return prova.db.valore(u"SELECT group_concat(%1, '|') FROM "_s.arg(di) + chi).toString();
    };
    for (const auto &[classe, attesi] :
         {std::pair(u"C"_s, u"Arch.||"_s), {u"P"_s, u"|Dott.ssa"_s}, {u"S"_s, u"|Ing."_s}})
        QCOMPARE(titoli(sqlTitoloOnorifico(u"p"), tabellaPersona(classe).nome + u" p"_s), attesi);
    // Row 1 finds its partner and takes Arch. from ragioniere; row 3 has none and falls back to
    // its own Ing.
    QCOMPARE(titoli(sqlTitoloInternoOEsterno(u"r", u"e"),
                    u"simpatizzante e LEFT JOIN ragioniere r ON e.cd_matr = 1 AND r.cd_matr = 1"_s),
             u"Arch.|Ing."_s);
}

// Who has passed from section B to A keeps the sector of B.
void TestTitoli::titoloDaiSettori()
{
    RegistroProva prova(u"FALCORIN"_s);
    const int membro = prova.iscritto(u"ROSSI"_s, u"ANNA"_s);
    QCOMPARE(titoloProfessionale(prova.sessione, membro), QString());
    // The A sectors are inserted as b then a, yet the title must list a first, so it cannot simply
    // follow the order of insertion.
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
    // Diploma 902 has the placeholder NON SPECIFICATA, which must not be printed as a
    // specialisation. The degree, 903, adds Laureato.
    prova.db.eseguiTutti(
        u"INSERT INTO titolo_studio (cd_titolo, tipo_studio, ds_titolo, ds_specializzazione) VALUES "
        "(901, 'D', 'Perito', 'Edilizia'), (902, 'D', 'Perito', 'NON SPECIFICATA'), (903, 'L', 'Fisica', NULL);"
        "INSERT INTO titolo_studio_rag (cd_matr, progressivo, cd_titolo) VALUES (1, 1, 902), (1, 2, 903)"_s);
    QCOMPARE(titoloProfessionale(prova.sessione, membro), u"Perito Industriale Laureato"_s);
    QCOMPARE(titoloProfessionale(prova.sessione, senzaTitoli), u"Perito Industriale"_s);
    // A diploma with a real specialisation takes over: it is named, and Laureato is dropped.
    prova.db.esegui(u"INSERT INTO titolo_studio_rag (cd_matr, progressivo, cd_titolo) VALUES (1, 3, 901)"_s);
    QCOMPARE(titoloProfessionale(prova.sessione, membro), u"Perito Industriale, specializzazione Edilizia"_s);
}

PROVA(TestTitoli)
#include "test_titles.moc"
