#pragma once

namespace Protocollo {

inline const QString estensioneFirmato = u".p7m"_s;

// What the signatures around a file hold: of "fattura.xml.p7m" the invoice. Any other file as it is. Whose signatures
// they are is not looked at. Nothing when they can't be read.
std::optional<QByteArray> senzaFirme(const QString &nome, const QByteArray &file);

} // namespace Protocollo
