#pragma once

namespace Protocollo {

// What the signature around a file holds: of "fattura.xml.p7m" the invoice. Any other file as it is. Whose signature it
// is is not looked at. Nothing when it can't be read.
std::optional<QByteArray> senzaFirma(const QString &nome, const QByteArray &file);

} // namespace Protocollo
