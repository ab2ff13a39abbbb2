#pragma once

#include "core/session.h"

namespace Tesserini {

// A card with all that its holder's record says. A trainee's columns also go by the names of a member's.
struct Tesserino
{
    QString classe;
    Record dati;

    static Tesserino leggi(Database &db, const QString &classe, int numero); // refuses when there is none

    bool praticante() const { return classe == u"P"; }
    int cdMatr() const { return dati.intero(u"cd_matr"); }
};

// The editions whose cards and stripes bear the number within the section.
bool numeratiPerSezione(const Edizione &edizione);

// The three lines that the printer's driver writes on the magnetic stripe. Refuses a tax code that doesn't fit there.
QStringList righeDellaBanda(const Sessione &sessione, const Tesserino &tesserino, bool conSentinelle);

} // namespace Tesserini
