#pragma once

#include <QImageReader>

// Reads a picture as its camera was held.
class LettoreImmagine : public QImageReader
{
public:
    explicit LettoreImmagine(const QString &percorso) : QImageReader(percorso)
    {
        setAllocationLimit(512); // megabytes: a sheet in colours at 600 dpi, a photo of 100 megapixels
        setDecideFormatFromContent(true);
        setAutoTransform(true);
    }
};
