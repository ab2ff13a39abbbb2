#pragma once

#include "mail/sender/queue.h"

namespace Spedizione {

// A row of the queue; for certified mail, one of its addresses.
struct Recapitando
{
    qint64 riga = 0;
    Destinatario destinatario;
    QString resto; // the row's addresses that come after this one
    bool daProcedura = false;
    bool forsePartito = false; // the program ended, or the user gave up, before the server's answer
};

// Those who get the same message at once.
struct Lotto
{
    std::vector<Recapitando> voci;
    bool nuovoInvio = false; // in the log
    bool forsePartito = false; // as its rows

    const Destinatario &primo() const { return voci.front().destinatario; }
    QString indirizzi() const; // joined by "?"
};

// The rows of a channel in name order, so many to a message; first those that may have left. Whoever gets documents of
// his own gets them alone.
std::vector<Lotto> lottiDi(const Coda &coda, QChar canale, int perMessaggio, bool conGenerati);
// Before its message leaves: should the program be killed then, the next sending asks.
void segnaInPartenza(const Coda &coda, const Lotto &lotto, bool inPartenza);
void togliDallaCoda(const Coda &coda, const Lotto &lotto);

} // namespace Spedizione
