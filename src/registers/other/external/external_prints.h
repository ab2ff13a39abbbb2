#pragma once

#include "core/session.h"
#include "platform/reports/report.h"
#include "registers/lists/print_layouts.h"

// The prints of external persons. The custom one shows the groups of data that a layout ("prospetto") ticks.
namespace StampaEsterni {

enum Ordine { Nessuno, PerMatricola, PerNome, PerCap };

// Who is to be printed from this workstation: its rows of tmp_simp.
void scegli(const Sessione &sessione, const QVariantList &chiavi);

// The ticks go by the columns that tb_st_simpatizzante and tmp_simp have in common.
inline const ProspettiStampa prospetti{u"tb_st_simpatizzante"_s};

// Writes the layout into the chosen persons' rows, and tells par_simp.rpt whom to print in which order.
void prepara(const Sessione &sessione, Report &report, const QString &nome, QVariantMap spunte, Ordine ordine);

} // namespace StampaEsterni
