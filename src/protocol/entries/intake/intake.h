#pragma once

#include "protocol/service/attachments.h"
#include "protocol/service/entry.h"

// A new entry from a file. Each intake fills the empty entry that it is given and writes nothing; it asks before
// something is registered twice, and refuses what it can't read.
namespace Protocollo {

struct Acquisizione
{
    Voce voce;
    FileNominati allegati;
    QString FileOrigine; // beside it the sender expects the receipt
    QVariantMap sconosciuto; // an invoice's party not yet in the directory, by the columns of prot_corrispondenti
};

// Any of those below. Another program that hands over a descriptor wants a receipt.
Acquisizione AcquisisciFile(const Sessione &sessione, const Voce &vuota, const QString &percorso,
                            bool daProgramma = false);

Acquisizione AcquisisciMessaggio(const Sessione &sessione, const Voce &vuota, const QString &nome,
                                 const QByteArray &eml);
Acquisizione AcquisisciFatturaPA(const Sessione &sessione, const Voce &vuota, const QString &percorso);
Acquisizione LeggiDescrittore(const Sessione &sessione, const Voce &vuota, const QString &percorso);

bool eMessaggio(const QString &percorso); // .eml or .msg
QByteArray emlDelFile(const QString &percorso);
void ScriviRicevutaFile(const QString &FileOrigine, int numero, QDate data);

// What the intakes share.
bool CercaMittDest(const Sessione &sessione, Voce &voce, const QString &email, const QString &codiceFiscale = {},
                   const QString &partitaIva = {}, const QString &nome = {});
QList<int> argomentiCome(Database &db, const QString &modello);
void chiediSeRegistrato(const Sessione &sessione, Voce &voce, const QString &cosa); // once for the same entry
QString fileInesistente(const QString &percorso);

} // namespace Protocollo
