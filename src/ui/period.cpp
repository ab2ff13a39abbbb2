/*
 * Compares the days only when both are valid and the first is writable.
 */
#include "ui/period.h"

void esigiPeriodo(CampoData *dal, const CampoData *al)
{
    esigi(!dal->scrivibile() || !dal->valida() || !al->valida() || dal->data() <= al->data(),
          u"La data finale è precedente alla data iniziale"_s, dal);
}
