#pragma once

#include "core/session.h"

// The office of a professional who supervises trainees. Each trainee's record keeps a copy of it.
struct StudioProfessionista
{
    int numero = 0; // registration number on the first register; 0 for an external person
    int esterno = 0; // key of an external person
    QString cognome;
    QString indirizzo;
    QString cap;
    QString comune;
    QString provincia;
    QString telefono;
    QString ordine; // city of his order
};

// Copies the office to his trainees (AggiornaStudioPraticanti); returns how many there are.
int aggiornaStudioPraticanti(const Sessione &sessione, const StudioProfessionista &studio);
