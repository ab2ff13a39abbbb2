#pragma once

#include "ui/grid_model.h"

// A flag told in words, where Formato::Spunta would draw a box.
inline ColonnaGriglia colonnaSiNo(const QString &chiave, const QString &titolo, const QString &no = u"No"_s)
{
    return {.chiave = chiave, .titolo = titolo, .centrata = true, .valori = {{u"0"_s, no}, {u"1"_s, u"Sì"_s}}};
}
