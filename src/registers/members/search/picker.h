#pragma once

#include "registers/members/search/criteria.h"

// What the person picker does for its openers, by operation code.
struct OperazioneScelta
{
    enum Dopo { RestaAperta, Chiudi };

    QString codice;
    QString finestra; // opened with the member; empty: the opener gets him back
    Dopo dopo = Chiudi;
    QString stato; // the only status that makes sense; empty: the user chooses

    static const OperazioneScelta &trova(const QString &codice); // an unknown code does nothing and stays open
};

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
