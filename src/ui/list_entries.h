#pragma once

#include "ui/lists.h"

// The entries of a list from a query, first column the text and second the code, after those that are given.
inline std::vector<VoceLista> vociDa(Righe righe, std::vector<VoceLista> voci = {})
{
    for (const Riga &riga : righe)
        voci.push_back({riga.testo(0), riga.valore(1)});
    return voci;
}
