/*
 * Loads the registration events of one member or of all and answers what holds on a given day.
 * tutte reads them with one query, metti gives each its dates, and a sort puts them in the order
 * in which they count. posizione, sospensioni, ultimo and periodi then go through that sorted
 * list; where no day is given, they use the one noted at loading. What they return may point into
 * m_eventi, so the Storia has to outlive it.
 */
#include "registers/common/status/history.h"

#include "core/setting_names.h"

namespace {

using Evento = Storia::Evento;

// The order of events that count from the same day. A cancellation that is a passage comes before
// the new registration, so he ends the day registered; any other comes after it, so he ends it
// cancelled.
int posto(const Evento &evento)
{
    return !evento.cancella() ? 1 : evento.passaggio() ? 0 : 2;
}

// data is the date to show, dal the day from which the event counts. A suspension decided on 1
// March with effect from 1 April has data 1 April; its dal is 1 March, or 1 April if perDecorrenza
// is set and conta isn't DaDelibera.
void metti(Evento &evento, QDate decorrenza, bool perDecorrenza, Storia::Conta conta)
{
    const bool conDecorrenza = decorrenza.isValid() && (evento.cancella() || evento.sospende());
    evento.data = conDecorrenza ? decorrenza : evento.giorno;
    evento.dal = conta == Storia::Conta::DaDelibera ? evento.giorno : evento.data;
    // An invalid date compares as the earliest, so without the test min would pick it.
    if (evento.sospende() && !perDecorrenza && evento.giorno.isValid())
        evento.dal = std::min(evento.dal, evento.giorno);
}

} // namespace

Storia Storia::di(const Sessione &sessione, int cdMatr)
{
    // The key must not be zero, which tutte takes for all members. An unknown key gives an empty
    // Storia.
    std::vector<Storia> sue = tutte(sessione, cdMatr);
    return sue.empty() ? Storia() : std::move(sue.front());
}

std::vector<Storia> Storia::tutte(const Sessione &sessione, int cdMatr, Conta conta)
{
    const Edizione &edizione = sessione.edizione;
    const bool soloIlSuo = edizione.codice == u"DORVALIS";
    const bool perDecorrenza = sessione.impostazioni(Impostazioni::SospensioniPerDataDecorrenza);
    // For one member the LEFT JOIN yields a row even if he has no events, so his record is still
    // read; for all, those without events are left out. "? = 0" lets both forms take the same
    // single parameter.
    const QString sql =
        u"SELECT r.cd_matr, COALESCE(r.nr_albo, 0), s.rowid, s.cd_evento = 'EL', "
        "COALESCE(s.nr_albo, r.nr_albo, 0), s.cd_tip_evento, s.cd_mot_evento, s.dt_evento, s.dt_dec_canc, "
        "s.dt_fine_sosp, s.nr_sospensione, "
        "COALESCE(IIF(s.cd_evento = 'EL', s.nr_elenco, NULL), s.nr_collegio), s.\"Set\", s.nr_sezione, "
        "r.nr_collegio, r.nr_elenco, r.dt_iscrizione, r.dt_iscrizione_elenco, r.\"Set\", r.nr_sezione, r.SetBis, "
        "r.nr_sezioneBis FROM ragioniere r %1 status_ragioniere s ON s.cd_matr = r.cd_matr "
        "AND s.cd_evento IN ('AL', 'EL') AND s.cd_tip_evento IN ('IS', 'CA') WHERE %2"_s.arg(
            cdMatr ? u"LEFT JOIN"_s : u"JOIN"_s, cdMatr ? u"r.cd_matr = ?"_s : u"? = 0 ORDER BY s.cd_matr"_s);
    const QDate oggi = sessione.dialogo.oggi(); // one day for all, also at midnight
    std::vector<Storia> storie;
    for (const Riga &riga : sessione.db.righe(sql, cdMatr)) {
        // A new key begins a new Storia, which is why the query for all members is sorted by key.
        if (const int chiave = riga.intero(0); storie.empty() || storie.back().m_cdMatr != chiave) {
            Storia &nuova = storie.emplace_back();
            nuova.m_cdMatr = chiave;
            nuova.m_oggi = oggi;
            nuova.m_nrAlbo = riga.intero(1);
            nuova.m_soloIlSuo = soloIlSuo;
            // The columns of ragioniere that make up the record begin at 14; leggiScheda counts on
            // from there.
            nuova.m_scheda = leggiScheda(riga, 14, edizione.numerazione == Numerazione::SezioneDoppia);
        }
        // A null rowid is the LEFT JOIN's row for a member without events.
        if (riga.nullo(2))
            continue;
        Evento &evento = storie.back().m_eventi.emplace_back();
        evento.riga = riga.lungo(2);
        evento.elencoSpeciale = riga.vero(3);
        evento.nrAlbo = riga.intero(4);
        evento.tipo = riga.testo(5);
        evento.motivo = riga.testo(6);
        evento.giorno = riga.data(7);
        evento.fine = riga.data(9);
        if (!riga.nullo(10))
            evento.sospensione = riga.intero(10);
        evento.numero = riga.intero(11);
        evento.sezione = riga.testo(12);
        evento.nrSezione = riga.intero(13);
        metti(evento, riga.data(8), perDecorrenza, conta);
    }
    for (Storia &storia : storie) {
        // posizione and periodi stop at the first event after their day, so they depend on this
        // order. The rowid settles what is still equal.
        std::ranges::sort(storia.m_eventi, {},
                          [](const Evento &evento) { return std::tuple(evento.dal, posto(evento), evento.riga); });
    }
    if (edizione.conLettera())
        leggiSezioni(sessione.db, storie, cdMatr);
    return storie;
}

Storia::Scheda Storia::leggiScheda(const Riga &riga, int prima, bool conSeconda)
{
    const auto sezione = [&](int colonna) {
        return Sezione{riga.testo(colonna).trimmed(), riga.intero(colonna + 1), {}};
    };
    Scheda scheda{{riga.intero(prima), riga.intero(prima + 1)}, {riga.data(prima + 2), riga.data(prima + 3)}, {}};
    // With double sections both entries are made, even if blank; otherwise there is one, or none
    // if letter and number are both null.
    if (conSeconda)
        scheda.sezioni = {sezione(prima + 4), sezione(prima + 6)};
    else if (!riga.nullo(prima + 4) || !riga.nullo(prima + 5))
        scheda.sezioni = {sezione(prima + 4)};
    return scheda;
}

// A sector begins its section.
void Storia::leggiSezioni(Database &db, std::vector<Storia> &storie, int cdMatr)
{
    const QString sql = u"SELECT cd_matr, trim(Sezione), MIN(DataIscr) AS dal FROM Settori_Rag WHERE "_s
                        + (cdMatr ? u"cd_matr = ?"_s : u"? = 0"_s) + u" GROUP BY 1, 2 ORDER BY 1, dal"_s;
    // Both sides are sorted by key, so one pass is enough: the iterator moves forward, and
    // sections of members who aren't in storie are skipped.
    auto sua = storie.begin();
    for (const Riga &riga : db.righe(sql, cdMatr)) {
        const int chiave = riga.intero(0);
        while (sua != storie.end() && sua->m_cdMatr < chiave)
            ++sua;
        if (sua != storie.end() && sua->m_cdMatr == chiave)
            sua->m_sezioni.push_back({riga.testo(1), 0, riga.data(2)});
    }
}

Storia::Posizione Storia::posizione(bool elencoSpeciale, Giorno quando, std::optional<int> nrAlbo) const
{
    const QDate giorno = quando.value_or(m_oggi);
    const Evento *ultimo = nullptr;
    const Evento *sullaSua = nullptr;
    for (const Evento &evento : m_eventi) {
        if (evento.dal > giorno)
            break;
        // Without a requested nrAlbo the event's own is compared with itself, so all registers
        // pass.
        if (evento.elencoSpeciale != elencoSpeciale || evento.nrAlbo != nrAlbo.value_or(evento.nrAlbo))
            continue;
        ultimo = &evento;
        if (evento.nrAlbo == m_nrAlbo)
            sullaSua = &evento;
    }
    // An event on his own register outweighs a later one on another. With m_soloIlSuo the others
    // don't count at all, and the result may be empty.
    if (!nrAlbo && (sullaSua || m_soloIlSuo))
        ultimo = sullaSua;
    if (!ultimo)
        return {};

    Posizione posizione{ultimo->tipo, ultimo->motivo, ultimo->data, ultimo};
    // After a suspension as the last event this is an invalid date, earlier than all others, so
    // the end of any suspension can count below.
    QDate dal = ultimo->sospende() ? QDate() : ultimo->dal;
    const Evento *sospeso = nullptr;
    for (const Sospensione &sospensione : sospensioni()) {
        const Evento &sua = *sospensione.evento;
        if (!sua.stessoRegistro(*ultimo) || sua.dal > giorno)
            continue;
        if (sospensione.inCorso(giorno)) {
            sospeso = &sua;
        } else if (!sospensione.interrotta(giorno) && sua.fine >= dal) {
            // He is back on the day after the end: suspended until 30 June with nothing since, he
            // is IS with motive RS from 1 July. Raising dal keeps a suspension that ended earlier
            // from replacing this one.
            dal = sua.fine.addDays(1);
            posizione = {u"IS"_s, u"RS"_s, dal, &sua};
        }
    }
    // A suspension still in course outweighs whatever else was found.
    return sospeso ? Posizione{u"SO"_s, u"SO"_s, sospeso->data, sospeso} : posizione;
}

// Replays the events and notes on each suspension what ended or replaced it. An event acts on
// suspensions of its own register that are in course on the day it counts from.
std::vector<Storia::Sospensione> Storia::sospensioni() const
{
    std::vector<Sospensione> tutte;
    for (const Evento &evento : m_eventi) {
        // These point into tutte, whose elements may move when it grows, so they are gathered anew
        // for each event and not used after the push_back.
        std::vector<Sospensione *> aperte;
        for (Sospensione &sospensione : tutte) {
            if (sospensione.evento->stessoRegistro(evento) && sospensione.inCorso(evento.dal))
                aperte.push_back(&sospensione);
        }
        const auto stessoNumero = [&](const Sospensione *aperta) {
            return aperta->evento->sospensione == evento.sospensione;
        };
        // A revocation names its suspension; one that names none of them ends them all.
        const bool una = evento.riprende() && std::ranges::any_of(aperte, stessoNumero);
        // With numbers 1 and 2 open, a revocation of 2 ends that one, while a revocation of 3, or
        // a cancellation, ends both. A new suspension replaces an open one of the same number and
        // leaves the others running.
        for (Sospensione *aperta : aperte) {
            if (!evento.sospende() && (!una || stessoNumero(aperta)))
                aperta->ripresa = evento.dal;
            else if (evento.sospende() && evento.sospensione && stessoNumero(aperta))
                aperta->sostituita = evento.dal;
        }
        if (evento.sospende())
            tutte.push_back({&evento});
    }
    return tutte;
}

const Storia::Evento *Storia::ultimo(const std::function<bool(const Evento &)> &quale, Giorno giorno) const
{
    // The list is sorted by dal, so the first match from the back is the latest.
    const auto trovato = std::ranges::find_if(m_eventi | std::views::reverse, [&](const Evento &evento) {
        return evento.dal <= giorno.value_or(m_oggi) && quale(evento);
    });
    return trovato == m_eventi.rend() ? nullptr : &*trovato;
}

// Joins registrations on several registers into one period, from the first entry until he is on
// none. On register 1 from 2000 to 2010 and on 2 from 2005 to 2015, he has one period, 2000 to
// 2015. Suspensions don't interrupt it.
std::vector<Storia::Periodo> Storia::periodi(bool elencoSpeciale, Giorno giorno) const
{
    std::vector<Periodo> periodi;
    std::set<int> registri; // those that he is on
    for (const Evento &evento : m_eventi) {
        if (evento.dal > giorno.value_or(m_oggi))
            break;
        if (evento.elencoSpeciale != elencoSpeciale || evento.sospende() || evento.riprende())
            continue;
        if (evento.cancella()) {
            // erase gives 0 for a cancellation without a registration before it, so back() isn't
            // reached while there is no period.
            if (registri.erase(evento.nrAlbo) > 0 && registri.empty())
                periodi.back().al = evento.data;
        } else {
            if (registri.empty())
                periodi.push_back({evento.data, {}});
            registri.insert(evento.nrAlbo);
        }
    }
    return periodi;
}

bool Storia::ultimoElenco(Giorno giorno) const
{
    const auto fino = [&](bool elencoSpeciale) {
        const std::vector<Periodo> suoi = periodi(elencoSpeciale, giorno);
        // An open period counts as ending in the far future, and no period as an invalid date,
        // earlier than all. The special list must end strictly later, so two open ones, or none at
        // all, give false.
        return suoi.empty() ? QDate() : suoi.back().al.isValid() ? suoi.back().al : QDate(9999, 12, 31);
    };
    return fino(true) > fino(false);
}
