#pragma once

#include "core/session.h"
#include "ui/lists.h"

// Disciplinary measures and suspensions, and what of them may be published.
namespace Disciplina {

enum Tipo { Nessuno, Archiviazione, Avvertimento, Censura, Sospensione, Cancellazione, Radiazione };
std::vector<VoceLista> tipi();

// The last day a measure is published; invalid for a type without such a period.
QDate finePubblicazione(const Sessione &sessione, int tipo, QDate inizio);
QString durataPubblicazione(const Sessione &sessione, int tipo); // "2 anni"

// A suspension as it is published (ElaboraSospensioni).
struct Periodo
{
    QDate dal;
    QDate fine; // as decided; invalid without end
    QDate ripresa; // when something else ended it
    QDate finePubblicazione;
    bool inCorso = false;

    QDate al() const { return ripresa.isValid() ? ripresa : fine; }
};
std::vector<Periodo> sospensioni(const Sessione &sessione, int cdMatr, QDate giorno);

// What the setting PubblicazioneDisciplina lets out about a member on a day, one measure a line
// (TestoSchedaDisciplinare).
struct Scheda
{
    QString testo;
    QString sospensioni; // those in course
    QString provvedimenti;

    bool operator==(const Scheda &) const = default;
};
// Tells the user which measures lack data; they are left out. The name is for these messages, without one there are
// none.
Scheda scheda(const Sessione &sessione, int cdMatr, const QString &nome, QDate giorno);

// Who shows something else on the second day than on the first, although nobody has saved anything.
QVariantList cambiate(const Sessione &sessione, QDate prima, QDate dopo);

} // namespace Disciplina
