#pragma once

#include "platform/database/condition.h"

// One condition on a column of the search grid, as the user put it together.
struct claFiltro
{
    QString Operatore; // one of claCampo::operatori(); empty while the condition is incomplete
    QString Valore; // as typed, or the code of the chosen value
    bool Bool = true; // joined with AND to what comes before, else with OR
};

enum class TipoCampo { Testo, Numero, Euro, Data, Logico };

// One column of the search grid: whether it is shown, and the conditions on it.
struct claCampo
{
    QString Key; // the grid column's key; saved layouts name it
    QString Nome; // the column or expression in the search's statement
    QString descrizione;
    TipoCampo tipo = TipoCampo::Testo;
    bool flDisplay = true;
    bool flNoFiltro = false;
    int VisiblePosition = 0;
    QMap<QString, QString> ValueList = {}; // text for each code, when only these values exist
    std::vector<claFiltro> Filtri = {};

    QStringList operatori() const;
    // The field's conditions as one group to append to a WHERE clause; empty without a complete one.
    Condizione SqlSyntax() const;
    QString DescrizioneFiltri() const;
};

using claCampi = std::vector<claCampo>;

// What frmFiltro takes and hands back.
struct CampiGriglia
{
    QString griglia; // under which name its layouts are saved
    claCampi campi;
};
