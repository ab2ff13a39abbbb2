#pragma once

#include "platform/database/database.h"

namespace Protocollo {

// A topic with those under it, each level by name.
struct Argomento
{
    int id = 0;
    QString descr;
    bool chiuso = false;
    std::vector<Argomento> figli;
};
// A topic whose parent is hidden or missing hangs at the top.
std::vector<Argomento> alberoArgomenti(Database &db, bool flChiusi);
// The same of any rows with id, id_padre, descr and fl_chiuso.
std::vector<Argomento> comeAlbero(std::vector<Record> righe);

// Shows them all unfolded, with the first one current; with flSelect each has a box to tick. An item holds the topic's
// key under Qt::UserRole and whether it is closed under ruoloChiuso.
inline constexpr int ruoloChiuso = Qt::UserRole + 1;
void RiempiTree(Database &db, QTreeWidget *tvwContenuti, bool flChiusi, bool flSelect);
void mostraAlbero(QTreeWidget *albero, const std::vector<Argomento> &radici, bool flSelect = false); // folded

} // namespace Protocollo
