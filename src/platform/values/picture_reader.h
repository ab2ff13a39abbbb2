#pragma once

#include <QImageReader>

// Reads a picture as its camera was held. A photo that is only shown or printed, perhaps cropped, is read no larger
// than needed: its shorter side keeps that many dots. Others stay whole: a logo in black and white would lose thin
// lines.
class LettoreImmagine : public QImageReader
{
public:
    explicit LettoreImmagine(const QString &percorso, int lato = 0) : QImageReader(percorso)
    {
        setAllocationLimit(512); // megabytes, for all readers: a sheet in colours at 600 dpi, a photo of 100 megapixels
        setDecideFormatFromContent(true);
        setAutoTransform(true);
        if (const QSize vera = size(); lato > 0 && format() == "jpeg" && std::min(vera.width(), vera.height()) > lato)
            setScaledSize(vera.scaled(lato, lato, Qt::KeepAspectRatioByExpanding));
    }
};
