#pragma once

#include "core/window.h"

// The window's refusals that name no title get the organisation's word, instead of "Attenzione!".
void intitolaRifiutiAllEnte(Finestra &finestra);
