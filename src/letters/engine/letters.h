#pragma once

#include "letters/engine/letter.h"
#include "letters/engine/letter_request.h"

// Who signs, in the order in which the letters window offers them.
enum class Firma { Presidente, VicePresidente, Segretario, SegretarioEPresidente };

// For whom a letter is written, and how.
struct DatiLettera
{
    QString modello; // "LA_Benvenuto.doc"
    int chiave = 0; // cd_matr or cd_gruppo
    int nrAlbo = 0;
    bool elencoSpeciale = false;
    QString stato; // current status code
    std::optional<Firma> firma;
    Commissione commissione;
    qint64 domanda = 0; // these two as in RichiestaLettera
    QString protocollo;
};

// The letters of the window, each from a template of its own kind.
Lettera letteraGenerica(const Sessione &sessione, const DatiLettera &dati);
Lettera letteraIscritto(const Sessione &sessione, const DatiLettera &dati);
Lettera letteraPraticante(const Sessione &sessione, const DatiLettera &dati);
Lettera letteraStudioAssociato(const Sessione &sessione, const DatiLettera &dati);
Lettera letteraCommissione(const Sessione &sessione, const DatiLettera &dati);
