/*
 * Qt tests of the member search, made from two sides. Some tests run the statement that
 * RicercaAlbo builds straight against a small register; the others press buttons and type in the
 * search window frmRicAlbo through a Pilota. Prova fills the register, and a test function that
 * needs more rows adds them to its own copy. Results are mostly compared as surnames joined by
 * spaces, so a wrong order or a member listed twice fails as surely as a missing one.
 */
#include "registers/common/status/status_engine.h"
#include "registers/lists/requests.h"
#include "registers/lists/selection.h"
#include "registers/members/record/record.h"
#include "registers/members/search/search_grid.h"
#include "support/driver.h"
#include "support/stand_in.h"
#include "support/test_main.h"
#include "support/test_register.h"
#include "ui/choices.h"
#include "ui/grid.h"

#include <QTextDocumentFragment>

// QtTest runs each private slot as a test, except that a slot ending in _data supplies the rows
// for the slot of the same name.
class TestRicerca : public QObject
{
    Q_OBJECT

private slots:
    void ogniEdizione_data();
    void ogniEdizione();
    void stati_data();
    void stati();
    void criteri_data();
    void criteri();
    void nomiSenzaAccenti();
    void settori();
    void numeriStorici();
    void unaRigaPerPersona();
    void colonneDaAltreTabelle();
    void finestraCercaEAccoda();
    void finestraMostraLeFoto();
    void finestraFiltra();
    void finestraEscludeESorteggia();
    void finestraPassaLElenco();
    void comandiSecondoLElenco();
    void leColonneSpostateRestano();
    void congruenzaDellAnzianita();
    void lAssistenzaMagnetizza();
};

namespace {

// Registered, suspended and cancelled members, one on the Elenco Speciale, one who has applied.
struct Prova : RegistroProva
{
    // The surnames matter to the tests: ROSSI begins ROSSINI, so one prefix finds both, O'BRIEN
    // carries a quote and 100% carries a LIKE wildcard. A changed name or detail here changes the
    // expected lists of many tests.
    explicit Prova(const QString &edizione = u"TESSAVORNE"_s) : RegistroProva(edizione)
    {
        iscritto(u"ROSSI"_s, u"ANNA"_s, {{u"ds_internet"_s, u"anna@esempio.it"_s}, {u"cd_sesso"_s, u"F"_s}});
        iscritto(u"ROSSINI"_s, u"UGO"_s, {{u"ds_comune_res"_s, u"IMOLA"_s}, {u"ds_legalmail"_s, u"ugo@pec.it"_s}});
        sospeso = iscritto(u"O'BRIEN"_s, u"SEAN"_s);
        evento(sospeso, u"IS"_s, u"SO"_s, u"2020-01-01"_s);
        cancellato = iscritto(u"100%"_s, u"PIO"_s);
        evento(cancellato, u"CA"_s, u"RI"_s, u"2021-05-05"_s);
        const int richiedente = iscritto(u"VERDI"_s, u"IDA"_s, {{u"cd_domanda"_s, 1}, {u"nr_collegio"_s, -1}});
        // Without history rows the applicant is known only by the application inserted next. That
        // is why VERDI turns up under DP and not in a search with an empty status.
        db.esegui(u"DELETE FROM status_ragioniere WHERE cd_matr = ?"_s, richiedente);
        db.inserisci(u"tb_domande_rag"_s, {{u"nr_protocollo"_s, u"1"_s},
                                           {u"cd_tipo_domanda"_s, u"IS"_s},
                                           {u"cd_matr"_s, richiedente},
                                           {u"nr_collegio"_s, -1},
                                           {u"st_istruttoria"_s, u"DP"_s}});
        // Must come after the event rows. Nothing else here says that O'BRIEN is suspended and
        // 100% cancelled, and the searches by status expect both.
        clsStatus(sessione).ricostruisci();
    }
    // The event gets the number membro + 100, which numeriStorici relies on, and the same day is
    // used for the event and for dt_dec_canc.
    void evento(int membro, const QString &tipo, const QString &motivo, const QString &giorno)
    {
        db.inserisci(u"status_ragioniere"_s, {{u"cd_matr"_s, membro},
                                              {u"cd_evento"_s, u"AL"_s},
                                              {u"cd_tip_evento"_s, tipo},
                                              {u"cd_mot_evento"_s, motivo},
                                              {u"dt_evento"_s, giorno},
                                              {u"dt_dec_canc"_s, giorno},
                                              {u"nr_albo"_s, 1},
                                              {u"nr_collegio"_s, membro + 100}});
    }
    // Runs the statement with its bound values and keeps the order in which the rows come. No
    // match gives an empty string, which compares equal to both QString() and u""_s.
    QString trovati(const RicercaAlbo &ricerca)
    {
        const Condizione sql = ricerca.istruzione(sessione);
        QStringList nomi;
        for (const Riga &riga : db.righe(sql.testo, sql.valori))
            nomi << riga.testo(u"ds_cognome");
        return nomi.join(u' ');
    }
    int sospeso;
    int cancellato;
};

// The same format as Prova::trovati, but read from the rows that the grid holds, so window and
// statement tests can expect the same text.
QString nomi(const Griglia *elenco)
{
    QStringList tutti;
    for (const QVariant &nome : elenco->modello()->valori(u"ds_cognome"_s))
        tutti << nome.toString();
    return tutti.join(u' ');
}

// The search window with its list, driven like a user does.
struct ProvaFinestra : Prova
{
    // An empty surname searches by the other choices alone: after optZ3 it brings all four members
    // who have a status.
    void cerca(const QString &cognome)
    {
        finestra.digita(u"TxtCognome", cognome);
        finestra.tasto(Qt::Key_Return);
    }
    Griglia *elenco() { return finestra.trova<Griglia>(u"dbgElenco"); }

    Pilota apri()
    {
        // The setting is stored before the window opens, so that it is already there whenever the
        // window reads it.
        impostazioni.ScriviByNome(u"SelezioneSorteggio"_s, u"1"_s);
        return Pilota(sessione, u"frmRicAlbo", {.operazione = u"I"_s});
    }

    // The initializer runs after the base Prova is complete, so the window opens on a filled
    // register. It is also destroyed before the base, while session and database still exist.
    Pilota finestra = apri();
};

} // namespace

void TestRicerca::ogniEdizione_data()
{
    QTest::addColumn<QString>("edizione");
    for (const Edizione &edizione : Edizione::tutte())
        QTest::newRow(qPrintable(edizione.codice)) << edizione.codice;
}

// Every status, order and register has a statement that the engine takes.
void TestRicerca::ogniEdizione()
{
    QFETCH(QString, edizione);
    Prova prova(edizione);
    // Two registers, eight statuses and three orders make 48 statements for each edition. Their
    // results are not compared, as the number 7 is only there to bring the number criterion into
    // the statement.
    for (const bool elencoSpeciale : {false, true}) {
        for (const QString &stato : {u"IS"_s, u"I+S"_s, u"CA"_s, u"SO"_s, u""_s, u"ST"_s, u"ON"_s, u"DP"_s}) {
            for (const auto ordine : {RicercaAlbo::Cognome, RicercaAlbo::Iscrizione, RicercaAlbo::Anzianita})
                prova.trovati({.elencoSpeciale = elencoSpeciale,
                               .stato = stato,
                               .numero = 7,
                               .ordine = ordine,
                               .discendente = true});
        }
    }
    // With no criteria at all the search keeps to registered members by surname, leaving out the
    // suspended, the cancelled and the applicant.
    QCOMPARE(prova.trovati({}), u"ROSSI ROSSINI"_s);
}

void TestRicerca::stati_data()
{
    QTest::addColumn<QString>("stato");
    QTest::addColumn<QString>("attesi");
    QTest::newRow("iscritti") << u"IS"_s << u"ROSSI ROSSINI"_s;
    QTest::newRow("sospesi") << u"SO"_s << u"O'BRIEN"_s;
    QTest::newRow("iscritti e sospesi") << u"I+S"_s << u"O'BRIEN ROSSI ROSSINI"_s;
    QTest::newRow("cancellati") << u"CA"_s << u"100%"_s;
    // An empty status means whoever has a status, whichever it is. VERDI, who has only applied,
    // stays out.
    QTest::newRow("tutti") << u""_s << u"100% O'BRIEN ROSSI ROSSINI"_s;
    QTest::newRow("domande") << u"DP"_s << u"VERDI"_s;
}

void TestRicerca::stati()
{
    QFETCH(QString, stato);
    Prova prova;
    // QTEST compares with the "attesi" column of the current data row.
    QTEST(prova.trovati({.stato = stato}), "attesi");
    // The members of Prova are in the ordinary register, so the flag must empty the result for
    // each status, the empty one included.
    QCOMPARE(prova.trovati({.elencoSpeciale = true, .stato = stato}), QString());
}

void TestRicerca::criteri_data()
{
    QTest::addColumn<QString>("cognome");
    QTest::addColumn<CriteriPersona>("persona");
    QTest::addColumn<QString>("attesi");
    const auto riga = [](const char *nome, const CriteriPersona &persona, const QString &attesi) {
        QTest::newRow(nome) << QString() << persona << attesi;
    };
    // Outer spaces and case are ignored and the surname is matched from its start: " rossi " finds
    // ROSSI and also ROSSINI.
    riga("inizio", {.cognome = u" rossi "_s}, u"ROSSI ROSSINI"_s);
    riga("apostrofo", {.cognome = u"O'B"_s}, u"O'BRIEN"_s);
    // The percent sign is plain text, not a wildcard. Alone it finds nobody, not even 100%, which
    // does not begin with it.
    riga("percento", {.cognome = u"%"_s}, u""_s);
    riga("percento trovato", {.cognome = u"100%"_s}, u"100%"_s);
    // Oversized text and a piece of SQL must be taken as values that match nobody, and the
    // statement must still run.
    riga("lunghissimo", {.cognome = QString(10000, u'['), .nome = u"\"; DROP TABLE ragioniere"_s}, u""_s);
    riga("donne", {.sesso = u"F"_s}, u"ROSSI"_s);
    riga("residenza", {.comuneResidenza = u"imo"_s}, u"ROSSINI"_s);
    // The codes as these rows show them: 0 is with email, 2 with PEC, 4 with at least one of the
    // two, 5 with neither.
    riga("con email", {.email = 0}, u"ROSSI"_s);
    riga("con pec", {.email = 2}, u"ROSSINI"_s);
    riga("con l'una o l'altra", {.email = 4}, u"ROSSI ROSSINI"_s);
    riga("senza", {.email = 5}, u"100% O'BRIEN"_s);
}

void TestRicerca::criteri()
{
    QFETCH(CriteriPersona, persona);
    Prova prova;
    // The status is emptied so that O'BRIEN and 100% can be found too; with the default one the
    // rows that expect them would come back empty.
    QTEST(prova.trovati({.stato = u""_s, .persona = persona}), "attesi");
}

void TestRicerca::nomiSenzaAccenti()
{
    Prova prova;
    const int chi = prova.iscritto(u"DAGATA"_s, u"NICOLÒ"_s, {{u"ds_comune_res"_s, u"Forlì"_s}});
    // The surname is changed by saving the record, so the search has to follow the new name. Were
    // the old DAGATA still matched, the search for DAG below would find it.
    Record letto = *SchedaIscritto::leggi(prova.db, chi);
    SchedaIscritto::memorizza(prova.sessione, letto, {{u"ds_cognome"_s, u"D'AGATÀ"_s}});
    QCOMPARE(prova.trovati({.persona = {.cognome = u"d'agata"_s}}), u"D'AGATÀ"_s);
    prova.iscritto(u"LO MONACO"_s, u"IDA"_s);
    prova.iscritto(u"DE ANGELIS"_s, u"IDA"_s);
    // In this edition apostrophes and spaces count: DAG does not reach D'AGATÀ, nor LOM LO MONACO.
    for (const QString &altro : {u"DAG"_s, u"LOM"_s})
        QCOMPARE(prova.trovati({.persona = {.cognome = altro}}), QString());
    // The apostrophe typed last still narrows the search, or DE ANGELIS would come as well.
    QCOMPARE(prova.trovati({.persona = {.cognome = u"D'"_s}}), u"D'AGATÀ"_s);
    // This edition disregards the apostrophe instead, so DAGATA and D'AGATA both find D'AGATÀ.
    Prova architetti(u"SOLVARIS"_s);
    architetti.iscritto(u"D'AGATÀ"_s, u"EVA"_s);
    for (const QString &cercato : {u"dagata"_s, u"D'AGATA"_s})
        QCOMPARE(architetti.trovati({.persona = {.cognome = cercato}}), u"D'AGATÀ"_s);
    // An accent may be left out, typed, written as a final apostrophe or put on the wrong vowel.
    // The town follows the same rule, FORLI finding Forlì.
    for (const QString &nome : {u"nicolo"_s, u"NICOLÒ"_s, u"NICOLO'"_s, u"nìc"_s})
        QCOMPARE(prova.trovati({.persona = {.nome = nome, .comuneResidenza = u"FORLI"_s}}), u"D'AGATÀ"_s);
    QCOMPARE(prova.trovati({.persona = {.cognome = u"%"_s}}), QString()); // no letters: not everybody

    prova.db.esegui(u"UPDATE ragioniere SET ds_nome = NULL WHERE cd_matr = ?"_s, chi); // one name alone
    // In SQL, joining text to NULL gives NULL, so a missing first name could blank the whole
    // cognome_nome. The surname must survive.
    const Condizione sql = RicercaAlbo{.persona = {.cognome = u"D'AGATÀ"_s}}.istruzione(prova.sessione);
    QVERIFY(prova.db.primaRiga(sql.testo, sql.valori)->testo(u"cognome_nome").startsWith(u"D'AGATÀ"));
}

void TestRicerca::settori()
{
    Prova prova(u"DORVALIS"_s);
    const int uno = prova.db.valore(u"SELECT cd_matr FROM ragioniere WHERE ds_cognome = 'ROSSI'"_s).toInt();
    const int due = prova.db.valore(u"SELECT cd_matr FROM ragioniere WHERE ds_cognome = 'ROSSINI'"_s).toInt();
    // ROSSI gets sectors a and b of section A, ROSSINI only a.
    prova.db.esegui(
        u"INSERT INTO Settori_Rag (cd_matr, Sezione, Settore) VALUES (?, 'A', 'a'), (?, 'A', 'b'), (?, 'A', 'a')"_s,
        uno, uno, due);
    // A section alone matches any of its sectors, and ROSSI, who has two rows there, is listed
    // once.
    QCOMPARE(prova.trovati({.settore = u"A"_s}), u"ROSSI ROSSINI"_s);
    QCOMPARE(prova.trovati({.settore = u"A b"_s}), u"ROSSI"_s);
    // Several pairs must all be held by the same person: ROSSINI has A a but not A b, and is left
    // out.
    QCOMPARE(prova.trovati({.settore = u"A a A b"_s}), u"ROSSI"_s);

    // Registered in a section, alone or besides another, before his qualification was entered.
    prova.db.esegui(
        u"UPDATE ragioniere SET \"Set\" = iif(cd_matr = ?, 'B', 'A'), SetBis = iif(cd_matr = ?, 'B', NULL)"_s,
        prova.sospeso, prova.cancellato);
    // The choice is looked up by its label, so the test does not depend on the code stored behind
    // it. O'BRIEN now has B as his only section, 100% has it besides A, and neither has a row in
    // Settori_Rag.
    const auto scelte = settoriRicerca(prova.sessione);
    const auto esperti = std::ranges::find(scelte, u"B - Esperti Contabili"_s, &std::pair<QString, QString>::first);
    QVERIFY(esperti != scelte.end());
    QCOMPARE(prova.trovati({.stato = {}, .settore = esperti->second}), u"100% O'BRIEN"_s);
    // Section A was just written on almost everybody, yet a search that names a sector still needs
    // the matching row in Settori_Rag.
    QCOMPARE(prova.trovati({.settore = u"A b"_s}), u"ROSSI"_s);
}

void TestRicerca::numeriStorici()
{
    Prova prova;
    const int membro = prova.cancellato;
    // Only the registration event gets number 9; the cancellation keeps membro + 100. The member
    // now has an old number and a current one.
    prova.db.esegui(u"UPDATE status_ragioniere SET nr_collegio = 9 WHERE cd_matr = ? AND cd_tip_evento = 'IS'"_s,
                    membro);
    // ST looks through the numbers of the past, while the empty status goes by the current number
    // alone.
    QCOMPARE(prova.trovati({.stato = u"ST"_s, .numero = 9}), u"100%"_s);
    QCOMPARE(prova.trovati({.stato = u""_s, .numero = 9}), QString());
    QCOMPARE(prova.trovati({.stato = u""_s, .numero = membro + 100}), u"100%"_s);

    // Cancelled from the Elenco Speciale alone: by the number that the lists show.
    prova.db.esegui(u"UPDATE ragioniere SET cd_stato_attuale = NULL, cd_stato_elenco = 'CA', nr_elenco = 8 "
                    "WHERE cd_matr = ?"_s,
                    membro);
    // Found by nr_elenco even though elencoSpeciale is not set, because no ordinary status is left
    // to take a number from.
    QCOMPARE(prova.trovati({.stato = u""_s, .numero = 8}), u"100%"_s);
}

// Cancelled from one of the college's registers and then from another, and an applicant again.
void TestRicerca::unaRigaPerPersona()
{
    Prova prova;
    const int membro = prova.cancellato;
    // With the status rebuilt by Prova, the member now has three cancellations: 2021 in register
    // 1, 2015 in register 2 and 2016 in the Elenco Speciale.
    prova.db.esegui(u"INSERT INTO stato_attuale (cd_matr, fl_iscritto_elenco, nr_albo, cd_tip_evento_al, dt_evento_al) "
                    "VALUES (?1, 0, 2, 'CA', '2015-01-01'), (?1, 1, 1, 'CA', '2016-01-01')"_s,
                    membro);
    prova.db.esegui(u"INSERT INTO status_ragioniere (cd_matr, fl_iscritto_elenco, nr_albo) VALUES (?, 0, 2)"_s, membro);
    prova.db.esegui(u"INSERT INTO tb_domande_rag (cd_matr, cd_tipo_domanda, st_istruttoria) VALUES (?, 'IS', 'DP')"_s,
                    membro);
    // Joins the cancellation dates of all rows found for the member. A second row would show as a
    // second date after a comma, so a single date proves a single row.
    const auto cancellazioni = [&](const RicercaAlbo &ricerca) {
        const Condizione sql = ricerca.istruzione(prova.sessione);
        return prova.db.valore(
            u"SELECT group_concat(DtCancellazione) FROM (%1) WHERE cd_matr = %2"_s.arg(sql.testo).arg(membro),
            sql.valori);
    };
    QCOMPARE(cancellazioni({.stato = u"CA"_s}), u"2021-05-05"_s);
    // Naming a register picks the date of that register, not the latest one.
    QCOMPARE(cancellazioni({.stato = u"CA"_s, .nrAlbo = 2}), u"2015-01-01"_s);
    QCOMPARE(cancellazioni({.stato = u"DP"_s}), u"2021-05-05"_s);

    // A key given twice is stored once, at its first place: member, 1, member becomes member, 1.
    Selezione::scrivi(prova.sessione, {membro, 1, membro});
    QCOMPARE(prova.db.valore(u"SELECT group_concat(cd_matr) FROM (SELECT cd_matr FROM tmp_rag ORDER BY progressivo)"_s),
             u"%1,1"_s.arg(membro));
}

void TestRicerca::colonneDaAltreTabelle()
{
    Prova prova;
    const int anna = prova.db.valore(u"SELECT cd_matr FROM ragioniere WHERE ds_cognome = 'ROSSI'"_s).toInt();
    // Only the second address is flagged for correspondence, so FAENZA must win over IMOLA
    // although it has the higher progressive number.
    prova.db.esegui(
        u"INSERT INTO altri_recapiti (cd_classe, cd_matr, progressivo_recapito, ds_localita, flg_invio_corr) "
        "VALUES ('C', ?, 1, 'IMOLA', 0), ('C', ?, 2, 'FAENZA', 1)"_s,
        anna, anna);
    prova.db.esegui(u"INSERT INTO altreattivita (cd_matr, tipo_att, cd_att, ds_descrizione, dt_att, Progressivo) "
                    "VALUES (?, '1', 20250001, 'una nota', '2025-04-01', 2025)"_s,
                    anna);
    prova.db.eseguiTutti(
        u"INSERT INTO tb_attivita (tipo_att, cd_att, descrizione) VALUES ('1', 20250001, 'Formazione')"_s);

    // Finds ROSSI in row 0, who has the extra data, and ROSSINI in row 1, who has none.
    const RicercaAlbo ricerca{.persona = {.cognome = u"ross"_s}};
    const GrigliaAlbo::Opzioni opzioni{.altroRecapito = true, .autocertificazione = 2025};
    const Condizione sql = ricerca.istruzione(prova.sessione);
    // The options go to the columns and not to the statement, so address and activity data do not
    // depend on the search text.
    Griglia griglia(GrigliaAlbo::colonne(prova.sessione, ricerca, opzioni));
    griglia.mostra(prova.db, sql.testo, sql.valori);
    // Called once the rows are in. The last check expects the note column to be in view although
    // only ROSSI has a note.
    GrigliaAlbo::mostraColonneUsate(prova.sessione, griglia, opzioni);
    const auto cella = [&](int riga, QStringView chiave) {
        return griglia.modello()->testo(riga, griglia.modello()->colonna(chiave));
    };
    QCOMPARE(cella(0, u"AR_ds_localita"), u"FAENZA"_s); // the mailing address comes first
    QCOMPARE(cella(1, u"AR_ds_localita"), QString());
    QCOMPARE(cella(0, u"DataRegAutocertificazione"), u"01/04/2025"_s);
    QCOMPARE(cella(0, u"A20250001"), u"Sì"_s);
    // An activity not done shows a dash, whereas a missing address leaves the cell empty.
    QCOMPARE(cella(1, u"A20250001"), u"-"_s);
    QCOMPARE(cella(0, u"Ad20250001"), u"una nota"_s);
    QVERIFY(!griglia.isColumnHidden(griglia.modello()->colonna(u"Ad20250001")));
}

void TestRicerca::finestraCercaEAccoda()
{
    ProvaFinestra prova;
    prova.cerca(u"rossin"_s);
    QCOMPARE(nomi(prova.elenco()), u"ROSSINI"_s);
    // The label holds HTML; tags and repeated blanks are removed so that only the wording is
    // compared.
    const auto titolo = [&] {
        return QTextDocumentFragment::fromHtml(prova.finestra.testo(u"lblNominativi")).toPlainText().simplified();
    };
    prova.finestra.premi(u"optZ1"); // another status alone searches nobody
    QCOMPARE(titolo(), u"Nominativi in elenco: 1 (Iscritti, Cognome simile a rossin) Scelto: ROSSINI UGO"_s);
    prova.finestra.premi(u"optZ0");

    // What is found next joins the list, once, whatever its status.
    prova.finestra.premi(u"chkRicercaAdd");
    // ROSSINI is already listed and is found again with ROSSI, but must appear once.
    prova.cerca(u"ross"_s);
    QCOMPARE(nomi(prova.elenco()), u"ROSSI ROSSINI"_s);
    Selezione::scrivi(prova.sessione, {prova.sospeso}); // another window of this workstation prints its own list
    prova.finestra.premi(u"optZ1");
    prova.cerca(u"100%"_s);
    // The added member takes his place in surname order rather than going last, and O'BRIEN,
    // written by the other window, must not slip in.
    QCOMPARE(nomi(prova.elenco()), u"100% ROSSI ROSSINI"_s);
    QCOMPARE(prova.finestra.righe(u"dbgElenco"), 3);
    // The title names the person in the current row, lists the searches that built the list and
    // cuts them short with an ellipsis.
    prova.finestra.vaiA(u"dbgElenco", 1);
    QCOMPARE(titolo(), u"Nominativi in elenco: 3 (Iscritti, Cognome simile a rossin; Iscritti, Cognome simile a ross; "
                       "Cancellati, Cogn…) Scelto: ROSSI ANNA"_s);

    // A second press turns adding off, so the next search starts a new list. When it finds nobody,
    // the surname field is cleared.
    prova.finestra.premi(u"chkRicercaAdd");
    prova.cerca(u"NESSUNO"_s);
    QCOMPARE(prova.dialogo.detti(), QStringList{u"Nessun elemento trovato corrispondente alla selezione"_s});
    QCOMPARE(prova.finestra.testo(u"TxtCognome"), QString());
}

void TestRicerca::finestraMostraLeFoto()
{
    Prova prova;
    const int anna = prova.db.valore(u"SELECT cd_matr FROM ragioniere WHERE ds_cognome = 'ROSSI'"_s).toInt();
    QImage foto(150, 200, QImage::Format_RGB32);
    foto.fill(Qt::red);
    // The photo is looked up by file name, C followed by the member key. Checking the save keeps a
    // failed write from looking like a fault of the window.
    QVERIFY(foto.save(prova.sessione.cartelle.tesserini() + u"C%1.jpg"_s.arg(anna)));
    Pilota finestra(prova.sessione, u"frmRicAlbo", {.operazione = u"I"_s});
    finestra.spunta(u"chkFoto");
    finestra.scrivi(u"TxtCognome", u"ross");
    finestra.premi(u"cmdRicerca");
    const Griglia *elenco = finestra.trova<Griglia>(u"dbgElenco");
    const ModelloGriglia *modello = elenco->modello();
    const auto immagine = [&](int riga) {
        return modello->data(modello->index(riga, modello->colonna(u"cognome_nome")), Qt::DecorationRole)
            .value<QPixmap>();
    };
    QVERIFY(!immagine(0).isNull());
    QVERIFY(immagine(1).isNull());
    // The row has to grow with the picture, or the photo would be cut.
    QVERIFY(elenco->rowHeight(0) >= immagine(0).height());
}

void TestRicerca::finestraFiltra()
{
    ProvaFinestra prova;
    prova.finestra.premi(u"optZ3");
    prova.cerca({});
    // The user filters on the surname and hides the tax code, then closes the window.
    prova.finestra.quandoSiApre(u"frmFiltro", [](Pilota &filtri) {
        filtri.segna(u"lvwCampi", int(filtri.voci(u"lvwCampi").indexOf(u"Codice Fiscale")), false);
        filtri.scegli(u"lvwCampi", u"Cognome e Nome");
        filtri.premi(u"cmdAggiungi");
        filtri.scegli(u"cmbOperatore", u"Contiene");
        // Nobody matches: ROSSINI UGO has I, not N, before a single blank. The filter therefore
        // empties a list of four.
        filtri.scrivi(u"txtValore", u"N  U");
        filtri.chiudi();
    });
    // The handler above must be set before this press, which is what opens the filter window.
    prova.finestra.premi(u"cmdFiltra");
    QCOMPARE(prova.dialogo.detti(), QStringList{u"Nessun elemento trovato corrispondente alla selezione"_s});

    prova.finestra.premi(u"cmdImposta"); // the filters rest for one search
    prova.cerca(u"ross"_s);
    QCOMPARE(nomi(prova.elenco()), u"ROSSI ROSSINI"_s);
    // The reset suspends the filter but not the choice of columns: the tax code stays hidden.
    QVERIFY(prova.elenco()->isColumnHidden(prova.elenco()->modello()->colonna(u"cd_fiscale")));
    // The same search again, without a reset, is filtered once more and comes out empty.
    prova.cerca(u"ross"_s);
    QCOMPARE(prova.elenco()->righe(), 0);
}

void TestRicerca::finestraEscludeESorteggia()
{
    ProvaFinestra prova;
    prova.finestra.premi(u"optZ3");
    prova.cerca({});
    QCOMPARE(nomi(prova.elenco()), u"100% O'BRIEN ROSSI ROSSINI"_s);

    // Row 1 is O'BRIEN. Answers are queued before the press that raises the question, here and
    // below.
    prova.finestra.seleziona(u"dbgElenco", {1});
    prova.dialogo.rispondi(Risposta::Si);
    prova.finestra.premi(u"cmdEscludiSelezionati");
    QCOMPARE(nomi(prova.elenco()), u"100% ROSSI ROSSINI"_s);

    // Two clicks: ticks, then only the ticked ones stay.
    prova.finestra.premi(u"cmdSelezioneAvanzata");
    // Ticks go on 100% and ROSSINI, rows 0 and 2 of the list of three, so ROSSI is the one
    // dropped.
    prova.finestra.segna(u"dbgElenco", 0);
    prova.finestra.segna(u"dbgElenco", 2);
    prova.dialogo.rispondi(Risposta::Si);
    prova.finestra.premi(u"cmdSelezioneAvanzata");
    QCOMPARE(nomi(prova.elenco()), u"100% ROSSINI"_s);
    // Reading the messages starts a new list, so those of the steps above are out of the way
    // before the draw.
    prova.dialogo.detti();

    prova.dialogo.scrivi(u"2"_s); // a draw leaves somebody out
    prova.finestra.premi(u"cmdSorteggio");
    QVERIFY(prova.dialogo.detti().last().startsWith(u"Attenzione, per effettuare il sorteggio"));
    // The number is taken from the start of the text and the word after it is ignored, as the
    // question that follows shows.
    prova.dialogo.scrivi(u"1 persona"_s);
    prova.dialogo.rispondi(Risposta::Si);
    prova.finestra.premi(u"cmdSorteggio");
    QCOMPARE(prova.dialogo.detti().last(), u"Confermi il sorteggio di 1 persone su 2?"_s);
    // Who is drawn is left to chance, so only the count can be checked.
    QCOMPARE(prova.elenco()->righe(), 1);
}

void TestRicerca::finestraPassaLElenco()
{
    Prova prova;
    const int membro = prova.iscritto(
        u"SPECIALE"_s, u"EVA"_s, {{u"fl_iscritto_elenco"_s, 1}, {u"nr_elenco"_s, 3}, {u"cd_stato_elenco"_s, u"IS"_s}});
    // The flag must agree in the current status and in the history, as the record alone already
    // says Elenco Speciale.
    for (const QString &tabella : {u"stato_attuale"_s, u"status_ragioniere"_s})
        prova.db.aggiorna(tabella, {{u"fl_iscritto_elenco"_s, 1}}, {u"cd_matr = ?"_s, {membro}});
    const Controfigura etichette(u"frmetic");
    const Controfigura scarico(u"frmUnloadData");
    Pilota finestra(prova.sessione, u"frmRicAlbo", {.operazione = u"I"_s, .elencoSpeciale = true});
    finestra.premi(u"optZ3");
    finestra.scrivi(u"TxtCognome", u"SPECIALE");
    finestra.premi(u"cmdRicerca");

    finestra.premi(u"butEticTot");
    QCOMPARE(etichette.ricevuto().classe, u"C"_s);
    // Labels receive the keys of the people listed, not the criteria of the search.
    QCOMPARE(etichette.ricevuto().dati.come<RichiestaEtichette>().chiavi, QList{membro});
    finestra.premi(u"cmdUnloadData");
    QVERIFY(scarico.ricevuto().elencoSpeciale);
    QVERIFY(scarico.ricevuto().dati.come<ElencoScelto>().descrizione.contains(u"SPECIALE"));
}

void TestRicerca::comandiSecondoLElenco()
{
    const Controfigura scheda(u"frm01");
    ProvaFinestra prova;
    Pilota &finestra = prova.finestra;
    QVERIFY(!prova.elenco()->colonneInVista().isEmpty());
    QVERIFY(finestra.attivo(u"mnuStrumenti"));
    // The export is off before the first search, on once somebody is listed and off again when a
    // search finds nobody.
    QVERIFY(!finestra.attivo(u"mnuExportCCG"));

    finestra.premi(u"optZ2");
    prova.cerca({});
    QVERIFY(finestra.attivo(u"mnuExportCCG"));
    QVERIFY(finestra.visibile(u"StampaUtente"));
    // No row was chosen by hand: after a search the first one is current, and its key goes to the
    // member's window.
    finestra.premi(u"cmdSelect");
    QCOMPARE(scheda.ricevuto().cdMatr, prova.sospeso);

    finestra.premi(u"optZ7");
    prova.cerca({});
    QVERIFY(!finestra.visibile(u"StampaUtente") && !finestra.visibile(u"cmdUnloadData"));
    // Only the opening of the window matters here, so no handler is given.
    finestra.quandoSiApre(u"selrag2");
    finestra.premi(u"cmdAltriCriteri");
    QVERIFY(finestra.visibile(u"chkRicercaAdd"));
    finestra.premi(u"cmdImposta");
    QVERIFY(!finestra.visibile(u"chkRicercaAdd"));
    prova.cerca(u"NESSUNO"_s);
    QVERIFY(!finestra.attivo(u"mnuExportCCG"));
}

void TestRicerca::leColonneSpostateRestano()
{
    ProvaFinestra prova;
    prova.cerca({});
    QHeaderView *testata = prova.elenco()->horizontalHeader();
    // The column is looked up by key each time, since further columns may shift its index in the
    // model. What has to stay is the place on screen.
    const auto posto = [&] { return testata->visualIndex(prova.elenco()->modello()->colonna(u"ds_legalmail")); };
    testata->moveSection(posto(), 1);
    prova.finestra.spunta(u"chkAltroRecapito"); // brings further columns
    prova.cerca({});
    QCOMPARE(posto(), 1);
    prova.finestra.quandoSiApre(u"frmFiltro", [](Pilota &filtri) {
        QStringList campi = filtri.voci(u"lvwCampi");
        QCOMPARE(campi.first(), u"PEC"_s);
        // removeDuplicates returns how many entries it took out, so 0 means that no field is
        // listed twice after the new columns came in.
        QCOMPARE(campi.removeDuplicates(), 0);
        filtri.premi(u"cmdEsci");
    });
    prova.finestra.premi(u"cmdFiltra");
    QCOMPARE(posto(), 1);
}

// Asked once after each reset, which leaves the order as it was.
void TestRicerca::congruenzaDellAnzianita()
{
    Prova prova(u"DORVALIS"_s);
    Pilota finestra(prova.sessione, u"frmRicAlbo", {.operazione = u"I"_s});
    // The last No follows a Yes, to show that an earlier answer does not outlive the reset.
    for (const Risposta controlla : {Risposta::No, Risposta::Si, Risposta::No}) {
        prova.dialogo.rispondi(controlla);
        // One answer is queued for two presses: the second must not ask again.
        finestra.premi(u"optCampo2");
        finestra.premi(u"optCampo2");
        QCOMPARE(prova.dialogo.detti(), {u"Vuoi controllare la congruenza della data di anzianità?"_s});
        finestra.premi(u"cmdRicerca");
        // The legend mentions the mismatch only when the check was accepted.
        QCOMPARE(finestra.testo(u"lblLegenda").contains(u"Anzianità non congruente"), controlla == Risposta::Si);
        finestra.premi(u"cmdImposta");
    }
}

void TestRicerca::lAssistenzaMagnetizza()
{
    Prova prova(u"DORVALIS"_s);
    // Client and support mode are set before the window opens, so that it finds them in the
    // session from the start.
    prova.sessione.collegio.idCliente = 5;
    prova.sessione.assistenza = true;
    const Controfigura tesserini(u"frmTesseriniStampa");
    Pilota finestra(prova.sessione, u"frmRicAlbo", {.operazione = u"I"_s});
    finestra.digita(u"TxtCognome", u"O'B");
    finestra.premi(u"cmdRicerca");
    // Ticked before cmdBadge, it decides which operation is handed to the card window together
    // with the member's key.
    finestra.premi(u"chkSmartCard");
    finestra.premi(u"cmdBadge");
    QCOMPARE(tesserini.ricevuto().operazione, u"BadgeSmartCard");
    QCOMPARE(tesserini.ricevuto().cdMatr, prova.sospeso);
}

// The class is declared in a .cpp file, so the output of moc has to be included here, after the
// class; without it the meta-object that lists the test slots would not be defined.
PROVA(TestRicerca)
#include "test_search.moc"
