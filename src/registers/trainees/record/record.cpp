/*
 * Sums up a trainee's situation from his events, and saves his record together with the data that
 * depend on it. situazione() goes through the current events in order and returns a wording, a
 * total of days and two flags. The two save functions write the changed columns against the record
 * as read and then update the dependent rows, all in one transaction, so a failure midway stores
 * nothing.
 */
#include "registers/trainees/record/record.h"

#include "platform/database/row_update.h"
#include "registers/common/people/further_addresses.h"
#include "registers/common/people/web_flag.h"
#include "registers/common/status/traineeship.h"
#include "registers/trainees/dates/report_due.h"

namespace {

QString inParole(const QString &evento, const QString &stato, bool perAltraOperazione)
{
    QHash<QString, QString> eventi{
        {u"IS"_s, u"Iscritto"_s},   {u"FP"_s, u"Fine pratica"_s},
        {u"PD"_s, u"Sospeso"_s},    {u"IN"_s, u"Pratica interrotta"_s},
        {u"CA"_s, u"Cancellato"_s}, {u"NI"_s, u"Accesso diretto all'Esame di Abilitazione"_s}};
    QHash<QString, QString> stati{{u"IS"_s, u"Iscritto "_s},
                                  {u"CA"_s, u"Cancellato "_s},
                                  {u"PD"_s, u"Sospeso "_s},
                                  {u"FP"_s, u"Fine Pratica "_s},
                                  {u"IN"_s, u"Pratica Interrotta "_s}};
    if (perAltraOperazione) {
        eventi[u"ES"_s] = u"Fine pratica"_s;
        // Inserting a hash replaces the values of keys already there, so "IN" takes the shorter
        // wording. A code missing from the tables gives an empty text.
        stati.insert({{u"ES"_s, u"Fine Pratica "_s}, {u"IN"_s, u"Prat. Interrotta "_s}});
    }
    return evento == u"RE" ? stati.value(stato) : eventi.value(evento); // a report changes no state
}

// It is the effective date of one event: the latest registration that had the old one. The event's own date is that of
// the deliberation, and follows only where the two were the same.
void spostaIscrizione(Database &db, int cdMatr, QDate vecchia, QDate nuova)
{
    // Moving 1 March to 10 March changes both dates of a registration that had 1 March twice, but
    // only dt_finale if the deliberation was on 20 February. Without an old date the latest
    // registration is taken whatever its dates. The subquery may find several rows; SQLite uses
    // the first, here the highest cd_prg.
    db.esegui(u"UPDATE status_praticante SET dt_finale = ?1, "
              "dt_evento = IIF(dt_evento IS NULL OR ?2 IS NULL OR dt_evento = ?2, ?1, dt_evento) "
              "WHERE rowid = (SELECT rowid FROM status_praticante WHERE cd_matr = ?3 AND %1 "
              "AND (?2 IS NULL OR COALESCE(dt_finale, dt_evento, ?2) = ?2) ORDER BY cd_prg DESC)"_s.arg(
                  Tirocinio::iscrizione),
              nuova, vecchia, cdMatr);
    // The current state has a single date, and moves only if it is itself a registration with the
    // old date or with none.
    db.esegui(u"UPDATE stato_attuale_prat SET dt_evento = ?1 WHERE cd_matr = ?2 AND %1 "
              "AND (?3 IS NULL OR COALESCE(dt_evento, ?3) = ?3)"_s.arg(Tirocinio::iscrizione),
              nuova, cdMatr, vecchia);
}

// Prints must not show the last supervisor's section and number beside the new one's name.
void seguiProfessionista(Database &db, int cdMatr)
{
    // When the supervisor isn't of class 'C' or isn't found, the subquery has no row and both
    // columns become null, which clears the old values.
    db.esegui(u"UPDATE praticante SET (sezione_prof, nr_sezione_prof) = (SELECT r.\"Set\", r.nr_sezione "
              "FROM ragioniere r WHERE r.cd_matr = cd_matr_prof AND cd_classe_prof = 'C') WHERE cd_matr = ?"_s,
              cdMatr);
}

} // namespace

Praticanti::Situazione Praticanti::situazione(Database &db, const Record &praticante, bool perAltraOperazione)
{
    const QString stato = praticante.testo(u"cd_stato_corr");
    // Each event replaces this, so the last one gives the wording; with no events the stored state
    // stands.
    QString ultimo = stato;
    Situazione sua;
    for (const Riga &evento :
         db.righe(u"SELECT * FROM status_praticante e WHERE cd_matr = ? AND %1 ORDER BY cd_prg"_s.arg(
                      Tirocinio::sqlAttuale(u"e"_s)),
                  praticante.valore(u"cd_matr"))) {
        ultimo = evento.testo(u"cd_tip_evento");
        // Once set it stays set, even if other events follow, unlike accessoDiretto, which looks
        // at the last event alone. Days add up as well: training events of 10 and 15.5 days give
        // 25.5.
        sua.praticaFinita |= ultimo == u"FP" && evento.testo(u"cd_evento") == u"PR";
        if (evento.testo(u"cd_mot_evento") == u"EF")
            sua.giorniFormativi += evento.reale(u"nr_giorni");
    }
    sua.stato = inParole(ultimo, stato, perAltraOperazione);
    sua.accessoDiretto = ultimo == u"NI";
    return sua;
}

Tirocinio::FineRicalcolata Praticanti::salvaScheda(const Sessione &sessione, Record &letto, QVariantMap cambiate)
{
    Database &db = sessione.db;
    const int cdMatr = letto.intero(u"cd_matr");
    if (cambiate.isEmpty())
        return {letto.data(u"dt_fine_pratica")};
    // Comes after the test for no changes, so this default goes along with a real change but never
    // causes a save by itself.
    if (sessione.edizione.e({u"LUMERADO"}) && letto.nullo(u"iscr_cassa") && !cambiate.contains(u"iscr_cassa"_s))
        cambiate[u"iscr_cassa"_s] = 2; // "Sconosciuto", as it was shown

    Transazione transazione(db);
    aggiornaLetta(db, u"praticante"_s, letto, cambiate, {u"cd_matr = ?"_s, {cdMatr}});
    // Runs after the row is written, because the statement reads the new supervisor from the row
    // itself.
    if (cambiate.contains(u"cd_matr_prof"_s) || cambiate.contains(u"cd_nr_collegio"_s))
        seguiProfessionista(db, cdMatr);
    if (cambiate.contains(u"dt_iscrizione"_s))
        spostaIscrizione(db, cdMatr, letto.data(u"dt_iscrizione"), cambiate[u"dt_iscrizione"_s].toDate());
    // The recalculations receive only the key, so the changed columns and the moved registration
    // must already be in the database. The report's due date follows the recalculated end for the
    // same reason.
    const Tirocinio::FineRicalcolata fine = Tirocinio::ricalcolaFinePratica(sessione, cdMatr);
    db.esegui(u"UPDATE praticante SET dt_scadenza_relazione = ? WHERE cd_matr = ?"_s,
              Tirocinio::ScadenzaRelazionePraticante(sessione, cdMatr), cdMatr);
    FlagWeb::impostaClasse(sessione, u"P", cdMatr);
    FlagWeb::impostaChiLoNomina(db, u"P", cdMatr, cambiate);
    transazione.conferma();
    return fine;
}

void Praticanti::salvaRecapiti(const Sessione &sessione, Record &letto, const QVariantMap &cambiate)
{
    Database &db = sessione.db;
    const int cdMatr = letto.intero(u"cd_matr");
    Transazione transazione(db);
    // Unlike salvaScheda(), this recalculates no dates and runs even when no column has changed.
    aggiornaLetta(db, u"praticante"_s, letto, cambiate, {u"cd_matr = ?"_s, {cdMatr}});
    AltriRecapiti::seguiScelta(db, u"P"_s, cdMatr, cambiate);
    FlagWeb::impostaClasse(sessione, u"P", cdMatr);
    transazione.conferma();
}
