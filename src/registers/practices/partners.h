#pragma once

#include "registers/other/groups/members.h"

// The members of a practice or company (table componenti_associati).
namespace Soci {

using Socio = Componenti::Componente;

// At most one of these columns is set.
inline const QStringList qualifiche{u"fl_altro_prof"_s, u"fl_socio_tecnico"_s, u"Fl_socio_invest"_s, u"Fl_non_socio"_s};

std::optional<Record> leggi(Database &db, const Socio &chi);
// Each of these marks the practice for publication. Joining and leaving must fall within its life.
void aggiungi(const Sessione &sessione, const Socio &chi, QVariantMap valori);
void modifica(const Sessione &sessione, const Socio &chi, const QVariantMap &cambiati);
void togli(const Sessione &sessione, const Socio &chi);

// The office comes first, whatever the class; a body has nothing else.
Componenti::Scheda scheda(const Sessione &sessione, const Socio &chi);
// Those of a practice by name, every class under the same column names. With a day, only who belongs to it then.
std::vector<Record> di(Database &db, int gruppo, QDate giorno = {});
QStringList legaliRappresentanti(const Sessione &sessione, int gruppo); // of today

// The practices of a person, for a grid; their key also AS cd_matr. With a day, only those not ceased by then.
Condizione studiDi(const QString &classe, int chiave, QDate attiviIl = {});

} // namespace Soci
