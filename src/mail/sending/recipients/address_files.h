#pragma once

#include "mail/sender/queue.h"
#include "platform/mail/message.h"

// Recipients who have no record in the register. What adds them to a list returns it: the first ones begin it.
namespace Spedizione {

struct RigaImportata
{
    QString Denominazione;
    QString Email1;
    QString Email2;
    QStringList Annotazioni; // what is wrong with it
};

// Name and one or two addresses by their position, under a line of headings.
std::vector<RigaImportata> leggiIndirizziCsv(const QString &percorso);
Coda ImportaIndirizzi(Coda elenco, const std::vector<RigaImportata> &righe, QChar canale);

// The contacts that a mail program has exported, by their headings; those with an e-mail address, in name order.
QList<Posta::Indirizzo> leggiRubrica(const QString &percorso);
Coda aggiungiDallaRubrica(Coda elenco, const QList<Posta::Indirizzo> &contatti);

} // namespace Spedizione
