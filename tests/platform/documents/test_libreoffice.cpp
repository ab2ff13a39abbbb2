#include "platform/documents/libreoffice.h"
#include "platform/documents/sample_documents.h"
#include "platform/values/error.h"
#include "platform/values/files.h"
#include "support/pdf_pages.h"
#include "support/print_server.h"
#include "support/test_main.h"

using namespace Campione;

class TestLibreOffice : public QObject
{
    Q_OBJECT

private slots:
    void moltiInPdfEIMancantiPerNome();
    void unDiscoPienoLasciaIlVecchio();
    void commentiNonNelPdf();
    void unVecchioModelloTieneISuoiCampi();
    void elencoSalvatoPiuVolte();
    void documentiUnitiRestanoCiascunoComEra();
    void nessunFoglioBiancoTraLeLettere();

private:
    static QString testoPdf(const QString &percorso)
    {
        QProcess lettura;
        lettura.start(u"pdftotext"_s, {u"-layout"_s, percorso, u"-"_s});
        lettura.waitForFinished();
        return QString::fromUtf8(lettura.readAllStandardOutput());
    }
    QTemporaryDir m_cartella;
};

void TestLibreOffice::moltiInPdfEIMancantiPerNome()
{
    // Two of the same name in different folders, and one that is no document.
    QDir(m_cartella.path()).mkdir(u"altra"_s);
    const QString primo = salva(m_cartella, u"lettera.docx"_s, paragrafo(testo("Prima lettera")));
    const QString secondo = salva(m_cartella, u"altra/lettera.docx"_s, paragrafo(testo("Seconda lettera")));
    const QString manca = m_cartella.filePath(u"manca.docx"_s);
    try {
        LibreOffice::converti({{primo, m_cartella.filePath(u"1.pdf"_s)},
                               {manca, m_cartella.filePath(u"manca.pdf"_s)},
                               {secondo, m_cartella.filePath(u"2.pdf"_s)}});
        QFAIL("the missing file was not reported");
    } catch (const Errore &errore) {
        const QString detto = QString::fromUtf8(errore.what());
        QVERIFY2(detto.contains(u"manca.pdf"_s) && !detto.contains(u"1.pdf"_s) && !detto.contains(u"2.pdf"_s),
                 errore.what());
    }
    QVERIFY(testoPdf(m_cartella.filePath(u"1.pdf"_s)).contains(u"Prima lettera"_s));
    QVERIFY(testoPdf(m_cartella.filePath(u"2.pdf"_s)).contains(u"Seconda lettera"_s));
}

// What it does then, in its own words: it leaves the half that has fitted, and ends as if all had gone well.
void TestLibreOffice::unDiscoPienoLasciaIlVecchio()
{
    const QTemporaryDir programmi;
    const QString finto = programmi.filePath(u"soffice"_s);
    scriviFile(finto, R"(#!/bin/sh
while [ "$1" != --outdir ]; do shift; done
mkdir "$2" && echo half > "$2/0.xls" && echo whole > "$2/1.xls"
echo "Error: Please verify input parameters... (SfxBaseModel::impl_store <file://$2/0.xls> failed: 0x11b" >&2
)");
    QFile::setPermissions(finto, QFile::ReadOwner | QFile::ExeOwner);
    const auto ripristina = qScopeGuard([solito = qgetenv("PATH")] { qputenv("PATH", solito); });
    qputenv("PATH", QFile::encodeName(programmi.path()) + ':' + qgetenv("PATH"));
    const QString primo = m_cartella.filePath(u"primo.xls"_s);
    const QString secondo = m_cartella.filePath(u"secondo.xls"_s);
    scriviFile(primo, "vecchio");
    QVERIFY_THROWS_EXCEPTION(LibreOffice::NonConvertiti, LibreOffice::converti({{finto, primo}, {finto, secondo}}));
    QCOMPARE(leggiFile(primo), "vecchio");
    QCOMPARE(leggiFile(secondo), "whole\n");
}

// What colleagues have noted beside a template is not for those who get the letter.
void TestLibreOffice::commentiNonNelPdf()
{
    const QString lettera = m_cartella.filePath(u"lettera.fodt"_s);
    const QString pdf = m_cartella.filePath(u"lettera.pdf"_s);
    scriviFile(
        lettera,
        R"(<?xml version="1.0"?><office:document xmlns:office="urn:oasis:names:tc:opendocument:xmlns:office:1.0" )"
        R"(xmlns:text="urn:oasis:names:tc:opendocument:xmlns:text:1.0" office:version="1.2" )"
        R"(office:mimetype="application/vnd.oasis.opendocument.text"><office:body><office:text><text:p>Gentile)"
        R"(<office:annotation><text:p>gli costa caro</text:p></office:annotation></text:p></office:text>)"
        R"(</office:body></office:document>)");
    LibreOffice::converti(lettera, pdf);
    QVERIFY(testoPdf(pdf).contains(u"Gentile"_s));
    QVERIFY(!leggiFile(pdf).contains("/Popup"));
}

void TestLibreOffice::unVecchioModelloTieneISuoiCampi()
{
    const QString nuovo =
        salva(m_cartella, u"modello.docx"_s, paragrafo(testo("Gentile ") + campo("Nome") + campo("cogno")));
    const QString vecchio = m_cartella.filePath(u"modello.doc"_s);
    const QString convertito = m_cartella.filePath(u"modello.doc.docx"_s);
    LibreOffice::converti(nuovo, vecchio);
    LibreOffice::converti(vecchio, convertito);
    DocumentoWord lettera(convertito);
    QCOMPARE(lettera.campi(), (QStringList{u"Nome"_s, u"cogno"_s}));
    lettera.imposta(0, u"Anna "_s);
    lettera.imposta(1, u"Rossi"_s);
    QCOMPARE(lettera.testo(), u"Gentile Anna Rossi\n"_s);
}

// As Word makes them: LibreOffice drops the name of a list and of a check box, and moves the bookmark around them. At
// the end of a paragraph it loses that as well.
void TestLibreOffice::elencoSalvatoPiuVolte()
{
    const auto campo = [](const QByteArray &nome, const QByteArray &tipo, const QByteArray &dati) {
        const auto marca = [](const QByteArray &quale, const QByteArray &dentro = {}) {
            return "<w:r><w:fldChar w:fldCharType=\"" + quale + "\">" + dentro + "</w:fldChar></w:r>";
        };
        return "<w:bookmarkStart w:id=\"" + QByteArray::number(nome.size()) + "\" w:name=\"" + nome + "\"/>"
               + marca("begin", "<w:ffData><w:name w:val=\"" + nome + "\"/><w:enabled/>" + dati + "</w:ffData>")
               + "<w:r><w:instrText>" + tipo + "</w:instrText></w:r>" + marca("separate") + marca("end")
               + "<w:bookmarkEnd w:id=\"" + QByteArray::number(nome.size()) + "\"/>";
    };
    QString file =
        salva(m_cartella, u"0.docx"_s,
              paragrafo(campo("sede", "FORMDROPDOWN",
                              "<w:ddList><w:listEntry w:val=\"Uno\"/><w:listEntry w:val=\"Due\"/></w:ddList>")
                        + testo(" ") + campo("urgente", "FORMCHECKBOX", "<w:checkBox><w:sizeAuto/></w:checkBox>")
                        + testo(".")));
    for (int volta = 1; volta <= 3; ++volta) {
        const QString salvato = m_cartella.filePath(u"%1.docx"_s.arg(volta));
        LibreOffice::converti(std::exchange(file, salvato), salvato);
        QCOMPARE(DocumentoWord(salvato).campi(), (QStringList{u"sede"_s, u"urgente"_s}));
    }
}

void TestLibreOffice::documentiUnitiRestanoCiascunoComEra()
{
    const QByteArray numerato = "<w:numPr><w:ilvl w:val=\"0\"/><w:numId w:val=\"1\"/></w:numPr>";
    const auto lettera = [&](const QString &nome, const QByteArray &intestazione) {
        return DocumentoWord(salva(m_cartella, nome,
                                   paragrafo(testo("punto"), numerato) + paragrafo(testo("punto"), numerato),
                                   intestazione.isEmpty() ? QByteArray() : paragrafo(testo(intestazione))));
    };
    DocumentoWord insieme = lettera(u"a.docx"_s, "Testata A");
    insieme.accoda(lettera(u"b.docx"_s, {})); // without a heading: A's must not run on
    insieme.accoda(lettera(u"c.docx"_s, "Testata C"));
    insieme.salva(m_cartella.filePath(u"insieme.docx"_s));
    LibreOffice::converti(m_cartella.filePath(u"insieme.docx"_s), m_cartella.filePath(u"insieme.pdf"_s));
    const QStringList pagine = testoPdf(m_cartella.filePath(u"insieme.pdf"_s)).split(u'\f', Qt::SkipEmptyParts);
    QCOMPARE(pagine.size(), 3);
    QVERIFY(pagine[0].contains(u"Testata A"_s));
    QVERIFY(!pagine[1].contains(u"Testata"_s));
    QVERIFY(pagine[2].contains(u"Testata C"_s));
    for (const QString &pagina : pagine) // every list begins at 1
        QVERIFY2(pagina.contains(u"1. "_s) && pagina.contains(u"2. "_s) && !pagina.contains(u"3. "_s),
                 qPrintable(pagina));
}

void TestLibreOffice::nessunFoglioBiancoTraLeLettere()
{
    const auto treLettere = [&](const QString &nome, const QByteArray &testata) {
        const DocumentoWord lettera(salva(m_cartella, nome, paragrafo(testo("Gentile")), paragrafo(testata)));
        DocumentoWord insieme = lettera;
        insieme.accoda(lettera);
        insieme.accoda(lettera);
        insieme.salva(m_cartella.filePath(u"tre-"_s + nome));
        return m_cartella.filePath(u"tre-"_s + nome);
    };
    // The user prints these himself, with his own options: nothing in them may call for a blank sheet.
    const QString intestate = treLettere(u"intestate.docx"_s, testo("Ordine"));
    QVERIFY(!Pacchetto(intestate).leggi(u"word/document.xml"_s).contains("w:start="));

    ServerStampa server({u"Ufficio"_s});
    const QByteArray numero = "<w:fldSimple w:instr=\"PAGE\">" + testo("9") + "</w:fldSimple>";
    const QString numerate = treLettere(u"numerate.docx"_s, numero);
    LibreOffice::converti(numerate, numerate + u".pdf"_s);
    QCOMPARE(pagineDelPdf(leggiFile(numerate + u".pdf"_s)).size(), 3U);
    LibreOffice::stampa({numerate}, u"Ufficio"_s);
    const auto lavori = server.lavori();
    QCOMPARE(lavori.size(), 1U);
    const std::vector<PaginaPdf> pagine = pagineDelPdf(lavori[0].pdf);
    QCOMPARE(pagine.size(), 3U);
    for (const PaginaPdf &pagina : pagine)
        QVERIFY(!pagina.dove(u"1").isEmpty());
}

PROVA(TestLibreOffice)
#include "test_libreoffice.moc"
