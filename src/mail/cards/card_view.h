#pragma once

#include "mail/cards/card_page.h"

namespace Tesserini {

// A card on the screen. While it is designed, its elements are dragged with the mouse, and pictures and the card itself
// are sized by their lower right corner; the space bar picks the next element, the arrows move it, with Shift size it.
class VistaTesserino : public QWidget
{
    Q_OBJECT

public:
    VistaTesserino(const Sessione &sessione, const Tesserino &tesserino, Impaginazione &impaginazione);

    QStringList ricomponi(); // after any change; returns what is wrong with the card
    void progetta();
    ElementoCarta &scelto() const { return m_impaginazione.elementi[m_scelto]; } // the card itself, if no other
    void scegli(ElementoCarta::Tipo tipo, const QString &chiave);
    void porta(QPointF vertice, bool angolo); // the chosen one's upper left corner, or its lower right one
    QPoint sulloSchermo(QPointF millimetri) const { return m_scala.map(millimetri).toPoint(); }
    QSize sizeHint() const override { return {700, 470}; }
    QSize minimumSizeHint() const override { return {400, 280}; }

signals:
    void toccata();
    void trascinata(QPointF vertice, bool angolo); // for porta(), which reads the register and so may throw
    void menuChiesto(const QPoint &dove);

protected:
    void paintEvent(QPaintEvent *) override;
    void resizeEvent(QResizeEvent *) override { inquadra(); }
    void mousePressEvent(QMouseEvent *evento) override;
    void mouseMoveEvent(QMouseEvent *evento) override;
    void mouseReleaseEvent(QMouseEvent *evento) override;
    void keyPressEvent(QKeyEvent *evento) override;
    void contextMenuEvent(QContextMenuEvent *evento) override;

private:
    struct Presa
    {
        QPointF scarto; // from the pointer to the corner that follows it
        bool angolo;
    };

    void inquadra();
    void disegnaContorni(QPainter &pittore) const;
    QRectF area(size_t numero) const;
    QRectF maniglia(size_t numero) const; // empty for what has no size of its own
    Presa prendi(QPointF punto);

    const Sessione &m_sessione;
    const Tesserino &m_tesserino;
    Impaginazione &m_impaginazione;
    std::optional<DocumentoStampa> m_pagina;
    std::vector<QRectF> m_aree;
    QTransform m_scala; // from millimetres
    bool m_progetta = false;
    size_t m_scelto = 0;
    std::optional<Presa> m_presa;
};

} // namespace Tesserini
