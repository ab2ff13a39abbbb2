#pragma once

#include "letters/engine/letters.h"

// Reminders to the trainees whose attestation is late. They have ten days after its due date.
namespace SollecitiPrat {

enum Termine { InScadenza, Scaduti, Tutti };

// The due dates, and the marks of those who were reminded, as their events say. Nothing for who may only look.
void allinea(const Sessione &sessione);
// With "scaduto": the ten days are over.
Condizione CercaScadenze(QDate oggi, Termine termine, bool soloDaSollecitare);

Lettera StampaLetteraSollecito(const Sessione &sessione, const QString &modello, int cdMatr, Firma firma);
// To each of these rows of the search, in one document.
DocumentoWord lettere(const Sessione &sessione, const std::vector<Record> &scelti, bool intestate, Firma firma);
void registra(const Sessione &sessione, const QVariantList &praticanti); // once their letters exist

} // namespace SollecitiPrat
