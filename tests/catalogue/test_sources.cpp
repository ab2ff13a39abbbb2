/*
 * Reads the string literals out of the program's sources and checks those that name something: SQL
 * statements, windows and print files. Statements are compiled by SQLite, without being run,
 * against empty databases in memory built from the schemas. Whatever fails on all of them is then
 * sorted into real errors and pieces that other code completes. initTestCase must have gathered
 * the literals first, and each test also demands that it found at least one to check, so a scan
 * that finds nothing does not pass.
 */
#include "catalogue/literals.h"
#include "core/window_names.h"
#include "letters/engine/letter_templates.h"
#include "platform/database/database.h"
#include "support/test_main.h"
#include "support/test_register.h"

#include <sqlite3.h>

// Names that stand in the sources as texts are right, also in branches that no test runs.
class TestSorgenti : public QObject
{
    Q_OBJECT

private slots:
    void initTestCase();
    void ogniIstruzioneSiPrepara();
    void ogniFinestraChiestaEsiste();
    void ogniStampaNominataEFornita();

private:
    std::unique_ptr<Database> conSchemi(const QStringList &nomi) const;
    QString errore(Database &db, QString sql) const;

    std::vector<Letterale> m_letterali;
    QSet<QString> m_testi; // in small letters
    // Filled by ogniIstruzioneSiPrepara before its first call of errore, which reads it.
    QSet<QString> m_note; // the tables of all schemas, likewise
};

namespace {

// Not the beginning or the pattern of a longer one. A server's own dialect says so: // not SQLite
bool istruzioneIntera(const Letterale &letterale)
{
    // Capitals, one blank, a word and another blank: "DELETE FROM soci" begins a statement,
    // "SELECT " alone does not.
    static const QRegularExpression inizio(uR"(^\s*(SELECT|INSERT|REPLACE|UPDATE|DELETE|WITH) \S+ )"_s);
    static const QRegularExpression segnaposto(uR"(%\d)"_s);
    static const QRegularExpression chiude(uR"(^[,;:)}])"_s);
    return inizio.match(letterale.testo).hasMatch() && !segnaposto.match(letterale.testo).hasMatch()
           && chiude.match(letterale.dopo).hasMatch() && !letterale.dopo.contains(u"// not SQLite")
           && !letterale.prima.endsWith(u'+') && !letterale.prima.endsWith(u"+=");
}

// A statement that goes to another function may be completed there, or stand inside another whose tables it names.
bool frammento(const Letterale &letterale, const QString &errore, const QSet<QString> &colonne)
{
    // Handed straight to a database call, as in db.righe( or db->esegui(, the text is complete and
    // its error stands.
    static const QRegularExpression eseguita(uR"([.>](righe|primaRiga|tutte|valore|esiste|esegui)\($)"_s);
    static const QRegularExpression esterna(uR"(^no such column: (\w+)\.)"_s);
    if (eseguita.match(letterale.prima).hasMatch())
        return false;
    // The function it is handed to may add the table, so a missing column is excused if the
    // register has one of that name. Other errors give an empty section here, which matches no
    // column.
    if (letterale.prima.endsWith(u'(') && colonne.contains(errore.section(u"no such column: "_s, 1).toLower()))
        return true;
    // For "no such column: r.cd_matr" this is r. It is excused if the text has r only before a
    // dot, that is, if it never names r as a table itself and so relies on an outer statement.
    const QString tabella = esterna.match(errore).captured(1);
    return letterale.prolungato || errore == u"incomplete input"
           || (!tabella.isEmpty() && !letterale.testo.contains(QRegularExpression(uR"(\b%1\b(?!\.))"_s.arg(tabella))));
}

QString prepara(Database &db, const QString &sql)
{
    sqlite3_stmt *istruzione = nullptr;
    const int esito = sqlite3_prepare_v2(db.maniglia(), sql.toUtf8().constData(), -1, &istruzione, nullptr);
    // Read before finalize, as a later call on the connection may replace the message. An empty
    // text means that the statement compiles.
    const QString errore = esito == SQLITE_OK ? QString() : QString::fromUtf8(sqlite3_errmsg(db.maniglia()));
    sqlite3_finalize(istruzione);
    return errore;
}

} // namespace

void TestSorgenti::initTestCase()
{
    QDir progetto(QCoreApplication::applicationDirPath());
    // Climbs from the folder of the test to that of the project; at the root cdUp fails and ends
    // the search.
    while (!progetto.exists(u"src/prefix.h"_s))
        QVERIFY(progetto.cdUp());
    m_letterali = letteraliDi(progetto.filePath(u"src"_s));
    for (const Letterale &letterale : m_letterali)
        m_testi << letterale.testo.toLower();
}

// One connection with the tables of these schemas, and those that the sources create.
std::unique_ptr<Database> TestSorgenti::conSchemi(const QStringList &nomi) const
{
    auto db = std::make_unique<Database>(u":memory:"_s, Database::CreaSeManca);
    for (const QString &nome : nomi) {
        const QString file = nome == u"local" ? u"locale"_s : nome;
        db->allega(file, u":memory:"_s);
        const Schema schema = Schema::leggi(Cartelle::di({}).dati + u"schema/%1.schema"_s.arg(nome));
        for (const TabellaSchema &tabella : schema.tabelle())
            db->eseguiTutti(tabella.sql(file).join(u';'));
    }
    // After the tables of the schemas, because a statement found in the sources may build on them.
    for (const Letterale &letterale : m_letterali) {
        if (letterale.testo.startsWith(u"CREATE ")) // one that fails shows in those that use its table
            sqlite3_exec(db->maniglia(), letterale.testo.toUtf8().constData(), nullptr, nullptr, nullptr);
    }
    return db;
}

QString TestSorgenti::errore(Database &db, QString sql) const
{
    static const QRegularExpression manca(uR"(^no such table: (\w+\.)?(\w+)$)"_s);
    for (;;) {
        // With "no such table: arch.soci" the prefix arch. is taken out of the statement and soci
        // is looked for in any attached file. Any other error, or none, goes back at once. A
        // missing table is excused only if its name is a text in the sources and no schema has it;
        // otherwise the statement belongs to another connection or is wrong.
        const QString errore = prepara(db, sql);
        const QRegularExpressionMatch tabella = manca.match(errore);
        if (!tabella.hasMatch())
            return errore;
        // A file attached under a name of the moment.
        if (!tabella.captured(1).isEmpty() && sql.contains(tabella.captured(1)))
            sql.remove(QRegularExpression(u"\\b"_s + QRegularExpression::escape(tabella.captured(1))));
        else // a stored query or a work table is made under a name that the sources have as a text of its own
            return m_testi.contains(tabella.captured(2).toLower()) && !m_note.contains(tabella.captured(2).toLower())
                       ? QString()
                       : errore;
    }
}

void TestSorgenti::ogniIstruzioneSiPrepara()
{
    std::vector<std::unique_ptr<Database>> connessioni;
    // The register and the local tables together, since a statement may join them. This connection
    // stays in front: its error is the one reported.
    connessioni.push_back(conSchemi({u"register"_s, u"local"_s}));
    // Then each schema alone, for statements meant for one of the other files.
    for (const QFileInfo &schema : QDir(Cartelle::di({}).dati + u"schema"_s).entryInfoList({u"*.schema"_s}))
        connessioni.push_back(conSchemi({schema.baseName()}));
    for (const std::unique_ptr<Database> &db : connessioni) {
        for (const Riga &tabella : db->righe(u"SELECT lower(name) FROM pragma_table_list"_s))
            m_note << tabella.testo(0);
    }

    QSet<QString> colonne;
    for (const TabellaSchema &tabella : RegistroProva::schema().tabelle()) {
        for (const ColonnaSchema &colonna : tabella.colonne)
            colonne << colonna.nome.toLower();
    }

    int provate = 0;
    QStringList errori;
    for (const Letterale &letterale : m_letterali | std::views::filter(istruzioneIntera)) {
        ++provate;
        // One connection that accepts the statement is enough, as the literal does not tell which
        // database it is for.
        if (std::ranges::any_of(connessioni, [&](const auto &db) { return errore(*db, letterale.testo).isEmpty(); }))
            continue;
        if (const QString sbaglio = errore(*connessioni.front(), letterale.testo);
            !frammento(letterale, sbaglio, colonne))
            errori << letterale.luogo + u": "_s + sbaglio;
    }
    QVERIFY(provate > 0);
    QVERIFY2(errori.isEmpty(), qUtf8Printable(u'\n' + errori.join(u'\n')));
}

void TestSorgenti::ogniFinestraChiestaEsiste()
{
    // Matched against the code before the literal: the name comes first in contiene( and second in
    // the others, as in Catalogo::apri(sessione, "frm01").
    static const QRegularExpression chiede(uR"(Catalogo::(contiene\(|(apri|apribile|mostra|crea)\([^,]+,)$)"_s);
    int chieste = 0;
    for (const Letterale &letterale : m_letterali) {
        // A comma or bracket must follow, so that the beginning of a joined name is not taken for
        // a whole one.
        if (!chiede.match(letterale.prima).hasMatch()
            || !(letterale.dopo.startsWith(u',') || letterale.dopo.startsWith(u')')))
            continue;
        ++chieste;
        QVERIFY2(nomeDiFinestra(letterale.testo), qUtf8Printable(letterale.luogo + u": "_s + letterale.testo));
    }
    QVERIFY(chieste > 0);
}

void TestSorgenti::ogniStampaNominataEFornita()
{
    // The whole text must be a file name of letters, digits, underscores and blanks; a path or a
    // bare ".doc" does not count.
    static const QRegularExpression stampa(uR"(^\w[\w ]*\.(rpt|doc)$)"_s);
    RegistroProva prova;
    int nominate = 0;
    for (const Letterale &letterale : m_letterali) {
        // One that is only compared with may be an office's own.
        if (!stampa.match(letterale.testo).hasMatch() || letterale.prima.endsWith(u"endsWith("))
            continue;
        ++nominate;
        // A .doc is looked up among the letter templates, an .rpt among the print files.
        QVERIFY2(letterale.testo.endsWith(u".doc")
                     ? ModelliLettera::esiste(prova.sessione, letterale.testo)
                     : !prova.sessione.cartelle.trovaFileStampa(letterale.testo).isEmpty(),
                 qUtf8Printable(letterale.luogo + u": "_s + letterale.testo));
    }
    QVERIFY(nominate > 0);
}

PROVA(TestSorgenti)
#include "test_sources.moc"
