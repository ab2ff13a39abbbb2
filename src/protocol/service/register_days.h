#pragma once

#include "core/session.h"
#include "protocol/service/entry_key.h"

// The days of the incoming and outgoing register. One that has its daily register is closed: no entry gets into it or
// out of it any more. What writes entries asks here, inside its transaction; a window may ask earlier, to be polite.
namespace Protocollo {

// The register has one clock, the file server's: a single workstation that is a day ahead would close it for everybody.
QDateTime adesso(const Sessione &sessione);
inline QDate oggi(const Sessione &sessione)
{
    return adesso(sessione).date();
}

// The rules under which one registers.
struct Regime
{
    int ProtocolloInformatico = 0; // 1: up to two working days back; 2: today only
    bool ModoRecupero = false; // catching up: the number may be typed, the electronic register's rules rest

    static Regime leggi(const Sessione &sessione); // no electronic register without the single numbering
    bool informatico() const { return ProtocolloInformatico != 0 && !ModoRecupero; }
};

// How many days back an entry may be dated: two working days.
int MaxGiorniDataProtocollo(QDate oggi);
// Without any, the day before the first one that is due; invalid when that is not set or still to come.
QDate DataUltimoRegistroGiornaliero(const Sessione &sessione, bool flInviato = false);
QDate inizioRegistri(const Sessione &sessione); // the day of the first one, made or due
bool giornoChiuso(const Sessione &sessione, QDate giorno);
// After the last register: the first day with an entry or a change. Invalid without any.
QDate primoGiornoAperto(Database &db, QDate ultimo);

// Of the change log, what the register of that day lists: everything up to its end that none before it does.
Condizione modificheDaElencare(const Sessione &sessione, QDate giorno);

// The entry beside that number in its sequence, whatever lies between.
struct Vicina
{
    Chiave chiave;
    QDate data;
};
std::optional<Vicina> voceVicina(const Sessione &sessione, const Chiave &chiave, bool dopo);
void controllaOrdine(QDate data, const Vicina &vicina, bool dopo); // dates follow the numbers
void controllaAnno(const Chiave &chiave, QDate data);

// May somebody begin a new entry of that day, or change any entry today?
void ControllaRegistroGiornaliero(const Sessione &sessione, QDate data);
void controllaGiornoModifica(const Sessione &sessione);
// How far back the user may date an entry.
void controllaTermini(const Sessione &sessione, QDate data, const Regime &regime);

// May the entry be written with that date: its day is open, not to come, and in order with the numbers beside it?
void controllaNuovaVoce(const Sessione &sessione, const Chiave &chiave, QDate data, const Regime &regime);
void controllaVoceCambiata(const Sessione &sessione, const Chiave &chiave, QDate prima, QDate dopo,
                           const Regime &regime);
// A saved entry's date that no daily register would take. It may be put right whatever the terms say.
bool dataDaCorreggere(const Sessione &sessione, const Chiave &chiave, QDate data);

} // namespace Protocollo
