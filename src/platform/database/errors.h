#pragma once

#include "platform/values/error.h"

// What the database refuses, with the numbers that the rest of the program and its users know.
class ErroreDatabase : public Errore
{
public:
    ErroreDatabase(int numero, const QString &descrizione)
        : Errore(descrizione), m_numero(numero), m_descrizione(descrizione)
    {
    }

    int numero() const { return m_numero; }
    const QString &descrizione() const { return m_descrizione; }

private:
    int m_numero;
    QString m_descrizione;
};

// Somebody else edits the record.
class RecordInUso : public ErroreDatabase
{
public:
    RecordInUso(const QString &utente, const QString &macchina)
        : ErroreDatabase(3260, u"Impossibile aggiornare. Il record è in uso dall'utente "_s + utente
                                   + u" sulla macchina "_s + macchina + u". Attendere!"_s),
          utente(utente),
          macchina(macchina)
    {
    }

    const QString utente;
    const QString macchina;
};

// The file is busy: another program writes and did not finish in time.
class DatabaseOccupato : public ErroreDatabase
{
public:
    explicit DatabaseOccupato(const QString &descrizione) : ErroreDatabase(3262, descrizione) { }
};

// Another workstation keeps the whole table to itself.
class TabellaInUso : public DatabaseOccupato
{
public:
    TabellaInUso(const QString &utente, const QString &macchina)
        : DatabaseOccupato(u"La tabella è in uso dall'utente "_s + utente + u" sulla macchina "_s + macchina
                           + u". Attendere!"_s),
          utente(utente),
          macchina(macchina)
    {
    }

    const QString utente;
    const QString macchina;
};

// The file didn't say whether the transaction has landed, and could not be asked.
class EsitoIncerto : public ErroreDatabase
{
public:
    explicit EsitoIncerto(const QString &descrizione) : ErroreDatabase(3043, descrizione) { }
};

// A unique key holds the value already.
class ChiaveDuplicata : public ErroreDatabase
{
public:
    explicit ChiaveDuplicata(const QString &descrizione) : ErroreDatabase(3022, descrizione) { }
};

// Other tables still point at the record.
class RecordCollegato : public ErroreDatabase
{
public:
    explicit RecordCollegato(const QString &descrizione) : ErroreDatabase(3200, descrizione) { }
};
