/*
 * Sets anew the width and place of the adjustable columns of a report, from the text they will
 * hold. Objects are grouped by their left edge, measured over headings and rows, given a width by
 * dividi and then laid out again from left to right. The layout is changed in place, and without
 * rows it stays as it was.
 */
#include "platform/reports/columns.h"

namespace {

constexpr double stacco = 3;
constexpr double staccoAlPiu = 10; // further apart, a line is hard to follow

struct Colonna
{
    std::vector<OggettoReport *> oggetti;
    double larghezza = 0;
};

// The edges must be exactly equal to make one column, and the map keeps them from left to right.
// The pointers lead into the layout's own vectors, which must not grow or shrink meanwhile.
std::map<double, Colonna> colonneDa(LayoutReport &layout)
{
    std::map<double, Colonna> colonne;
    for (std::vector<SezioneReport> *sezioni : {&layout.pagina.testata, &layout.dettagli}) {
        for (SezioneReport &sezione : *sezioni) {
            for (OggettoReport &oggetto : sezione.oggetti) {
                if (oggetto.adatta)
                    colonne[oggetto.area.left()].oggetti.push_back(&oggetto);
            }
        }
    }
    return colonne;
}

// The narrow ones keep what they need, the others share what is left.
void dividi(std::vector<Colonna *> colonne, double spazio)
{
    // Sorting a copy leaves the caller's order alone. Needs of 10, 50 and 80 in a room of 100: the
    // first keeps 10, the second is cut to 90 / 2 = 45, and the third gets the last 45.
    std::ranges::sort(colonne, {}, &Colonna::larghezza);
    for (auto resta = double(colonne.size()); Colonna * colonna : colonne) {
        colonna->larghezza = std::min(colonna->larghezza, spazio / resta--);
        spazio -= colonna->larghezza;
    }
}

} // namespace

void adattaColonne(LayoutReport &layout, const std::vector<std::vector<QVariant>> &righe)
{
    std::map<double, Colonna> colonne = colonneDa(layout);
    if (righe.empty())
        return;
    double destra = 0;
    std::vector<Colonna *> piene;
    for (auto &[sinistra, colonna] : colonne) {
        for (const OggettoReport *oggetto : colonna.oggetti) {
            const StileStampa &stile = layout.stili[size_t(oggetto->stile)];
            const auto serve = [&](const QString &testo) {
                colonna.larghezza = std::max(colonna.larghezza, stile.larghezza(testo) + 0.1);
            };
            destra = std::max(destra, oggetto->area.right());
            if (oggetto->tipo == OggettoReport::Testo)
                serve(oggetto->contenuto);
            for (const auto &valori : righe) {
                if (oggetto->tipo == OggettoReport::Campo)
                    serve(testoDi(valori[size_t(oggetto->colonna)], oggetto->formato));
            }
        }
        // An empty text still needs the 0.1 of margin, so a column with no more than that has
        // nothing to show. It gets no share and its objects are not moved.
        if (colonna.larghezza > 0.1)
            piene.push_back(&colonna);
    }

    double sinistra = colonne.begin()->first;
    const auto stacchi = double(piene.size()) - 1;
    dividi(piene, destra - sinistra - stacco * stacchi);
    double libero = destra - sinistra;
    for (const Colonna *colonna : piene)
        libero -= colonna->larghezza;
    for (const Colonna *colonna : piene) {
        for (OggettoReport *oggetto : colonna->oggetti)
            oggetto->area = QRectF(sinistra, oggetto->area.top(), colonna->larghezza, oggetto->area.height());
        // Two columns of 20 and 30 in a room of 100 leave 50 free, but the gap stops at 10 and the
        // rest stays blank on the right. Where dividi had to cut, the gap is the 3 set aside for
        // it.
        sinistra += colonna->larghezza + std::min(staccoAlPiu, libero / stacchi);
    }
}
