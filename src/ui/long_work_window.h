#pragma once

#include "platform/values/long_work.h"

// Shows a LavoroLungo in a progress window. As a step of a work that has its Avanzamento, it keeps that one alive.
LavoroLungo::Spia finestraDelLavoro(const QString &titolo, int totale);

// Clicks and keys that were held back while a step waited for another program come with the next look at the events.
// By themselves they would wait until something else happens on the desk.
void riprendiIlTrattenuto();
