#pragma once

#include "core/session.h"
#include "platform/reports/report.h"

// Prints of the chosen members that the user composes from groups of data, and keeps under a name for everybody.
namespace StampaPersonalizzata {

struct GruppoDati
{
    QString colonna; // its tick in tb_st_ragioniere
    QString etichetta;
    QString valore; // in SQL, over ragioniere
};
std::vector<GruppoDati> gruppi(const Sessione &sessione);

std::optional<Record> leggi(Database &db, const QString &nome);
void salva(Database &db, const QString &nome, QVariantMap spunte); // refuses a name that is taken
void elimina(Database &db, const QString &nome);

enum Ordine { PerNumero, PerCognome, PerDataIscrizione, PerDataNascita };
// For the members that this workstation has chosen. A few groups stand in columns, more of them under one another.
Report prepara(const Sessione &sessione, const QString &nome, const QVariantMap &spunte, Ordine ordine);

} // namespace StampaPersonalizzata
