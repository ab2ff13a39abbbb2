#pragma once

#include "ui/dialogue.h"

// Members with a law-818 code are known to the Ministry: whether the change just made is to be recorded for it.
inline bool confermaVariazione818(Dialogo &dialogo)
{
    return dialogo.conferma(u"La variazione di questa anagrafica e` soggetta a comunicazione al Ministero dell'Interno "
                            "di cui alla Legge 818. Vuoi registrare la variazione?"_s);
}
