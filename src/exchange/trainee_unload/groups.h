#pragma once

#include "exchange/unload/person_columns.h"

// The columns of a trainee that several editions share, or that take more than a line. p is his row of praticante.
namespace Scarico::Prat {

Origine rigaPraticante();

Dati nascita();
Dato statoCivile();
Dati corrispondenza();
Dati domicilio();
Dati residenza();
Dati titoli();

// The office where he trains.
Dato azienda();
Dati nomeProf();
Dati indirizzoProf();
Dato profEsterno();
Dato dataIscrizioneProf();
Dato partTime();
// From the supervisor's own record: r when he is a member, s when he is an external person.
Dato delProf(const Dato &dato);
Dato cambiStudio();

Dato stato();
Dato dataDelloStato(QStringView nome, QStringView codice); // while that is his state
Dato dataDeliberaIscrizione();
Dati passaggioBA();
Dato status();
Dato controlli();
Dati tesserino();

Dati cassa(QStringView stato);
Dati noteELibretto();
Dato datiInformativi();
Dati esame();

Dato siONo(QStringView nome, QStringView condizione); // the texts "Sì" and "No"

} // namespace Scarico::Prat
