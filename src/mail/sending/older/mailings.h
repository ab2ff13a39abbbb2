#pragma once

#include "core/session.h"
#include "platform/documents/word_content.h"

// What was queued in PostaFax, sent or not, a line for each mailing.
namespace Spedizione::PostaFax {

struct Ricerca
{
    QString oggetto;
    QString messaggio;
    QDate dal;
    QDate al;
    QString utente;
};

Condizione spedizioni(const Ricerca &ricerca); // newest first
// Text, files and recipients of one of those lines.
Word::Documento documentoDi(const Sessione &sessione, const Record &spedizione);

} // namespace Spedizione::PostaFax
