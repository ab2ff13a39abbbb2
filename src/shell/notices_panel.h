#pragma once

#include "core/session.h"

// What needs attention today, for a main window.
QWidget *riquadroAvvisi(const Sessione &sessione);
// Does this whenever another day begins: the program may stay open overnight.
void ogniGiorno(const Sessione &sessione, QWidget *principale, const std::function<void()> &rinnova);
