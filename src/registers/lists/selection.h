#pragma once

#include "core/session.h"

// The members that the user has in his list: handed to prints, exports and letters through the table tmp_rag, of which
// each running program has its own. A draw picks some of them at random.
namespace Selezione {

// Replaces this program's selection; the order stays. Its windows share it: write it just before handing it on.
void scrivi(const Sessione &sessione, const QVariantList &chiavi);
// The same for trainees, in the table tmp_prat.
void scriviPraticanti(const Sessione &sessione, const QVariantList &chiavi);

// Asks how many of so many persons to draw, and draws them: for each person whether he is in. Nothing when the user
// gave up or the number makes no sense.
std::optional<std::vector<bool>> sorteggia(const Sessione &sessione, int persone);
// What prints say about the draw.
QString descrizioneSorteggio(const QString &quando, int sorteggiati);

} // namespace Selezione
