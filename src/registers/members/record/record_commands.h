/*
 * Declares the list of commands that a member's record window offers.
 */
#pragma once

#include "registers/common/people/record_commands.h"

std::vector<ComandoScheda> comandiScheda(const Sessione &sessione);
