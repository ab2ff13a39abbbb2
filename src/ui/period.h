#pragma once

#include "ui/fields.h"

// Refuses a period that ends before it begins. Either day may be missing, or not asked for.
void esigiPeriodo(CampoData *dal, const CampoData *al);
