#include "platform/documents/sample_documents.h"

namespace {

const QByteArray spazi = " xmlns:w=\"http://schemas.openxmlformats.org/wordprocessingml/2006/main\""
                         " xmlns:r=\"http://schemas.openxmlformats.org/officeDocument/2006/relationships\"";
const QByteArray relazioni = "http://schemas.openxmlformats.org/officeDocument/2006/relationships/";
const QByteArray tipo = "application/vnd.openxmlformats-officedocument.wordprocessingml.";

} // namespace

QByteArray Campione::testo(const QByteArray &testo)
{
    return "<w:r><w:t xml:space=\"preserve\">" + testo + "</w:t></w:r>";
}

QByteArray Campione::campo(const QByteArray &nome, const QByteArray &testo)
{
    return "<w:r><w:fldChar w:fldCharType=\"begin\"><w:ffData><w:name w:val=\"" + nome
           + "\"/><w:enabled/><w:calcOnExit w:val=\"0\"/><w:textInput/></w:ffData></w:fldChar></w:r>"
             "<w:r><w:instrText xml:space=\"preserve\"> FORMTEXT </w:instrText></w:r>"
             "<w:r><w:fldChar w:fldCharType=\"separate\"/></w:r><w:r><w:rPr><w:b/></w:rPr><w:t xml:space=\"preserve\">"
           + testo + "</w:t></w:r><w:r><w:fldChar w:fldCharType=\"end\"/></w:r>";
}

QByteArray Campione::campoUnione(const QByteArray &istruzione, const QByteArray &testo)
{
    return "<w:r><w:fldChar w:fldCharType=\"begin\"/><w:instrText xml:space=\"preserve\"> " + istruzione
           + " </w:instrText><w:fldChar w:fldCharType=\"separate\"/></w:r><w:r><w:t>" + testo
           + "</w:t></w:r><w:r><w:fldChar w:fldCharType=\"end\"/></w:r>";
}

QByteArray Campione::paragrafo(const QByteArray &contenuto, const QByteArray &forma)
{
    return "<w:p>" + (forma.isEmpty() ? QByteArray() : "<w:pPr>" + forma + "</w:pPr>") + contenuto + "</w:p>";
}

QString Campione::salva(const QTemporaryDir &cartella, const QString &nome, const QByteArray &corpo,
                        const QByteArray &testata)
{
    const QByteArray riferimento =
        testata.isEmpty() ? QByteArray() : "<w:headerReference w:type=\"default\" r:id=\"header\"/>";
    const struct
    {
        QByteArray nome;
        QByteArray tipo;
        QByteArray radice;
        QByteArray contenuto;
    } parti[]{
        {"document", "document.main", "document",
         "<w:body>" + corpo + "<w:sectPr>" + riferimento
             + "<w:pgSz w:w=\"11906\" w:h=\"16838\"/><w:pgMar w:top=\"1134\" w:right=\"1134\" w:bottom=\"1134\" "
               "w:left=\"1134\" w:header=\"567\" w:footer=\"567\" w:gutter=\"0\"/></w:sectPr></w:body>"},
        {"styles", "styles", "styles",
         "<w:style w:type=\"paragraph\" w:default=\"1\" w:styleId=\"Normal\"><w:name w:val=\"Normal\"/></w:style>"},
        {"settings", "settings", "settings", "<w:zoom w:percent=\"100\"/><w:defaultTabStop w:val=\"708\"/>"},
        {"header", "header", "hdr", testata.isEmpty() ? paragrafo({}) : testata},
        {"numbering", "numbering", "numbering",
         "<w:abstractNum w:abstractNumId=\"0\"><w:lvl w:ilvl=\"0\"><w:start w:val=\"1\"/><w:numFmt w:val=\"decimal\"/>"
         "<w:lvlText w:val=\"%1.\"/></w:lvl></w:abstractNum><w:num w:numId=\"1\"><w:abstractNumId "
         "w:val=\"0\"/></w:num>"}};

    Pacchetto pacchetto;
    QByteArray elenco = "<Types xmlns=\"http://schemas.openxmlformats.org/package/2006/content-types\">"
                        "<Default Extension=\"rels\" "
                        "ContentType=\"application/vnd.openxmlformats-package.relationships+xml\"/>";
    QByteArray legami = "<Relationships xmlns=\"http://schemas.openxmlformats.org/package/2006/relationships\">";
    const QByteArray primo = legami + "<Relationship Id=\"a\" Type=\"" + relazioni
                             + "officeDocument\" Target=\"word/document.xml\"/></Relationships>";
    for (const auto &parte : parti) {
        pacchetto.scrivi(u"word/%1.xml"_s.arg(QString::fromLatin1(parte.nome)),
                         "<w:" + parte.radice + spazi + '>' + parte.contenuto + "</w:" + parte.radice + '>');
        elenco += "<Override PartName=\"/word/" + parte.nome + ".xml\" ContentType=\"" + tipo + parte.tipo + "+xml\"/>";
        if (parte.nome != "document") {
            legami += "<Relationship Id=\"" + parte.nome + "\" Type=\"" + relazioni + parte.nome + "\" Target=\""
                      + parte.nome + ".xml\"/>";
        }
    }
    pacchetto.scrivi(u"[Content_Types].xml"_s, elenco + "</Types>");
    pacchetto.scrivi(u"_rels/.rels"_s, primo);
    pacchetto.scrivi(u"word/_rels/document.xml.rels"_s, legami + "</Relationships>");
    const QString percorso = cartella.filePath(nome);
    pacchetto.salva(percorso);
    return percorso;
}
