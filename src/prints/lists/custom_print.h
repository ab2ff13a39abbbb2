#pragma once

#include "core/session.h"
#include "platform/reports/report.h"
#include "registers/lists/print_layouts.h"

// Prints of the chosen members that the user composes from groups of data, and keeps under a name for everybody.
namespace StampaPersonalizzata {

struct GruppoDati
{
    QString colonna; // its tick in tb_st_ragioniere
    QString etichetta;
    QString valore; // in SQL, over ragioniere
};
std::vector<GruppoDati> gruppi(const Sessione &sessione);

inline const ProspettiStampa prospetti{u"tb_st_ragioniere"_s};

enum Ordine { PerNumero, PerCognome, PerDataIscrizione, PerDataNascita };
// For the members that this workstation has chosen. A few groups stand in columns, more of them under one another.
Report prepara(const Sessione &sessione, const QString &nome, const QVariantMap &spunte, Ordine ordine);

} // namespace StampaPersonalizzata
