/*
 * Holds the program to the same notebook for trainees, their supervisors, groups and companies,
 * and the protocol, and then looks for rows that point to nobody and for windows that complain.
 * Expected values come from the notebook in m_ufficio, found values from SQL or the program's
 * modules, and differences go to guasto. Some checks need no expected value: they compare two
 * places in the database, or the same dates before and after a recalculation. That recalculation
 * acts on the database itself, and the window check works only in December.
 */
#include "checks.h"

#include "protocol/service/parties.h"
#include "registers/common/people/person_key.h"
#include "registers/practices/partners.h"
#include "registers/trainees/dates/end_date.h"
#include "registers/trainees/dates/report_due.h"
#include "registers/trainees/search/search.h"
#include "support/driver.h"

namespace Anni {

// Checks each trainee's record against the notebook, then each state's search result against the
// keys gathered on the way.
void Controlli::praticanti()
{
    std::map<QString, std::set<int>> perStato;
    for (const Persona *persona :
         m_ufficio.taccuino.tutte([](const Persona &una) { return una.praticante() && !una.corso.isEmpty(); })) {
        // Noted before the record is looked up, so a trainee whose record is gone is still
        // expected in the search and shows up there as well.
        perStato[persona->corso].insert(persona->chiave);
        const auto riga = m_db.primaRiga(u"SELECT * FROM praticante WHERE cd_matr = ?"_s, persona->chiave);
        if (!riga) {
            guasto(u"trainee-gone"_s, persona->sigla, u"non ha la scheda"_s);
            continue;
        }
        if (riga->testo(u"cd_stato_corr") != persona->corso)
            guasto(u"trainee-state"_s, persona->sigla,
                   u"%1, per il programma %2"_s.arg(persona->corso, riga->testo(u"cd_stato_corr")));
        // The current state is stored a second time in its own table, and the two copies can drift
        // apart, so each is compared with the notebook.
        const QString attuale =
            m_db.valore(u"SELECT cd_tip_evento FROM stato_attuale_prat WHERE cd_matr = ?"_s, persona->chiave)
                .toString();
        if (attuale != persona->corso)
            guasto(u"trainee-current-state"_s, persona->sigla,
                   u"%1, per il programma %2"_s.arg(persona->corso, attuale));
        if (riga->vero(u"fl_esito_esame") != persona->promosso)
            guasto(u"trainee-exam"_s, persona->sigla, u"l'esame non è quello che era"_s);
    }
    for (const QString &stato : {u"IS"_s, u"IN"_s, u"PD"_s, u"FP"_s, u"CA"_s}) {
        std::vector<int> trovati;
        for (const auto &una : Praticanti::Ricerca{.stato = stato}.esegui(m_db))
            trovati.push_back(una.cdMatr);
        // The expected keys come out of a set in ascending order, so the found ones must be sorted
        // before the vectors can be compared. A key found twice still makes them differ.
        std::ranges::sort(trovati);
        // Asking for a state that nobody is in creates an empty set, and the search must then find
        // nothing.
        const std::vector<int> attesi(perStato[stato].begin(), perStato[stato].end());
        if (trovati != attesi)
            guasto(u"trainee-search"_s, {},
                   u"%1 nello stato %2, trovati %3"_s.arg(attesi.size()).arg(stato).arg(trovati.size()));
    }
}

// What a trainee's record says of the member who supervises him is what the member's own says.
void Controlli::professionisti()
{
    // Puts surname, name, number and section into one text on each side and compares the texts.
    // Only supervisors of class C are joined to ragioniere. The CASE keeps the second text null
    // when no member is found, because printf would turn null columns into blanks and a zero; that
    // null separates a lost supervisor from a different one. Trainees without a supervisor's
    // number are left out.
    for (const Record &riga :
         m_db.tutte(u"SELECT p.cd_matr, printf('%s %s %d %s', ds_cognome_prof, ds_nome_prof, cd_nr_collegio, "
                    "sezione_prof), CASE WHEN r.cd_matr THEN printf('%s %s %d %s', r.ds_cognome, r.ds_nome, "
                    "r.nr_collegio, r.\"Set\") END FROM praticante p "
                    "LEFT JOIN ragioniere r ON p.cd_classe_prof = 'C' AND r.cd_matr = p.cd_matr_prof "
                    "WHERE p.cd_nr_collegio > 0"_s))
        if (riga.testo(1) != riga.testo(2))
            guasto(riga.nullo(2) ? u"supervisor-lost"_s : u"supervisor-other"_s, sigla(riga.intero(0), u"P"_s),
                   u"fa pratica da %1, la sua scheda porta a %2"_s.arg(riga.testo(1),
                                                                       riga.nullo(2) ? u"nessuno"_s : riga.testo(2)));
}

// Computing all dates of the traineeships anew changes none.
void Controlli::datePraticanti()
{
    // Joins both dates into one text per trainee, so a change in either is seen.
    const auto date = [&] {
        std::map<int, QString> tutti;
        for (const Record &riga :
             m_db.tutte(u"SELECT cd_matr, dt_fine_pratica, dt_scadenza_relazione FROM praticante"_s))
            tutti[riga.intero(0)] = riga.testo(1) + u' ' + riga.testo(2);
        return tutti;
    };
    const auto prima = date();
    // Both calculations must come after the first reading and before the second. The recalculated
    // dates stay in the table.
    Tirocinio::CalcolaFinePratica(m_ufficio.sessione);
    Tirocinio::CalcolaScadenzaRelazione(m_ufficio.sessione);
    for (const auto &[chiave, adesso] : date()) {
        const Persona *chi = m_ufficio.taccuino.trova(sigla(chiave, u"P"_s));
        // Trainees whom the notebook does not know are passed over. The lookup with at() relies on
        // the recalculation adding no trainees, since it throws for a key missing from the first
        // reading.
        if (prima.at(chiave) != adesso && chi)
            guasto(u"trainee-dates"_s, chi->sigla,
                   u"fine e prossima relazione erano [%1], ricalcolate [%2]"_s.arg(prima.at(chiave), adesso));
    }
}

void Controlli::gruppi()
{
    for (const Persona *gruppo :
         m_ufficio.taccuino.tutte([](const Persona &una) { return una.classe() == u"A" || una.classe() == u"G"; })) {
        const bool eventoStp = gruppo->classe() == u"A";
        // The members of a class A group are those of the given day, asked of the module; for
        // class G the rows of componenti are counted with no regard to dates.
        const int trovati =
            eventoStp ? int(Soci::di(m_ufficio.sessione.db, gruppo->chiave, m_giorno).size())
                      : m_db.valore(u"SELECT COUNT(*) FROM componenti WHERE cd_gruppo = ?"_s, gruppo->chiave).toInt();
        if (trovati != gruppo->componenti.size())
            guasto(u"group-members"_s, gruppo->sigla,
                   u"ha %1 componenti, per il programma %2"_s.arg(gruppo->componenti.size()).arg(trovati));
        // Only class A has a state recorded in associati, so the other groups stop at the count.
        if (eventoStp
            && m_db.valore(u"SELECT cd_stato_attuale FROM associati WHERE cd_gruppo = ?"_s, gruppo->chiave).toString()
                   != gruppo->corso)
            guasto(u"company-state"_s, gruppo->sigla, u"è "_s + gruppo->corso);
    }
}

// An entry still leads to the person it was written for, whatever became of his key and name.
void Controlli::scritti()
{
    for (const Scritto &scritto : m_ufficio.taccuino.scritti) {
        const Persona *chi = m_ufficio.taccuino.trova(scritto.chi);
        const auto controparte =
            Protocollo::LeggiMittDestDaProtocollo(m_ufficio.sessione, {scritto.anno, 0, scritto.numero, scritto.tipo});
        // The surname has to be contained in the party's name, not equal to it, as the name may
        // hold more than that. A letter whose person is no longer found in the notebook is
        // skipped.
        if (chi && !controparte.denominazione.contains(chi->cognome))
            guasto(u"letter-party"_s, scritto.chi,
                   u"la lettera %1 è di %2, non di %3"_s.arg(scritto.sigla, controparte.denominazione, chi->cognome));
    }
}

// Numbers without gaps, in the order of the days; each closed day in one daily register.
void Controlli::protocollo()
{
    std::map<std::pair<int, QString>, int> attesi;
    // Being a copy, it can be sorted without disturbing the notebook's own order.
    std::vector<Scritto> scritti = m_ufficio.taccuino.scritti; // another desk may have been quicker to note its own
    std::ranges::sort(scritti, {}, [](const Scritto &uno) { return std::pair(uno.anno, uno.numero); });
    for (const Scritto &scritto : scritti) {
        // Internal letters have their own sequence, while all other types share one; both start
        // again each year.
        const QString sequenza = scritto.tipo == u"INT" ? u"INT"_s : u"IN-OUT"_s;
        // A new sequence starts from 0 and is raised before comparing, so its first letter must be
        // number 1. With 1, 2, 4, 5 the third is compared with 3 and the fourth with 4, so after
        // one gap the letters that follow are reported as well.
        if (scritto.numero != ++attesi[{scritto.anno, sequenza}])
            guasto(u"protocol-number"_s, {}, u"la lettera %1 ha il numero %2"_s.arg(scritto.sigla).arg(scritto.numero));
    }
    // The comparison of days is worth 1 or 0 and serves as the expected number of registers: 1 for
    // an entry dated from the first to the last daily register, 0 outside that span. The left join
    // keeps entries that are in no register, with a count of 0. Before the first daily register
    // exists the limits are null and nothing is reported.
    for (const Record &riga :
         m_db.tutte(u"SELECT r.anno, r.id_prot, COUNT(g.id_rgp) FROM prot_registrazione r LEFT JOIN "
                    "prot_rgp_reg g USING (anno, mese, id_prot, tipo) GROUP BY 1, 2 HAVING COUNT(g.id_rgp) "
                    "<> (r.dt_protocollo <= (SELECT MAX(dt_protocollo) FROM prot_rgp) AND r.dt_protocollo "
                    ">= (SELECT MIN(dt_protocollo) FROM prot_rgp))"_s))
        guasto(u"daily-register"_s, {},
               u"la voce %1/%2 è in %3 registri giornalieri"_s.arg(riga.testo(1), riga.testo(0), riga.testo(2)));
}

// No row names somebody who isn't there.
void Controlli::orfani()
{
    for (const auto &[classe, tabella, colonna] :
         {std::tuple(u"C"_s, u"ragioniere"_s, u"cd_matr"_s), std::tuple(u"P"_s, u"praticante"_s, u"cd_matr"_s)}) {
        for (const ChiavePersona::Colonna &una : ChiavePersona::colonne(classe)) {
            // The table that defines the key cannot be orphaned from itself, and a listed table
            // may not exist in this database.
            if (una.tabella.compare(tabella, Qt::CaseInsensitive) == 0 || !m_db.esisteTabella(una.tabella))
                continue;
            const QString nome = identificatore(una.colonna);
            // A null or zero key names nobody and is not an orphan. The column's own condition
            // stands in brackets so that an OR inside it cannot undo the tests before it.
            const int persi =
                m_db.valore(u"SELECT COUNT(*) FROM "_s + identificatore(una.tabella) + u" WHERE COALESCE("_s + nome
                            + u", 0) <> 0 AND "_s + nome + u" NOT IN (SELECT "_s + colonna + u" FROM "_s + tabella
                            + u')' + (una.condizione.isEmpty() ? QString() : u" AND ("_s + una.condizione + u')'))
                    .toInt();
            if (persi)
                guasto(u"orphan-"_s + una.tabella, {},
                       u"%1 righe di %2 sono di chi non c'è"_s.arg(persi).arg(una.tabella));
        }
    }
}

// At the year's end everybody's record and statement open without a complaint, and the search window lists as many.
void Controlli::finestre()
{
    if (m_giorno.month() != 12)
        return;
    // Opens one window and reports whatever the secretary was told meanwhile. Earlier messages are
    // cleared first, or they would be blamed on this window. The optional function works on the
    // open window before the messages are read, so complaints caused by its clicks count too. A
    // window that fails to open with a message gives two reports.
    const auto apri = [&](const QString &finestra, const Passaggio &con, const QString &chi,
                          const std::function<void(Pilota &)> &guarda = {}) {
        m_ufficio.segretaria.detto.clear();
        Pilota aperta(m_ufficio.sessione, finestra, con, Pilota::ChiudeLeAltre);
        if (!aperta.aperta())
            guasto(u"window-closed"_s, chi,
                   finestra + u" non si apre: "_s + m_ufficio.segretaria.detto.join(u" // "_s));
        else if (guarda)
            guarda(aperta);
        if (!m_ufficio.segretaria.detto.isEmpty())
            guasto(u"window-says"_s, chi, finestra + u": "_s + m_ufficio.segretaria.detto.join(u" // "_s).left(200));
    };
    for (const Persona *persona : m_ufficio.taccuino.tutte(
             [](const Persona &una) { return una.chiave > 0 && (una.iscritto() || una.praticante()); })) {
        apri(persona->iscritto() ? u"frm01"_s : u"frm12"_s,
             {.operazione = u"I"_s, .classe = persona->classe(), .cdMatr = persona->chiave}, persona->sigla);
        // The statement is opened only for those who have dues in the notebook.
        if (!persona->dovute.empty())
            apri(u"frmQuoteEC"_s, {.classe = persona->classe(), .cdMatr = persona->chiave}, persona->sigla);
    }
    apri(u"frmRicAlbo"_s, {}, {}, [&](Pilota &ricerca) {
        const int attesi =
            int(m_ufficio.taccuino
                    .tutte([&](const Persona &una) { return una.iscritto() && una.stato(false, m_giorno) == u"IS"; })
                    .size());
        if (attesi == 0)
            return; // it would say so
        // The option must be chosen before the search is started, since only the active are
        // expected.
        ricerca.premi(u"optZ0"); // some editions propose the suspended as well
        ricerca.premi(u"cmdRicerca");
        // With a second register the rows are not counted, but the search has still run and its
        // messages are still checked.
        if (!m_ufficio.usa(u"second") && ricerca.righe(u"dbgElenco") != attesi) // it proposes the first register alone
            guasto(u"window-search"_s, {},
                   u"%1 iscritti, la finestra ne elenca %2"_s.arg(attesi).arg(ricerca.righe(u"dbgElenco")));
    });
}

} // namespace Anni
