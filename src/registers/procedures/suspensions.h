#pragma once

#include "core/session.h"
#include "national/link/national_register.h"
#include "registers/common/status/history.h"
#include "registers/procedures/applications.h"

// Suspensions of a member and their end. Both are recorded with the deliberation itself: nobody applies for them.
namespace Sospensioni {

inline const QString dataErrata = u"La data digitata non e' corretta !"_s;

struct Delibera
{
    bool revoca = false; // ends the open suspension
    int cdMatr = 0;
    bool elencoSpeciale = false;
    QVariantMap dati; // columns of tb_domande_rag
};

struct Aperta
{
    std::optional<int> numero; // old ones have none
    QDate dal;
    QDate al; // invalid: without end
};
// The suspension that lasts on one of these days; on any from the first, without a last one.
std::optional<Aperta> aperta(const Storia &storia, bool elencoSpeciale, QDate dal, QDate al = {});

void controlla(const Sessione &sessione, const Delibera &delibera); // throws a Rifiuto that names the column at fault
// A suspension over an open one replaces its dates.
void registra(const Sessione &sessione, const Delibera &delibera);

// The suspensions of a member on a register, or their ends, newest first.
Condizione elenco(int cdMatr, bool elencoSpeciale, bool revoche);
void elimina(const Sessione &sessione, const Record &elencata);
// The member's national record holds its date already.
bool comunicata(Database &db, const clsAlboUnico &nazionale, qint64 evento);

} // namespace Sospensioni
