#pragma once

#include "core/session.h"
#include "platform/sheets/sheet_table.h"

// What the communications to national bodies share.
namespace Comunicazioni {

inline const QString aCapo = u"\r\n"_s;
inline const QString fileCsv = u"File CSV (*.csv)"_s;

// First the file, then in one transaction what says that it was sent. When that fails, the file goes again.
void salvaERegistra(Database &db, const QString &percorso, const QByteArray &contenuto,
                    const std::function<void()> &registra);

int registroPredefinito(Database &db);

} // namespace Comunicazioni
