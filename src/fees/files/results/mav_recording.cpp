#include "fees/files/results/mav_recording.h"

#include "core/report_error.h"
#include "core/setting_names.h"
#include "fees/common/receipts.h"
#include "fees/files/results/mav_results.h"
#include "platform/values/long_work.h"

namespace Quote {

namespace {

// A disposition with its own due.
struct Pagamento
{
    Versamento versamento; // of the whole amount to that due
    Euro importoQuota;
    QDate scadenzaQuota;

    Debitore debitore() const { return {versamento.classe, versamento.cdMatr}; }
};

// Another workstation may have recorded the same file since it was read here.
std::vector<Pagamento> ancoraDaRegistrare(Database &db, const QString &tabella, const QString &tipoPagamento)
{
    std::vector<Pagamento> pagamenti;
    for (const Riga &riga :
         db.righe(u"SELECT d.cd_tip_collegio, d.cd_matr, d.cd_ann_comp, d.progressivo, DataPagamento, DataAccredito, "
                  "d.cd_tip_versamento, ImportoPagato, d.Causale, NomeSupporto, ip_quotaEuro, dt_scadenza FROM %1 m "
                  "CROSS JOIN quote_dovute d ON d.progressivo = m.NumeroDisposizione WHERE m.Stato IN (0, 9) "
                  "AND NOT %2 AND NOT %3 ORDER BY DataScadenza, Id"_s.arg(tabella, sqlMavGiaInserita,
                                                                          sqlMavPagataAltrove))) {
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
                             riga.data(u"dt_scadenza")});
    }
    return pagamenti;
}

std::vector<VoceConto *> candidate(Conto &conto, const Pagamento &pagamento, MetodoMav metodo)
{
    std::vector<VoceConto *> quote;
    for (VoceConto &quota : conto) {
        const bool nonSuccessiva = quota.progressivo <= pagamento.versamento.dovuta
                                   || (quota.scadenza.isValid() && quota.scadenza <= pagamento.scadenzaQuota);
        if (quota.aperto.centesimi() > 1 && (metodo == MetodoMav::DallaMenoRecente || nonSuccessiva))
            quote.push_back(&quota);
    }
    if (metodo == MetodoMav::ARitroso)
        std::ranges::reverse(quote);
    return quote;
}

class Cassa
{
public:
    Cassa(const Sessione &sessione, MetodoMav metodo)
        : m_db(sessione.db), m_metodo(metodo), m_conRicevute(sessione.impostazioni(Impostazioni::NumeratoreRicevute))
    {
    }

    void registra(const Pagamento &pagamento)
    {
        ++esito.elaborate;
        if (pagamento.versamento.incassato == pagamento.importoQuota)
            paga(pagamento.versamento);
        else
            ripartisci(pagamento);
    }

    Conti conti; // the open dues of the debtors whose payments are to be spread
    EsitoMav esito;

private:
    void paga(Versamento versamento);
    void ripartisci(const Pagamento &pagamento);
    int prossimaRicevuta(const Versamento &versamento);

    Database &m_db;
    const MetodoMav m_metodo;
    const bool m_conRicevute;
    std::map<std::tuple<int, int, QString>, int> m_ricevute; // the last one of each sequence
};

void Cassa::paga(Versamento versamento)
{
    if (m_conRicevute)
        versamento.ricevuta = prossimaRicevuta(versamento);
    accredita(m_db, versamento, versamento.data, true);
    ++esito.aggiornate;
    if (const auto conto = conti.find({versamento.classe, versamento.cdMatr}); conto != conti.end()) {
        const auto quota = std::ranges::find(conto->second, versamento.dovuta, &VoceConto::progressivo);
        if (quota != conto->second.end())
            quota->aperto -= versamento.incassato;
    }
}

void Cassa::ripartisci(const Pagamento &pagamento)
{
    Versamento resto = pagamento.versamento;
    resto.accredito = {};
    for (const VoceConto *quota : candidate(conti.at(pagamento.debitore()), pagamento, m_metodo)) {
        if (resto.incassato == Euro())
            return;
        Versamento parte = resto;
        parte.anno = quota->anno;
        parte.dovuta = quota->progressivo;
        parte.tipoVersamento = quota->tipoVersamento;
        parte.causale = quota->causale;
        parte.incassato = std::min(resto.incassato, quota->aperto);
        resto.incassato -= parte.incassato;
        paga(parte);
    }
    if (resto.incassato > Euro()) {
        resto.causale = u"Eccedenza pagamento Mav"_s;
        inserisci(m_db, resto);
        esito.crediti.push_back({pagamento.debitore(), resto.incassato});
    }
}

int Cassa::prossimaRicevuta(const Versamento &versamento)
{
    const int annoVersamento = versamento.data.year();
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
    if (classe == u"P")
        return u"SELECT printf('%s %s', ds_cognome, ds_nome) FROM praticante WHERE cd_matr = ?"_s;
    if (edizione.e({u"FALCORIN", u"ZORVANTE", u"DORVALIS", u"CARVENTI", u"GALDRONE", u"NEBROVA"})) {
        return u"SELECT printf('%s %s %s%s%s', ds_cognome, ds_nome, \"Set\", nr_sezione, "
               "IIF(fl_iscritto_elenco, ' E.S.', '')) FROM ragioniere WHERE cd_matr = ?"_s;
    }
    return u"SELECT printf('%s %s %s', ds_cognome, ds_nome, nr_collegio) FROM ragioniere WHERE cd_matr = ?"_s;
}

} // namespace

EsitoMav AggiornaQuoteMav(const Sessione &sessione, const QString &tabella, MetodoMav metodo,
                          const QString &tipoPagamento)
{
    Database &db = sessione.db;
    Cassa cassa(sessione, metodo);
    Transazione transazione(db);
    const std::vector<Pagamento> pagamenti = ancoraDaRegistrare(db, tabella, tipoPagamento);
    std::set<Debitore> tutti, daRipartire;
    for (const Pagamento &pagamento : pagamenti) {
        tutti.insert(pagamento.debitore());
        if (pagamento.versamento.incassato != pagamento.importoQuota)
            daRipartire.insert(pagamento.debitore());
    }
    cassa.conti = leggiConti(db, daRipartire, true);
    LavoroLungo lavoro(u"Registrazione dei pagamenti"_s, int(pagamenti.size()));
    for (const Pagamento &pagamento : pagamenti) {
        lavoro.vaiA(cassa.esito.elaborate);
        cassa.registra(pagamento);
    }
    segnaPerIlWeb(sessione, tutti);
    const int previste = db.valore(u"SELECT COUNT(*) FROM %1 WHERE Stato IN (0, 9)"_s.arg(tabella)).toInt();
    cassa.esito.superate = previste - cassa.esito.elaborate;
    transazione.conferma();
    return cassa.esito;
}

QString DescrizioneIscritto(const Sessione &sessione, const Debitore &debitore)
try {
    const auto persona = sessione.db.primaRiga(sqlDescrizione(sessione.edizione, debitore.classe), debitore.cdMatr);
    return persona ? persona->testo(0) : u"Dati non trovati per cd_matr = %1"_s.arg(debitore.cdMatr);
} catch (const ErroreDatabase &errore) {
    segnalaErrore(sessione.dialogo, errore, u"DescrizioneIscritto"_s);
    return u"Errore info iscritto cd_matr = %1"_s.arg(debitore.cdMatr);
}

} // namespace Quote
