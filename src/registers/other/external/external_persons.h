#pragma once

#include "core/session.h"

// People who are on none of the order's registers: class S, table simpatizzante.
namespace Esterni {

Condizione elenco(); // everybody, with all columns

// What frmlsimp takes. It hands back the key that was picked, and declines when it finds nobody.
struct Ricerca
{
    QVariantMap esempio; // by column
    bool soloProfessionisti = false;

    Condizione istruzione() const; // cd_matr, nominativo, ds_ente
};

// A new person, or the changes to the one that was read. Returns his key.
int salva(Database &db, std::optional<Record> &letto, QVariantMap valori);
bool haAltriRecapiti(Database &db, int chiave);

// His trainees whose traineeship goes on keep a copy of his office, in the editions that know external supervisors.
bool seguePraticanti(const Sessione &sessione, int chiave);
void copiaStudio(const Sessione &sessione, const Record &esterno);

void esigiEliminabile(const Sessione &sessione, int chiave);
void elimina(const Sessione &sessione, int chiave);

void esportaTutti(Database &db, const QString &percorso);
void esporta(Database &db, const QVariantList &chiavi, const QString &percorso); // in this order

} // namespace Esterni
