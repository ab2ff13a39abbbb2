#pragma once

#include <QCache>
#include <QPageLayout>

class QPrinter;

// A font on paper with what belongs to it. Lengths are millimetres, the same on every device.
class StileStampa
{
public:
    void impostaCarattere(const QString &famiglia, double punti, bool grassetto, bool corsivo);
    const QFont &carattere() const { return m_carattere; }

    double larghezza(QStringView testo) const;
    double altezzaRiga() const { return m_altezzaRiga; }
    double ascendente() const { return m_ascendente; }
    // The lines a text takes in a column so wide; what exceeds the allowed number ends in "…".
    QStringList righe(const QString &testo, double colonna, int massimo) const;

    QColor colore = Qt::black;
    QColor sfondo; // invalid: none
    Qt::Alignment allineamento = Qt::AlignLeft;
    double spessore = 0.2; // of lines

private:
    double avanzamento(QChar c) const;
    QString tronca(const QString &testo, double colonna) const;

    QFont m_carattere;
    double m_altezzaRiga = 0;
    double m_ascendente = 0;
    mutable std::array<float, 256> m_latini{}; // the widths that nearly every text is made of
};

// One thing on a page.
struct Segno
{
    // A Ritaglio is a picture as wide as its area, in its own proportions: what falls below the area is cut off.
    enum Tipo : quint8 { Testo, Linea, Riquadro, Immagine, Ritaglio };
    Tipo tipo;
    int stile;
    QRectF area;
    QString testo; // a line of text, or the picture's file
};

// Finished pages. Painting them is the same for the screen, a printer and a PDF file.
class DocumentoStampa
{
public:
    DocumentoStampa(const QPageLayout &formato, std::vector<StileStampa> stili);

    int pagine() const { return int(m_pagine.size()); }
    const QPageLayout &formato() const { return m_formato; }
    QSizeF dimensioni() const { return m_formato.fullRect(QPageLayout::Millimeter).size(); }
    const std::vector<Segno> &segni(int pagina) const { return m_pagine[size_t(pagina)]; }

    void nuovaPagina() { m_pagine.emplace_back(); }
    void aggiungi(Segno segno) { m_pagine.back().push_back(std::move(segno)); }

    void disegna(QPainter &pittore, int pagina, double puntiPerMillimetro) const;
    void salvaPdf(const QString &percorso, const QString &titolo = {}) const; // replaces the file when it is complete
    void stampa(QPrinter &stampante) const; // the pages that the printer is set to

private:
    void disegna(QPainter &pittore, const Segno &segno) const;
    QImage immagine(const Segno &segno) const;

    QPageLayout m_formato;
    std::vector<StileStampa> m_stili;
    std::vector<std::vector<Segno>> m_pagine;
    std::shared_ptr<QCache<std::pair<QString, int>, QImage>> m_immagini; // read already, by file and size
};
