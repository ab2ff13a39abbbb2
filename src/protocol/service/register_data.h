#pragma once

#include "protocol/service/print_query.h"

namespace Protocollo {

// The changes of incoming and outgoing entries that were made in those days: a condition on prot_reg_mod.
Condizione modificheTra(QDate dal, QDate al);

// Builds the work table ProtGG that registers and receipts print: these entries, with the fingerprints that their
// attachments have now, then these changes (a condition on prot_reg_mod). Returns the first entry's number, 0 without
// entries. Refuses entries that were numbered month by month, and attachments that can't be read but for those named.
int ElaboraProt(const Sessione &sessione, const VociDaStampare &voci, const Condizione &modifiche = {u"FALSE"_s, {}},
                const QStringList &senzaImpronta = {});

struct ImprontaNonCalcolabile : Rifiuto
{
    explicit ImprontaNonCalcolabile(const QStringList &allegati);
    QStringList allegati;
};
// Calls what calls ElaboraProt, and again when the user does without the fingerprints of what can't be read. Locks are
// taken in there: nobody else must wait for his answer.
template<class Azione> auto ancheSenzaImpronta(Dialogo &dialogo, const Azione &azione)
{
    for (QStringList accettati;;) {
        try {
            return azione(std::as_const(accettati));
        } catch (const ImprontaNonCalcolabile &errore) {
            proseguiSe(
                dialogo.confermaConNo(errore.testo + u"\r\n\r\nContinuo senza la loro impronta?"_s, {}, Icona::Avviso));
            accettati += errore.allegati;
        }
    }
}

} // namespace Protocollo
