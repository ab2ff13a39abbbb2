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

Condizione Corsi::conAttestato(const Edizione &edizione, const Ricerca &ricerca)
{
    Condizione suo;
    if (!ricerca.corso.isEmpty())
        suo += eAnche({u"attfreq = ?"_s, {ricerca.corso}});
    if (ricerca.tipo)
        suo +=
            eAnche({u"attfreq IN (SELECT attfreq FROM attestati_frequenza WHERE tip_attfreq = ?)"_s, {ricerca.tipo}});
    if (ricerca.dal.isValid() || ricerca.al.isValid())
        suo += eAnche(traDate(u"dt_corso"_s, ricerca.dal, ricerca.al));
    if (suo.vuota())
        return {};
    return {u"ragioniere.cd_matr IN (SELECT cd_matr FROM %1 WHERE 1%2)"_s.arg(tabellaAttestati(edizione), suo.testo),
            suo.valori};
}
