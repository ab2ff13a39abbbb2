/*
 * Builds the lists of payments and of waived dues, the yearly account of the subjects, and the
 * list of who gets a stamp. The two lists share one SELECT, whose person columns and conditions
 * come from Fonte; its rows go into a table of the print database. For members the stored rows are
 * then corrected where the register has changed. The yearly account needs its summed dues stored
 * first, as its query reads them, and takes its total from the finished rows.
 */
#include "fees/collections/reports/report_sources.h"
#include "fees/common/dues.h"
#include "prints/data/print_data.h"
#include "registers/common/people/registration_number.h"
#include "registers/common/status/history.h"
#include "registers/common/status/sections.h"

namespace Quote {

namespace {

// prepara() also writes this name out inside its SQL, so they must change together.
const QString qStampa = u"qStampa"_s;

QString colonnePersona(const Sessione &sessione, const Fonte &fonte, Soggetti soggetti)
{
    // Trainees go by their key, unless the edition numbers them by section; then, as for
    // companies, it is nr_sezione.
    const bool perChiave = soggetti == Soggetti::Praticanti && !sessione.edizione.praticantiPerSezione;
    const QString numero = iscritti(soggetti) ? u"nr_collegio"_s : perChiave ? u"q.cd_matr"_s : u"nr_sezione"_s;
    return u"q.cd_matr AS CdMatr, %1 AS NumIscr, %2 AS NumeroTesto, %3 AS Sezione, nr_sezione, %4 AS IscrittoElenco, "
           "%5 AS Nome"_s.arg(numero, fonte.numeroTesto, fonte.sezione, fonte.elenco, fonte.nome);
}

// Rows of dues or payments of the chosen year, by the day in that column.
Condizione elenco(const Sessione &sessione, const SceltaStampaQuote &scelta, const QString &tabella,
                  const QString &colonne, const QString &giorno, const Condizione &altre)
{
    const Fonte fonte(sessione, scelta);
    // A payment of 10 January 2024 for the year 2023 is listed under 2024 by the day of the
    // movement, and under 2023 by competence. The year of competence is bound as text.
    const Condizione anno = scelta.annoDelMovimento
                                ? traDate(giorno, QDate(scelta.anno, 1, 1), QDate(scelta.anno, 12, 31))
                                : Condizione{u"cd_ann_comp = ?"_s, {QString::number(scelta.anno)}};
    // The joins on the two types are LEFT, so a row with no code, or an unknown one, stays in the
    // list. The pieces set in by arg() carry no values of their own, so the bound values follow
    // the order of the conditions: dove, the year, the others.
    return Condizione{u"SELECT %1, %2, cd_ann_comp AS AnnoCompetenza, q.cd_tip_pagamento AS TipPagamento, "
                      "ds_tip_pagamento, q.cd_tip_versamento AS TipVersamento, ds_tip_versamento, Causale FROM %3 q "
                      "LEFT %4 LEFT JOIN tb_tip_pagamento t ON t.cd_tip_pagamento = q.cd_tip_pagamento "
                      "LEFT JOIN tb_tip_versamento v ON v.cd_tip_versamento = q.cd_tip_versamento WHERE "_s.arg(
                          colonnePersona(sessione, fonte, scelta.soggetti), colonne, tabella, fonte.unione)}
           + fonte.dove + eAnche(anno) + altre + Condizione{u" ORDER BY %1, Nome COLLATE nomi, NumIscr"_s.arg(giorno)};
}

Condizione SQLStampaQuotePagate(const Sessione &sessione, const SceltaStampaQuote &scelta)
{
    const Condizione flusso =
        scelta.flusso.isEmpty() ? Condizione{} : Condizione{u" AND ds_supporto_mav = ?"_s, {scelta.flusso}};
    // Either source stands in the query as q, so both must have the columns named below,
    // ds_supporto_mav and dt_accredito included.
    const QString versamenti = scelta.perVersamento ? u"quote_pagate"_s : sqlVersamenti; // each due has its channel
    // The year and the sorting go by dt_versamento even when the period goes by the credit. A
    // payment made on 30 December 2023 and credited on 3 January 2024 is a movement of 2023, yet
    // falls in a period of credits that starts on 1 January.
    return elenco(sessione, scelta, versamenti,
                  u"dt_versamento AS DataVersamento, dt_accredito AS DataAccredito, ip_versatoEuro AS ImportoVersato, "
                  "nr_ricevuta"_s,
                  u"dt_versamento"_s, nelPeriodo(dataVersamento(scelta), scelta) + flusso);
}

Condizione SQLStampaQuoteAbbuonate(const Sessione &sessione, const SceltaStampaQuote &scelta)
{
    return elenco(sessione, scelta, u"quote_dovute"_s,
                  u"ip_abbuonoEuro AS ImportoAbbuono, dt_abbuono AS DataAbbuono, ip_quotaEuro AS ImportoDovuto, "
                  "quota_pagataEuro AS ImportoPagato"_s,
                  u"dt_abbuono"_s, Condizione{u" AND ip_abbuonoEuro > 0"_s} + nelPeriodo(u"dt_abbuono"_s, scelta));
}

// A row for each payment of a subject, with his dues of the year beside it, and what all that leaves him owing; Prima
// marks one row of each subject.
Condizione SQLStampaResocontoQuote(const Sessione &sessione, const SceltaStampaQuote &scelta)
{
    const Fonte fonte(sessione, scelta);
    // With 200 due, 20 waived and payments of 100 and 50, both rows show a Saldo of 30, and Prima
    // is 1 on the earlier one. TOTAL gives 0 where SUM would give NULL, so who hasn't paid has one
    // row, owing 180. A condition on p in the WHERE would lose such rows.
    return Condizione{u"SELECT q.cd_ann_comp AS Anno, q.IP_QuotaEuro AS ImportoQuota, q.IP_AbbuonoEuro AS "
                      "ImportoAbbuono, COALESCE(dt_versamento, ' ') AS DataVersamento, %1, "
                      "COALESCE(ip_versatoEuro, 0) AS ImportoVersato, q.IP_QuotaEuro - q.IP_AbbuonoEuro - "
                      "TOTAL(ip_versatoEuro) OVER (PARTITION BY q.cd_matr) AS Saldo, "
                      "row_number() OVER (PARTITION BY q.cd_matr ORDER BY dt_versamento) = 1 AS Prima "
                      "FROM qQuote_Dovute q %2 LEFT JOIN %3 p ON p.cd_tip_collegio = q.cd_tip_collegio "
                      "AND p.cd_matr = q.cd_matr AND p.cd_ann_comp = q.cd_ann_comp WHERE "_s.arg(
                          colonnePersona(sessione, fonte, scelta.soggetti), fonte.unione, sqlVersamenti)}
           + fonte.dove + Condizione{scelta.soloAbbuoni ? u" AND q.IP_AbbuonoEuro > 0"_s : QString()};
}

// Stores the rows for the report. Who has passed to the other register since stands there with the number that he had.
void prepara(const Sessione &sessione, const SceltaStampaQuote &scelta, const Condizione &sql)
{
    Database &db = sessione.db;
    Stampe::CreaLocalTabella(db, sql, qStampa);
    if (!iscritti(scelta.soggetti))
        return;
    const bool elenco = scelta.soggetti == Soggetti::Elenco;
    // These got in through the run that charged them, though fl_iscritto_elenco now names the
    // other register.
    for (Record &passato : db.tutte(u"SELECT * FROM ragioniere WHERE fl_iscritto_elenco <> ? "
                                    "AND cd_matr IN (SELECT CdMatr FROM locale.qStampa)"_s,
                                    elenco)) {
        const int cdMatr = passato.intero(u"cd_matr");
        // The number is the one held on 31 December of the chosen year. It goes into the record in
        // memory, from which the UPDATE then takes the number, its text and the section, so this
        // must come first. Only the print table is changed, not ragioniere.
        Storia::di(sessione, cdMatr).iscrizione(elenco, QDate(scelta.anno, 12, 31)).scriviIn(passato, elenco);
        db.esegui(u"UPDATE locale.qStampa SET NumIscr = ?, NumeroTesto = ?, Sezione = ?, nr_sezione = ? "
                  "WHERE CdMatr = ?"_s,
                  passato.valore(u"nr_collegio"),
                  NumeroIscrizione::testo(db, NumeroIscrizione::espressioneTesto(sessione, u"C"), passato),
                  passato.valore(u"Set"), passato.valore(u"nr_sezione"), cdMatr);
    }
}

QString registro(Soggetti soggetti)
{
    // Indexed by the number of Soggetti, so the order must follow that enum. The first adds
    // nothing to the title.
    static const QStringList nomi{{}, u" - Elenco Speciale"_s, u" - Praticanti"_s, u" - Società tra Professionisti"_s};
    return nomi[int(soggetti)];
}

} // namespace

Report StampaElenco(const Sessione &sessione, const SceltaStampaQuote &scelta)
{
    const bool abbuoni = scelta.tipo == SceltaStampaQuote::Abbuoni;
    QString titolo = (abbuoni ? u"ELENCO QUOTE ABBUONATE "_s : u"ELENCO QUOTE PAGATE "_s)
                     + (scelta.annoDelMovimento ? u"NELL'ANNO "_s : u"PER L'ANNO "_s) + QString::number(scelta.anno)
                     + registro(scelta.soggetti);
    if (scelta.dal.isValid())
        titolo += u" - Dal "_s + testoData(scelta.dal);
    if (scelta.al.isValid())
        titolo += u" - Al "_s + testoData(scelta.al);
    Report report = apriStampa(sessione, abbuoni ? u"StmQuoteAbbuono.rpt"_s : u"StmQuotePagate2.rpt"_s,
                               sessione.collegio.nome, titolo);
    impostaGruppi(report, scelta);
    prepara(sessione, scelta, (abbuoni ? SQLStampaQuoteAbbuonate : SQLStampaQuotePagate)(sessione, scelta));
    return report;
}

Report StampaResoconto(const Sessione &sessione, const SceltaStampaQuote &scelta)
{
    Database &db = sessione.db;
    Report report = apriStampa(sessione, u"StmQuotePagate.rpt"_s, sessione.collegio.nome,
                               u"ELENCO QUOTE PAGATE PER L`ANNO %1"_s.arg(scelta.anno) + registro(scelta.soggetti));
    // One row for each subject. If the dues were joined singly, two dues and two payments would
    // give four rows and count the payments twice.
    Stampe::CreaLocalTabella(db,
                             {u"SELECT cd_tip_collegio, cd_ann_comp, cd_matr, SUM(ip_quotaEuro) AS IP_QuotaEuro, "
                              "SUM(ip_abbuonoEuro) AS IP_AbbuonoEuro FROM quote_dovute "
                              "WHERE cd_tip_collegio = ? AND cd_ann_comp = ? GROUP BY cd_matr"_s,
                              {classe(scelta.soggetti), QString::number(scelta.anno)}},
                             u"qQuote_Dovute"_s);
    prepara(sessione, scelta, SQLStampaResocontoQuote(sessione, scelta));
    report.offri(u"GruppoPass"_s, scelta.perNumero ? u"0"_s : u"1"_s);
    // The due of a subject is repeated on each of his rows; times Prima it counts once, as in 200
    // * 1 + 200 * 0 = 200. An empty table gives NULL, which becomes 0.
    report.offri(u"TotaleTributi"_s, db.valore(u"SELECT SUM(ImportoQuota * Prima) FROM "_s + qStampa).toLongLong());
    return report;
}

Bollini cercaBollini(const Sessione &sessione, const SceltaStampaQuote &scelta)
{
    // Both days are required here, though the lists do without them: the window passes them on
    // with the request for labels.
    esigi(scelta.dal.isValid() && scelta.al.isValid(),
          u"Occorre indicare la data di partenza e di termine dei pagamenti"_s, u"txtDataDal"_s);
    Database &db = sessione.db;
    const Condizione sql = SQLStampaQuotePagate(sessione, scelta);
    const std::vector<Record> pagamenti = db.tutte(sql.testo, sql.valori);
    esigi(!pagamenti.empty(), u"Nessun pagamento trovato!"_s);
    // The placeholder for the subject comes first, so in the loop his key goes in front of the
    // values of the sections.
    const Condizione inSezione = Condizione{u"SELECT 1 FROM ragioniere WHERE cd_matr = ?"_s}
                                 + eAnche(Sezioni::appartiene({u"A"_s, u"B"_s, u"D"_s, u"P"_s}));
    Bollini bollini;
    for (const Record &pagamento : pagamenti) {
        const int iscritto = pagamento.intero(u"CdMatr");
        // A missing card only adds a warning; it doesn't keep the subject off the list.
        if (!db.esiste(u"SELECT 1 FROM tb_tesserini WHERE cd_classe = 'C' AND cd_matr = ? "
                       "AND NOT (fl_annullato OR fl_smartcard OR fl_cns)"_s,
                       iscritto))
            bollini.avvisi += u"Nessun tesserino valido rilevato per "_s + pagamento.testo(u"Nome") + u'\n';
        if (db.esiste(inSezione.testo, QVariantList{iscritto} + inSezione.valori))
            bollini.iscritti << iscritto;
    }
    if (bollini.iscritti.isEmpty())
        bollini.avvisi += u"Attenzione, non ci sono bollini da inviare!\n"_s;
    return bollini;
}

} // namespace Quote
