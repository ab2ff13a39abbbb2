#pragma once

#include "letters/engine/letters.h"

// What all letters say of the college itself.
namespace CampiEnte {

void scriviIntestazione(Lettera &lettera, const Sessione &sessione);

QString titoloFirmatario(Firma firma); // "IL PRESIDENTE"
// One college signs with the bare name, but in brackets like all others where practices and commissions are concerned.
// ComeScritto is in brackets too, as the college record spells it, also for an officer who is no member.
// ConTitolo is "Dott. Anna Rossi".
enum Stile { ComeVuoleLEnte, TraParentesi, ComeScritto, ConTitolo };
// "(DOTT. ANNA ROSSI)"; empty when the college has no such officer.
QString nomeFirmatario(const Sessione &sessione, Firma firma, Stile stile);
// Before he sees the letter: one that is signed by an office that nobody holds bears the title alone.
void avvisaSeVacante(const Sessione &sessione, const DocumentoWord &lettera, Firma firma);
// In brackets, for a letter that may not go out without him.
QString esigiFirmatario(const Sessione &sessione, Firma firma);
void scriviFirma(Lettera &lettera, const Sessione &sessione, Firma firma, Stile stile = ComeVuoleLEnte);
void scriviFirmaETitolo(Lettera &lettera, const Sessione &sessione,
                        Firma firma); // in brackets; the office also as titolo
// Each officer under names of his own, and the one who signs also as Firma.
void scriviCariche(Lettera &lettera, const Sessione &sessione, std::optional<Firma> firma, int copie);

} // namespace CampiEnte
