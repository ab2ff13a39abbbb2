#pragma once

// What frmFiltroFPC hands back: the members who lack training credits in the chosen period.
struct NonInRegolaFPC
{
    QSet<int> chiavi;
};
