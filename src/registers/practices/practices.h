#pragma once

#include "core/session.h"

// Associated practices and professional companies (STP): class A, table associati.
namespace Studi {

struct Filtro
{
    QString denominazione;
    QString localita;
    QString provincia;
    QString email; // in the list a pattern, with * and ?
    QString pec;
    bool iso = false;
    bool senzaCessati = false;
    bool senzaStp = false;
    bool domanda = false; // an application is pending; what follows then doesn't count
    QStringList stati; // any of them today or, with a year, each of these events in that year
    int anno = 0;
    int numero = 0;
    QString ordine = u"ds_descrizione"_s; // a column

    bool perStatoAttuale() const { return !domanda && !stati.isEmpty() && anno <= 1900; }
    // The print looks for locality and addresses anywhere in the text.
    enum Uso { Elenco, Stampa };
    Condizione condizione(Uso uso) const;
};

// The key also AS cd_matr.
Condizione elenco(const Condizione &dove, const QString &ordine = u"cd_gruppo"_s);

// All columns of a new one, else those that were changed. Returns the key.
int salva(const Sessione &sessione, std::optional<Record> &letto, QVariantMap valori);
// With its members and booked labels; never one that has events, dues or payments. Its documents stay in the archive.
void elimina(Database &db, int gruppo);

void esporta(Database &db, const QVariantList &chiavi, const QString &percorso); // in this order

} // namespace Studi
