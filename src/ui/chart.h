#pragma once

class QPrinter;

// Counts as bars, the same on the screen, on paper and in a picture.
class Grafico : public QWidget
{
public:
    Grafico(const QString &titolo, const QStringList &voci, const QList<int> &valori);

    // An axis up to that value, with a line for every unit; else the chart finds a round scale.
    void fissaScala(int massimo);
    int massimo() const { return m_passo * m_divisioni; }

    // These three have the title over the bars.
    QImage immagine() const;
    void salva(const QString &percorso) const; // as a bitmap
    void stampa(QPrinter &stampante) const;

    QSize sizeHint() const override { return {560, 210}; }
    QSize minimumSizeHint() const override { return {420, 150}; }

protected:
    void paintEvent(QPaintEvent *) override;

private:
    void disegna(QPainter &pittore, const QRectF &area) const;
    void disegnaFoglio(QPainter &pittore, double larghezza) const;

    QString m_titolo;
    QStringList m_voci;
    QList<int> m_valori;
    int m_passo = 1;
    int m_divisioni = 1;
};
