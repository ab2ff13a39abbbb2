#pragma once

#include "core/session.h"
#include "protocol/directory/excel_export.h"
#include "protocol/service/entry_key.h"

// What the files (fascicoli) hold.
namespace Fascicoli {

// An incoming or outgoing entry, or a document of the archive.
struct Atto
{
    Protocollo::Chiave protocollo = {};
    int idDocumento = 0;
    QDate data;
    QString oggetto;
    QString nominativo; // the entry's party, the document's owner

    QString testo() const; // begins with its day, so that texts sort by date
};

QSet<int> conContenuto(Database &db); // the files that hold anything
// In the order of their days. Only what the user may see.
std::vector<Atto> contenuto(const Sessione &sessione, int fascicolo);

TabellaFoglio foglio(const Sessione &sessione, bool ancheChiusi);

} // namespace Fascicoli
