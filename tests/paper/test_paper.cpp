/*
 * Fills every Word template and prints every report layout in the data folders, and fails where a
 * field stays unfilled, a text lacks room or a page leaves the common look. initTestCase fills one
 * sample register and makes two copies of each template, one with its fields marked and that one
 * saved again by LibreOffice. Each test then works on its own copy of the register. The letters
 * gather in m_lettere and become PDF together in cleanupTestCase.
 */
#include "paper/paper.h"

#include "platform/documents/libreoffice.h"
#include "prints/data/report_printing.h"
#include "support/test_main.h"

// A static inside the function is built at its first use, so objects in other files can add to it
// during start-up, whatever the order in which the files are initialised. A vector at namespace
// level might not exist yet.
std::vector<std::pair<QString, ProvaModello::Componi>> &ProvaModello::tutte()
{
    static std::vector<std::pair<QString, Componi>> tutte;
    return tutte;
}

std::vector<std::pair<QString, ProvaReport::Prepara>> &ProvaReport::tutte()
{
    static std::vector<std::pair<QString, Prepara>> tutte;
    return tutte;
}

namespace {

// Each file becomes a row of its own, so it fails alone and can be run by name.
void elenca(const QString &cartella, const QString &nomi)
{
    QTest::addColumn<QString>("file");
    for (const QFileInfo &file : QDir(Cartelle::di({}).dati + cartella).entryInfoList({nomi}))
        QTest::newRow(qPrintable(file.completeBaseName())) << file.filePath();
}

// Makes a copy of the template in which every empty field says its name; returns those texts.
QStringList segnaCampi(const QString &file, const QString &copia)
{
    DocumentoWord modello(file);
    QStringList segni;
    for (int campo = 0; campo < modello.campi().size(); ++campo) {
        // An empty field is one that holds only blanks; a result without any character is passed
        // over.
        if (const QString testo = modello.risultato(campo); !testo.isEmpty() && testo.trimmed().isEmpty()) {
            // The position, counted from 1, keeps fields of the same name apart: a third field
            // called Nome becomes ¿3:Nome?
            segni << u"¿%1:%2?"_s.arg(campo + 1).arg(modello.campi()[campo]);
            modello.imposta(campo, segni.last());
        }
    }
    modello.salva(copia);
    return segni;
}

QString testoDi(const std::vector<DocumentoWord> &documenti)
{
    QString testo;
    for (const DocumentoWord &documento : documenti)
        testo += documento.testo();
    return testo;
}

// Where the pages leave the look that LEGGIMI.txt gives them all, or lose a text.
QString stonature(const LayoutReport &layout, const DocumentoStampa &documento)
{
    QStringList trovate;
    QStringList testi;
    const double destra = documento.dimensioni().width() - layout.margini.right();
    for (int pagina = 0; pagina < documento.pagine(); ++pagina) {
        for (const Segno &segno : documento.segni(pagina)) {
            // A shortened text ends in an ellipsis, a whole one may run past the margin; 0.1 is
            // left for rounding. With a width of 210 and a right margin of 12 the limit is 198.1.
            if (segno.testo.endsWith(u'…') || segno.area.right() > destra + 0.1)
                trovate << u"no room for "_s + segno.testo;
            testi << segno.testo;
        }
    }
    // Of a label only the room is checked, as it carries no heading, day or page number.
    if (layout.formato.pageSize().id() != QPageSize::A4) // a label
        return trovate.join(u"; "_s);
    // The margins tell the kind of page: these belong to a list, which must also show day and page
    // number. The only others allowed are those below.
    const bool elenco = layout.margini == QMarginsF(12, 12, 12, 10);
    if (!elenco && layout.margini != QMarginsF(22, 20, 22, 20))
        trovate << u"margins of its own"_s;
    if (!testi.mid(0, 2).join(u' ').contains(u"Bologna", Qt::CaseInsensitive))
        trovate << u"does not begin with the office"_s;
    // Here a text must be equal as a whole, while the page number may be part of a longer one,
    // such as "Pagina 1 di 3".
    if (elenco && !testi.contains(u"Stampato il 16/03/2026"))
        trovate << u"no day"_s;
    if (elenco && testi.filter(u"Pagina 1 di "_s).isEmpty())
        trovate << u"no page number"_s;
    return trovate.join(u"; "_s);
}

} // namespace

class TestCarta : public QObject
{
    Q_OBJECT

private slots:
    void initTestCase();
    void modelli_data() { elenca(u"modelli"_s, u"*.docx"_s); }
    void modelli();
    void report_data() { elenca(u"stampe"_s, u"*.rpt"_s); }
    void report();
    void cleanupTestCase();

private:
    QString pagine(const QString &file, const QString &estensione) const;
    // With that copy of the template in the office's folder.
    std::vector<DocumentoWord> componi(const ProvaModello::Componi &componi, const QString &copia) const;

    const QString m_edizione = qEnvironmentVariable("EDIZIONE", u"TESSAVORNE"_s);
    // The tests copy its database by path, so it has to outlive them.
    std::unique_ptr<RegistroProva> m_campione;
    // Deleted with its contents at the end; pages outlast the run only where PAGINE is set.
    QTemporaryDir m_cartella;
    QHash<QString, QStringList> m_segni; // by template
    std::vector<LibreOffice::Conversione> m_lettere;
};

void TestCarta::initTestCase()
{
    m_campione = std::make_unique<RegistroProva>(m_edizione);
    m_campione->popola();
    // With empty arguments pagine() gives the folder and a slash, whose path is the folder itself.
    QDir().mkpath(QFileInfo(pagine({}, {})).path());

    // As an office that opens and saves every template.
    QDir(m_cartella.path()).mkdir(u"segnati"_s);
    QDir(m_cartella.path()).mkdir(u"salvati"_s);
    std::vector<LibreOffice::Conversione> copie;
    for (const QFileInfo &modello : QDir(Cartelle::di({}).dati + u"modelli"_s).entryInfoList({u"*.docx"_s})) {
        copie.push_back({m_cartella.filePath(u"segnati/"_s + modello.fileName()),
                         m_cartella.filePath(u"salvati/"_s + modello.fileName())});
        m_segni[modello.fileName()] = segnaCampi(modello.filePath(), copie.back().da);
    }
    // Comes after the loop, because it reads the marked copies written there.
    LibreOffice::converti(copie);
}

std::vector<DocumentoWord> TestCarta::componi(const ProvaModello::Componi &componi, const QString &copia) const
{
    RegistroProva prova(m_edizione, {}, m_campione->db.percorso());
    const QString nome = QFileInfo(copia).fileName();
    // Has to be in place before the letter is composed, or the marks would not reach it.
    QFile::copy(copia, prova.sessione.cartelle.stampe() + nome);
    // Without its last letter notis.docx becomes notis.doc, the name that the program and the
    // ProvaModello objects use.
    return componi(prova, nome.chopped(1));
}

QString TestCarta::pagine(const QString &file, const QString &estensione) const
{
    return qEnvironmentVariable("PAGINE", m_cartella.path()) + u'/' + QFileInfo(file).fileName() + estensione;
}

void TestCarta::modelli()
{
    QFETCH(QString, file);
    const QString nome = QFileInfo(file).fileName();
    // Without a matching name this is an empty function, which the next check catches before it is
    // called.
    const auto prova = perFile(ProvaModello::tutte(), nome.chopped(1));
    QVERIFY2(prova, "No ProvaModello says who fills it: see paper.h");
    const std::vector<DocumentoWord> documenti = componi(prova, m_cartella.filePath(u"segnati/"_s + nome));
    QVERIFY(!documenti.empty());
    // A template saved again by LibreOffice must give the same text. Both copies carry the marks,
    // so fields left unfilled are compared too.
    QCOMPARE(testoDi(componi(prova, m_cartella.filePath(u"salvati/"_s + nome))), testoDi(documenti));

    documenti.front().salva(pagine(file, {}));
    QStringList ignoti = m_segni[nome];
    // A mark is struck off as soon as one document lacks it. What remains was filled in none of
    // them; a field filled only in the second of two documents passes.
    for (const DocumentoWord &documento : documenti)
        ignoti.removeIf([testo = documento.testo()](const QString &segno) { return !testo.contains(segno); });
    QVERIFY2(ignoti.isEmpty(), qPrintable(u"Nobody fills "_s + ignoti.join(u' ')));

    // Nor are merge fields or variables left: whoever reads a template by himself forgets the letterhead.
    const Pacchetto scritto(pagine(file, {}));
    // Headers and footers are separate parts of the package, so the body alone would not do.
    for (const QString &parte : scritto.parti()) {
        const QByteArray xml = scritto.leggi(parte);
        QVERIFY2(!xml.contains("MERGEFIELD") && !xml.contains("DOCVARIABLE"), qPrintable(parte));
    }
    m_lettere.push_back({pagine(file, {}), pagine(file, u".pdf"_s)});
    // Of several documents the first is always kept, the last only for whoever asked for the
    // pages.
    if (documenti.size() > 1 && qEnvironmentVariableIsSet("PAGINE")) {
        documenti.back().salva(pagine(file, u".2.docx"_s));
        m_lettere.push_back({pagine(file, u".2.docx"_s), pagine(file, u".2.pdf"_s)});
    }
}

void TestCarta::report()
{
    QFETCH(QString, file);
    RegistroProva prova(m_edizione, {}, m_campione->db.percorso());
    // stonature() looks for Bologna at the top of the page, so the name set here must contain it.
    prova.sessione.collegio.nome = u"ORDINE DEI DOTTORI COMMERCIALISTI E DEGLI ESPERTI CONTABILI DI BOLOGNA"_s;
    const QString nome = QFileInfo(file).fileName();
    const auto prepara = perFile(ProvaReport::tutte(), nome);
    // A layout with a ProvaReport is opened bare and made ready by it; the others are opened as
    // lists.
    Report report = prepara ? Stampe::apriReport(prova.sessione, nome) : Stampe::apriElenco(prova.sessione, nome, u"C");
    if (prepara)
        prepara(prova, report);

    // A page without a row would leave most of the layout untried.
    QSet<QString> stampate;
    // Set after the preparation, which may replace the whole report, and before the pages are
    // composed, when it is called. A hook that the report already has is kept and goes first, or
    // its effect on the page would be lost.
    report.quandoStampa = [&stampate, sua = report.quandoStampa](SezioneInStampa &sezione) {
        if (sua)
            sua(sezione);
        stampate << sezione.nome;
    };
    const DocumentoStampa documento = report.componi(prova.db);
    // Saved before the checks, so that the page can be looked at when one of them fails.
    documento.salvaPdf(pagine(file, u".pdf"_s));
    QCOMPARE(stonature(report.layout(), documento), QString());
    const auto &dettagli = report.layout().dettagli;
    // One printed detail section is enough, and a layout that has none passes.
    QVERIFY2(dettagli.empty() || std::ranges::any_of(dettagli, [&](auto &una) { return stampate.contains(una.nome); }),
             "No row was printed: give it some with a ProvaReport, see paper.h");
}

// A word processor can read them all.
void TestCarta::cleanupTestCase()
{
    // One call converts all the letters; their files still exist, since the temporary folder goes
    // only with this object.
    LibreOffice::converti(m_lettere);
}

PROVA(TestCarta)
#include "test_paper.moc"
