#pragma once

namespace Protocollo {

// The message with the stamp in a box before its text, in place of an earlier stamp. Nothing when it is no message.
std::optional<QByteArray> SegnaturaEml(const QByteArray &messaggio, const QString &testo);
// Its box has been tampered with: a new stamp gets a second one.
bool riquadroGuasto(const QByteArray &messaggio);

} // namespace Protocollo
