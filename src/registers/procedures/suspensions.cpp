/*
 * Checks, records, lists and deletes suspensions and their revocations. A deliberation becomes a
 * row of tb_domande_rag, from which Eventi::daDomanda() makes the event in status_ragioniere; the
 * number of the suspension links it with its revocation. registra() runs controlla() inside its
 * own transaction, and both rely on aperta() to find the suspension concerned. The rows of
 * elenco() carry the rowid as riga, which elimina() needs.
 */
#include "registers/procedures/suspensions.h"

#include "registers/common/procedures/protocol_number.h"
#include "registers/common/status/event_change.h"
#include "registers/common/status/status_conditions.h"
#include "registers/procedures/events.h"

namespace {

// Ends at the equals sign: elenco() adds the placeholder for the reason, so the values must follow
// in the order member, register, reason.
const QString delRegistro = u" FROM status_ragioniere s WHERE cd_matr = ? AND cd_evento = ? AND cd_tip_evento = 'IS' "
                            "AND cd_mot_evento = "_s;

QString registro(bool elencoSpeciale)
{
    return elencoSpeciale ? u"EL"_s : u"AL"_s;
}

} // namespace

std::optional<Sospensioni::Aperta> Sospensioni::aperta(const Storia &storia, bool elencoSpeciale, QDate dal, QDate al)
{
    for (const Storia::Sospensione &sospensione : storia.sospensioni()) {
        const Storia::Evento &evento = *sospensione.evento;
        // Two periods overlap when each begins before the other is over, shared days included.
        // With an open one from the 1st to the 20th, a new one from the 15th to the 30th meets it,
        // and one from the 21st does not. Without al the second test falls away, so a suspension
        // that begins after dal is found too.
        if (evento.elencoSpeciale == elencoSpeciale && !sospensione.interrotta(dal)
            && (!evento.fine.isValid() || evento.fine >= dal) && (!al.isValid() || evento.data <= al))
            return Aperta{evento.sospensione, evento.data, evento.fine};
    }
    return {};
}

void Sospensioni::controlla(const Sessione &sessione, const Delibera &delibera)
{
    Database &db = sessione.db;
    const auto data = [&](const QString &colonna) { return delibera.dati.value(colonna).toDate(); };
    const QDate dal = data(u"dt_dec_canc"_s);
    const QDate al = data(u"dt_fine_sosp"_s);
    esigi(data(u"dt_istruttoria"_s).isValid(), dataErrata, u"dt_istruttoria"_s);
    esigi(dal.isValid(), dataErrata, u"dt_dec_canc"_s);
    // No end is allowed, and so is an end on the first day, which makes a suspension of one day.
    esigi(!al.isValid() || al >= dal, dataErrata, u"dt_fine_sosp"_s);
    esigi(data(u"dt_protocollo"_s).isValid(), dataErrata, u"dt_protocollo"_s);
    esigi(!delibera.dati.value(u"nr_protocollo"_s).toString().isEmpty(),
          u"E' obbligatorio inserire il numero di protocollo!"_s, u"nr_protocollo"_s);
    const auto [uguale, protocollo] = stessoProtocollo(delibera.dati);
    // Searches all of tb_domande_rag and not just this member's rows, so a number used for another
    // kind of application is refused as well.
    esigi(!db.esiste(u"SELECT 1 FROM tb_domande_rag WHERE "_s + uguale, protocollo),
          u"Numero di protocollo già assegnato!"_s, u"nr_protocollo"_s);
    // Either event would put a cancelled member back on the register.
    const Storia storia = Storia::di(sessione, delibera.cdMatr);
    Eventi::esigiIscritto(storia, delibera.elencoSpeciale, dal);
    if (!delibera.revoca) {
        const Eventi::Periodo eventi = Eventi::periodo(storia, delibera.elencoSpeciale, dal);
        // Say primo is day 10 and ultimo day 50. A suspension from day 20 to day 30 is over before
        // ultimo and need only begin from day 10 on. One from day 20 to day 50, or without end,
        // would reach the latest event, so it must begin on day 50 or later.
        const bool passata = al.isValid() && al < eventi.ultimo; // only completes his history
        const QDate minima = passata ? eventi.primo : eventi.ultimo;
        return esigi(dal >= minima, Eventi::senzaEffetto(minima), u"dt_dec_canc"_s);
    }
    // Asked without a last day, this also finds a suspension that begins after the revocation; the
    // comparison of the dates below then refuses it.
    const auto sospensione = aperta(storia, delibera.elencoSpeciale, dal);
    esigi(sospensione.has_value(), u"Non ci sono sospensioni da revocare!"_s);
    esigi(dal >= sospensione->dal, dataErrata, u"dt_dec_canc"_s);
}

void Sospensioni::registra(const Sessione &sessione, const Delibera &delibera)
{
    Database &db = sessione.db;
    Transazione transazione(db);
    // Repeated here because the data may have changed since the window's check; inside the
    // transaction the check and the writing belong together.
    controlla(sessione, delibera);
    const QString albo = registro(delibera.elencoSpeciale);
    const QString motivo = delibera.revoca ? u"RS"_s : u"SO"_s;
    const QDate dal = delibera.dati[u"dt_dec_canc"_s].toDate();
    const QDate deliberata = delibera.dati[u"dt_istruttoria"_s].toDate();
    const Record membro =
        *db.primaRiga(u"SELECT nr_albo, nr_collegio FROM ragioniere WHERE cd_matr = ?"_s, delibera.cdMatr);

    QVariantMap dati = delibera.dati;
    // These values replace any of the same name that came with the deliberation. cd_mot_domanda
    // takes the register, and cd_mot_evento the kind of event.
    dati.insert({{u"cd_tipo_domanda"_s, u"IS"_s},
                 {u"cd_mot_domanda"_s, albo},
                 {u"cd_mot_evento"_s, motivo},
                 {u"fl_iscritto_elenco"_s, delibera.elencoSpeciale},
                 {u"cd_matr"_s, delibera.cdMatr},
                 {u"nr_albo"_s, membro.valore(0)},
                 {u"nr_collegio"_s, membro.valore(1)},
                 {u"st_istruttoria"_s, motivo},
                 {u"cd_data_pres"_s, deliberata}});
    // Looked up before the new event is written, which would otherwise be found itself.
    const auto inCorso = aperta(Storia::di(sessione, delibera.cdMatr), delibera.elencoSpeciale, dal,
                                delibera.dati[u"dt_fine_sosp"_s].toDate());
    // A replacement or a revocation takes over the number of the open suspension, even when that
    // has none. Otherwise the next number of the member is used, counted over both registers: 4
    // after 3, and 1 for the first.
    const std::optional<int> numero =
        inCorso ? inCorso->numero
                : db.valore(u"SELECT COALESCE(MAX(nr_sospensione), 0) + 1 FROM status_ragioniere "
                            "WHERE cd_matr = ?"_s,
                            delibera.cdMatr)
                      .toInt();
    // Must exist before the events change and be concluded after them, still within the
    // transaction.
    const CambioEventi cambio(sessione, delibera.cdMatr);
    db.inserisci(u"tb_domande_rag"_s, dati);
    // A suspension is dated by its deliberation, with its first day in dt_dec_canc; a revocation
    // is dated by the day it takes effect.
    Eventi::daDomanda(db, db.ultimaChiave(), delibera.revoca ? dal : deliberata, numero);
    cambio.concludi();
    transazione.conferma();
}

Condizione Sospensioni::elenco(int cdMatr, bool elencoSpeciale, bool revoche)
{
    return {u"SELECT s.rowid AS riga, s.*"_s + delRegistro + u"? ORDER BY dt_evento DESC, s.rowid DESC"_s,
            {cdMatr, registro(elencoSpeciale), revoche ? u"RS"_s : u"SO"_s}};
}

void Sospensioni::elimina(const Sessione &sessione, const Record &elencata)
{
    Database &db = sessione.db;
    Transazione transazione(db);
    // Read again inside the transaction, since the row comes from a grid that may have been filled
    // some time ago.
    const Record evento = Eventi::rileggi(db, elencata);
    // The revocation depends on the suspension, so it has to go first. IS also matches two missing
    // numbers, which an equals sign would not, so older entries without a number are covered.
    if (evento.testo(u"cd_mot_evento") == u"SO"
        && db.esiste(u"SELECT 1 FROM status_ragioniere WHERE cd_matr = ? AND cd_evento = ? AND cd_mot_evento = 'RS' "
                     "AND nr_sospensione IS ?"_s,
                     evento.valore(u"cd_matr"), evento.valore(u"cd_evento"), evento.valore(u"nr_sospensione")))
        throw Errore(u"Occorre prima eliminare la revoca della sospensione!"_s);
    const CambioEventi cambio(sessione, evento.intero(u"cd_matr"));
    Eventi::elimina(db, elencata.lungo(u"riga"));
    cambio.concludi();
    transazione.conferma();
}

bool Sospensioni::comunicata(Database &db, const clsAlboUnico &nazionale, qint64 evento)
{
    const auto suo =
        db.primaRiga(u"SELECT r.cd_fiscale, r.nr_sezione, s.cd_mot_evento = 'RS', "_s + Stato::decorrenza(u"s"_s)
                         + u" FROM status_ragioniere s JOIN ragioniere r USING (cd_matr) WHERE s.rowid = ?"_s,
                     evento);
    // An event that is gone, or a member without a national number, cannot have been communicated.
    if (!suo || !nazionale.IsNumIscrizione(suo->intero(1), false))
        return false;
    const Record scheda = nazionale.LeggiAnagrafica(suo->testo(0), suo->intero(1), false).anagrafica;
    // The fields are read by position: 2 tells a revocation and 3 is the effective day. Only an
    // equal date counts, so the date of another suspension in the national record does not block
    // this one.
    return scheda.data(suo->vero(2) ? u"DataRevoca" : u"DataSospensione") == suo->data(3);
}
