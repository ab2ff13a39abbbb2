#pragma once

#include "registers/trainees/search/search.h"

namespace Praticanti {

// The codes of the informative data by type, base and detail. Details can be ticked.
class AlberoDati : public QTreeWidget
{
public:
    explicit AlberoDati(Database &db);

    std::vector<DatoInformativo> spuntati() const;
    void svuota();

private:
    std::vector<std::pair<QTreeWidgetItem *, DatoInformativo>> m_dettagli;
};

} // namespace Praticanti
