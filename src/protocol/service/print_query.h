#pragma once

#include "core/session.h"

// The incoming and outgoing entries as registers, receipts and labels print them.
namespace Protocollo {

struct VociDaStampare
{
    static constexpr int senzaLimite = 999'999'999;

    QDate parDataIni;
    QDate parDataFin;
    int parNumIni = 0;
    int parNumFin = senzaLimite;
    bool flParamOperatore = false; // only those that the user at the desk has registered
    bool flParamUO = false; // only those of his units
    QString tipo = {}; // only that kind, for one entry's receipt or label: each may have its own numbers

    bool operator==(const VociDaStampare &) const = default;
};

// By year and number: all of prot_registrazione, with MezziSpedizione, UnitaOrganizzativa, mittente_destinatario and
// fl_iscritto_elenco.
Condizione PreparaQueryStampa(const Sessione &sessione, const VociDaStampare &voci);

// Among the settings of a workstation: it prints labels directly, and so also that of one entry.
inline const QString postoStampaDiretta = u"EtichetteDirette/StampaDiretta"_s;

// With it frmetch1 prints protocol labels.
struct EtichetteProtocollo
{
    VociDaStampare QryProtocollo;
    int PrimaEtichetta = 1; // its place on the sheet, from 1
};

} // namespace Protocollo
