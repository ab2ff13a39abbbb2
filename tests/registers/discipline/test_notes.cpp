/*
 * Checks the reading and writing of RTF notes and the window that edits them. A helper turns a
 * document into plain text that spells out alignment, bullets, font, size, colour and style, so
 * that formatting can be compared as a string. The same sample is read directly, after being
 * rewritten, and after a pass through LibreOffice; cut short at every length, it must be reported
 * as damaged. The window tests then follow a note from editing to storage, including a damaged
 * note that may be replaced only after consent.
 */
#include "platform/documents/libreoffice.h"
#include "platform/values/files.h"
#include "registers/discipline/notes/rich_text.h"
#include "registers/discipline/notes/rtf.h"
#include "support/driver.h"
#include "support/test_main.h"
#include "support/test_register.h"

#include <QTextBlock>
#include <QTextEdit>

namespace {

// Sizes are in half points, so fs28 means 14. A question mark after a Unicode escape is the
// substitute for readers that cannot show the character and must be skipped, as must the bullet
// text in pntext. The third paragraph has no pard of its own and so stays in the list.
const QString esempio = uR"({\rtf1\ansi\deff0{\fonttbl{\f0\fswiss Liberation Sans;}{\f1 Liberation Mono;}})"
                        R"({\colortbl;\red200\green0\blue0;}\pard\qc\fs28\b Attivit\'e0 \{1\}\b0\par)"
                        R"(\pard{\pntext\'b7\tab}{\*\pn\pnlvlblt{\pntxtb\'b7}}\fs20{\f1\cf1\i \u321?ukasz \'80}\par)"
                        R"( {\ul due}\par\pard\qr fine\par})"_s;
const QString comeAppare = u"centro [Liberation Sans 14 #000000 G]Attività {1}\n"
                           "• [Liberation Mono 10 #c80000 I]Łukasz €\n"
                           "• [Liberation Sans 10 #000000 S]due\n"
                           "destra [Liberation Sans 10 #000000 ]fine\n"_s;

QString descritto(const QString &rtf)
{
    QTextDocument documento;
    // The prefix makes every comparison fail if the reader did not reach a proper end, even when
    // the text itself came out right.
    QString testo = Rtf::leggi(rtf, documento) == Rtf::Lettura::Intera ? QString() : u"non intero "_s;
    for (QTextBlock blocco = documento.begin(); blocco.isValid(); blocco = blocco.next()) {
        const Qt::Alignment verso = blocco.blockFormat().alignment();
        testo += verso & Qt::AlignHCenter ? u"centro "_s : verso & Qt::AlignRight ? u"destra "_s : QString();
        testo += blocco.textList() ? u"• "_s : QString();
        // A fragment is a run of text in one format, so a needless split or a lost change of
        // format alters the string.
        for (auto brano = blocco.begin(); !brano.atEnd(); ++brano) {
            const QTextCharFormat formato = brano.fragment().charFormat();
            const QFont carattere = formato.font();
            // left takes a bool as length 1 or 0, which keeps or drops each style letter.
            testo += u"[%1 %2 %3 %4]"_s.arg(carattere.family(), QString::number(carattere.pointSize()),
                                            formato.foreground().color().name(),
                                            u"G"_s.left(carattere.bold()) + u"I"_s.left(carattere.italic())
                                                + u"S"_s.left(carattere.underline()))
                     + brano.fragment().text();
        }
        testo += u'\n';
    }
    return testo;
}

struct ConNota : RegistroProva
{
    // The address of the note is built after the base class, because it needs the register in
    // order to add its member.
    const TestoRicco dove{u"C"_s, iscritto(u"ROSSI"_s, u"ANNA"_s), u"SchedaDisciplinare"_s, Area::Albo,
                          u"Disciplinare.rtf"_s};
};

} // namespace

class TestNote : public QObject
{
    Q_OBJECT

private slots:
    void andataERitorno();
    void troncatoOvunque();
    void scritturaEFormato();
    void danneggiatoNonSiSovrascrive();
};

void TestNote::andataERitorno()
{
    QCOMPARE(descritto(esempio), comeAppare);
    QTextDocument documento;
    Rtf::leggi(esempio, documento);
    const QString nostro = Rtf::scrivi(documento);
    QCOMPARE(descritto(nostro), comeAppare);

    const QTemporaryDir cartella;
    // Latin-1 cannot hold Ł or €, so the comparison below succeeds only if the writer escaped
    // them.
    scriviFile(cartella.filePath(u"nostro.rtf"_s), nostro.toLatin1());
    // The detour through docx makes LibreOffice write the RTF anew in its own way, so the reader
    // faces markup that is not ours.
    LibreOffice::converti(cartella.filePath(u"nostro.rtf"_s), cartella.filePath(u"mezzo.docx"_s));
    LibreOffice::converti(cartella.filePath(u"mezzo.docx"_s), cartella.filePath(u"suo.rtf"_s));
    QCOMPARE(descritto(QString::fromLatin1(leggiFile(cartella.filePath(u"suo.rtf"_s)))), comeAppare);
}

void TestNote::troncatoOvunque()
{
    // Text after the closing brace, binary lengths that are huge, negative or beyond the end, and
    // groups nested a hundred thousand deep, which would exhaust the stack of a reader that
    // recurses per group.
    QStringList guasti{u"{\\rtf1 a}}b"_s, u"{\\rtf1\\bin99999999999 \\bin-5 \\bin500 }"_s,
                       u"{\\rtf1"_s + QString(100000, u'{')};
    // Starts at 5, the length of the opening brace and the rtf word, and stops one character short
    // of the whole sample.
    for (qsizetype quanto = 5; quanto < esempio.size(); ++quanto)
        guasti << esempio.left(quanto);
    for (const QString &guasto : guasti) {
        QTextDocument documento;
        QVERIFY2(Rtf::leggi(guasto, documento) == Rtf::Lettura::Danneggiata, qPrintable(guasto.left(400)));
    }
}

void TestNote::scritturaEFormato()
{
    ConNota prova;
    Pilota finestra(prova.sessione, u"frmRTF", {.dati = prova.dove});
    auto *testo = finestra.trova<QTextEdit>(u"rtfTesto");
    QVERIFY(testo->toPlainText().contains(u"Attività istruttoria"));
    finestra.premi(u"chkStile0");
    // Typed in the changed style, so the whole selection is now mixed: the box shows the
    // in-between state and the size list stays empty.
    testo->insertPlainText(u"in chiaro"_s);
    testo->selectAll();
    QCOMPARE(finestra.trova<QCheckBox>(u"chkStile0")->checkState(), Qt::PartiallyChecked);
    QCOMPARE(finestra.testo(u"cmbSize"), QString());

    testo->clear();
    testo->insertPlainText(u"perché"_s);
    testo->selectAll();
    finestra.scegli(u"cmbSize", u"18");
    finestra.premi(u"mnuStile1");
    finestra.premi(u"chkStile3");
    // The colour is queued before the press, because the answer is needed while the button is
    // still being handled.
    prova.dialogo.scrivi(u"#336699"_s);
    finestra.premi(u"cmdColore");
    finestra.tasto(Qt::Key_A, Qt::ControlModifier);
    finestra.premi(u"mnuSalva");
    const QString salvato = descritto(prova.dove.leggi(prova.db).value());
    // Bold may be present or not; everything else must match exactly.
    QVERIFY2(salvato.contains(QRegularExpression(u"^centro • \\[Arial 18 #336699 G?I\\]perché\n$"_s)),
             qPrintable(salvato));
    finestra.premi(u"cmdStampa");
    QCOMPARE(prova.dialogo.stampati().size(), 1u);

    // textCursor returns a copy, but removing its selection still edits the document and leaves it
    // empty.
    testo->textCursor().removeSelectedText();
    prova.dialogo.rispondi(Risposta::Si);
    finestra.chiudi();
    // An emptied note is not kept as an empty text: nothing is stored any more, and the caller is
    // told so.
    QVERIFY(!prova.dove.leggi(prova.db) && finestra.esito().dati.come<EsitoTestoRicco>().TextIsNull);
}

void TestNote::danneggiatoNonSiSovrascrive()
{
    ConNota prova;
    // Cutting off the last twelve characters loses the closing brace and makes the note damaged.
    const QString guasto = esempio.chopped(12);
    prova.dove.scrivi(prova.db, guasto);
    Pilota finestra(prova.sessione, u"frmRTF", {.dati = prova.dove});
    QVERIFY(prova.dialogo.detti().value(0).contains(u"danneggiato"));
    // Refusing keeps the window open and the stored text exactly as it was.
    prova.dialogo.rispondi(Risposta::No);
    finestra.premi(u"cmdSalva");
    QVERIFY(finestra.aperta());
    QCOMPARE(prova.dove.leggi(prova.db).value(), guasto);
    // After consent the part that could be read is written out as a complete document.
    prova.dialogo.rispondi(Risposta::Si);
    finestra.premi(u"cmdSalva");
    QVERIFY(descritto(prova.dove.leggi(prova.db).value()).startsWith(u"centro"));
}

PROVA(TestNote)
#include "test_notes.moc"
