/*
 * Charges the yearly dues of the sample order and plays out what follows: payments, waivers,
 * reminders, late fees and the dues of new members. preparaQuote makes one Cassa for each year,
 * whose anno puts the year's jobs on the agenda by date. The January job saves the parameters,
 * runs the charge and in turn books payment jobs for the new dues through attendi. The jobs share
 * the Cantiere, with its database and the receipt counter ultimaRicevuta.
 */
#include "fees/collections/multiple/multiple_collection.h"
#include "fees/collections/statement/payments.h"
#include "fees/collections/statement/single_dues.h"
#include "fees/generation/late_fees/late_fees.h"
#include "fees/generation/parameters/detail_rows.h"
#include "fees/generation/parameters/set_checks.h"
#include "fees/generation/registration/registration_dues.h"
#include "fees/generation/yearly/rates.h"
#include "fees/generation/yearly/run.h"
#include "fees/reminders/defaulters_list.h"
#include "registers/procedures/status_upkeep.h"
#include "sample/site.h"

using namespace Quote;

namespace {

constexpr Euro quotaNazionale = Euro::daCentesimi(3000);
const QString mav = u"4"_s;
const QString sportello = u"C1"_s;

struct Tariffa
{
    Soggetti soggetti;
    Euro importo;
    Euro primiAnni = {}; // for those registered in the three years before; zero: the same for all
};
// Amounts are in cents, so 23000 is 230.00. anticipi takes the first entry as the fee of an Albo
// member, so Albo must stay first.
constexpr std::array tariffe{Tariffa{Soggetti::Albo, Euro::daCentesimi(23000), Euro::daCentesimi(12000)},
                             Tariffa{Soggetti::Elenco, Euro::daCentesimi(9000)},
                             Tariffa{Soggetti::Praticanti, Euro::daCentesimi(6000)}};

// Each year the fees are set and charged, and most pay around the due date.
class Cassa
{
public:
    explicit Cassa(Cantiere &cantiere) : m(cantiere) { }
    void anno(int anno) const;

private:
    ParametriQuota parametri(int anno, const Tariffa &tariffa) const;
    void emetti(int anno, const Tariffa &tariffa) const;
    void attendi(const QList<qint64> &dovute, int dado, QDate scadenza) const;
    void paga(qint64 dovuta, int dado) const;
    void condona(qint64 dovuta) const;
    void sollecita(int anno, int volta) const;
    void more(int anno) const;
    void nuoviIscritti(int anno) const;
    void anticipi(int anno) const;

    // A reference, so that the copies of Cassa held by the jobs work on the same receipt counter
    // and database.
    Cantiere &m;
};

// Only books the jobs. Each captures a copy of the Cassa, because preparaQuote makes it as a
// temporary that is gone when the agenda gets to them; the Cantiere has to outlive them.
void Cassa::anno(int anno) const
{
    m.agenda.il({anno, 1, 12}, [=, *this] { anticipi(anno); });
    m.agenda.il({anno, 1, 20}, [=, *this] {
        Scadenze::nuovoGiorno(m.sessione); // suspensions that have run out
        for (const Tariffa &tariffa : tariffe)
            emetti(anno, tariffa);
    });
    m.agenda.il({anno, 9, 30}, [=, *this] { sollecita(anno, 1); });
    // With today in 2025, only 2024 gets late fees.
    if (anno == m.misura.oggi.year() - 1)
        m.agenda.il({anno, 10, 15}, [=, *this] { more(anno); });
    m.agenda.il({anno, 12, 15}, [=, *this] { nuoviIscritti(anno); });
    m.agenda.il({anno + 1, 1, 10}, [=, *this] { sollecita(anno, 2); });
}

// The lower amount goes by ranges of the registration date; this year it is for the young among the newly registered.
ParametriQuota Cassa::parametri(int anno, const Tariffa &tariffa) const
{
    ParametriQuota parametri{.ambito = {anno, tariffa.soggetti}, .importo = tariffa.importo};
    if (tariffa.primiAnni == Euro()) {
        parametri.criteri.quotaUnica = true;
    } else {
        parametri.criteri.iscrizione = DataIscrizione::Iscrizione;
        // The dues of registration are proposed from the last year's set, and a split one has no amounts of its own.
        parametri.criteri.nascita = anno == m.misura.oggi.year();
        // For 2025 this gives the years 2022 to 2025, 1 January 1993 as the birth date and 120.00.
        parametri.nuovi = {anno - 3, anno, {anno - 32, 1, 1}, tariffa.primiAnni};
    }
    verificaParametri(parametri);
    std::ignore = salvaParametri(m.db, parametri);
    // The two ranges must meet without a gap or an overlap. For 2024 the full 230.00 goes to
    // registrations from 1950 to 31 December 2020, and 120.00 to those from 1 January 2021 to 31
    // December 2024.
    if (parametri.criteri.modello() == Modello::Suddivisa) {
        const QDate nuoviDal(anno - 3, 1, 1);
        std::ignore = aggiungiRiga(m.db, parametri, {{}, {1950, 1, 1}, nuoviDal.addDays(-1), tariffa.importo, {}});
        std::ignore = aggiungiRiga(m.db, parametri, {{}, nuoviDal, {anno, 12, 31}, tariffa.primiAnni, {}});
    }
    // Read back after the rows are added, so that the charge starts from what is stored.
    return *leggiParametri(m.db, parametri);
}

// The parameters are saved while emissione is being built, outside the try, so a refused charge
// doesn't stop them from being saved.
void Cassa::emetti(int anno, const Tariffa &tariffa) const
{
    const bool elenco = tariffa.soggetti == Soggetti::Elenco;
    Emissione emissione{.parametri = parametri(anno, tariffa),
                        .deliberaContributo = {anno - 1, 11, 25},
                        .nazionale = tariffa.soggetti == Soggetti::Praticanti ? Euro() : quotaNazionale,
                        .scadenze = {QDate(anno, 3, 31)},
                        .tipoPagamento = elenco ? u"3"_s : mav,
                        .tipoVersamento = sportello,
                        .causale = u"Quota annuale %1"_s.arg(anno)};
    if (elenco)
        emissione.ruolo = {QString::number(anno), u"02"_s, u"P"_s, u"0585"_s};
    // The highest number before the run marks off the new dues: rows above it are the ones just
    // made. On an empty table MAX is NULL and becomes 0, so all rows count as new.
    const qint64 prima = m.db.valore(u"SELECT MAX(progressivo) FROM quote_dovute"_s).toLongLong();
    try {
        // Qualified, because inside the class the plain name finds Cassa::emetti.
        Quote::emetti(m.sessione, emissione, calcolaQuote(m.sessione, emissione).annuali, true);
    } catch (const Rifiuto &) { // a young order has nobody there yet
        return;
    }
    std::map<int, QList<qint64>> gruppi;
    // The die is a fixed function of the due's number, from 0 to 99: due 1 gives 7919 and so 19,
    // due 2 gives 15838, then 5831 and so 31. Dues with the same die share one job.
    for (const Riga &dovuta : m.db.righe(u"SELECT progressivo FROM quote_dovute WHERE progressivo > ?"_s, prima))
        gruppi[int(dovuta.lungo(0) * 7919 % 10007 % 100)] << dovuta.lungo(0);
    for (const auto &[dado, dovute] : gruppi)
        attendi(dovute, dado, emissione.scadenze.front());
}

// Some pay only a part or too much, a few nothing, and one in a hundred is let off. The dice belong to the due, so that
// the same ones stay unpaid at every run.
void Cassa::attendi(const QList<qint64> &dovute, int dado, QDate scadenza) const
{
    // Dice 0 to 91 pay from 60 days before the due date to 31 days after it: 19 pays 41 days
    // early, 60 on the day. Dice 92 to 98 match no branch below and stay unpaid.
    const QDate giorno = dado < 92 ? scadenza.addDays(dado - 60) : scadenza.addDays(1);
    if (dado == 99) {
        m.agenda.il(giorno, [=, *this] {
            for (const qint64 dovuta : dovute)
                condona(dovuta);
        });
    } else if (dado < 90 && dado % 10 == 0) { // from the list of who still owes
        m.agenda.il(giorno, [=, *this] {
            riscuoti(m.sessione, {dovute.begin(), dovute.end()}, giorno, false);
            // paga takes its numbers from this counter, which moves by one for each due in the
            // list so that the next receipt comes after the batch.
            m.ultimaRicevuta += int(dovute.size());
        });
    } else if (dado < 92) {
        m.agenda.il(giorno, [=, *this] {
            for (const qint64 dovuta : dovute)
                paga(dovuta, dado);
        });
    }
}

// Reads the due when the payment happens, not when it was booked, and takes the day from the
// clerk's clock. The die then picks the odd cases; the other dice pay the exact amount.
void Cassa::paga(qint64 dovuta, int dado) const
{
    const Scadenza letta = leggiScadenza(m.db, dovuta);
    const QDate giorno = m.impiegata.adesso().date();
    const QDate accredito = giorno.addDays(2);
    // Only these carry a flow name, built from the month of credit with a fixed 28: a credit on 20
    // February 2025 gives 250228ESITI MAV.
    const bool bollettino = letta.tipoPagamento == mav;
    Versamento versamento{.classe = letta.classe,
                          .cdMatr = letta.cdMatr,
                          .anno = letta.anno,
                          .dovuta = dovuta,
                          .data = giorno,
                          .accredito = accredito,
                          .tipoPagamento = letta.tipoPagamento,
                          .tipoVersamento = sportello,
                          .incassato = letta.importo,
                          .causale = letta.causale,
                          .ricevuta = ++m.ultimaRicevuta,
                          .flusso = bollettino ? accredito.toString(u"yyMM28"_s) + u"ESITI MAV"_s : QString()};
    // attendi sends no die above 91, so these are 90 and 91, who pay half: 90.00 becomes 45.00,
    // and an odd cent is dropped.
    if (dado >= 90)
        versamento.incassato = Euro::daCentesimi(letta.importo.centesimi() / 2);
    if (dado == 7)
        versamento.incassato = letta.importo + Euro::daCentesimi(1000);
    const qint64 chiave = registraVersamento(m.sessione, versamento, false);
    // The second entry is removed by its own key, so the first, held in chiave, is what remains.
    if (dado == 13) // entered twice
        eliminaVersamento(m.sessione, registraVersamento(m.sessione, versamento, false));
    if (dado == 17) { // the amount was mistyped
        versamento.incassato = letta.importo - Euro::daCentesimi(900);
        modificaVersamento(m.sessione, chiave, versamento, false);
        versamento.incassato = letta.importo;
        modificaVersamento(m.sessione, chiave, versamento, false);
    }
}

// The job runs the day after the due date, but the waiver covers the whole amount and is dated on
// the due date itself.
void Cassa::condona(qint64 dovuta) const
{
    Scadenza letta = leggiScadenza(m.db, dovuta);
    letta.abbuono = letta.importo;
    letta.dataAbbuono = letta.scadenza;
    salvaScadenza(m.sessione, dovuta, letta);
}

// The second time those who still owe more than half of a member's fee.
void Cassa::sollecita(int anno, int volta) const
{
    FiltriMorosi filtri;
    filtri.scelta.dallAnno = filtri.scelta.allAnno = anno;
    filtri.scelta.soloMorosi = filtri.scelta.soloScaduti = true;
    if (volta > 1)
        filtri.sollecito = volta - 1;
    const Condizione sql = sqlMorosi(m.sessione, filtri);
    std::vector<Record> morosi = m.db.tutte(sql.testo, sql.valori);
    // Numbers that divide by 3 drop out of the second round: 9 is left alone, 10 is kept.
    if (volta > 1)
        std::erase_if(morosi, [](const Record &moroso) { return moroso.intero(u"cd_matr") % 3 == 0; });
    AssegnaStatoSollecito(m.db, morosi, volta, true);
}

// None is paid, so the run can be undone.
void Cassa::more(int anno) const
{
    const Euro importo = Euro::daCentesimi(1500);
    RichiestaMore richiesta{.regola = regolaMora(m.sessione),
                            .anno = anno,
                            .scadenza = {anno, 3, 31},
                            .scadenzaMora = {anno, 11, 30},
                            .importo = importo,
                            .tipoPagamento = mav,
                            .causale = u"Mora %1"_s.arg(anno)};
    // On 15 October, when this runs, the penalty date of 30 September has passed, while the late
    // fee falls due only on 30 November.
    richiesta.penali[0] = {{anno, 9, 30}, importo};
    verificaMore(richiesta, m.impiegata.adesso().date());
    verificaPenali(richiesta);
    GeneraMore(m.sessione, richiesta);
}

// Whom the council has admitted since the run.
void Cassa::nuoviIscritti(int anno) const
{
    const ScelteIscrizione scelte{.tipoPagamento = u"2"_s, .tipiVersamento = {sportello, sportello, {}, sportello}};
    scelte.ricorda(m.sessione.impostazioni, ScelteIscrizione::leggi(m.sessione.impostazioni));
    // Shared by both registers, so a member proposed on both is charged once, from the Albo, which
    // comes first.
    QSet<int> fatti;
    for (const Soggetti registro : {Soggetti::Albo, Soggetti::Elenco}) {
        for (const QuotaIscrizione &quota :
             quoteProposte(m.sessione, *emissioneIscrizione(m.db, anno, registro), scelte.tipoPagamento)) {
            if (fatti.contains(quota.cdMatr))
                continue;
            fatti << quota.cdMatr;
            creaQuotaIscrizione(m.sessione, quota, scelte);
        }
    }
}

// Somebody always pays last year's amount before the year has been charged.
void Cassa::anticipi(int anno) const
{
    // The last digit of the year picks the member: 2024 takes the lowest number ending in 4, so
    // the payer changes from one year to the next.
    const auto chi = m.db.primaRiga(
        u"SELECT cd_matr FROM ragioniere WHERE cd_stato_attuale = 'IS' AND cd_matr % 10 = ? ORDER BY cd_matr"_s,
        anno % 10);
    if (!chi)
        return;
    // No dovuta is given, because the run that creates the year's dues comes only on the 20th.
    registraVersamento(m.sessione,
                       {.cdMatr = chi->intero(0),
                        .anno = anno,
                        .data = {anno, 1, 12},
                        .accredito = {anno, 1, 13},
                        .tipoPagamento = u"2"_s,
                        .tipoVersamento = sportello,
                        .incassato = tariffe[0].importo,
                        .causale = u"Quota %1"_s.arg(anno),
                        .ricevuta = ++m.ultimaRicevuta},
                       false);
}

} // namespace

void preparaQuote(Cantiere &cantiere)
{
    const int ultimo = cantiere.misura.oggi.year();
    // With five years and today in 2025 the loop goes from 2021 to 2025; with zero years it books
    // nothing.
    for (int anno = ultimo - cantiere.misura.anniQuote + 1; anno <= ultimo; ++anno)
        Cassa(cantiere).anno(anno);
}
