#pragma once

#include "core/session.h"

// Whose dues are set against their payments, and which of them.
struct SceltaMorosi
{
    enum Ordine { PerNome, PerNumero, SenzaOrdine };
    enum Registro { Entrambi, ElencoSpeciale, Ravi };
    enum Stato { Tutti, Iscritti, Sospesi, Cancellati, IscrittiESospesi };
    enum Evento { Nessuno, Iscrizione, DeliberaCancellazione, DecorrenzaCancellazione };

    QString classe = u"C"_s; // P trainees, A practices and companies, else members
    Ordine ordine = PerNome;
    Stato stato = Tutti;
    int dallAnno = 0; // of competence; 0 no limit
    int allAnno = 0;
    bool perVersamento = false; // each payment channel apart
    bool senzaVersamenti = false; // only years without any payment
    bool soloMorosi = false; // only rows with something left to pay
    bool soloScaduti = false; // only years of which more is overdue than paid
    QDate situazione; // dues, payments and reductions up to this day
    QDate scadenzaEntro; // dues up to this day

    // Members only.
    Registro registro = Entrambi;
    bool senzaDeceduti = false;
    Evento evento = Nessuno; // fell between these days
    QDate eventoDal;
    QDate eventoAl;
    QString datiProfessionali;
};

// Both return a query to run, or to keep for a report: CreaLocalTabella(db, query, u"qStampa"_s). Amounts are cents.
namespace Stampe {

// A row for each person and year: who he is, then cd_tip_collegio, cd_ann_comp, stato, ImportoDovuto, ImportoScaduto,
// ImportoPagato, MoraDovuta, MoraScaduta, MoraPagata, ImportoVersato, ImportoDaVersare, MoraDaPagare and DeltaPV. By
// channel there is one for each, with its cd_tip_versamento.
Condizione SQLStampaMorosi(const Sessione &sessione, const SceltaMorosi &scelta);

// A row for each person: who he is, cd_matr_quote, cd_tip_collegio, anno_ini, anno_fin and the same amounts.
Condizione SQLStampaMorosiRaggruppati(const Sessione &sessione, const SceltaMorosi &scelta);

// How far the reminders of a year have got, for a row with its cd_tip_collegio, cd_matr and cd_ann_comp: the furthest
// state of all its dues. A late fee that was charged after a reminder has none.
QString sqlSollecito(const QString &riga);

} // namespace Stampe
