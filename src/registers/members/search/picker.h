#pragma once

#include "registers/lists/picker_operations.h"
#include "registers/members/search/criteria.h"

// The picker's search: one register, fewer columns than the register search.
struct RicercaPersona
{
    bool elencoSpeciale = false;
    QString operazione;
    QString stato = u"IS"_s; // IS, CA, SO, I+S, empty for all
    int nrAlbo = 0; // 0 all
    CriteriPersona persona;
    int numero = 0;
    Condizione altriCriteri;
    bool perNumero = false; // order
    bool discendente = false;

    Condizione istruzione(const Edizione &edizione) const;

private:
    Condizione status() const;
};
