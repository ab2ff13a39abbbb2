#pragma once

#include "core/catalogue.h"

namespace Quote {

// Whose fees are worked on. Between windows it travels as the class and the list of the Passaggio.
enum class Soggetti { Albo, Elenco, Praticanti, Societa };

inline QString classe(Soggetti soggetti)
{
    return soggetti == Soggetti::Praticanti ? u"P"_s : soggetti == Soggetti::Societa ? u"A"_s : u"C"_s;
}

inline bool iscritti(Soggetti soggetti)
{
    return soggetti == Soggetti::Albo || soggetti == Soggetti::Elenco;
}

inline Passaggio passaggio(Soggetti soggetti)
{
    return {.classe = classe(soggetti), .elencoSpeciale = soggetti == Soggetti::Elenco};
}

inline Soggetti soggettiDi(const Passaggio &apertura)
{
    if (apertura.classe == u"P")
        return Soggetti::Praticanti;
    if (apertura.classe == u"A")
        return Soggetti::Societa;
    return apertura.elencoSpeciale ? Soggetti::Elenco : Soggetti::Albo;
}

} // namespace Quote
