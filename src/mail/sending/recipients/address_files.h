#pragma once

#include "mail/sender/queue.h"
#include "platform/mail/message.h"

// Recipients who have no record in the register.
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
void ImportaIndirizzi(const Coda &coda, const std::vector<RigaImportata> &righe, QChar canale);

// The contacts that a mail program has exported, by their headings; those with an e-mail address, in name order.
QList<Posta::Indirizzo> leggiRubrica(const QString &percorso);
void aggiungiDallaRubrica(const Coda &coda, const QList<Posta::Indirizzo> &contatti);

} // namespace Spedizione
