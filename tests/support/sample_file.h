#pragma once

#include <QString>

// The sample register of an edition, a few dozen people, with its files around the folder Db. The program campione
// makes it once for all tests; they copy it.
QString campione(const QString &edizione);
