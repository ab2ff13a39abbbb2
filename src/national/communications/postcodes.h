#pragma once

#include "core/session.h"

// Compares the postcodes of the addresses with those of the table of municipalities.
namespace ControlloCap {

struct Opzioni
{
    bool aggiorna = false;
    bool ancheCancellati = false;
};

struct Esito
{
    int obsoleti = 0; // a municipality's addresses with the same old one count once
    QString nonTrovati; // the file that lists unknown municipalities; empty when it lists none
};

// Writes its findings into that file and into CapNonTrovati.csv beside it.
Esito esegui(const Sessione &sessione, const Opzioni &opzioni, const QString &percorso);

} // namespace ControlloCap
