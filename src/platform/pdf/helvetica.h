#pragma once

// The typeface that every PDF reader has, so that none need be embedded.
namespace Pdf::Helvetica {

inline constexpr char dizionario[] =
    "<< /Type /Font /Subtype /Type1 /BaseFont /Helvetica /Encoding /WinAnsiEncoding >>";

double larghezza(const QString &testo); // at a size of one point
QByteArray stringa(const QString &testo); // as it stands in a content stream

} // namespace Pdf::Helvetica
