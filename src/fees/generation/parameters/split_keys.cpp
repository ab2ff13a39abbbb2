/*
 * Translates between the boxes that a user ticks and the fields of Criteri, and lists the values
 * of a key. con ties a box to its field; spuntato and spunta both rely on it, so testing and
 * setting a box follow the same mapping. spunta also resolves conflicts between boxes. offerto
 * decides separately which boxes suit an edition and its subjects.
 */
#include "fees/generation/parameters/split_keys.h"

#include "registers/common/codes/code_lists.h"
#include "ui/list_entries.h"

namespace Quote {

namespace {

// These boxes share the one field suddivisione, as the dates below share iscrizione, so ticking
// one replaces another of its group: Sezione ticked after Tribunale leaves Sezione alone.
const QMap<Criterio, Suddivisione> chiavi{{Criterio::Tribunale, Suddivisione::Tribunale},
                                          {Criterio::Sezione, Suddivisione::Sezione},
                                          {Criterio::StatoCassa, Suddivisione::StatoCassa},
                                          {Criterio::Categoria, Suddivisione::Categoria}};
const QMap<Criterio, DataIscrizione> date{{Criterio::Iscrizione, DataIscrizione::Iscrizione},
                                          {Criterio::PrimaIscrizione, DataIscrizione::Prima},
                                          {Criterio::Anzianita, DataIscrizione::Anzianita}};

// With si false the shared field is emptied whichever box had set it, so the caller must first
// make sure that this box is the one ticked. A criterion added to the enum without a branch here
// would end up as abilitazione.
Criteri con(Criteri criteri, Criterio criterio, bool si)
{
    if (chiavi.contains(criterio))
        criteri.suddivisione = si ? chiavi[criterio] : Suddivisione::Nessuna;
    else if (date.contains(criterio))
        criteri.iscrizione = si ? date[criterio] : DataIscrizione::Nessuna;
    else if (criterio == Criterio::Nascita)
        criteri.nascita = si;
    else
        (criterio == Criterio::QuotaUnica ? criteri.quotaUnica : criteri.abilitazione) = si;
    return criteri;
}

std::vector<VoceLista> vociChiave(const Sessione &sessione, Suddivisione suddivisione)
{
    switch (suddivisione) {
    case Suddivisione::Tribunale: return vociDa(sessione.db.righe(Elenchi::tribunali));
    case Suddivisione::Sezione:
        return vociDa(sessione.db.righe(
            u"SELECT MIN(NomeSezione), UPPER(sezione) FROM tb_Settori WHERE AppName = ? AND sezione <> '' "
            "GROUP BY sezione"_s,
            sessione.edizione.codice));
    case Suddivisione::StatoCassa: return Elenchi::statiCassa(sessione.edizione);
    case Suddivisione::Categoria: return Elenchi::vociCategorie(sessione);
    case Suddivisione::Nessuna: break;
    }
    return {};
}

} // namespace

bool offerto(Criterio criterio, const Edizione &edizione, Soggetti soggetti)
{
    const bool membri = iscritti(soggetti);
    switch (criterio) {
    case Criterio::QuotaUnica:
    case Criterio::Iscrizione: return true;
    case Criterio::Nascita: return soggetti != Soggetti::Societa;
    case Criterio::PrimaIscrizione:
    case Criterio::Tribunale: return membri;
    case Criterio::Anzianita: return membri && edizione.e({u"DORVALIS"});
    case Criterio::Sezione:
        return membri && edizione.e({u"DORVALIS", u"FALCORIN", u"SOLVARIS", u"CARVENTI", u"NEBROVA", u"GALDRONE"});
    case Criterio::StatoCassa:
    case Criterio::Categoria: return membri && edizione.e({u"NEBROVA"});
    case Criterio::Abilitazione: return membri && !edizione.e({u"NEBROVA"});
    }
    return false;
}

// A box counts as ticked when ticking it again would change nothing.
bool spuntato(Criterio criterio, const Criteri &criteri)
{
    return con(criteri, criterio, true) == criteri;
}

Criteri spunta(Criteri criteri, Criterio criterio, bool si, Soggetti soggetti)
{
    // Without this test, clearing Tribunale while Sezione is the key would wipe Sezione.
    if (!si)
        return spuntato(criterio, criteri) ? con(criteri, criterio, false) : criteri;
    // Each of these excludes all the rest, in both directions: ticking Abilitazione drops a date,
    // and ticking a date drops Abilitazione.
    const auto stannoSoli = {Criterio::QuotaUnica, Criterio::Categoria, Criterio::Abilitazione};
    if (std::ranges::any_of(stannoSoli, [&](Criterio solo) { return solo == criterio || spuntato(solo, criteri); }))
        criteri = {};
    // In a conflict the box just ticked wins. With Tribunale and Nascita set, ticking Iscrizione
    // drops Nascita; ticking Tribunale when both dates are set drops the registration date and
    // keeps Nascita.
    criteri = con(criteri, criterio, true);
    // Both dates together are the new-member model, which is for members and has no key.
    if (criteri.nascita && criteri.perIscrizione() && (criteri.perChiave() || !iscritti(soggetti)))
        criteri = con(criteri, date.contains(criterio) ? Criterio::Nascita : Criterio::Iscrizione, false);
    return criteri;
}

std::vector<VoceLista> valoriChiave(const Sessione &sessione, Suddivisione suddivisione)
{
    std::vector<VoceLista> voci = vociChiave(sessione, suddivisione);
    for (VoceLista &voce : voci)
        voce.codice = voce.codice.toString();
    return voci;
}

} // namespace Quote
