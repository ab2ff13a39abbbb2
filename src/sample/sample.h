#pragma once

#include "core/session.h"

// How large the invented order is, and the day on which it is looked at.
struct Misura
{
    int iscritti = 150;
    int praticanti = 30;
    int anniQuote = 3;
    int protocolli = 60;
    QDate oggi = QDate(2026, 3, 16);
    QString password = u"campione"_s; // SEGRETERIA's; hashing it takes as long as all the rest
};

// Makes a register database and fills it with an invented order: people in every state, with their fees and letters.
void creaCampione(const QString &percorso, const QString &cartellaDati, const Edizione &edizione, const Misura &misura);
