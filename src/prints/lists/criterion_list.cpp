/*
 * Offers the choices for a list of members by specialisation, qualification or instrument, and
 * prepares the report for the one chosen. voci gives each entry a code, which comes back in
 * scelto; ImpostaSelezione turns it into a layout and a further condition, and
 * ElencoIscritti::prepara does the rest. What the code is depends on tipo: a cd_titolo, a position
 * in qualifiche or the instrument's own text.
 */
#include "prints/lists/criterion_list.h"

#include "registers/common/codes/code_lists.h"
#include "ui/list_entries.h"

namespace {

struct Qualifica
{
    QStringView voce;
    // Empty for Legge 818 alone, and by this perQualifica knows that it needs the other layout.
    QStringView legge; // as the report's heading says it
    QStringView colonna;
    bool tessavorne;
    bool altre; // editions
};

// Their positions are the codes.
constexpr Qualifica qualifiche[]{
    {u"Legge 494/96", u"Legge 494/96", u"legge494/96", true, true},
    {u"Legge 818", u"", u"legge818", true, true},
    {u"Legge 626/94", u"Legge 626/94", u"legge626/94", true, false},
    {u"Legge 46/90", u"Legge 46/90", u"legge46/90", true, false},
    {u"EurEta", u"EurEta", u"eureta", true, false},
    {u"Tecnico acustica amb.", u"Tecnico in acustica amb.", u"fl_acustica", true, false},
    {u"Ruolo Naz. Per. Ass.", u"Ruolo Naz. Periti Assic.", u"fl_RuoloNazAss", true, false},
    {u"Consulente tecnico", u"Consulente tecnico", u"fl_ct", true, false},
    {u"Consulente tecnico del Giudice", u"Cons. tecnico del Giudice", u"fl_ctg", true, false},
    {u"Attività professionale esclusiva", u"Attività prof. esclusiva", u"fl_attivita_ex", true, false},
    {u"Perito del tribunale", u"Perito del Tribunale", u"fl_perito_tribunale", false, true},
    {u"Consulente del tribunale", u"Consulente del Tribunale", u"fl_ctg", false, true},
    {u"Legge 40/2000", u"Legge 40/2000", u"legge40/2000", true, false},
};

Report perQualifica(const Sessione &sessione, const ElencoIscritti &elenco, const Qualifica &qualifica)
{
    // Starts with "and" because it continues a condition, as the other conditions handed to
    // prepara do.
    const QString campo = u" and {ragioniere.%1}"_s.arg(qualifica.colonna);
    // This column is compared as text, so any content counts; the others are tested for True. No
    // heading is offered here.
    if (qualifica.legge.isEmpty())
        return elenco.prepara(sessione, u"elenco818.rpt"_s, {campo + u" <> ''"_s});
    Report report = elenco.prepara(sessione, u"elencoleggi.rpt"_s, {campo + u" = True"_s});
    report.offri(u"Legge"_s, qualifica.legge.toString());
    return report;
}

} // namespace

std::vector<VoceLista> ElencoPerCriterio::voci(const Sessione &sessione, Tipo tipo)
{
    if (tipo == Specializzazione) {
        return vociDa(sessione.db.righe(u"SELECT %1, cd_titolo FROM titolo_studio WHERE tipo_studio = 'D' "
                                        "ORDER BY ds_titolo, ds_specializzazione"_s.arg(Elenchi::titolo)),
                      {{u"(Tutte)"_s, 0}});
    }
    // The instrument's text is both label and code.
    if (tipo == Strumentazione)
        return vociDa(sessione.db.righe(u"SELECT strumentazione, strumentazione FROM strumentazioni ORDER BY 1"_s),
                      {{u"<Tutte>"_s, 0}});
    std::vector<VoceLista> voci;
    for (const Qualifica &qualifica : qualifiche) {
        // The code is the position in the whole table, not among the entries shown. Outside
        // TESSAVORNE the list has four entries with the codes 0, 1, 10 and 11. A row put in the
        // middle would shift the codes after it.
        if (sessione.edizione.e({u"TESSAVORNE"}) ? qualifica.tessavorne : qualifica.altre)
            voci.push_back({qualifica.voce.toString(), int(&qualifica - qualifiche)});
    }
    return voci;
}

Report ElencoPerCriterio::ImpostaSelezione(const Sessione &sessione) const
{
    // Must come before the test for 0: qualifications have no entry for all, and 0 is their first
    // row, Legge 494/96.
    if (tipo == Abilitazione)
        return perQualifica(sessione, elenco, qualifiche[scelto.toInt()]);
    const bool tutte = scelto == QVariant(0);
    if (tipo == Specializzazione) {
        return elenco.prepara(sessione, u"elspecial.rpt"_s,
                              tutte ? Condizione{} : Condizione{u" and {titolo_studio_rag.cd_titolo} = ?"_s, {scelto}});
    }
    // Even the choice of all needs a condition here, to keep out rows without an instrument. For
    // specialisations an empty one is enough.
    return elenco.prepara(sessione, u"strumenti.rpt"_s,
                          tutte ? Condizione{u" and not isnull({strumentazioni_dichiarate.strumentazione})"_s}
                                : Condizione{u" and {strumentazioni_dichiarate.strumentazione} = ?"_s, {scelto}});
}
