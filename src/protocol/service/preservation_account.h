#pragma once

#include "core/session.h"

namespace Protocollo {

// How the office is known to the service that preserves its daily registers.
struct ParametriSdC
{
    enum Firma { NonImpostata, RemotaMassiva, Manuale, SenzaFirma };

    QString UsernameSdC;
    QString CodClienteSdC;
    QString CodEnteSdC;
    QString PwdSoapSdC; // in the clear only here
    QString CodRgpSdC;
    int FlFirmaSdC = NonImpostata;

    bool completi() const; // the user name may be missing
    bool inviaIlPdf() const { return FlFirmaSdC == RemotaMassiva || FlFirmaSdC == SenzaFirma; } // nobody signs it first
    bool operator==(const ParametriSdC &) const = default;
};

ParametriSdC LeggiParamSdC(const Sessione &sessione);
void SalvaParamSdC(const Sessione &sessione, const ParametriSdC &parametri);

} // namespace Protocollo
