#pragma once

#include <QTextDocument>

// Rich Text Format, as far as a note needs it: fonts, sizes, colours, styles, alignment and bullets.
namespace Rtf {

enum class Lettura {
    Intera,
    Parziale, // it also holds pictures or tables
    Danneggiata,
};
// Into an empty document, whatever can be read. A text that is no RTF is taken as it stands.
Lettura leggi(const QString &rtf, QTextDocument &documento);

QString scrivi(const QTextDocument &documento); // in ASCII

} // namespace Rtf
