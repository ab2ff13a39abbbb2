#pragma once

#include "core/session.h"

// What letters say of one trainee, under the names that their templates use. Of several rows the latest is the first.
namespace Stampe {

struct Praticante
{
    int cdMatr;
    QVariant protocollo = {}; // of the application that a notice is about: it and its event come before all others
};

Condizione SQLIscrizionePrat(const Praticante &chi);
Condizione SQLInterruzionePrat(const Praticante &chi);
Condizione SQLRipresaPrat(const Praticante &chi);
Condizione SQLFinePraticaPrat(const Praticante &chi);
Condizione SQLCancellazionePrat(const Praticante &chi);
Condizione SQLEventoBAPrat(const Praticante &chi); // from section B to A
Condizione SQLRelazioniPrat(const Edizione &edizione, const Praticante &chi);
Condizione SQLDomandaIscrPrat(const Praticante &chi);
Condizione SQLDomandaCancellazionePrat(const Praticante &chi);

Condizione SQLDatiPrat(int cdMatr);
Condizione SQLIndirizziPraticante(int cdMatr);
Condizione SQLControlliPrat(int cdMatr); // the evaluations
Condizione SQLCambiProfPrat(int cdMatr); // his first supervisor first
Condizione SQLDominusPrat(const Sessione &sessione, int cdMatr); // members and external persons, the latest first

// His supervisor: as the trainee's row holds him, as the members' register does, and as an auditor.
Condizione SQLProfPraticante(const Sessione &sessione, int cdMatr);
Condizione SQLProfPraticanteIscritto(const Sessione &sessione, int cdMatr);
Condizione SQLGazzettaProfPrat(int cdMatr);

} // namespace Stampe
