#pragma once

#include "mail/cards/card.h"
#include "mail/cards/card_layout.h"
#include "mail/cards/selection.h"

namespace Tesserini {

// This user's card printer; empty for the default one.
QString stampanteScelta();
void scegliStampante(const QString &nome);

enum class Resa { Intero, SoloBanda };

// One card as a job of its own, laid out as the user sees it.
void stampa_tesserino(const Sessione &sessione, const Tesserino &tesserino, const Impaginazione &impaginazione,
                      Resa resa);

// One job, or one for each card where the printer wants that. A card that can't be printed is named and takes no page.
// The function hears of each card's row before its turn; when it says False, what is not sent yet is dropped.
void EseguiStampa(const Sessione &sessione, const Selezione &selezione, Resa resa,
                  const std::function<bool(const Record &)> &prosegui = {});

} // namespace Tesserini
