#include "registers/common/codes/fund_states.h"

#include "registers/common/codes/code_lists.h"

namespace {

int codice(const Edizione &edizione, QStringView testo)
{
    const auto chiamata = [testo](const VoceLista &voce) {
        return voce.testo.compare(testo, Qt::CaseInsensitive) == 0;
    };
    return std::ranges::find_if(StatiCassa::voci(edizione), chiamata)->codice.toInt();
}

} // namespace

const std::vector<VoceLista> &StatiCassa::voci(const Edizione &edizione)
{
    const std::vector<VoceLista> &suoi = Elenchi::statiCassa(edizione);
    return suoi.empty() ? Elenchi::statiCassa(Edizione::trova(u"TESSAVORNE"_s)) : suoi;
}

int StatiCassa::nonIscritto(const Edizione &edizione)
{
    return codice(edizione, u"Non iscritto");
}

bool StatiCassa::conMatricola(const Edizione &edizione, int stato)
{
    return stato != nonIscritto(edizione) && stato != codice(edizione, u"Sconosciuto");
}
