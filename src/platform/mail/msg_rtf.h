#pragma once

namespace Posta {

// Outlook mostly keeps an HTML text wrapped in compressed RTF. Empty when that holds none, or is damaged.
QString htmlDaRtf(const QByteArray &compresso);

} // namespace Posta
