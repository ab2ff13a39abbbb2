#pragma once

#include "core/session.h"
#include "platform/database/table_rows.h"

// Where a trainee practises: with a member, with an external professional or at a firm. His row holds the present
// place, status_prof_praticante his stays.
namespace Praticanti {

// The columns of praticante for a supervisor who was picked by his key. None for an external person who isn't there.
QVariantMap professionistaIscritto(Database &db, int cdMatr);
QVariantMap professionistaEsterno(Database &db, int cdMatr);

// These two take the supervisor's columns, as they are about to be saved.
bool professionistaCancellato(Database &db, const QVariantMap &professionista);
// His other trainees who are neither cancelled, finished nor interrupted. Who is no member is known by his name.
int ContaPraticantiProfessionista(Database &db, const QVariantMap &professionista, int escluso);
// A member's trainees who are neither cancelled nor finished, and haven't completed the traineeship.
int ContaPraticantiProfessionista(Database &db, int iscritto, int escluso = 0);

RigheTabella permanenze(int cdMatr);
QVariantMap posto(Database &db, int cdMatr); // the place that his row holds, as columns of a stay
// The first stay of this traineeship, since its start here. Where there is one, or the place has no name, nothing.
void registraPrimoStudio(Database &db, int cdMatr, QVariantMap primo);
// A new stay, at the place that his row holds. The one that he leaves comes before it, if there is none yet.
void registraCambioStudio(Database &db, int cdMatr, QDate dal, const QVariantMap &lascia = {});
void chiudiPermanenza(Database &db, Record permanenza, QDate al);
void eliminaPermanenze(Database &db, const std::vector<Record> &scelte);

// His stays for a letter, one to a line. Forms: 1 name and start, 2 with the address, 3 also with the end, 4 a list
// "- dal ... al ... presso ...".
QString StoricoProfessionistiPraticante(const Sessione &sessione, int forma, int cdMatr);

} // namespace Praticanti
