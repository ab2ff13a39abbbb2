#pragma once

#include "platform/database/database.h"

// Who signs for the college: the member himself and a copy of his name stand in these columns of collegio_provinciale.
struct Firmatario
{
    QString titolo; // "IL PRESIDENTE"
    QString carica; // its name in tb_cariche, without blanks: the code is the installation's own
    QString chiave;
    QString nome;
    QString cognome;

    static const std::vector<Firmatario> &tutti(); // president, vice-president, secretary
    static const Firmatario *conCarica(const QString &nome); // nullptr for an office that doesn't sign
    void scrivi(Database &db, const QVariant &cdMatr) const; // Null: nobody
    // Inside the transaction that corrects a member's name.
    static void aggiornaNome(Database &db, int cdMatr);
};
