#pragma once

#include "core/session.h"
#include "platform/database/table_rows.h"
#include "platform/reports/report.h"
#include "protocol/service/parties.h"

// Lists of correspondents: named groups of parties that one entry reaches together.
namespace Liste {

RigheTabella tabella(); // without the hand-made list, which is no list of the user's
// A list that entries name stays as it is. The verb is "modificarla" or "cancellarla".
void esigiNonMovimentata(Database &db, int lista, const QString &verbo);
void rinomina(Database &db, Record &letta, const QVariantMap &cambiati);
void elimina(Database &db, const Record &letta); // with its members
bool vuota(Database &db, int lista);

// id, denominazione, attenzione, tipo, indirizzo, cap, citta, provincia; by name.
QString sqlComponenti(const Sessione &sessione, int lista, bool inStampa = false);
// id and denominazione of the parties of one kind who are not in it yet.
Condizione aggiungibili(const Sessione &sessione, int lista, const QString &tipo);
void aggiungi(Database &db, int lista, const Protocollo::Corrispondente &componente);
void togli(Database &db, int lista, const Protocollo::Corrispondente &componente);
void svuota(Database &db, int lista);

Report stampa(const Sessione &sessione, int lista);

// What the windows that add to a list may take: how to tell the one under them of each addition.
struct DopoAggiunta
{
    std::function<void()> avvisa = [] {};
};

} // namespace Liste
