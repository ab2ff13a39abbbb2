#pragma once

#include <QButtonGroup>

// One of a few choices, all in sight beside one another. The arrow keys move between them.
class BarraScelte : public QWidget
{
    Q_OBJECT

public:
    struct Scelta
    {
        QString nome; // the control's own name
        QString testo;
        QVariant codice;
        QString suggerimento = {};
    };

    explicit BarraScelte(const std::vector<Scelta> &scelte, QWidget *padre = nullptr);

    QVariant codice() const { return m_codici.value(m_gruppo->checkedId()); }
    QString testo() const { return m_gruppo->checkedButton()->text(); }
    void imposta(const QVariant &codice);
    void mostra(const QVariant &codice, bool visibile);

signals:
    void cambiata();
    void premuta(); // by the user, who may press the present choice again

private:
    QButtonGroup *m_gruppo;
    QVariantList m_codici; // by button id
};
