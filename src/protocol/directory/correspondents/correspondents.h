#pragma once

#include "core/session.h"
#include "platform/database/table_rows.h"
#include "protocol/directory/excel_export.h"

// The protocol's own address book: senders and recipients who are in none of the registers.
namespace Corrispondenti {

RigheTabella tabella();
// The text stands anywhere in the name; customer VEK searches the town too.
QString sqlCercato(const Sessione &sessione);

struct Elenco
{
    enum Vista { Semplice, Statistica, NonMovimentati }; // the last two with TotProt and its first and last day

    QString testo;
    bool cessati = false;
    Vista vista = Semplice;

    Condizione istruzione(const Sessione &sessione) const; // with "riga"
    TabellaFoglio foglio(const Sessione &sessione) const;
};

// The entries and lists that name him, one on each line.
QString usi(Database &db, int id);
// What to ask before a new one is saved who may be there already: column and question.
QList<std::pair<QString, QString>> doppioni(Database &db, const QVariantMap &nuovo);

void esigiNonMovimentato(Database &db, int id);
void elimina(Database &db, const Record &letto);

} // namespace Corrispondenti
