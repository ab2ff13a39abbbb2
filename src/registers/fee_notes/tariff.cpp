/*
 * Keeps the tariff as a single row of tb_parcelle and works out from it what a fee note costs to
 * assess. calcola reads the row afresh at each call and runs the same bracket calculation for fees
 * and for expenses, which differ only in the stem of their column names.
 */
#include "registers/fee_notes/tariff.h"

#include "platform/values/rounding.h"

namespace {

// A fixed amount, each bracket's rate on the part that lies within it, then the minimum and the maximum.
qint64 aScaglioni(const Record &tariffa, const QString &voce, qint64 importo)
{
    const auto cifra = [&](const QString &coda) { return tariffa.reale(QString(voce + coda)); };
    qint64 totale = arrotondaAlPari(cifra({}));
    // With bounds 1000 and 5000 and rates 0.02 and 0.01, an amount of 3000 adds 20 for the first
    // 1000 and 20 for the next 2000.
    double da = 0;
    for (int scaglione = 1; scaglione <= 3; ++scaglione) {
        const double a = cifra(u"_sca%1"_s.arg(scaglione));
        if (a > 0 && (scaglione == 1 || double(importo) > da)) {
            const qint64 parte = arrotondaAlPari(std::min(double(importo), a) - da);
            totale = arrotondaAlPari(double(totale) + cifra(u"_per%1"_s.arg(scaglione)) * double(parte));
        }
        da = a;
    }
    // Zero means no limit. The maximum is applied last, so it wins over a higher minimum.
    if (const double minimo = cifra(u"_min"_s); minimo != 0)
        totale = std::max(totale, arrotondaAlPari(minimo));
    if (const double massimo = cifra(u"_max"_s); massimo != 0)
        totale = std::min(totale, arrotondaAlPari(massimo));
    return totale;
}

} // namespace

std::optional<Record> Tariffa::leggi(Database &db)
{
    return db.primaRiga(u"SELECT * FROM tb_parcelle WHERE codice = '1'"_s);
}

void Tariffa::salva(Database &db, QVariantMap valori)
{
    valori[u"codice"_s] = u"1"_s;
    Transazione transazione(db);
    // The update comes first; an insert follows only when no row matched, so a second row never
    // arises here.
    if (db.aggiorna(u"tb_parcelle"_s, valori, {u"codice = '1'"_s, {}}) == 0)
        db.inserisci(u"tb_parcelle"_s, valori);
    transazione.conferma();
}

std::optional<Tariffa::Diritti> Tariffa::calcola(Database &db, qint64 importo, const QString &lavoro)
{
    const auto tariffa = leggi(db);
    if (!tariffa)
        return {};
    const qint64 onorari = aScaglioni(*tariffa, u"ip_onorari"_s, importo);
    // The halving comes after the minimum, so a minimum of 100 can end as 50.
    return Diritti{lavoro == u"Curatele fallimentari" ? dividiAlPari(onorari, 2) : onorari,
                   aScaglioni(*tariffa, u"ip_spese"_s, importo), arrotondaAlPari(tariffa->reale(u"ip_bollo"))};
}

QString Tariffa::testo(qint64 importo)
{
    return importo == 0 ? QString() : Euro::daCentesimi(importo * 100).testo().section(u',', 0, 0);
}
