#pragma once

#include "fees/generation/yearly/rates.h"

// The dues of a year, for members whom the council admitted after its run.
namespace Quote {

enum TipoQuota { QuotaIntera, QuotaRidotta, QuotaSenior, QuotaZero };
const QStringList &nomiTipoQuota();
// What may be chosen for a first registration (IS), a re-registration (RE) or a transfer (TR).
QList<TipoQuota> tipiQuotaPer(const QString &motivo);

// The run that gives a year's amounts: of the principal set before the supplementary one. Until there is one, the
// national council's share is that of the run before.
std::optional<Emissione> emissioneIscrizione(Database &db, int anno, Soggetti soggetti);

// Those registered in the year who owe nothing for it yet, and after its run those of the year before whom it missed.
Condizione iscrizioniSenzaQuota(const Sessione &sessione, int anno, const QString &tipoPagamento);

// False where a first due is the set's plain amount, whatever the run adds to it, but for those whom it has missed.
bool comeLaGenerazione(const Sessione &sessione, const Emissione &emissione);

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

    static QuotaIscrizione da(const Record &riga); // of iscrizioniSenzaQuota()
};

// What some members are to pay, by the rows of iscrizioniSenzaQuota().
class AddebitiIscrizione
{
public:
    AddebitiIscrizione() = default;
    AddebitiIscrizione(const Sessione &sessione, const Emissione &emissione, const std::vector<Record> &righe);

    TipoQuota tipo(int cdMatr) const { return m_ridotte.contains(cdMatr) ? QuotaRidotta : QuotaIntera; }
    void assegna(QuotaIscrizione &quota) const; // the amount of its type
    const QStringList &scoperti() const { return m_scoperti; } // whom it can't charge, and why
    bool altrove(int cdMatr) const { return m_altrove.contains(cdMatr); } // he isn't on the run's register

private:
    void leggiParametri(const Sessione &sessione, const ParametriQuota &parametri, const Record &riga);
    void leggiGenerazione(const Sessione &sessione, const Emissione &emissione, const QSet<int> &chi);

    std::map<TipoQuota, QHash<int, Dovuta>> m_dovute; // by their key
    QSet<int> m_ridotte;
    QSet<int> m_altrove;
    QStringList m_scoperti;
};
// Of everybody on its register who owes nothing yet.
std::vector<QuotaIscrizione> quoteProposte(const Sessione &sessione, const Emissione &emissione,
                                           const QString &tipoPagamento);

struct QuotaCreata
{
    qint64 dovuta;
    int ricevuta; // 0 without one
};
// Refuses a member who has got a due of that year meanwhile.
QuotaCreata creaQuotaIscrizione(const Sessione &sessione, const QuotaIscrizione &quota, const ScelteIscrizione &scelte);

} // namespace Quote
