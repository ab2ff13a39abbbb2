// The driver's words for grids and other lists of rows.
#include "support/controls.h"
#include "support/driver.h"
#include "ui/grid.h"

// Turns a row number into an index and is the range check for the methods below: a negative or too
// high row gives an invalid index and throws. In a Griglia the index lies in the first column in
// view, elsewhere in column 0.
QModelIndex Pilota::indice(const Nome &nome, const QAbstractItemView *elenco, int riga) const
{
    const auto *griglia = qobject_cast<const Griglia *>(elenco);
    const QModelIndex trovato = elenco->model()->index(riga, griglia ? griglia->colonneInVista().value(0) : 0);
    if (!trovato.isValid())
        throw Impossibile(nome, u"non ha la riga %1: ne ha %2"_s.arg(riga).arg(elenco->model()->rowCount()));
    return trovato;
}

void Pilota::vaiA(const Nome &nome, int riga)
{
    agisci(nome, [&] {
        auto *elenco = come<QAbstractItemView>(nome, prendi(nome));
        elenco->setCurrentIndex(indice(nome, elenco, riga));
    });
}

void Pilota::vaiA(const Nome &nome, QStringView chiave, const QVariant &valore)
{
    const int riga = come<Griglia>(nome, guarda(nome))->modello()->cerca(chiave.toString(), valore);
    // The search comes back negative when no row matches; otherwise the other vaiA() makes the
    // move.
    if (riga < 0)
        throw Impossibile(nome, u"non ha una riga con %1 = %2"_s.arg(chiave, valore.toString()));
    vaiA(nome, riga);
}

void Pilota::seleziona(const Nome &nome, const QList<int> &righe)
{
    agisci(nome, [&] {
        auto *elenco = come<QAbstractItemView>(nome, prendi(nome));
        // NoSelection and SingleSelection are the two lowest values of the enum, so this catches
        // both.
        if (righe.size() > 1 && elenco->selectionMode() <= QAbstractItemView::SingleSelection)
            throw Impossibile(nome, u"non lascia selezionare più righe"_s);
        elenco->clearSelection();
        // Select without Clear adds to the rows before it, hence the clearing above. The last row
        // of the list ends up as the current one, and an empty list just leaves nothing selected.
        for (const int riga : righe)
            elenco->selectionModel()->setCurrentIndex(indice(nome, elenco, riga),
                                                      QItemSelectionModel::Select | QItemSelectionModel::Rows);
    });
}

void Pilota::segna(const Nome &nome, int riga, bool si)
{
    agisci(nome, [&] {
        auto *elenco = come<QAbstractItemView>(nome, prendi(nome));
        // The check mark belongs to column 0 of the model, even when indice() answers with another
        // column because that one is hidden.
        const QModelIndex prima = indice(nome, elenco, riga).siblingAtColumn(0);
        if (!prima.flags().testFlag(Qt::ItemIsUserCheckable) || !prima.data(Qt::CheckStateRole).isValid())
            throw Impossibile(nome, u"non ha righe da spuntare"_s);
        elenco->model()->setData(prima, si ? Qt::Checked : Qt::Unchecked, Qt::CheckStateRole);
    });
}

void Pilota::apriRiga(const Nome &nome, int riga)
{
    agisci(nome, [&] {
        auto *elenco = come<QAbstractItemView>(nome, prendi(nome));
        Controlli::apri(elenco, indice(nome, elenco, riga));
    });
}

void Pilota::apriCella(const Nome &nome, int riga, QStringView chiave)
{
    // Called for its checks: it throws if the column is missing or hidden, so the column number
    // used below is not negative.
    cella(nome, riga, chiave); // it is in sight
    agisci(nome, [&] {
        auto *griglia = come<Griglia>(nome, prendi(nome));
        const QModelIndex sua = indice(nome, griglia, riga).siblingAtColumn(griglia->modello()->colonna(chiave));
        if (!sua.flags().testFlag(Qt::ItemIsEditable))
            return Controlli::apri(griglia, sua);
        // Deferred deletions wait for the event loop. Carried out now, they keep an old box from
        // being found under the same name as the new one.
        QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete); // the box of the last cell
        griglia->setCurrentIndex(sua);
        emit griglia->clicked(sua); // opens its box, which is called "cella"
    });
}

int Pilota::righe(const Nome &nome)
{
    return come<QAbstractItemView>(nome, guarda(nome))->model()->rowCount();
}

// Takes the text from the grid's model, but refuses a column that the user could not see. The row
// is checked by indice().
QString Pilota::cella(const Nome &nome, int riga, QStringView chiave)
{
    const auto *griglia = come<Griglia>(nome, guarda(nome));
    const int colonna = griglia->modello()->colonna(chiave);
    if (colonna < 0 || griglia->isColumnHidden(colonna))
        throw Impossibile(nome, u"non mostra la colonna %1"_s.arg(chiave));
    return griglia->modello()->testo(indice(nome, griglia, riga).row(), colonna);
}

QStringList Pilota::colonna(const Nome &nome, QStringView chiave)
{
    QStringList testi;
    // The rows are counted once, before the loop. The column is checked by cella(), so with no
    // rows an unknown one gives an empty list and no exception.
    for (int riga = 0, quante = righe(nome); riga < quante; ++riga)
        testi << cella(nome, riga, chiave);
    return testi;
}
