#pragma once

#include "exchange/online/link/kept_link.h"
#include "exchange/online/publish/run.h"
#include "platform/reports/report.h"

// What the window and the unattended task have in common.
namespace Sorvane {

// What the service says when the work begins. After an error, which is reported, every option is off.
struct Servizio
{
    Opzioni opzioni;
    QString server;
    bool FlNewPwd = false;
    QString avviso; // what waits on either side

    static Servizio leggi(const Sessione &sessione);
    static Servizio leggi(const Sessione &sessione, Collegamento &collegamento); // which stays open
};

// The photos, over that site, and the self-certifications.
Estensioni estensioni(const Sessione &sessione, Sito sito);

// Sorvane.rpt over the staged changes in a state, of one member or, with 0, of all.
Report stampaSchede(const Sessione &sessione, const QString &stato, int cdMatr);

} // namespace Sorvane
