#pragma once

#include <QString>

// The program campione makes the sample register of an edition, a few dozen people, with its files around the folder
// Db.
void faiCampione(const QString &registro, const QString &edizione);
// ... once for all tests; they copy it.
QString campione(const QString &edizione);
