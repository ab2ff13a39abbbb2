#pragma once

#include "core/session.h"
#include "platform/database/locks.h"
#include "protocol/service/entry_key.h"

// The numbers of the registers.
namespace Protocollo {

// Held by who numbers an entry, deletes the last one or produces the daily register, until he has committed. Anybody
// else is refused at once.
class BloccoNumerazione
{
public:
    explicit BloccoNumerazione(Database &db);

private:
    std::optional<BloccoTabella> m_blocco;
};

// In that year incoming and outgoing entries share one sequence, and their month is 0.
bool numerazioneUnica(const Sessione &sessione, int anno);
// The next free number of the sequence. It is only safe while BloccoNumerazione is held.
int NewIdProt(const Sessione &sessione, int anno, int mese, const QString &tipo);
bool NumeroDuplicato(const Sessione &sessione, const Chiave &chiave); // an entry of the same sequence has it
int prossimoNumero(const Sessione &sessione, Chiave chiave); // NewIdProt, and past those that are taken
// The numbers given since the backup stand on letters, and a restored register would give them again: before the first
// new entry the user says where to go on. Comes before the lock.
void riprendiNumerazione(const Sessione &sessione, const Chiave &chiave);
// A restored copy lacked some: they may be typed again, whatever the rules of the office.
bool numeriPersi(const Sessione &sessione);

// Each the highest of its table, over all years; invalid and 0 without entries.
struct UltimoProtocollo
{
    QDate data;
    int numero = 0;
};
UltimoProtocollo DataUltimoProtocollo(Database &db, bool flInterno);

// Refuses a wrong day of receipt; asks about a dispatch before the entry, and is False when the user says no.
bool CheckDtRicevSped(Dialogo &dialogo, const QString &tipo, QDate DtProtocollo, QDate DtRicevSped,
                      const QString &IdProt = {});

} // namespace Protocollo
