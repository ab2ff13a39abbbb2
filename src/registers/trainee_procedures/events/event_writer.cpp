/*
 * Writes a trainee's events and keeps his current state, held in stato_attuale_prat and in
 * praticante, in step with them. aggiungiStato adds an event and copies its type and motive into
 * the state; ricostruisciStato works the other way, deriving the state from the events that
 * remain, with decorrenza choosing which of an event's dates counts.
 */
#include "registers/trainee_procedures/events/event_writer.h"

#include "registers/common/people/web_flag.h"
#include "registers/common/status/traineeship.h"
#include "registers/trainees/dates/course.h"

namespace {

// Without a day the stored one stays.
void scriviStato(Database &db, int cdMatr, const QString &tipo, const QString &motivo, QDate dal)
{
    // The numbered parameters let both branches share four values. If there is no row yet, a null
    // day is stored as null.
    db.esegui(u"INSERT INTO stato_attuale_prat (cd_matr, cd_tip_evento, cd_mot_evento, dt_evento) "
              "VALUES (?1, ?2, ?3, ?4) ON CONFLICT (cd_matr) DO UPDATE SET cd_tip_evento = ?2, cd_mot_evento = ?3, "
              "dt_evento = COALESCE(?4, dt_evento)"_s,
              cdMatr, tipo, motivo, dal);
    db.esegui(u"UPDATE praticante SET cd_stato_corr = ? WHERE cd_matr = ?"_s, tipo, cdMatr);
}

// IS with motive TR counts from dt_finale, IS with RI from dt_evento. Other combinations give a
// null date, with which scriviStato keeps the stored day.
QDate decorrenza(const Record &evento)
{
    const QString tipo = evento.testo(u"cd_tip_evento");
    const QString motivo = evento.testo(u"cd_mot_evento");
    const bool iscritto = tipo == u"IS";
    if (tipo == u"FP" || tipo == u"CA" || (iscritto && (motivo == u"IS" || motivo == u"TR")))
        return evento.data(u"dt_finale");
    if (tipo == u"IN" || tipo == u"PD" || (iscritto && (motivo == u"RI" || motivo == u"RD" || motivo == u"PD")))
        return evento.data(u"dt_evento");
    return {};
}

} // namespace

QString EventiPrat::Protocolli::prossimo()
{
    for (;;) {
        // 1 February at 09:05:07 is day 32 and gives 32090507. The year isn't in it, so numbers
        // can come round again and both tables are searched.
        const QString numero = QString::number(m_istante.date().dayOfYear()) + m_istante.time().toString(u"HHmmss"_s);
        // Moves on before the test, so a second call gives another number even if the first was
        // not stored yet.
        m_istante = m_istante.addSecs(1);
        if (!m_db.esiste(u"SELECT 1 FROM tb_domande_prat WHERE nr_protocollo = ?1 "
                         "UNION ALL SELECT 1 FROM status_praticante WHERE nr_protocollo = ?1"_s,
                         numero))
            return numero;
    }
}

qint64 EventiPrat::aggiungiDomanda(Database &db, int cdMatr, QVariantMap colonne)
{
    // Keys already in the map are overwritten, so the caller cannot set these two columns.
    colonne.insert({{u"nr_collegio"_s, cdMatr}, {u"cd_mot_domanda"_s, u"AL"_s}});
    db.inserisci(u"tb_domande_prat"_s, colonne);
    return db.ultimaChiave();
}

void EventiPrat::aggiungi(Database &db, int cdMatr, Evento evento)
{
    // With no events MAX is null and becomes 0, so the first gets 1; after 7 comes 8.
    const int ultimo = db.valore(u"SELECT MAX(cd_prg) FROM status_praticante WHERE cd_matr = ?"_s, cdMatr).toInt();
    evento.colonne.insert({{u"cd_matr"_s, cdMatr},
                           {u"cd_prg"_s, ultimo + 1},
                           {u"cd_evento"_s, u"PR"_s},
                           {u"cd_tip_evento"_s, evento.tipo},
                           {u"cd_mot_evento"_s, evento.motivo}});
    db.inserisci(u"status_praticante"_s, evento.colonne);
}

void EventiPrat::aggiungiStato(const Sessione &sessione, int cdMatr, const Evento &evento, QDate dal)
{
    aggiungi(sessione.db, cdMatr, evento);
    scriviStato(sessione.db, cdMatr, evento.tipo, evento.motivo, dal);
    FlagWeb::impostaClasse(sessione, u"P", cdMatr);
}

void EventiPrat::ricostruisciStato(const Sessione &sessione, int cdMatr)
{
    Database &db = sessione.db;
    // IS NOT keeps events without a motive, which <> would drop. If no event is left, the state
    // stays as it was.
    const auto ultimo = Tirocinio::ultimoEvento(db, cdMatr, u"cd_tip_evento <> 'RE' AND cd_mot_evento IS NOT 'EF'"_s);
    if (!ultimo)
        return;
    const QString motivo = ultimo->testo(u"cd_mot_evento");
    if (motivo == u"RI" || motivo == u"RD") {
        // Looks from the newest pause back for one still running, and takes its type, motive and
        // day. If there is none, the resumption itself is the state.
        for (const Tirocinio::Pausa &pausa :
             Tirocinio::pause(Tirocinio::LeggiDatiFinePratica(sessione, cdMatr)->eventi, {}) | std::views::reverse) {
            if (pausa.inCorso)
                return scriviStato(db, cdMatr, pausa.evento.tipo, pausa.evento.motivo, pausa.evento.evento);
        }
    }
    scriviStato(db, cdMatr, ultimo->testo(u"cd_tip_evento"), motivo, decorrenza(*ultimo));
}

// By way of negative numbers, since the number is in the key.
void EventiPrat::rinumera(Database &db, const QString &tabella, const QString &numero, int cdMatr)
{
    // Numbers 2, 5, 7 become -1, -2, -3 and then 1, 2, 3. Table and column go into the SQL text,
    // as names cannot be bound.
    int posto = 0;
    for (const Record &riga :
         db.tutte(u"SELECT rowid FROM %1 WHERE cd_matr = ? ORDER BY %2"_s.arg(tabella, numero), cdMatr))
        db.aggiorna(tabella, {{numero, --posto}}, {u"rowid = ?"_s, {riga.valore(0)}});
    db.esegui(u"UPDATE %1 SET %2 = -%2 WHERE cd_matr = ?"_s.arg(tabella, numero), cdMatr);
}

Record EventiPrat::leggi(Database &db, int cdMatr, qint64 riga)
{
    // Asking for cd_matr too keeps out a row id that now belongs to another trainee's event.
    const auto evento =
        db.primaRiga(u"SELECT rowid AS riga, * FROM status_praticante WHERE rowid = ? AND cd_matr = ?"_s, riga, cdMatr);
    esigi(evento.has_value(), u"L'evento è stato eliminato da un altro utente."_s);
    return *evento;
}
