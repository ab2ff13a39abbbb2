#pragma once

#include "protocol/service/entry.h"

// What an entry must satisfy. These refuse by throwing and some ask, so they come before the save.
namespace Protocollo {

// The rules under which one registers.
struct Regime
{
    int ProtocolloInformatico = 0; // 1: up to two working days back; 2: today only
    bool ModoRecupero = false; // catching up: the number may be typed, the electronic register's rules rest

    static Regime leggi(const Sessione &sessione); // no electronic register without the single numbering
    bool informatico() const { return ProtocolloInformatico != 0 && !ModoRecupero; }
};

// The electronic register takes a new entry on that day; it takes changes today. Neither asks.
void ControllaRegistroGiornaliero(const Sessione &sessione, QDate data);
void controllaGiornoModifica(const Sessione &sessione);

bool conUnita(const Sessione &sessione, QDate data); // entries of that day belong to an organisational unit
Condizione sqlUnitaOperatore(const Sessione &sessione); // name and key of those that the user may use

void ControllaDataProtocollo(const Sessione &sessione, const Voce &voce, const Regime &regime);
void ControllaVoce(const Sessione &sessione, const Voce &voce, const Regime &regime);
// The same for the data that many parties will share.
void ControllaVoceMultipla(const Sessione &sessione, const Voce &voce, const Regime &regime);

} // namespace Protocollo
