#pragma once

#include "platform/database/database.h"
#include "ui/dialogue.h"

// A setting of the register database: its name, the view that reads it, what it is worth when nobody has set it.
struct Logica
{
    QStringView nome;
    bool predefinita = false;
};
struct Intera
{
    QStringView nome;
    int predefinita = 0;
    int minimo = INT_MIN;
    int massimo = INT_MAX;
};
struct Testuale
{
    QStringView nome;
    QStringView predefinita = u"";
};
struct Nota
{
    QStringView nome;
}; // the text beside the value
struct DataInNota
{
    QStringView nome;
}; // a day in the text beside the value; invalid when there is none
struct Presenza
{
    QStringView nome;
}; // only whether the row is there
struct Lunghezza
{
    QStringView nome;
    int predefinita;
}; // twips, or a number ending in "cm" or '"'

// The settings that all workstations share, kept in the table VekGenerali.
class clsVekGenerali
{
public:
    // With somebody to talk to, a value out of its range is reported and counts as 0; else it is an exception.
    explicit clsVekGenerali(Database &db, Dialogo *dialogo = nullptr) : m_db(db), m_dialogo(dialogo) { }

    struct Voce
    {
        QString Valore;
        QString note;
        QString dati;
    };
    std::optional<Voce> LeggiByNome(const QString &nome) const;
    void ScriviByNome(const QString &nome, const QString &valore, const QString &note = {});

    bool operator()(const Logica &impostazione) const;
    int operator()(const Intera &impostazione) const;
    QString operator()(const Testuale &impostazione) const;
    QString operator()(const Nota &impostazione) const;
    QDate operator()(const DataInNota &impostazione) const;
    bool operator()(const Presenza &impostazione) const;
    int operator()(const Lunghezza &impostazione) const;

    // Writes the value and keeps the note that stands beside it.
    void imposta(const Logica &impostazione, bool valore);
    void imposta(const Intera &impostazione, int valore);
    void imposta(const Testuale &impostazione, const QString &valore);
    // These write the note and keep the value.
    void imposta(const Nota &impostazione, const QString &nota);
    void imposta(const DataInNota &impostazione, QDate giorno);

    // Whether what is written into a field of a letter or a card gets initial capitals.
    bool InizialiMaiuscole(const QString &campo) const;

private:
    void scriviValore(const QString &nome, const QString &valore);
    void scriviNota(const QString &nome, const QString &nota, const QString &valoreNuovo);

    Database &m_db;
    Dialogo *m_dialogo;
};
