#pragma once

#include "platform/reports/layout.h"

// Divides the room of the columns marked "adatta" among them by what these rows and their headings need. What begins at
// the same place from the left is one column.
void adattaColonne(LayoutReport &layout, const std::vector<std::vector<QVariant>> &righe);
