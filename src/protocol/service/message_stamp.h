#pragma once

#include "ui/dialogue.h"

namespace Protocollo {

// The message with the stamp in a box before its text, in place of an earlier stamp. Nothing when it is no message, or
// the user wants no second box beside one that has been tampered with.
std::optional<QByteArray> SegnaturaEml(Dialogo &dialogo, const QByteArray &messaggio, const QString &testo);

} // namespace Protocollo
