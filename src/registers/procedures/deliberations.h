#pragma once

#include "core/session.h"

// What the council decides about an application. Everything a decision changes is written in one transaction.
namespace Delibere {

enum class Esito { Approvata, Respinta, OstativiCondotta, AltriOstativi };

// The numbers of a new registration; those left empty are the next free ones.
struct Numeri
{
    std::optional<int> iscrizione;
    QString sezione; // where the edition keeps sections
    std::optional<int> nellaSezione;
};

struct Delibera
{
    qint64 domanda = 0; // row of the application; one half of a passage stands for both
    Esito esito = Esito::Approvata;
    QDate data;
    QString numero;
    QDate decorrenza; // may be missing for a registration
    Numeri numeri;
};

struct Risultato
{
    int cdMatr; // an applicant's key changes with his registration
    Numeri numeri; // as given; empty after a cancellation
};

// The next free numbers of a register.
Numeri proponi(const Sessione &sessione, int nrAlbo, bool elencoSpeciale, const QString &sezione);
// Refuses a date before the birth, and an approval that a later event would override.
Risultato decidi(const Sessione &sessione, const Delibera &delibera);
// The questions that follow an approval: law 818, and the protocol entries that a new member had as a correspondent.
void concludi(const Sessione &sessione, const Risultato &risultato);
// That it is done. Where sectors give the professional title: which of these new members have none yet, too, and where
// it is entered.
void avvisaEseguita(const Sessione &sessione, const QVariantList &iscritti);

} // namespace Delibere
