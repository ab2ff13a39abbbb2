/*
 * Writes a small OpenDocument database file beside a spreadsheet and returns the query that reads
 * one sheet through it. The file holds no data, only the spreadsheet's address.
 */
#include "platform/documents/data_source.h"

#include "platform/documents/package.h"

namespace {

const QByteArray tipo = "application/vnd.oasis.opendocument.base";

const QString elenco = uR"(<m:manifest xmlns:m="urn:oasis:names:tc:opendocument:xmlns:manifest:1.0" m:version="1.2">)"
                       R"(<m:file-entry m:full-path="/" m:version="1.2" m:media-type="%1"/>)"
                       R"(<m:file-entry m:full-path="content.xml" m:media-type="text/xml"/></m:manifest>)"_s;

// The lone % is a pattern that admits all tables; arg leaves it alone because no digit follows.
const QString contenuto =
    uR"(<office:document-content xmlns:office="urn:oasis:names:tc:opendocument:xmlns:office:1.0" )"
    R"(xmlns:db="urn:oasis:names:tc:opendocument:xmlns:database:1.0" xmlns:xlink="http://www.w3.org/1999/xlink" )"
    R"(office:version="1.2"><office:body><office:database><db:data-source><db:connection-data>)"
    R"(<db:connection-resource xlink:href="sdbc:calc:%1" xlink:type="simple"/>)"
    R"(<db:login db:is-password-required="false"/></db:connection-data>)"
    R"(<db:application-connection-settings><db:table-filter><db:table-include-filter>)"
    R"(<db:table-filter-pattern>%</db:table-filter-pattern></db:table-include-filter></db:table-filter>)"
    R"(</db:application-connection-settings></db:data-source></office:database></office:body></office:document-content>)"_s;

QString indirizzo(const QString &file)
{
    return QUrl::fromLocalFile(file).toString(QUrl::FullyEncoded);
}

} // namespace

// Both values of the returned query go into a single arg call: an encoded address may contain
// "%20" or "%2E", and a second call would take their "%2" for its own marker.
QString creaOrigineDati(const QString &cartellaDiFogli, const QString &foglio)
{
    const QFileInfo dati(cartellaDiFogli);
    // Only the last extension is replaced: "a.b.xlsx" gives "a.b.odb".
    const QString origine = dati.absoluteDir().filePath(dati.completeBaseName() + u".odb"_s);
    Pacchetto pacchetto;
    // The format wants this entry first in the package.
    pacchetto.scrivi(u"mimetype"_s, tipo);
    pacchetto.scrivi(u"META-INF/manifest.xml"_s, elenco.arg(QLatin1String(tipo)).toUtf8());
    // Escaped because the address stands in an XML attribute, where a folder name with & would
    // break the document.
    pacchetto.scrivi(u"content.xml"_s, contenuto.arg(indirizzo(dati.absoluteFilePath()).toHtmlEscaped()).toUtf8());
    pacchetto.salva(origine);
    // The only form it reads. An address serves as the source's name, which ends at the first point.
    return u"SELECT * FROM %1.dbo.%2$"_s.arg(indirizzo(origine).replace(u'.', u"%2E"_s), foglio);
}
