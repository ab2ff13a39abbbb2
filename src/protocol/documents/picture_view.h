#pragma once

// One picture, enlarged by a left click and made smaller by a right one.
class VistaImmagine : public QScrollArea
{
    Q_OBJECT

public:
    static constexpr int Intera = 0, InAltezza = -1, InLarghezza = -2;

    VistaImmagine();

    const QImage &immagine() const { return m_immagine; }
    void mostra(const QImage &immagine); // whole
    double zoom() const { return m_zoom; } // in per cent
    // Per cent, or one of the three ways to fit it, which holds while the window is resized.
    void impostaZoom(double codice);
    QSize sizeHint() const override { return {760, 520}; }

signals:
    void zoomCambiato();

protected:
    bool eventFilter(QObject *oggetto, QEvent *evento) override;
    void resizeEvent(QResizeEvent *evento) override;

private:
    QImage m_immagine;
    QImage m_ridotta; // as it is shown, while that is smaller
    double m_codice = Intera;
    double m_zoom = 100;
};

// Refuses a file that holds none. A photo stands as its camera was held.
QImage leggiImmagine(const QString &percorso);
