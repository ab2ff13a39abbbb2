/*
 * Builds the opening groups that several edition tables share, in the order of their columns. The
 * longer list starts with the shorter one, so a change to anagrafica reaches both.
 */
#include "exchange/unload/members/editions.h"

namespace Scarico {

GruppiDati anagrafica()
{
    return {{Nominativo, nominativo()}, {Nascita, nascita()}, {Decesso, decesso()}, {Sesso, {sesso()}}};
}

GruppiDati anagraficaERecapiti(const Recapiti &con)
{
    // The columns of dopoResidenza join the Residenza group and so go with its box.
    const GruppiDati recapiti{
        {StatoCivile, {statoCivile()}},
        {Corrispondenza, corrispondenza({})},
        {AltriRecapiti, altriRecapiti(u"C")},
        {RecapitoProf, studio(con.pressoStudio)},
        {TelStudio, telefoniStudio(con.unaLinea)},
        {Residenza, residenza() + con.dopoResidenza},
        {TelResidenza, telefoniResidenza(con.unaLinea)},
        {Email, con.posta},
        {CodiceFiscale, {codiceFiscale()}},
        {PartitaIva, {partitaIva()}},
    };
    return anagrafica() + recapiti;
}

} // namespace Scarico
