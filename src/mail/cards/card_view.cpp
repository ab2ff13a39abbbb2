#include "mail/cards/card_view.h"

namespace Tesserini {

namespace {

constexpr double cornice = 6; // millimetres around the card
constexpr QSizeF minimo(3, 3); // of all that is to be grabbed
constexpr QSizeF cartaMinima(20, 20);

double alDecimo(double millimetri)
{
    return std::round(millimetri * 10) / 10;
}

} // namespace

VistaTesserino::VistaTesserino(const Sessione &sessione, const Tesserino &tesserino, Impaginazione &impaginazione)
    : m_sessione(sessione), m_tesserino(tesserino), m_impaginazione(impaginazione)
{
    setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Expanding);
}

QStringList VistaTesserino::ricomponi()
{
    const Compositore compositore(m_sessione, m_impaginazione);
    Compositore::Carta carta = compositore.componi(m_tesserino);
    m_pagina = compositore.documento();
    m_pagina->nuovaPagina();
    for (const Segno &segno : carta.segni)
        m_pagina->aggiungi(segno);
    m_aree = carta.aree;
    if (m_scelto >= m_aree.size() || !scelto().inVista())
        m_scelto = 0;
    if (!m_presa)
        inquadra();
    update();
    for (const QString &file : std::as_const(carta.illeggibili))
        carta.errori << u"Impossibile leggere l'immagine "_s + QDir::toNativeSeparators(file);
    return carta.errori;
}

void VistaTesserino::progetta()
{
    m_progetta = true;
    setFocusPolicy(Qt::StrongFocus);
    setFocus();
    update();
}

void VistaTesserino::scegli(ElementoCarta::Tipo tipo, const QString &chiave)
{
    for (size_t i = 0; i < m_impaginazione.elementi.size(); ++i) {
        if (m_impaginazione.elementi[i].tipo == tipo && m_impaginazione.elementi[i].chiave == chiave)
            m_scelto = i;
    }
}

void VistaTesserino::inquadra()
{
    const QSizeF carta = m_impaginazione.dimensioni();
    const double scala = std::min(width() / (carta.width() + 2 * cornice), height() / (carta.height() + 2 * cornice));
    m_scala = {scala, 0, 0, scala, (width() - carta.width() * scala) / 2, (height() - carta.height() * scala) / 2};
}

QRectF VistaTesserino::area(size_t numero) const
{
    const ElementoCarta &elemento = m_impaginazione.elementi[numero];
    if (numero == 0)
        return elemento.area;
    return elemento.inVista() ? QRectF(m_aree[numero].topLeft(), m_aree[numero].size().expandedTo(minimo)) : QRectF();
}

QRectF VistaTesserino::maniglia(size_t numero) const
{
    if (m_impaginazione.elementi[numero].scritta() || area(numero).isEmpty())
        return {};
    // The card's own lies outside, or a background that fills the card would hide it.
    return {area(numero).bottomRight() - (numero == 0 ? QPointF() : QPointF(1.6, 1.6)), QSizeF(1.6, 1.6)};
}

void VistaTesserino::paintEvent(QPaintEvent *)
{
    QPainter pittore(this);
    pittore.setRenderHints(QPainter::Antialiasing | QPainter::SmoothPixmapTransform);
    pittore.fillRect(rect(), QColor(0xd5dbe2));
    pittore.setTransform(m_scala);
    pittore.fillRect(area(0), Qt::white);
    pittore.setClipRect(area(0));
    QString guasto;
    try {
        m_pagina->disegna(pittore, 0, 1);
    } catch (const Errore &errore) { // a picture has gone since; nothing may be thrown through Qt
        guasto = QString::fromUtf8(errore.what());
    }
    pittore.end();
    pittore.begin(this);
    pittore.drawText(rect(), Qt::AlignBottom | Qt::TextWordWrap, guasto);
    disegnaContorni(pittore);
}

// Out of the designer only the empty places of pictures show.
void VistaTesserino::disegnaContorni(QPainter &pittore) const
{
    for (size_t i = 0; i < m_aree.size(); ++i) {
        const ElementoCarta &elemento = m_impaginazione.elementi[i];
        const bool dipinto =
            std::ranges::any_of(m_pagina->segni(0), [i](const Segno &segno) { return size_t(segno.stile) == i; });
        if (area(i).isEmpty() || (!m_progetta && (dipinto || elemento.scritta())))
            continue;
        const QColor colore = m_progetta && i == m_scelto ? palette().highlight().color() : QColor(Qt::gray);
        pittore.setPen(QPen(colore, 1, m_progetta && i != m_scelto ? Qt::DotLine : Qt::SolidLine));
        pittore.drawRect(m_scala.mapRect(area(i)));
        if (m_progetta)
            pittore.fillRect(m_scala.mapRect(maniglia(i)), colore);
    }
}

// Picks what lies on top there.
VistaTesserino::Presa VistaTesserino::prendi(QPointF punto)
{
    m_scelto = m_aree.size() - 1;
    while (m_scelto > 0 && !area(m_scelto).contains(punto))
        --m_scelto;
    update();
    const bool angolo = maniglia(m_scelto).contains(punto);
    return {(angolo ? scelto().area.bottomRight() : scelto().area.topLeft()) - punto, angolo};
}

void VistaTesserino::porta(QPointF vertice, bool angolo)
{
    QRectF &sua = scelto().area;
    const QSizeF carta = m_impaginazione.dimensioni();
    if (angolo && !scelto().scritta()) {
        const QSizeF misura(alDecimo(vertice.x() - sua.left()), alDecimo(vertice.y() - sua.top()));
        sua.setSize(misura.expandedTo(m_scelto == 0 ? cartaMinima : minimo));
    } else if (!angolo && m_scelto > 0) { // it stays within reach
        sua.moveTo(std::clamp(alDecimo(vertice.x()), 0.0, std::max(0.0, carta.width() - minimo.width())),
                   std::clamp(alDecimo(vertice.y()), 0.0, std::max(0.0, carta.height() - minimo.height())));
    }
    ricomponi();
    emit toccata();
}

void VistaTesserino::mousePressEvent(QMouseEvent *evento)
{
    if (!m_progetta)
        return;
    const Presa presa = prendi(m_scala.inverted().map(evento->position()));
    if (evento->button() == Qt::LeftButton)
        m_presa = presa;
    emit toccata();
}

void VistaTesserino::mouseMoveEvent(QMouseEvent *evento)
{
    if (m_presa)
        emit trascinata(m_scala.inverted().map(evento->position()) + m_presa->scarto, m_presa->angolo);
}

void VistaTesserino::mouseReleaseEvent(QMouseEvent *)
{
    m_presa.reset();
    inquadra();
    update();
}

void VistaTesserino::keyPressEvent(QKeyEvent *evento)
{
    static const QMap<int, QPointF> passi{
        {Qt::Key_Left, {-0.5, 0}}, {Qt::Key_Right, {0.5, 0}}, {Qt::Key_Up, {0, -0.5}}, {Qt::Key_Down, {0, 0.5}}};
    if (evento->key() == Qt::Key_Space) {
        do
            m_scelto = (m_scelto + 1) % m_aree.size();
        while (m_scelto > 0 && !scelto().inVista());
        return update();
    }
    if (!passi.contains(evento->key()))
        return QWidget::keyPressEvent(evento);
    const bool angolo = evento->modifiers().testFlag(Qt::ShiftModifier);
    emit trascinata((angolo ? scelto().area.bottomRight() : scelto().area.topLeft()) + passi[evento->key()], angolo);
}

void VistaTesserino::contextMenuEvent(QContextMenuEvent *evento)
{
    if (!m_progetta)
        return;
    const bool colMouse = evento->reason() == QContextMenuEvent::Mouse;
    if (colMouse)
        prendi(m_scala.inverted().map(QPointF(evento->pos())));
    emit menuChiesto(colMouse && !scelto().scritta() ? evento->globalPos()
                                                     : mapToGlobal(sulloSchermo(area(m_scelto).topLeft())));
}

} // namespace Tesserini
