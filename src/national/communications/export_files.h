#pragma once

#include "core/session.h"
#include "platform/sheets/sheet_writer.h"

// What the communications to national bodies share.
namespace Comunicazioni {

inline const QString aCapo = u"\r\n"_s;
inline const QString fileExcel = u"File Excel (*.xls)"_s;
inline const QString fileCsv = u"File CSV (*.csv)"_s;

// Stops without a word when the user gives up.
QString scegliFile(Dialogo &dialogo, const QString &titolo, const QString &proposta, const QString &filtro);

struct Tabella
{
    std::vector<ColonnaFoglio> colonne;
    std::vector<QVariantList> righe;

    void scrivi(const QString &percorso, const QString &foglio) const;
};

// First the file, then in one transaction what says that it was sent. When that fails, the file goes again.
void salvaERegistra(Database &db, const QString &percorso, const QByteArray &contenuto,
                    const std::function<void()> &registra);

int registroPredefinito(Database &db);

} // namespace Comunicazioni
