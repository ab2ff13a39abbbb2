/*
 * Writes the headings and then each row of a grid as lines of text in the ANSI encoding, with the
 * columns that are in view. Each cell passes through pulisciCampo(), so separators and line ends
 * in the file are only those written here.
 */
#include "ui/grid_export.h"

#include "platform/values/ansi.h"
#include "platform/values/csv_field.h"
#include "platform/values/files.h"

namespace {

// Nothing is quoted: what would part fields or lines becomes a blank.
QString pulisciCampo(QString testo)
{
    // "a;b" becomes "a b". This precedes the closing semicolon, which has to stay.
    for (QChar &c : testo) {
        if (c < u' ' || c == u';')
            c = u' ';
    }
    return senzaFormula(testo) + u';';
}

} // namespace

void esportaGriglia(const Griglia &griglia, const QString &percorso, const std::function<void(int)> &avanti)
{
    componiFile(percorso, [&](QIODevice &file) {
        const auto scrivi = [&file](const QString &riga) { file.write(inAnsi(riga + u"\r\n"_s)); };
        const ModelloGriglia &modello = *griglia.modello();
        const QList<int> colonne = griglia.colonneInVista();
        QString intestazione;
        for (const int colonna : colonne)
            intestazione += pulisciCampo(modello.colonne()[size_t(colonna)].titolo);
        scrivi(intestazione);
        int percento = 0;
        for (int riga = 0; riga < griglia.righe(); ++riga) {
            QString testo;
            for (const int colonna : colonne)
                testo += pulisciCampo(modello.testo(riga, colonna));
            scrivi(testo);
            // Reckoned in 64 bits, as rows times 100 overflows an int beyond 21 million rows. Of
            // 300 rows the third gives 1, and "avanti" is called only when the number changes.
            const int fatto = int((riga + 1) * qint64(100) / griglia.righe());
            if (std::exchange(percento, fatto) != fatto && avanti)
                avanti(fatto);
        }
    });
}
