#pragma once

#include "platform/documents/word_labels.h"

namespace Etichette {

// A number with its unit behind it, and arrows. It is worth the number that its text begins with, else 0.
class CasellaMisura : public QAbstractSpinBox
{
public:
    explicit CasellaMisura(double passo);

    double valore() const;
    void imposta(double valore);
    void impostaUnita(const QString &suffisso) { m_suffisso = suffisso; } // shown from the next change on

    void stepBy(int passi) override;
    QSize sizeHint() const override;

protected:
    StepEnabled stepEnabled() const override { return StepUpEnabled | StepDownEnabled; }

private:
    const double m_passo;
    QString m_suffisso;
};

// The sheet in small, as the measures describe it; continuous forms have their holes.
class AnteprimaFoglio : public QWidget
{
public:
    void mostra(const Word::FoglioEtichette &foglio, bool continuo);
    QSize sizeHint() const override { return {170, 200}; }

protected:
    void paintEvent(QPaintEvent *) override;

private:
    Word::FoglioEtichette m_foglio;
    bool m_continuo = false;
};

} // namespace Etichette
