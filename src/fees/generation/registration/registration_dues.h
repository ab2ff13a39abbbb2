#pragma once

#include "fees/generation/yearly/rates.h"

// The dues of a year, for members whom the council admitted after its run.
namespace Quote {

enum TipoQuota { QuotaIntera, QuotaRidotta, QuotaSenior, QuotaZero };
const QStringList &nomiTipoQuota();
// What may be chosen for a first registration (IS), a re-registration (RE) or a transfer (TR).
QList<TipoQuota> tipiQuotaPer(const QString &motivo);

// The set that gives a year's amounts: the principal one before the supplementary one.
std::optional<ParametriQuota> parametriIscrizione(Database &db, int anno, Soggetti soggetti);

struct RicercaIscrizioni
{
    int anno = 0;
    QDate ridottaDal; // those born from this day on are proposed the reduced amount
    Euro intera;
    Euro ridotta;
    QString tipoPagamento;
};
// Those registered in the year who owe nothing for it yet, and after its run those of the year before whom it missed;
// each with what is proposed for him.
Condizione iscrizioniSenzaQuota(const Sessione &sessione, const RicercaIscrizioni &ricerca);

// What the set's run charges, whole, to who pays by no date, section or other rule of his own.
Euro importoIscrizione(const Emissione &emissione, TipoQuota tipo);
// What it would charge these members at that rate.
Calcolo addebitiIscrizione(const Sessione &sessione, const Emissione &emissione, TipoQuota tipo, const QSet<int> &chi);

// What holds for all rows. It is remembered for the next time, but for the flow.
struct ScelteIscrizione
{
    QString tipoPagamento;
    std::array<QString, 4> tipiVersamento; // by TipoQuota
    bool nonContabilizzare = false;
    bool pagate = false;
    bool flusso = false;

    static ScelteIscrizione leggi(const clsVekGenerali &impostazioni);
    void ricorda(clsVekGenerali &impostazioni, const ScelteIscrizione &prima) const; // only what has changed
};

struct QuotaIscrizione
{
    int cdMatr = 0;
    int anno = 0;
    QDate delibera;
    TipoQuota tipo = QuotaIntera;
    Euro importo;
    QString tipoPagamento;
    QString causale;
    QDate pagamento;
    Euro nazionale = {}; // contained in the amount
    bool nazionaleAgevolata = false;
};
struct QuotaCreata
{
    qint64 dovuta;
    int ricevuta; // 0 without one
};
// Refuses a member who has got a due of that year meanwhile.
QuotaCreata creaQuotaIscrizione(const Sessione &sessione, const QuotaIscrizione &quota, const ScelteIscrizione &scelte);

} // namespace Quote
