#pragma once

class Database;

namespace Quote {

// The tax roll that dues are collected on; all empty for those collected otherwise. frmQuoteRuolo takes it and hands it
// back.
struct DatiRuolo
{
    QString anno;
    QString mese; // two digits
    QString tipo; // P or S
    QString tributo;
};

// Dues of this payment kind are collected through a tax roll.
bool aRuolo(Database &db, const QString &tipoPagamento);

// The name of a roll's type, and of an emission's: "Principale", "Suppletivo".
QString DescrizioneTipoRuolo(const QString &tipo);

} // namespace Quote
