#pragma once

#include "core/catalogue.h"

// What the member record opens: a button, the window behind it and what it is told besides the member.
struct ComandoScheda
{
    QString nome;
    QString testo;
    QString finestra;
    QString operazione;
    QString titolo; // caption, the member's name follows
    DatiPassati dati;
};

std::vector<ComandoScheda> comandiScheda(const Sessione &sessione);
