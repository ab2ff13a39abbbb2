#pragma once

#include "exchange/unload/members/groups.h"

// Each edition's table: its groups in the order of their columns. Consents and stamps close every one of them.
namespace Scarico {

struct GruppoDati
{
    Casella casella;
    Dati dati;
    std::optional<bool> preso = {}; // where its box alone does not decide
};
using GruppiDati = QList<GruppoDati>;

// Columns that depend on another box, a setting or the customer.
inline Dati solo(bool se, const Dati &dati)
{
    return se ? dati : Dati();
}

GruppiDati tessavorne(const Contesto &in);
GruppiDati lumerado(const Contesto &in);
GruppiDati solvaris(const Contesto &in);
GruppiDati sevrante(const Contesto &in);
GruppiDati quintave(const Contesto &in);
GruppiDati falcorin(const Contesto &in);
GruppiDati zorvante(const Contesto &in);
GruppiDati palmerodeEBelmirax(const Contesto &in);
GruppiDati collegio(const Contesto &in);
GruppiDati kelvanto(const Contesto &in);
GruppiDati dorvalis(const Contesto &in);
GruppiDati meridant(const Contesto &in);
GruppiDati nebrovaECarventi(const Contesto &in);

// How most tables begin: name, birth, death and sex.
GruppiDati anagrafica();
// ... and how many go on, from the marital status to the VAT number.
struct Recapiti
{
    bool pressoStudio = false;
    bool unaLinea = false; // one telephone and one fax for each address
    Dati dopoResidenza = {};
    Dati posta = email();
};
GruppiDati anagraficaERecapiti(const Recapiti &con = {});

} // namespace Scarico
