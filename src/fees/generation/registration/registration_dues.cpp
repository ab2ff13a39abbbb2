/*
 * Finds the year's registrations that have no due yet, works out what they owe and creates the
 * dues. quoteProposte runs the query of iscrizioniSenzaQuota, turns its rows into QuotaIscrizione
 * and lets AddebitiIscrizione give them a rate and amounts. These come straight from the
 * parameters or from calcolaQuote, as comeLaGenerazione and the decision date require.
 * creaQuotaIscrizione then writes one due in a transaction, following the choices held in
 * ScelteIscrizione.
 */
#include "fees/generation/registration/registration_dues.h"

#include "core/setting_names.h"
#include "fees/common/due_creation.h"
#include "fees/common/receipts.h"
#include "fees/generation/yearly/age_bands.h"
#include "fees/generation/yearly/payers.h"
#include "platform/database/reading.h"
#include "registers/common/status/history.h"

namespace Quote {

namespace {

// The order is that of TipoQuota: position i fills tipiVersamento[i], which creaQuotaIscrizione
// reads with the due's rate as index.
constexpr std::array canali{
    Impostazioni::TipoVersamentoQuotaIscrizioneIntera, Impostazioni::TipoVersamentoQuotaIscrizioneRidotta,
    Impostazioni::TipoVersamentoQuotaIscrizioneSenior, Impostazioni::TipoVersamentoQuotaIscrizioneZero};

// Gives SQL text for the cassa column, not a value. It needs a query in which ragioniere has the
// alias r, and leggiParametri compares its result with 'Si'.
QString iscrittoCassa(const Edizione &edizione)
{
    if (!edizione.e({u"LUMERADO"}))
        return u"''"_s;
    return u"IIF(r.iscr_eppi IN (0, 3, 4, 5, 6, 8, 9, 10, 11, 12, 16, 17, 18, 19, 20, 21, 22, 23, 24, 26, 28, 29, 30), "
           "'Si', 'No')"_s;
}

// Those who are registered on the day from which the year's fee is owed.
QString registrati(const Sessione &sessione, int anno)
{
    const QDate giorno = giornoDelleQuote(sessione, anno);
    QVariantList chiavi;
    for (const Storia &storia : Storia::tutte(sessione)) {
        const Storia::Posizioni sue = storia.posizioni(giorno);
        // Whoever is in the list on that day is judged by the state there, the others by their
        // state in ravi. It is the position on that day that counts, so a later change doesn't
        // matter.
        if ((sue.inElenco() ? sue.elenco : sue.ravi).stato == u"IS")
            chiavi << storia.cdMatr();
    }
    return comeElenco(chiavi);
}

// Who was registered before the year pays when the others do.
QDate scadenza(Database &db, const QuotaIscrizione &quota)
{
    // For 2024, a decision of 10 March 2024 is itself the due date. One of 20 December 2023 takes
    // the earliest due date among the main dues of 2024, or 1 January 2024 if there are none,
    // because MIN is then NULL. An invalid date sorts before valid ones and goes the same way.
    const QDate primoGiorno(quota.anno, 1, 1);
    if (quota.delibera >= primoGiorno)
        return quota.delibera;
    return db
        .valore(u"SELECT COALESCE(MIN(dt_scadenza), ?) FROM quote_dovute WHERE cd_tip_collegio = 'C' AND "
                "cd_ann_comp = ? AND tipo = 'P' AND NOT fl_m"_s,
                primoGiorno, QString::number(quota.anno))
        .toDate();
}

// The run for those of one rate: where new members have theirs, this says who they are, not the dates.
Emissione alTipo(Emissione emissione, TipoQuota tipo)
{
    // This refers into the by-value copy, so the caller's run stays as it is.
    ParametriQuota &parametri = emissione.parametri;
    const bool perNuovi = parametri.criteri.modello() == Modello::NuoviIscritti;
    const Euro ridotta = perNuovi ? parametri.nuovi.importo : parametri.ridotta;
    // Without a reduced amount above zero, the reduced rate falls back to the full one.
    if (tipo == QuotaRidotta && ridotta > Euro())
        parametri.importo = ridotta;
    // With all three amounts equal, the calculation can't choose between them by a member's dates.
    // Given a full 100 and a reduced 60, the run for QuotaRidotta has 60 in all three and the one
    // for QuotaIntera has 100.
    parametri.nuovi.importo = parametri.ridotta = parametri.importo;
    return emissione;
}

} // namespace

// The position of a name is its TipoQuota. The query writes these names into tipo_quota and
// QuotaIscrizione::da looks them up again, so order and spelling both matter.
const QStringList &nomiTipoQuota()
{
    static const QStringList nomi{u"Intera"_s, u"Ridotta"_s, u"Senior"_s, u"Zero"_s};
    return nomi;
}

QList<TipoQuota> tipiQuotaPer(const QString &motivo)
{
    return motivo == u"TR"   ? QList{QuotaIntera, QuotaZero}
           : motivo == u"RE" ? QList{QuotaIntera}
                             : QList{QuotaIntera, QuotaRidotta};
}

// Returns the year's run if it has been issued. Otherwise it pairs the year's first set with the
// national shares of the latest earlier run, moved forward to this year. The result is empty only
// when the year has no set.
std::optional<Emissione> emissioneIscrizione(Database &db, int anno, Soggetti soggetti)
{
    const Condizione dove = diSoggetti(soggetti);
    const auto riga = db.primaRiga(
        u"SELECT * FROM tb_quote WHERE cd_anno = ? AND %1 ORDER BY tipo, nr_albo"_s.arg(dove.testo), anno, dove.valori);
    if (!riga)
        return std::nullopt;
    const ParametriQuota parametri = ParametriQuota::da(*riga);
    if (const auto emissione = leggiEmissione(db, parametri))
        return emissione;
    // Everything but the year is kept, so the earlier run is sought for the same kind of set. If
    // there is none, MAX is NULL, the year becomes 0 and the national shares are meant to stay
    // empty.
    ParametriQuota precedenti = parametri;
    precedenti.ambito.anno =
        db.valore(u"SELECT MAX(cd_anno) FROM quote_param WHERE cd_anno < ? AND "_s + dove.testo, anno, dove.valori)
            .toInt();
    const Emissione precedente = leggiEmissione(db, precedenti).value_or(Emissione());
    // The limits move with the year so that the same ages and seniority qualify. From a run of
    // 2022 to 2024, a birth limit of 1 January 1988 becomes 1 January 1990, and the years 2020 to
    // 2022 become 2022 to 2024. A dal of 0 means that no years are set and must stay 0.
    const int anni = anno - precedenti.ambito.anno;
    Agevolazione nuovi = precedente.nazionaleAgevolata;
    nuovi.nascita = nuovi.nascita.addYears(anni);
    if (nuovi.dal > 0) {
        nuovi.dal += anni;
        nuovi.al += anni;
    }
    return Emissione{.parametri = parametri, .nazionale = precedente.nazionale, .nazionaleAgevolata = nuovi};
}

// Gives one row per member. In SQLite, plain columns beside a single MAX come from the row that
// holds the maximum, so the column ultima is what makes GROUP BY keep the latest event; without it
// the row would be arbitrary.
Condizione iscrizioniSenzaQuota(const Sessione &sessione, int anno, const QString &tipoPagamento)
{
    const bool perSezione =
        sessione.edizione.e({u"DORVALIS", u"ZORVANTE", u"MERIDANT", u"CARVENTI", u"GALDRONE", u"NEBROVA"});
    // For 2024, events of 2024 qualify by date alone. Those of 2023 also need the member to be
    // registered on the day of the fees, to meet the sqlVivi condition, and a main run of 2024 to
    // exist for his register. AND binds tighter than OR, so these extra conditions touch only the
    // earlier year.
    const QDate primoGiorno(anno, 1, 1);
    // The values follow the question marks in the text: three for the outer SELECT, two pairs of
    // dates, the keys as one JSON list, the year of the run and the year of the dues as text. The
    // constant columns are starting values under the names that QuotaIscrizione::da reads.
    return {u"SELECT *, ? AS tipo_quota, 0 AS importo, 0 AS nazionale, 0 AS agevolata, ? AS cd_tip_pagamento, "
            "? AS anno, '' AS causale, dt_istruttoria AS pagamento, NULL AS ricevuta, NULL AS progressivo FROM ("
            "SELECT r.ds_cognome || ' ' || COALESCE(r.ds_nome, '') AS nome, d.dt_istruttoria, d.dt_protocollo, "
            "d.nr_protocollo, m.ds_mot_evento, IIF(d.fl_iscritto_elenco, 'E.S.', 'Ravi') AS registro, r.\"Set\", "
            "%1 AS numero, r.cd_fiscale, r.cd_matr, r.dt_nascita, d.cd_mot_evento, d.cd_data_pres, %2 AS cassa, "
            "MAX(s.dt_evento) AS ultima " // who came back is listed with it alone
            "FROM tb_domande_rag d "
            "JOIN status_ragioniere s ON s.cd_matr = d.cd_matr AND s.nr_protocollo = d.nr_protocollo AND "
            "s.dt_protocollo = d.dt_protocollo "
            "AND s.cd_evento = d.cd_mot_domanda AND s.cd_tip_evento = d.cd_tipo_domanda "
            "AND s.cd_mot_evento = d.cd_mot_evento "
            "JOIN motivo_evento m ON m.cd_evento = s.cd_evento AND m.cd_tip_evento = s.cd_tip_evento "
            "AND m.cd_mot_evento = s.cd_mot_evento "
            "JOIN ragioniere r ON r.cd_matr = s.cd_matr "
            "WHERE d.cd_tipo_domanda = 'IS' AND d.st_istruttoria IN ('IS', 'NS') "
            "AND d.cd_mot_evento IN ('IS', 'RE', 'TR') AND (s.dt_evento BETWEEN ? AND ? OR "
            // The council's decisions are often entered weeks later: the run may have missed an earlier one, too.
            "s.dt_evento BETWEEN ? AND ? AND r.cd_matr IN (SELECT value FROM json_each(?)) AND "
            "%3 AND EXISTS (SELECT 1 FROM quote_param p WHERE p.cd_anno = ? AND p.tipo = 'P' AND NOT p.fl_praticante "
            "AND NOT p.fl_stp AND p.fl_elenco = (s.cd_evento = 'EL'))) AND NOT EXISTS ("
            "SELECT 1 FROM quote_dovute q WHERE q.cd_tip_collegio = 'C' AND q.cd_matr = r.cd_matr AND q.cd_ann_comp = ?"
            ") GROUP BY r.cd_matr) ORDER BY dt_istruttoria, dt_protocollo, nr_protocollo"_s.arg(
                perSezione ? u"r.nr_sezione"_s : u"r.nr_collegio"_s, iscrittoCassa(sessione.edizione), sqlVivi(anno)),
            {nomiTipoQuota()[QuotaIntera], tipoPagamento, anno, primoGiorno, QDate(anno, 12, 31),
             primoGiorno.addYears(-1), primoGiorno.addDays(-1), registrati(sessione, anno), anno,
             QString::number(anno)}};
}

// In these cases the amount can't simply be read from the set's full and new-member amounts, so
// calcolaQuote has to work it out as for the yearly run.
bool comeLaGenerazione(const Sessione &sessione, const Emissione &emissione)
{
    const Modello modello = emissione.parametri.criteri.modello();
    return modello == Modello::Suddivisa || modello == Modello::Abilitazione || sessione.edizione.e({u"NEBROVA"})
           || perFasceDiEta(sessione, emissione.parametri.ambito.soggetti);
}

QuotaIscrizione QuotaIscrizione::da(const Record &riga)
{
    return {.cdMatr = riga.intero(u"cd_matr"),
            .anno = riga.intero(u"anno"),
            .delibera = riga.data(u"dt_istruttoria"),
            .tipo = TipoQuota(nomiTipoQuota().indexOf(riga.testo(u"tipo_quota"))),
            .importo = riga.euro(u"importo"),
            .tipoPagamento = riga.testo(u"cd_tip_pagamento"),
            .causale = riga.testo(u"causale"),
            .pagamento = riga.data(u"pagamento"),
            .nazionale = riga.euro(u"nazionale"),
            .nazionaleAgevolata = riga.vero(u"agevolata")};
}

AddebitiIscrizione::AddebitiIscrizione(const Sessione &sessione, const Emissione &emissione,
                                       const std::vector<Record> &righe)
{
    const Lettura insieme(sessione.db); // several queries for each of them
    const Ambito &ambito = emissione.parametri.ambito;
    const QDate giorno = giornoDelleQuote(sessione, ambito.anno);
    const bool tutti = comeLaGenerazione(sessione, emissione);
    // The run passed in may be one that emissioneIscrizione put together, so the database is asked
    // whether the year has really been issued.
    const bool emessa = leggiEmissione(sessione.db, emissione.parametri).has_value();
    QSet<int> comeGliAltri;
    for (const Record &riga : righe) {
        const int cdMatr = riga.intero(u"cd_matr");
        // Those whose latest register by that day is not the one of this run are only noted here;
        // quoteProposte drops them afterwards.
        const bool elenco = Storia::di(sessione, cdMatr).ultimoElenco(giorno);
        if (elenco != (ambito.soggetti == Soggetti::Elenco))
            m_altrove << cdMatr;
        // Whom the run has missed owes no less than those whom it has charged.
        if (tutti || (emessa && riga.data(u"dt_istruttoria") < QDate(ambito.anno, 1, 1)))
            comeGliAltri << cdMatr;
        else
            leggiParametri(sessione, emissione.parametri, riga);
    }
    // The calculation runs once for the whole group, after the loop has gathered it.
    leggiGenerazione(sessione, emissione, comeGliAltri);
}

void AddebitiIscrizione::leggiParametri(const Sessione &sessione, const ParametriQuota &parametri, const Record &riga)
{
    const int cdMatr = riga.intero(u"cd_matr");
    // Both amounts are kept whatever rate applies, so after a change of rate assegna can simply
    // look up the other one.
    m_dovute[QuotaIntera][cdMatr].importo = parametri.importo;
    m_dovute[QuotaRidotta][cdMatr].importo = parametri.nuovi.importo;
    const bool perCassa = sessione.collegio.codiceCliente == u"QZA-10";
    // One client goes by the cassa column, the others by the reason IS. Either way the birth date
    // must reach the limit: with 1 January 1990, someone born that day is reduced and someone born
    // the day before is not. Without a valid limit nobody is.
    const bool ammesso = perCassa ? riga.testo(u"cassa") == u"Si" : riga.testo(u"cd_mot_evento") == u"IS";
    const QDate dal = parametri.nuovi.nascita;
    if (ammesso && dal.isValid() && riga.data(u"dt_nascita") >= dal)
        m_ridotte << cdMatr;
}

// Calculates three times. The first two runs, through alTipo, give what a member would owe at the
// full and at the reduced rate; the third, with the parameters untouched, shows which of them
// really applies.
void AddebitiIscrizione::leggiGenerazione(const Sessione &sessione, const Emissione &emissione, const QSet<int> &chi)
{
    for (const TipoQuota tipo : {QuotaIntera, QuotaRidotta}) {
        for (const Dovuta &dovuta : calcolaQuote(sessione, alTipo(emissione, tipo), chi).annuali)
            m_dovute[tipo][dovuta.cdMatr] = dovuta;
    }
    const Calcolo calcolo = calcolaQuote(sessione, emissione, chi);
    m_scoperti = calcolo.scoperti;
    for (const Dovuta &sua : calcolo.annuali) {
        // With a full amount of 100, a member whom the real run charges 60 is noted as reduced.
        // The lookup adds an empty entry for a member whom the full run left out, so any amount
        // other than zero then counts as reduced.
        if (sua.importo != m_dovute[QuotaIntera][sua.cdMatr].importo)
            m_ridotte << sua.cdMatr;
    }
}

void AddebitiIscrizione::assegna(QuotaIscrizione &quota) const
{
    // Only the full and reduced rates are filled above. For another rate, or a member without an
    // entry, an empty Dovuta clears the amounts that the quota had before.
    const auto diTipo = m_dovute.find(quota.tipo);
    const Dovuta dovuta = diTipo == m_dovute.end() ? Dovuta() : diTipo->second.value(quota.cdMatr);
    quota.importo = dovuta.importo;
    quota.nazionale = dovuta.quotaNazionale.value_or(Euro());
    quota.nazionaleAgevolata = dovuta.nazionaleAgevolata;
}

std::vector<QuotaIscrizione> quoteProposte(const Sessione &sessione, const Emissione &emissione,
                                           const QString &tipoPagamento)
{
    const Condizione sql = iscrizioniSenzaQuota(sessione, emissione.parametri.ambito.anno, tipoPagamento);
    const std::vector<Record> righe = sessione.db.tutte(sql.testo, sql.valori);
    std::vector<QuotaIscrizione> quote;
    std::ranges::transform(righe, std::back_inserter(quote), QuotaIscrizione::da);
    const AddebitiIscrizione addebiti(sessione, emissione, righe);
    std::erase_if(quote, [&](const QuotaIscrizione &quota) { return addebiti.altrove(quota.cdMatr); });
    for (QuotaIscrizione &quota : quote) {
        // The rate must be set first, as assegna picks the amounts by it.
        quota.tipo = addebiti.tipo(quota.cdMatr);
        addebiti.assegna(quota);
    }
    return quote;
}

ScelteIscrizione ScelteIscrizione::leggi(const clsVekGenerali &impostazioni)
{
    ScelteIscrizione scelte{.tipoPagamento = impostazioni(Impostazioni::TipoPagamentoQuotaIscrizione),
                            .nonContabilizzare = impostazioni(Impostazioni::CreaQuotaNoContabilita),
                            .pagate = impostazioni(Impostazioni::CreaQuotaIscrizionePagata)};
    for (size_t i = 0; i < canali.size(); ++i)
        scelte.tipiVersamento[i] = impostazioni(canali[i]);
    return scelte;
}

// Writes only what differs from prima, which should hold the values first read, so untouched
// settings are not stored again. flusso is not among the remembered choices.
void ScelteIscrizione::ricorda(clsVekGenerali &impostazioni, const ScelteIscrizione &prima) const
{
    const auto scrivi = [&](const auto &impostazione, const auto &valore, const auto &letto) {
        if (valore != letto)
            impostazioni.imposta(impostazione, valore);
    };
    scrivi(Impostazioni::TipoPagamentoQuotaIscrizione, tipoPagamento, prima.tipoPagamento);
    for (size_t i = 0; i < canali.size(); ++i)
        scrivi(canali[i], tipiVersamento[i], prima.tipiVersamento[i]);
    scrivi(Impostazioni::CreaQuotaNoContabilita, nonContabilizzare, prima.nonContabilizzare);
    scrivi(Impostazioni::CreaQuotaIscrizionePagata, pagate, prima.pagate);
}

QuotaCreata creaQuotaIscrizione(const Sessione &sessione, const QuotaIscrizione &quota, const ScelteIscrizione &scelte)
{
    Database &db = sessione.db;
    const int anno = quota.anno;
    const QString causale = u"Quota iscrizione anno %1"_s.arg(anno);
    // The national share is part of the amount and can't exceed it: with 50 due and a share of 70,
    // it becomes 50. The user's own reason goes on the due only at rate zero; otherwise the due
    // has the standard text and his is used for the payment.
    const Dovuta dovuta{.cdMatr = quota.cdMatr,
                        .anno = anno,
                        .importo = quota.importo,
                        .quotaNazionale = std::min(quota.nazionale, quota.importo),
                        .nazionaleAgevolata = quota.nazionaleAgevolata,
                        .scadenza = scadenza(db, quota),
                        .creazione = quota.delibera,
                        .tipoPagamento = quota.tipoPagamento,
                        .tipoVersamento = scelte.tipiVersamento[quota.tipo],
                        .agevolata = quota.tipo == QuotaRidotta,
                        .travasata = scelte.nonContabilizzare,
                        .causale = quota.tipo == QuotaZero ? quota.causale : causale};
    // An amount of zero is accepted only when the zero rate was chosen on purpose.
    esigi(quota.tipo == QuotaZero || quota.importo > Euro(), u"Manca l'importo della quota!"_s);
    // The check for an existing due, the receipt number and the writing share one transaction. The
    // list may be out of date by now, so the absence of a due is tested again; a failure leaves
    // before conferma.
    Transazione transazione(db);
    esigi(!db.esiste(u"SELECT 1 FROM quote_dovute WHERE cd_tip_collegio = 'C' AND cd_matr = ? AND cd_ann_comp = ?"_s,
                     quota.cdMatr, QString::number(anno)),
          u"Esiste già una quota per l'anno %1."_s.arg(anno));
    QuotaCreata creata{};
    // The zero rate comes before the choice of paid dues, so such a due is not entered as paid
    // even when pagate is set.
    if (quota.tipo == QuotaZero) {
        creata.dovuta = CreaQuotaAZero(db, dovuta);
    } else if (scelte.pagate) {
        const QDate giorno = quota.pagamento.isValid() ? quota.pagamento : quota.delibera;
        // Without the numbering setting the receipt number stays 0, as creata was initialised.
        if (sessione.impostazioni(Impostazioni::NumeratoreRicevute))
            creata.ricevuta = Ricevute::ultimo(db, anno, giorno.year(), dovuta.tipoVersamento) + 1;
        creata.dovuta = CreaQuotaPagata(
            db, dovuta, {giorno, quota.causale.isEmpty() ? causale : quota.causale, creata.ricevuta, scelte.flusso});
        // If no payment of his points to this due, the number worked out above was not used, and
        // the caller must not report it.
        if (!db.esiste(
                u"SELECT 1 FROM quote_pagate WHERE cd_tip_collegio = 'C' AND cd_matr = ? AND dovuto_scelto = ?"_s,
                quota.cdMatr, creata.dovuta))
            creata.ricevuta = 0; // he had paid it before
    } else {
        creata.dovuta = CreaQuota(sessione, dovuta);
    }
    transazione.conferma();
    return creata;
}

} // namespace Quote
