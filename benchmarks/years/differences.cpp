/*
 * Compares two readings of a table and tells in words what differs. Rows are paired by position
 * alone, so both readings must come in the same order; with different numbers of rows there is no
 * pairing, and the two counts are the whole answer.
 */
#include "differences.h"

namespace Anni {

QStringList differenze(const QString &tabella, const std::vector<Record> &prima, const std::vector<Record> &dopo)
{
    if (prima.size() != dopo.size())
        return {u"%1 aveva %2 righe e ne ha %3"_s.arg(tabella).arg(prima.size()).arg(dopo.size())};
    // Sorted by column name, so the same changes give the same lines.
    QMap<QString, std::pair<int, QString>> colonne; // how often, and the first change
    for (size_t i = 0; i < prima.size(); ++i) {
        for (const QString &colonna : prima[i].colonne().nomi()) {
            const QString era = prima[i].testo(QStringView(colonna));
            const QString diventa = dopo[i].testo(QStringView(colonna));
            if (era == diventa)
                continue;
            // A column met for the first time starts at 0, and only then is the example kept.
            auto &[volte, esempio] = colonne[colonna];
            if (volte++ == 0)
                esempio = u"[%1] -> [%2]"_s.arg(era.left(40), diventa.left(40));
        }
    }
    QStringList cambiati;
    for (const auto &[colonna, casi] : colonne.asKeyValueRange())
        cambiati << u"%1.%2 cambia %3 volte: %4"_s.arg(tabella, colonna).arg(casi.first).arg(casi.second);
    return cambiati;
}

} // namespace Anni
