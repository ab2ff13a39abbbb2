#pragma once

#include "core/session.h"
#include "registers/lists/print_layouts.h"

// The print of this workstation's chosen trainees, with the groups of data that a saved layout ("prospetto") ticks.
namespace StampaPraticanti {

enum Ordine { PerNumero, PerNome, PerCap };

// Each group's column, in tb_st_praticante and tmp_prat alike, and its caption.
const std::vector<std::pair<QString, QString>> &gruppi();

inline const ProspettiStampa prospetti{u"tb_st_praticante"_s};

// Writes the layout and each one's place in the print into the chosen trainees' rows of tmp_prat.
void prepara(const Sessione &sessione, const Record &prospetto, Ordine ordine);
void stampa(const Sessione &sessione, const Record &prospetto, Ordine ordine, bool anteprima, QWidget *padre);

} // namespace StampaPraticanti
