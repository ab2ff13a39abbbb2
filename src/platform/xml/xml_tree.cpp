/*
 * Writes a tree of elements as an XML document by recursion, each element with its attributes,
 * then its text, then its children.
 */
#include "platform/xml/xml_tree.h"

#include <QXmlStreamWriter>

namespace {

void scrivi(QXmlStreamWriter &xml, const NodoXml &nodo)
{
    // Of the control characters below the blank, XML 1.0 allows tab, line feed and carriage
    // return; the pattern spares these three.
    static const QRegularExpression vietati(uR"([\x00-\x08\x0B\x0C\x0E-\x1F])"_s);
    xml.writeStartElement(QString::fromLatin1(nodo.nome));
    // Attributes must come before text and children, as the writer takes them only straight after
    // the start element.
    for (const auto &[nome, valore] : nodo.attributi.asKeyValueRange())
        xml.writeAttribute(nome, valore);
    if (!nodo.testo.isEmpty())
        xml.writeCharacters(QString(nodo.testo).remove(vietati));
    for (const NodoXml &figlio : nodo.figli)
        scrivi(xml, figlio);
    xml.writeEndElement();
}

} // namespace

NodoXml NodoXml::con(const QByteArray &nome, std::vector<NodoXml> figli, const std::vector<NodoXml> &altri)
{
    figli.insert(figli.end(), altri.begin(), altri.end());
    return {nome, {}, std::move(figli)};
}

QByteArray NodoXml::documento(bool conRientri) const
{
    QByteArray file;
    QXmlStreamWriter xml(&file);
    xml.setAutoFormatting(conRientri);
    xml.writeStartDocument();
    scrivi(xml, *this);
    xml.writeEndDocument();
    return file;
}
