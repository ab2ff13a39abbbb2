#pragma once

#include "platform/database/database.h"

// Notices of what was decided about an application, of a member or of a trainee (class P).
namespace Notifiche {

struct Pratica
{
    QString classe; // C or P
    qint64 riga = 0; // of tb_domande_rag or tb_domande_prat
    int cdMatr = 0;
    int nrAlbo = 0;
    bool elencoSpeciale = false;
    QString nome;
    QString tipo; // IS, CA, NI
    QString stato; // DP, IS, CA, DR ...
    QString motivo;
    QString protocollo; // of the notice
    bool deceduto = false; // his heirs get it
};
// Without a row the latest application of the person.
Pratica leggi(Database &db, const QString &classe, qint64 riga, int cdMatr);

// The notices that fit: text and template.
Condizione elenco(const Pratica &pratica);
// The notice went out. An application that still waits for its decision goes on waiting.
void segna(Database &db, const Pratica &pratica, const QString &protocollo);

// The bodies that are told about the applications of one type, by their codes.
void impostaDestinatari(Database &db, const QString &tipoDomanda, const QVariantList &enti);

} // namespace Notifiche
