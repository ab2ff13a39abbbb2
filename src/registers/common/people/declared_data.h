#pragma once

class Database;

// Writes the declared professional data of a member, or of all, into ragioniere.DatiProfessionali as one text for the
// prints (AggiornaDatiProfessionaliDich).
void aggiornaDatiProfessionali(Database &db, int cdMatr = 0);
