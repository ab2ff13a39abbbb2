#pragma once

#include "platform/database/database.h"

// The fee notes that members hand in for assessment, each known by the protocol number of its request.
namespace NoteParcella {

// With its member's name, title and office, and his practice; nothing when the member is gone.
std::optional<Record> leggi(Database &db, const QString &protocollo);
std::optional<Record> iscritto(Database &db, int cdMatr); // the same columns of member and practice

void aggiungi(Database &db, const QVariantMap &valori);
void modifica(Database &db, const QString &protocollo, const QVariantMap &cambiati);
void elimina(Database &db, const QString &protocollo);

bool iniziaConNumero(const QString &testo); // other than 0: "12/A"

// What selparc takes; it hands back the protocol number as text.
struct Ricerca
{
    int cdMatr = 0;
    int lavoro = 0;
    QString committente; // how the name begins

    Condizione istruzione() const;
};

} // namespace NoteParcella
