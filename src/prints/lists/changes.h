#pragma once

#include "core/session.h"

// What changed on the registers in a period, as the national council and the pension fund want to be told.
namespace Variazioni {

struct Richiesta
{
    QDate dal;
    QDate al;
    int nrAlbo = 0; // 0 all; it never limits the Elenco Speciale
};

struct Sezione
{
    QString segnalibro;
    QStringList righe;
};

struct Raccolta
{
    std::vector<Sezione> sezioni;
    std::vector<QStringList> schede; // one for each event, in the order of the sections
};
Raccolta raccogli(const Sessione &sessione, const Richiesta &richiesta);

} // namespace Variazioni
