#pragma once

#include "core/session.h"

// fl_web marks what the next publication sends to the online service. Every save of published data sets it.
namespace FlagWeb {

void imposta(const Sessione &sessione, int cdMatr);
// The same for a trainee (P), a practice or company (A), a work group (G) or a member (C).
void impostaClasse(const Sessione &sessione, QStringView classe, int chiave);
// Thousands of one class in one statement.
void impostaTutti(const Sessione &sessione, QStringView classe, const QVariantList &chiavi);

// Practices, work groups and trainees name him online, with his tax code, as long as he lives: for the save that
// changes who he is. With the columns that it has written, only if they say that.
void impostaChiLoNomina(Database &db, QStringView classe, int chiave);
void impostaChiLoNomina(Database &db, QStringView classe, int chiave, const QVariantMap &cambiati);

} // namespace FlagWeb
