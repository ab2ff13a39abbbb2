#pragma once

// Checking and transforming the XML files that are sent to others. Nothing is fetched from the net.
namespace FileXml {

// Throws "XML non valido: " with the reason when the document does not follow the schema.
void convalida(const QByteArray &documento, const QString &schema);
// Applies a style sheet and writes the result.
void trasforma(const QString &documento, const QString &foglioDiStile, const QString &risultato);

} // namespace FileXml
