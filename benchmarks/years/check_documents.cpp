/*
 * Compares what the engine prints, exports or selects for the members with what the notebook knows
 * of them, and reports each difference through guasto. Every check first looks at the month and
 * returns at once when it isn't its turn: letters, labels and exports come in June and December,
 * the tax communication in January for the year before. Labels, unload and tax selection go
 * through tables in the database, so these must be filled before the result is read.
 */
#include "checks.h"

#include "exchange/exports/web_export.h"
#include "exchange/unload/members/member_unload.h"
#include "letters/engine/letters.h"
#include "mail/labels/booking/bookings.h"
#include "mail/labels/output/addresses.h"
#include "national/tax_registry/selection.h"
#include "registers/lists/selection.h"

namespace Anni {

// What leaves the office on paper names the right person, with his street and his state.
void Controlli::lettere()
{
    if (m_giorno.month() % 6 != 0)
        return;
    for (const Persona *persona : iscritti()) {
        // The same answer about the special list goes into the state and into the letter's
        // request, so that both speak of the same register.
        const bool elenco = persona->presente(true, m_giorno);
        const QString stato = persona->stato(elenco, m_giorno);
        if (!persona->attivo(m_giorno))
            continue;
        const QString testo = letteraIscritto(m_ufficio.sessione, {.modello = u"LA_Conferma di iscrizione.doc"_s,
                                                                   .chiave = persona->chiave,
                                                                   .nrAlbo = 1,
                                                                   .elencoSpeciale = elenco,
                                                                   .stato = stato})
                                  .documento()
                                  .testo();
        // A field that is empty in the notebook passes, because every text contains the empty
        // string.
        for (const QString &atteso : {persona->cognome, persona->via, persona->pec, persona->codiceFiscale})
            if (!testo.contains(atteso, Qt::CaseInsensitive))
                guasto(u"letter-text"_s, persona->sigla, u"la sua lettera non ha «%1»"_s.arg(atteso));
    }
}

// Books a label for each active member, reads the addresses back and compares them place by place.
// People and keys are gathered in the same step, so label i must belong to person i; an engine
// that returned them in another order would be reported.
void Controlli::etichette()
{
    if (m_giorno.month() % 6 != 0)
        return;
    std::vector<const Persona *> persone;
    RichiestaEtichette richiesta;
    for (const Persona *persona : iscritti()) {
        if (!persona->attivo(m_giorno))
            continue;
        persone.push_back(persona);
        richiesta.chiavi << persona->chiave;
    }
    if (persone.empty())
        return;
    const QString posta = u"A"_s;
    Etichette::PrenotaDaElenco(m_ufficio.sessione, u"C"_s, richiesta, posta);
    const auto indirizzi = Etichette::indirizzi(m_ufficio.sessione, posta, Etichette::Numeri::Senza);
    // Taken away before anything is compared, so that the early return below leaves no bookings in
    // the table.
    m_db.esegui(u"DELETE FROM etichette_prenotate WHERE tipo_posta = ?"_s, posta);
    // The loop below uses one index for both lists, so it may start only when they are equally
    // long.
    if (indirizzi.size() != persone.size())
        return guasto(u"labels"_s, {}, u"%1 etichette per %2 persone"_s.arg(indirizzi.size()).arg(persone.size()));
    // The surname must be the same to the letter, while the street need only be contained in the
    // label's line, which may hold more.
    for (size_t i = 0; i < persone.size(); ++i)
        if (indirizzi[i].cognome != persone[i]->cognome || !indirizzi[i].via.contains(persone[i]->via))
            guasto(
                u"label"_s, persone[i]->sigla,
                u"abita in %1, l'etichetta dice %2, %3"_s.arg(persone[i]->via, indirizzi[i].cognome, indirizzi[i].via));
}

// A table for another program has who was chosen, and as he is.
void Controlli::scarico()
{
    if (m_giorno.month() % 6 != 0)
        return;
    // An edition for which the unload isn't foreseen answers with a refusal. That is no difference
    // to report, so the check ends quietly.
    try {
        Scarico::esigiEdizionePrevista(m_ufficio.sessione.edizione);
    } catch (const Rifiuto &) {
        return;
    }
    QVariantList chiavi;
    QStringList attesi;
    for (const Persona *persona : iscritti())
        if (persona->presente(false, m_giorno)) {
            chiavi << persona->chiave;
            attesi << persona->codiceFiscale;
        }
    if (chiavi.isEmpty())
        return;
    // The call to scaricaIscritti names only the wanted boxes and the file; who is to be unloaded
    // is written here first.
    Selezione::scrivi(m_ufficio.sessione, chiavi);
    // Declared before the database that is opened in it, and so destroyed after it: the file is
    // closed before its folder is removed.
    const QTemporaryDir cartella;
    const QString file = cartella.filePath(u"scarico.mdb"_s);
    Scarico::scaricaIscritti(m_ufficio.sessione,
                             {.caselle = {Scarico::Nominativo, Scarico::CodiceFiscale, Scarico::Residenza}}, {file});
    Database scritto(file, Database::SolaLettura);
    QStringList trovati;
    // No column name is presumed for the tax code: every value of every row is held against the
    // expected codes. One that turns up twice is also listed twice, and then the lists differ.
    for (const Record &riga :
         scritto.tutte(u"SELECT * FROM "_s + identificatore(m_ufficio.sessione.edizione.professionisti)))
        for (const QString &nome : riga.colonne().nomi())
            if (attesi.contains(riga.testo(QStringView(nome))))
                trovati << riga.testo(QStringView(nome));
    // Sorted on both sides, since the order of the rows in the file doesn't matter.
    attesi.sort();
    trovati.sort();
    if (trovati != attesi)
        guasto(u"unload"_s, {}, u"%1 iscritti, scaricati %2"_s.arg(attesi.size()).arg(trovati.size()));
}

// The file for the web publication has everybody's state, and tells how to reach him.
void Controlli::pubblicati()
{
    if (m_giorno.month() % 6 != 0)
        return;
    const QTemporaryDir cartella;
    const QString file = cartella.filePath(u"albo.mdb"_s);
    Tiravel::EsportaDati(m_ufficio.sessione, Tiravel::Registro::Iscritti, file);
    std::map<QString, std::pair<QString, QString>> pubblicati; // state and street, by tax code
    // The address belonging to a person is the one with the same rowid, so both tables must have
    // been written in step.
    for (const Record &riga :
         Database(file, Database::SolaLettura)
             .tutte(u"SELECT r.cod_fis, r.[Status iscrizione], i.res_ind FROM %1 r JOIN Indirizzi i ON i.rowid = "
                    "r.rowid"_s.arg(u"Ravi")))
        pubblicati[riga.testo(0)] = {riga.testo(1), riga.testo(2)};
    for (const Persona *persona : iscritti()) {
        const QString stato = persona->stato(false, m_giorno);
        // Looking up somebody who isn't in the file adds an empty pair. Being absent therefore
        // counts as having no state, which is right only for those who have none in the notebook
        // either.
        const auto &[suo, via] = pubblicati[persona->codiceFiscale];
        // Only IS and SO have a word that must match. For other states it is enough that the file
        // says something, and for none that it says nothing.
        const QString atteso = stato == u"IS" ? u"ISCRITTO"_s : stato == u"SO" ? u"SOSPESO"_s : QString();
        if (suo.isEmpty() != stato.isEmpty() || (!atteso.isEmpty() && suo != atteso))
            guasto(u"web-state"_s, persona->sigla, u"è %1, sul file per il web «%2»"_s.arg(stato, suo));
        // Without a state the street must be blank as well. Somebody whose street the notebook
        // doesn't know is passed over.
        if (!persona->via.isEmpty() && via != (stato.isEmpty() ? QString() : persona->via))
            guasto(u"web-address"_s, persona->sigla,
                   u"è %1 e abita in %2, sul file per il web «%3»"_s.arg(stato, persona->via, via));
    }
}

// The yearly communication has everybody who was on the register for a day of that year, or left it on the first, and
// nobody else.
void Controlli::tributi()
{
    using namespace AnagrafeTributaria;
    if (m_giorno.month() != 1 || CodiceTipoEnte(m_ufficio.sessione.edizione).isEmpty())
        return;
    const Opzioni opzioni{
        .anno = m_giorno.year() - 1, .modo = ModoEsercizio::Escluso, .sezione = SezioneSpeciale::ElencoSpeciale};
    seleziona(m_ufficio.sessione, opzioni);
    std::set<QString> comunicati;
    for (const Record &riga : m_db.tutte(u"SELECT DISTINCT CodiceFiscale FROM tmpAnaTri"_s))
        comunicati.insert(riga.testo(0));
    for (const Persona *persona : iscritti()) {
        bool presente = false;
        // Starts one day early for those who left on the first: if the period begins on 1 January
        // 2023, somebody active until 31 December 2022 still counts. One active day is enough.
        for (QDate giorno = opzioni.inizio().addDays(-1); giorno <= opzioni.fine(); giorno = giorno.addDays(1))
            presente = presente || persona->attivo(giorno);
        if (presente != comunicati.contains(persona->codiceFiscale))
            guasto(u"tax-registry"_s, persona->sigla,
                   (presente ? u"manca nella comunicazione del %1"_s : u"è di troppo nella comunicazione del %1"_s)
                       .arg(opzioni.anno));
    }
}

// Of who stopped and resumed in this year or that the communication says what plain SQL says.
void Controlli::esercenti()
{
    using namespace AnagrafeTributaria;
    if (m_giorno.month() != 1 || !m_ufficio.sessione.edizione.e({u"LUMERADO"}))
        return;
    const int anno = m_giorno.year() - 1;
    // Holds the invented dates below, which serve this check alone; nothing here commits them.
    const Transazione soloPerProva(m_db);
    // Spreads flags and dates by the remainders of the key, so that many combinations occur. For
    // 2023, key 7 gets the flag, an end on 2021-06-01 and a resumption on 2020-09-01.
    m_db.esegui(u"UPDATE ragioniere SET fl_non_esercente = cd_matr % 3 > 0, dt_fine_attivita = (?1 - cd_matr % 5) || "
                "'-06-01', dt_ripresa_attivita = (?1 - cd_matr % 4) || '-09-01'"_s,
                anno);
    seleziona(m_ufficio.sessione, {.anno = anno, .modo = ModoEsercizio::NonEsercente});
    // Returns only the rows that differ. Key 12 expects 2, being divisible by 4, and so does key
    // 10, flagged and divisible by 5, which stopped in the year itself. Key 7 expects 0, since it
    // stopped after it resumed, and key 9 expects 1, having no flag. The dates are ISO text, so
    // comparing them as text gives their order in time.
    for (const Record &riga : m_db.tutte(
             u"SELECT cd_matr, FlagEA, CASE WHEN cd_matr % 4 = 0 OR (fl_non_esercente AND cd_matr % 5 = 0) THEN '2' "
             "WHEN fl_non_esercente AND dt_fine_attivita > dt_ripresa_attivita THEN '0' ELSE '1' END AS atteso "
             "FROM tmpAnaTri JOIN ragioniere ON cd_fiscale = CodiceFiscale WHERE FlagEA <> atteso"_s))
        guasto(u"practising"_s, sigla(riga.intero(0)),
               u"esercizio %1 nella comunicazione, %2 per le sue date"_s.arg(riga.testo(1), riga.testo(2)));
}

} // namespace Anni
