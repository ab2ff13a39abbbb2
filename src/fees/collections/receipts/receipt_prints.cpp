/*
 * Finds payments, lists them for a search and prints their receipts. preparaRicevute writes the
 * amounts in words and puts the chosen payments into tmp_morosi under the workstation's name,
 * which is how the report picks them; stampaRicevute composes and prints that report, then marks
 * the payments. sqlRicevute builds the search, which elencaRicevute runs month by month into a
 * temporary table. giorniRicevute supplies the days between which a search can run.
 */
#include "fees/collections/receipts/receipt_prints.h"

#include "fees/common/dues.h"
#include "platform/reports/document.h"
#include "platform/values/in_words.h"
#include "platform/values/long_work.h"
#include "prints/data/report_printing.h"

namespace Quote {

// Joins the payment with those of the same class and person. If 10 and 11 both have receipt 7 of
// the same day, asking for either returns both; with number 0 each returns only itself.
QVariantList versamentiDellaRicevuta(Database &db, qint64 versamento)
{
    QVariantList chiavi;
    for (const Riga &riga :
         db.righe(u"SELECT altro.progressivo FROM quote_pagate suo JOIN %1 altro USING (cd_tip_collegio, cd_matr) "
                  "WHERE suo.progressivo = ? AND (altro.progressivo = suo.progressivo OR suo.nr_ricevuta <> 0 "
                  "AND altro.nr_ricevuta = suo.nr_ricevuta AND altro.dt_versamento = suo.dt_versamento)"_s.arg(
                      sqlVersamenti),
                  versamento))
        chiavi << riga.valore(0);
    esigi(!chiavi.isEmpty(), u"Il versamento è stato cancellato da un'altra postazione."_s);
    return chiavi;
}

Report preparaRicevute(const Sessione &sessione, const QVariantList &versamenti)
{
    Report report = Stampe::apriReport(sessione, u"ricevuta.rpt"_s);
    report.imposta(u"Titolo"_s, sessione.collegio.nome);
    // An office's own layout may be older than divided payments, and name the due that one pays.
    report.sostituisci(
        u"quote_pagate"_s,
        u"(SELECT suo.*, link_dovuto FROM %1 suo JOIN quote_pagate USING (progressivo))"_s.arg(sqlVersamenti));
    // Two workstations can prepare receipts at the same time, since each report sees only the rows
    // under its own name.
    report.seleziona({u"{tmp_morosi.username} = ?"_s, {sessione.postazione}});

    Database &db = sessione.db;
    Transazione transazione(db);
    // Rows left from this workstation's previous printing would otherwise come out again with the
    // new ones.
    db.esegui(u"DELETE FROM tmp_morosi WHERE Username = ?"_s, sessione.postazione);
    // The keys travel as one JSON array in a single parameter, so their number does not meet
    // SQLite's limit on bound variables.
    for (const Record &riga : db.tutte(u"SELECT progressivo, ip_versatoEuro FROM %1 WHERE progressivo IN (SELECT "
                                       "value FROM json_each(?))"_s.arg(sqlVersamenti),
                                       comeElenco(versamenti))) {
        db.esegui(u"UPDATE quote_pagate SET ds_versatoLettere = ? WHERE progressivo = ?"_s, inLettere(riga.euro(1)),
                  riga.lungo(0));
        db.esegui(u"INSERT INTO tmp_morosi (Username, Progressivo) VALUES (?, ?)"_s, sessione.postazione,
                  riga.lungo(0));
    }
    transazione.conferma();
    return report;
}

void stampaRicevute(const Sessione &sessione, const QVariantList &versamenti, QPrinter &stampante)
{
    // An exception while composing or printing skips the update below, so the receipts can still
    // be found as not printed.
    preparaRicevute(sessione, versamenti).componi(sessione.db).stampa(stampante);
    sessione.db.esegui(
        u"UPDATE quote_pagate SET fl_ricevuta_stampata = 1 WHERE progressivo IN (SELECT value FROM json_each(?))"_s,
        comeElenco(versamenti));
}

Condizione sqlRicevute(const RicercaRicevute &ricerca)
{
    // The plus before cd_tip_collegio keeps SQLite from using an index for that term, leaving the
    // choice to the others, such as the dates. Both dates are included. The LEFT JOINs keep
    // payments whose type has no entry in the code tables.
    Condizione sql{u"SELECT p.progressivo, ds_cognome || ' ' || COALESCE(ds_nome, '') AS nominativo, nr_ricevuta, "
                   "dt_versamento, ip_versatoEuro, nr_collegio, \"Set\" AS sezione, "
                   "IIF(fl_ricevuta_stampata, 'Sì', 'No') AS stampata, ds_tip_pagamento, ds_tip_versamento "
                   "FROM %1 p JOIN ragioniere USING (cd_matr) "
                   "LEFT JOIN tb_tip_pagamento t ON t.cd_tip_pagamento = p.cd_tip_pagamento "
                   "LEFT JOIN tb_tip_versamento v ON v.cd_tip_versamento = p.cd_tip_versamento "
                   "WHERE +cd_tip_collegio = 'C' AND dt_versamento BETWEEN ? AND ?"_s.arg(sqlVersamenti),
                   {ricerca.dal, ricerca.al}};
    // EXISTS keeps one row for each payment, even when several applications match it.
    if (ricerca.diIscrizione) {
        sql.testo +=
            u" AND EXISTS (SELECT 1 FROM status_ragioniere s JOIN tb_domande_rag d USING "
            "(cd_matr, nr_protocollo) WHERE s.cd_matr = p.cd_matr AND cd_evento = 'AL' AND cd_tip_evento = 'IS' "
            "AND cd_mot_domanda = 'AL' AND cd_tipo_domanda = 'IS' AND st_istruttoria IN ('IS', 'NS') "
            "AND dt_istruttoria = p.dt_versamento)"_s;
    }
    // From here on each filter adds its text and its value together, so the question marks and
    // values stay in the same order.
    if (!ricerca.tipoPagamento.isEmpty())
        sql += {u" AND p.cd_tip_pagamento = ?"_s, {ricerca.tipoPagamento}};
    if (!ricerca.tipoVersamento.isEmpty())
        sql += {u" AND p.cd_tip_versamento = ?"_s, {ricerca.tipoVersamento}};
    if (ricerca.stampate)
        sql += {u" AND fl_ricevuta_stampata = ?"_s, {*ricerca.stampate}};
    return sql + Condizione{u" ORDER BY dt_versamento, nr_ricevuta, p.progressivo"_s};
}

int elencaRicevute(Database &db, const RicercaRicevute &ricerca)
{
    const Condizione tutte = sqlRicevute(ricerca);
    // LIMIT 0 takes only the columns of the query. A table left by an earlier search is kept, and
    // emptied by the next statement.
    db.esegui(u"CREATE TEMP TABLE IF NOT EXISTS %1 AS %2 LIMIT 0"_s.arg(tabellaRicevute, tutte.testo), tutte.valori);
    db.esegui(u"DELETE FROM temp."_s + tabellaRicevute);
    LavoroLungo lavoro(u"Ricerca delle ricevute"_s, int(ricerca.dal.daysTo(ricerca.al)));
    int trovate = 0;
    // Both ends of a stretch are included, so the next starts a day later: 15 January to 20 March
    // runs as 15 January to 15 February, 16 February to 16 March, 17 to 20 March. An invalid or
    // later start gives no pass and 0.
    for (RicercaRicevute mese = ricerca; mese.dal.isValid() && mese.dal <= ricerca.al; mese.dal = mese.al.addDays(1)) {
        // After a stop the rows inserted so far stay, while the whole period is counted by a query
        // of its own.
        if (!lavoro.prosegue(int(ricerca.dal.daysTo(mese.dal))))
            return db.valore(u"SELECT COUNT(*) FROM (%1)"_s.arg(tutte.testo), tutte.valori).toInt();
        mese.al = std::min(mese.dal.addMonths(1), ricerca.al);
        const Condizione sue = sqlRicevute(mese);
        trovate += db.esegui(u"INSERT INTO temp.%1 %2"_s.arg(tabellaRicevute, sue.testo), sue.valori);
    }
    return trovate;
}

QList<QDate> giorniRicevute(Database &db, bool diIscrizione)
{
    QList<QDate> giorni;
    for (const Riga &riga :
         db.righe(diIscrizione ? u"SELECT DISTINCT dt_istruttoria FROM tb_domande_rag WHERE cd_tipo_domanda = 'IS' "
                                 "AND st_istruttoria IN ('IS', 'NS') ORDER BY 1 DESC"_s
                               : u"SELECT DISTINCT dt_versamento FROM quote_pagate ORDER BY 1 DESC"_s)) {
        // DISTINCT also returns a row for missing dates, which is no day to choose.
        if (riga.data(0).isValid())
            giorni << riga.data(0);
    }
    return giorni;
}

} // namespace Quote
