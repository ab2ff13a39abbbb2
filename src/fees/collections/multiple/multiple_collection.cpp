/*
 * Lists the open dues of chosen groups and closes them by paying what is left of each.
 * sqlQuoteAperte joins one select from aperteDi for each group; riscuoti hands each due to salda,
 * which reads it again and records the payment. One outer transaction spans the run and a smaller
 * one each payment. The payers gathered on the way go to abbinaVersamenti at the end, by class and
 * year, just before the outer transaction is confirmed.
 */
#include "fees/collections/multiple/multiple_collection.h"

#include "fees/common/tying.h"
#include "platform/values/long_work.h"
#include "registers/common/people/web_flag.h"

namespace Quote {

namespace {

Condizione aperteDi(const Edizione &edizione, int anno, Soggetti gruppo)
{
    const bool societa = gruppo == Soggetti::Societa;
    const QString persone = societa ? u"associati s ON s.cd_gruppo = q.cd_matr"_s
                            : gruppo == Soggetti::Praticanti
                                ? u"praticante s ON s.cd_matr = q.cd_matr"_s
                                : u"ragioniere s ON s.cd_matr = q.cd_matr AND fl_iscritto_elenco = %1"_s.arg(
                                    int(gruppo == Soggetti::Elenco));
    const QString nome = societa ? u"ds_descrizione"_s : u"ds_cognome || ' ' || COALESCE(ds_nome, '')"_s;
    const QString ordine = societa                    ? u"ds_descrizione COLLATE nomi"_s
                           : gruppo == Soggetti::Albo ? u"ds_cognome COLLATE nomi, ds_nome COLLATE nomi"_s
                                                      : u"ds_cognome COLLATE nomi"_s;
    const QString tipo = societa ? u"Società"_s : iscritti(gruppo) ? edizione.professione : u"Praticante"_s;
    // SQLite allows no ORDER BY in a member of a UNION ALL, hence the outer SELECT. LIMIT -1 sets
    // no limit, but keeps SQLite from dropping the inner order as needless. The three values
    // follow the order of the question marks.
    return {u"SELECT * FROM (SELECT q.progressivo, %1 AS nominativo, ? AS tipo, cd_fiscale, %2 AS importo, "
            "q.dt_scadenza, pr_rata, '' AS causale FROM quote_dovute q JOIN %3 WHERE cd_tip_collegio = ? "
            "AND cd_ann_comp = ? AND %4 ORDER BY %5, q.cd_matr, q.dt_scadenza LIMIT -1)"_s.arg(
                nome, sqlResiduo, persone, sqlAperta, ordine),
            {tipo, classe(gruppo), QString::number(anno)}};
}

// Pays nothing for a due that is gone, or has been paid meanwhile.
std::optional<Versamento> salda(const Sessione &sessione, const DaRiscuotere &quota, Versamento versamento)
{
    Database &db = sessione.db;
    const auto dovuta = db.primaRiga(u"SELECT cd_tip_collegio, cd_matr, cd_ann_comp, cd_tip_pagamento, "
                                     "cd_tip_versamento, %1 FROM quote_dovute WHERE progressivo = ?"_s.arg(sqlResiduo),
                                     quota.dovuta);
    // The amount comes from this reading, not from the user's list, so a part paid meanwhile is
    // not collected twice.
    if (!dovuta || dovuta->euro(5) <= Euro())
        return {};
    versamento.classe = dovuta->testo(0);
    versamento.cdMatr = dovuta->intero(1);
    versamento.anno = dovuta->intero(2);
    versamento.tipoPagamento = dovuta->testo(3);
    versamento.tipoVersamento = dovuta->testo(4);
    versamento.incassato = dovuta->euro(5);
    versamento.dovuta = quota.dovuta;
    versamento.causale = quota.causale;

    // The payment and the web flag stand or fall together, so that riscuoti can still confirm the
    // earlier dues when this one fails.
    Transazione transazione(db);
    inserisci(db, versamento);
    FlagWeb::impostaClasse(sessione, versamento.classe, versamento.cdMatr);
    transazione.conferma();
    return versamento;
}

} // namespace

Condizione sqlQuoteAperte(const Edizione &edizione, int anno, const std::vector<Soggetti> &gruppi)
{
    Condizione sql;
    for (const Soggetti gruppo : gruppi)
        sql += Condizione{sql.vuota() ? QString() : u" UNION ALL "_s} + aperteDi(edizione, anno, gruppo);
    return sql;
}

Riscosse riscuoti(const Sessione &sessione, const std::vector<DaRiscuotere> &quote, QDate giorno, bool conFlusso)
{
    Transazione tutte(sessione.db);
    // On an empty table MAX is null, which counts as 0, so the first receipt is number 1.
    Versamento modello{.data = giorno,
                       .ricevuta = sessione.db.valore(u"SELECT MAX(nr_ricevuta) FROM quote_pagate"_s).toInt() + 1,
                       .flusso = conFlusso ? marcaFlusso(u"RM", giorno) : QString()};
    Riscosse riscosse;
    std::map<std::pair<QString, int>, QVariantList> paganti; // by class and year
    const auto concludi = [&] {
        for (const auto &[dove, chiavi] : paganti)
            abbinaVersamenti(sessione.db, dove.first, dove.second, chiavi);
        tutte.conferma();
    };
    LavoroLungo lavoro(u"Chiusura delle quote"_s, int(quote.size()));
    try {
        for (int fatte = 0; const DaRiscuotere &quota : quote) {
            lavoro.vaiA(fatte++);
            const auto pagato = salda(sessione, quota, modello);
            // A skipped due uses up no number: after receipt 120, three dues of which the second
            // is already paid get 121 and 122.
            if (!pagato)
                continue;
            paganti[{pagato->classe, pagato->anno}] << pagato->cdMatr;
            ++*modello.ricevuta;
            ++riscosse.quante;
            riscosse.totale += pagato->incassato;
        }
    } catch (const Interrotto &) {
        // Kept apart from Errore so that a stop does not reach concludi: the outer transaction is
        // left unconfirmed.
        throw;
    } catch (const Errore &) {
        concludi();
        throw;
    }
    concludi();
    return riscosse;
}

} // namespace Quote
