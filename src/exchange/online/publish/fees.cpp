/*
 * Brings the fee rows on the service into line with the dues in the local database. PubblicaQuote
 * first reads the dues of everyone in small groups, then opens one transaction on the service and
 * fetches the rows already there. An Estratto per person matches dues to rows and collects the
 * differences in a shared DaScrivere, which is written in bulk at the end. The lists of dues and
 * warnings follow the order of the people passed in, and the warnings are returned.
 */
#include "exchange/online/publish/fees.h"

#include "platform/database/reading.h"

namespace Sorvane {

namespace {

const QString tabella = u"AnagraficaQuota"_s;
const QString vista = u"vAnagraficaQuotaPagoPaCorrenti"_s;
constexpr size_t personePerLettura = 10; // nobody else can save meanwhile, and their dues lie all over the file

// One due, or those of one year: one row of the service.
struct Quota
{
    int anno = 0;
    QString descrizione;
    QDate scadenza{1899, 12, 30}; // the service's "none"
    Euro dovuto;
    Euro saldato;
    QStringList riferimenti;

    // Adds one due to the totals. A fee of 100 with an allowance of 10 and 50 paid adds 90 to
    // dovuto and 50 to saldato, which leaves 40 open in valori().
    void aggiungi(const Riga &dovuta)
    {
        const Euro abbuono = dovuta.euro(u"ip_abbuonoEuro");
        const QString nota = abbuono == Euro() ? QString() : u" (abbuono di %1)"_s.arg(abbuono.testo());
        descrizione += (dovuta.testo(u"Causale") + nota).trimmed() + u"\r\n"_s;
        // The latest date wins when several dues share a row.
        scadenza = std::max(scadenza, dovuta.data(u"dt_scadenza"));
        dovuto += dovuta.euro(u"ip_quotaEuro") - abbuono;
        saldato += dovuta.euro(u"quota_pagataEuro");
        riferimenti << dovuta.testo(u"progressivo");
    }

    // Goes together with uguale: a column written here but not compared there would not cause an
    // update when it alone changes.
    Valori valori() const
    {
        return {{u"anno"_s, anno},
                {u"descrizione"_s, descrizione},
                {u"DataScadenza"_s, scadenza},
                {u"ImportoDovuto"_s, QVariant::fromValue(dovuto)},
                {u"ImportoSaldato"_s, QVariant::fromValue(saldato)},
                {u"ImportoScoperto"_s, QVariant::fromValue(dovuto - saldato)},
                {u"IdRiferimentoAlbo"_s, riferimenti.join(u'|')},
                {u"flgBloccaPagamenti"_s, false},
                {u"flgDaEliminare"_s, false}};
    }
    // Both flags must be clear as well, so a row that was blocked or marked for removal counts as
    // different and is written again with the flags off.
    bool uguale(const Record &riga) const
    {
        return riga.intero(u"anno") == anno && riga.testo(u"descrizione") == descrizione
               && riga.data(u"DataScadenza") == scadenza && riga.euro(u"ImportoDovuto") == dovuto
               && riga.euro(u"ImportoSaldato") == saldato && riga.euro(u"ImportoScoperto") == dovuto - saldato
               && riga.testo(u"IDRiferimentoAlbo") == riferimenti.join(u'|') && !riga.vero(u"flgBloccaPagamenti")
               && !riga.vero(u"flgDaEliminare");
    }
};

// Shared by leggiQuote and confrontaTotali, so that both cover the same years.
QString primoAnno(const Opzioni &opzioni)
{
    return opzioni.QuoteAnnoIni > 0 ? QString::number(opzioni.QuoteAnnoIni) : u""_s;
}

std::vector<Quota> leggiQuote(Giro &giro, const QString &classe, int cdMatr)
{
    std::vector<Quota> quote;
    for (const Riga &dovuta :
         giro.db.righe(u"SELECT cd_ann_comp, ip_abbuonoEuro, Causale, dt_scadenza, ip_quotaEuro, quota_pagataEuro, "
                       "progressivo FROM quote_dovute WHERE cd_tip_collegio = ? AND cd_matr = ? AND cd_ann_comp >= ? "
                       "ORDER BY cd_ann_comp, dt_scadenza, progressivo"_s,
                       classe, cdMatr, primoAnno(giro.opzioni))) {
        const int anno = dovuta.intero(u"cd_ann_comp");
        // Looks at the last entry alone, which works because the query sorts by year. Dues of
        // 2022, 2022 and 2023 become two entries with FlQuoteRaggruppa and three without.
        if (quote.empty() || !giro.opzioni.FlQuoteRaggruppa || quote.back().anno != anno)
            quote.push_back({.anno = anno});
        quote.back().aggiungi(dovuta);
    }
    return quote;
}

// Compares what the dues say was paid with the payments recorded. A difference gives a warning but
// does not stop the publication.
QString confrontaTotali(Giro &giro, const QString &classe, int cdMatr)
{
    // A SELECT without FROM returns exactly one row, so the result can be dereferenced. The
    // numbered parameters let both sums use the same three values.
    const Record totali = *giro.db.primaRiga(
        u"SELECT (SELECT SUM(quota_pagataEuro) FROM quote_dovute WHERE cd_tip_collegio = ?1 AND cd_matr = ?2 "
        "AND cd_ann_comp >= ?3), (SELECT SUM(ip_versatoEuro) FROM quote_pagate WHERE cd_tip_collegio = ?1 "
        "AND cd_matr = ?2 AND cd_ann_comp >= ?3)"_s,
        classe, cdMatr, primoAnno(giro.opzioni));
    if (totali.euro(0) == totali.euro(1))
        return {};
    return u"Attenzione: totale pagato (%1) diverso dal totale versato (%2)\r\n"_s.arg(totali.euro(0).testo(),
                                                                                       totali.euro(1).testo());
}

// The rows that these people have on the service, by person.
std::map<int, std::vector<Record>> correnti(Giro &giro, const std::vector<PersonaRemota> &persone)
{
    QVariantList loro;
    for (const PersonaRemota &persona : persone)
        loro << persona.IdAnagrafica;
    const Condizione dove =
        Condizione{u"v.CodCliente = ?"_s, {giro.CodCliente}} + eAnche(traValori(u"v.IdAnagrafica"_s, loro));
    // Someone without rows has no entry here; operator[] in PubblicaQuote then supplies an empty
    // list.
    std::map<int, std::vector<Record>> righe;
    for (const Record &riga : giro.cnn.tutte(
             u"SELECT v.IdAnagrafica, v.IdAnagraficaQuota, v.IDRiferimentoAlbo, v.ImportoDovuto, "
             "v.DataPagamentoConfermato, v.NumeroAvviso, q.anno, q.descrizione, q.DataScadenza, q.ImportoSaldato, "
             "q.ImportoScoperto, q.flgBloccaPagamenti, q.flgDaEliminare, q.flgEliminata FROM %1 v JOIN %2 q "
             "ON q.IdAnagraficaQuota = v.IdAnagraficaQuota WHERE %3 ORDER BY v.IdAnagraficaQuota"_s.arg(vista, tabella,
                                                                                                        dove.testo),
             dove.valori))
        righe[riga.intero(0)].push_back(riga);
    return righe;
}

// What is to be written, of all these people together.
struct DaScrivere
{
    // These carry IdAnagrafica but no CodCliente, which PubblicaQuote adds with the other common
    // columns; the two lists below identify their rows by IdAnagraficaQuota.
    std::vector<Valori> nuove;
    std::vector<Valori> cambiate;
    std::vector<Valori> daEliminare;
};

// One person's rows on the service, while they are brought into line.
class Estratto
{
public:
    // Takes over the rows, but keeps references to giro and daScrivere, which must outlive it.
    Estratto(Giro &giro, int IdAnagrafica, std::vector<Record> correnti, DaScrivere &daScrivere)
        : m_giro(giro), m_daScrivere(daScrivere), m_anagrafica(IdAnagrafica), m_correnti(std::move(correnti))
    {
    }

    // Returns what is to be said about it.
    QString pubblica(const Quota &quota)
    {
        // A row belongs to the due when they share a reference; with several candidates the lowest
        // IdAnagraficaQuota wins, as correnti sorts by it.
        const auto riga = std::ranges::find_if(m_correnti, [&](const Record &r) { return contiene(r, quota); });
        if (riga == m_correnti.end()) {
            m_daScrivere.nuove.push_back(con(quota.valori(), {{u"IdAnagrafica"_s, m_anagrafica}}));
            return {};
        }
        const int id = riga->intero(u"IdAnagraficaQuota");
        // Noted before the early returns below, so that chiudi does not mark for removal a row
        // that was found but could not be changed.
        m_tenute << id;
        // A confirmed payment fixes the amount: the row keeps its figures, further payment is
        // blocked and the user is warned. These two updates are sent at once, within the caller's
        // transaction, instead of being collected.
        if (riga->euro(u"ImportoDovuto") != quota.dovuto && !riga->nullo(u"DataPagamentoConfermato")) {
            const Condizione questa{u"CodCliente = ? AND IdAnagrafica = ? AND IdAnagraficaQuota = ?"_s,
                                    {m_giro.CodCliente, m_anagrafica, id}};
            m_giro.cnn.aggiorna(vista, con({{u"flgBloccaPagamenti"_s, true}}, firmaModifica(m_giro.sessione)), questa);
            m_giro.cnn.aggiorna(tabella, {{u"flgDaEliminare"_s, false}}, questa);
            return u"Attenzione: si è tentato di modificare l'importo di una quota che risulta già pagata con pagoPA! "
                   "(Anno=%1 Importo=%2 NumeroAvviso=%3)\r\n"_s.arg(
                       QString::number(quota.anno), riga->euro(u"ImportoDovuto").testo(), riga->testo(u"NumeroAvviso"));
        }
        if (!quota.uguale(*riga)) {
            // A row already eliminated is reported, not written; an identical one passes without a
            // warning.
            if (riga->vero(u"flgEliminata"))
                return u"Attenzione: quota non trovata! (IdAnagraficaQuota=%1)\r\n"_s.arg(id);
            m_daScrivere.cambiate.push_back(con(quota.valori(), {{u"IdAnagraficaQuota"_s, id}}));
        }
        // With grouping, take a row "7|8" whose due 8 has moved to another year. The entry with 7
        // matches and reduces the row to "7", so the later entry with 8 no longer finds it and
        // becomes new.
        riga->imposta(u"IDRiferimentoAlbo", quota.riferimenti.join(u'|')); // a due that has left it gets its own row
        return {};
    }

    // What was not published again is the service's to remove.
    void chiudi()
    {
        for (const Record &riga : m_correnti) {
            const int id = riga.intero(u"IdAnagraficaQuota");
            if (!m_tenute.contains(id) && !riga.vero(u"flgDaEliminare"))
                m_daScrivere.daEliminare.push_back({{u"IdAnagraficaQuota"_s, id}, {u"flgDaEliminare"_s, true}});
        }
    }

private:
    bool contiene(const Record &riga, const Quota &quota) const
    {
        const QString riferimento = riga.testo(u"IDRiferimentoAlbo");
        // With grouping "7|8" is split and either number is enough; without it the whole text must
        // equal one reference, so a row made by grouping does not match single dues.
        const QStringList parti = m_giro.opzioni.FlQuoteRaggruppa ? riferimento.split(u'|') : QStringList{riferimento};
        return std::ranges::any_of(parti, [&](const QString &parte) { return quota.riferimenti.contains(parte); });
    }

    Giro &m_giro;
    DaScrivere &m_daScrivere;
    const int m_anagrafica;
    std::vector<Record> m_correnti;
    QVariantList m_tenute;
};

} // namespace

std::vector<QString> PubblicaQuote(Giro &giro, const QString &classe, const std::vector<PersonaRemota> &persone)
{
    std::vector<QString> avvisi;
    std::vector<std::vector<Quota>> quote;
    // 25 people are read as 10, 10 and 5. The Lettura ends with each turn, which gives others a
    // chance to save in between.
    for (size_t primo = 0; primo < persone.size(); primo += personePerLettura) {
        const Lettura insieme(giro.db);
        for (const PersonaRemota &persona : persone | std::views::drop(primo) | std::views::take(personePerLettura)) {
            // Added even when empty, so that avvisi[i] and quote[i] belong to persone[i].
            avvisi.push_back(confrontaTotali(giro, classe, persona.cdMatr));
            quote.push_back(leggiQuote(giro, classe, persona.cdMatr));
        }
    }
    // Opened after the local reading is over, so that no Lettura is held while the service
    // answers.
    Transazione transazione(giro.cnn);
    std::map<int, std::vector<Record>> righe = correnti(giro, persone);
    DaScrivere daScrivere;
    for (size_t i = 0; i < persone.size(); ++i) {
        // The rows are moved out of the map, so a person must not occur twice in persone: the
        // second time would find none and add the dues again.
        Estratto estratto(giro, persone[i].IdAnagrafica, std::move(righe[persone[i].IdAnagrafica]), daScrivere);
        for (const Quota &quota : quote[i]) {
            // With FlQuoteScoperte a due of 90 with 90 paid is skipped, and chiudi then marks the
            // row it had for removal.
            if (!giro.opzioni.FlQuoteScoperte || quota.dovuto != quota.saldato)
                avvisi[i] += estratto.pubblica(quota);
        }
        estratto.chiudi();
    }
    const Valori firma = firmaModifica(giro.sessione);
    Valori comuni = con(firma, firmaInserimento(giro.sessione));
    // InsData is copied from ModData, so that a new row shows the same moment for both.
    comuni.insert(
        {{u"CodCliente"_s, giro.CodCliente}, {u"flgEliminata"_s, false}, {u"InsData"_s, firma[u"ModData"_s]}});
    inserisciTutte(giro.cnn, tabella, daScrivere.nuove, comuni);
    aggiornaTutte(giro.cnn, tabella, u"IdAnagraficaQuota"_s, u"flgEliminata"_s, daScrivere.cambiate, firma);
    // Runs with an empty set of common values: marking for removal does not sign the row as
    // modified.
    aggiornaTutte(giro.cnn, tabella, u"IdAnagraficaQuota"_s, u"flgEliminata"_s, daScrivere.daEliminare, {});
    // The bulk writes and the blocks set by pubblica are confirmed together; an exception before
    // this leaves them unconfirmed.
    transazione.conferma();
    return avvisi;
}

} // namespace Sorvane
