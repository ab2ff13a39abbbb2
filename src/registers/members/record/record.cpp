/*
 * Reads a member's row together with his place on the register, and saves corrections of both in
 * one transaction. The position is put together from the row, stato_attuale and the history of
 * events; when saving, it comes back from the caller and is compared with a fresh one, so that a
 * correction isn't made on a state that has changed meanwhile. Date, number and section are
 * corrected first in the events and what hangs on them, and each step returns the columns that
 * must follow in ragioniere. These are merged with the user's own changes and written last, and a
 * failure on the way leaves the transaction unconfirmed.
 */
#include "registers/members/record/record.h"

#include "platform/database/row_update.h"
#include "registers/common/people/search_surname.h"
#include "registers/common/people/signers.h"
#include "registers/common/people/supervisor_copies.h"
#include "registers/common/people/web_flag.h"
#include "registers/common/status/event_change.h"
#include "registers/common/status/registration_numbers.h"
#include "registers/common/status/sections.h"
#include "registers/common/status/status_conditions.h"

namespace {

// Who is on no register any more is shown as he left the last one; who is registered from a later day, as he will be.
bool sullElenco(const Sessione &sessione, const Record &iscritto, const Storia &storia)
{
    // The flag in his row or a register he was last on settles the question without a query. Only
    // for who has neither is it left to the lines below.
    if (iscritto.vero(u"fl_iscritto_elenco") || !storia.ultimoRegistro().empty())
        return iscritto.vero(u"fl_iscritto_elenco") || storia.ultimoElenco();
    // With no current state and no past register, a row of stato_attuale flagged for the special
    // list is the one sign that he belongs there.
    return iscritto.testo(u"cd_stato_attuale").isEmpty()
           && sessione.db.esiste(u"SELECT 1 FROM stato_attuale WHERE cd_matr = ? AND fl_iscritto_elenco"_s,
                                 iscritto.valore(u"cd_matr"));
}

// Moves the event that a status comes from: a passage with both its halves, a suspension that ran out by its end. The
// applications follow where they have the same day.
void sposta(Database &db, const Storia &storia, const Storia::Posizione &attuale, QDate data)
{
    // The history was read before the updates, so the dates compared in the loop are still the old
    // ones after the first row has been rewritten. Both halves of a passage are found that way.
    const Storia::Evento &evento = *attuale.evento;
    // The present position began on the day after the suspension ended, so its last day is what
    // has to change: a new date of 10 May stores 9 May as the end, and the start of the suspension
    // stays.
    if (evento.sospende() && attuale.stato != u"SO") {
        db.esegui(u"UPDATE status_ragioniere SET dt_fine_sosp = ? WHERE rowid = ?"_s, data.addDays(-1), evento.riga);
        return;
    }
    // The event itself is matched by its row. The other half of a passage has the same old date
    // but the opposite register and another type; moving one half alone would leave him on both
    // registers or on neither for a time.
    for (const Storia::Evento &altro : storia.eventi()) {
        const bool altraMeta = evento.passaggio() && altro.passaggio() && evento.data == altro.data
                               && evento.elencoSpeciale != altro.elencoSpeciale && evento.tipo != altro.tipo;
        if (altro.riga != evento.riga && !altraMeta)
            continue;
        // The effective date follows for a cancellation, and for a suspension only where one is
        // stored, so an empty one stays empty.
        db.esegui(u"UPDATE status_ragioniere SET dt_evento = ?1, dt_dec_canc = CASE WHEN cd_tip_evento = 'CA' "
                  "OR (cd_mot_evento = 'SO' AND dt_dec_canc IS NOT NULL) THEN ?1 ELSE dt_dec_canc END "
                  "WHERE rowid = ?2"_s,
                  data, altro.riga);
        // Each of the two dates of the application is replaced only if it equals the old date of
        // the position. One that was different on purpose or by procedure is left as it is.
        for (const QString &colonna : {u"dt_istruttoria"_s, u"dt_dec_canc"_s})
            db.esegui(u"UPDATE tb_domande_rag SET %1 = ? WHERE %1 = ? AND rowid = "
                      "(SELECT %2 FROM status_ragioniere WHERE rowid = ?)"_s.arg(colonna, Stato::domanda()),
                      data, attuale.data, altro.riga);
    }
}

// Refuses a date by which another event would count. Returns what follows in the member's row.
QVariantMap cambiaData(const Sessione &sessione, int cdMatr, const SchedaIscritto::Posizione &posizione, QDate data)
{
    // Moves the event first and judges the result afterwards, on a history read again. A refusal
    // leaves salva before its conferma, so the move isn't confirmed.
    const bool elenco = posizione.elencoSpeciale;
    const QDate oggi = sessione.dialogo.oggi();
    const Storia storia = Storia::di(sessione, cdMatr);
    const bool nonAncora = posizione.tipo.isEmpty(); // registered from a later day
    // Who is registered from a later day has no position today, so the history is asked about the
    // day his registration begins.
    const Storia::Posizione attuale = storia.posizione(elenco, nonAncora ? posizione.data : oggi);
    esigi(attuale.evento && attuale.data == posizione.data,
          u"Nello status dell'iscritto non c'è l'evento di questa data: non si può correggere."_s, u"discr"_s);
    sposta(sessione.db, storia, attuale, data);

    const Storia corretta = Storia::di(sessione, cdMatr);
    // A date still to come must be judged on the day it takes effect, a past one by its effect
    // today. If today is 10 March, 1 April is checked on 1 April and 1 February on 10 March.
    const QDate poi = std::max(data, oggi);
    const Storia::Posizione nuova = corretta.posizione(elenco, poi);
    // The same event must still decide his position, from the very date entered, and he may not
    // end up on both registers. The event's own date matters for a suspension that ran out: if it
    // began on 5 May, its end can't be moved so that the next position starts on 3 May.
    esigi(nuova.evento && nuova.evento->riga == attuale.evento->riga && nuova.data == data && nuova.evento->data <= data
              && !(nuova.iscritto() && corretta.posizione(!elenco, poi).iscritto()),
          u"La data deve essere successiva agli altri eventi dello status!"_s, u"discr"_s);
    // Until then he would have the number of the register that he isn't on yet.
    esigi(data <= oggi || !attuale.evento->passaggio(),
          u"Il passaggio è già avvenuto: per rinviarlo occorre eliminarlo e deliberarlo di nuovo!"_s, u"discr"_s);
    // Only a registration or a passage gives the row its registration dates. For a cancellation or
    // a suspension there is nothing to merge.
    if (!attuale.evento->iscrive() && !attuale.evento->passaggio())
        return {};
    QVariantMap iscrizioni{{u"dt_iscrizione"_s, data}}; // of who was never on the Ravi too
    // Each register has its own column, filled from its last registration up to that day. Where
    // there is none on the first, dt_iscrizione keeps the new date set above.
    for (const bool registro : {false, true}) {
        const Storia::Evento *ultima = corretta.ultimo(
            [registro](const Storia::Evento &evento) { return evento.iscrive() && evento.elencoSpeciale == registro; },
            poi);
        if (ultima)
            iscrizioni[registro ? u"dt_iscrizione_elenco"_s : u"dt_iscrizione"_s] = ultima->data;
    }
    return iscrizioni;
}

// Events and applications of the same number follow; those with a number he had before, or has on the other register,
// keep it.
QVariantMap cambiaNumero(Database &db, int cdMatr, const SchedaIscritto::Posizione &posizione, int numero)
{
    // The old number is part of each condition below. If 120 becomes 125, events with 120 change
    // and an earlier one with 87 doesn't.
    const int vecchio = posizione.numero;
    const QString registro = posizione.elencoSpeciale ? u"EL"_s : u"AL"_s;
    db.esegui(u"UPDATE status_ragioniere SET nr_collegio = ? WHERE cd_matr = ? AND cd_evento = ? AND nr_collegio = ?"_s,
              numero, cdMatr, registro, vecchio);
    // An application without a motive counts as one for the register being corrected; one for the
    // other register is left alone.
    db.esegui(u"UPDATE tb_domande_rag SET nr_collegio = ? WHERE cd_matr = ? AND nr_collegio = ? "
              "AND COALESCE(cd_mot_domanda, ?) = ?"_s,
              numero, cdMatr, vecchio, registro, registro);
    if (!posizione.elencoSpeciale)
        return {{u"nr_collegio"_s, numero}};
    // On the special list the number is kept in two columns, in the events as well as in his row,
    // and both must agree.
    db.esegui(u"UPDATE status_ragioniere SET nr_elenco = ? WHERE cd_matr = ? AND cd_evento = 'EL' AND nr_elenco = ?"_s,
              numero, cdMatr, vecchio);
    return {{u"nr_collegio"_s, numero}, {u"nr_elenco"_s, numero}};
}

// Corrects the section letter and the number within it where the old pair is stored, and returns
// the two columns for his row.
QVariantMap cambiaSezione(const Sessione &sessione, int cdMatr, const SchedaIscritto::Posizione &posizione,
                          const SchedaIscritto::NumeroSezione &nuovo)
{
    Database &db = sessione.db;
    const auto &[lettera, numero] = posizione.sezione;
    // A missing letter or number compares as an empty string and 0, the values that stand for no
    // section in NumeroSezione too.
    db.esegui(u"UPDATE status_ragioniere SET \"Set\" = ?, nr_sezione = ? WHERE cd_matr = ? AND cd_evento = ? "
              "AND COALESCE(\"Set\", '') = ? AND COALESCE(nr_sezione, 0) = ?"_s,
              testoONull(nuovo.lettera), nuovo.numero, cdMatr, posizione.elencoSpeciale ? u"EL"_s : u"AL"_s, lettera,
              numero);
    // Unlike the update above, this one looks at both registers and at the letter alone, whatever
    // the number, but only at events that take effect after today.
    if (nuovo.lettera != lettera) // a passage decided for a later day would take him back
        db.aggiorna(u"status_ragioniere"_s, {{u"Set"_s, testoONull(nuovo.lettera)}, {u"nr_sezione"_s, nuovo.numero}},
                    {u"cd_matr = ? AND cd_evento IN ('AL', 'EL') AND \"Set\" = ? AND %1 > ?"_s.arg(Stato::decorrenza()),
                     {cdMatr, lettera, sessione.dialogo.oggi()}});
    // These rows hold no number, only the letter; when just the number was corrected they are
    // rewritten with the same value.
    db.esegui(u"UPDATE Settori_Rag SET Sezione = ? WHERE cd_matr = ? AND Sezione = ?"_s, nuovo.lettera, cdMatr,
              lettera);
    return {{u"Set"_s, testoONull(nuovo.lettera)}, {u"nr_sezione"_s, nuovo.numero}};
}

} // namespace

// The result is empty when no row has this key, for instance because another user deleted the
// member.
std::optional<Record> SchedaIscritto::leggi(Database &db, int cdMatr)
{
    return db.primaRiga(u"SELECT * FROM ragioniere WHERE cd_matr = ?"_s, cdMatr);
}

SchedaIscritto::Posizione SchedaIscritto::posizione(const Sessione &sessione, const Record &iscritto)
{
    Database &db = sessione.db;
    const Storia storia = Storia::di(sessione, iscritto.intero(u"cd_matr"));
    const bool elenco = sullElenco(sessione, iscritto, storia);
    const QString registro = elenco ? u"EL"_s : u"AL"_s;
    // Type, motive and date come from stato_attuale, with the descriptions looked up beside them.
    // A row of the special list is taken by his key alone, while one of the other register must
    // also have his nr_albo.
    const auto stato = db.primaRiga(
        u"SELECT *, "
        "(SELECT ds_tip_evento FROM tipo_evento t WHERE t.cd_evento = ? AND t.cd_tip_evento = cd_tip_evento_al) tipo, "
        "(SELECT ds_mot_evento FROM motivo_evento m WHERE m.cd_evento = ? AND m.cd_tip_evento = cd_tip_evento_al "
        "AND m.cd_mot_evento = cd_mot_evento_al) motivo, "
        "(SELECT ds_mot_evento FROM motivo_evento m WHERE m.cd_evento = 'PE' AND m.cd_tip_evento = cd_tip_evento_pe "
        "AND m.cd_mot_evento = cd_mot_evento_pe) pensione FROM stato_attuale "
        "WHERE cd_matr = ? AND fl_iscritto_elenco = ? AND (fl_iscritto_elenco OR nr_albo = ?)"_s,
        registro, registro, iscritto.valore(u"cd_matr"), elenco, iscritto.intero(u"nr_albo"));
    // No row means no position yet: presente stays false, and salva then ignores number, date and
    // section.
    if (!stato)
        return {.elencoSpeciale = elenco};
    // Numbers and sections are taken from the history, not from his row, so they are those of the
    // register chosen above.
    const Storia::Iscrizione sua = storia.iscrizione(elenco);
    Posizione posizione{
        .presente = true,
        .elencoSpeciale = elenco,
        .tipo = stato->testo(u"cd_tip_evento_al"),
        .motivo = stato->testo(u"cd_mot_evento_al"),
        .descrizione = stato->testo(u"tipo") + u'\n' + stato->testo(u"motivo"),
        .data = stato->data(elenco ? u"dt_evento_el" : u"dt_evento_al"),
        .numero = sua.numero,
        .sezione = {sua.sezione.lettera, sua.sezione.numero},
        .seconda = {sua.seconda.lettera, sua.seconda.numero},
    };
    // The type of the pension event decides. The value is set even if its motive has no
    // description, and the window shows him as retired by the value being there.
    if (!stato->testo(u"cd_tip_evento_pe").isEmpty())
        posizione.pensione = stato->testo(u"pensione");
    return posizione;
}

// Runs both on its own, for a field stored at once, and inside the transaction of salva.
void SchedaIscritto::memorizza(const Sessione &sessione, Record &letto, const QVariantMap &colonne)
{
    const int cdMatr = letto.intero(u"cd_matr");
    Transazione transazione(sessione.db);
    // The row goes first because the helpers below get only his key and so have to find the new
    // data in the database.
    aggiornaLetta(sessione.db, u"ragioniere"_s, letto, colonne, {u"cd_matr = ?"_s, {cdMatr}});
    if (colonne.contains(u"ds_cognome"_s))
        CognomeRicerca::aggiorna(sessione.db, cdMatr);
    if (colonne.contains(u"ds_cognome"_s) || colonne.contains(u"ds_nome"_s))
        Firmatario::aggiornaNome(sessione.db, cdMatr);
    // These are brought up to date whichever columns changed, even when the map is empty.
    CopieProfessionista::aggiorna(sessione.db, u"C", cdMatr);
    FlagWeb::imposta(sessione, cdMatr);
    FlagWeb::impostaChiLoNomina(sessione.db, u"C", cdMatr, colonne);
    transazione.conferma();
    // The caller's record must match the stored row again, since later changes are compared with
    // it.
    letto = *leggi(sessione.db, cdMatr);
}

bool SchedaIscritto::numeroLibero(const Sessione &sessione, const Record &iscritto, int numero)
{
    // Numbers are compared within one nr_albo, and his own rows don't count. If somebody else is
    // to be registered with 40 next month, 40 is taken already today.
    return !sessione.db.esiste(
        u"SELECT 1 FROM (SELECT cd_matr, nr_albo, nr_collegio FROM ragioniere UNION ALL "
        "SELECT cd_matr, nr_albo, nr_collegio FROM status_ragioniere WHERE cd_tip_evento = 'IS' AND dt_evento > ?) "
        "WHERE nr_collegio = ? AND nr_albo = ? AND cd_matr <> ?"_s,
        sessione.dialogo.oggi(), numero, iscritto.intero(u"nr_albo"), iscritto.intero(u"cd_matr"));
}

bool SchedaIscritto::numeroLibero(const Sessione &sessione, const Record &iscritto, const NumeroSezione &sezione)
{
    // Numbers are counted separately for each section, so the letter is needed as well as the
    // number.
    return !NumeriIscrizione::dellaSezione(sessione, iscritto.intero(u"nr_albo"), sezione.lettera)
                .usato(sezione.numero, iscritto.intero(u"cd_matr"));
}

void SchedaIscritto::salva(const Sessione &sessione, Record &letto, const Posizione &posizione,
                           const Modifiche &modifiche)
{
    Database &db = sessione.db;
    Transazione transazione(db);
    QVariantMap colonne = modifiche.colonne;
    // Without a position nothing can differ: the values the window sends then come from empty
    // fields. A section that isn't given counts as unchanged.
    const bool dataCambiata = posizione.presente && modifiche.data != posizione.data;
    const bool numeroCambiato = posizione.presente && modifiche.numero != posizione.numero;
    const bool sezioneCambiata = posizione.presente && modifiche.sezione && *modifiche.sezione != posizione.sezione;
    // The comparison covers the whole position, not just the part being corrected. If it fails,
    // nothing has been written yet, so the other columns aren't saved either.
    const auto adesso = leggi(db, letto.intero(u"cd_matr"));
    if ((dataCambiata || numeroCambiato || sezioneCambiata)
        && (!adesso || SchedaIscritto::posizione(sessione, *adesso) != posizione))
        throw Errore(u"Lo stato dell'iscritto è cambiato nel frattempo: numero e data non sono stati modificati.\n"
                     "Annullare e riaprire la modifica per vedere lo stato attuale."_s);
    // Must be created before the first event is touched and concluded after his row is written,
    // since the corrections lie in between.
    const CambioEventi cambio(sessione, letto.intero(u"cd_matr"));
    if (dataCambiata) {
        // On a key that is in both maps, insert lets the value derived from the events win over
        // the one from the caller.
        colonne.insert(cambiaData(sessione, letto.intero(u"cd_matr"), posizione, modifiche.data));
        // Written by the same decision, unless he had been registered elsewhere before.
        if (posizione.tipo != u"CA" && letto.data(u"dt_prima_iscrizione") == posizione.data)
            colonne[u"dt_prima_iscrizione"_s] = modifiche.data;
    }
    if (numeroCambiato) {
        // The window has checked this before, but another user may have taken the number since;
        // here it is checked in the same transaction that writes it.
        if (!numeroLibero(sessione, letto, modifiche.numero))
            throw Errore(u"Il n° di iscrizione è già presente nell'albo !"_s);
        colonne.insert(cambiaNumero(db, letto.intero(u"cd_matr"), posizione, modifiche.numero));
    }
    if (sezioneCambiata) {
        if (!numeroLibero(sessione, letto, *modifiche.sezione))
            throw Errore(u"Il n° di iscrizione è già presente nell'albo !"_s);
        colonne.insert(cambiaSezione(sessione, letto.intero(u"cd_matr"), posizione, *modifiche.sezione));
    }
    // Runs even if no position changed, and takes the user's columns together with those returned
    // above.
    memorizza(sessione, letto, colonne);
    if (dataCambiata || numeroCambiato || sezioneCambiata) {
        cambio.concludi();
        // A new number in the same section doesn't change what depends on the letter.
        if (sezioneCambiata && modifiche.sezione->lettera != posizione.sezione.lettera)
            Sezioni::aggiorna(sessione, letto.intero(u"cd_matr"));
        // The steps after memorizza may have touched his row again, so the record is read once
        // more for the caller.
        letto = *leggi(db, letto.intero(u"cd_matr"));
    }
    // Comes last, so that events, applications, sections and row are confirmed together or not at
    // all.
    transazione.conferma();
}

void SchedaIscritto::registraVariazioneEppi(Database &db, int cdMatr, QDate cambio, const QVariant &stato,
                                            const QVariant &iscrizione)
{
    Transazione transazione(db);
    // Numbers run separately for each member and are found by the statement that inserts. MAX over
    // no rows gives NULL, so the first entry gets 1; after 1 and 2 comes 3.
    db.esegui(u"INSERT INTO variazioni_eppi (cd_matr, progressivo, dt_cambio, stato, dt_iscrizione) "
              "SELECT ?, COALESCE(MAX(progressivo), 0) + 1, ?, ?, ? FROM variazioni_eppi WHERE cd_matr = ?"_s,
              cdMatr, cambio, stato, iscrizione, cdMatr);
    transazione.conferma();
}
