#pragma once

#include "fees/generation/yearly/run.h"

// The members' run of the customer QZA-04: one due each, by three bands of age, and a small fixed one for new parents.
namespace Quote {

bool perFasceDiEta(const Sessione &sessione, Soggetti soggetti);
Euro quotaPerEta(const ParametriQuota &parametri, QDate nascita);

// It asks its own questions and ends with its own summary. False when the user gave up.
bool genera_quote_QZA_04(const Sessione &sessione, const Emissione &emissione);

} // namespace Quote
