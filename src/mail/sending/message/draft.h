#pragma once

#include "mail/sender/queue.h"

namespace Spedizione {

struct FileAllegato
{
    QString percorso;
    bool generato = false; // a report, of which each recipient gets his own PDF

    bool operator==(const FileAllegato &) const = default;
};
QString nomeInElenco(const FileAllegato &allegato); // that of the list's own copy

// The one message that the user writes for a list.
struct Bozza
{
    QString oggetto;
    QString testo; // empty also for an HTML document that shows nothing
    bool html = false;
    bool confermaLettura = false;
    QList<FileAllegato> allegati;
    bool copertina = false; // of a fax
    QString testoCopertina;

    bool operator==(const Bozza &) const = default;
};

// By mail or by post: refuses who may only look.
void esigiDirittoDiInviare(const Sessione &sessione);
// Before a sending over these channels ("EFC"): refuses a message without subject or text, too.
void esigiMessaggio(const Coda &coda, const QString &canali, const Bozza &bozza);
// Gives it to the list, and copies its files and pictures into a folder that only this list has.
void ApplicaModifiche(const Coda &coda, const Bozza &bozza, const QDateTime &emissione);
// What the list was last given.
Bozza bozzaDi(const Coda &coda);
// Whether the list has it already.
bool applicata(const Coda &coda, const Bozza &bozza);
// The HTML text of a web page, or text and attachments of an EML file.
Bozza bozzaDaFile(const Sessione &sessione, const QString &percorso);

// The list's faxes have something to show and somebody to go to.
void esigiFax(const Coda &coda);
// The rows of a mail channel have an address.
void esigiPosta(const Coda &coda, QChar canale);

// The end of a sending tells of those who get their letter by post, if there are any.
QString restanoPerPosta(const Coda &coda);

// What the office has its records of a message end with: who sent it, and when.
QString righeDiChiusura(const Coda &coda);

} // namespace Spedizione
