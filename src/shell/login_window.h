#pragma once

#include "core/session.h"

// Asks who works at this workstation; nothing when he gave up. On a register without an administrator it makes one.
std::optional<Utente> chiediAccesso(const Sessione &sessione);
