#pragma once

#include "core/session.h"

// The print of this workstation's chosen trainees, with the groups of data that a saved layout ("prospetto") ticks.
namespace StampaPraticanti {

enum Ordine { PerNumero, PerNome, PerCap };

// Each group's column, in tb_st_praticante and tmp_prat alike, and its caption.
const std::vector<std::pair<QString, QString>> &gruppi();

std::optional<Record> prospetto(Database &db, const QString &nome);
void esigiNuovo(Database &db, const QString &nome);
void salvaProspetto(Database &db, const QString &nome, QVariantMap spunte);
void eliminaProspetto(Database &db, const QString &nome);

// Writes the layout and each one's place in the print into the chosen trainees' rows of tmp_prat.
void prepara(const Sessione &sessione, const Record &prospetto, Ordine ordine);
void stampa(const Sessione &sessione, const Record &prospetto, Ordine ordine, bool anteprima, QWidget *padre);

} // namespace StampaPraticanti
