#include "registers/common/codes/fund_states.h"

#include "registers/common/codes/code_lists.h"

QString StatiCassa::cassa(const Edizione &edizione)
{
    return edizione.e({u"TESSAVORNE"}) ? u"EPPI"_s : u"Ente di Previdenza"_s;
}

const std::vector<VoceLista> &StatiCassa::voci(const Edizione &edizione)
{
    const std::vector<VoceLista> &suoi = Elenchi::statiCassa(edizione);
    return suoi.empty() ? Elenchi::statiCassa(Edizione::trova(u"TESSAVORNE"_s)) : suoi;
}

int StatiCassa::codice(const Edizione &edizione, QStringView testo)
{
    const std::vector<VoceLista> &offerti = voci(edizione);
    const auto chiamato = std::ranges::find_if(
        offerti, [testo](const VoceLista &voce) { return voce.testo.compare(testo, Qt::CaseInsensitive) == 0; });
    return chiamato == offerti.end() ? -1 : chiamato->codice.toInt();
}

int StatiCassa::nonIscritto(const Edizione &edizione)
{
    return codice(edizione, u"Non iscritto");
}

QString StatiCassa::sqlStato(const Edizione &edizione)
{
    return u"IIF(COALESCE(iscr_eppi, NULLIF(iscr_cassa_prev, '')) IS NULL, %1, iscr_eppi)"_s.arg(nonIscritto(edizione));
}

bool StatiCassa::conMatricola(const Edizione &edizione, int stato)
{
    return stato != nonIscritto(edizione) && stato != codice(edizione, u"Sconosciuto");
}

QStringList StatiCassa::vecchi(const Edizione &edizione)
{
    QStringList propri;
    for (const VoceLista &voce : Elenchi::statiCassa(edizione))
        propri << voce.testo;
    if (!propri.isEmpty())
        return propri;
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
