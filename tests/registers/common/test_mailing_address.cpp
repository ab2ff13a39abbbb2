/*
 * Checks which postal address is chosen for a person of each class, and the rule that can change
 * the choice. The table-driven test gives the same key to a record in each class's table and
 * stores a different street in each address column, so the text that comes back shows which column
 * was read. Each row then alters that common data with one SQL statement or none. The last test
 * sets a member's own choice against a flagged other address and passes an explicit rule.
 */
#include "registers/common/people/mailing_address.h"

#include "support/test_main.h"
#include "support/test_register.h"

class TestIndirizzoPostale : public QObject
{
    Q_OBJECT

private slots:
    // Qt Test runs perOgniClasse once for each row added here, matching the two by the _data
    // suffix.
    void perOgniClasse_data();
    void perOgniClasse();
    void laSceltaPrimaDelSegno();
};

void TestIndirizzoPostale::perOgniClasse_data()
{
    QTest::addColumn<QString>("classe");
    QTest::addColumn<QString>("preparazione");
    QTest::addColumn<QString>("atteso");
    // The SQL runs after the common data is in place, and an empty one leaves that data as it is.
    // The expected text is the presso, a bar, then the street.
    const auto caso = [](const char *nome, QStringView classe, QStringView sql, QStringView atteso) {
        QTest::newRow(nome) << classe.toString() << sql.toString() << atteso.toString();
    };
    caso("iscritto senza scelta", u"C", u"", u"|casa C");
    caso("iscritto in studio", u"C", u"UPDATE ragioniere SET fl_recapito = '1'", u"Alfa|studio C");
    caso("iscritto altrove", u"C", u"UPDATE altri_recapiti SET flg_invio_corr = 1", u"Zia|altro C");
    // SQL takes the first equals sign as the assignment and the second as a comparison, so the
    // flag becomes 1 on the row of class P and 0 on that of class C. The member must stay at home.
    caso("il segno di un altro", u"C", u"UPDATE altri_recapiti SET flg_invio_corr = cd_classe = 'P'", u"|casa C");
    caso("praticante senza scelta", u"P", u"", u"|casa P");
    caso("praticante dal dominus", u"P", u"UPDATE praticante SET fl_recapito_pr = '1'", u"NERI UGO|studio P");
    caso("praticante al domicilio", u"P", u"UPDATE praticante SET fl_recapito_pr = '3'", u"|domicilio P");
    caso("praticante altrove", u"P", u"UPDATE altri_recapiti SET flg_invio_corr = 1", u"|altro P");
    caso("esterno", u"S", u"", u"|casa S");
    // The codes differ by class: '2' means the studio here, while '1' means it for C and P.
    caso("esterno in studio", u"S", u"UPDATE simpatizzante SET fl_recapito_pr = '2'", u"|studio S");
    caso("studio associato", u"A", u"", u"|sede A");
    caso("gruppo", u"G", u"", u"|sede G");
    caso("ente", u"E", u"", u"|sede E");
    // With no record to read, both parts come back empty and just the bar is left.
    caso("nessuno", u"E", u"DELETE FROM enti", u"|");
}

// All of them have the key 1.
void TestIndirizzoPostale::perOgniClasse()
{
    QFETCH(QString, classe);
    QFETCH(QString, preparazione);
    RegistroProva prova;
    prova.iscritto(u"ROSSI"_s, u"ANNA"_s);
    // The member already exists, so his row is updated while the other classes get new ones. The
    // last statement ends with a semicolon, which lets the row's own SQL be appended directly.
    prova.db.eseguiTutti(
        u"UPDATE ragioniere SET ds_ind_res = 'casa C', ds_ind_studio = 'studio C', ds_presso_studio = 'Alfa';"
        "INSERT INTO praticante (cd_matr, ds_ind_res, ds_dom, ds_ind_studio_prof, ds_cognome_prof, ds_nome_prof) "
        "VALUES (1, 'casa P', 'domicilio P', 'studio P', 'NERI', 'UGO');"
        "INSERT INTO simpatizzante (cd_matr, ds_indirizzo_Ab, ds_indirizzo_St) VALUES (1, 'casa S', 'studio S');"
        "INSERT INTO associati (cd_gruppo, ds_indirizzo) VALUES (1, 'sede A');"
        "INSERT INTO gruppi (cd_gruppo, ds_indirizzo) VALUES (1, 'sede G');"
        "INSERT INTO enti (cd_ente, ds_ind) VALUES (1, 'sede E');"
        "INSERT INTO altri_recapiti (cd_classe, cd_matr, progressivo_recapito, ds_presso, ds_indirizzo) "
        "VALUES ('C', 1, 1, 'Zia', 'altro C'), ('P', 1, 2, NULL, 'altro P');"_s
        + preparazione);
    const IndirizzoPostale indirizzo = IndirizzoPostale::di(prova.db, classe, 1);
    QTEST(indirizzo.presso + u'|' + indirizzo.via, "atteso");
}

void TestIndirizzoPostale::laSceltaPrimaDelSegno()
{
    RegistroProva prova;
    // The member has chosen '2' and also has a flagged other address, so the two compete.
    const int socio = prova.iscritto(u"ROSSI"_s, u"ANNA"_s, {{u"ds_ind_res"_s, u"casa"_s}, {u"fl_recapito"_s, u"2"_s}});
    prova.db.esegui(u"INSERT INTO altri_recapiti (cd_classe, cd_matr, progressivo_recapito, ds_indirizzo, "
                    "flg_invio_corr) VALUES ('C', ?, 1, 'altro', 1)"_s,
                    socio);
    // Under this rule the flagged address counts just for those who have made no choice: '2' gives
    // "casa", and once the choice is '0' the result is "altro".
    const IndirizzoPostale::Regola sceltaPrima{.altro = IndirizzoPostale::Regola::SenzaScelta};
    QCOMPARE(IndirizzoPostale::di(prova.db, u"C"_s, socio, sceltaPrima).via, u"casa"_s);
    prova.db.esegui(u"UPDATE ragioniere SET fl_recapito = '0'"_s);
    QCOMPARE(IndirizzoPostale::di(prova.db, u"C"_s, socio, sceltaPrima).via, u"altro"_s);
}

PROVA(TestIndirizzoPostale)
#include "test_mailing_address.moc"
