#pragma once

#include "core/session.h"

// A member as his record window shows and saves him.
namespace SchedaIscritto {

std::optional<Record> leggi(Database &db, int cdMatr);

struct NumeroSezione
{
    QString lettera;
    int numero = 0;

    bool operator==(const NumeroSezione &) const = default;
};

// His place on the register he belongs to now, or left last. An applicant has none yet.
struct Posizione
{
    bool presente = false;
    bool elencoSpeciale = false;
    QString tipo; // IS, CA
    QString motivo;
    QString descrizione; // type and motive in words, one under the other
    QDate data;
    int numero = 0;
    NumeroSezione sezione;
    NumeroSezione seconda; // where one may be registered in two
    std::optional<QString> pensione; // the motive in words, for those who are retired

    bool operator==(const Posizione &) const = default;
};
Posizione posizione(const Sessione &sessione, const Record &iscritto);

// No other member of his register has the number, or gets it by a passage that is still to come.
bool numeroLibero(const Sessione &sessione, const Record &iscritto, int numero);
// The same for the number within a section, which in some editions is the one that papers have.
bool numeroLibero(const Sessione &sessione, const Record &iscritto, const NumeroSezione &sezione);

// Writes some columns of his row and marks him for publication.
void memorizza(const Sessione &sessione, Record &letto, const QVariantMap &colonne);

// The columns that the user changed, and the number and date of his current position, wherever these two are kept.
struct Modifiche
{
    QVariantMap colonne;
    int numero = 0;
    QDate data;
    std::optional<NumeroSezione> sezione = {};
};
void salva(const Sessione &sessione, Record &letto, const Posizione &posizione, const Modifiche &modifiche);

// The dated history of his state with the pension fund.
void registraVariazioneEppi(Database &db, int cdMatr, QDate cambio, const QVariant &stato, const QVariant &iscrizione);

} // namespace SchedaIscritto
