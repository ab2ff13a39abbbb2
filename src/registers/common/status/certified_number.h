#pragma once

#include "core/session.h"
#include "registers/common/status/history.h"

// The number with which papers certify that somebody is registered, and since when he has it: "A 45" and 05/05/2026. Of
// two sections the first one's date stands between them: "A 12 dal 01/02/2000, B 5".
struct NumeroCertificato
{
    QString numero;
    QDate dal;

    // What NumeroIscrizione tells of that registration.
    static NumeroCertificato di(QString numero, const Storia::Iscrizione &iscrizione);
    static NumeroCertificato attuale(const Sessione &sessione, int cdMatr, bool elencoSpeciale);
};
