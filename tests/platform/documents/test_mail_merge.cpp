#include "platform/documents/mail_merge.h"
#include "platform/documents/sample_documents.h"
#include "platform/values/error.h"
#include "support/test_main.h"

using namespace Campione;

class TestStampaUnione : public QObject
{
    Q_OBJECT

private slots:
    void campiECondizioni_data();
    void campiECondizioni();
    void indirizzoSenzaRigheVuote();
    void soloIBraniUgualiSiUniscono();
    void lettereCatalogoEtichette();
    void ogniLetteraHaLaSuaTestata();

private:
    QTemporaryDir m_cartella;
};

void TestStampaUnione::campiECondizioni_data()
{
    QTest::addColumn<QByteArray>("corpo");
    QTest::addColumn<QString>("testo");
    QTest::newRow("complesso") << campoUnione("MERGEFIELD Cognome \\* MERGEFORMAT") << u"D'Arco \"Bis\""_s;
    QTest::newRow("semplice") << QByteArray("<w:fldSimple w:instr=\" MERGEFIELD &quot;Ravi/Elenco&quot; \">"
                                            + testo("x") + "</w:fldSimple>")
                              << u"Ravi"_s;
    QTest::newRow("altro nome") << campoUnione("MERGEFIELD ravi_elenco \\* Upper") << u"RAVI"_s;
    QTest::newRow("testo prima") << campoUnione("MERGEFIELD Cognome \\b \"Sig. \"") << u"Sig. D'Arco \"Bis\""_s;
    QTest::newRow("vuoto senza testo prima") << campoUnione("MERGEFIELD Presso \\b \"c/o \"") + testo("-") << u"-"_s;

    // { IF { MERGEFIELD Sesso } = "M" "Egregio" "Gentile" }
    const auto condizione = [](const QByteArray &prima, const QByteArray &campo, const QByteArray &dopo) {
        const QByteArray codice = "<w:r><w:instrText xml:space=\"preserve\">";
        return "<w:r><w:fldChar w:fldCharType=\"begin\"/></w:r>" + codice + " IF " + prima + "</w:instrText></w:r>"
               + campoUnione("MERGEFIELD " + campo) + codice + dopo
               + "</w:instrText></w:r><w:r><w:fldChar w:fldCharType=\"separate\"/></w:r>" + testo("Egregio")
               + "<w:r><w:fldChar w:fldCharType=\"end\"/></w:r>";
    };
    QTest::newRow("condizione") << condizione("", "Sesso", " = \"M\" \"Egregio\" \"Gentile\"") << u"Gentile"_s;
    QTest::newRow("condizione citata") << condizione("\"", "Sesso", "\" = \"F\" \"Gentile\" \"Egregio\"")
                                       << u"Gentile"_s;
    QTest::newRow("di un valore vuoto") << condizione("", "Presso", " = \"\" \"solo\" \"presso\"") << u"solo"_s;
    QTest::newRow("di più parole") << condizione("", "Cognome", " &lt;&gt; \"\" \"pieno\" \"vuoto\"") << u"pieno"_s;
}

void TestStampaUnione::campiECondizioni()
{
    QFETCH(QByteArray, corpo);
    QFETCH(QString, testo);
    const DocumentoWord modello(salva(m_cartella, u"a.docx"_s, paragrafo(corpo)));
    const StampaUnione unione(modello, {u"Cognome"_s, u"Ravi/Elenco"_s, u"Presso"_s, u"Sesso"_s});
    const DocumentoWord lettera = unione.lettera({u"D'Arco \"Bis\""_s, u"Ravi"_s, {}, u"F"_s});
    QCOMPARE(lettera.testo(), testo + u'\n');
}

void TestStampaUnione::indirizzoSenzaRigheVuote()
{
    const DocumentoWord modello(salva(m_cartella, u"a.docx"_s,
                                      paragrafo(campoUnione("MERGEFIELD Nome"))
                                          + paragrafo(campoUnione("MERGEFIELD Presso")) + paragrafo({})
                                          + paragrafo(campoUnione("MERGEFIELD Via"))));
    const StampaUnione unione(modello, {u"Nome"_s, u"Presso"_s, u"Via"_s});
    QCOMPARE(unione.lettera({u"Anna"_s, {}, u"Via Po"_s}).testo(), u"Anna\n\nVia Po\n"_s);
    QCOMPARE(unione.lettera({u"Anna"_s, u"c/o Bo"_s, u"Via Po"_s}).testo(), u"Anna\nc/o Bo\n\nVia Po\n"_s);
    const StampaUnione incompleta(modello, {u"Nome"_s});
    QVERIFY_THROWS_EXCEPTION(Errore, incompleta.lettera({u"Anna"_s}));
}

void TestStampaUnione::soloIBraniUgualiSiUniscono()
{
    const auto brano = [](const QByteArray &corpo, const QByteArray &parola, const QByteArray &prima = {}) {
        return QByteArray("<w:r><w:rPr><w:sz w:val=\"" + corpo + "\"/></w:rPr>" + prima + "<w:t xml:space=\"preserve\">"
                          + parola + "</w:t></w:r>");
    };
    const DocumentoWord modello(
        salva(m_cartella, u"a.docx"_s,
              paragrafo(brano("20", "a ") + brano("20", "b") + brano("30", "c") + brano("30", "d", "<w:tab/>"))));
    const DocumentoWord lettera = StampaUnione(modello, {u"N"_s}).lettera({u"uno"_s});
    QCOMPARE(lettera.testo(), u"a bc\td\n"_s);
    lettera.salva(m_cartella.filePath(u"b.docx"_s));
    QCOMPARE(Pacchetto(m_cartella.filePath(u"b.docx"_s)).leggi(u"word/document.xml"_s).count("<w:r>"), 3);
}

void TestStampaUnione::lettereCatalogoEtichette()
{
    const std::vector<QStringList> righe{{u"uno"_s}, {u"due"_s}, {u"tre"_s}};
    const auto pagine = [this](const DocumentoWord &insieme) {
        insieme.salva(m_cartella.filePath(u"b.docx"_s));
        return Pacchetto(m_cartella.filePath(u"b.docx"_s)).leggi(u"word/document.xml"_s).count("<w:sectPr");
    };
    const StampaUnione lettere(DocumentoWord(salva(m_cartella, u"a.docx"_s, paragrafo(campoUnione("MERGEFIELD N")))),
                               {u"N"_s});
    const DocumentoWord insieme = lettere.unisci(righe);
    QCOMPARE(insieme.testo(), u"uno\ndue\ntre\n"_s);
    QCOMPARE(pagine(insieme), 3);
    const DocumentoWord catalogo = lettere.unisci(righe, DocumentoWord::DiSeguito);
    QCOMPARE(catalogo.testo(), u"uno\ndue\ntre\n"_s);
    QCOMPARE(pagine(catalogo), 1);

    const StampaUnione etichette(
        DocumentoWord(salva(m_cartella, u"e.docx"_s,
                            paragrafo(campoUnione("MERGEFIELD N") + testo("|") + campoUnione("NEXT")
                                      + campoUnione("MERGEFIELD N") + testo("|")))),
        {u"N"_s});
    const DocumentoWord fogli = etichette.unisci(righe);
    QCOMPARE(fogli.testo(), u"uno|due|\ntre||\n"_s);
    QCOMPARE(pagine(fogli), 2);
}

void TestStampaUnione::ogniLetteraHaLaSuaTestata()
{
    const DocumentoWord modello(
        salva(m_cartella, u"a.docx"_s, paragrafo(campoUnione("MERGEFIELD N")), paragrafo(campoUnione("MERGEFIELD N"))));
    StampaUnione(modello, {u"N"_s})
        .unisci(std::vector<QStringList>{{u"uno"_s}, {u"due"_s}})
        .salva(m_cartella.filePath(u"b.docx"_s));
    const Pacchetto pacchetto(m_cartella.filePath(u"b.docx"_s));
    QVERIFY(pacchetto.leggi(u"word/header.xml"_s).contains(">uno<"));
    QVERIFY(pacchetto.leggi(u"word/2_header.xml"_s).contains(">due<"));
}

PROVA(TestStampaUnione)
#include "test_mail_merge.moc"
