#pragma once

namespace Word {

// Where the labels lie on their sheet, in millimetres.
struct FoglioEtichette
{
    // The trays, by Word's numbers.
    enum Cassetto { Solito = 0, Superiore = 1, Manuale = 4, Automatico = 7 };

    QPointF origine; // of the first label
    QSizeF etichetta;
    QSizeF passo;
    int colonne = 1;
    int righe = 1;
    QSizeF pagina = {}; // else the document's own, made larger where the labels need it
    double rientro = 0; // of the text, left and right
    Cassetto cassetto = Solito;

    // From the corner of the page to the far corner of the last label.
    QSizeF ingombro() const
    {
        return {origine.x() + passo.width() * (colonne - 1) + etichetta.width(),
                origine.y() + passo.height() * (righe - 1) + etichetta.height()};
    }
};

} // namespace Word
