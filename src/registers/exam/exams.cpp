/*
 * Holds the database work behind the state exams: who is a candidate, who may become one, and what
 * an outcome means for the trainee. Reads are mostly handed out as conditions, that is SQL text
 * with its values, for the grids to run. Outcomes live on the candidate's row and are copied to
 * the trainee's record, so saving a card keeps the two in step within one transaction. The way of
 * counting traineeships is kept in the settings, and changing it recalculates the ends.
 */
#include "registers/exam/exams.h"

#include "core/setting_names.h"
#include "registers/common/status/traineeship.h"
#include "registers/trainees/dates/end_date.h"
#include "registers/trainees/dates/end_date_rules.h"

namespace {

// Copies a pass from the stored candidate and exam rows, not from the record passed in, which
// gives only the two keys. The row must therefore be written first. An exam held on 2023-11-14
// gives the session '2023'. When the institute is not in istituti, the left join finds nothing and
// the province already on the trainee's record stays.
void scriviSuperato(Database &db, const Record &candidato)
{
    db.esegui(
        u"UPDATE praticante SET fl_esito_esame = 1, cd_abilitazione = 1, voto_esame = C.votazione, "
        "ds_sessione_esame = strftime('%Y', E.DataEsame), dt_esame = E.DataEsame, ds_istituto_esame = C.istituto, "
        "ds_prov_abil = IIF(I.istituto IS NULL, ds_prov_abil, I.citta) "
        "FROM esami_abilitazione_praticanti C JOIN esami_abilitazione E ON E.ID = C.ID_esami_abilitazione "
        "LEFT JOIN istituti I ON I.istituto = C.istituto WHERE E.ID = ? AND C.cd_matr = ? "
        "AND praticante.cd_matr = C.cd_matr"_s,
        candidato.valore(u"ID_esami_abilitazione"), candidato.valore(u"cd_matr"));
}

// Sorting by exam date, newest first, makes the first row the latest pass. The result is empty
// when the trainee has none.
std::optional<Record> ultimoSuperato(Database &db, int cdMatr)
{
    return db.primaRiga(u"SELECT C.* FROM esami_abilitazione_praticanti C JOIN esami_abilitazione E "
                        "ON E.ID = C.ID_esami_abilitazione WHERE cd_matr = ? AND cd_promosso = 'S' "
                        "ORDER BY DataEsame DESC"_s,
                        cdMatr);
}

void scriviNonSuperato(Database &db, int cdMatr)
{
    db.esegui(u"UPDATE praticante SET fl_esito_esame = 0, cd_abilitazione = 0, voto_esame = NULL, dt_esame = NULL, "
              "ds_sessione_esame = NULL, ds_istituto_esame = NULL, ds_prov_abil = NULL WHERE cd_matr = ?"_s,
              cdMatr);
}

} // namespace

Condizione Esami::elenco(int cdMatr)
{
    // With number 0 the first test is true for each row and all exams come back; otherwise only
    // those where the trainee is a candidate. The number is bound twice, once for each mark.
    return {u"SELECT ID AS riga, * FROM esami_abilitazione WHERE ? = 0 OR ID IN (SELECT ID_esami_abilitazione "
            "FROM esami_abilitazione_praticanti WHERE cd_matr = ?) ORDER BY DataEsame DESC"_s,
            {cdMatr, cdMatr}};
}

RigheTabella Esami::candidati(int esame)
{
    // The owner key ties the rows to one exam.
    return {.nome = u"esami_abilitazione_praticanti"_s, .proprietario = {{u"ID_esami_abilitazione"_s, esame}}};
}

Condizione Esami::elencoCandidati(int esame, int cdMatr)
{
    // A cdMatr of 0 matches each candidate through the IN test, while 12 leaves only the row of
    // trainee 12. Numbers that are not positive are shown as 'Esterno'. The inner join drops
    // candidates without a trainee record.
    return {u"SELECT C.rowid AS riga, C.*, cd_stato_corr, ds_cognome || ' ' || COALESCE(ds_nome, '') AS CognomeNome, "
            "IIF(cd_matr > 0, cd_matr, 'Esterno') AS NumIscrizione FROM esami_abilitazione_praticanti C "
            "JOIN praticante USING (cd_matr) WHERE ID_esami_abilitazione = ? AND ? IN (0, cd_matr) "
            "ORDER BY ds_cognome COLLATE nomi, ds_nome COLLATE nomi"_s,
            {esame, cdMatr}};
}

QString Esami::intestazione(const Record &candidato)
{
    // State NI replaces the number in brackets with the note on direct access.
    const bool diretto = candidato.testo(u"cd_stato_corr") == u"NI";
    return candidato.testo(u"CognomeNome")
           + (diretto ? u" (Accesso diretto all'Esame)"_s : u" (%1)"_s.arg(candidato.intero(u"cd_matr")));
}

QVariantList Esami::ammissibili(Database &db, int esame, const Criteri &criteri)
{
    const QString iscritto = Tirocinio::sqlDivenutoIscritto(u"praticante"_s, Tirocinio::fuoriDallaB);
    // AND binds tighter than OR, so states IS and FP always qualify and NI only when esterni is
    // true. The two values must stay first in the list, because the conditions added below append
    // theirs in the order of their marks.
    Condizione sql{
        u"SELECT cd_matr FROM praticante WHERE (cd_stato_corr IN ('IS', 'FP') OR cd_stato_corr = 'NI' AND ?) "
        "AND NOT fl_esito_esame AND NOT %1 AND cd_matr NOT IN (SELECT cd_matr FROM esami_abilitazione_praticanti "
        "WHERE cd_promosso = 'S' OR ID_esami_abilitazione = ?)"_s.arg(iscritto),
        {criteri.esterni, esame}};
    sql += eAnche(traDate(u"dt_fine_pratica"_s, criteri.dal, criteri.al));
    // Each semester asked for adds its own flag: 1 and 3 require both fl_relaz1 and fl_relaz3.
    for (const int semestre : criteri.semestri)
        sql += eAnche({u"fl_relaz%1"_s.arg(semestre), {}});
    if (criteri.escludiDal.isValid() && criteri.escludiAl.isValid()) {
        const Condizione periodo = traDate(u"dt_fine_pratica"_s, criteri.escludiDal, criteri.escludiAl);
        // IS NOT TRUE also keeps trainees for whom a missing date makes the test null; a plain NOT
        // would drop them. One who began on 2012-09-01 and ends within the two days is left out,
        // while one who began on 2012-08-15 stays.
        sql += eAnche({u"(dt_inizio_pratica >= '2012-08-16' AND %1) IS NOT TRUE"_s.arg(periodo.testo), periodo.valori});
    }
    QVariantList chiavi;
    for (const Riga &riga : db.righe(sql.testo, sql.valori))
        chiavi << riga.valore(0);
    return chiavi;
}

int Esami::iscrivi(Database &db, int esame, const QVariantList &chiavi, QDate invito)
{
    // Reading the exam and adding its candidates form one unit. If the exam is gone, the method
    // ends before the confirmation and nothing is added.
    Transazione transazione(db);
    const auto dati = tabella.leggi(db, esame);
    esigi(dati.has_value(), u"L'esame è stato cancellato da un altro utente."_s);
    // With a second or third institute the choice is open, so the candidates' institute is left
    // null.
    const bool unico = dati->testo(u"Istituto2").isEmpty() && dati->testo(u"Istituto3").isEmpty();
    // json_each turns the list of keys into rows, so one statement adds them all. Those already
    // present are ignored and not counted: three keys, one of them already a candidate, return 2.
    const int nuovi =
        db.esegui(u"INSERT OR IGNORE INTO esami_abilitazione_praticanti (ID_esami_abilitazione, cd_matr, istituto, "
                  "dt_invito_esame) SELECT ?, value, ?, ? FROM json_each(?)"_s,
                  esame, testoONull(unico ? dati->testo(u"Istituto1") : QString()), invito, comeElenco(chiavi));
    transazione.conferma();
    return nuovi;
}

void Esami::togli(Database &db, int esame, const QVariantList &chiavi)
{
    db.esegui(u"DELETE FROM esami_abilitazione_praticanti WHERE ID_esami_abilitazione = ? "
              "AND cd_matr IN (SELECT value FROM json_each(?))"_s,
              esame, comeElenco(chiavi));
}

void Esami::salvaScheda(Database &db, Record &letta, const QVariantMap &cambiati)
{
    Transazione transazione(db);
    // The old outcome has to be read before the row is changed, or a withdrawn pass could not be
    // told from a candidate who never passed.
    const bool promosso = letta.testo(u"cd_promosso") == u"S";
    candidati(letta.intero(u"ID_esami_abilitazione")).modifica(db, letta, cambiati);
    // A change to S copies this exam to the trainee. A change from S to something else withdraws
    // it. A change from N to X leaves the trainee's record alone.
    if (cambiati.value(u"cd_promosso"_s) == u"S"_s) {
        scriviSuperato(db, letta);
    } else if (promosso && cambiati.contains(u"cd_promosso"_s)) { // else he may be qualified from elsewhere
        // Clearing comes first even if another pass follows, because scriviSuperato keeps the old
        // province when the institute is unknown. The candidate row has already been changed, so
        // the search no longer finds the withdrawn pass: with passes in 2019 and 2021, withdrawing
        // 2021 restores 2019.
        scriviNonSuperato(db, letta.intero(u"cd_matr"));
        if (const auto altro = ultimoSuperato(db, letta.intero(u"cd_matr")))
            scriviSuperato(db, *altro);
    }
    transazione.conferma();
}

QString Esami::modoCalcolo(const Sessione &sessione)
{
    const Tirocinio::Conteggio conteggio(sessione);
    // Days win over months if both are set.
    return conteggio.inGiorni ? u"G"_s : conteggio.inMesi ? u"M"_s : QString();
}

void Esami::ricalcolaScadenze(const Sessione &sessione, const QString &modo)
{
    const QString giorni = Impostazioni::CalcoloInGiorniScadenzaPratica.nome.toString();
    const QString mesi = Impostazioni::CalcoloInMesiScadenzaPratica.nome.toString();
    Transazione transazione(sessione.db);
    // Both settings are removed first, so an empty modo leaves neither and "G" leaves no trace of
    // months. "G" then writes days as 1; "M" writes days as 0 and months as 1.
    sessione.db.esegui(u"DELETE FROM VekGenerali WHERE Nome IN (?, ?)"_s, giorni, mesi);
    if (!modo.isEmpty())
        sessione.impostazioni.ScriviByNome(giorni, modo == u"G" ? u"1"_s : u"0"_s);
    if (modo == u"M")
        sessione.impostazioni.ScriviByNome(mesi, u"1"_s);
    // Runs before the confirmation, so the new way of counting and the new ends are stored
    // together. The report to the user waits until the transaction is closed.
    const Tirocinio::FineRicalcolata fini = Tirocinio::ricalcolaFini(sessione);
    transazione.conferma();
    fini.riferisci(sessione.dialogo);
}
