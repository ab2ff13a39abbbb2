#pragma once

#include "exchange/online/link/options.h"
#include "exchange/online/link/run_extensions.h"

namespace Sorvane {

// Who watches a run. This one is nobody, as in the unattended mode.
class Spettatore
{
public:
    virtual ~Spettatore() = default;

    virtual void importazione(const QString & /*testo*/) { }
    virtual void esportazione(const QString & /*testo*/) { }
    virtual void concluso(const QString & /*riga*/) { } // of the summary
    virtual bool interrotto() { return false; } // asked between two records
    // A list that a box can't hold; False leaves it to a message.
    virtual bool mostraElenco(const QString & /*titolo*/, const QString & /*testo*/) { return false; }
};

struct Richiesta
{
    Opzioni opzioni;
    bool tutte = false; // publishes everybody, then removes from the service who is no longer in the register
    bool conFoto = true; // of the members
    Estensioni estensioni = {};
};

// One run: code tables, other registers, the changes and photos of members into the staging tables, then the members.
// It reports how it went, and names whom it had to leave as he was; what ends it early is thrown, and what was not
// finished stays marked for the next run. One workstation at a time.
void Sincronizzazione(const Sessione &sessione, const Richiesta &richiesta, Spettatore &spettatore);

} // namespace Sorvane
