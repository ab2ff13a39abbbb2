#pragma once

#include "core/local_database.h"
#include "core/session.h"
#include "support/scripted_dialogue.h"

// A fresh register of its own for a test: the order's code tables, an administrator at the desk, and nobody in it yet.
class RegistroProva
{
public:
    explicit RegistroProva(const QString &edizione = u"TESSAVORNE"_s, const QString &cliente = {},
                           const QString &daCopiare = {}, // a copy of another register
                           Dialogo *altro = nullptr); // answers in place of the script

    // A registered member with what most tests need; the map adds or changes columns of ragioniere. Returns his key.
    int iscritto(const QString &cognome, const QString &nome, const QVariantMap &altro = {});

    // Fills the register with a few dozen invented people in every state, their fees and letters.
    void popola();

    static const Schema &schema();

private:
    QTemporaryDir m_cartella;
    const Edizione m_edizione;

public:
    Database db;
    DatabaseLocale locale;
    clsVekGenerali impostazioni;
    DialogoProva dialogo;
    Sessione sessione;
};
