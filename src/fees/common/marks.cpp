/*
 * Gives a grid a column of ticks and the buttons that set them, and reads back the ticked rows as
 * records. The ticks live in the grid's model, so buttons and readers share them through it.
 */
#include "fees/common/marks.h"

ColonnaGriglia Quote::colonnaSegni(const QString &titolo)
{
    return {.chiave = u"segno"_s, .titolo = titolo, .larghezza = 2, .aspetto = [](const Record &, Cella &) {}};
}

std::vector<Record> Quote::righeSegnate(const Griglia &griglia)
{
    std::vector<Record> righe;
    for (const int riga : griglia.modello()->segnate())
        righe.push_back(griglia.modello()->record(riga));
    return righe;
}

Elemento Quote::pulsantiSegni(Finestra &finestra, Griglia *griglia, const QString &nomeParziale,
                              const QStringList &testi)
{
    griglia->modello()->impostaSegnabile(true);
    griglia->setSelectionMode(QAbstractItemView::ExtendedSelection);
    // The click handlers run long after this function has returned, so they copy the grid pointer
    // and the flag; only the outer lambdas hold references.
    const auto tutte = [&](bool si, const QString &testo) {
        return finestra.pulsante(u"cmdSeleziona%1"_s.arg(int(si)), testo, [=] { griglia->modello()->segnaTutte(si); });
    };
    const auto evidenziate = [&](bool si, const QString &testo) {
        return finestra.pulsante(nomeParziale + QString::number(int(si)), testo, [=] {
            ModelloGriglia *modello = griglia->modello();
            {
                // Listeners hear nothing while the rows change one by one; the repaint and the
                // single segniCambiati below make up for the blocked signals.
                const QSignalBlocker unaVoltaSola(modello);
                for (const int riga : griglia->selezionate())
                    modello->segna(riga, si);
            }
            griglia->clearSelection();
            griglia->viewport()->update();
            emit modello->segniCambiati();
        });
    };
    return Fila{tutte(true, testi[0]), tutte(false, testi[1]), evidenziate(true, testi[2]),
                evidenziate(false, testi[3]), Spazio{}};
}
