#pragma once

#include "protocol/service/parties.h"

// What the windows of the protocol's directory take and hand back.
namespace Protocollo {

// With it frmProtCorrispondenti opens on a new correspondent, and closes once he is saved; his key is then the row.
struct NuovoCorrispondente
{
    QVariantMap valori; // by column of prot_corrispondenti
};

// What that window then hands back, confirmed, and what frmProtRicCorrispondente does. The last letter of the latter's
// operation ("RC", "SA") is the kind of party that it opens on: C, L, A or P.
struct CorrispondenteScelto
{
    Corrispondente corrispondente;
    QString Denominazione;
    QString CAttenzione;
};

// What frmProtSelContenuti and frmDelibSelContenuti take and hand back; confirmed when it is to be taken over.
struct SceltaArgomenti
{
    QList<int> argomenti; // their keys, in the order of the choice
    bool flCaricaChiusi = false; // closed topics are offered too
};

} // namespace Protocollo
