#pragma once

#include "platform/mail/imap.h"
#include "ui/grid_model.h"

// The messages that wait to be registered, as rows for a grid. The column "chiave" is the file's name or the UID.
namespace Protocollo {

struct PostaInAttesa
{
    std::vector<ColonnaGriglia> colonne;
    QList<QVariantList> righe;
};

// Those not yet registered come first. A file that can't be read has its row too.
PostaInAttesa ElencoFileDaProtocollare(const Sessione &sessione, const QString &tipo, const QString &cartella);
// The newest first.
PostaInAttesa LeggiCasellaImap(Database &db, const QString &tipo, Posta::Imap &casella, const QString &cartella,
                               QDate dal);

} // namespace Protocollo
