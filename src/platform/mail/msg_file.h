#pragma once

namespace Posta {

// A message as Outlook saves it (.msg), as an EML. Throws when it is none.
QByteArray emlDaMsg(const QByteArray &msg);

} // namespace Posta
