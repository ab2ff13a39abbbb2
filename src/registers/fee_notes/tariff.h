#pragma once

#include "platform/database/database.h"

// What the order charges for assessing a fee note. All these amounts are whole units, never Euro.
namespace Tariffa {

struct Diritti
{
    qint64 onorari = 0;
    qint64 spese = 0;
    qint64 bollo = 0;

    bool operator==(const Diritti &) const = default;
};

std::optional<Record> leggi(Database &db); // the one row of tb_parcelle
void salva(Database &db, QVariantMap valori);

// For a note of this amount and kind of work; nothing while there is no tariff.
std::optional<Diritti> calcola(Database &db, qint64 importo, const QString &lavoro);

QString testo(qint64 importo); // "3.000"; nothing for zero

} // namespace Tariffa
