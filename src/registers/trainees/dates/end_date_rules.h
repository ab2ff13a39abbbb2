#pragma once

#include "registers/trainees/dates/course.h"

namespace Tirocinio {

// How this order counts. With neither days nor months the length is a number of whole years.
struct Conteggio
{
    explicit Conteggio(const Sessione &sessione);

    const Edizione &edizione;
    bool inGiorni = false;
    bool inMesi = false; // of thirty days
    int differenza = 0; // days added to every end
    bool saltaFestivi = false;
};

struct Fine
{
    QDate data; // none: cancelled, or interrupted for nobody knows how long
    QDate inizio = {}; // that it was counted from
    QString scartato = {}; // the last Sunday or holiday passed over
};

// When a traineeship ends. Nothing when that can't be told: it has no start, or an event lacks a date that counts.
std::optional<Fine> calcolaFine(const DatiFinePratica &dati, const Conteggio &conteggio);

} // namespace Tirocinio
