/*
 * Turns a decision on a traineeship into database rows and back again. attoDi maps an operation to
 * the columns of one application and one event; registra adds both and moves the trainee's state,
 * correggi rewrites them in place, and deliberaDi rebuilds the decision from an event's row.
 * Recognised days are the exception, with an event but no application. Both writing paths run in a
 * transaction and finish by recomputing the dates, since these depend on the events. A pause is an
 * event paired with its resumption by cd_prg, so its lookups depend on the current numbering.
 */
#include "registers/trainee_procedures/events/status_deliberations.h"

#include "core/operations.h"
#include "registers/common/status/traineeship.h"
#include "registers/procedures/applications.h"
#include "registers/trainee_procedures/events/event_writer.h"
#include "registers/trainees/dates/course.h"
#include "registers/trainees/dates/report_due.h"
#include "registers/trainees/trainee.h"

using namespace Operazioni;
using namespace EventiPrat;

namespace {

// What a decision writes: its application, its event, and the day from which the event is the trainee's state.
struct Atto
{
    // Just the columns particular to the decision; cambiaStato lays them over its own defaults.
    QVariantMap domanda;
    Evento evento;
};

QString motivoDi(const Delibera &d)
{
    // A decision without a motive counts as 09, the one whose reason is the note.
    return d.motivo.isEmpty() ? u"09"_s : d.motivo;
}

QVariantMap domandaInterruzione(const Delibera &d)
{
    // The search compares the codes, the second of each pair. Motive 02 writes "Malattia" to the
    // application, while 09 or an unknown code writes the first 100 characters of the note. voce
    // is dereferenced only when scritto is false, hence not at end().
    const auto voce = std::ranges::find(motiviInterruzione(), d.motivo, &std::pair<QString, QString>::second);
    const bool scritto = d.motivo == u"09" || voce == motiviInterruzione().end();
    return {{u"cd_data_pres"_s, d.data},
            {u"dt_istruttoria"_s, d.dal},
            {u"dt_dec_canc"_s, d.al},
            {u"ds_motivo"_s, scritto ? d.nota.left(100) : voce->first}};
}

Atto interruzione(const Delibera &d)
{
    // The note is kept only with motive 09. The window relies on this when it decides whether a
    // resumption has a note to show.
    return {domandaInterruzione(d),
            {u"IN"_s,
             motivoDi(d),
             {{u"dt_delibera"_s, d.data},
              {u"dt_evento"_s, d.dal},
              {u"dt_finale"_s, d.al},
              {u"ds_note"_s, motivoDi(d) == u"09" ? d.nota : u""_s}}}};
}

Atto sospensione(const Delibera &d)
{
    // No day of decision is stored for a suspension. The event keeps the whole note, the
    // application its first 100 characters.
    return {{{u"dt_istruttoria"_s, d.dal}, {u"dt_dec_canc"_s, d.al}, {u"ds_motivo"_s, d.nota.left(100)}},
            {u"PD"_s, u"PD"_s, {{u"dt_evento"_s, d.dal}, {u"dt_finale"_s, d.al}, {u"ds_note"_s, d.nota}}}};
}

Atto ripresa(const Delibera &d)
{
    // Serves both kinds of resumption: RI ends an IN event, RD ends a PD event, and pausaAperta
    // searches by the same pairs.
    return {{{u"dt_istruttoria"_s, d.dal}},
            {u"IS"_s, d.operazione == RipresaPratica ? u"RI"_s : u"RD"_s, {{u"dt_evento"_s, d.dal}}}};
}

Atto finePratica(const Delibera &d)
{
    // The days change places here: dt_evento is the day of the decision and dt_finale the day of
    // effect, whereas in the other acts dt_evento is the first day. deliberaDi has to read them
    // back the same way.
    return {{{u"dt_istruttoria"_s, d.data}, {u"dt_dec_canc"_s, d.dal}},
            {u"FP"_s, u"00"_s, {{u"dt_evento"_s, d.data}, {u"dt_finale"_s, d.dal}}}};
}

// The columns that a correction may change as well.
Atto attoDi(const Delibera &d)
{
    // EsperienzaFormativa has no entry because it writes no application; registra sends it to
    // riconosciGiorni instead.
    static const QHash<QString, Atto (*)(const Delibera &)> atti{{InterruzionePratica, interruzione},
                                                                 {SospensionePratica, sospensione},
                                                                 {RipresaPratica, ripresa},
                                                                 {RevocaSospensione, ripresa},
                                                                 {FinePratica, finePratica}};
    // Tested before the lookup, since a missing key in a const QHash would yield a null function
    // pointer.
    if (!atti.contains(d.operazione))
        throw Errore(u"Delibera di tipo sconosciuto: "_s + d.operazione);
    return atti[d.operazione](d);
}

// The motive of the application, which is its state as well.
QString codiceDomanda(const Evento &evento)
{
    // A resumption IS with RI gives RI, an interruption IN with 03 gives IN.
    return evento.tipo == u"IS" ? evento.motivo : evento.tipo;
}

QString tipoDomanda(const Evento &evento)
{
    // Must agree with domandaDi in history.cpp, or deleting an event would not find the
    // application recorded here.
    return evento.tipo == u"FP" ? u"CA"_s : u"IS"_s;
}

// A pause that ends before it begins would shorten the traineeship.
void esigiInOrdine(QDate interruzione, QDate ripresa)
{
    // The same day for both is accepted.
    esigi(ripresa >= interruzione, u"La data digitata non e' corretta !"_s, u"datada"_s);
}

bool sospesa(const QString &operazione)
{
    // Tells the two families apart: suspension with its revocation, or interruption with its
    // resumption.
    return operazione == SospensionePratica || operazione == RevocaSospensione;
}

std::vector<Tirocinio::Pausa> pauseDi(const Sessione &sessione, int cdMatr)
{
    // When there are no data to work on the list is empty, which callers treat as no pause.
    const auto dati = Tirocinio::LeggiDatiFinePratica(sessione, cdMatr);
    return dati ? Tirocinio::pauseRegistrate(dati->eventi) : std::vector<Tirocinio::Pausa>();
}

// The pause that an event began or ended.
std::optional<Tirocinio::Pausa> pausaDi(const Sessione &sessione, const Record &evento)
{
    // Matches from either side: for a pause begun by event 4 and ended by event 6, both numbers
    // find it.
    const int numero = evento.intero(u"cd_prg");
    for (const Tirocinio::Pausa &pausa : pauseDi(sessione, evento.intero(u"cd_matr"))) {
        if (pausa.evento.numero == numero || pausa.ripresa == numero)
            return pausa;
    }
    return {};
}

// The end that a pause was decided with: its application keeps it.
const QString finePrevista =
    u"(SELECT dt_dec_canc FROM tb_domande_prat d WHERE d.nr_collegio = status_praticante.cd_matr "
    "AND d.nr_protocollo = status_praticante.nr_protocollo AND d.cd_tipo_domanda = 'IS')"_s;

// Ends the open interruption or suspension; returns what the application says of it.
QVariantMap chiudiPausa(const Sessione &sessione, const Delibera &d)
{
    const Record pausa = pausaAperta(sessione, d.cdMatr, d.operazione);
    // Checked before the update, so a resumption dated before the pause changes nothing.
    esigiInOrdine(pausa.data(u"dt_evento"), d.dal);
    const bool revoca = sospesa(d.operazione);
    // A revocation replaces the end of the suspension with the day of the decision. A resumption
    // only fills in a missing end: an interruption open since 1 March and resumed on 10 May ends
    // on 9 May, but one decided until 30 June keeps that day.
    if (revoca || !pausa.data(u"dt_finale").isValid())
        sessione.db.esegui(u"UPDATE status_praticante SET dt_finale = ? WHERE rowid = ?"_s,
                           revoca ? d.data : d.dal.addDays(-1), pausa.lungo(u"riga"));
    // The protocol number of the pause ties this application to the event it ends.
    return {{u"dt_protocollo"_s, d.data},
            {u"cd_prot_sosp"_s, pausa.valore(u"nr_protocollo")},
            {u"cd_data_dal"_s, pausa.valore(u"dt_delibera")}};
}

void cambiaStato(const Sessione &sessione, const Delibera &d)
{
    Database &db = sessione.db;
    esigiInCorso(db, d.cdMatr, d.operazione);
    esigi(db.esiste(u"SELECT 1 FROM stato_attuale_prat WHERE cd_matr = ?"_s, d.cdMatr),
          u"Il praticante non risulta iscritto nel registro!"_s);
    auto [sue, evento] = attoDi(d);
    // Application and event share this number. Together with the trainee and the type it is how
    // correction and deletion find the application of an event.
    const QString protocollo = Protocolli(sessione).prossimo();
    QVariantMap domanda{{u"cd_tipo_domanda"_s, tipoDomanda(evento)},  {u"cd_mot_evento"_s, codiceDomanda(evento)},
                        {u"st_istruttoria"_s, codiceDomanda(evento)}, {u"nr_protocollo"_s, protocollo},
                        {u"cd_data_pres"_s, sessione.dialogo.oggi()}, {u"dt_protocollo"_s, sessione.dialogo.oggi()}};
    // Inserting a map overwrites keys already present, so an interruption's own cd_data_pres
    // replaces today's date.
    domanda.insert(sue);
    evento.colonne[u"nr_protocollo"_s] = protocollo;
    // Must come before aggiungiStato, or the search for the open pause would meet this very
    // resumption as the latest event.
    if (evento.tipo == u"IS")
        domanda.insert(chiudiPausa(sessione, d));
    // A null string is turned into an empty one, so the column is given text rather than a null
    // value.
    if (evento.tipo == u"IN")
        evento.colonne[u"flag_giustificato"_s] = d.giustificato.isEmpty() ? u""_s : d.giustificato;
    if (evento.tipo == u"FP") {
        domanda[u"ds_motivo"_s] = u"Fine Pratica"_s;
        evento.colonne[u"ds_note"_s] = u"Delibera compimento pratica"_s;
    }
    aggiungiDomanda(db, d.cdMatr, domanda);
    // The state runs from d.dal, not from dt_evento, which for the end of a traineeship is the day
    // of the decision.
    aggiungiStato(sessione, d.cdMatr, evento, d.dal);
    // After a resumption the state is worked out again from the events, as it is after a deletion.
    if (evento.tipo == u"IS")
        ricostruisciStato(sessione, d.cdMatr);
}

void riconosciGiorni(Database &db, const Delibera &d)
{
    // The current state becomes the type of the new event and EF its motive, which is why other
    // code has to recognise these days by the motive.
    const QString stato = Praticanti::leggi(db, d.cdMatr).testo(u"cd_stato_corr");
    esigi(stato == u"IS" || stato == u"NI",
          u"Lo stato corrente del praticante non è compatibile con la funzione selezionata!"_s, {}, Icona::Nessuna);
    aggiungi(db, d.cdMatr,
             {stato,
              u"EF"_s,
              {{u"ds_note"_s, d.nota},
               {u"dt_evento"_s, d.dal},
               {u"dt_delibera"_s, d.data},
               {u"dt_finale"_s, d.al},
               {u"nr_giorni"_s, d.giorni}}});
}

} // namespace

const std::vector<std::pair<QString, QString>> &EventiPrat::motiviInterruzione()
{
    // Label first, code second. A motive added here also needs its IN entry in deliberaDi, or its
    // events could not be corrected.
    static const std::vector<std::pair<QString, QString>> motivi{
        {u"Servizio di Leva"_s, u"01"_s}, {u"Malattia"_s, u"02"_s}, {u"Maternità"_s, u"03"_s}, {u"Altro"_s, u"09"_s}};
    return motivi;
}

void EventiPrat::esigiInCorso(Database &db, int cdMatr, const QString &operazione)
{
    const QString stato = Praticanti::leggi(db, cdMatr).testo(u"cd_stato_corr");
    // A cancelled trainee is refused every operation, one who has finished only a new interruption
    // or suspension.
    esigi(stato != u"CA", Domande::nonIscritto);
    esigi(stato != u"FP" || (operazione != InterruzionePratica && operazione != SospensionePratica),
          u"Il praticante ha già terminato la pratica!"_s);
}

Record EventiPrat::pausaAperta(const Sessione &sessione, int cdMatr, const QString &operazione)
{
    const bool revoca = sospesa(operazione);
    const QString tipo = revoca ? u"PD"_s : u"IN"_s;
    // Takes the latest event that begins or ends this kind of pause, or that is a CA or FP. An
    // interruption followed by FP therefore finds FP and is refused below; pauses of the other
    // kind do not matter.
    auto ultimo = Tirocinio::ultimoEvento(
        sessione.db, cdMatr,
        u"cd_tip_evento IN ('CA', 'FP', '%1') OR (cd_tip_evento = 'IS' AND cd_mot_evento IN (%2))"_s.arg(
            tipo, revoca ? u"'RD', 'PD'"_s : u"'RI'"_s));
    // An older one may have been recorded, with its end, after the one that is open.
    if (ultimo && ultimo->testo(u"cd_mot_evento") == (revoca ? u"RD" : u"RI")) {
        // Say event 3 began an interruption still open, and an older one was then entered as 4 and
        // 5. The search above finds 5, the resumption; the paired list, if 3 is its last pause,
        // leads back to 3.
        std::vector<Tirocinio::Pausa> sue = pauseDi(sessione, cdMatr);
        std::erase_if(sue, [&tipo](const Tirocinio::Pausa &pausa) { return pausa.evento.tipo != tipo; });
        if (!sue.empty() && !sue.back().ripresa)
            ultimo = Tirocinio::ultimoEvento(sessione.db, cdMatr, u"cd_prg = %1"_s.arg(sue.back().evento.numero));
    }
    // Covers the case of no matching event too, so the dereference below has a value.
    esigi(ultimo && ultimo->testo(u"cd_tip_evento") == tipo,
          revoca ? u"Il praticante non ha sospensioni da revocare!"_s
                 : u"Il praticante non ha interruzioni della pratica!"_s);
    return *ultimo;
}

void EventiPrat::riapriPausa(const Sessione &sessione, const Record &ripresa)
{
    const int numero = ripresa.intero(u"cd_prg");
    // The event that began a pause is found by pausaDi as well, hence the comparison with ripresa.
    // A suspension gets its planned end back in any case, as the revocation had overwritten it. An
    // interruption gets it only if its end is the day before the resumption: resumed on 10 May, an
    // end of 9 May is replaced, while 30 June stays.
    if (const auto pausa = pausaDi(sessione, ripresa); pausa && pausa->ripresa == numero)
        sessione.db.esegui(u"UPDATE status_praticante SET dt_finale = %1 WHERE cd_matr = ?1 AND cd_prg = ?2 "
                           "AND (cd_tip_evento = 'PD' OR dt_finale = ?3)"_s.arg(finePrevista),
                           ripresa.intero(u"cd_matr"), pausa->evento.numero, ripresa.data(u"dt_evento").addDays(-1));
}

int EventiPrat::mesiConsentiti(const QString &giustificato)
{
    // Zero stands for no answer and leaves mesiSuperati with nothing to report.
    return giustificato == u"S" ? 9 : giustificato == u"N" ? 3 : 0;
}

int EventiPrat::mesiSuperati(const Delibera &interruzione)
{
    const int mesi = mesiConsentiti(interruzione.giustificato);
    // The last day allowed is the same day of the month: with N and a start on 10 January, an end
    // on 10 April passes and 11 April returns 3. An open interruption has an invalid end, which
    // QDate orders before valid days, so it returns 0.
    return interruzione.al > interruzione.dal.addMonths(mesi) ? mesi : 0;
}

Tirocinio::FineRicalcolata EventiPrat::ricalcolaDate(const Sessione &sessione, int cdMatr)
{
    // Meant to be called inside the caller's transaction, once the events have their final form.
    const Tirocinio::FineRicalcolata fine = Tirocinio::ricalcolaFinePratica(sessione, cdMatr);
    Tirocinio::AggiornaScadenzaRelazionePrat(sessione, cdMatr);
    return fine;
}

Tirocinio::FineRicalcolata EventiPrat::registra(const Sessione &sessione, const Delibera &delibera)
{
    Transazione transazione(sessione.db);
    if (delibera.operazione == EsperienzaFormativa)
        riconosciGiorni(sessione.db, delibera);
    else
        cambiaStato(sessione, delibera);
    const Tirocinio::FineRicalcolata fine = ricalcolaDate(sessione, delibera.cdMatr);
    transazione.conferma();
    return fine;
}

std::optional<Delibera> EventiPrat::deliberaDi(const Record &evento)
{
    static const QHash<QString, QString> operazioni{{u"IN01"_s, InterruzionePratica}, {u"IN02"_s, InterruzionePratica},
                                                    {u"IN03"_s, InterruzionePratica}, {u"IN09"_s, InterruzionePratica},
                                                    {u"ISRI"_s, RipresaPratica},      {u"PDPD"_s, SospensionePratica},
                                                    {u"ISRD"_s, RevocaSospensione},   {u"FP00"_s, FinePratica}};
    // Type and motive are joined into one key, so IN and 03 give IN03. Recognised days under IS
    // give ISEF, which has no entry, and so cannot be corrected as a decision.
    const QString operazione = operazioni.value(evento.testo(u"cd_tip_evento") + evento.testo(u"cd_mot_evento"));
    const int cdMatr = evento.intero(u"cd_matr");
    if (operazione.isEmpty())
        return {};
    // Reverses the exchange of days made in finePratica; motive and note are left empty.
    if (operazione == FinePratica)
        return Delibera{operazione, cdMatr, evento.data(u"dt_evento"), evento.data(u"dt_finale")};
    return Delibera{operazione,
                    cdMatr,
                    evento.data(u"dt_delibera"),
                    evento.data(u"dt_evento"),
                    evento.data(u"dt_finale"),
                    evento.testo(u"cd_mot_evento"),
                    evento.testo(u"ds_note")};
}

Tirocinio::FineRicalcolata EventiPrat::correggi(const Sessione &sessione, qint64 riga, const Delibera &nuova)
{
    Database &db = sessione.db;
    Transazione transazione(db);
    const Record letto = leggi(db, nuova.cdMatr, riga);
    const auto vecchia = deliberaDi(letto);
    // A rowid may have passed to another event since the window was opened; a different kind of
    // decision in that row is refused.
    esigi(vecchia && vecchia->operazione == nuova.operazione, u"L'evento è stato modificato da un altro utente."_s);
    const bool riprende = nuova.operazione == RipresaPratica || nuova.operazione == RevocaSospensione;
    // Looked up before any row is changed, as the steps below compare with the stored days. If a
    // resumption moves from 10 to 20 May, an interruption ending on 9 May with no planned end is
    // moved to 19 May.
    const auto pausa = pausaDi(sessione, letto);
    // Only for a pause that has been ended: a corrected resumption is held against the beginning,
    // a corrected beginning against the end.
    if (pausa && pausa->ripresa && pausa->al.isValid())
        riprende ? esigiInOrdine(pausa->dal, nuova.dal) : esigiInOrdine(nuova.dal, pausa->al);

    auto [domanda, evento] = attoDi(nuova);
    if (evento.tipo == u"IS")
        domanda[u"cd_data_dal"_s] = nuova.dal;
    // Writing an unchanged end to the application would turn a day set by the resumption into the
    // planned end, and finePrevista would then return it.
    if ((evento.tipo == u"IN" || evento.tipo == u"PD") && nuova.al == vecchia->al) // the resumption may have set it
        domanda.remove(u"dt_dec_canc"_s);
    // An interruption without an end of its own ends on the day before the resumption, wherever that moves.
    if (nuova.operazione == RipresaPratica && pausa)
        db.esegui(u"UPDATE status_praticante SET dt_finale = ? WHERE cd_matr = ? AND cd_prg = ? AND dt_finale = ? "
                  "AND %1 IS NULL"_s.arg(finePrevista),
                  nuova.dal.addDays(-1), nuova.cdMatr, pausa->evento.numero, vecchia->dal.addDays(-1));
    // attoDi gives the motive apart from the columns, so it is added here. The type needs no
    // update, since the operation is the same.
    evento.colonne[u"cd_mot_evento"_s] = evento.motivo;
    db.aggiorna(u"tb_domande_prat"_s, domanda,
                {u"nr_collegio = ? AND cd_tipo_domanda = ? AND nr_protocollo = ?"_s,
                 {nuova.cdMatr, tipoDomanda(evento), letto.valore(u"nr_protocollo")}});
    db.aggiorna(u"status_praticante"_s, evento.colonne, {u"rowid = ?"_s, {riga}});
    // Touches the current state only if it still shows this event, by type, old motive and old
    // day. When a later event has taken over, no row matches and the state stays as it is.
    db.esegui(u"UPDATE stato_attuale_prat SET cd_mot_evento = ?, dt_evento = ? "
              "WHERE cd_matr = ? AND cd_tip_evento = ? AND cd_mot_evento = ? AND dt_evento = ?"_s,
              evento.motivo, nuova.dal, nuova.cdMatr, evento.tipo, letto.valore(u"cd_mot_evento"), vecchia->dal);
    const Tirocinio::FineRicalcolata fine = ricalcolaDate(sessione, nuova.cdMatr);
    transazione.conferma();
    return fine;
}
