#pragma once

#include "national/communications/export_files.h"

// The refresher courses of one type that the members of this workstation's selection have followed.
namespace EsportazioneCorsi {

enum class Quali { Tutti, InRegola, NonInRegola };

struct Opzioni
{
    int tipo = 0;
    QDate controllo;
    bool soloSessione = false; // the refresher period that holds that day
    Quali quali = Quali::Tutti;
    bool senzaNonValidi = false; // those without a day or without hours
};

bool conNonValidi(const Sessione &sessione, int tipo);

struct Esito
{
    TabellaFoglio tabella;
    QString avvisi; // of the invalid courses that it holds
};
Esito elabora(const Sessione &sessione, const Opzioni &opzioni);

} // namespace EsportazioneCorsi
