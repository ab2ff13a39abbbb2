#pragma once

// The SHA-256 of a file, as 64 hexadecimal digits in capitals.
namespace Protocollo {

// A file beside the attachment keeps it: lettera.pdf.sha256.
inline const QString estensioneImpronta = u".sha256"_s;

QString CalcolaImpronta(const QString &FilePath);
// What was kept beside the file; nothing when there is no fingerprint file.
std::optional<QString> improntaArchiviata(const QString &percorso);

} // namespace Protocollo
