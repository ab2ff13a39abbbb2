#pragma once

#include "core/session.h"

// What needs attention today, for a main window.
QWidget *riquadroAvvisi(const Sessione &sessione);
