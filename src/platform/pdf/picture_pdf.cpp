#include "platform/pdf/picture_pdf.h"

#include "platform/values/error.h"

Pdf::DaImmagini::DaImmagini()
{
    m_contenuto.open(QIODevice::WriteOnly);
    m_pdf.setCreator(QCoreApplication::applicationName());
}

void Pdf::DaImmagini::aggiungi(const QImage &immagine)
{
    const QSizeF millimetri(immagine.width() * 1000.0 / immagine.dotsPerMeterX(),
                            immagine.height() * 1000.0 / immagine.dotsPerMeterY());
    m_pdf.setPageLayout({QPageSize(millimetri, QPageSize::Millimeter), QPageLayout::Portrait, {}});
    if (!(m_pagine == 0 ? m_pittore.begin(&m_pdf) : m_pdf.newPage()))
        throw Errore(u"Impossibile creare il file PDF."_s);
    m_pittore.drawImage(QRect(0, 0, m_pdf.width(), m_pdf.height()), immagine);
    ++m_pagine;
}

QByteArray Pdf::DaImmagini::concludi()
{
    if (m_pittore.isActive())
        m_pittore.end();
    return m_contenuto.data();
}
