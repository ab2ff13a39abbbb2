#pragma once

#include "platform/database/database.h"

// The layouts ("prospetti") of a custom print: the groups of data that it shows, kept under a name for everybody.
struct ProspettiStampa
{
    QString tabella;

    std::optional<Record> leggi(Database &db, const QString &nome) const;
    void salva(Database &db, const QString &nome, QVariantMap spunte) const; // refuses a name that is taken
    void elimina(Database &db, const QString &nome) const;
};
