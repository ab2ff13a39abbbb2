/*
 * Reads and writes the preservation account in the single row of collegio_provinciale, with the
 * password passing through Segreti both ways.
 */
#include "protocol/service/preservation_account.h"

#include "core/secrets.h"

namespace Protocollo {

namespace {

Record ente(Database &db)
{
    // Exactly one row is required: with none there is nothing to read or update, with several it
    // would be unclear which one counts.
    const std::vector<Record> righe = db.tutte(u"SELECT * FROM collegio_provinciale"_s);
    if (righe.size() != 1)
        throw Rifiuto(u"Errore durante la lettura dell'anagrafica ente!"_s);
    return righe.front();
}

} // namespace

bool ParametriSdC::completi() const
{
    // FlFirmaSdC is not tested either, so an account with NonImpostata can be complete.
    return !CodClienteSdC.isEmpty() && !CodEnteSdC.isEmpty() && !PwdSoapSdC.isEmpty() && !CodRgpSdC.isEmpty();
}

ParametriSdC LeggiParamSdC(const Sessione &sessione)
{
    const Record riga = ente(sessione.db);
    return {.UsernameSdC = riga.testo(u"username_SdC"),
            .CodClienteSdC = riga.testo(u"cod_cliente_SdC"),
            .CodEnteSdC = riga.testo(u"cod_ente_SdC"),
            .PwdSoapSdC = Segreti::rivelaOAvvisa(sessione, riga.testo(u"pwd_soap_SdC"), u"Servizio di conservazione"_s),
            .CodRgpSdC = riga.testo(u"cod_rgp_SdC"),
            .FlFirmaSdC = riga.intero(u"fl_firma_SdC")};
}

void SalvaParamSdC(const Sessione &sessione, const ParametriSdC &parametri)
{
    // Called only for its check, the result is dropped: the UPDATE has no WHERE and would write
    // the same account into every row.
    ente(sessione.db);
    sessione.db.esegui(u"UPDATE collegio_provinciale SET username_SdC = ?, cod_cliente_SdC = ?, cod_ente_SdC = ?, "
                       "pwd_soap_SdC = ?, cod_rgp_SdC = ?, fl_firma_SdC = ?"_s,
                       parametri.UsernameSdC, parametri.CodClienteSdC, parametri.CodEnteSdC,
                       Segreti::proteggi(sessione.cartelle, parametri.PwdSoapSdC), parametri.CodRgpSdC,
                       parametri.FlFirmaSdC);
}

} // namespace Protocollo
