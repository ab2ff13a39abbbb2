#pragma once

#include "core/session.h"
#include "platform/reports/report.h"

namespace DomandePrat {

// What selpistr takes with DeliberaIscrizione to list the direct admissions to the exam, not the registrations.
struct PerEsame
{
    bool si = false;
};

struct Ricerca
{
    QString operazione; // of those for listed applications in core/operations.h
    bool perEsame = false;
    QString protocollo = {}; // these three are beginnings
    QString cognome = {};
    QString nome = {};
    bool soloDaNotificare = false; // those decided whose notice hasn't been written
};

Condizione elenco(const Ricerca &ricerca); // with "riga", "nome", "protocollata" and the state's text
QString descrizione(const Record &domanda, const QString &operazione, const Edizione &edizione); // type and motive
bool notificabile(Database &db, qint64 riga); // its decision has left an event

// Those that wait for the council, of the types IS, CA or both, in the order of the protocol.
Condizione daStampare(const QVariantList &tipi);
Report report(const Sessione &sessione, const QList<qint64> &righe);

// The rows of del_praticante, and the mark that one of them was printed.
Condizione delibereDaNotificare(const QString &cognome, const QString &nome);
void segnaStampata(Database &db, qint64 riga);

} // namespace DomandePrat
