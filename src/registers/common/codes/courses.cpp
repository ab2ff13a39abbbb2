#include "registers/common/codes/courses.h"

const std::vector<Corsi::Tipo> &Corsi::tipi()
{
    static const std::vector<Tipo> tipi{
        {},
        {u"DL 818/84"_s, QDate(2011, 8, 27), 5, 40},
        {u"DL 81/08"_s, QDate(2008, 5, 15), 5, 40},
        {u"DM 180/10 mediazione"_s},
        {u"Etica e deontologia (Art 7-DPR 137/2012)"_s, {}, 0, 5},
        {u"Valutazione immobiliare"_s},
        {u"Amministratore condominiale"_s},
        {u"Emergenza sismica"_s},
        {u"Certificatore energetico"_s},
        {u"Tecnico competente in acustica"_s},
    };
    return tipi;
}

std::vector<VoceLista> Corsi::voci(const Edizione &edizione)
{
    const bool conTipi = edizione.e({u"LUMERADO", u"TESSAVORNE", u"SOLVARIS", u"FALCORIN"});
    std::vector<VoceLista> voci;
    for (const Tipo &tipo : tipi() | std::views::take(conTipi ? tipi().size() : 1))
        voci.push_back({tipo.nome, int(voci.size())});
    return voci;
}

QString Corsi::tabellaAttestati(const Edizione &edizione)
{
    return edizione.e({u"LUMERADO", u"TESSAVORNE"}) ? u"attestati_frequenza_dich"_s : u"attestati_frequenza_arch"_s;
}

Condizione Corsi::conTipo(const Edizione &edizione, std::optional<int> tipo)
{
    if (!tipo)
        return {};
    return {u"ragioniere.cd_matr IN (SELECT cd_matr FROM %1 JOIN attestati_frequenza USING (attfreq) "
            "WHERE tip_attfreq = ?)"_s.arg(tabellaAttestati(edizione)),
            {*tipo}};
}

Condizione Corsi::conData(const Edizione &edizione, QDate dal, QDate al)
{
    if (!dal.isValid() && !al.isValid())
        return {};
    return {u"ragioniere.cd_matr IN (SELECT cd_matr FROM %1 WHERE dt_corso BETWEEN ? AND ?)"_s.arg(
                tabellaAttestati(edizione)),
            {dal.isValid() ? dal : QDate(1, 1, 1), al.isValid() ? al : QDate(9999, 12, 31)}};
}
