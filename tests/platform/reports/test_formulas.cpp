/*
 * Translates formulas to SQL, runs them on the single row of an in-memory table and compares the
 * result with the expected text. A formula goes through Formule::sql, which gives the SQL and the
 * values to bind, and calcola puts both into one SELECT. The table is filled once, before the
 * first test, and the tests only read it. Formulas with a defect need no database: there the
 * translation itself must throw, with the expected message.
 */
#include "platform/database/database.h"
#include "platform/reports/formula.h"
#include "support/test_main.h"

// What formulas are worth on a row, computed by the real engine.
class TestFormule : public QObject
{
    Q_OBJECT

private slots:
    void initTestCase();
    void valgono_data();
    void valgono();
    void valoriConsegnati();
    void difetti_data();
    void difetti();

private:
    QVariant calcola(const Formule &formule, const Condizione &formula);

    std::unique_ptr<Database> m_db;
};

void TestFormule::initTestCase()
{
    m_db = std::make_unique<Database>(u":memory:"_s, Database::CreaSeManca);
    // The odd values carry the cases below: a name with an apostrophe and a blank at its end, -1
    // for true, flags, texts and days that are NULL, and a column name with a slash.
    m_db->eseguiTutti(u"CREATE TABLE r (nome TEXT COLLATE NOCASE, vuoto TEXT, n INTEGER, importo REAL, fl INTEGER,"
                      " flNullo INTEGER, giorno TEXT, momento TEXT, senza TEXT, \"legge46/90\" INTEGER);"
                      "INSERT INTO r VALUES ('D''Amico ', NULL, 7, 12.5, -1, NULL, '2024-03-09',"
                      " '2024-12-31 18:30:00', NULL, 1)"_s);
}

QVariant TestFormule::calcola(const Formule &formule, const Condizione &formula)
{
    // The text holds a "?" for each bound value, so sql.testo and sql.valori must be handed on
    // together.
    const Condizione sql = formule.sql(formula);
    return m_db->valore(u"SELECT "_s + sql.testo + u" FROM r"_s, sql.valori);
}

void TestFormule::valgono_data()
{
    QTest::addColumn<QString>("formula");
    QTest::addColumn<QString>("atteso");
    const auto caso = [](const char *formula, const QString &atteso) { QTest::newRow(formula) << formula << atteso; };

    // Two blanks are expected before "n.": one ends the stored name, the other begins the literal.
    caso("{r.nome} + ' n. ' + ToText({r.n}, 0)", u"D'Amico  n. 7"_s);
    caso("{r.vuoto} + '-' + {r.nome}[1]", u"-D"_s);
    // 7 + 12.5 * 2 - 1 is 31 as a real number, which valgono writes with one decimal.
    caso("{r.n} + {r.importo} * 2 - 1", u"31.0"_s);
    // Both operands are whole numbers, and SQLite's own division would give 3.
    caso("{r.n} / 2", u"3.5"_s);
    caso("-(1 + 2) * 3", u"-9"_s);
    caso("Thousands({r.n} * 1000000)", u"7.000.000"_s);
    caso("ToText({r.importo}, 2)", u"12,50"_s);
    caso("ToText({r.giorno}, 'dd/MM/yyyy') + ToText({r.senza}, 'dd/MM/yyyy')", u"09/03/2024"_s);
    caso("'it''s' + \"a \"\"b\"\"\"", u"it'sa \"b\""_s);
    caso("If {r.n} > 5 And Not IsNull({r.nome}) Then 'sì' Else 'no'", u"sì"_s);
    caso("If {r.n} > 9 Then 'sì' Else If {r.n} = 7 Then 'sette'", u"sette"_s);
    // Texts compare without regard to case and to blanks at the end.
    caso("{r.nome} = 'd''amico'", u"1"_s);
    caso("{r.nome}[1] >= 'A' and {r.nome}[1] <= 'D'", u"1"_s);
    caso("{r.n} in ['1', '7']", u"1"_s);
    caso("'AMICO' in {r.nome}", u"1"_s);
    caso("{r.vuoto} = '' and {r.vuoto} <> 'x' and IsNull({r.vuoto})", u"1"_s);
    // An empty flag is False, and -1 is True.
    caso("{r.flNullo} = False and {r.fl} = True and {r.legge46/90} = True", u"1"_s);
    caso("Year({r.senza}) < 1900", u"1"_s);
    // A moment belongs to its day.
    caso("{r.momento} in date(2024,1,1) to date(2024,12,31)", u"1"_s);
    caso("{r.giorno} >= date(2024,3,10)", u"0"_s);
    // And binds before Or, so this is 1=1 Or (...), which is true. Taken from left to right it
    // would end in And 1=0, which is false.
    caso("1=1 Or {r.n} = 0 And 1=0", u"1"_s);
}

void TestFormule::valgono()
{
    QFETCH(QString, formula);
    QFETCH(QString, atteso);
    const QVariant valore = calcola({}, {formula});
    // Reals get one fixed decimal, while whole numbers and texts keep their own form: hence "31.0"
    // but "-9".
    QCOMPARE(valore.typeId() == QMetaType::Double ? QString::number(valore.toDouble(), 'f', 1) : valore.toString(),
             atteso);
}

// What the caller hands over is a value, whatever characters are in it.
void TestFormule::valoriConsegnati()
{
    Formule formule;
    const QString difficile = u"x' OR 1=1 -- \" {r.n} ?"_s;
    formule.imposta(u"Titolo"_s, {u"?"_s, {difficile}});
    // Titolo's "?" stands inside Esteso, ahead of Esteso's own. Each must get its own formula's
    // value, in the order of the finished SQL: first the difficult text, then "!".
    formule.imposta(u"Esteso"_s, {u"'<' + {@Titolo} + ? + '>'"_s, {u"!"_s}});
    QCOMPARE(calcola(formule, {u"{@Esteso}"_s}).toString(), u'<' + difficile + u"!>"_s);
    QCOMPARE(calcola(formule, {u"{r.nome} = ? or {@Titolo} = ?"_s, {u"nessuno"_s, u"?"_s}}).toInt(), 0);
    QCOMPARE(calcola(formule, {u"{r.giorno} <= ?"_s, {QDate(2024, 3, 9)}}).toInt(), 1);
    // Round brackets make this 50000 copies of 8, not a list of two numbers. The whole list is
    // bound to one "?", and the "?" after it must still get its 1.
    QVariantList chiavi(50000, 8);
    QCOMPARE(calcola(formule, {u"{r.n} in ?"_s, {QVariant(chiavi)}}).toInt(), 0);
    chiavi << 7;
    QCOMPARE(calcola(formule, {u"{r.n} in ? and ? = 1"_s, {QVariant(chiavi), 1}}).toInt(), 1);
}

void TestFormule::difetti_data()
{
    QTest::addColumn<QString>("formula");
    QTest::addColumn<QString>("atteso");
    const auto caso = [](const char *formula, const QString &atteso) { QTest::newRow(formula) << formula << atteso; };

    caso("{r.n} = ", u"atteso un valore alla fine della formula"_s);
    caso("({r.n} + 1", u"atteso \")\" alla fine della formula"_s);
    caso("{r.n} 5", u"atteso la fine al posto di \"5\""_s);
    caso("'aperto", u"non si capisce \"'aperto\""_s);
    caso("{n} = 1", u"{n} non indica tabella e colonna"_s);
    caso("Sparisci({r.n})", u"Sparisci non è una funzione, o non prende questi argomenti"_s);
    caso("{@Ignota}", u"la formula Ignota non esiste"_s);
    caso("{@A}", u"la formula A richiama sé stessa"_s);
    caso("PageNumber > 1", u"i numeri di pagina e di riga si possono stampare, non confrontare"_s);
    caso("Sum({r.n}, {r.nome})", u"il report non ha un gruppo per questo campo"_s);
    caso("{r.n} = ?", u"manca il valore di un \"?\""_s);
    const QString troppo = u"la formula è troppo complessa"_s;
    // Each DoppioN names the one before it twice, so written out in full Doppio40 would hold 2^40
    // ones.
    caso("{@Doppio40}", troppo);
    // These rows get a short name, since the formula itself is 30000 openings long.
    for (const QString &inizio : {u"("_s, u"-"_s, u"not "_s})
        QTest::addRow("%s senza fine", qPrintable(inizio)) << inizio.repeated(30000) << troppo;
}

void TestFormule::difetti()
{
    QFETCH(QString, formula);
    QFETCH(QString, atteso);
    Formule formule;
    // A and B call each other, so translating {@A} comes back to A by way of B.
    formule.imposta(u"A"_s, {u"{@B} + 1"_s});
    formule.imposta(u"B"_s, {u"{@A} + 1"_s});
    for (int i = 0; i <= 40; ++i)
        formule.imposta(u"Doppio%1"_s.arg(i), {i == 0 ? u"1"_s : u"{@Doppio%1} + {@Doppio%1}"_s.arg(i - 1)});
    try {
        formule.sql({formula});
        QFAIL("Nessun errore");
    } catch (const Errore &errore) {
        QCOMPARE(QString::fromUtf8(errore.what()), atteso);
    }
}

PROVA(TestFormule)
#include "test_formulas.moc"
