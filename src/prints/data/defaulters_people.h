#pragma once

#include "prints/data/defaulters.h"

// The half of the defaulters' queries that is about people, over their table as "p".
struct PersoneMorose
{
    QString classe;
    QString tabella;
    QString chiave;
    QString colonne;
    Condizione condizioni; // each begins with AND
    QString ordine;
};

// With the years summed, a member counts as cancelled only by the register he is on.
PersoneMorose personeMorose(const Edizione &edizione, const SceltaMorosi &scelta, bool anniSommati);
