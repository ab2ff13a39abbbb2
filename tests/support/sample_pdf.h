#pragma once

#include "platform/process/program.h"
#include "platform/values/files.h"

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

// As that program writes it anew.
inline QByteArray conQpdf(const QByteArray &pdf, const QStringList &opzioni)
{
    const QTemporaryDir cartella;
    scriviFile(cartella.filePath(u"a.pdf"_s), pdf);
    return Programma{u"qpdf"_s, QStringList{cartella.filePath(u"a.pdf"_s), u"-"_s} + opzioni}.leggi();
}

// With a field on its first page, such as a signature.
inline QByteArray pdfConCampo(const QByteArray &campo, const QStringList &pagine = {u"Gentile collega"_s})
{
    QByteArray aperto = conQpdf(pdfDiProva(pagine), {u"--qdf"_s});
    aperto.replace("/Type /Catalog",
                   "/Type /Catalog /AcroForm << /NeedAppearances true /Fields [ 1 0 R ] /DR << /Font << /Helv "
                   "<< /Type /Font /Subtype /Type1 /BaseFont /Helvetica >> >> >> >> /Subtype /Widget "
                       + campo);
    return Programma{u"fix-qdf"_s, {}, aperto.replace("/Type /Page\n", "/Type /Page /Annots [ 1 0 R ]\n")}.leggi();
}

// As another program reads it. Every page ends with a form feed.
inline QString testoDelPdf(const QByteArray &pdf, const QString &modo = u"-raw"_s)
{
    return QString::fromUtf8(Programma{u"pdftotext"_s, {modo, u"-"_s, u"-"_s}, pdf}.leggi());
}
