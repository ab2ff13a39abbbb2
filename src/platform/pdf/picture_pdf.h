#pragma once

#include <QBuffer>
#include <QPdfWriter>

namespace Pdf {

// A PDF of pictures, one to a page that is as large as the picture's resolution says. Only one is held at a time.
class DaImmagini
{
public:
    DaImmagini();
    void aggiungi(const QImage &immagine);
    int pagine() const { return m_pagine; }
    QByteArray concludi(); // empty without pages

private:
    QBuffer m_contenuto;
    QPdfWriter m_pdf{&m_contenuto};
    QPainter m_pittore;
    int m_pagine = 0;
};

} // namespace Pdf
