/*
 * Builds the SQL that finds and lists trainees. Small helpers turn one criterion each into a
 * Condizione, a piece of text with its values, or into an empty one when the criterion is not set.
 * Ricerca::istruzione() joins these pieces into one SELECT, and esegui() runs it and keeps only
 * key and event. A grid is then filled in a second step, when elencoTrovati() turns such a list
 * back into full rows. Text and values must grow in the same order, since the question marks are
 * bound by position.
 */
#include "registers/trainees/search/search.h"

#include "platform/database/names.h"
#include "platform/database/searches.h"
#include "registers/trainees/trainee.h"

using namespace Praticanti;

namespace {

// An empty value gives no test, but a 0 does, because its text is "0". A caller for whom 0 means
// "not set" has to pass a null QVariant, as persona() does with the number.
Condizione uguale(const QString &colonna, const QVariant &valore)
{
    return valore.toString().isEmpty() ? Condizione{} : eAnche({colonna + u" = ?"_s, {valore}});
}

// Three outcomes: nothing asked, the fact, or its negation. In SQL the negation of NULL is NULL,
// so a row whose flag is NULL is found neither with true nor with false.
Condizione vale(const QString &fatto, std::optional<bool> si)
{
    return si ? eAnche({(*si ? u"%1"_s : u"NOT (%1)"_s).arg(fatto), {}}) : Condizione{};
}

Condizione nel(const QString &colonna, const Periodo &periodo)
{
    return periodo.vuoto() ? Condizione{} : eAnche(traDate(colonna, periodo.dal, periodo.al));
}

// A bare cd_matr would be a risk beside the joined event table, hence the prefix p. An unticked
// "rivista" is passed as no criterion, so it doesn't exclude those who have the flag. In the
// register lookup the TRIM test keeps two blank tax codes from counting as the same person.
Condizione persona(const Ricerca &ricerca)
{
    return eNomeIniziaCon(u"ds_cognome"_s, ricerca.cognome) + eNomeIniziaCon(u"ds_nome"_s, ricerca.nome)
           + eIniziaCon(u"cd_fiscale"_s, ricerca.codiceFiscale) + eNomeIniziaCon(u"ds_com_res"_s, ricerca.citta)
           + eIniziaCon(u"cd_cap_res"_s, ricerca.cap) + nel(u"dt_nascita"_s, ricerca.nascita)
           + uguale(u"p.cd_matr"_s, ricerca.numero ? ricerca.numero : QVariant())
           + uguale(u"COALESCE(iscr_cassa, 2)"_s, ricerca.cassa) // unknown until it is saved
           + vale(u"fl_rivista"_s, ricerca.rivista ? std::optional(true) : std::nullopt)
           + vale(u"EXISTS (SELECT 1 FROM ragioniere r WHERE r.cd_fiscale = p.cd_fiscale "
                  "AND TRIM(r.cd_fiscale) <> '' AND r.cd_stato_attuale <> '')"_s,
                  ricerca.iscrittoAlbo);
}

Condizione tirocinio(const Ricerca &ricerca)
{
    // IS instead of = makes the test for 'NI' yield 0 and not NULL when the state is NULL, so such
    // a trainee survives the negation that accessoDiretto = false asks for.
    Condizione dove =
        uguale(u"cd_stato_corr"_s, ricerca.stato) + vale(u"cd_stato_corr IS 'NI'"_s, ricerca.accessoDiretto)
        + uguale(u"cd_requisito"_s, ricerca.requisito) + nel(u"dt_iscrizione"_s, ricerca.iscrizione)
        + nel(u"dt_inizio_pratica"_s, ricerca.inizioPratica) + nel(u"dt_fine_pratica"_s, ricerca.finePratica)
        + eIniziaCon(u"ds_sessione_esame"_s, ricerca.sessione) + vale(u"fl_esito_esame"_s, ricerca.esameSuperato);
    // The array counts from 0 and the columns from 1: attestati[0] tests fl_relaz1, attestati[3]
    // tests fl_relaz4.
    for (size_t semestre = 0; semestre < ricerca.attestati.size(); ++semestre)
        dove += vale(u"fl_relaz%1"_s.arg(semestre + 1), ricerca.attestati[semestre]);
    return dove;
}

// Used only when a state is given, so the first test always has text for the others to follow.
// With "FP" and perDecorrenza the period is compared with dt_finale; with "IN" it stays on
// dt_evento whatever perDecorrenza says.
Condizione evento(const Ricerca &ricerca)
{
    Condizione dove = uguale(u"e.cd_tip_evento"_s, ricerca.stato);
    if (ricerca.stato == u"IS")
        dove.testo += u" AND e.cd_mot_evento IN ('IS', 'TR')"_s;
    else if (ricerca.stato == u"PD")
        dove.testo += u" AND e.cd_mot_evento = 'PD'"_s;
    const bool fermo = ricerca.stato == u"IN" || ricerca.stato == u"PD"; // there the last date is the planned end
    return dove + nel(ricerca.perDecorrenza && !fermo ? u"e.dt_finale"_s : u"e.dt_evento"_s, ricerca.evento);
}

Condizione esame(const Ricerca &ricerca)
{
    Condizione dove = uguale(u"ID_esami_abilitazione"_s, ricerca.esame) + uguale(u"cd_promosso"_s, ricerca.esito)
                      + vale(u"dt_invito_esame IS NOT NULL"_s, ricerca.invitato)
                      + vale(u"dt_invio_richiesta IS NOT NULL"_s, ricerca.richiesta);
    if (ricerca.primaDellaFine)
        dove.testo += u" AND dt_invio_richiesta < p.dt_fine_pratica"_s;
    // Without any exam criterion the EXISTS must be left out altogether, or trainees with no exam
    // row would vanish from every search.
    if (dove.vuota())
        return {};
    // All the tests go inside a single EXISTS, so that one row has to meet them together. An
    // invitation to one exam and a result in another don't add up to a match.
    return eAnche(
        {u"EXISTS (SELECT 1 FROM esami_abilitazione_praticanti c WHERE c.cd_matr = p.cd_matr%1)"_s.arg(dove.testo),
         dove.valori});
}

Condizione datiInformativi(const Ricerca &ricerca)
{
    if (ricerca.dati.empty())
        return {};
    QStringList prove;
    QVariantList valori;
    // Each entry gets its own EXISTS, since the entries sit in different rows of the table. The
    // three values are added in the order of the three question marks.
    for (const DatoInformativo &dato : ricerca.dati) {
        prove << u"EXISTS (SELECT 1 FROM altri_dati_prat d WHERE d.cd_matr = p.cd_matr AND tipo = ? AND cd_base = ? "
                 "AND cd_dettaglio = ?)"_s;
        valori << dato.tipo << dato.base << dato.dettaglio;
    }
    const QString tutte = prove.join(ricerca.bastaUno ? u" OR "_s : u" AND "_s);
    // The negation covers the whole group. With entries A and B, "and" leaves out only those who
    // have both, while "or" leaves out whoever has either.
    return eAnche({ricerca.escludi ? u"NOT (%1)"_s.arg(tutte) : tutte, valori});
}

QString colonne()
{
    return u"p.cd_matr, IIF(p.cd_matr > 0, p.cd_matr, 'Esterno') AS matricola, %1 AS nominativo, p.dt_iscrizione"_s.arg(
        sqlNominativo());
}

} // namespace

Condizione Ricerca::istruzione() const
{
    // The events are joined only when both a state and a period are given. A state alone is tested
    // on the trainee's current state, and that test stays in force beside the one on the event.
    const bool perEvento = !stato.isEmpty() && !evento.vuoto();
    const QString origine = perEvento ? u"ds_mot_evento FROM praticante p JOIN status_praticante e USING (cd_matr) "
                                        "JOIN motivo_evento USING (cd_evento, cd_tip_evento, cd_mot_evento)"_s
                                      : u"NULL FROM praticante p"_s;
    // The newest event, by cd_prg, comes first among the lines of one trainee. Below, the leading
    // :: reaches the functions of this file, which the members evento and esame would otherwise
    // hide.
    const QString perNome =
        u"ds_cognome COLLATE nomi, ds_nome COLLATE nomi"_s + (perEvento ? u", e.cd_prg DESC"_s : QString());
    // An applicant has a negative key too, and is nobody's trainee yet.
    return Condizione{u"SELECT p.cd_matr, %1 WHERE (p.cd_matr >= 0 OR cd_stato_corr = 'NI')"_s.arg(origine), {}}
           + persona(*this) + tirocinio(*this) + (perEvento ? ::evento(*this) : Condizione{}) + ::esame(*this)
           + datiInformativi(*this) + Condizione{u" ORDER BY "_s + (perMatricola ? u"p.cd_matr"_s : perNome), {}};
}

std::vector<Trovato> Ricerca::esegui(Database &db) const
{
    const Condizione sql = istruzione();
    std::vector<Trovato> trovati;
    for (const Riga &riga : db.righe(sql.testo, sql.valori))
        trovati.push_back({riga.intero(0), riga.valore(1)});
    return trovati;
}

// insert() reports false for a key already seen, so repeats within the second list are dropped
// too: 5, 7 followed by 7, 9, 9 gives 5, 7, 9. Repeats already in the first list stay, as they may
// stand for different events.
std::vector<Trovato> Praticanti::accoda(std::vector<Trovato> elenco, const std::vector<Trovato> &altri)
{
    std::set<int> presenti;
    for (const Trovato &trovato : elenco)
        presenti.insert(trovato.cdMatr);
    std::ranges::copy_if(altri, std::back_inserter(elenco),
                         [&presenti](const Trovato &altro) { return presenti.insert(altro.cdMatr).second; });
    return elenco;
}

// The whole list travels as one JSON value of [key, event] pairs. t.key is the position in that
// array, so ordering by it keeps the order of the list, and a trainee listed twice gets two lines.
// Where the event is null, the motive of the current state is shown instead.
Condizione Praticanti::elencoTrovati(const std::vector<Trovato> &trovati)
{
    QVariantList righe;
    for (const Trovato &trovato : trovati)
        righe << QVariant(QVariantList{trovato.cdMatr, trovato.evento});
    return {
        u"SELECT %1, t.value ->> 1 AS evento, COALESCE(t.value ->> 1, m.ds_mot_evento) AS stato "
        "FROM json_each(?) t CROSS JOIN praticante p ON p.cd_matr = t.value ->> 0 "
        "LEFT JOIN stato_attuale_prat s ON s.cd_matr = p.cd_matr LEFT JOIN motivo_evento m ON m.cd_evento = 'PR' "
        "AND m.cd_tip_evento = s.cd_tip_evento AND m.cd_mot_evento = s.cd_mot_evento ORDER BY t.key"_s.arg(colonne()),
        {comeElenco(righe)}};
}

Condizione Praticanti::elencoSemplice(bool perIscrizione)
{
    // A cancelled trainee (CA) is offered for membership only with the exam passed, while the end
    // of the traineeship (FP) is enough by itself.
    const QString quali = perIscrizione
                              ? u"cd_stato_corr = 'FP' OR (cd_stato_corr IN ('NI', 'CA') AND fl_esito_esame)"_s
                              : u"cd_stato_corr <> 'CA' AND NOT cd_domanda AND cd_matr >= 0"_s;
    return {u"SELECT %1, cd_stato_corr AS stato FROM praticante p WHERE %2 "
            "ORDER BY ds_cognome COLLATE nomi, ds_nome COLLATE nomi"_s.arg(colonne(), quali),
            {}};
}

// The flag ?3 belongs in the join and not in the WHERE. With 0 no stay is joined, so only the
// trainees whose own record names this supervisor remain; with 1 each matching stay makes a line.
// The numbered placeholders let class and key be used twice but bound once.
Condizione Praticanti::elencoDelTitolare(const QString &classe, int chiave, bool storico)
{
    // A change of supervisor may have been saved without a stay.
    return {
        u"SELECT %1, cd_stato_corr AS stato FROM praticante p LEFT JOIN status_prof_praticante s ON ?3 AND "
        "s.cd_matr = p.cd_matr AND s.cd_classe_prof = ?1 AND s.cd_matr_prof = ?2 WHERE s.cd_matr IS NOT NULL "
        "OR (p.cd_classe_prof = ?1 AND p.cd_matr_prof = ?2) ORDER BY ds_cognome COLLATE nomi, ds_nome COLLATE nomi"_s
            .arg(colonne()),
        {classe, chiave, int(storico)}};
}
