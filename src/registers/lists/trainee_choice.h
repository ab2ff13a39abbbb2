#pragma once

// What RicPrat may take: the state that is ticked when it opens, where the operation doesn't say so by itself. It hands
// back class P, the key and the name. A key may be negative: only 0 is nobody.
struct PraticantiCercati
{
    QString stato; // IS, CA, FP, IN, PD
};
