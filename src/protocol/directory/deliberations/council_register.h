#pragma once

#include "core/session.h"
#include "platform/database/table_rows.h"
#include "platform/reports/report.h"

// The register of the council's deliberations. Topics hang on a deliberation's number, documents on its key.
namespace RegistroDelibere {

RigheTabella tabella();

// What is left empty is no limit.
struct Ricerca
{
    QString dalla = {}; // "8", "8/2026" or "2026/8"
    QString alla = {};
    QDate dal = {};
    QDate al = {};
    QString oggetto = {};
    QList<int> argomenti = {}; // all of them

    Condizione istruzione(Database &db) const; // newest first, with "riga"
};

QList<int> argomenti(Database &db, const QString &delibera);

// Both write the deliberation together with its topics; the first returns its row.
qint64 aggiungi(const Sessione &sessione, QVariantMap valori, const QList<int> &argomenti);
void modifica(const Sessione &sessione, Record &letta, QVariantMap cambiati, const QList<int> &argomenti);

// Those with these keys, else all.
Report stampa(const Sessione &sessione, const std::optional<QVariantList> &chiavi = {});

} // namespace RegistroDelibere
