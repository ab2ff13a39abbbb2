#pragma once

#include "mail/sender/queue.h"

// From a recipient's record to the channel and the address that he is written to.
namespace Spedizione {

// For every row of the list, by the channel that it was handed over for. A row whose record is gone is marked, and
// deleted the next time. Returns how many rows are of a class that nobody knows.
int RisolviRecapiti(const Coda &coda, QChar canale);

// Before a sending: an address of a row for e-mail or certified mail that its record no longer has is replaced. Whoever
// has none left gets a label.
void rileggiIndirizzi(const Coda &coda);

// The user's own choice for one row. False when the record has no address for that channel.
bool impostaCanale(const Coda &coda, qint64 riga, QChar canale);
void InvertiEliminare(const Coda &coda, qint64 riga);

} // namespace Spedizione
