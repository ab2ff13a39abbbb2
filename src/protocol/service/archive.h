#pragma once

#include "protocol/service/deposit.h"

// The documents of a person, a group or a procedure: a row of documenti each, and a file named after its key.
namespace Archivio {

// "ROSSI ANNA (Ravi)"; empty for a class without a name.
QString nomeProprietario(Database &db, const QString &classe, int cdMatr);
QString percorso(const Sessione &sessione, const Record &documento);

// The row and a copy of the file, both or neither. Returns its key.
qint64 NuovoDocumento(const Sessione &sessione, const QVariantMap &valori, const QString &file, bool modificabile);
// Refuses when the file is missing: the row is the only trace of it.
void elimina(const Sessione &sessione, const Record &documento);
// The files of all of a person's documents, to go with the transaction that deletes him.
Protocollo::Deposito fileDi(const Sessione &sessione, QStringView classe, int cdMatr);

} // namespace Archivio
