#pragma once

#include "core/window.h"

// What a person's record opens: a button, the window behind it and what it is told besides the person.
struct ComandoScheda
{
    QString nome;
    QString testo;
    QString finestra;
    QString operazione = {};
    QString titolo = {}; // caption, the person's name follows
    DatiPassati dati = {};

    Passaggio per(Passaggio persona) const;
};

// Their buttons under one another. Hidden, the column keeps its place.
QWidget *colonnaComandi(Finestra &scheda, const std::vector<ComandoScheda> &comandi,
                        const std::function<void(const ComandoScheda &)> &apri);
