#include "platform/values/error.h"
#include "platform/xml/xml_files.h"
#include "support/test_main.h"

class TestFileXml : public QObject
{
    Q_OBJECT

private slots:
    void convalida_data();
    void convalida();
    void trasforma();

private:
    QString scrivi(const QString &nome, const QByteArray &contenuto);

    QTemporaryDir m_cartella;
};

QString TestFileXml::scrivi(const QString &nome, const QByteArray &contenuto)
{
    QFile file(m_cartella.filePath(nome));
    return file.open(QIODevice::WriteOnly) && file.write(contenuto) == contenuto.size() ? file.fileName() : QString();
}

void TestFileXml::convalida_data()
{
    QTest::addColumn<QByteArray>("documento");
    QTest::addColumn<QString>("motivo"); // empty: valid
    QTest::newRow("valido") << QByteArray("<p:nr xmlns:p='urn:prova'>12</p:nr>") << QString();
    QTest::newRow("tipo errato") << QByteArray("<p:nr xmlns:p='urn:prova'>dodici</p:nr>") << u"dodici"_s;
    QTest::newRow("un avviso non è il motivo")
        << QByteArray("<p:nr xmlns:p='urn:prova' xmlns='Relativo'>dodici</p:nr>") << u"dodici"_s;
    QTest::newRow("altro spazio dei nomi") << QByteArray("<nr>12</nr>") << u"nr"_s;
    QTest::newRow("non chiuso") << QByteArray("<p:nr xmlns:p='urn:prova'>12</p:altro>") << u"altro"_s;
    QTest::newRow("troncato") << QByteArray("<p:nr xmlns:p='urn:prova'>12") << u"document"_s;
    QTest::newRow("vuoto") << QByteArray() << u"XML non valido"_s;

    // The document is read bit by bit: a fault counts wherever it stands.
    const QByteArray molti = QByteArray("<nr>1</nr>").repeated(20000);
    const auto elenco = [](const QByteArray &voci) { return "<p:elenco xmlns:p='urn:prova'>" + voci + "</p:elenco>"; };
    QTest::newRow("lungo") << QByteArray(elenco(molti + "<fine/>")) << QString();
    QTest::newRow("errore in testa") << QByteArray(elenco("<nr>uno</nr>" + molti + "<fine/>")) << u"uno"_s;
    QTest::newRow("errore in coda") << QByteArray(elenco(molti + "<nr>uno</nr><fine/>")) << u"uno"_s;
    QTest::newRow("manca l'ultimo") << QByteArray(elenco(molti)) << u"fine"_s;
    QTest::newRow("qualcosa dopo la fine") << QByteArray(elenco(molti + "<fine/>") + "<altro/>") << u"Extra"_s;
}

void TestFileXml::convalida()
{
    QFETCH(QByteArray, documento);
    QFETCH(QString, motivo);
    const QString schema =
        scrivi(u"prova.xsd"_s, "<xs:schema xmlns:xs='http://www.w3.org/2001/XMLSchema' targetNamespace='urn:prova'>"
                               "<xs:element name='nr' type='xs:int'/>"
                               "<xs:element name='elenco'><xs:complexType><xs:sequence>"
                               "<xs:element name='nr' type='xs:int' maxOccurs='unbounded'/><xs:element name='fine'/>"
                               "</xs:sequence></xs:complexType></xs:element></xs:schema>");
    try {
        FileXml::convalida(documento, schema);
        QVERIFY(motivo.isEmpty());
    } catch (const Errore &errore) {
        const QString testo = QString::fromUtf8(errore.what());
        QVERIFY2(testo.startsWith(u"XML non valido: "_s) && !motivo.isEmpty() && testo.contains(motivo), errore.what());
    }
}

void TestFileXml::trasforma()
{
    const QString documento = scrivi(u"dati.xml"_s, "<soci><socio>Niccolò</socio><socio>Anna</socio></soci>");
    const QString foglio =
        scrivi(u"foglio.xsl"_s, "<xsl:stylesheet version='1.0' xmlns:xsl='http://www.w3.org/1999/XSL/Transform'>"
                                "<xsl:output method='text' encoding='UTF-8'/><xsl:template match='/'>"
                                "<xsl:for-each select='soci/socio'>[<xsl:value-of select='.'/>]</xsl:for-each>"
                                "</xsl:template></xsl:stylesheet>");
    const QString risultato = m_cartella.filePath(u"soci.txt"_s);
    FileXml::trasforma(documento, foglio, risultato);
    QFile file(risultato);
    QVERIFY(file.open(QIODevice::ReadOnly));
    QCOMPARE(QString::fromUtf8(file.readAll()), u"[Niccolò][Anna]"_s);
    QVERIFY_THROWS_EXCEPTION(Errore, FileXml::trasforma(documento, documento, risultato));

    const QString curioso =
        scrivi(u"curioso.xsl"_s, "<xsl:stylesheet version='1.0' xmlns:xsl='http://www.w3.org/1999/XSL/Transform'>"
                                 "<xsl:template match='/'><xsl:copy-of select='document(\""
                                     + documento.toUtf8() + "\")'/></xsl:template></xsl:stylesheet>");
    QVERIFY_THROWS_EXCEPTION(Errore, FileXml::trasforma(documento, curioso, risultato));
}

PROVA(TestFileXml)
#include "test_xml_files.moc"
