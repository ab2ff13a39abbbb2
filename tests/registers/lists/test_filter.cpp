/*
 * Checks three things that share the type claCampo: the SQL condition a field makes of its
 * filters, the layout of a grid kept in the database, and the window frmFiltro that edits both.
 * Conditions are judged by running them against four rows in memory and comparing the names found,
 * so the wording of the SQL is free to change. The layout and window tests each build their own
 * RegistroProva, and answers to dialogs are queued before the press that asks for them.
 */
#include "registers/lists/filter_layouts.h"
#include "support/driver.h"
#include "support/test_main.h"
#include "support/test_register.h"

class TestFiltri : public QObject
{
    Q_OBJECT

private slots:
    void condizioni_data();
    void condizioni();
    void ilTestoDigitatoRestaTesto();
    void layout();
    void finestraCambiaICampi();
    void dataIlleggibileESolaLettura();
};

namespace {

// The table is made at the first call and then shared by the tests that query it, which only read
// it. Its rows carry the edge cases: ROSSI is a prefix of ROSSINI, O'NEIL has an apostrophe, and
// nato and quota each have a NULL.
Database &numeri()
{
    // Static, because an in-memory database vanishes when its connection closes.
    static Database db(u":memory:"_s, Database::CreaSeManca);
    if (!db.esisteTabella(u"t"_s)) {
        db.eseguiTutti(
            u"CREATE TABLE t (nome TEXT, eta INTEGER, nato TEXT, quota INTEGER, socio INTEGER);"
            "INSERT INTO t VALUES ('ROSSI', 30, '1996-03-15', 12050, 1), ('BIANCHI', 40, '1986-01-01', 500, 0), "
            "('O''NEIL', 50, '1976-12-31', NULL, 0), ('ROSSINI', 60, NULL, 0, 1)"_s);
    }
    return db;
}

// The filter's text is put straight after a complete condition, so it must bring its own leading
// AND or OR, or be empty. As eta > 0 holds for all four rows, an empty filter finds everybody. The
// names come in the order of insertion, on which the expected strings depend.
QString trovati(const Condizione &filtro)
{
    QStringList nomi;
    for (const Riga &riga : numeri().righe(u"SELECT nome FROM t WHERE eta > 0"_s + filtro.testo, filtro.valori))
        nomi << riga.testo(0);
    return nomi.join(u' ');
}

} // namespace

void TestFiltri::condizioni_data()
{
    QTest::addColumn<QString>("nome");
    QTest::addColumn<int>("tipo");
    QTest::addColumn<QStringList>("filtri"); // "and|or operator value"
    QTest::addColumn<QString>("attesi");
    // The type travels as int because the column is declared so; QTest wants the streamed types to
    // match the declared ones.
    const auto riga = [](const char *nome, const QString &campo, TipoCampo tipo, const QStringList &filtri,
                         const QString &attesi) { QTest::newRow(nome) << campo << int(tipo) << filtri << attesi; };
    const QString tutti = u"ROSSI BIANCHI O'NEIL ROSSINI"_s;
    // One filter lacks its value and the other its operator: both are passed over, and nothing is
    // narrowed.
    riga("incompleta", u"nome"_s, TipoCampo::Testo, {u"and|Contiene|"_s, u"and||x"_s}, tutti);
    // Small letters find the capitals, but the whole name must match, so ROSSINI stays out.
    riga("uguale", u"nome"_s, TipoCampo::Testo, {u"and|Uguale a|rossi"_s}, u"ROSSI"_s);
    riga("due", u"nome"_s, TipoCampo::Testo, {u"and|Inizia con|ROSS"_s, u"or|Uguale a|BIANCHI"_s},
         u"ROSSI BIANCHI ROSSINI"_s);
    riga("finisce", u"nome"_s, TipoCampo::Testo, {u"and|Finisce con|ni"_s}, u"ROSSINI"_s);
    // Names that sort after P; BIANCHI and O'NEIL come before it.
    riga("maggiore", u"nome"_s, TipoCampo::Testo, {u"and|Maggiore di|P"_s}, u"ROSSI ROSSINI"_s);
    riga("numero", u"eta"_s, TipoCampo::Numero, {u"and|>=|40"_s, u"and|<=|50"_s}, u"BIANCHI O'NEIL"_s);
    // The day is typed as day/month/year and must meet the stored 1996-03-15.
    riga("data", u"nato"_s, TipoCampo::Data, {u"and|=|15/03/1996"_s}, u"ROSSI"_s);
    // A plain number is taken as a count of days. The bound lies after 1976-12-31 and not after
    // 1986-01-01, since BIANCHI is still in; the row without a date never matches.
    riga("data come numero di giorni", u"nato"_s, TipoCampo::Data, {u"and|>=|31413"_s}, u"ROSSI BIANCHI"_s);
    // Amounts are stored in hundredths: 120,50 has to become 12050.
    riga("importo", u"quota"_s, TipoCampo::Euro, {u"and|=|120,50"_s}, u"ROSSI"_s);
    riga("si", u"socio"_s, TipoCampo::Logico, {u"and|Si|"_s}, u"ROSSI ROSSINI"_s);
    riga("no", u"socio"_s, TipoCampo::Logico, {u"and|No|"_s}, u"BIANCHI O'NEIL"_s);
    // The first filter's own connective counts too: eta > 0 OR eta = 30 is true for everybody.
    riga("or con ciò che precede", u"eta"_s, TipoCampo::Numero, {u"or|=|30"_s}, tutti);
}

void TestFiltri::condizioni()
{
    QFETCH(QString, nome);
    QFETCH(int, tipo);
    QFETCH(QStringList, filtri);
    // The key is no column of the table, so the query works only if the condition is built on the
    // second value, the column name.
    claCampo campo{u"chiave"_s, nome, u"Campo"_s, TipoCampo(tipo)};
    for (const QString &filtro : filtri) {
        // An empty last part is kept by split, so "and|Contiene|" still gives three parts and
        // parti[2] exists.
        const QStringList parti = filtro.split(u'|');
        campo.Filtri.push_back({parti[1], parti[2], parti[0] == u"and"});
    }
    QTEST(trovati(campo.SqlSyntax()), "attesi");
}

void TestFiltri::ilTestoDigitatoRestaTesto()
{
    claCampo campo{u"nome"_s, u"nome"_s, u"Nome"_s};
    // Each operator offered for text is tried with an apostrophe, a wildcard and a piece of SQL.
    // If any of them were read as more than text, the query would fail or find other rows.
    for (const QString &operatore : campo.operatori()) {
        for (const QString &valore : {u"O'NEIL"_s, u"%"_s, u"' OR 1=1 --"_s}) {
            campo.Filtri = {{operatore, valore}};
            const QString nomi = trovati(campo.SqlSyntax());
            // Operators ending in " di", such as "Maggiore di", depend on sorting, so for them it
            // is enough that the query runs.
            if (!operatore.endsWith(u" di"))
                QCOMPARE(nomi, valore == u"O'NEIL" ? u"O'NEIL"_s : QString());
        }
    }
}

void TestFiltri::layout()
{
    RegistroProva prova;
    claCampi campi{{u"a"_s, u"a"_s, u"A"_s}, {u"xa"_s, u"xa"_s, u"XA"_s}, {u"c"_s, u"c"_s, u"C"_s}};
    campi[0].flDisplay = false;
    campi[1].VisiblePosition = 7;
    campi[2].VisiblePosition = 12;
    const int chiave = LayoutGriglia::salva(prova.db, u"Professionisti"_s, u"L'ufficio"_s, campi);
    // Only shown fields are written, each as key, U+0001, position, CR LF. The hidden "a"
    // therefore leaves no trace.
    QCOMPARE(prova.db.valore(u"SELECT Campi FROM Layout"_s).toString(), u"xa\u0001"
                                                                        u"7\r\nc\u0001"
                                                                        u"12\r\n"_s);
    // A layout is found by register and name together, whatever the case of the name; 0 means
    // there is none.
    QCOMPARE(LayoutGriglia::trova(prova.db, u"Professionisti"_s, u"L'UFFICIO"_s), chiave);
    QCOMPARE(LayoutGriglia::trova(prova.db, u"Praticanti"_s, u"L'ufficio"_s), 0);

    claCampi altri{{u"a"_s, u"a"_s, u"A"_s}, {u"c"_s, u"c"_s, u"C"_s}, {u"d"_s, u"d"_s, u"D"_s}};
    altri[1].flDisplay = false;
    LayoutGriglia::applica(prova.db, chiave, altri);
    // What the layout names is shown and the rest hidden, including "d", which it has never heard
    // of. "a" must not be mistaken for the end of the stored "xa".
    QVERIFY(!altri[0].flDisplay && altri[1].flDisplay && !altri[2].flDisplay);
    QCOMPARE(altri[1].VisiblePosition, 12);

    // Saving again under the same name overwrites the row and keeps its key.
    QCOMPARE(LayoutGriglia::salva(prova.db, u"Professionisti"_s, u"L'ufficio"_s, altri), chiave);
    QCOMPARE(prova.db.valore(u"SELECT COUNT(*) FROM Layout"_s).toInt(), 1);
}

void TestFiltri::finestraCambiaICampi()
{
    RegistroProva prova;
    claCampi campi{{u"nome"_s, u"nome"_s, u"Nome"_s}, {u"eta"_s, u"eta"_s, u"Età"_s, TipoCampo::Numero}};
    campi[1].flNoFiltro = true;
    Pilota finestra(prova.sessione, u"frmFiltro", {.dati = CampiGriglia{u"Professionisti"_s, campi}});
    // Asks the window afresh at each call, so it shows the fields as they are after the latest
    // step.
    const auto esito = [&] { return finestra.esito().dati.come<CampiGriglia>().campi; };

    finestra.vaiA(u"lvwCampi", 0);
    finestra.premi(u"cmdAggiungi");
    // A filter just added has no value yet and must not narrow anything.
    QVERIFY(esito()[0].SqlSyntax().vuota());
    finestra.scegli(u"cmbOperatore", u"Inizia con");
    finestra.scrivi(u"txtValore", u"ROSS");
    QCOMPARE(trovati(esito()[0].SqlSyntax()), u"ROSSI ROSSINI"_s);
    QCOMPARE(finestra.trova<QTreeWidget>(u"lvwCampi")->topLevelItem(0)->text(2), u"Inizia con [ROSS] - "_s);
    finestra.segna(u"lvwCampi", 1, false);
    QVERIFY(!esito()[1].flDisplay);

    finestra.vaiA(u"lvwCampi", 1);
    finestra.premi(u"cmdAggiungi");
    // The second field carries flNoFiltro, so the window refuses and says why.
    QCOMPARE(prova.dialogo.detti(), QStringList{u"Su questo campo non è prevista l'attivazione dei filtri!"_s});

    // Saved, changed, recalled.
    prova.dialogo.scrivi(u"Solo nomi"_s);
    prova.dialogo.rispondi(Risposta::Si);
    finestra.premi(u"cmdSalva");
    // The layout was saved with this field hidden. Ticking it again gives the recall something to
    // undo.
    finestra.segna(u"lvwCampi", 1);
    QCOMPARE(finestra.testo(u"cmbLayout"), u"Solo nomi"_s);
    // The name is already in the box after saving, yet choosing it again must still apply the
    // layout.
    finestra.scegli(u"cmbLayout", u"Solo nomi");
    QVERIFY(!esito()[1].flDisplay);

    finestra.vaiA(u"lvwCampi", 0);
    finestra.premi(u"imgDel");
    QVERIFY(esito()[0].Filtri.empty());
}

void TestFiltri::dataIlleggibileESolaLettura()
{
    RegistroProva prova;
    // At this level the buttons that save and delete layouts are not shown.
    prova.sessione.utente.livello = u"3"_s;
    const claCampi campi{{u"nato"_s, u"nato"_s, u"Nato il"_s, TipoCampo::Data}};
    Pilota finestra(prova.sessione, u"frmFiltro", {.dati = CampiGriglia{u"Professionisti"_s, campi}});
    QVERIFY(!finestra.visibile(u"cmdSalva") && !finestra.visibile(u"cmdElimina"));

    finestra.vaiA(u"lvwCampi", 0);
    finestra.premi(u"cmdAggiungi");
    finestra.scegli(u"cmbOperatore", u">=");
    finestra.digita(u"txtValore", u"1985");
    // The value is judged on closing. A year alone is no date, so a message comes, and the window
    // can still be corrected and closed.
    finestra.chiudi();
    QCOMPARE(prova.dialogo.detti(), QStringList{u"Nel filtro, \"1985\" non è una data valida!"_s});
    finestra.digita(u"txtValore", u"1/1/1985");
    finestra.chiudi();
    QVERIFY(!finestra.aperta());
}

PROVA(TestFiltri)
#include "test_filter.moc"
