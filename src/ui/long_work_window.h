#pragma once

#include "platform/values/long_work.h"

// Shows a LavoroLungo in a progress window. As a step of a work that has its Avanzamento, it keeps that one alive.
LavoroLungo::Spia finestraDelLavoro(const QString &titolo, int totale);
