#pragma once

#include "core/session.h"
#include "platform/database/table_rows.h"
#include "platform/reports/report.h"
#include "registers/lists/defaulter_procedures.h"

// Disciplinary procedures against members, and the measures that close them.
namespace Procedimenti {

inline const QString titolo = u"Procedure e Provvedimenti disciplinari"_s;
inline const QString archivio = u"PD"_s; // of their documents
inline const RigheTabella tabella{.nome = u"disciplinare"_s};

struct Filtro
{
    int cdMatr = 0; // 0: everybody
    QVariant tipo = {};
    bool inCorso = false;
    bool perNominativo = false; // else the newest first
};
Condizione elenco(const Filtro &filtro);
Report stampa(const Sessione &sessione, const Filtro &filtro);
void esporta(Database &db, const Filtro &filtro, const QString &percorso);

QString nominativo(Database &db, int cdMatr); // empty for nobody

// All three mark the member for the web.
qint64 aggiungi(const Sessione &sessione, const QVariantMap &valori);
void modifica(const Sessione &sessione, Record &letto, const QVariantMap &cambiati);
void elimina(const Sessione &sessione, const Record &letto);
// Whom the national register has to hear of after a save: it shows censures. A new procedure had nothing before.
QList<int> daNotificare(const Edizione &edizione, const std::optional<Record> &prima, const Record &dopo);

// R, G, V or nothing.
void impostaSemaforo(const Sessione &sessione, int cdMatr, const QString &colore);

// One procedure with these values against each defaulter, all or none. Who has one already for the same years gets
// another only if "ancora", asked with his name before anything is written, says so. Returns how many.
int istruisci(Database &db, const ProcedimentoMorosi &morosi, QVariantMap valori,
              const std::function<bool(const QString &)> &ancora);

} // namespace Procedimenti
