#pragma once

#include "core/session.h"

// Files that nobody owns lie under a number that is given to somebody: those of a save that was cut off, or of what a
// restored register has lost, and then they are the only copy. They go to a new folder of Scan/SenzaProtocollo, whose
// name begins so.
void accantona(const Cartelle &cartelle, const QString &nome, const QStringList &file);

// On the same disk. Throws where something has that name already.
void spostaFile(const QString &da, const QString &a);
