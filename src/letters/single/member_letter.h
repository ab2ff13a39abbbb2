#pragma once

#include "letters/engine/letters.h"
#include "registers/common/status/history.h"

// The steps of a letter to a member, in the order in which they run: a later one may replace what an earlier one wrote.
struct LetteraInCorso
{
    const Sessione &sessione;
    const DatiLettera &dati;
    Lettera lettera;
    Record iscritto; // his row of ragioniere, with the registration that the letter speaks of
    Storia::Iscrizione iscrizione;

    bool edizione(std::initializer_list<QStringView> codici) const { return sessione.edizione.e(codici); }
};

void copiaRighe(LetteraInCorso &in); // the rows of the print queries
void scriviPersona(LetteraInCorso &in); // who he is, where he lives, his studies
void scriviNumeri(LetteraInCorso &in); // his registration numbers, by edition and customer
void scriviQualifiche(LetteraInCorso &in); // sections, sectors and this year's fee
void scriviStato(LetteraInCorso &in); // the event behind his status, where he came from

// One line for each section and sector that he is qualified for.
QString testoAbilitazione328(Database &db, int cdMatr, bool suPiuRighe);
