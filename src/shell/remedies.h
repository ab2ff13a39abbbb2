#pragma once

#include "ui/dialogue.h"

// What helps when a register is refused: the text of a button, and what it does.
struct Rimedio
{
    QString testo;
    std::function<bool()> applica; // True: try the register again; False: another program takes over, and this one ends
};

// Nothing where the user can only choose another file.
std::optional<Rimedio> rimedioPer(const Errore &errore, const QString &percorso, const QString &programma,
                                  Dialogo &dialogo);
