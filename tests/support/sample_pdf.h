#pragma once

#include "platform/process/program.h"

#include <QBuffer>
#include <QPdfWriter>

// A4 pages with a line of text each.
inline QByteArray pdfDiProva(const QStringList &pagine = {u"Gentile collega"_s})
{
    QBuffer file;
    file.open(QIODevice::WriteOnly);
    QPdfWriter pdf(&file);
    QPainter pittore(&pdf);
    for (int i = 0; i < pagine.size(); ++i) {
        if (i > 0)
            pdf.newPage();
        pittore.drawText(pdf.width() / 4, pdf.height() / 4, pagine[i]);
    }
    pittore.end();
    return file.data();
}

// As another program reads it. Every page ends with a form feed.
inline QString testoDelPdf(const QByteArray &pdf, const QString &modo = u"-raw"_s)
{
    return QString::fromUtf8(Programma{u"pdftotext"_s, {modo, u"-"_s, u"-"_s}, pdf}.leggi());
}
