#pragma once

#include "core/session.h"
#include "platform/mail/message.h"

// The database of sent mail, which all workstations share, and the archive of the messages.
namespace Spedizione {

// Whether the office sends mail from the program.
bool postaConfigurata(const Sessione &sessione);
// Its file; empty when none is set.
QString percorsoPosta(const Sessione &sessione);
// Opens it and brings it up to date. It has a connection of its own: attached to the register's, it would take part in
// each of the register's saves, and who opens the folder by another path could not undo one that broke off half way.
std::unique_ptr<Database> ApriDB(const Sessione &sessione);

// Disciplinary decisions are among what was sent: who may not open the protocol finds only what he has sent himself.
// Empty where he finds all.
QString soloInviatiDa(const Utente &utente);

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
Registrato registraInvio(Database &posta, const Sessione &sessione, const Invio &invio);
void registraDestinatario(Database &posta, const Registrato &invio, const Posta::Indirizzo &destinatario,
                          const QString &codice = {});

void CreaCartelleAnno(const Sessione &sessione, int anno);
QString fileArchiviato(const Sessione &sessione, const Registrato &invio);

} // namespace Spedizione
