/*
 * Turns an electronic invoice into an HTML page. AllegatoFatturaPA() takes off the signature, has
 * formatoTrasmissione() find the transmission format in the XML, picks the style sheet for it and
 * runs the transformation. An empty path comes back for a file that is no invoice and, after a
 * message, for an unknown format.
 */
#include "protocol/service/invoice_view.h"

#include "core/temporary_files.h"
#include "platform/values/files.h"
#include "platform/xml/xml_files.h"
#include "protocol/service/signed_file.h"

#include <QXmlStreamReader>

namespace Protocollo {

namespace {

// Nothing when the file is no invoice, or declares entities: a small one can swell to gigabytes with them.
std::optional<QString> formatoTrasmissione(const QByteArray &fattura)
{
    // Paths are compared by their end and xml.name() leaves out the prefix, so neither the name of
    // the root element nor its namespace prefix matters.
    const QString dati = u"/FatturaElettronicaHeader/DatiTrasmissione"_s;
    std::optional<QString> formato;
    QString dove;
    QXmlStreamReader xml(fattura);
    while (!xml.atEnd()) {
        xml.readNext();
        if (!xml.entityDeclarations().isEmpty())
            return std::nullopt;
        if (xml.isStartElement()) {
            dove += u'/' + xml.name().toString();
            // An empty format marks an invoice whose format is still unread. If none follows, the
            // caller reports an unknown format rather than taking the file for something else.
            if (!formato && dove.endsWith(dati))
                formato = QString();
        } else if (xml.isEndElement()) {
            dove.truncate(dove.lastIndexOf(u'/'));
        } else if (xml.isCharacters() && dove.endsWith(dati + u"/FormatoTrasmissione"_s)) {
            formato = xml.text().trimmed().toString();
        }
    }
    // An XML error anywhere discards a format already found.
    return xml.hasError() ? std::nullopt : formato;
}

QString foglioPubblicato(const QString &formato, QDate oggi)
{
    // Today's date decides, not the invoice's: an FPA12 invoice of 2019 opened in 2021 looks for
    // FE16_fatturapa_v1.2.1.xsl.
    const QString edizione = oggi < QDate(2020, 10, 1) ? QString() : u"FE16_"_s;
    return QMap<QString, QString>{{u"SDI10"_s, u"fatturapa_v1.0.xsl"_s},
                                  {u"SDI11"_s, u"fatturapa_v1.1.xsl"_s},
                                  {u"FPA12"_s, edizione + u"fatturapa_v1.2.1.xsl"_s},
                                  {u"FPR12"_s, edizione + u"fatturaordinaria_v1.2.1.xsl"_s}}
        .value(formato);
}

} // namespace

QString AllegatoFatturaPA(const Sessione &sessione, const QString &percorso)
{
    const QString nome = QFileInfo(percorso).fileName();
    if (!QDir::match(u"*.xml *.xml.p7m"_s, nome))
        return {};
    const auto fattura = senzaFirma(nome, leggiFile(percorso));
    const auto formato = fattura ? formatoTrasmissione(*fattura) : std::nullopt;
    if (!formato)
        return {};
    const QString pubblicato = foglioPubblicato(*formato, sessione.dialogo.oggi());
    if (pubblicato.isEmpty()) {
        sessione.dialogo.mostra(u"Formato della fattura non previsto!"_s, Icona::Errore);
        return {};
    }
    // An empty result means that the sheet isn't installed, and fattura.xsl from the data folder
    // takes its place.
    const QString installato = Cartelle::cerca(sessione.cartelle.database, pubblicato);
    const QString pagina =
        Cartelle::temporanea() + u"FPA_"_s + sessione.dialogo.adesso().toString(u"yyyyMMddHHmmss") + u".htm"_s;
    const CartellaProvvisoria cartella;
    const QString xml = cartella.filePath(u"fattura.xml"_s);
    scriviFile(xml, *fattura);
    FileXml::trasforma(xml, installato.isEmpty() ? sessione.cartelle.dati + u"fattura.xsl"_s : installato, pagina);
    return pagina;
}

} // namespace Protocollo
