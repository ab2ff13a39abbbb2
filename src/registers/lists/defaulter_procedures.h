#pragma once

// What frmDisciplinare takes to begin a procedure against each of these members.
struct ProcedimentoMorosi
{
    struct Moroso
    {
        int cdMatr = 0;
        QString anni; // that he has not paid: "2019", "2017-2019"
    };
    std::vector<Moroso> morosi;
};
