#pragma once

#include "core/session.h"
#include "platform/database/table_rows.h"

// The titles of study that members and trainees hold: diplomas, degrees, specialisations.
namespace TitoliStudio {

// A kind as it is offered. Two of them are stored as degrees and differ by their classes.
struct Tipo
{
    QString nome;
    QString codice; // tipo_studio
    QString classi; // tb_lauree.Tipo, empty without classes
    bool laurea() const { return codice == u"L"; }
};
const std::vector<Tipo> &tipi();
// The kind of a row of the list, by its position; -1 for one that nobody knows.
int tipoDi(const Record &titolo);

const QStringList &specializzazioni();

// Rows for the window's grid, all of them or those that somebody holds.
QString elenco(bool soloInUso);
inline const QString classi =
    u"SELECT codice || ' - ' || NomeClasse, codice FROM tb_lauree WHERE Tipo = ? ORDER BY IdLaurea"_s;

bool esiste(Database &db, const QString &tipo, const QString &descrizione);
// With a title's kind changes that of everybody who holds it.
RigheTabella tabella(const Sessione &sessione);
int allineaTipi(const Sessione &sessione); // how many persons held one under another kind
void elimina(Database &db, int codice); // refuses a title that somebody holds

} // namespace TitoliStudio
