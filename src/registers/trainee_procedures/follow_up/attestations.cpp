#include "registers/trainee_procedures/follow_up/attestations.h"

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

void AttestatiPrat::salva(const Sessione &sessione, int cdMatr, qint64 riga, const QVariantMap &valori)
{
    Database &db = sessione.db;
    Transazione transazione(db);
    if (riga)
        db.aggiorna(u"status_praticante"_s, valori, {u"rowid = ?"_s, {riga}});
    else
        EventiPrat::aggiungi(db, cdMatr, {u"RE"_s, valori[u"cd_mot_evento"_s].toString(), valori});
    const Tirocinio::FineRicalcolata fine = EventiPrat::ricalcolaDate(sessione, cdMatr);
    transazione.conferma();
    fine.riferisci(sessione.dialogo);
}

std::optional<Record> AttestatiPrat::ultimo(Database &db, int cdMatr)
{
    return db.primaRiga(u"SELECT s.*, m.ds_mot_evento FROM status_praticante s JOIN motivo_evento m USING (cd_evento, "
                        "cd_tip_evento, cd_mot_evento) WHERE s.rowid = "_s
                            + Tirocinio::sqlUltimoEvento(u"?"_s, u"cd_tip_evento = 'RE' AND cd_mot_evento <> 'RA'"_s),
                        cdMatr);
}
