/*
 * Records the payments of the work table as payments of dues. Cassa first works out the whole list
 * of writings in memory: a payment equal to its due's amount goes to that due, another is spread
 * over the debtor's open dues, and what is left becomes a credit. Only then does AggiornaQuoteMav
 * open the transaction, work the list out again if the data has moved meanwhile, and write it. So
 * calcola must come before scrivi, and attuale between them, inside the transaction.
 * DescrizioneIscritto stands apart and gives a debtor's name for messages.
 */
#include "fees/files/results/mav_recording.h"

#include "core/report_error.h"
#include "core/setting_names.h"
#include "fees/common/receipts.h"
#include "fees/common/tying.h"
#include "fees/files/results/mav_results.h"
#include "platform/database/reading.h"
#include "platform/values/long_work.h"
#include "registers/common/people/member.h"

namespace Quote {

namespace {

// A disposition with its own due.
struct Pagamento
{
    Versamento versamento; // of the whole amount to that due
    Euro importoQuota;
    QDate scadenzaQuota;
    Euro aperto; // of its due

    // The debtor of the due itself, not the one written in the work table.
    Debitore debitore() const { return {versamento.classe, versamento.cdMatr}; }
};

// Another workstation may have recorded the same file since it was read here.
std::vector<Pagamento> ancoraDaRegistrare(Database &db, const QString &tabella, const QString &tipoPagamento)
{
    // The order by due date and then Id matters: of a debtor's payments, the earlier takes the
    // open dues first, and receipt numbers follow the same order.
    std::vector<Pagamento> pagamenti;
    for (const Riga &riga :
         db.righe(u"SELECT d.cd_tip_collegio, d.cd_matr, d.cd_ann_comp, d.progressivo, DataPagamento, DataAccredito, "
                  "d.cd_tip_versamento, ImportoPagato, d.Causale, NomeSupporto, ip_quotaEuro, dt_scadenza, %4 AS "
                  "aperto FROM %1 m "
                  "CROSS JOIN quote_dovute d ON d.progressivo = m.NumeroDisposizione WHERE m.Stato IN (0, 9) "
                  "AND ImportoPagato >= 0 AND NOT %2 AND m.Id NOT IN (%3) ORDER BY DataScadenza, Id"_s.arg(
                      tabella, sqlMavGiaInserita, sqlMavPagateAltrove(tabella), sqlResiduo))) {
        pagamenti.push_back({{.classe = riga.testo(u"cd_tip_collegio"),
                              .cdMatr = riga.intero(u"cd_matr"),
                              .anno = riga.intero(u"cd_ann_comp"),
                              .dovuta = riga.lungo(u"progressivo"),
                              .data = riga.data(u"DataPagamento"),
                              .accredito = riga.data(u"DataAccredito"),
                              .tipoPagamento = tipoPagamento,
                              .tipoVersamento = riga.testo(u"cd_tip_versamento"),
                              .incassato = riga.euro(u"ImportoPagato"),
                              .causale = riga.testo(u"Causale"),
                              .ricevuta = 0,
                              .flusso = riga.testo(u"NomeSupporto")},
                             riga.euro(u"ip_quotaEuro"),
                             riga.data(u"dt_scadenza"),
                             riga.euro(u"aperto")});
    }
    return pagamenti;
}

// The open dues that a payment of another amount goes to, in their order.
std::vector<VoceConto *> candidate(Conto &conto, const Pagamento &pagamento, MetodoMav metodo)
{
    std::vector<VoceConto *> quote;
    for (VoceConto &quota : conto) {
        // A due is not later than the paid one if its number or its due date says so. If a debtor
        // has dues 1, 2 and 3 open, in order of date too, and the payment names 2, ARitroso gives
        // 2 and 1, while DallaMenoRecente gives 1, 2 and 3.
        const bool nonSuccessiva = quota.progressivo <= pagamento.versamento.dovuta
                                   || (quota.scadenza.isValid() && quota.scadenza <= pagamento.scadenzaQuota);
        // A due with a single cent open counts as settled.
        if (quota.aperto.centesimi() > 1 && (metodo == MetodoMav::DallaMenoRecente || nonSuccessiva))
            quote.push_back(&quota);
    }
    if (metodo == MetodoMav::ARitroso)
        std::ranges::reverse(quote);
    return quote;
}

// Changes whenever somebody pays, corrects a payment's amount or date, or touches what decides where one goes: a due's
// person, year, amounts and date. It reads the very pages that the payments are written to.
QString movimenti(Database &db)
{
    // The due's number weighs each row, so that changes on two dues don't cancel out: moving 10 of
    // quota_pagataEuro from due 5 to due 7 changes the sum by 150 - 210 = -60. COALESCE is needed
    // because a missing date would make the row's term NULL, and SUM would skip it.
    return db
        .valore(u"SELECT COUNT(*) || ' ' || SUM(progressivo % 9973 * (ip_quotaEuro - 3 * quota_pagataEuro - 5 * "
                "ip_abbuonoEuro + 7 * cd_matr + 11 * cd_ann_comp + 13 * COALESCE(unixepoch(dt_scadenza) / 86400, 0) "
                "+ 17 * COALESCE(unixepoch(data_pagamento) / 86400, 0))) || ' ' || "
                "(SELECT MAX(progressivo) FROM quote_pagate) FROM quote_dovute NOT INDEXED"_s)
        .toString();
}

// Changes whenever another workstation saves, be it a letter.
int salvataggi(Database &db)
{
    // SQLite doesn't change this number for the connection's own commits, and two values compare
    // only on the same connection.
    return db.valore(u"PRAGMA data_version"_s).toInt();
}

// Works out which dues the payments go to, and then writes them.
class Cassa
{
public:
    Cassa(const Sessione &sessione, MetodoMav metodo)
        : m_db(sessione.db), m_metodo(metodo), m_conRicevute(sessione.impostazioni(Impostazioni::NumeratoreRicevute))
    {
    }

    void calcola(const QString &tabella, const QString &tipoPagamento);
    // The cheap test comes first: the dues are scanned again only if somebody has saved something.
    // A letter saved meanwhile then costs one scan, not a new calculation.
    bool attuale() const { return m_salvataggi == salvataggi(m_db) || m_movimenti == movimenti(m_db); }
    void scrivi(const Sessione &sessione);

    EsitoMav esito;

private:
    void registra(const Pagamento &pagamento)
    {
        ++esito.elaborate;
        if (pagamento.versamento.incassato != pagamento.importoQuota)
            return ripartisci(pagamento);
        // The due is paid in full even if less is open, say 100 with 40 open. It is only noted
        // here, for scrivi to pass on.
        if (pagamento.aperto < pagamento.versamento.incassato)
            m_superate.insert(pagamento.versamento.dovuta);
        paga(pagamento.versamento);
        // Only debtors with a payment to spread have an account here. What this payment takes must
        // be lowered there, or a later one would be spread over the same money.
        if (const auto conto = conti.find(pagamento.debitore()); conto != conti.end()) {
            const auto quota = std::ranges::find(conto->second, pagamento.versamento.dovuta, &VoceConto::progressivo);
            if (quota != conto->second.end())
                quota->aperto -= pagamento.versamento.incassato;
        }
    }

    void paga(const Versamento &versamento);
    void ripartisci(const Pagamento &pagamento);
    int prossimaRicevuta(const Versamento &versamento);

    Database &m_db;
    const MetodoMav m_metodo;
    const bool m_conRicevute;
    int m_salvataggi = 0; // when it was worked out, and...
    QString m_movimenti;
    Conti conti; // the open dues of the debtors whose payments are to be spread
    std::set<Debitore> m_debitori;
    std::vector<Versamento> m_scritture; // meant for no due, one is a credit
    std::set<qint64> m_superate = {0}; // the dues that get more than is open; 0 for none
    std::map<std::tuple<int, int, QString>, int> m_ricevute; // the last one of each sequence
};

void Cassa::calcola(const QString &tabella, const QString &tipoPagamento)
{
    const Lettura insieme(m_db);
    esito = {};
    m_debitori.clear();
    m_scritture.clear();
    m_superate = {0};
    // Both marks are taken before the payments and accounts are read, so that a change after them
    // shows up in attuale.
    m_salvataggi = salvataggi(m_db);
    m_movimenti = movimenti(m_db);
    const std::vector<Pagamento> pagamenti = ancoraDaRegistrare(m_db, tabella, tipoPagamento);
    // Gathered from all the payments before the first is worked out, since one of the exact amount
    // may precede one to spread. ripartisci counts on finding its debtor in conti.
    std::set<Debitore> daRipartire;
    for (const Pagamento &pagamento : pagamenti) {
        m_debitori.insert(pagamento.debitore());
        if (pagamento.versamento.incassato != pagamento.importoQuota)
            daRipartire.insert(pagamento.debitore());
    }
    conti = leggiConti(m_db, daRipartire, true);
    std::ranges::for_each(pagamenti, std::bind_front(&Cassa::registra, this));
    // With 50 rows that may update and 47 still found by the query, 3 are reported as left out.
    const int previste = m_db.valore(u"SELECT COUNT(*) FROM %1 WHERE Stato IN (0, 9)"_s.arg(tabella)).toInt();
    esito.superate = previste - esito.elaborate;
}

void Cassa::scrivi(const Sessione &sessione)
{
    LavoroLungo lavoro(u"Registrazione dei pagamenti"_s, int(m_scritture.size()));
    int fatte = 0;
    PagamentiInsieme insieme(m_db);
    for (const Versamento &versamento : m_scritture)
        insieme.aggiungi(versamento, !m_superate.contains(versamento.dovuta));
    insieme.cercaAltri();
    for (Versamento &versamento : m_scritture) {
        lavoro.vaiA(fatte++);
        // Numbers are drawn only now, within the transaction, so that no other workstation takes
        // the same ones. A credit keeps 0.
        if (m_conRicevute && versamento.dovuta != 0)
            versamento.ricevuta = prossimaRicevuta(versamento);
        inserisci(m_db, versamento);
    }
    insieme.abbina();
    segnaPerIlWeb(sessione, m_debitori);
}

void Cassa::paga(const Versamento &versamento)
{
    m_scritture.push_back(versamento);
    ++esito.aggiornate;
}

void Cassa::ripartisci(const Pagamento &pagamento)
{
    Versamento resto = pagamento.versamento;
    // The parts carry no credit date: by this sqlMavPagateAltrove knows a spread payment again
    // when another file brings it, adding its parts up to the whole.
    resto.accredito = {};
    for (const auto &[quota, importo] :
         Quote::ripartisci(resto.incassato, candidate(conti.at(pagamento.debitore()), pagamento, m_metodo))) {
        Versamento parte = resto;
        parte.anno = quota.anno;
        parte.dovuta = quota.progressivo;
        parte.tipoVersamento = quota.tipoVersamento;
        parte.causale = quota.causale;
        parte.incassato = importo;
        paga(parte);
    }
    // If the dues take 130 of 150, the credit is 20. It keeps the year and type of the named due,
    // and bypasses paga because aggiornate counts dues only.
    if (resto.incassato > Euro()) {
        resto.causale = u"Eccedenza pagamento Mav"_s;
        resto.dovuta = 0;
        m_scritture.push_back(resto);
        esito.crediti.push_back({pagamento.debitore(), resto.incassato});
    }
}

int Cassa::prossimaRicevuta(const Versamento &versamento)
{
    const int annoVersamento = versamento.data.year();
    // Each pair of years and type has its own sequence, whatever the case of the type. The
    // database is asked once for the last number: if it is 41, the payments here get 42, 43 and so
    // on.
    const auto [ultima, nuova] =
        m_ricevute.try_emplace({versamento.anno, annoVersamento, versamento.tipoVersamento.toUpper()});
    if (nuova)
        ultima->second = Ricevute::ultimo(m_db, versamento.anno, annoVersamento, versamento.tipoVersamento);
    return ++ultima->second;
}

QString sqlDescrizione(const Edizione &edizione, const QString &classe)
{
    if (classe == u"A")
        return u"SELECT ds_descrizione FROM associati WHERE cd_gruppo = ?"_s;
    // printf writes a NULL as empty text, where || would make the whole name NULL.
    if (classe == u"P")
        return u"SELECT printf('%s %s', ds_cognome, ds_nome) FROM praticante WHERE cd_matr = ?"_s;
    if (edizione.e({u"FALCORIN", u"ZORVANTE", u"DORVALIS", u"CARVENTI", u"GALDRONE", u"NEBROVA"})) {
        return u"SELECT printf('%s %s %s%s%s', ds_cognome, ds_nome, \"Set\", nr_sezione, "
               "IIF(%1, ' E.S.', '')) FROM ragioniere WHERE cd_matr = ?"_s.arg(sqlInElenco());
    }
    return u"SELECT printf('%s %s %s', ds_cognome, ds_nome, nr_collegio) FROM ragioniere WHERE cd_matr = ?"_s;
}

} // namespace

EsitoMav AggiornaQuoteMav(const Sessione &sessione, const QString &tabella, MetodoMav metodo,
                          const QString &tipoPagamento)
{
    Cassa cassa(sessione, metodo);
    cassa.calcola(tabella, tipoPagamento); // the whole office waits for a write, so this comes before it
    Transazione transazione(sessione.db);
    if (!cassa.attuale())
        cassa.calcola(tabella, tipoPagamento);
    cassa.scrivi(sessione);
    transazione.conferma();
    return cassa.esito;
}

QString DescrizioneIscritto(const Sessione &sessione, const Debitore &debitore)
try {
    const auto persona = sessione.db.primaRiga(sqlDescrizione(sessione.edizione, debitore.classe), debitore.cdMatr);
    return persona ? persona->testo(0) : u"Dati non trovati per cd_matr = %1"_s.arg(debitore.cdMatr);
} catch (const ErroreDatabase &errore) {
    // The name only serves a message, so a database error is reported and replaced by a text, and
    // the caller goes on.
    segnalaErrore(sessione.dialogo, errore, u"DescrizioneIscritto"_s);
    return u"Errore info iscritto cd_matr = %1"_s.arg(debitore.cdMatr);
}

} // namespace Quote
