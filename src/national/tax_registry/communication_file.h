#pragma once

#include "national/tax_registry/options.h"

// What is written of the rows that seleziona() has left in tmpAnaTri.
namespace AnagrafeTributaria {

int selezionati(Database &db);
QString nomeProposto(const Opzioni &opzioni, const QDateTime &adesso);
QByteArray comunicazione(const Sessione &sessione, const Opzioni &opzioni); // supply ORD00: records of 1900 bytes
QString scriviCopiaExcel(Database &db, const QString &comunicazione); // beside that file; returns its path

} // namespace AnagrafeTributaria
