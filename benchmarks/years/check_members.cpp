/*
 * Compares what the program stores, lists and prints about members with a notebook of expected
 * facts, as of the day m_giorno. Each check walks the notebook's people, works out the value that
 * should hold, reads the program's own answer from the database or from one of its modules, and
 * hands each difference to guasto with a short code, the person's sigla and a text. The checks
 * share the database, the office and the day. Most of them read only, but the print check refills
 * a temporary table and the rebuild check runs a rebuild on the live tables.
 */
#include "checks.h"

#include "differences.h"
#include "prints/data/status_at_date.h"
#include "prints/lists/changes.h"
#include "prints/lists/statistics.h"
#include "registers/certificates/certificates.h"
#include "registers/common/people/mailing_address.h"
#include "registers/common/status/discipline.h"
#include "registers/common/status/status_engine.h"
#include "registers/common/status/status_seniority.h"
#include "registers/members/search/picker.h"
#include "registers/members/search/search.h"
#include "registers/procedures/application_list.h"

namespace Anni {

// Who is on which register today, and since when.
void Controlli::stati()
{
    for (const Persona *persona : iscritti()) {
        const auto riga = m_db.primaRiga(u"SELECT * FROM ragioniere WHERE cd_matr = ?"_s, persona->chiave);
        // Without a record there is nothing to compare, and the lines below would dereference an
        // empty result.
        if (!riga) {
            guasto(u"member-gone"_s, persona->sigla, u"non ha la scheda"_s);
            continue;
        }
        // False stands for the Ravi and true for the Elenco. Both states sit in the same row under
        // different columns, so one person can yield two reports.
        for (const bool elenco : {false, true}) {
            const QString atteso = persona->stato(elenco, m_giorno);
            const QString trovato = riga->testo(elenco ? u"cd_stato_elenco" : u"cd_stato_attuale");
            if (atteso != trovato)
                guasto(u"state"_s, persona->sigla,
                       u"%1: %2, per il programma %3"_s.arg(elenco ? u"Elenco"_s : u"Ravi"_s, atteso, trovato));
        }
        // The date matters only while the person is present on that register on the day; for
        // anybody else the column is left unexamined.
        for (const bool elenco : {false, true})
            if (const QDate dal = persona->dal(elenco, m_giorno);
                persona->presente(elenco, m_giorno)
                && riga->data(elenco ? u"dt_iscrizione_elenco" : u"dt_iscrizione") != dal)
                guasto(u"registration-date"_s, persona->sigla,
                       u"dal %1, per il programma dal %2"_s.arg(
                           iso(dal), riga->testo(elenco ? u"dt_iscrizione_elenco" : u"dt_iscrizione")));
        // Only the text S marks a death; whatever else the column holds counts as living.
        const bool morto = riga->testo(u"fl_decesso") == u"S";
        if (morto != persona->morto)
            guasto(u"dead"_s, persona->sigla, morto ? u"è segnato deceduto e vive"_s : u"è deceduto e non è segnato"_s);
        if (riga->testo(u"ds_cognome") != persona->cognome)
            guasto(u"name"_s, persona->sigla, riga->testo(u"ds_cognome"));
    }
    // The loop above finds people without a record but not records without a person, so the totals
    // are compared too. Key 0 is left out of the count because it stands for nobody.
    const int righe = m_db.valore(u"SELECT COUNT(*) FROM ragioniere WHERE cd_matr <> 0"_s).toInt();
    const int persone = int(m_ufficio.taccuino.tutte([](const Persona &una) { return una.iscritto(); }).size());
    if (righe != persone)
        guasto(u"member-count"_s, {}, u"%1 schede per %2 iscritti e richiedenti"_s.arg(righe).arg(persone));
}

// Looks for numbers held by two members: first among the current records, then in the history of
// events.
void Controlli::numeri()
{
    // The query must yield the number, the lowest key and the highest key, in that order. Each
    // group gives one report, so if members 4, 7 and 9 share a number, it names 4 and 9 and leaves
    // 7 out.
    const auto unici = [&](const QString &cosa, const QString &sql) {
        for (const Record &riga : m_db.tutte(sql))
            guasto(u"number-twice"_s, sigla(riga.intero(1)),
                   cosa + u' ' + riga.testo(0) + u" è anche di "_s + sigla(riga.intero(2)));
    };
    // Grouping by nr_albo as well lets two registers use the same number. Values of zero or less
    // mean that no number was given, and would otherwise all clash with each other.
    unici(u"nr_collegio"_s, u"SELECT nr_collegio, MIN(cd_matr), MAX(cd_matr) FROM ragioniere WHERE nr_collegio > 0 "
                            "GROUP BY nr_albo, nr_collegio HAVING COUNT(*) > 1"_s);
    unici(u"nr_elenco"_s, u"SELECT nr_elenco, MIN(cd_matr), MAX(cd_matr) FROM ragioniere WHERE nr_elenco > 0 AND "
                          "fl_iscritto_elenco GROUP BY nr_albo, nr_elenco HAVING COUNT(*) > 1"_s);
    // Sections number separately, so the section belongs to the group. It is also put before the
    // number in the report: section A with number 12 reads A12.
    if (m_ufficio.sessione.edizione.conSezioni())
        unici(u"nr_sezione"_s, u"SELECT \"Set\" || nr_sezione, MIN(cd_matr), MAX(cd_matr) FROM ragioniere "
                               "WHERE nr_sezione > 0 GROUP BY nr_albo, \"Set\", nr_sezione HAVING COUNT(*) > 1"_s);
    // One member may have several events with the same number, so counting rows would accuse him
    // of sharing with himself. Comparing the lowest key with the highest reports a number only
    // when two different members had it, even if just one of them still holds it in ragioniere.
    for (const Record &riga : m_db.tutte(u"SELECT nr_collegio, MIN(cd_matr), MAX(cd_matr) FROM status_ragioniere WHERE "
                                         "nr_collegio > 0 AND cd_evento IN ('AL', 'EL') GROUP BY nr_albo, nr_collegio "
                                         "HAVING MIN(cd_matr) <> MAX(cd_matr)"_s))
        guasto(u"number-given-again"_s, sigla(riga.intero(1)),
               u"il numero "_s + riga.testo(0) + u" è stato dato anche a "_s + sigla(riga.intero(2)));
}

// Compares a list with the expected keys in three passes. The list comes as a vector because a set
// would already have lost the duplicates. With 3, 3, 5 found and 3, 8 expected, it reports 3 as
// twice, 5 as too many and 8 as missing. The text in cosa must begin with the rest of the Italian
// preposition, since "ne" is put before it: "lla ricerca" becomes "nella ricerca".
void Controlli::stesseChiavi(const QString &controllo, const QString &cosa, std::vector<int> trovati,
                             const std::set<int> &attesi)
{
    std::set<int> unici;
    for (const int chiave : trovati)
        if (!unici.insert(chiave).second)
            guasto(controllo + u"-twice"_s, sigla(chiave), u"è due volte ne"_s + cosa);
    // Runs over the unique keys, so a surplus key that is also repeated is called surplus only
    // once.
    for (const int chiave : unici)
        if (!attesi.contains(chiave))
            guasto(controllo + u"-too-many"_s, sigla(chiave), u"è in più ne"_s + cosa);
    for (const int chiave : attesi)
        if (!unici.contains(chiave))
            guasto(controllo + u"-missing"_s, sigla(chiave), u"manca ne"_s + cosa);
}

// Every list of the same people has the same people.
void Controlli::elenchi()
{
    for (const bool elenco : {false, true}) {
        // Two registers by three states make six groups, and each is checked against the search,
        // the picker and the print.
        for (const QString &stato : {u"IS"_s, u"SO"_s, u"CA"_s}) {
            std::set<int> attesi;
            for (const Persona *persona : iscritti())
                if (persona->stato(elenco, m_giorno) == stato)
                    attesi.insert(persona->chiave);
            const QString quale = stato + (elenco ? u" dell'Elenco"_s : u" del Ravi"_s);

            const RicercaAlbo ricerca{.elencoSpeciale = elenco, .stato = stato};
            std::vector<int> trovati;
            for (const QVariant &chiave : ricerca.trovati(m_ufficio.sessione))
                trovati.push_back(chiave.toInt());
            stesseChiavi(u"search"_s, u"lla ricerca di "_s + quale, trovati, attesi);

            const RicercaPersona selezione{.elencoSpeciale = elenco, .stato = stato};
            // The picker supplies only the SQL and its values; the query is run here.
            const Condizione sql = selezione.istruzione(m_ufficio.sessione.edizione);
            // The vector serves all three lists, so it must be emptied before each new filling, or
            // the keys of the previous list would appear as duplicates.
            trovati.clear();
            for (const Record &riga : m_db.tutte(sql.testo, sql.valori))
                trovati.push_back(riga.intero(u"cd_matr"));
            stesseChiavi(u"picker"_s, u"lla selezione di "_s + quale, trovati, attesi);

            clsStatus::Situazione oggi{.stati = stato, .giorno = m_giorno, .elencoSpeciale = elenco};
            // Leaves its result in tmpStampaAlbo, which is read straight afterwards. It has to run
            // again for each register and state, and the comparison holds only if the table
            // contains this group alone.
            Stampe::creaStatoAllaData(m_ufficio.sessione, oggi);
            trovati.clear();
            for (const Record &riga : m_db.tutte(u"SELECT CdMatr FROM tmpStampaAlbo"_s))
                trovati.push_back(riga.intero(0));
            stesseChiavi(u"register-print"_s, u"lla stampa di "_s + quale, trovati, attesi);
        }
    }
}

void Controlli::statistiche()
{
    using namespace Statistiche;
    for (const bool elenco : {false, true}) {
        const Registro di = elenco ? Registro::ElencoSpeciale : Registro::Ravi;
        int attivi = 0, sospesi = 0;
        for (const Persona *persona : iscritti()) {
            // The comparison adds 1 when true and 0 when false.
            attivi += persona->stato(elenco, m_giorno) == u"IS";
            sospesi += persona->stato(elenco, m_giorno) == u"SO";
        }
        // Position 0 of the counts is matched with the active members and position 2 with the
        // suspended; the other positions are not compared.
        const Statistica stati = perStato(m_db, di);
        if (stati.quanti[0] != attivi || stati.quanti[2] != sospesi)
            guasto(u"statistics-state"_s, {},
                   u"%1 iscritti e %2 sospesi, contati %3 e %4"_s.arg(attivi)
                       .arg(sospesi)
                       .arg(stati.quanti[0])
                       .arg(stati.quanti[2]));
        // The count by sex must cover the active alone, while the count by age must include the
        // suspended. With 40 active and 3 suspended, the first total has to be 40 and the second
        // 43.
        if (const int totale = perSesso(m_db, di).totale; totale != attivi)
            guasto(u"statistics-sex"_s, {}, u"%1 iscritti, contati %2"_s.arg(attivi).arg(totale));
        if (const int totale = perEta(m_db, di, m_giorno).totale; totale != attivi + sospesi)
            guasto(u"statistics-age"_s, {}, u"%1 presenti, contati %2"_s.arg(attivi + sospesi).arg(totale));
    }
}

void Controlli::certificati()
{
    for (const Persona *persona : iscritti())
        for (const bool elenco : {false, true}) {
            const QString stato = persona->stato(elenco, m_giorno);
            // A suspended member is still registered, so his certificate is expected to say IS
            // rather than SO.
            const QString atteso = stato == u"SO" ? u"IS"_s : stato;
            const auto trovato = Certificati::leggi(m_ufficio.sessione, false, persona->chiave, elenco);
            // Whoever has no state on this register is passed over, whatever the certificate
            // module answers for him.
            if (!stato.isEmpty() && trovato.stato != atteso)
                guasto(u"certificate"_s, persona->sigla, u"è %1, per il certificato %2"_s.arg(atteso, trovato.stato));
        }
}

// The document of the month's changes has everybody who came, and everybody who left.
void Controlli::variazioni()
{
    // On 30 April the period starts on 1 April, on 31 December it starts on 1 January.
    const QDate primo(m_giorno.year(), m_giorno.month() == 12 ? 1 : m_giorno.month(), 1); // December sees the year
    const auto raccolte = Variazioni::raccogli(m_ufficio.sessione, {primo, m_giorno});
    std::map<QString, int> elencati;
    // The bookmark of a section is the key under which its rows are compared below, so it must
    // match the four names used there.
    for (const auto &sezione : raccolte.sezioni)
        elencati[sezione.segnalibro] = int(sezione.righe.size());
    std::map<QString, int> avvenuti;
    for (const Persona *persona : iscritti())
        for (const Svolta &svolta : persona->svolte) {
            if (svolta.tipo == Svolta::Esce && !svolta.elenco && persona->presente(true, m_giorno))
                continue; // who is now on the Elenco Speciale isn't among those who left the Ravi
            // A resumption counts on the day it takes effect, the other events on the day they
            // were decided. One decided on 28 March that takes effect on 2 April belongs to April.
            const QDate quando = svolta.tipo == Svolta::Riprende ? svolta.giorno : svolta.deciso;
            if (quando >= primo && quando <= m_giorno)
                ++avvenuti[svolta.tipo == Svolta::Entra     ? u"iscrizioni"_s
                           : svolta.tipo == Svolta::Esce    ? u"cancellazioni"_s
                           : svolta.tipo == Svolta::Sospeso ? u"sospensioni"_s
                                                            : u"revoche"_s];
        }
    // Looking up a missing name gives 0, so a section that the document leaves out agrees with a
    // month in which nothing of the kind happened. Sections with other bookmarks are ignored.
    for (const QString &cosa : {u"iscrizioni"_s, u"cancellazioni"_s, u"sospensioni"_s, u"revoche"_s})
        if (elencati[cosa] != avvenuti[cosa])
            guasto(u"changes-"_s + cosa, {},
                   u"%1 nel mese, il documento ne ha %2"_s.arg(avvenuti[cosa]).arg(elencati[cosa]));
}

void Controlli::domanda()
{
    for (const Persona *persona : m_ufficio.taccuino.tutte([](const Persona &una) { return una.iscritto(); })) {
        // The OR is true as soon as either register has an application recorded, so one mark
        // covers both.
        const auto riga = m_db.primaRiga(u"SELECT cd_domanda OR cd_domanda_elenco FROM ragioniere WHERE cd_matr = ?"_s,
                                         persona->chiave);
        // The two sides say opposite things, marked and without application, so finding them equal
        // is the error. It catches a mark with no application as well as an application with no
        // mark.
        if (riga && riga->vero(0) == persona->domanda.isEmpty())
            guasto(u"pending-mark"_s, persona->sigla,
                   persona->domanda.isEmpty() ? u"è segnato in domanda"_s : u"non è segnato in domanda"_s);
    }
}

// Each application that waits is in a list to decide, and each decision can be notified.
void Controlli::domande()
{
    // Gathers the rows of four lists, two operations by two registers. Since the set is shared, an
    // application that appears in two different lists is reported just like one repeated within a
    // single list.
    std::set<qint64> elencati;
    for (const QString &operazione : {u"IA"_s, u"CC"_s})
        for (const bool elenco : {false, true}) {
            const Condizione sql =
                Domande::elenco({.operazione = operazione, .elencoSpeciale = elenco}, m_ufficio.sessione.edizione);
            for (const Record &riga : m_db.tutte(sql.testo, sql.valori))
                if (!elencati.insert(riga.lungo(u"riga")).second)
                    guasto(u"application-twice"_s, {}, riga.testo(u"nome") + u" è elencata due volte"_s);
        }
    for (const Persona *persona :
         m_ufficio.taccuino.tutte([](const Persona &una) { return una.iscritto() && !una.domanda.isEmpty(); })) {
        // Takes the latest of the person's applications still in state DP. If he has none, the
        // maximum is null and becomes 0, which matches no listed row, so he is reported too.
        const qint64 riga =
            m_db.valore(u"SELECT MAX(rowid) FROM tb_domande_rag WHERE cd_matr = ? AND st_istruttoria = 'DP'"_s,
                        persona->chiave)
                .toLongLong();
        if (!elencati.contains(riga))
            guasto(u"application-unlisted"_s, persona->sigla, u"la sua domanda non si può deliberare"_s);
    }
    std::set<qint64> notifiche;
    for (const bool elenco : {false, true}) {
        const Condizione sql =
            Domande::elenco({.operazione = u"SN"_s, .elencoSpeciale = elenco}, m_ufficio.sessione.edizione);
        for (const Record &riga : m_db.tutte(sql.testo, sql.valori))
            notifiche.insert(riga.lungo(u"riga"));
    }
    // Goes through the whole table whatever the state of the application; each row must be in the
    // notification list of at least one register.
    for (const Record &riga :
         m_db.tutte(u"SELECT rowid, nr_collegio, cd_tipo_domanda, cd_mot_evento, dt_istruttoria FROM tb_domande_rag"_s))
        if (!notifiche.contains(riga.lungo(0)))
            guasto(u"notice-unlisted"_s, {},
                   u"la domanda %1 %2 del %3, numero %4, non si può notificare"_s.arg(riga.testo(2), riga.testo(3),
                                                                                      riga.testo(4), riga.testo(1)));
}

void Controlli::anzianita()
{
    // Only those active on the day are examined, and the last argument tells the module whether to
    // look at the Elenco or at the Ravi.
    for (const Persona *persona : iscritti())
        if (persona->attivo(m_giorno)
            && !Anzianita::concorda(m_ufficio.sessione, persona->chiave, persona->presente(true, m_giorno)))
            guasto(u"seniority"_s, persona->sigla, u"la data registrata non è quella dei suoi eventi"_s);
}

// A suspension is published while it lasts.
void Controlli::disciplina()
{
    for (const Persona *persona : iscritti()) {
        // The periods are asked for by person and not by register, so a suspension on either
        // register must show.
        const bool sospeso = persona->stato(false, m_giorno) == u"SO" || persona->stato(true, m_giorno) == u"SO";
        const auto periodi = Disciplina::sospensioni(m_ufficio.sessione, persona->chiave, m_giorno);
        // Periods that are not in progress do not count; a single one in progress is enough.
        const bool pubblicato = std::ranges::any_of(periodi, &Disciplina::Periodo::inCorso);
        if (sospeso != pubblicato)
            guasto(u"published-suspension"_s, persona->sigla,
                   sospeso ? u"è sospeso e non è pubblicato così"_s : u"è pubblicato come sospeso"_s);
    }
}

void Controlli::indirizzi()
{
    // People without a street in the notebook have nothing to compare. The class goes along with
    // the key, because keys are distinct only within a class.
    for (const Persona *persona : m_ufficio.taccuino.tutte([](const Persona &una) { return !una.via.isEmpty(); }))
        if (const auto posta = IndirizzoPostale::di(m_db, persona->classe(), persona->chiave);
            posta.via != persona->via)
            guasto(u"address"_s, persona->sigla, u"abita in %1, la sua posta va in %2"_s.arg(persona->via, posta.via));
}

// A rebuild of all states changes nothing.
void Controlli::ricostruzione()
{
    const auto letti = [&] {
        std::map<QString, std::vector<Record>> tutti;
        // Sorting by the first three columns gives both readings the same order, so that the
        // rebuild's own order of writing does not look like a change.
        for (const QString &tabella : {u"ragioniere"_s, u"stato_attuale"_s, u"praticante"_s, u"status_ragioniere"_s})
            tutti[tabella] = m_db.tutte(u"SELECT * FROM "_s + tabella + u" ORDER BY 1, 2, 3"_s);
        return tutti;
    };
    const auto prima = letti();
    clsStatus situazione(m_ufficio.sessione);
    // This writes to the database under test, so the first reading has to be complete before it,
    // and whatever runs afterwards sees the rebuilt states.
    situazione.ricostruisci();
    QStringList cambiati;
    // Both readings cover the same four tables, which is why at() finds its key for each.
    for (const auto &[tabella, righe] : letti())
        cambiati += differenze(tabella, prima.at(tabella), righe);
    if (!cambiati.isEmpty())
        guasto(u"rebuild"_s, {}, cambiati.join(u"; "_s) + u' ' + situazione.Warnings().simplified());
}

} // namespace Anni
