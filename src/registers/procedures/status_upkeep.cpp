/*
 * Brings the register up to today's date, once a day. The job at the end of the namespace compares
 * the clocks, asks about a date that has gone backwards and calls Scadenze::nuovoGiorno(), which
 * does the whole work in one transaction. The setting UltimoGiorno ties it together: fatto()
 * compares it with today, the days to catch up on are counted from it, and it is written after the
 * work. The lines returned pass through the job to the dialogue of an unattended session.
 */
#include "registers/procedures/status_upkeep.h"

#include "core/setting_names.h"
#include "core/unattended.h"
#include "national/link/notices.h"
#include "platform/database/lock_file.h"
#include "platform/values/format.h"
#include "registers/common/people/registration_number.h"
#include "registers/common/people/supervisor_copies.h"
#include "registers/common/people/web_flag.h"
#include "registers/common/status/discipline.h"
#include "registers/common/status/sections.h"
#include "registers/common/status/status_conditions.h"
#include "registers/common/status/status_engine.h"
#include "registers/common/status/status_seniority.h"
#include "registers/procedures/events.h"
#include "registers/procedures/offices.h"

namespace {

// With their numbers on the register that it happens on, if their position there today bears it out.
QStringList pubblica(const Sessione &sessione, const QString &cosa, const Condizione &quali,
                     const std::function<bool(const Storia::Posizione &)> &avvenuto)
{
    Database &db = sessione.db;
    const QString numero = NumeroIscrizione::espressioneTesto(sessione, u"C");
    QStringList righe;
    // DISTINCT leaves one row for each member and register, however many of the events match; a
    // member with matching events on both registers gives two.
    for (Record &membro : db.tutte(u"SELECT DISTINCT ragioniere.*, cd_evento = 'EL' AS elenco FROM status_ragioniere "
                                   "JOIN ragioniere USING (cd_matr) WHERE cd_evento IN ('AL', 'EL') AND "_s
                                       + quali.testo + u" ORDER BY ds_cognome COLLATE nomi, ds_nome COLLATE nomi"_s,
                                   quali.valori)) {
        const int cdMatr = membro.intero(u"cd_matr");
        const bool elenco = membro.vero(u"elenco");
        const Storia storia = Storia::di(sessione, cdMatr);
        // The events only make a candidate. Whoever is rejected here gets neither a line nor a
        // mark for the national register.
        if (!avvenuto(storia.posizione(elenco)))
            continue;
        AlboUnico::SegnaModificaIscritto(sessione, cdMatr);
        // The numbers of the register in question must be in the record before
        // NumeroIscrizione::testo() composes the text from it.
        storia.iscrizione(elenco).scriviIn(membro, elenco);
        righe << u"%1%2 %3 (%4)"_s.arg(cosa, membro.testo(u"ds_cognome").trimmed(), membro.testo(u"ds_nome").trimmed(),
                                       NumeroIscrizione::testo(db, numero, membro));
    }
    return righe;
}

// Who has passed to the other register since then has his dates and numbers there from now on.
void passaggi(const Sessione &sessione, QDate ultimoGiorno)
{
    Database &db = sessione.db;
    const QDate oggi = sessione.dialogo.oggi();
    // The last day is left out and today is included, so that successive runs neither skip nor
    // repeat a day: after the 10th, a run on the 12th takes the 11th and the 12th. Events of one
    // day follow in the order of their rowid.
    for (const Record &passaggio :
         db.tutte(u"SELECT * FROM status_ragioniere WHERE cd_tip_evento = 'IS' AND cd_mot_evento IN ('TA', 'TE') "
                  "AND dt_evento > ? AND dt_evento <= ? ORDER BY dt_evento, rowid"_s,
                  ultimoGiorno, oggi)) {
        const int cdMatr = passaggio.intero(u"cd_matr");
        // Read before the position is updated, because seguiCategoria() is given the section that
        // the member had until then.
        const QString sezione = Sezioni::principale(db, cdMatr);
        Eventi::aggiornaPosizione(db, passaggio, oggi);
        Sezioni::seguiCategoria(sessione, cdMatr, sezione);
        CopieProfessionista::aggiorna(db, u"C", cdMatr);
    }
}

// Whose status has changed although nobody saved an event.
QStringList coerenza(const Sessione &sessione, QDate ultimoGiorno)
{
    // The passages come before the rebuild, so that ricostruisci() finds the positions already
    // updated.
    passaggi(sessione, ultimoGiorno);
    clsStatus status(sessione);
    status.ricostruisci();
    for (const int cdMatr : status.cambiati()) {
        const Storia storia = Storia::di(sessione, cdMatr);
        Anzianita::aggiorna(sessione.db, storia, Anzianita::data(storia.ultimoRegistro(ultimoGiorno)));
        AlboUnico::SegnaModificaIscritto(sessione, cdMatr);
    }
    // The warnings are one text with a line for each; skipping empty parts makes no warnings an
    // empty list and not one blank line.
    return status.Warnings().split(u'\n', Qt::SkipEmptyParts);
}

QStringList sospensioni(const Sessione &sessione, QDate dal, QDate al)
{
    // A planned end is the last day of the suspension, so its effect shows a day later and the
    // span moves back by one: for the 11th to the 12th it looks for ends on the 10th and 11th. A
    // revocation carries the day on which the suspension ends, and its span is not moved.
    return pubblica(sessione, u"Inizio sospensione: "_s,
                    {u"cd_mot_evento = 'SO' AND "_s + Stato::decorrenza() + u" BETWEEN ? AND ?"_s, {dal, al}},
                    &Storia::Posizione::iscritto)
           + pubblica(sessione, u"Fine sospensione: "_s,
                      {u"((cd_mot_evento = 'SO' AND dt_fine_sosp BETWEEN ? AND ?) OR "
                       "(cd_mot_evento = 'RS' AND dt_evento BETWEEN ? AND ?))"_s,
                       {dal.addDays(-1), al.addDays(-1), dal, al}},
                      // A revocation or a cancellation may have ended it long before.
                      [dal](const Storia::Posizione &oggi) { return oggi.motivo == u"RS" && oggi.data >= dal; });
}

QStringList cancellazioni(const Sessione &sessione, QDate dal, QDate al)
{
    // The position today is not asked about: the effective day of the cancellation alone decides.
    return pubblica(
        sessione, u"Cancellazione: "_s,
        {u"status_ragioniere.cd_tip_evento = 'CA' AND "_s + Stato::decorrenza() + u" BETWEEN ? AND ?"_s, {dal, al}},
        [](const Storia::Posizione &) { return true; });
}

// What the online service shows changes with the day, too.
void inLinea(const Sessione &sessione, QDate prima, QDate oggi)
{
    FlagWeb::impostaTutti(sessione, u"C", Disciplina::cambiate(sessione, prima, oggi));
    // An association is marked when one of its components ceased after prima and no later than
    // today, the same span as for the passages.
    sessione.db.esegui(
        u"UPDATE associati SET fl_web = 1 WHERE cd_gruppo IN (SELECT cd_gruppo FROM componenti_associati "
        "WHERE dt_cessazione > ? AND dt_cessazione <= ?)"_s,
        prima, oggi);
}

bool fatto(const Sessione &sessione)
{
    // Before the first run there is no valid date stored, which differs from today and so counts
    // as not done.
    return sessione.impostazioni(Impostazioni::UltimoGiorno) == sessione.dialogo.oggi();
}

const CompitoAutomatico compito(Turno::NuovoGiorno, [](const Sessione &sessione) {
    // A first look without a transaction; nuovoGiorno() looks again inside one. When the two
    // clocks show different dates, the job leaves the work to a later turn.
    if (fatto(sessione) || !Scadenze::oggiAncheSulServer(sessione.db, QDateTime::currentDateTime()))
        return;
    const QDate oggi = sessione.dialogo.oggi();
    const QDate ultimo = sessione.impostazioni(Impostazioni::UltimoGiorno);
    // With the 12th stored and the 10th today, either clock reading may have been the wrong one,
    // so the user decides. A yes lets nuovoGiorno() store the earlier date, and a no ends the job
    // before anything is written.
    if (ultimo > oggi
        && !sessione.dialogo.confermaConNo(u"Oggi è davvero il %1? In questo registro si è già lavorato il %2."_s.arg(
            testoData(oggi), testoData(ultimo))))
        throw Rifiuto(u"Correggere l'orologio del computer e riavviare il programma!"_s);
    // The work is done in every session that gets here, as the call is what the loop runs over;
    // only the showing of the lines depends on the session being unattended.
    for (const QString &riga : Scadenze::nuovoGiorno(sessione)) {
        if (sessione.automatico)
            sessione.dialogo.mostra(riga);
    }
    // ultimo was read before nuovoGiorno() stored today's date, so it still tells a first run from
    // the later ones.
    if (!ultimo.isValid() && !sessione.automatico)
        Cariche::confermaFirmatari(sessione);
});

} // namespace

bool Scadenze::oggiAncheSulServer(const Database &db, const QDateTime &adesso)
{
    const QDateTime server = QDateTime::fromMSecsSinceEpoch(adessoSulServer(db.percorso()));
    // The difference counts in both directions, and exactly one hour still passes. 23:59 here and
    // 00:01 there are close enough, but their dates differ and the answer is false.
    if (std::chrono::abs(adesso - server) > std::chrono::hours(1))
        throw Errore(
            u"L'orologio di questa postazione segna %1, quello della cartella condivisa %2. Finché non "
            "concordano, da qui non si aggiornano sospensioni, cancellazioni e cariche che oggi iniziano o "
            "terminano."_s.arg(adesso.toString(u"dd/MM/yyyy HH:mm"_s), server.toString(u"dd/MM/yyyy HH:mm"_s)));
    return adesso.date() == server.date();
}

QStringList Scadenze::nuovoGiorno(const Sessione &sessione)
{
    const QDate oggi = sessione.dialogo.oggi();
    Transazione transazione(sessione.db); // another workstation waits here, and then finds it done
    if (fatto(sessione))
        return {};
    const QDate ultimo = sessione.impostazioni(Impostazioni::UltimoGiorno);
    // What was late before there was this date stays as the office has left it.
    const QDate prima = ultimo.isValid() ? ultimo : oggi.addDays(-1);
    // Normally the day after the last run: the 10th gives the 11th. If the stored date is later
    // than today, the minimum makes the span today alone instead of one that ends before it
    // begins.
    const QDate dal = std::min(prima.addDays(1), oggi);
    const QStringList righe =
        coerenza(sessione, prima) + sospensioni(sessione, dal, oggi) + cancellazioni(sessione, dal, oggi);
    // Gets the stored date as it is, invalid on a first run, and not the substitute in prima that
    // the other steps use.
    Cariche::aggiorna(sessione, ultimo);
    inLinea(sessione, prima, oggi);
    // Stored in the same transaction as the changes, so that the date and the work that it stands
    // for are kept or lost together.
    sessione.impostazioni.imposta(Impostazioni::UltimoGiorno, oggi);
    transazione.conferma();
    return righe;
}
