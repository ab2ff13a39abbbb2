/*
 * Works out what each person owes for the year and returns the dues together with the cases that
 * need the user's attention. One Tariffa is built per run: it narrows the set's criteria, settles
 * the model and loads the rows once, and then addebita() is called for each person and appends to
 * a Calcolo. Missing data is thrown as an exception and caught for each person, so a run over
 * everybody can report all gaps together. The dues are only returned; writing them is left to the
 * caller.
 */
#include "fees/generation/yearly/rates.h"

#include "fees/generation/parameters/detail_rows.h"
#include "fees/generation/yearly/age_bands.h"
#include "fees/generation/yearly/payers.h"
#include "platform/values/format.h"
#include "platform/values/refusal.h"

namespace Quote {

namespace {

// Trainees and companies know fewer criteria than members. A trainee's set without a date is a single fee.
Criteri applicabili(const ParametriQuota &parametri)
{
    const Criteri &criteri = parametri.criteri;
    // Whichever registration date the set names becomes the plain one, because the readers for
    // trainees and companies fill in no first registration or seniority date.
    const DataIscrizione iscrizione = criteri.perIscrizione() ? DataIscrizione::Iscrizione : DataIscrizione::Nessuna;
    if (parametri.ambito.soggetti == Soggetti::Societa)
        return {.quotaUnica = criteri.quotaUnica, .iscrizione = iscrizione};
    if (parametri.ambito.soggetti != Soggetti::Praticanti)
        return criteri;
    // The court is the only key known for a trainee; a set split in another way is used without
    // its key.
    const bool perTribunale = criteri.suddivisione == Suddivisione::Tribunale;
    return {.quotaUnica = criteri.quotaUnica || !criteri.perData(),
            .suddivisione = perTribunale ? Suddivisione::Tribunale : Suddivisione::Nessuna,
            .nascita = criteri.nascita,
            .iscrizione = iscrizione};
}

// He lacks what his fee depends on.
struct Incompleto : Rifiuto
{
    Incompleto(const QString &testo, const Contribuente &lui, const QString &cosa)
        : Rifiuto(testo), chi(u"%1 (%2)"_s.arg(lui.nome, lui.numero)), cosa(cosa)
    {
    }

    // The line shown for him when several people are listed together.
    QString chi;
    // esigiCompleti() groups by this text, so the same gap must always be worded identically.
    QString cosa;
};

// Shared by two checks, so that a birth date missing in either ends up under one heading.
const QString senzaNascita = u"Manca la data di nascita!"_s;

// Keeps references to the edition and the emission, so it must not outlive them. Charging a person
// changes nothing in it, and the order of people does not affect the amounts.
class Tariffa
{
public:
    Tariffa(const Sessione &sessione, const Emissione &emissione);
    void addebita(const Contribuente &chi, Calcolo &calcolo) const;

private:
    bool nazionaleAgevolata(const Contribuente &chi) const;
    Euro perNuoviIscritti(const Contribuente &chi) const;
    std::optional<Euro> perAbilitazione(const Contribuente &chi) const;
    const RigaParametri *rigaDi(const Contribuente &chi) const;

    QDate nascita(const Contribuente &chi) const;
    QDate iscrizione(const Contribuente &chi, QDate preferita = {}) const;
    [[noreturn]] void manca(const Contribuente &chi, const QString &cosa) const;
    QString scoperto(const Contribuente &chi) const;

    const Edizione &m_edizione;
    const Emissione &m_emissione;
    const Soggetti m_soggetti;
    const bool m_perEta;
    // A copy whose criteria are narrowed by applicabili(). The calculations must read this one and
    // not the parameters inside m_emissione.
    ParametriQuota m_parametri;
    Modello m_modello;
    std::vector<RigaParametri> m_righe;
    Dovuta m_comune; // what all dues of the run share
};

Tariffa::Tariffa(const Sessione &sessione, const Emissione &emissione)
    : m_edizione(sessione.edizione),
      m_emissione(emissione),
      m_soggetti(emissione.parametri.ambito.soggetti),
      m_perEta(perFasceDiEta(sessione, m_soggetti)),
      m_parametri(emissione.parametri)
{
    // Has to come before modello(), which would otherwise choose a model from criteria that do not
    // apply to these subjects.
    m_parametri.criteri = applicabili(emissione.parametri);
    m_modello = m_parametri.criteri.modello();
    // Trainees and companies know two models only: whatever is not a single fee is looked up in
    // the rows.
    if (!iscritti(m_soggetti) && m_modello != Modello::QuotaUnica)
        m_modello = Modello::Suddivisa;
    if (m_modello == Modello::Suddivisa)
        m_righe = leggiRighe(sessione.db, m_parametri);
    // Copied into each new due; addebita() then fills in what differs from person to person.
    m_comune = {.classe = classe(m_soggetti),
                .anno = m_parametri.ambito.anno,
                .tipo = m_parametri.tipo,
                .creazione = sessione.dialogo.oggi(),
                .tipoPagamento = emissione.tipoPagamento,
                .tipoVersamento = emissione.tipoVersamento,
                .agevolata = m_modello == Modello::NuoviIscritti,
                .causale = emissione.causale};
}

// Adds at most one due. When netta stays empty there is none, either because a note was left in
// calcolo or because perAbilitazione() exempts him.
void Tariffa::addebita(const Contribuente &chi, Calcolo &calcolo) const
{
    const bool agevolata = nazionaleAgevolata(chi);
    Euro nazionale = agevolata ? m_emissione.nazionaleAgevolata.importo : m_emissione.nazionale;
    std::optional<Euro> netta;
    switch (m_modello) {
    case Modello::QuotaUnica:
        // A reduced fee of zero is normally still charged if something else is owed: with a
        // contribution of 10 the due is 10. With contribution and national share at zero too he is
        // only noted, and in one edition he is noted in either case.
        if (chi.quotaRidotta && m_parametri.ridotta == Euro()
            && (m_edizione.e({u"TESSAVORNE"}) || m_emissione.contributo + nazionale == Euro()))
            calcolo.ridotteSenzaImporto << u"%1 (%2)"_s.arg(chi.nome, chi.numero);
        else
            netta = chi.quotaRidotta ? m_parametri.ridotta : m_parametri.importo;
        break;
    case Modello::NuoviIscritti:
        netta = m_perEta ? quotaPerEta(m_parametri, nascita(chi)) : perNuoviIscritti(chi);
        break;
    case Modello::Abilitazione: netta = perAbilitazione(chi); break;
    case Modello::Suddivisa:
        // With a split by category the row brings its own national share, which replaces the one
        // chosen at the top.
        if (const RigaParametri *riga = rigaDi(chi)) {
            netta = riga->importo;
            if (m_parametri.criteri.suddivisione == Suddivisione::Categoria)
                nazionale = riga->nazionale;
        } else {
            calcolo.scoperti << scoperto(chi);
        }
        break;
    }
    if (!netta)
        return;
    Dovuta &dovuta = calcolo.annuali.emplace_back(m_comune);
    dovuta.cdMatr = chi.cdMatr;
    // With a fee of 200, a contribution of 10 and a national share of 50, a member and a company
    // owe 260 and a trainee 210. Only the member's due also records the 50 separately.
    dovuta.importo = *netta + m_emissione.contributo + (m_soggetti == Soggetti::Praticanti ? Euro() : nazionale);
    dovuta.quotaNazionale = iscritti(m_soggetti) ? nazionale : Euro();
    dovuta.nazionaleAgevolata = agevolata;
    dovuta.codiceContribuente = chi.codiceContribuente;
    // His own kind of payment wins over the run's. For this reason a run not paid by roll may
    // still contain dues that are.
    if (!chi.tipoPagamento.isEmpty())
        dovuta.tipoPagamento = chi.tipoPagamento;
}

bool Tariffa::nazionaleAgevolata(const Contribuente &chi) const
{
    const Agevolazione &agevolazione = m_emissione.nazionaleAgevolata;
    if (!iscritti(m_soggetti) || agevolazione.importo <= Euro())
        return false;
    // Without a birth date the age condition cannot be decided, so he is reported even if his
    // registration year might have earned him the reduction.
    if (agevolazione.nascita.isValid() && !chi.nascita.isValid())
        throw Incompleto(
            u"Manca la data di nascita di: %1 %2 (%3)!"_s.arg(m_edizione.professione, chi.nome, chi.numero), chi,
            senzaNascita);
    // The limit itself is outside: with 1990-01-01, somebody born on that day does not qualify by
    // age and somebody born a day later does.
    if (agevolazione.nascita.isValid() && chi.nascita > agevolazione.nascita)
        return true;
    // Both years must be set before the registration date is asked for, so a member is not
    // reported for a date that nobody needs. First registration is preferred, with the current one
    // as a fallback.
    return agevolazione.dal > 0 && agevolazione.al > 0
           && agevolazione.comprende(iscrizione(chi, chi.primaIscrizione).year());
}

Euro Tariffa::perNuoviIscritti(const Contribuente &chi) const
{
    const Agevolazione &nuovi = m_parametri.nuovi;
    const Agevolazione &senior = m_parametri.senior;
    const DataIscrizione quale = m_parametri.criteri.iscrizione;
    // An invalid date here makes iscrizione() fall back on the current registration.
    const QDate preferita = quale == DataIscrizione::Prima       ? chi.primaIscrizione
                            : quale == DataIscrizione::Anzianita ? chi.anzianita
                                                                 : QDate();
    const int anno = iscrizione(chi, preferita).year();
    // Seniors are tested first and win over the reduction for new members. The birth date is
    // demanded only if the year has not already decided; the limit is included, so with 1955-12-31
    // somebody born that day is a senior.
    if (senior.comprende(anno) || (senior.nascita.isValid() && nascita(chi) <= senior.nascita))
        return senior.importo;
    const bool giovane = nuovi.nascita.isValid() && nascita(chi) >= nuovi.nascita;
    const bool entrambe = nuovi.dal > 0 && nuovi.nascita.isValid();
    // With both limits set, both must hold; otherwise one is enough. With years 2023 to 2025 and
    // births from 1990-01-01, a member born in 1992 and registered in 2020 pays the full fee, but
    // would pay the reduced one if no years were set.
    const bool nuovo = entrambe ? giovane && nuovi.comprende(anno) : giovane || nuovi.comprende(anno);
    return nuovo ? nuovi.importo : m_parametri.importo;
}

std::optional<Euro> Tariffa::perAbilitazione(const Contribuente &chi) const
{
    const RegoleAbilitazione &regole = m_parametri.abilitazione;
    // With a limit of 10 years, in 2025 a degree of 2014 gives 2025 - 2014 - 1 = 10 and no due,
    // while one of 2015 gives 9 and is charged. A zero limit or an unknown degree year skips the
    // test.
    if (regole.anniLaurea != 0 && chi.annoLaurea != 0 && m_comune.anno - chi.annoLaurea - 1 >= regole.anniLaurea)
        return std::nullopt;
    const int anno = iscrizione(chi).year();
    // With entroAnni at 2, registered in 2024 and qualified in 2022 is a difference of 2 and gives
    // the reduced fee; qualified in 2021 gives the full one. An unknown qualification year also
    // means the full fee.
    const bool nuovo =
        anno >= regole.iscrittiDal && chi.annoAbilitazione != 0 && anno - chi.annoAbilitazione <= regole.entroAnni;
    return (nuovo ? m_parametri.ridotta : m_parametri.importo) + (chi.perPosta ? regole.maggiorazionePosta : Euro());
}

// The pointer leads into m_righe and is valid as long as this object. Null means that no row
// covers him, which is different from missing data, for which it throws.
const RigaParametri *Tariffa::rigaDi(const Contribuente &chi) const
{
    // The court has no text here because its key is never empty: a missing one is read as 0.
    static const QMap<Suddivisione, QString> mancanti{
        {Suddivisione::Sezione, u"Manca la sezione!"_s},
        {Suddivisione::Categoria, u"Manca la categoria anagrafica!\n"
                                  "Va inserita nella scheda: \"Altri dati\", \"Dati della professione\"."_s},
        {Suddivisione::StatoCassa, u"Manca lo stato di iscrizione alla cassa di previdenza!\n"
                                   "Va scelto nella scheda, anche se vi si legge già \"Non iscritto\"."_s}};
    const Criteri &criteri = m_parametri.criteri;
    if (criteri.perChiave() && chi.valoreChiave.isEmpty())
        manca(chi, mancanti[criteri.suddivisione]);
    // A date left invalid means that the criterion is not in use, and the search below then
    // accepts any row for it.
    const QDate nato = criteri.nascita ? nascita(chi) : QDate();
    QDate iscritto = criteri.perIscrizione() ? iscrizione(chi) : QDate();
    if (criteri.iscrizione == DataIscrizione::Prima)
        iscritto = iscrizione(chi, chi.primaIscrizione);
    // Unlike first registration, seniority has no fallback: without that date he is reported.
    if (criteri.iscrizione == DataIscrizione::Anzianita && !(iscritto = chi.anzianita).isValid())
        manca(chi, u"Manca la data di anzianità!"_s);

    // The first matching row wins, so the order of the rows counts if their ranges overlap. Both
    // ends are included: a row up to 1999-12-31 still covers that day.
    const auto trovata = std::ranges::find_if(m_righe, [&](const RigaParametri &riga) {
        const auto comprende = [&](QDate giorno) {
            return !giorno.isValid() || (giorno >= riga.dal && giorno <= riga.al);
        };
        return (!criteri.perChiave() || riga.valore == chi.valoreChiave) && comprende(nato) && comprende(iscritto);
    });
    return trovata == m_righe.end() ? nullptr : &*trovata;
}

QDate Tariffa::nascita(const Contribuente &chi) const
{
    if (!chi.nascita.isValid())
        manca(chi, senzaNascita);
    return chi.nascita;
}

// Returns a valid date or throws, so callers may take its year without checking.
QDate Tariffa::iscrizione(const Contribuente &chi, QDate preferita) const
{
    if (preferita.isValid())
        return preferita;
    if (!chi.iscrizione.isValid())
        manca(chi, u"Manca la data di iscrizione!"_s);
    return chi.iscrizione;
}

// Always throws. The message is complete for one person, while the short text is passed along for
// the grouped list.
void Tariffa::manca(const Contribuente &chi, const QString &cosa) const
{
    const QString di = m_soggetti == Soggetti::Societa ? u" della STP"_s : m_edizione.del() + m_edizione.professione;
    throw Incompleto(u"I parametri per il calcolo delle quote%1 %2 (%3) non sono corretti!\n%4"_s.arg(di, chi.nome,
                                                                                                      chi.numero, cosa),
                     chi, cosa);
}

QString Tariffa::scoperto(const Contribuente &chi) const
{
    const QString frase = u"I parametri per il calcolo delle quote%1\ncon data iscrizione %2 non comprendono %3!"_s;
    const QString giorno = testoData(chi.iscrizione);
    if (m_soggetti == Soggetti::Societa)
        return frase.arg(u" per la STP %1 (%2)"_s.arg(chi.nome, chi.numero), giorno, u"questa STP"_s);
    // A trainee is named without his number; members and companies are shown with it.
    const QString numero = iscritti(m_soggetti) ? u" (%1)"_s.arg(chi.numero) : QString();
    return frase.arg(m_edizione.del() + m_edizione.professione + u' ' + chi.nome + numero, giorno,
                     u"questo iscritto"_s);
}

// All at once: an office that begins with a criterion has to enter it for everybody.
void esigiCompleti(const std::vector<Incompleto> &incompleti)
{
    // One person alone keeps his full message, thrown as it is.
    if (incompleti.size() == 1)
        throw incompleti.front();
    QMap<QString, QStringList> chi;
    // addebita() stops at the first gap it meets, so each person appears once and may come back
    // with another gap on the next attempt. Three without a birth date and one without a section
    // give two blocks, with counts 3 and 1.
    for (const Incompleto &suo : incompleti)
        chi[suo.cosa] << suo.chi;
    QString testo;
    for (auto [cosa, nomi] : chi.asKeyValueRange()) {
        nomi.sort();
        testo += u"%1\nNominativi: %2\n\n%3\n\n"_s.arg(cosa, QString::number(nomi.size()), nomi.join(u'\n'));
    }
    // With nobody incomplete the text is empty and the run goes on.
    if (!testo.isEmpty())
        throw Incompleti(testo.trimmed());
}

} // namespace

QString Calcolo::tipoARuolo(Database &db) const
{
    const QSet<QString> tipi = tipiARuolo(db);
    // Takes the first due paid by roll, in the order of the list, and gives an empty text when
    // there is none. It reads the dues as they stand, so exclusions must be made before the call.
    const auto prima =
        std::ranges::find_if(annuali, [&](const Dovuta &dovuta) { return tipi.contains(dovuta.tipoPagamento); });
    return prima == annuali.end() ? QString() : prima->tipoPagamento;
}

QSet<int> giaAddebitati(Database &db, int anno)
{
    QSet<int> chiavi;
    // A due counts if its type is P, or if it has no type and its description marks it as a
    // registration fee. The brackets keep the OR from escaping the conditions on year and class.
    for (const Riga &riga :
         db.righe(u"SELECT cd_matr FROM quote_dovute WHERE cd_tip_collegio = 'C' AND cd_ann_comp = ? "
                  "AND NOT fl_m AND (tipo = 'P' OR COALESCE(tipo, '') = '' AND Causale LIKE 'Quota iscrizione%')"_s,
                  QString::number(anno)))
        chiavi.insert(riga.intero(0));
    return chiavi;
}

Calcolo calcolaQuote(const Sessione &sessione, const Emissione &emissione)
{
    const Tariffa tariffa(sessione, emissione);
    const std::vector<Contribuente> contribuenti = leggiContribuenti(sessione, emissione);
    Calcolo calcolo;
    calcolo.annuali.reserve(contribuenti.size());
    std::vector<Incompleto> incompleti;
    for (const Contribuente &chi : contribuenti) {
        // Only the reader for trainees fills in this date, so others are never excluded here. The
        // limit is included: with 2025-01-31, training that ended on that day is left out.
        if (chi.finePratica.isValid() && emissione.finePratica.isValid() && chi.finePratica <= emissione.finePratica)
            calcolo.esclusi << chi.nome + u" - Pratica terminata il "_s + testoData(chi.finePratica);
        else
            try {
                // Only missing data is collected; any other refusal leaves the loop and ends the
                // calculation.
                tariffa.addebita(chi, calcolo);
            } catch (const Incompleto &suo) {
                incompleti.push_back(suo);
            }
    }
    // Throws if anybody was incomplete, so a single gap withholds the whole result instead of
    // returning a partial run.
    esigiCompleti(incompleti);
    // Gets everybody who was read, including trainees excluded above, so that these are not also
    // listed as suspended.
    calcolo.sospesi = sospesiEsclusi(sessione, emissione, contribuenti);
    return calcolo;
}

// For chosen members, where one person's gap must not stop the others: any refusal becomes a text
// in scoperti and the loop goes on. The lists of excluded and suspended people stay empty.
Calcolo calcolaQuote(const Sessione &sessione, const Emissione &emissione, const QSet<int> &iscritti)
{
    const Tariffa tariffa(sessione, emissione);
    Calcolo calcolo;
    for (const Contribuente &chi : leggiIscritti(sessione, emissione, iscritti)) {
        try {
            tariffa.addebita(chi, calcolo);
        } catch (const Rifiuto &manca) {
            calcolo.scoperti << manca.testo;
        }
    }
    return calcolo;
}

} // namespace Quote
