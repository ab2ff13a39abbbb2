#pragma once

#include "fees/common/dues.h"
#include "fees/generation/parameters/fee_set.h"

// The yearly run, which turns a set into dues. A set has one run at most, recorded in quote_param.
namespace Quote {

constexpr int rateMassime = 12;

struct Emissione
{
    ParametriQuota parametri;
    Euro contributo; // added to everybody's fee
    QDate deliberaContributo;
    Euro nazionale; // added too, except for trainees
    QDate deliberaNazionale;
    Agevolazione nazionaleAgevolata; // replaces the national share for new members, and for those born after its day
    QList<QDate> scadenze; // one for each instalment
    QString tipoPagamento;
    QString tipoVersamento;
    DatiRuolo ruolo; // of the run, or of those alone who pay by roll on their own account
    QString causale;
    bool sospesi = false; // the suspended owe too
    QDate finePratica; // trainees who had finished by this day owe nothing
};

// What is recorded of a set's run. Its due dates are not: there is an empty one for each instalment.
std::optional<Emissione> leggiEmissione(Database &db, const ParametriQuota &parametri);
// Refuses a set that has been run.
void verificaNonEmessa(Database &db, const ParametriQuota &parametri);

// Equal parts, rounded half up; the last takes the difference.
std::vector<Euro> inRate(Euro totale, int rate);

// Writes the run, and each subject's yearly fee in its instalments: all or nothing.
void emetti(const Sessione &sessione, const Emissione &emissione, const std::vector<Dovuta> &annuali, bool pubblica,
            const std::function<void(int percento)> &avanza = {});

// Refuses a run of which something has been paid or transferred.
void verificaAnnullabile(Database &db, const ParametriQuota &parametri);
QString domandaAnnulla(Database &db, const ParametriQuota &parametri);
void annullaEmissione(const Sessione &sessione, const ParametriQuota &parametri);

} // namespace Quote
