/*
 * Writes, lists and takes back the events in status_ragioniere, and brings the member's row in
 * ragioniere into line with them. daDomanda turns a decided application into an event. An event
 * picked from the storico list is read again by rileggi, checked by daEliminare and deleted by
 * eliminaUltimo, after which aggiornaPosizione restores numbers and dates if a registration or
 * passage went. periodo and esigiIscritto work on a Storia already loaded and write nothing;
 * decisions use them to test their dates beforehand.
 */
#include "registers/procedures/events.h"

#include "platform/values/format.h"
#include "registers/common/status/event_change.h"
#include "registers/common/status/law818.h"
#include "registers/common/status/status_conditions.h"
#include "registers/procedures/applications.h"
#include "registers/procedures/offices.h"

void Eventi::daDomanda(Database &db, qint64 domanda, QDate data, std::optional<int> sospensione)
{
    // Apart from the date and the suspension, everything is copied from the stored rows, so the
    // outcome and the member's new numbers must be written before. cd_evento, which tells the
    // registers apart as AL or EL, comes from cd_mot_domanda. The application and the member's row
    // must share cd_matr, or the join finds nothing and no event is inserted. nr_elenco is filled
    // only for the special list.
    db.esegui(
        u"INSERT INTO status_ragioniere (cd_matr, cd_evento, cd_tip_evento, cd_mot_evento, dt_evento, dt_dec_canc, "
        "dt_fine_sosp, fl_iscritto_elenco, nr_albo, nr_collegio, nr_elenco, \"Set\", nr_sezione, nr_protocollo, "
        "dt_protocollo, nr_sospensione) SELECT r.cd_matr, d.cd_mot_domanda, d.cd_tipo_domanda, d.cd_mot_evento, ?, "
        "d.dt_dec_canc, d.dt_fine_sosp, d.fl_iscritto_elenco, d.nr_albo, d.nr_collegio, "
        "CASE WHEN d.fl_iscritto_elenco THEN r.nr_elenco END, r.\"Set\", r.nr_sezione, d.nr_protocollo, "
        "d.dt_protocollo, ? FROM tb_domande_rag d JOIN ragioniere r USING (cd_matr) WHERE d.rowid = ?"_s,
        data, sospensione, domanda);
}

void Eventi::aggiornaPosizione(Database &db, const Record &evento, QDate oggi)
{
    // Builds the SQL for a value of the latest registration on one register up to oggi. SO and RS
    // are left out, so that a suspension or its end doesn't pass for a new registration.
    const auto ultima = [oggi](const QString &valore, const QString &registro) {
        return Stato::ultimoEvento(valore, u"ragioniere.cd_matr"_s,
                                   u"evento.cd_evento = '%1' AND evento.cd_tip_evento = 'IS' "
                                   "AND evento.cd_mot_evento NOT IN ('SO', 'RS')"_s.arg(registro),
                                   oggi);
    };
    // Numbers and section keep their present value where the event has none. The two dates and
    // nr_elenco have no such fallback in the outer statement: they follow the registrations that
    // are found. In nr_elenco the present number only stands in for a registration event without
    // one.
    db.esegui(u"UPDATE ragioniere SET nr_collegio = COALESCE(?1, nr_collegio), \"Set\" = COALESCE(?2, \"Set\"), "
              "nr_sezione = COALESCE(?3, nr_sezione), dt_iscrizione = "_s
                  + ultima(u"evento.dt_evento"_s, u"AL"_s) + u", dt_iscrizione_elenco = "_s
                  + ultima(u"evento.dt_evento"_s, u"EL"_s) + u", nr_elenco = "_s
                  + ultima(u"COALESCE(evento.nr_elenco, ragioniere.nr_elenco)"_s, u"EL"_s) + u" WHERE cd_matr = ?4"_s,
              evento.valore(u"nr_collegio"), evento.valore(u"Set"), evento.valore(u"nr_sezione"),
              evento.valore(u"cd_matr"));
    Domande::aggiornaSegni(db, evento.intero(u"cd_matr"));
}

Eventi::Periodo Eventi::periodo(const Storia &storia, bool elencoSpeciale, QDate inizio)
{
    Periodo periodo;
    for (const Storia::Evento &evento : storia.eventi()) {
        // A cancellation is skipped if it takes effect after inizio. With the default, the last
        // day of 9999, that leaves out none in practice.
        if (!storia.suo(evento) || evento.elencoSpeciale != elencoSpeciale
            || (evento.cancella() && evento.dal > inizio))
            continue;
        // primo needs the test because an invalid date sorts lowest and would win each std::min.
        // In ultimo it loses each std::max, so the first event replaces it. Events of 1 March 2015
        // and 10 June 2020 give these two days in whatever order they come.
        periodo.primo = periodo.primo.isValid() ? std::min(periodo.primo, evento.data) : evento.data;
        periodo.ultimo = std::max(periodo.ultimo, evento.data);
    }
    return periodo;
}

void Eventi::esigiIscritto(const Storia &storia, bool elencoSpeciale, QDate dal)
{
    esigi(storia.posizione(elencoSpeciale).iscritto(), Domande::nonIscritto);
    // If today is 10 May, a decision from 1 April is tested on 10 May and one from 1 June on 1
    // June. The second test thus finds a cancellation already entered for 20 May, which the test
    // for today lets through.
    const Storia::Posizione allora = storia.posizione(elencoSpeciale, std::max(dal, storia.oggi()));
    esigi(allora.iscritto(), u"Il nominativo non è più iscritto nel registro dal %1!"_s.arg(testoData(allora.data)));
}

QString Eventi::senzaEffetto(QDate evento)
{
    return u"La delibera non avrebbe effetto: la data deve essere successiva all'evento del %1 già registrato!"_s.arg(
        testoData(evento));
}

void Eventi::chiediVariazione818(const Sessione &sessione, int cdMatr)
{
    // Without a code there is nothing to tell, so the user isn't asked. A NULL gives an empty text
    // here too.
    if (sessione.db.valore(u"SELECT legge818 FROM ragioniere WHERE cd_matr = ?"_s, cdMatr).toString().isEmpty())
        return;
    if (confermaVariazione818(sessione.dialogo))
        sessione.db.esegui(u"UPDATE ragioniere SET dt_modifica818 = ? WHERE cd_matr = ?"_s, sessione.dialogo.oggi(),
                           cdMatr);
}

Condizione Eventi::storico(int cdMatr)
{
    // data is the day of effect and sorts the list, with the higher row first on the same day.
    // dt_evento is returned as well because rileggi needs it to recognise the event. The LEFT
    // JOINs keep events that have no description, and COALESCE keeps one missing part from making
    // the whole text NULL. Types not found in tipo_evento take their text from tb_cariche.
    return {u"SELECT status_ragioniere.rowid AS riga, cd_matr, cd_tip_evento, dt_evento, "_s + Stato::decorrenza()
                + u" AS data, CASE cd_evento WHEN 'AL' THEN 'Ravi' WHEN 'EL' THEN 'Elenco Speciale' END AS registro, "
                  "TRIM(COALESCE(ds_tip_evento, ds_carica, '') || '  ' || COALESCE(ds_mot_evento, '') || ' ' || "
                  "COALESCE((SELECT ds_motivo FROM tb_domande_rag WHERE rowid = "_s
                + Stato::domanda()
                + u"), '') || CASE WHEN status_ragioniere.dt_fine_sosp IS NULL THEN '' ELSE ' sino al ' || "
                  "strftime('%d/%m/%Y', status_ragioniere.dt_fine_sosp) END) AS evento FROM status_ragioniere "
                  "LEFT JOIN tipo_evento USING (cd_evento, cd_tip_evento) "
                  "LEFT JOIN motivo_evento USING (cd_evento, cd_tip_evento, cd_mot_evento) "
                  "LEFT JOIN (SELECT cd_tip_evento, ds_tip_evento AS ds_carica FROM tb_cariche) USING (cd_tip_evento) "
                  "WHERE cd_matr = ? ORDER BY data DESC, riga DESC"_s,
            {cdMatr}};
}

void Eventi::elimina(Database &db, qint64 evento)
{
    Transazione transazione(db);
    // The application goes first, because its row is found through the event.
    db.esegui(u"DELETE FROM tb_domande_rag WHERE rowid = (SELECT %1 FROM status_ragioniere WHERE rowid = ?)"_s.arg(
                  Stato::domanda()),
              evento);
    db.esegui(u"DELETE FROM status_ragioniere WHERE rowid = ?"_s, evento);
    transazione.conferma();
}

Record Eventi::rileggi(Database &db, const Record &elencato)
{
    // IS also matches when both sides are NULL, which an equals sign would not. Comparing member,
    // type and date besides the row number shows whether the row still holds the event that the
    // list showed.
    const auto evento = db.primaRiga(
        u"SELECT * FROM status_ragioniere WHERE rowid = ? AND cd_matr = ? AND cd_tip_evento IS ? AND dt_evento IS ?"_s,
        elencato.valore(u"riga"), elencato.valore(u"cd_matr"), elencato.valore(u"cd_tip_evento"),
        elencato.valore(u"dt_evento"));
    esigi(evento.has_value(), u"L'evento è stato modificato o eliminato da un altro utente."_s);
    return *evento;
}

QList<qint64> Eventi::daEliminare(Database &db, const Record &elencato)
{
    const qint64 evento = elencato.lungo(u"riga");
    const Record scelto = rileggi(db, elencato);
    const int cdMatr = scelto.intero(u"cd_matr");
    // Sorted by day of effect, newest first, with the higher row first on the same day. The tests
    // below rely on this order.
    const auto eventi =
        db.tutte(u"SELECT rowid AS riga, nr_protocollo, dt_protocollo, cd_mot_evento FROM status_ragioniere "
                 "WHERE cd_matr = ? AND cd_evento IN ('AL', 'EL') ORDER BY "_s
                     + Stato::decorrenza() + u" DESC, rowid DESC"_s,
                 cdMatr);
    const QString motivo = scelto.testo(u"cd_mot_evento");
    const bool passaggio = motivo == u"TE" || motivo == u"TA";
    // The halves of a passage are recognised by their motive, TE or TA, together with the same
    // protocol number and date.
    const auto insieme = [&](const Record &altro) {
        return altro.lungo(u"riga") == evento
               || (passaggio && QStringList{u"TE"_s, u"TA"_s}.contains(altro.testo(u"cd_mot_evento"))
                   && altro.valore(u"nr_protocollo") == scelto.valore(u"nr_protocollo")
                   && altro.valore(u"dt_protocollo") == scelto.valore(u"dt_protocollo"));
    };
    // Zero means that the chosen event isn't one of AL or EL.
    const size_t quanti = size_t(std::ranges::count_if(eventi, insieme));
    esigi(quanti > 0, u"Da qui si possono eliminare soltanto iscrizioni e cancellazioni!"_s);
    // The events that go together must also be the newest ones. In a history of TA, TE, IS, newest
    // first, choosing TA counts two and the first two match. With a later event on top, the first
    // two no longer both match and the deletion is refused.
    esigi(std::ranges::all_of(eventi | std::views::take(quanti), insieme),
          u"Si può eliminare soltanto l'ultimo evento!"_s);
    esigi(motivo != u"SO" && motivo != u"RS",
          u"Le sospensioni e le loro revoche si eliminano dalla Gestione pratiche!"_s);
    // At least one event has to remain.
    esigi(quanti < eventi.size(), u"La prima iscrizione non può essere eliminata!"_s);

    QList<qint64> righe;
    for (const Record &riga : eventi | std::views::take(quanti))
        righe << riga.lungo(u"riga");
    return righe;
}

void Eventi::eliminaUltimo(const Sessione &sessione, const Record &elencato)
{
    Database &db = sessione.db;
    Transazione transazione(db);
    // The checks run inside the same transaction as the deletions that rely on them.
    const QList<qint64> righe = daEliminare(db, elencato);
    const Record scelto = rileggi(db, elencato);
    const int cdMatr = scelto.intero(u"cd_matr");
    const QString motivo = scelto.testo(u"cd_mot_evento");
    // Has to exist before the first event is deleted, and is concluded once the record is right
    // again.
    const CambioEventi cambio(sessione, cdMatr);
    // The event before the registration that goes says what he had by then, also after a change of section.
    const Record prima = *db.primaRiga(
        u"SELECT * FROM status_ragioniere WHERE cd_matr = ? AND cd_evento IN ('AL', 'EL') AND NOT (cd_tip_evento = "
        "'IS' AND rowid IN (SELECT value FROM json_each(?))) ORDER BY nr_collegio > 0 DESC, %1 DESC, rowid DESC"_s.arg(
            Stato::decorrenza()),
        cdMatr, comeElenco(QVariantList(righe.begin(), righe.end())));
    // prima was read before this loop because it can be one of the rows that go: the query leaves
    // out only the registrations among them, so the cancelling half of a passage may supply the
    // old numbers. Events with a positive nr_collegio come before the others there, and then the
    // latest.
    for (const qint64 riga : righe)
        elimina(db, riga);
    // Taking back a plain cancellation changes none of the numbers, so the record is left alone.
    if (motivo == u"TE" || motivo == u"TA" || scelto.testo(u"cd_tip_evento") == u"IS")
        aggiornaPosizione(db, prima, sessione.dialogo.oggi());
    // Undoes what cancella wrote for this motive: the mark and the date of death both go.
    if (motivo == u"DE")
        db.esegui(u"UPDATE ragioniere SET fl_decesso = 'N', dt_decesso = NULL WHERE cd_matr = ?"_s, cdMatr);
    cambio.concludi();
    Cariche::dopoUnEvento(sessione, cdMatr);
    // Confirmed only here, so events, record and offices change together.
    transazione.conferma();
}
