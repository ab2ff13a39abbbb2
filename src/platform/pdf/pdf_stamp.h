#pragma once

#include "platform/values/error.h"

// Marks and pages put into an existing PDF. Its own content stays what it was: text remains text.
namespace Pdf {

// As the reader sees the page, however it is rotated. The first word names the edge that the text runs along.
enum class Posizione {
    Centrato,
    AltoSx,
    AltoCentrato,
    DxCentrato,
    DxBasso,
    FondoCentrato,
    FondoSx,
    SxCentrato,
    SxAlto
};

// One line of text on every page.
struct Timbro
{
    QString testo;
    Posizione posizione = Posizione::AltoSx;
    int corpo = 8; // in points; less where the line would leave the page
    bool sovrascrivi = false; // takes our earlier stamp away, and covers another program's with white
};

// A note on the first page, in place of an earlier one of the same title.
struct Nota
{
    QString titolo;
    QString testo;
    double daSinistra = 1; // centimetres
    double dallAlto = 1;
    QColor colore = Qt::blue;
    double opacita = 0.5; // of the frame
};

// The file is damaged, encrypted or signed: to write it again would lose something. The text says which.
class NonModificabile : public Errore
{
public:
    using Errore::Errore;
};

// All return the changed file.
QByteArray timbra(const QByteArray &pdf, const Timbro &timbro);
QByteArray annota(const QByteArray &pdf, const Nota &nota);
QByteArray accoda(const QByteArray &pdf, const QByteArray &altro); // the pages of another one behind its own

// To join with others for print: without protection, and with what its fields and signatures show, but not themselves.
// Empty when its pages can't be read.
QByteArray daStampare(const QByteArray &pdf);

} // namespace Pdf
