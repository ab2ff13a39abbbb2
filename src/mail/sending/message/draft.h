#pragma once

#include "mail/sender/queue.h"

namespace Spedizione {

struct FileAllegato
{
    QString percorso;
    bool generato = false; // a report, of which each recipient gets his own PDF

    bool operator==(const FileAllegato &) const = default;
};

// The one message that the user writes for a list.
struct Bozza
{
    QString oggetto;
    QString testo; // empty also for an HTML document that shows nothing
    bool html = false;
    bool confermaLettura = false;
    std::optional<QList<FileAllegato>> allegati; // nothing leaves those of the rows as they are
    bool copertina = false; // of a fax
    QString testoCopertina;
};

// Before a sending over these channels ("EFC"): refuses a message without subject or text.
void esigiMessaggio(const Coda &coda, const QString &canali, const Bozza &bozza);
// Writes it into the rows, and copies its files into the workstation's attachment folder.
void ApplicaModifiche(const Coda &coda, const Bozza &bozza, const QDateTime &emissione);
// What was last written there; nothing when no message was.
std::optional<Bozza> bozzaDi(const Coda &coda);
// That of one row, whose own documents are not its attachments.
Bozza bozzaDi(const Coda &coda, qint64 riga);
// The HTML text of a web page, or text and attachments of an EML file.
Bozza bozzaDaFile(const Sessione &sessione, const QString &percorso);

// The rows of these channels have a date; their faxes have something to show and somebody to go to.
void esigiEmissione(const Coda &coda, const QString &canali);
void esigiFax(const Coda &coda);
// The rows of a mail channel have all that a message needs.
void esigiPosta(const Coda &coda, QChar canale);

// What the office has its records of a message end with: who sent it, and when.
QString righeDiChiusura(const Coda &coda);

} // namespace Spedizione
