#pragma once

#include "core/session.h"

namespace Sforzo {

constexpr int iscritti = 2000;
constexpr int annoRiscosso = 2090; // its dues are paid; those of the years after it are issued and undone
constexpr int anniEmessi = 5;
constexpr int rate = 3;
inline const QString cognome = u"SFORZO"_s; // of every applicant

// Sets the fees and issues the dues that are to be paid.
void prepara(const Sessione &sessione);

// Each returns a line for what it has committed, "versamento 812 2500"; the audit looks for all that was so reported.
QStringList protocolla(const Sessione &sessione);
QStringList unLavoroACaso(const Sessione &sessione);
// The subject or name that this program has last begun to write.
QString tentativo();

// What is wrong with the register, a line for each fault.
QStringList verifica(const Sessione &sessione, const QStringList &riferiti);

} // namespace Sforzo
