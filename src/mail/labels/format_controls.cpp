/*
 * Reads and writes measures as text with their unit, and draws the described sheet in small.
 * CasellaMisura keeps no number of its own: valore() parses the text each time and imposta()
 * rewrites it, so the text is the only state. AnteprimaFoglio keeps the last sheet given to
 * mostra() and scales it to the widget on each paint.
 */
#include "mail/labels/format_controls.h"

#include "ui/overtyping.h"

namespace Etichette {

CasellaMisura::CasellaMisura(double passo) : m_passo(passo)
{
    lineEdit()->setMaxLength(12);
    scegliTuttoEntrando(lineEdit());
}

double CasellaMisura::valore() const
{
    // Takes the leading number and leaves the unit: "12,5 cm" gives 12.5, an empty text gives 0.
    static const QRegularExpression numero(uR"(^\s*\d*[.,]?\d*)"_s);
    return numero.match(text()).captured().replace(u',', u'.').toDouble();
}

void CasellaMisura::imposta(double valore)
{
    // Rounding to four decimals hides binary remainders after many steps of 0.1. Negative values
    // become 0, so stepping down stops there.
    QString numero = QString::number(std::round(std::max(valore, 0.0) * 10000) / 10000, 'g', 8);
    lineEdit()->setText(numero.replace(u'.', u',') + m_suffisso);
}

void CasellaMisura::stepBy(int passi)
{
    imposta(valore() + passi * m_passo);
    // Setting the text by code doesn't emit this signal, and the panel adjusts pitches and preview
    // on it.
    emit editingFinished();
}

QSize CasellaMisura::sizeHint() const
{
    return {fontMetrics().averageCharWidth() * 16,
            lineEdit()->sizeHint().expandedTo(QAbstractSpinBox::sizeHint()).height()};
}

void AnteprimaFoglio::mostra(const Word::FoglioEtichette &foglio, bool continuo)
{
    m_foglio = foglio;
    m_continuo = continuo;
    update();
}

void AnteprimaFoglio::paintEvent(QPaintEvent *)
{
    constexpr double fori = 12.7; // the strip at each side, and the distance between two holes
    constexpr int alPiu = 60; // rows or columns: more say nothing at this size
    const double lato = m_continuo ? fori : 0;
    // Continuous forms come without a page size, so the extent of the labels stands in, at least
    // 50 x 50 mm.
    const QSizeF foglio = m_continuo ? m_foglio.ingombro().expandedTo({50, 50}) : m_foglio.pagina;
    const QRectF carta = QRectF({}, foglio).adjusted(-lato, 0, lato, 0);
    const double scala = std::min((width() - 2) / carta.width(), (height() - 2) / carta.height());

    QPainter pittore(this);
    pittore.setRenderHint(QPainter::Antialiasing);
    pittore.translate(QRectF(rect()).center());
    pittore.scale(scala, scala);
    pittore.translate(-carta.center());
    pittore.setPen(QPen(Qt::darkGray, 0));
    pittore.setBrush(Qt::white);
    pittore.drawRect(carta);
    // A height of 50 mm gives 50 / 12.7 - 1 = 2.9, so three holes.
    for (int foro = 0; m_continuo && foro < std::min<double>(carta.height() / fori - 1, alPiu); ++foro) {
        for (const double x : {carta.left() + fori / 2, carta.right() - fori / 2})
            pittore.drawEllipse(QPointF(x, fori * (foro + 0.5)), 2, 2);
    }
    pittore.setBrush(QColor(0xe3edf7));
    for (int riga = 0; riga < std::min(m_foglio.righe, alPiu); ++riga) {
        for (int colonna = 0; colonna < std::min(m_foglio.colonne, alPiu); ++colonna) {
            const QPointF posto(colonna * m_foglio.passo.width(), riga * m_foglio.passo.height());
            pittore.drawRoundedRect(QRectF(m_foglio.origine + posto, m_foglio.etichetta), 2, 2);
        }
    }
}

} // namespace Etichette
