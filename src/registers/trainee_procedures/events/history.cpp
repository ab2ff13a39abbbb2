/*
 * Lists a trainee's events newest first, words each one as an Italian sentence, and deletes one
 * together with what was recorded beside it. The query hands every row its rowid and the text of
 * its motive: the wording needs the text, deletion needs the rowid. Deletion runs in one
 * transaction, in which the row shown is compared with the row stored, the side effects are undone
 * while the event still exists, and only after its removal are the numbers, the current state and
 * the dates worked out again.
 */
#include "registers/trainee_procedures/events/history.h"

#include "platform/values/format.h"
#include "registers/common/status/traineeship.h"
#include "registers/trainee_procedures/events/event_writer.h"
#include "registers/trainee_procedures/events/status_deliberations.h"
#include "registers/trainees/dates/day_counts.h"

namespace {

// The type of the application that goes with an event; empty for one that has none or stays.
QString domandaDi(const Record &evento)
{
    const QString tipo = evento.testo(u"cd_tip_evento");
    const QString motivo = evento.testo(u"cd_mot_evento");
    // The end of a traineeship files its application under the cancellation type, so an FP event
    // looks for CA just as a CA event does.
    if (tipo == u"FP" || tipo == u"CA")
        return u"CA"_s;
    // Of the IS events only the two resumptions have an application to delete. One with motive IS
    // or TR gives an empty string, which is also how eliminabile knows to refuse it.
    const bool ripresa = tipo == u"IS" && (motivo == u"RI" || motivo == u"RD");
    return ripresa || tipo == u"IN" || tipo == u"PD" ? u"IS"_s : QString();
}

QString descrizioneIscrizione(const Record &evento, const QString &dal, const QString &al)
{
    const QString motivo = evento.testo(u"cd_mot_evento");
    if (motivo == u"RI")
        return u"Ripresa pratica dal "_s + dal;
    if (motivo == u"RD")
        return u"Revocato provvedimento disciplinare dal "_s + dal;
    // In a registration the final date is the day of effect, not the end of a period.
    if (motivo == u"IS")
        return u"Iscrizione al registro in data: "_s + dal + u" con decorrenza "_s + al;
    if (motivo == u"TR")
        return u"Iscrizione per trasferimento al registro in data: "_s + dal;
    return {};
}

} // namespace

Condizione EventiPrat::storico(int cdMatr)
{
    // An inner join: an event whose code, type and motive have no row in motivo_evento does not
    // appear in the list.
    return {u"SELECT s.rowid AS riga, s.*, m.ds_mot_evento FROM status_praticante s JOIN motivo_evento m "
            "USING (cd_evento, cd_tip_evento, cd_mot_evento) WHERE s.cd_matr = ? ORDER BY s.cd_prg DESC"_s,
            {cdMatr}};
}

QString EventiPrat::descrizione(const Record &evento)
{
    const QString tipo = evento.testo(u"cd_tip_evento");
    const QString motivo = evento.testo(u"cd_mot_evento");
    const QString nome = evento.testo(u"ds_mot_evento");
    const QString nota = evento.testo(u"ds_note");
    const QString dal = testoData(evento.data(u"dt_evento"));
    const QString al = testoData(evento.data(u"dt_finale"));
    const QString delibera = testoData(evento.data(u"dt_delibera"));
    // Tested before the type, because recognised days are stored with the trainee's state, IS or
    // NI, as their type and would otherwise be worded by those branches.
    if (motivo == u"EF")
        return u"Esperienza Formativa - Accreditamento giorni %1 Delibera del %2 - Corso dal %3 al %4: %5"_s.arg(
            QLocale(QLocale::Italian).toString(evento.reale(u"nr_giorni")), delibera, dal, al, nota);
    if (tipo == u"IS")
        return descrizioneIscrizione(evento, dal, al);
    // Has to come before the general RE branch, which would word these two motives as a judged
    // attestation.
    if (tipo == u"NI" || (tipo == u"RE" && (motivo == u"RI" || motivo == u"RA")))
        return nome + u" in data:"_s + dal;
    if (tipo == u"RE")
        return u"%1 [%2-%3] ricevuto il %4 con esito: %5"_s.arg(nome, delibera, al, dal, nota);
    if (tipo == u"CA")
        return u"Cancellato dal registro in data: "_s + dal + u" con decorrenza "_s + al;
    // Without a final date the "al" part drops out. Motive 09 has its reason in the note, so the
    // note takes the place of the motive's name.
    if (tipo == u"IN")
        return u"Interruzione della pratica dal "_s + dal + (al.isEmpty() ? al : u" al "_s + al) + u" a causa di : "_s
               + (motivo == u"09" ? nota : nome);
    if (tipo == u"ES")
        return u"Esame sostenuto il "_s + dal + u" con "_s + nome;
    if (tipo == u"FP")
        return u"Pratica terminata il "_s + dal + u" con decorrenza "_s + al;
    if (tipo == u"PD")
        return u"Provvedimento disciplinare dal %1 al %2, motivo : %3"_s.arg(dal, al, nota);
    if (tipo == u"DP")
        return u"Delibera di pratica conclusa rilasciata il "_s + dal;
    return {};
}

bool EventiPrat::eliminabile(const Record &evento)
{
    // Number 1 is refused whatever its type. EF is tested by motive because its type is only the
    // state of that time.
    return evento.intero(u"cd_prg") != 1
           && (!domandaDi(evento).isEmpty() || evento.testo(u"cd_tip_evento") == u"RE"
               || evento.testo(u"cd_mot_evento") == u"EF");
}

Tirocinio::FineRicalcolata EventiPrat::elimina(const Sessione &sessione, const Record &mostrato)
{
    Database &db = sessione.db;
    const int cdMatr = mostrato.intero(u"cd_matr");
    const qint64 riga = mostrato.lungo(u"riga");
    Transazione transazione(db);
    const Record evento = leggi(db, cdMatr, riga);
    // The row of a deleted event goes to the next that is recorded.
    for (const QStringView colonna : {u"cd_tip_evento", u"cd_mot_evento", u"dt_evento", u"nr_protocollo"})
        esigi(evento.valore(colonna) == mostrato.valore(colonna), u"L'evento è stato modificato da un altro utente."_s);
    // Judged on the row just read inside the transaction, not on the one shown.
    esigi(eliminabile(evento), u"Questo evento non può essere eliminato."_s);
    // Finds the pause through this event's cd_prg, so it must run before the delete and before
    // rinumera.
    riapriPausa(sessione, evento);
    // Asked while the row still exists: after the delete an earlier event would answer and the
    // rowids could not match.
    const auto termine = Tirocinio::ultimoEvento(db, cdMatr, Tirocinio::termine);
    if (termine && termine->lungo(u"riga") == riga
        && !Tirocinio::FattorePrat(sessione.edizione, u"P")) // nobody else knows
        db.esegui(u"UPDATE praticante SET dt_fine_pratica = NULL WHERE cd_matr = ?"_s, cdMatr);
    // nr_collegio holds the trainee's cd_matr here. The type is part of the key along with the
    // protocol number.
    db.esegui(u"DELETE FROM tb_domande_prat WHERE nr_collegio = ? AND nr_protocollo = ? AND cd_tipo_domanda = ?"_s,
              cdMatr, evento.valore(u"nr_protocollo"), domandaDi(evento));
    db.esegui(u"DELETE FROM status_praticante WHERE rowid = ?"_s, riga);
    if (evento.testo(u"cd_tip_evento") == u"RE") {
        // Runs after the delete, so the previous reminder is found; if none is left the flag goes
        // to false and the date is an invalid QDate.
        const auto sollecito = Tirocinio::ultimoEvento(db, cdMatr, Tirocinio::sollecito);
        db.esegui(u"UPDATE praticante SET flag_sollecito = ?, dt_sollecito = ? WHERE cd_matr = ?"_s,
                  sollecito.has_value(), sollecito ? sollecito->data(u"dt_evento") : QDate(), cdMatr);
    }
    // State and dates are derived from the events that remain, hence this order, and all of it
    // before conferma.
    rinumera(db, u"status_praticante"_s, u"cd_prg"_s, cdMatr);
    ricostruisciStato(sessione, cdMatr);
    const Tirocinio::FineRicalcolata fine = ricalcolaDate(sessione, cdMatr);
    transazione.conferma();
    return fine;
}
