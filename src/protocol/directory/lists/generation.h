#pragma once

#include "core/session.h"

// Many members for a list at once. Both return how many were added: nobody gets in twice.
namespace Liste {

enum Selezione { Albo, ElencoSpeciale, Praticanti, Gruppi };

// What is left empty is no limit.
struct Criteri
{
    Selezione registro = Albo;
    int nrAlbo = 0;
    QString cognomeDa = {};
    QString cognomeA = {};
    QDate nascitaDa = {};
    QDate nascitaA = {};
    QDate iscrizioneDa = {};
    QDate iscrizioneA = {};
    QString capDa = {};
    QString capA = {};
    QString provincia = {};
    QString sesso = {};
    QString stato = {};
};

int genera(const Sessione &sessione, int lista, const Criteri &criteri);
int generaDaGruppo(Database &db, int lista, int gruppo);

} // namespace Liste
