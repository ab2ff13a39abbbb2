#pragma once

#include "exchange/online/link/options.h"

// The answers of a yearly self-certification, a row of the service's AutocertificazioneUtente.
namespace Sorvane {

struct VoceAutocertificazione
{
    int numero; // with the year in front, the code of the activity
    QString breve; // follows the year
    QString dichiarazione;
    QString nota;
};

// What the form declares, in the sections that its type has.
std::vector<VoceAutocertificazione> vociDichiarate(const Record &modulo, const TipoAutocertificazione &tipo);

QString riassuntoPolizza(const Record &modulo); // "Alfa - N.123 - Scad. 31/12/2026"
QString notaRevisore(const Record &modulo); // a line for each datum given

} // namespace Sorvane
