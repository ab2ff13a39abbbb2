#pragma once

#include "core/session.h"

// A formatted text in one column of a person's row. It is what frmRTF takes.
struct TestoRicco
{
    QString classe;
    int chiave = 0;
    QString NomeCampo;
    Area area = Area::Albo; // whose right to modify is needed
    QString NomeFileRTF; // what an empty one begins from

    std::optional<QString> leggi(Database &db) const; // nothing for Null
    void scrivi(Database &db, const std::optional<QString> &rtf) const;
};

// What frmRTF hands back.
struct EsitoTestoRicco
{
    bool TextIsNull = true;
};
