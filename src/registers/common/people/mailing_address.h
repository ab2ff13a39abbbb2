#pragma once

#include "platform/database/database.h"

// Where a person of any class gets his post.
struct IndirizzoPostale
{
    enum Tipo { Nessuno, Altro, Studio, Residenza, Domicilio, Sede };

    Tipo tipo = Nessuno; // there is no such person
    QString presso; // without "c/o"
    QString via;
    QString cap;
    QString comune;
    QString provincia;

    // The other address that he has marked for mail, else the one of his record.
    static IndirizzoPostale di(Database &db, const QString &classe, int chiave);
    // The same, but a member's or trainee's choice in his record counts before the mark: reminders go by this.
    static IndirizzoPostale scelto(Database &db, const QString &classe, int chiave);
    // The address of his record that he has chosen; his home when he has not.
    static IndirizzoPostale proprio(Database &db, const QString &classe, int chiave);
};
