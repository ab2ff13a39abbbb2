/*
 * Stores a trainee's attestations as RE events and finds the last of them. salva checks the
 * protocol number, writes the event and recalculates the dates that depend on it, all in one
 * transaction. The judgements and the test on what can be corrected are shared with the windows
 * that show these events.
 */
#include "registers/trainee_procedures/follow_up/attestations.h"

#include "platform/values/refusal.h"
#include "registers/common/status/traineeship.h"
#include "registers/trainee_procedures/events/event_writer.h"
#include "registers/trainee_procedures/events/status_deliberations.h"

const std::vector<std::pair<QString, QString>> &AttestatiPrat::giudizi()
{
    static const std::vector<std::pair<QString, QString>> tutti{{u"Ottimo"_s, u"Ottimo"_s},
                                                                {u"Buono"_s, u"Buono"_s},
                                                                {u"Sufficiente"_s, u"Sufficiente"_s},
                                                                {u"Negativo"_s, u"Negativo"_s}};
    return tutti;
}

bool AttestatiPrat::modificabile(const Record &evento)
{
    const QString motivo = evento.testo(u"cd_mot_evento");
    return evento.testo(u"cd_tip_evento") == u"RE" && (motivo == u"P" || motivo == u"A");
}

namespace {

// Two reports of his may come in one letter; nobody else's has its number in that year.
void esigiProtocolloLibero(Database &db, int cdMatr, qint64 riga, const QVariantMap &valori)
{
    const QString numero = valori[u"nr_protocollo"_s].toString();
    const QString anno = valori[u"dt_evento"_s].toDate().toString(u"yyyy"_s);
    // The year is that of receipt, so a number can return in another year. The inner NOT EXISTS
    // exempts an event that already carries this number: it can be saved again even if someone
    // else has the same one.
    esigi(numero.isEmpty()
              || !db.esiste(u"SELECT 1 FROM status_praticante WHERE nr_protocollo = ?1 AND cd_matr <> ?2 "
                            "AND strftime('%Y', dt_evento) = ?3 AND NOT EXISTS (SELECT 1 FROM status_praticante "
                            "WHERE rowid = ?4 AND nr_protocollo = ?1)"_s,
                            numero, cdMatr, anno, riga),
          u"Il numero di protocollo è già utilizzato!"_s, u"protocollo"_s);
}

} // namespace

void AttestatiPrat::salva(const Sessione &sessione, int cdMatr, qint64 riga, const QVariantMap &valori)
{
    Database &db = sessione.db;
    Transazione transazione(db);
    esigiProtocolloLibero(db, cdMatr, riga, valori);
    if (riga)
        db.aggiorna(u"status_praticante"_s, valori, {u"rowid = ?"_s, {riga}});
    else
        EventiPrat::aggiungi(db, cdMatr, {u"RE"_s, valori[u"cd_mot_evento"_s].toString(), valori});
    // Runs after the write, so that it sees the new event, and before conferma(), so that event
    // and dates are stored together. The outcome is told to the user once it is confirmed.
    const Tirocinio::FineRicalcolata fine = EventiPrat::ricalcolaDate(sessione, cdMatr);
    transazione.conferma();
    fine.riferisci(sessione.dialogo);
}

std::optional<Record> AttestatiPrat::ultimo(Database &db, int cdMatr)
{
    // Motive RA doesn't count as an attestation here. The ? inside the fragment is the one that
    // cdMatr is bound to.
    return db.primaRiga(u"SELECT s.*, m.ds_mot_evento FROM status_praticante s JOIN motivo_evento m USING (cd_evento, "
                        "cd_tip_evento, cd_mot_evento) WHERE s.rowid = "_s
                            + Tirocinio::sqlUltimoEvento(u"?"_s, u"cd_tip_evento = 'RE' AND cd_mot_evento <> 'RA'"_s),
                        cdMatr);
}
