#include "fees/files/results/mav_results.h"

#include "core/setting_names.h"
#include "fees/common/dues.h"
#include "platform/values/long_work.h"
#include "platform/values/texts.h"
#include "prints/data/print_data.h"
#include "registers/common/people/person_class.h"
#include "registers/common/people/tax_code.h"

namespace Quote {

// A payment that was spread may have gone to other years altogether: then its day tells it. For a new file, one
// pass over the names saves looking at every payment of every debtor.
const QString sqlMavGiaInserita =
    u"(m.NomeSupporto IN (SELECT ds_supporto_mav FROM quote_pagate WHERE ds_supporto_mav <> '') "
    "AND EXISTS (SELECT 1 FROM quote_pagate p WHERE p.cd_tip_collegio = d.cd_tip_collegio AND p.cd_matr = d.cd_matr "
    "AND p.ds_supporto_mav = m.NomeSupporto AND (p.cd_ann_comp = d.cd_ann_comp OR p.dt_versamento IS m.DataPagamento)))"_s;

namespace {

// Those whose payment went to other dues alone when another file brought it: its parts have no credit date, and come to
// the whole. One that lies on dues of the same year alone may as well be theirs.
QString sqlRipartiteAltrove(const QString &tabella)
{
    return u"SELECT m.Id FROM %1 m CROSS JOIN "
           "(SELECT cd_tip_collegio, cd_matr, dt_versamento, ds_supporto_mav, SUM(ip_versatoEuro) AS importo, "
           "MIN(cd_ann_comp) AS dal, MAX(cd_ann_comp) AS al, MIN(dovuto_scelto) = 0 AS libero FROM quote_pagate "
           "WHERE dt_versamento IN (SELECT DataPagamento FROM %1) AND dt_accredito IS NULL AND ds_supporto_mav <> '' "
           "AND dovuto_scelto NOT IN (SELECT NumeroDisposizione FROM %1) GROUP BY 1, 2, 3, 4) p "
           "ON p.cd_tip_collegio = TipoCollegio AND p.cd_matr = CodiceDebitore CROSS JOIN quote_dovute d ON "
           "d.progressivo = NumeroDisposizione WHERE m.Stato IN (0, 5, 9) AND ImportoPagato <> ip_quotaEuro AND "
           "dt_versamento = DataPagamento AND importo = ImportoPagato AND ds_supporto_mav <> NomeSupporto AND "
           "(libero OR dal <> d.cd_ann_comp OR al <> d.cd_ann_comp)"_s.arg(tabella);
}

} // namespace

// A due that was paid that day by another file is done. Otherwise each payment stands for one disposition: one meant
// for a due for those of that due first, one meant for none for what is left of the payer's. Those that have found
// theirs at the reading keep it.
QString sqlMavPagateAltrove(const QString &tabella)
{
    return u"WITH p AS MATERIALIZED (SELECT * FROM %2 WHERE dt_versamento IN (SELECT DataPagamento FROM %1)) "
           "SELECT Id FROM (SELECT Id, altrove OR posto <= scelte OR ROW_NUMBER() OVER (PARTITION BY chi, giorno, "
           "importo, posto <= scelte ORDER BY Id) <= libere AS pagata FROM (SELECT *, ROW_NUMBER() OVER (PARTITION BY "
           "dovuta, giorno, importo ORDER BY Id) AS posto FROM (SELECT m.Id, d.progressivo AS dovuta, "
           "d.cd_tip_collegio || d.cd_matr || '/' || d.cd_ann_comp AS chi, DataPagamento AS giorno, "
           "ImportoPagato AS importo, MAX(dovuto_scelto > 0 AND ds_supporto_mav <> '') AS altrove, "
           "SUM(dovuto_scelto > 0 AND ip_versatoEuro = ImportoPagato) AS scelte, "
           "SUM(dovuto_scelto = 0 AND ip_versatoEuro = ImportoPagato) AS libere FROM %1 m CROSS JOIN p ON "
           "p.cd_matr = CodiceDebitore AND p.cd_tip_collegio = TipoCollegio AND dt_versamento = DataPagamento "
           "CROSS JOIN quote_dovute d ON d.progressivo = NumeroDisposizione AND d.cd_ann_comp = p.cd_ann_comp "
           "WHERE m.Stato IN (0, 5, 9) AND dovuto_scelto IN (0, d.progressivo) "
           "AND ds_supporto_mav IS NOT NomeSupporto GROUP BY m.Id))) WHERE pagata "
           "UNION %3"_s.arg(tabella, sqlVersamenti, sqlRipartiteAltrove(tabella));
}

namespace {

const QString prefisso = u"tmpQuoteRecuperoMav"_s;
const QStringList classi{u"C"_s, u"P"_s, u"A"_s}; // who owes dues

void memorizza(Database &db, const QString &tabella, const std::vector<DisposizioneMav> &lette, LavoroLungo &lavoro)
{
    const QString sql =
        u"INSERT INTO %1 VALUES (NULL, ?, ?, ?, ?, 0, NULL, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?)"_s.arg(
            tabella);
    Transazione transazione(db);
    for (const DisposizioneMav &m : lette) {
        lavoro.vaiA();
        db.esegui(sql, m.DataScadenza, int(m.Stato), m.Causale, m.ImportoPagato, m.TipoCodice,
                  testoONull(m.CodiceDebitore), testoONull(m.CodiceFiscaleDebitore), testoONull(m.DescrizioneDebitore),
                  testoONull(m.IndirizzoDebitore), testoONull(m.CapDebitore), testoONull(m.ComuneProvDebitore),
                  testoONull(m.DescrizioneDebito), m.NumeroDisposizione, testoONull(m.CodiceUnivoco),
                  m.ImportoCommissioni, m.ValutaCommissioni, m.DataAccredito, m.DataPagamento, m.TipoCollegio,
                  m.NomeSupporto);
    }
    transazione.conferma();
}

// The bank gives back the name that it got from us: without accents, cut to its width, at times with "c/o" and another.
bool stessoNome(const QString &nelFile, const QString &nelRegistro)
{
    const QString uno = Testi::normalizzaLettere(nelFile), altro = Testi::normalizzaLettere(nelRegistro);
    return uno.startsWith(altro) || altro.startsWith(uno);
}

// A mistyped code may have been corrected since; two good ones are two persons'.
bool altraPersona(const QString &codice, const QString &altro)
{
    const auto buono = [](const QString &uno) { return uno.size() == 16 && CodiceFiscale::valido(uno); };
    return buono(codice) && buono(altro) && codice.compare(altro, Qt::CaseInsensitive) != 0;
}

// The passes over the work table, called m. Each builds on those before it; none touches a repeated disposition.
class Passate
{
public:
    Passate(Database &db, const QString &tabella, LavoroLungo &lavoro) : m_db(db), m_tabella(tabella), m_lavoro(lavoro)
    {
    }

    void trovaQuote(bool perCodiceFiscale) const;
    void escludi() const;
    void calcolaDebiti() const;

private:
    void aggiorna(const QString &come) const
    {
        m_lavoro.vaiA();
        m_db.esegui(u"UPDATE %1 AS m SET "_s.arg(m_tabella) + come);
    }
    void aggiornaConQuota(const QString &valori, const QString &dove) const
    {
        aggiorna(valori + u" FROM quote_dovute d WHERE d.progressivo = m.NumeroDisposizione AND "_s + dove);
    }
    void cercaPerScadenza(const QString &debitore) const;
    void lasciaAltrui() const;

    Database &m_db;
    const QString m_tabella;
    LavoroLungo &m_lavoro;
};

void Passate::trovaQuote(bool perCodiceFiscale) const
{
    aggiorna(u"Stato = 4 WHERE Stato = 0 "
             "AND NOT EXISTS (SELECT 1 FROM quote_dovute WHERE progressivo = m.NumeroDisposizione)"_s);
    lasciaAltrui();
    if (!perCodiceFiscale) { // otherwise the debtor's key already comes from it
        for (const QString &classe : classi) {
            const TabellaPersona tabella = tabellaPersona(classe);
            cercaPerScadenza(
                u"IN (SELECT %1 FROM %2 WHERE m.TipoCollegio = '%3' AND cd_fiscale = m.CodiceFiscaleDebitore)"_s.arg(
                    tabella.chiave, tabella.nome, classe));
        }
    }
    cercaPerScadenza(u"= m.CodiceDebitore"_s);
    lasciaAltrui();
    aggiornaConQuota(u"CodiceDebitore = d.cd_matr, TipoCollegio = d.cd_tip_collegio"_s, u"m.Stato = 0"_s);
}

// Thousands of dues share a day, so the search goes by the debtor.
void Passate::cercaPerScadenza(const QString &debitore) const
{
    const QString quota = u"(SELECT MIN(+progressivo) FROM quote_dovute WHERE cd_tip_collegio = m.TipoCollegio "
                          "AND cd_matr %1 AND +dt_scadenza = m.DataScadenza)"_s.arg(debitore);
    aggiorna(u"Stato = 0, NumeroDisposizione = %1 WHERE Stato = 4 AND %1 IS NOT NULL"_s.arg(quota));
}

// The keys of a register that was put back are given again: the due that a disposition names may be somebody else's. He
// is another where nothing that the bank says of the debtor is true of him, or where both have a good tax code.
void Passate::lasciaAltrui() const
{
    QVariantList altrui;
    for (const QString &classe : classi) {
        const TabellaPersona tabella = tabellaPersona(classe);
        const QString nome = classe == u"A" ? u"ds_descrizione"_s : u"ds_cognome || COALESCE(ds_nome, '')"_s;
        for (
            const Riga &riga : m_db.righe(
                u"SELECT m.Id, DescrizioneDebitore, %1, CodiceFiscaleDebitore, cd_fiscale FROM %2 m "
                "CROSS JOIN quote_dovute d ON d.progressivo = NumeroDisposizione "
                "CROSS JOIN %3 p ON p.%4 = d.cd_matr WHERE m.Stato = 0 AND cd_tip_collegio = ? AND CodiceFiscaleDebitore IS NOT cd_fiscale"_s
                    .arg(nome, m_tabella, tabella.nome, tabella.chiave),
                classe)) {
            const QString nelFile = riga.testo(1), codice = riga.testo(3), suo = riga.testo(4);
            if (altraPersona(codice, suo)
                || (nelFile.isEmpty() ? !codice.isEmpty() && !suo.isEmpty() : !stessoNome(nelFile, riga.testo(2))))
                altrui << riga.valore(0);
        }
    }
    m_db.esegui(u"UPDATE %1 SET Stato = 4, NumeroDisposizione = 0 WHERE Id IN (SELECT value FROM json_each(?))"_s.arg(
                    m_tabella),
                comeElenco(altrui));
}

void Passate::escludi() const
{
    aggiorna(u"Stato = 1 WHERE Stato <> 6 AND Causale IN (SELECT id FROM tb_causali_mav WHERE NOT AggiornaQuote)"_s);
    aggiorna(u"Stato = 3, Causale = 7006 WHERE Stato <> 6 AND Causale = 7000 AND DataPagamento IS NULL"_s);
    // Money that the bank has taken back would go to other dues that are open. Of an unknown code the user is asked.
    aggiorna(u"Stato = 1 WHERE Stato = 0 AND ImportoPagato < 0 AND Causale IN (SELECT id FROM tb_causali_mav)"_s);
    aggiornaConQuota(u"Stato = 2"_s, u"m.Stato = 0 AND "_s + sqlMavGiaInserita);
    aggiorna(u"Stato = 5 WHERE Stato = 0 AND Id IN (%1)"_s.arg(sqlMavPagateAltrove(m_tabella)));
}

void Passate::calcolaDebiti() const
{
    aggiorna(u"Debito = (SELECT COALESCE(SUM(q.ip_quotaEuro - q.quota_pagataEuro - q.ip_abbuonoEuro), 0) "
             "FROM quote_dovute d JOIN quote_dovute q USING (cd_tip_collegio, cd_matr) "
             "WHERE d.progressivo = m.NumeroDisposizione AND q.cd_ann_comp <= d.cd_ann_comp)"_s);
    // A debtor's further payments meet what his earlier ones have left.
    aggiorna(
        u"Debito = r.resto FROM (SELECT Id, FIRST_VALUE(Debito) OVER prima - SUM(ImportoPagato) OVER prima AS resto "
        "FROM %1 WHERE Stato = 0 WINDOW prima AS (PARTITION BY TipoCollegio, CodiceDebitore ORDER BY Id "
        "ROWS BETWEEN UNBOUNDED PRECEDING AND 1 PRECEDING)) r WHERE r.Id = m.Id AND r.resto IS NOT NULL"_s.arg(
            m_tabella));
    aggiorna(u"Differenza = Debito - ImportoPagato, Stato = IIF(Stato = 0 AND Debito < ImportoPagato, 9, Stato)"_s);
}

} // namespace

void CreaStatiMav(const Sessione &sessione)
{
    Database &db = sessione.db;
    for (const Record &vecchia :
         db.tutte(u"SELECT name FROM locale.sqlite_master WHERE type = 'table' AND name LIKE ?"_s, prefisso + u'%'))
        db.esegui(u"DROP TABLE locale."_s + identificatore(vecchia.testo(0)));
    Stampe::creaTabella(sessione, u"tmpStatoMav"_s);
    db.esegui(u"INSERT INTO tmpStatoMav VALUES (0, 'Aggiornabile'), (1, 'Non aggiornabile'), (2, 'Già inserita'), "
              "(3, 'Disposizione di INVIO!'), (4, 'Manca quota corrispondente!'), "
              "(5, 'Pagamenti già effettuati con un altro flusso (storico)'), "
              "(6, 'Pagamenti già effettuati in questo flusso (storico)'), (9, 'Pagamenti che generano un credito')"_s);
}

QString nuovaTabellaMav(QDateTime adesso)
{
    return prefisso + adesso.toString(u"yyMMddHHmmss");
}

void LeggiFileMav(const Sessione &sessione, const QString &percorso, const QString &tabella)
try {
    LavoroLungo lavoro(u"Lettura degli esiti ..."_s);
    Stampe::creaTabella(sessione, tabella);
    std::vector<DisposizioneMav> lette;
    try {
        leggiDisposizioni(sessione, percorso, lette);
    } catch (const Errore &) {
        memorizza(sessione.db, tabella, lette, lavoro);
        throw;
    }
    memorizza(sessione.db, tabella, lette, lavoro);
    const Passate passate(sessione.db, tabella, lavoro);
    passate.trovaQuote(sessione.impostazioni(Impostazioni::TipoRiconoscimentoMAV) == 1);
    passate.escludi();
    passate.calcolaDebiti();
} catch (const Interrotto &) {
    Stampe::creaTabella(sessione, tabella); // half-made states would mislead
    throw;
}

QString sqlEsitiMav(const QString &tabella)
{
    return u"SELECT c.DescrizioneBreve AS Esito, s.Descrizione AS StatoDisposizione, m.* FROM %1 m "
           "JOIN tb_causali_mav c ON c.id = m.Causale JOIN tmpStatoMav s ON s.Id = m.Stato ORDER BY m.Id"_s.arg(
               tabella);
}

QString sqlRiepiloghiMav(const QString &tabella)
{
    return u"WITH m AS MATERIALIZED (SELECT Causale, Stato, COUNT(*) AS n, SUM(ImportoPagato) AS a, SUM(Debito) AS b, "
           "SUM(Differenza) AS c, SUM(ImportoCommissioni) AS d FROM %1 GROUP BY Causale, Stato) "
           "SELECT 0 AS gruppo, id AS posto, DescrizioneLunga AS testo, COALESCE(SUM(n), 0) AS conteggio, "
           "SUM(a) AS pagato, SUM(b) AS debito, SUM(c) AS differenza, SUM(d) AS commissioni "
           "FROM tb_causali_mav LEFT JOIN m ON Causale = id GROUP BY id UNION ALL "
           "SELECT 1, -Id, Descrizione, COALESCE(SUM(n), 0), COALESCE(SUM(a), 0), COALESCE(SUM(b), 0), "
           "COALESCE(SUM(c), 0), COALESCE(SUM(d), 0) FROM tmpStatoMav "
           "LEFT JOIN m ON Stato = Id OR (Id = 0 AND Stato = 9) GROUP BY Id ORDER BY gruppo, posto"_s.arg(tabella);
}

std::vector<CausaleIgnota> causaliIgnote(Database &db, const QString &tabella)
{
    std::vector<CausaleIgnota> ignote;
    for (const Riga &riga : db.righe(u"SELECT Causale, COUNT(*), SUM(ImportoPagato) FROM %1 m WHERE Stato IN (0, 9) "
                                     "AND NOT EXISTS (SELECT 1 FROM tb_causali_mav c WHERE c.id = m.Causale) "
                                     "GROUP BY Causale ORDER BY Causale"_s.arg(tabella)))
        ignote.push_back({riga.valore(0), riga.intero(1), riga.euro(2)});
    return ignote;
}

void escludiCausale(Database &db, const QString &tabella, const QVariant &codice)
{
    db.esegui(u"UPDATE %1 SET Stato = 1 WHERE Stato IN (0, 9) AND Causale IS ?"_s.arg(tabella), codice);
}

} // namespace Quote
