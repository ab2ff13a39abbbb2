#pragma once

#include "core/session.h"
#include "platform/reports/report.h"

// Work groups and commissions: class G, table gruppi.
namespace Gruppi {

inline constexpr int sottocommissione = 10; // the one category whose groups have a parent

// The lists have the group's code AS cd_matr. In the last two a group with any cessation date is ceased.
Condizione elenco();

// What frmLGrup takes to list the groups found; it hands back the code that was picked.
struct Ricerca
{
    QVariantMap esempio; // by column

    Condizione istruzione(bool ancheCessati) const;
};
// A row for each of the person's appointments as head, or one without.
Condizione dellaPersona(const QString &classe, int chiave, bool ancheCessati);

// A new group, or the changes to the one that was read. Returns its code.
int salva(const Sessione &sessione, std::optional<Record> &letto, QVariantMap valori);
// With its members, heads and meetings. Its sub-commissions keep the parent's code.
void elimina(Database &db, int gruppo);

// Tells stmgrp.rpt what to print: one group, or all of them for 0.
void preparaStampa(const Sessione &sessione, Report &report, int gruppo);

} // namespace Gruppi
