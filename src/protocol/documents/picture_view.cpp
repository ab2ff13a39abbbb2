/*
 * Displays a picture in a scroll area, at a percentage or fitted to the window, and loads picture
 * files for it. The inner widget is a plain QWidget whose painting and clicks are handled in
 * eventFilter(). impostaZoom() is where the size is settled: it works out the percentage, resizes
 * the inner widget, prepares a reduced copy for painting and emits zoomCambiato(). mostra(),
 * clicks and, while a fit is in force, window resizing all lead there.
 */
#include "protocol/documents/picture_view.h"

#include "platform/values/picture_reader.h"
#include "platform/values/refusal.h"

#include <QColorSpace>

VistaImmagine::VistaImmagine()
{
    setWidget(new QWidget);
    widget()->installEventFilter(this);
    setAlignment(Qt::AlignCenter);
    setBackgroundRole(QPalette::Mid);
    mostra({});
}

void VistaImmagine::mostra(const QImage &immagine)
{
    m_immagine = immagine;
    // Disabled without a picture, which also makes eventFilter() ignore clicks.
    setEnabled(!immagine.isNull());
    impostaZoom(Intera);
}

void VistaImmagine::impostaZoom(double codice)
{
    // A null picture measures 0 by 0; at least 1 by 1 keeps the divisions below valid.
    const QSizeF vera = m_immagine.size().expandedTo({1, 1});
    const QSizeF spazio = maximumViewportSize();
    // Fitting one side can leave the other overflowing, so room is kept for a scroll bar; the
    // whole picture needs none.
    const int barra = codice == Intera ? 0 : verticalScrollBar()->sizeHint().width();
    const double larga = 100 * (spazio.width() - barra) / vera.width();
    const double alta = 100 * (spazio.height() - barra) / vera.height();
    // For a 2000 x 1000 picture in a space of 1000 x 800, larga is 50 and alta 80; the whole
    // picture takes the smaller, 50.
    const double voluto = codice == Intera        ? std::min(larga, alta)
                          : codice == InAltezza   ? alta
                          : codice == InLarghezza ? larga
                                                  : codice;
    // The request is kept beside its result, so that resizeEvent() can work out a fit again.
    m_codice = codice;
    m_zoom = std::clamp(voluto, 1.0, 3200.0);
    const QSize misura(int(m_immagine.width() * m_zoom / 100), int(m_immagine.height() * m_zoom / 100));
    // The painter's own scaling would drop the thin lines of a page.
    m_ridotta = m_zoom < 100 && !misura.isEmpty()
                    ? m_immagine.scaled(misura, Qt::IgnoreAspectRatio, Qt::SmoothTransformation)
                    : QImage();
    widget()->resize(misura);
    widget()->update();
    emit zoomCambiato();
}

bool VistaImmagine::eventFilter(QObject *oggetto, QEvent *evento)
{
    if (oggetto == widget() && evento->type() == QEvent::Paint) {
        QPainter pittore(widget());
        pittore.setRenderHint(QPainter::SmoothPixmapTransform);
        pittore.drawImage(widget()->rect(), m_ridotta.isNull() ? m_immagine : m_ridotta);
        return true;
    }
    if (oggetto == widget() && evento->type() == QEvent::MouseButtonRelease && isEnabled()) {
        // From 100, the right button gives 50 and any other 200; impostaZoom() sets the limits.
        impostaZoom(static_cast<QMouseEvent *>(evento)->button() == Qt::RightButton ? m_zoom / 2 : m_zoom * 2);
        return true;
    }
    return QScrollArea::eventFilter(oggetto, evento);
}

void VistaImmagine::resizeEvent(QResizeEvent *evento)
{
    QScrollArea::resizeEvent(evento);
    // The fits are coded 0, -1 and -2; a percentage is positive and stays as it is when the window
    // changes size.
    if (m_codice <= Intera)
        impostaZoom(m_codice);
}

QImage leggiImmagine(const QString &percorso)
{
    QImage letta = LettoreImmagine(percorso).read();
    esigi(!letta.isNull(), u"Errore di caricamento immagine"_s, {}, Icona::Errore, u"Carica immagine da file"_s);
    // Bytes 16 to 19 of an ICC profile header name its colour space.
    if (letta.colorSpace().iccProfile().mid(16, 4) == "CMYK") // would make a negative of what is saved
        letta.setColorSpace({});
    if (!letta.hasAlphaChannel())
        return letta;
    QImage suCarta(letta.size(), QImage::Format_RGB32); // a JPEG would make black what is transparent
    suCarta.fill(Qt::white);
    // The temporary painter is gone at the end of the statement, before the picture is returned.
    QPainter(&suCarta).drawImage(0, 0, letta);
    return suCarta;
}
