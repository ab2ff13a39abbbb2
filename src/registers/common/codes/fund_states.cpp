#include "registers/common/codes/fund_states.h"

#include "registers/common/codes/code_lists.h"

namespace {

// -1 when the record doesn't offer it.
int codice(const Edizione &edizione, QStringView testo)
{
    const std::vector<VoceLista> &voci = StatiCassa::voci(edizione);
    const auto chiamata = std::ranges::find_if(
        voci, [testo](const VoceLista &voce) { return voce.testo.compare(testo, Qt::CaseInsensitive) == 0; });
    return chiamata == voci.end() ? -1 : chiamata->codice.toInt();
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

QString StatiCassa::sqlStato(const Edizione &edizione)
{
    QString casi;
    int vecchio = 0;
    for (const QString &testo : vecchi(edizione)) {
        if (const int suo = codice(edizione, testo); suo >= 0)
            casi += u" WHEN '%1' THEN %2"_s.arg(vecchio).arg(suo);
        ++vecchio;
    }
    return u"COALESCE(iscr_eppi, CASE TRIM(iscr_cassa_prev)%1 END)"_s.arg(casi);
}

QStringList StatiCassa::vecchi(const Edizione &edizione)
{
    if (edizione.e({u"NEBROVA"}))
        return {u"Iscritto"_s, u"Non iscritto"_s, u"Pensionato"_s, u"Sconosciuto"_s};
    const QStringList tutti{u"Iscritto"_s,
                            u"Non iscritto"_s,
                            u"Sconosciuto"_s,
                            u"Iscritto agevolato"_s,
                            u"Pens.In attività"_s,
                            u"Pens. di invalidità in attività"_s,
                            u"Pens. di vecchiaia ant. in attività"_s,
                            u"Pens. di vecchiaia in attività"_s,
                            u"Reiscritto"_s,
                            u"Iscritto altra Cassa di Previdenza"_s};
    return edizione.e({u"KELVANTO", u"DORVALIS", u"MERIDANT", u"CARVENTI", u"GALDRONE"}) ? tutti : tutti.first(3);
}
