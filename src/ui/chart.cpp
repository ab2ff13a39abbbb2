/*
 * Draws a bar chart with a numbered axis into any rectangle. The scale, a step and a number of
 * steps, is set by the constructor or fissaScala, and disegna takes every height from it.
 * paintEvent draws straight into the widget, without the title; immagine and stampa go through
 * disegnaFoglio, which lays out a fixed sheet with the title and scales it to the width of the
 * device.
 */
#include "ui/chart.h"

#include "platform/values/error.h"
#include "platform/values/files.h"

#include <QPrinter>

namespace {

// Everything is measured in points of the screen, and scaled for other devices.
constexpr QSizeF foglio(720, 440);
constexpr double riga = 20;
constexpr QColor barra(0x33, 0x66, 0x99);
constexpr QColor reticolo(0xd8, 0xde, 0xe4);

// Sized in pixels, not points, so that the text grows with the painter's scale like the lines and
// bars, whatever the resolution of the device.
void impostaCarattere(QPainter &pittore, int altezza, bool grassetto)
{
    QFont carattere = QApplication::font();
    carattere.setPixelSize(altezza);
    carattere.setBold(grassetto);
    pittore.setFont(carattere);
}

} // namespace

Grafico::Grafico(const QString &titolo, const QStringList &voci, const QList<int> &valori)
    : m_titolo(titolo), m_voci(voci), m_valori(valori)
{
    setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Expanding);
    setAccessibleName(titolo);
    // std::ranges::max must not be given an empty list.
    const int maggiore = valori.isEmpty() ? 0 : std::ranges::max(valori);
    // Stops at the first step of which five reach the largest value. For 37 the step goes 1, 2, 5,
    // 10, and rounding up gives 4 divisions, an axis to 40. With nothing but zeros there is still
    // one division, so quota never divides by 0.
    for (int volta = 0; m_passo * 5 < maggiore; ++volta) // 1, 2, 5, 10, 20 ...
        m_passo = volta % 3 == 1 ? m_passo / 2 * 5 : m_passo * 2;
    m_divisioni = std::max(1, (maggiore + m_passo - 1) / m_passo);
}

void Grafico::fissaScala(int massimo)
{
    m_passo = 1;
    m_divisioni = std::max(1, massimo);
    update();
}

QImage Grafico::immagine() const
{
    // Twice the sheet, 1440 by 880 pixels, so disegnaFoglio scales by 2.
    QImage copia(foglio.toSize() * 2, QImage::Format_RGB32);
    copia.fill(Qt::white);
    QPainter pittore(&copia);
    disegnaFoglio(pittore, copia.width());
    return copia;
}

void Grafico::salva(const QString &percorso) const
{
    componiFile(percorso, [this](QIODevice &file) { immagine().save(&file, "BMP"); });
}

void Grafico::stampa(QPrinter &stampante) const
{
    stampante.setDocName(m_titolo);
    QPainter pittore;
    // begin tells whether the printer could be opened; painting on regardless would lose the page
    // without a word.
    if (!pittore.begin(&stampante))
        throw Errore(u"Impossibile stampare sulla stampante "_s + stampante.printerName());
    disegnaFoglio(pittore, stampante.width());
}

void Grafico::paintEvent(QPaintEvent *)
{
    QPainter pittore(this);
    pittore.fillRect(rect(), Qt::white);
    disegna(pittore, rect());
}

void Grafico::disegnaFoglio(QPainter &pittore, double larghezza) const
{
    pittore.scale(larghezza / foglio.width(), larghezza / foglio.width());
    impostaCarattere(pittore, 15, true);
    pittore.drawText(QRectF(0, riga, foglio.width(), 2 * riga), Qt::AlignCenter | Qt::TextWordWrap, m_titolo);
    // The title takes the heights 20 to 60, which leaves the chart 20 to 700 across and 60 to 420
    // down.
    disegna(pittore, QRectF({}, foglio).adjusted(riga, 3 * riga, -riga, -riga));
}

void Grafico::disegna(QPainter &pittore, const QRectF &area) const
{
    impostaCarattere(pittore, 11, false);
    // Leaves room for the axis numbers on the left, the count over the tallest bar and the names
    // below. On the sheet the bars get 70 to 690 across and 80 to 390 down.
    const QRectF campo = area.adjusted(2.5 * riga, riga, -riga / 2, -1.5 * riga);
    const auto quota = [&](int valore) { return campo.bottom() - campo.height() * valore / massimo(); };
    for (int valore = 0; valore <= massimo(); valore += m_passo) {
        pittore.setPen(reticolo);
        pittore.drawLine(QLineF(campo.left(), quota(valore), campo.right(), quota(valore)));
        pittore.setPen(Qt::black);
        pittore.drawText(QRectF(area.left(), quota(valore) - riga / 2, 2.2 * riga, riga),
                         Qt::AlignRight | Qt::AlignVCenter, QString::number(valore));
    }
    const double posto = campo.width() / double(m_voci.size());
    // Needs a value for every name. Without names nothing is drawn here and posto is not used.
    for (qsizetype i = 0; i < m_voci.size(); ++i) {
        const QRectF colonna(QPointF(campo.left() + double(i) * posto, quota(m_valori[i])),
                             QPointF(campo.left() + double(i + 1) * posto, campo.bottom()));
        // The bar takes the middle three fifths of its place: 60 of 100.
        pittore.fillRect(colonna.adjusted(posto / 5, 0, -posto / 5, 0), barra);
        pittore.drawText(QRectF(colonna.left(), colonna.top() - riga, posto, riga), Qt::AlignCenter,
                         QString::number(m_valori[i]));
        pittore.drawText(QRectF(colonna.left(), campo.bottom(), posto, 1.5 * riga).adjusted(4, 0, -4, 0),
                         Qt::AlignCenter | Qt::TextWordWrap, m_voci[i]);
    }
}
