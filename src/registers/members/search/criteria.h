#pragma once

#include "core/session.h"

// What every search of members asks for: the beginnings of names and addresses, sex, e-mail.
struct CriteriPersona
{
    QString cognome;
    QString nome;
    QString codiceFiscale;
    QString sesso;
    QString comuneStudio;
    QString capStudio;
    QString provinciaStudio;
    QString comuneResidenza;
    QString capResidenza;
    QString provinciaResidenza;
    int email = -1; // position in vociEmail, -1 any

    // The last two serve colleges that record when a certified address was activated.
    static const QStringList &vociEmail();

    enum Confronto { AllaLettera, ConJolly }; // with them "*" stands for any text, "?" for one character
    // Conditions on ragioniere, each beginning with " AND ".
    Condizione condizione(const Edizione &edizione, Confronto confronto = AllaLettera) const;
    // A line for each criterion, for the heading of a print.
    QString descrizione() const;
};
