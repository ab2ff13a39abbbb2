#pragma once

#include "core/edition.h"

class Database;

// The database of sent mail, which is made beside a new register.
inline const QString nomeDatabasePosta = u"VekMailFax.mdb"_s;

// What distinguishes a new register from the next one of the same edition.
struct DatiNuovoRegistro
{
    const Edizione &edizione;
    QString codiceCliente; // some customers have code rows of their own
    QString collegio; // "COLLEGIO DEI PERITI INDUSTRIALI"
    QString citta;
    QString provincia;
};

// Makes an empty register database: tables, code rows, municipalities, foreign states and the college record. All or
// nothing: a file that was begun and failed is removed.
void creaRegistro(const QString &percorso, const QString &cartellaDati, const DatiNuovoRegistro &dati);

// Every province has an order of the same kind.
void caricaOrdini(Database &db, const Edizione &edizione);
