#pragma once

namespace Posta {

// The message with another HTML text; its headers and files stay as they are. The function gets the present one, or
// the plain text as HTML. What a signature covers is never touched: there the new text goes before the signed part.
// Nothing when it is no message, or the function returns nothing.
std::optional<QByteArray> cambiaHtml(const QByteArray &eml,
                                     const std::function<std::optional<QString>(const QString &)> &cambia);

} // namespace Posta
