/*
 * Declares the widget for a single review: apri loads it, svuota drops it, and the private methods
 * work on the one held in m_revisione.
 */
#pragma once

#include "core/window.h"
#include "exchange/online/review/review.h"

class Griglia;

namespace Sorvane {

// The tab with one staged change, field by field.
class PannelloRevisione : public QWidget
{
public:
    PannelloRevisione(Finestra &finestra, Collegamento &collegamento, std::function<void()> conclusa);

    bool apri(const Opzioni &opzioni, int IdAggiornamento); // False when there is nothing to show
    void svuota();

private:
    void mostra();
    bool puoScrivere() const;
    void scambia();
    void concludi(const QString &domanda, const std::function<void()> &esito);
    void accetta();

    Finestra &m_finestra;
    Collegamento &m_collegamento;
    // Called once an outcome has been tried, whether or not it succeeded.
    const std::function<void()> m_conclusa;
    // Empty until apri and again after svuota; puoScrivere tests for that.
    std::optional<Revisione> m_revisione;
    Griglia *m_campi;
    QGroupBox *m_riquadro;
    QPlainTextEdit *m_note = conNome(u"txtShow"_s, new QPlainTextEdit);
    QLabel *m_aiuto = etichetta(u"Un clic su Agg, o Invio, sceglie se aggiornare il campo."_s);
    QPushButton *m_aggiorna;
    QPushButton *m_sospendi;
    QPushButton *m_annulla;
};

} // namespace Sorvane
