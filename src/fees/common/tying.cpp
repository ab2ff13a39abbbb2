/*
 * Works out which dues the payments of a person's year pay, and rewrites the stored rows that come
 * out different. abbinaVersamenti picks the people for whom something could move, loads their dues
 * and then their payments into an Annata, and lets it share out the money in memory before it
 * writes. PagamentiInsieme gathers the payers of a batch so that only those in doubt go through
 * this. dovutaScelta decides beforehand whether a new payment has to remember its due, by the same
 * order of payment.
 */
#include "fees/common/tying.h"

namespace Quote {

namespace {

// abbinaVersamenti and dovutaScelta must agree on which due comes next, so they share this order.
// The cast sorts instalment 10 after 2, and progressivo settles the ties.
const QString sqlInOrdine = u"fl_m, dt_scadenza, CAST(pr_rata AS INTEGER), ip_quotaEuro, progressivo"_s;

// A due with what is stored of it and what the current sharing out gives it. The amounts stored
// before stay as they are, so that the end can be compared with them.
struct DaPagare
{
    qint64 chiave;
    QString canale;
    QDate scadenza;
    Euro chiesto; // less write-offs
    Euro pagatoPrima; // as it is stored
    QDate pagataPrima;
    // Starts as all that is stored as paid; aggiungiVersamento takes each payment row off. With
    // 100 stored and rows for 60, 40 remain.
    Euro senzaVersamento = pagatoPrima; // what an old register holds as paid without a payment
    Euro reso = {}; // of what was meant for it
    // The most that the current sharing out may put on it; abbina and ripartisciPerGiorno set it.
    Euro pagabile = {};
    Euro pagato = {};
    QDate giorno = {}; // of the last payment that it needed

    // What payments have to bring, before refunds. Asked 100, 40 held without a payment: 60. Asked
    // 100, 20 given back: 120, as the payments still count in full. A negative senzaVersamento
    // counts as none.
    Euro daVersare() const { return std::max(chiesto - std::max(senzaVersamento, Euro()) + reso, Euro()); }
    Euro resto() const { return pagabile - pagato; }
    bool saldata() const { return pagato >= daVersare(); }
    // The day of the deadline is still in time, and a due without one can't be late.
    bool inTempo(QDate quando) const { return scadenza.isNull() || quando <= scadenza; }
};

// A stored row of quote_pagate; a key of 0 stands for no row.
struct RigaPagata
{
    qint64 chiave;
    qint64 dovuta;
    Euro importo;
};

// A payment put together from all its rows. importo and reso are settled once, while resto and
// parti start afresh with each sharing out.
struct Pagamento
{
    qint64 chiave;
    QDate giorno;
    qint64 scelta; // the due that it was meant for
    QString canale;
    Euro indivisibile; // an agent's fee stays with the first part
    std::vector<RigaPagata> righe = {}; // as they are stored
    Euro importo = {}; // without what was given back of it
    Euro reso = {};
    Euro resto = {};
    std::vector<std::pair<qint64, Euro>> parti = {}; // by due
};

// What a person owes and has paid for a year.
class Annata
{
public:
    void aggiungi(const DaPagare &dovuta) { m_dovute.push_back(dovuta); }
    void aggiungiVersamento(const Riga &riga); // once all dues are there
    bool abbina(Database &db);

private:
    // The pointer holds only until m_dovute grows or is reordered. It is nullptr for a key that no
    // due here has, as when the payment was meant for none.
    DaPagare *dovuta(qint64 chiave)
    {
        const auto sua = std::ranges::find(m_dovute, chiave, &DaPagare::chiave);
        return sua == m_dovute.end() ? nullptr : &*sua;
    }
    void togliRimborsi();
    void ripartisci();
    void ripartisciPerGiorno();
    std::set<qint64> inRitardo() const;
    void ricomincia();
    static void paga(Pagamento &pagamento, DaPagare &dovuta);
    void pagaInOrdine(Pagamento &pagamento);
    bool scrivi(Database &db, Pagamento &pagamento);
    static bool scrivi(Database &db, const DaPagare &dovuta);

    std::vector<DaPagare> m_dovute; // in the order in which they are paid
    std::vector<Pagamento> m_pagamenti;
    // Refunds that were meant for no due of this year, as positive amounts by day.
    std::map<QDate, Euro> m_rimborsi;
};

void Annata::aggiungiVersamento(const Riga &riga)
{
    const RigaPagata sua{riga.lungo(u"progressivo"), riga.lungo(u"link_dovuto"), riga.euro(u"ip_versatoEuro")};
    // This goes by the due that the row is tied to now, while the new sharing out goes by the one
    // it was meant for.
    if (DaPagare *pagata = dovuta(sua.dovuta))
        pagata->senzaVersamento -= sua.importo;
    const qint64 scelta = riga.lungo(u"dovuto_scelto");
    const QDate giorno = riga.data(u"dt_versamento");
    // Money given back is stored as a negative amount; subtracting it makes the sum positive. It
    // raises what its due needs, or waits in m_rimborsi when that due isn't here.
    if (sua.importo <= Euro()) {
        DaPagare *resa = dovuta(scelta);
        (resa ? resa->reso : m_rimborsi[giorno]) -= sua.importo;
        return;
    }
    const qint64 chiave = riga.lungo(u"versamento");
    // Only neighbouring rows are joined, so they must come sorted by payment. The agent's fee is
    // read off the first row alone: 101 paid with 100 received makes 1.
    if (m_pagamenti.empty() || m_pagamenti.back().chiave != chiave)
        m_pagamenti.push_back(
            {chiave, giorno, scelta, riga.testo(u"cd_tip_versamento"), sua.importo - riga.euro(u"ip_incassatoEuro")});
    m_pagamenti.back().righe.push_back(sua);
    m_pagamenti.back().importo += sua.importo;
}

// Off what had been paid last by then, or else next.
void Annata::togliRimborsi()
{
    // Paid 100 in March and 50 in May, given back 70 in June: May loses 50 and March 20.
    for (auto [giorno, importo] : m_rimborsi) {
        const auto togli = [&importo](Pagamento &pagamento) {
            const Euro parte = std::min(importo, pagamento.importo);
            pagamento.importo -= parte;
            pagamento.reso += parte;
            importo -= parte;
        };
        // The search needs the payments sorted by day, which abbina has done. Those of the
        // refund's own day count as made before it.
        const auto dopo = std::ranges::upper_bound(m_pagamenti, giorno, {}, &Pagamento::giorno);
        std::for_each(std::reverse_iterator(dopo), m_pagamenti.rend(), togli);
        std::for_each(dopo, m_pagamenti.end(), togli);
    }
}

void Annata::paga(Pagamento &pagamento, DaPagare &dovuta)
{
    Euro parte = std::min(pagamento.resto, dovuta.resto());
    if (parte <= Euro())
        return;
    // The first part must hold the whole fee even when the due has less open: with 0.50 open, a
    // fee of 1 and a payment of 30, it is 1. The due's resto then turns negative, and later calls
    // give it nothing.
    if (pagamento.parti.empty())
        parte = std::min(std::max(parte, pagamento.indivisibile), pagamento.resto);
    pagamento.parti.emplace_back(dovuta.chiave, parte);
    pagamento.resto -= parte;
    dovuta.pagato += parte;
    // An invalid date is less than any valid one, so the first payment sets the day.
    dovuta.giorno = std::max(dovuta.giorno, pagamento.giorno);
}

void Annata::pagaInOrdine(Pagamento &pagamento)
{
    // By now this due may be full or its deadline past; it still comes first for whatever it can
    // take.
    if (DaPagare *scelta = dovuta(pagamento.scelta))
        paga(pagamento, *scelta);
    const Euro importo = pagamento.resto;
    const auto giusta = [importo](const DaPagare &dovuta) {
        return dovuta.chiesto == importo || dovuta.resto() == importo;
    };
    // The search stops at the first open due that the amount would cover or fits exactly. Dues of
    // 100 and 60, payment of 60: the first is passed over and the second fits. Dues of 50 and 60:
    // it stops at the 50, which doesn't fit, so the money goes in order, 50 and 10.
    const auto prima = std::ranges::find_if(m_dovute, [&](const DaPagare &dovuta) {
        return dovuta.resto() > Euro() && (dovuta.chiesto <= importo || giusta(dovuta));
    });
    if (prima != m_dovute.end() && giusta(*prima))
        paga(pagamento, *prima);
    // What is left after the last due stays in resto, and scrivi ties it to none.
    for (DaPagare &dovuta : m_dovute)
        paga(pagamento, dovuta);
}

// Clears the result of a sharing out but leaves pagabile and the payments' importo, so these must
// be set before.
void Annata::ricomincia()
{
    for (DaPagare &dovuta : m_dovute) {
        dovuta.pagato = {};
        dovuta.giorno = {};
    }
    for (Pagamento &pagamento : m_pagamenti) {
        pagamento.resto = pagamento.importo;
        pagamento.parti.clear();
    }
}

void Annata::ripartisci()
{
    ricomincia();
    // A round of its own, so that an earlier payment meant for nothing can't fill a due before the
    // later one that was meant for it and came in time.
    for (Pagamento &pagamento : m_pagamenti) {
        if (DaPagare *scelta = dovuta(pagamento.scelta); scelta && scelta->inTempo(pagamento.giorno))
            paga(pagamento, *scelta);
    }
    for (Pagamento &pagamento : m_pagamenti)
        pagaInOrdine(pagamento);
}

// The same dues as before, each as far as it was paid.
void Annata::ripartisciPerGiorno()
{
    // Dues paid in full go first, so that the earliest money reaches them; within both groups the
    // order stays.
    std::ranges::stable_partition(m_dovute, &DaPagare::saldata);
    // With the limit at what each has got, only the days can change, not the amounts. This must be
    // read before ricomincia clears it.
    for (DaPagare &dovuta : m_dovute)
        dovuta.pagabile = dovuta.pagato;
    ricomincia();
    for (Pagamento &pagamento : m_pagamenti) {
        for (DaPagare &dovuta : m_dovute)
            paga(pagamento, dovuta);
    }
}

// The dues that have been paid, but too late.
std::set<qint64> Annata::inRitardo() const
{
    std::set<qint64> loro;
    for (const DaPagare &dovuta : m_dovute) {
        // A due that is still partly open isn't counted. One settled without a payment has no day,
        // which compares as early and so as in time.
        if (dovuta.saldata() && !dovuta.inTempo(dovuta.giorno))
            loro.insert(dovuta.chiave);
    }
    return loro;
}

// Rows that come out as they are stay untouched.
bool Annata::scrivi(Database &db, Pagamento &pagamento)
{
    // What was given back is still in this payment's rows, as the refund has a negative row of its
    // own. Added here, it keeps the parts equal to what came in.
    if (const Euro avanzo = pagamento.resto + pagamento.reso; avanzo > Euro())
        pagamento.parti.emplace_back(0, avanzo);
    bool cambiato = false;
    // Parts and stored rows are matched by position: a row beyond the last part is deleted, a part
    // beyond the last row inserted.
    for (size_t i = 0; i < std::max(pagamento.parti.size(), pagamento.righe.size()); ++i) {
        const RigaPagata riga = i < pagamento.righe.size() ? pagamento.righe[i] : RigaPagata();
        // The parts add up to more than zero, so there is at least one, and the payment's first
        // row is not deleted.
        if (i >= pagamento.parti.size()) {
            db.esegui(u"DELETE FROM quote_pagate WHERE progressivo = ?"_s, riga.chiave);
            cambiato = true;
            continue;
        }
        const auto [chiave, importo] = pagamento.parti[i];
        if (riga.chiave != 0 && riga.dovuta == chiave && riga.importo == importo)
            continue;
        cambiato = true;
        const DaPagare *pagata = dovuta(chiave);
        // The first part keeps the payment's channel if there is one; further parts take that of
        // their due where it has one.
        const bool canaleSuo = pagata && !pagata->canale.isEmpty() && (i > 0 || pagamento.canale.isEmpty());
        const QVariant canale = testoONull(canaleSuo ? pagata->canale : pagamento.canale);
        // Only the first part bears the fee: of 101 with a fee of 1, 100 were received.
        const Euro incassato = i == 0 ? importo - pagamento.indivisibile : importo;
        if (riga.chiave != 0) {
            db.esegui(u"UPDATE quote_pagate SET link_dovuto = ?, parte_di = ?, cd_tip_versamento = ?, "
                      "ip_incassatoEuro = ?, ip_versatoEuro = ? WHERE progressivo = ?"_s,
                      chiave, pagamento.parti.size() > 1 ? pagamento.chiave : 0, canale, incassato, importo,
                      riga.chiave);
            continue;
        }
        // Inserted parts are never the first, so received and paid are the same amount. All else
        // is copied from the row whose key is the payment's, which becomes their parte_di.
        db.esegui(u"INSERT INTO quote_pagate (cd_tip_collegio, cd_matr, cd_ann_comp, link_dovuto, dovuto_scelto, "
                  "parte_di, dt_versamento, dt_accredito, cd_tip_pagamento, cd_tip_versamento, ip_incassatoEuro, "
                  "ip_versatoEuro, Causale, nr_ricevuta, fl_travaso, ds_supporto_mav, fl_ricevuta_stampata) "
                  "SELECT cd_tip_collegio, cd_matr, cd_ann_comp, ?1, dovuto_scelto, progressivo, dt_versamento, "
                  "dt_accredito, cd_tip_pagamento, ?2, ?3, ?3, Causale, nr_ricevuta, fl_travaso, ds_supporto_mav, "
                  "fl_ricevuta_stampata FROM quote_pagate WHERE progressivo = ?4"_s,
                  chiave, canale, importo, pagamento.chiave);
    }
    return cambiato;
}

bool Annata::scrivi(Database &db, const DaPagare &dovuta)
{
    // Without a new payment day, the stored date is kept only if something was paid without a
    // payment; otherwise it is cleared.
    const bool conVersamenti = dovuta.giorno.isValid() || dovuta.senzaVersamento <= Euro();
    // Net of refunds: 100 brought by payments, 20 given back and nothing else makes 80.
    const Euro pagato = dovuta.pagato - dovuta.reso + std::max(dovuta.senzaVersamento, Euro());
    const QDate giorno = conVersamenti ? dovuta.giorno : dovuta.pagataPrima;
    if (pagato == dovuta.pagatoPrima && giorno == dovuta.pagataPrima)
        return false;
    segnaPagata(db, dovuta.chiave, pagato, giorno);
    return true;
}

bool Annata::abbina(Database &db)
{
    for (DaPagare &dovuta : m_dovute)
        dovuta.pagabile = dovuta.daVersare();
    // By day, then those meant for a due before the others, then the larger first. The result thus
    // doesn't hang on the order in which they were entered.
    std::ranges::stable_sort(m_pagamenti, {}, [](const Pagamento &uno) {
        return std::tuple(uno.giorno, uno.scelta == 0, -uno.importo, uno.scelta);
    });
    // Refunds come off before the sharing out, which starts from each payment's importo.
    togliRimborsi();
    ripartisci();
    // Dues A, until January 31, and B, until June 30, ask 100 each. 100 meant for B came on
    // January 20, another 100 on February 5: A comes out late. By their days, January pays A and
    // February B, and none is late.
    if (const std::set<qint64> tardi = inRitardo(); !tardi.empty()) {
        Annata perGiorno = *this;
        perGiorno.ripartisciPerGiorno();
        const std::set<qint64> ancora = perGiorno.inRitardo();
        // Taken over only if fewer dues are late and none that was in time becomes so.
        if (ancora != tardi && std::ranges::includes(tardi, ancora))
            *this = std::move(perGiorno);
    }
    bool cambiata = false;
    // An || in place of |= would skip the remaining writes after the first change.
    for (Pagamento &pagamento : m_pagamenti)
        cambiata |= scrivi(db, pagamento);
    for (const DaPagare &dovuta : m_dovute)
        cambiata |= scrivi(db, dovuta);
    return cambiata;
}

// Where all payments lie on the dues that they were meant for, none of which has more than it asks for, something moves
// only if one of them was paid too late, and another with what had come in time for it.
QVariantList daAbbinare(Database &db, const QVariantList &loro)
{
    QVariantList trovati;
    // The left join keeps rows whose due is gone or that are tied to none. Somebody without any
    // payment row isn't found.
    for (const Riga &riga :
         db.righe(u"SELECT p.cd_matr FROM quote_pagate p LEFT JOIN quote_dovute d ON d.progressivo = link_dovuto WHERE "
                  "p.cd_tip_collegio = ? AND p.cd_ann_comp = ? AND p.cd_matr IN (SELECT value FROM json_each(?)) GROUP "
                  "BY p.cd_matr HAVING MAX(link_dovuto <> dovuto_scelto OR d.progressivo IS NULL OR ip_versatoEuro < 0 "
                  "OR %1 < 0) OR (MIN(link_dovuto) < MAX(link_dovuto) AND MIN(dt_versamento) <= "
                  "MAX(IIF(dt_versamento > dt_scadenza, dt_scadenza, NULL)))"_s.arg(sqlResiduo),
                  loro))
        trovati << riga.valore(0);
    return trovati;
}

} // namespace

QVariantList abbinaVersamenti(Database &db, QStringView classe, int anno, const QVariantList &chiavi)
{
    QVariantList loro{classe.toString(), QString::number(anno), comeElenco(chiavi)};
    const QVariantList spostabili = daAbbinare(db, loro);
    if (spostabili.isEmpty())
        return {};
    // Both queries below take the same three values, now with only the people for whom something
    // can move.
    loro.back() = comeElenco(spostabili);
    const QString dove = u" FROM quote_%1 WHERE cd_tip_collegio = ? AND cd_ann_comp = ? AND cd_matr IN "
                         "(SELECT value FROM json_each(?)) ORDER BY "_s;
    std::map<int, Annata> annate;
    // The dues must be loaded in their order and before the payments, which look them up.
    for (const Riga &riga :
         db.righe(u"SELECT cd_matr, progressivo, cd_tip_versamento, dt_scadenza, ip_quotaEuro - ip_abbuonoEuro, "
                  "quota_pagataEuro, data_pagamento"_s
                      + dove.arg(u"dovute") + sqlInOrdine,
                  loro))
        annate[riga.intero(0)].aggiungi(
            {riga.lungo(1), riga.testo(2), riga.data(3), riga.euro(4), riga.euro(5), riga.data(6)});
    // A row without parte_di is a payment by itself. The sorting brings the parts of one payment
    // together, as aggiungiVersamento needs.
    for (const Riga &riga : db.righe(u"SELECT *, IIF(parte_di, parte_di, progressivo) AS versamento"_s
                                         + dove.arg(u"pagate") + u"versamento, progressivo"_s,
                                     loro))
        annate[riga.intero(u"cd_matr")].aggiungiVersamento(riga);
    QVariantList abbinati;
    for (auto &[chiave, annata] : annate) {
        if (annata.abbina(db))
            abbinati << chiave;
    }
    return abbinati;
}

void PagamentiInsieme::aggiungi(const Versamento &versamento, bool entroIlDovuto)
{
    Anno &anno = m_anni[{versamento.classe, versamento.anno}];
    QDate &giorno = anno.giorni[versamento.cdMatr];
    const bool altroGiorno = giorno.isValid() && giorno != versamento.data;
    // In doubt are a payment above what is open, a payer with two different days in the batch, and
    // a due paid twice. Two dues paid on one day are not.
    if (!entroIlDovuto || altroGiorno || m_dovute.contains(versamento.dovuta))
        anno.daAbbinare << versamento.cdMatr;
    giorno = versamento.data;
    m_dovute.insert(versamento.dovuta);
}

void PagamentiInsieme::cercaAltri()
{
    // Once the batch is being written, its own rows would be found here and each payer would seem
    // to have paid before.
    for (auto &[dove, anno] : m_anni) {
        QVariantList paganti;
        for (const int pagante : anno.giorni.keys())
            paganti << pagante;
        for (const Riga &riga : m_db.righe(u"SELECT DISTINCT cd_matr FROM quote_pagate WHERE cd_tip_collegio = ? AND "
                                           "cd_ann_comp = ? AND cd_matr IN (SELECT value FROM json_each(?))"_s,
                                           dove.first, QString::number(dove.second), comeElenco(paganti)))
            anno.daAbbinare << riga.valore(0);
    }
}

void PagamentiInsieme::abbina() const
{
    for (const auto &[dove, anno] : m_anni) {
        if (!anno.daAbbinare.isEmpty())
            abbinaVersamenti(m_db, dove.first, dove.second, anno.daAbbinare);
    }
}

qint64 dovutaScelta(Database &db, qint64 dovuta, Euro importo)
{
    const std::vector<Record> aperte =
        db.tutte(u"SELECT progressivo, %1, ip_quotaEuro - ip_abbuonoEuro FROM quote_dovute WHERE (cd_tip_collegio, "
                 "cd_matr, cd_ann_comp) = (SELECT cd_tip_collegio, cd_matr, cd_ann_comp FROM quote_dovute WHERE "
                 "progressivo = ?) AND %2 ORDER BY %3"_s.arg(sqlResiduo, sqlAperta, sqlInOrdine),
                 dovuta);
    // Another due comes first, so without a choice the money would go there.
    if (aperte.empty() || aperte.front().lungo(0) != dovuta)
        return dovuta;
    // pagaInOrdine would send an exact amount to the due that it fits. If this one is next with
    // 100 open and another asks 60, a payment of 60 has to name it, while one of 40 gets here
    // anyway.
    const bool altrove = importo < aperte.front().euro(1)
                         && std::ranges::any_of(aperte, [&](const Record &una) { return una.euro(2) == importo; });
    return altrove ? dovuta : 0;
}

} // namespace Quote
