#pragma once

#include "platform/database/database.h"

namespace Praticanti {

// Both days count; a missing one is no limit.
struct Periodo
{
    QDate dal = {};
    QDate al = {};

    bool vuoto() const { return !dal.isValid() && !al.isValid(); }
};

// An entry of tb_altri_dati_prat.
struct DatoInformativo
{
    QString tipo;
    int base = 0;
    int dettaglio = 0;
};

// A line of the list. Who was found by the date of an event shows that event, and once for each.
struct Trovato
{
    int cdMatr = 0;
    QVariant evento = {}; // its motive in words
};

// What is empty narrows nothing. Texts match from their start, to the letter.
struct Ricerca
{
    QString cognome = {};
    QString nome = {};
    QString codiceFiscale = {};
    QString citta = {};
    QString cap = {};
    QString sessione = {};
    int numero = 0;
    std::optional<bool> esameSuperato = {};

    QString stato = {};
    Periodo evento = {}; // when he came into that state
    bool perDecorrenza = false; // else by the deliberation

    Periodo finePratica = {};
    Periodo nascita = {};
    Periodo iscrizione = {};
    Periodo inizioPratica = {};
    bool rivista = false;
    std::optional<bool> accessoDiretto = false; // candidates admitted to the exam without a traineeship
    QVariant requisito = {};
    QVariant cassa = {};
    std::optional<bool> iscrittoAlbo = {};
    std::array<std::optional<bool>, 4> attestati = {};

    // All these hold for one and the same exam.
    QVariant esame = {};
    std::optional<bool> invitato = {};
    std::optional<bool> richiesta = {};
    QString esito = {};
    bool primaDellaFine = false; // he applied before his traineeship was over

    std::vector<DatoInformativo> dati = {};
    bool bastaUno = false;
    bool escludi = false;

    bool perMatricola = false; // else by name

    Condizione istruzione() const;
    std::vector<Trovato> esegui(Database &db) const;
};

// The list, followed by those of the others who are not yet in it.
std::vector<Trovato> accoda(std::vector<Trovato> elenco, const std::vector<Trovato> &altri);

// Queries for a grid, with cd_matr, matricola, nominativo, stato and dt_iscrizione.
Condizione elencoTrovati(const std::vector<Trovato> &trovati); // also evento
// Who may apply as a member: at the end of his traineeship or with the exam passed. Else the current trainees.
Condizione elencoSemplice(bool perIscrizione);

// Those of a member (class C) or an external person (S); "storico" adds who was there, with a line for each stay.
Condizione elencoDelTitolare(const QString &classe, int chiave, bool storico);

} // namespace Praticanti
