#pragma once

#include "exchange/exports/web_export.h"

namespace Tiravel {

struct Campo
{
    enum Vuoto { Ammesso, NonAmmesso }; // a text of no length, which then becomes Null

    Scarico::Dato dato;
    int lunghezza = 0; // of a text
    Vuoto vuoto = Ammesso;
    QStringView consenso = {}; // its column of the table privacy, for what a member may keep to himself
};

struct Tabella
{
    QString nome;
    QString foglio; // its name in the workbook
    QList<Campo> campi;
};

struct Contenuto
{
    QString procedura; // titles its errors
    Scarico::Origine persona;
    QString iscritti; // a condition: who is registered, or was; not who has only applied
    QList<Tabella> tabelle;
};

// Of members nothing that one of their own consents refuses.
Contenuto contenuto(const Sessione &sessione, Registro registro);

} // namespace Tiravel
