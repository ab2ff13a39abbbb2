#pragma once

#include "core/session.h"

namespace Quote {

// The tax roll that dues are collected on; all empty for those collected otherwise. frmQuoteRuolo takes it and hands it
// back.
struct DatiRuolo
{
    QString anno;
    QString mese; // two digits
    QString tipo; // P or S
    QString tributo;

    bool operator==(const DatiRuolo &) const = default;
};

// The payment kinds whose dues are collected through a tax roll.
QSet<QString> tipiARuolo(Database &db);
bool aRuolo(Database &db, const QString &tipoPagamento);

// Asks the user for the roll when the kind needs one; nothing when he gave up.
std::optional<DatiRuolo> chiediRuolo(const Sessione &sessione, const QString &tipoPagamento, const DatiRuolo &proposti,
                                     QWidget *padre);

// The name of a roll's type, and of an emission's: "Principale", "Suppletivo".
QString DescrizioneTipoRuolo(const QString &tipo);

} // namespace Quote
