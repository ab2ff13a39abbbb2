#pragma once

#include "core/local_database.h"
#include "core/session.h"
#include "platform/database/database.h"
#include "platform/database/presence.h"

// The file is there, but is no register that this program can work with. Each kind has its own way out.
class RegistroRifiutato : public Errore
{
public:
    enum Motivo { Precedente, Successivo, Danneggiato };
    RegistroRifiutato(Motivo perche, const QString &testo) : Errore(testo), motivo(perche) { }

    const Motivo motivo;
};

// The DBVersione of the registers that this program opens.
QString versioneDati();

// A register database, open and found good, with all that hangs on it. Nobody has logged in yet.
class RegistroAperto
{
public:
    // Throws an Errore that tells the user what to do when the file cannot be used; nothing in it changes.
    static std::unique_ptr<RegistroAperto> apri(const QString &percorso, const QString &programma, Dialogo &dialogo);

    Sessione &sessione() { return m_sessione; }

private:
    RegistroAperto(const QString &percorso, const QString &programma, Dialogo &dialogo);

    Database m_db;
    const UsoCondiviso m_presenza;
    clsVekGenerali m_impostazioni;
    const Schema m_schema;
    const Edizione m_edizione;
    const DatabaseLocale m_locale;
    Sessione m_sessione;
};
