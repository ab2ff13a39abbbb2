#pragma once

#include "platform/database/condition.h"

// Names as people look them up: ČOK stands at C, CALÒ before CALZOLARI. A list is sorted so by
// "ORDER BY ds_cognome COLLATE nomi"; columns and indexes keep their own collation.

// From one beginning of a name to another, "A" to "L" or "ROSSI M" to "RUSSO": as many letters are compared as were
// typed. An empty one is no limit. To append to a WHERE that has a condition already.
Condizione traNomi(const QString &colonna, const QString &da, const QString &a);

// " AND it begins so", with its accents or without: NICOLO and NICOLÒ find each other. Nothing for an empty box.
Condizione eNomeIniziaCon(const QString &colonna, const QString &scritto);
Condizione nomeContiene(const QString &colonna, const QString &scritto);
