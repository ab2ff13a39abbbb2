#pragma once

#include "core/session.h"
#include "platform/mail/message.h"

// The database of sent mail, which all workstations share, and the archive of the messages.
namespace Spedizione {

// Whether the office sends mail from the program.
bool postaConfigurata(const Sessione &sessione);
// Its file; empty when none is set.
QString percorsoPosta(const Sessione &sessione);
// Attaches it to the register's connection as "posta" and brings it up to date. Not inside a transaction.
void ApriDB(const Sessione &sessione);

struct Invio
{
    int idAccount = 0;
    QString oggetto;
    QString contenuto;
    bool html = false;
    bool conAllegati = false;
    QString allegati; // as the queue lists them
    bool confermaLettura = false;
};

// A sending in the log.
struct Registrato
{
    qint64 idInvio = 0;
    int anno = 0;
};

// Both inside the caller's transaction. The code is the class letter and the key of the recipient's record.
Registrato registraInvio(const Sessione &sessione, const Invio &invio);
void registraDestinatario(Database &db, const Registrato &invio, const Posta::Indirizzo &destinatario,
                          const QString &codice = {});

void CreaCartelleAnno(const Sessione &sessione, int anno);
QString fileArchiviato(const Sessione &sessione, const Registrato &invio);

} // namespace Spedizione
