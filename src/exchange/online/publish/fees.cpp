#include "exchange/online/publish/fees.h"

namespace Sorvane {

namespace {

const QString tabella = u"AnagraficaQuota"_s;
const QString vista = u"vAnagraficaQuotaPagoPaCorrenti"_s;

// One due, or those of one year: one row of the service.
struct Quota
{
    int anno = 0;
    QString descrizione;
    QDate scadenza{1899, 12, 30}; // the service's "none"
    Euro dovuto;
    Euro saldato;
    QStringList riferimenti;

    void aggiungi(const Riga &dovuta)
    {
        const Euro abbuono = dovuta.euro(u"ip_abbuonoEuro");
        const QString nota = abbuono == Euro() ? QString() : u" (abbuono di %1)"_s.arg(abbuono.testo());
        descrizione += (dovuta.testo(u"Causale") + nota).trimmed() + u"\r\n"_s;
        scadenza = std::max(scadenza, dovuta.data(u"dt_scadenza"));
        dovuto += dovuta.euro(u"ip_quotaEuro") - abbuono;
        saldato += dovuta.euro(u"quota_pagataEuro");
        riferimenti << dovuta.testo(u"progressivo");
    }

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
};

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
        if (quote.empty() || !giro.opzioni.FlQuoteRaggruppa || quote.back().anno != anno)
            quote.push_back({.anno = anno});
        quote.back().aggiungi(dovuta);
    }
    return quote;
}

QString confrontaTotali(Giro &giro, const QString &classe, int cdMatr)
{
    const Record totali = *giro.db.primaRiga(
        u"SELECT (SELECT SUM(quota_pagataEuro) FROM quote_dovute WHERE cd_tip_collegio = ?1 AND cd_matr = ?2 "
        "AND cd_ann_comp >= ?3), (SELECT SUM(ip_incassatoEuro) FROM quote_pagate WHERE cd_tip_collegio = ?1 "
        "AND cd_matr = ?2 AND cd_ann_comp >= ?3)"_s,
        classe, cdMatr, primoAnno(giro.opzioni));
    if (totali.euro(0) == totali.euro(1))
        return {};
    return u"Attenzione: totale pagato (%1) diverso dal totale versato (%2)\r\n"_s.arg(totali.euro(0).testo(),
                                                                                       totali.euro(1).testo());
}

// One person's rows on the service, while they are brought into line.
class Estratto
{
public:
    Estratto(Giro &giro, int IdAnagrafica)
        : m_giro(giro),
          m_anagrafica(IdAnagrafica),
          m_sue{u"CodCliente = ? AND IdAnagrafica = ?"_s, {giro.CodCliente, IdAnagrafica}},
          m_firma(firmaModifica(giro.sessione)),
          m_correnti(giro.cnn.tutte(
              u"SELECT IdAnagraficaQuota, IDRiferimentoAlbo, ImportoDovuto, "
              "DataPagamentoConfermato, NumeroAvviso FROM %1 WHERE %2 ORDER BY 1"_s.arg(vista, m_sue.testo),
              m_sue.valori))
    {
    }

    // Returns what is to be said about it.
    QString pubblica(const Quota &quota)
    {
        const auto riga = std::ranges::find_if(m_correnti, [&](const Record &r) { return contiene(r, quota); });
        if (riga == m_correnti.end()) {
            m_nuove.push_back(quota.valori());
            return {};
        }
        const int id = riga->intero(u"IdAnagraficaQuota");
        m_tenute << id;
        const Condizione questa = m_sue + Condizione{u" AND IdAnagraficaQuota = ?"_s, {id}};
        if (riga->euro(u"ImportoDovuto") != quota.dovuto && !riga->nullo(u"DataPagamentoConfermato")) {
            m_giro.cnn.aggiorna(vista, con({{u"flgBloccaPagamenti"_s, true}}, m_firma), questa);
            m_giro.cnn.aggiorna(tabella, {{u"flgDaEliminare"_s, false}}, questa);
            return u"Attenzione: si è tentato di modificare l'importo di una quota che risulta già pagata con pagoPA! "
                   "(Anno=%1 Importo=%2 NumeroAvviso=%3)\r\n"_s.arg(
                       QString::number(quota.anno), riga->euro(u"ImportoDovuto").testo(), riga->testo(u"NumeroAvviso"));
        }
        if (m_giro.cnn.aggiorna(tabella, con(quota.valori(), m_firma), questa + Condizione{u" AND flgEliminata = 0"_s})
            == 0)
            return u"Attenzione: quota non trovata! (IdAnagraficaQuota=%1)\r\n"_s.arg(id);
        riga->imposta(u"IDRiferimentoAlbo", quota.riferimenti.join(u'|')); // a due that has left it gets its own row
        return {};
    }

    // What was not published again is the service's to remove.
    void chiudi()
    {
        const Condizione altre = m_tenute.isEmpty()
                                     ? Condizione{}
                                     : Condizione{u" AND NOT "_s} + traValori(u"IdAnagraficaQuota"_s, m_tenute);
        m_giro.cnn.aggiorna(tabella, {{u"flgDaEliminare"_s, true}}, m_sue + altre);
        Valori comuni = con(m_firma, firmaInserimento(m_giro.sessione));
        comuni.insert({{u"CodCliente"_s, m_giro.CodCliente},
                       {u"IdAnagrafica"_s, m_anagrafica},
                       {u"flgEliminata"_s, false},
                       {u"InsData"_s, m_firma[u"ModData"_s]}});
        inserisciTutte(m_giro.cnn, tabella, m_nuove, comuni);
    }

private:
    bool contiene(const Record &riga, const Quota &quota) const
    {
        const QString riferimento = riga.testo(u"IDRiferimentoAlbo");
        const QStringList parti = m_giro.opzioni.FlQuoteRaggruppa ? riferimento.split(u'|') : QStringList{riferimento};
        return std::ranges::any_of(parti, [&](const QString &parte) { return quota.riferimenti.contains(parte); });
    }

    Giro &m_giro;
    const int m_anagrafica;
    const Condizione m_sue;
    const Valori m_firma;
    std::vector<Record> m_correnti;
    QVariantList m_tenute;
    std::vector<Valori> m_nuove;
};

} // namespace

QString PubblicaQuote(Giro &giro, const QString &classe, int cdMatr, int IdAnagrafica)
{
    QString avvisi = confrontaTotali(giro, classe, cdMatr);
    const std::vector<Quota> quote = leggiQuote(giro, classe, cdMatr);
    Transazione transazione(giro.cnn);
    Estratto estratto(giro, IdAnagrafica);
    for (const Quota &quota : quote) {
        if (!giro.opzioni.FlQuoteScoperte || quota.dovuto != quota.saldato)
            avvisi += estratto.pubblica(quota);
    }
    estratto.chiudi();
    transazione.conferma();
    return avvisi;
}

} // namespace Sorvane
