#include "registers/members/record/record.h"

#include "platform/database/row_update.h"
#include "registers/common/people/search_surname.h"
#include "registers/common/people/supervisor_copies.h"
#include "registers/common/people/web_flag.h"
#include "registers/common/status/status_conditions.h"

namespace {

QString registro(const Record &iscritto)
{
    return iscritto.vero(u"fl_iscritto_elenco") ? u"EL"_s : u"AL"_s;
}

// A row of stato_attuale is one register of one member.
Condizione suoStato(const Record &iscritto)
{
    return {u"cd_matr = ? AND fl_iscritto_elenco = ? AND (fl_iscritto_elenco OR nr_albo = ?)"_s,
            {iscritto.valore(u"cd_matr"), iscritto.valore(u"fl_iscritto_elenco"), iscritto.intero(u"nr_albo")}};
}

// Moves the event that the current status comes from. Returns what follows from it in the member's row.
QVariantMap spostaEvento(Database &db, const Record &iscritto, const SchedaIscritto::Posizione &posizione, QDate data)
{
    db.esegui(u"UPDATE status_ragioniere SET dt_evento = ?, dt_dec_canc = CASE "
              "WHEN cd_tip_evento = 'CA' OR (cd_mot_evento = 'SO' AND dt_dec_canc IS NOT NULL) THEN ? "
              "ELSE dt_dec_canc END WHERE cd_matr = ? AND cd_evento = ? AND cd_tip_evento = ? "
              "AND (nr_albo = ? OR nr_albo IS NULL) AND "_s
                  + Stato::decorrenza() + u" = ?"_s,
              data, data, iscritto.intero(u"cd_matr"), registro(iscritto), posizione.tipo, iscritto.intero(u"nr_albo"),
              posizione.data);

    const bool elenco = iscritto.vero(u"fl_iscritto_elenco");
    QVariantMap stato{{u"dt_evento_al"_s, data}};
    if (elenco)
        stato[u"dt_evento_el"_s] = data;
    db.aggiorna(u"stato_attuale"_s, stato, suoStato(iscritto));

    if (posizione.tipo != u"IS" || posizione.motivo == u"SO" || posizione.motivo == u"RS")
        return {};
    QVariantMap iscrizione{{u"dt_iscrizione"_s, data}};
    if (elenco)
        iscrizione[u"dt_iscrizione_elenco"_s] = data;
    return iscrizione;
}

// Events and applications of the same number follow; those with a number he had before keep it.
QVariantMap cambiaNumero(Database &db, const Record &iscritto, int vecchio, int numero)
{
    const int cdMatr = iscritto.intero(u"cd_matr");
    db.esegui(u"UPDATE status_ragioniere SET nr_collegio = ? "
              "WHERE cd_matr = ? AND cd_evento IN ('AL', 'EL') AND nr_collegio = ?"_s,
              numero, cdMatr, vecchio);
    db.esegui(u"UPDATE tb_domande_rag SET nr_collegio = ? WHERE cd_matr = ? AND nr_collegio = ?"_s, numero, cdMatr,
              vecchio);
    if (!iscritto.vero(u"fl_iscritto_elenco")) {
        db.aggiorna(u"stato_attuale"_s, {{u"nr_collegio"_s, numero}}, suoStato(iscritto));
        return {{u"nr_collegio"_s, numero}};
    }
    db.aggiorna(u"stato_attuale"_s, {{u"nr_collegio"_s, numero}},
                {u"cd_matr = ?"_s, {cdMatr}}); // he has one number now
    db.esegui(u"UPDATE status_ragioniere SET nr_elenco = ? WHERE cd_matr = ? AND cd_evento = 'EL' AND nr_elenco = ?"_s,
              numero, cdMatr, vecchio);
    return {{u"nr_collegio"_s, numero}, {u"nr_elenco"_s, numero}};
}

} // namespace

std::optional<Record> SchedaIscritto::leggi(Database &db, int cdMatr)
{
    return db.primaRiga(u"SELECT * FROM ragioniere WHERE cd_matr = ?"_s, cdMatr);
}

SchedaIscritto::Posizione SchedaIscritto::posizione(Database &db, const Record &iscritto)
{
    const Condizione suo = suoStato(iscritto);
    const auto stato = db.primaRiga(
        u"SELECT *, "
        "(SELECT ds_tip_evento FROM tipo_evento t WHERE t.cd_evento = ? AND t.cd_tip_evento = cd_tip_evento_al) tipo, "
        "(SELECT ds_mot_evento FROM motivo_evento m WHERE m.cd_evento = ? AND m.cd_tip_evento = cd_tip_evento_al "
        "AND m.cd_mot_evento = cd_mot_evento_al) motivo, "
        "(SELECT ds_mot_evento FROM motivo_evento m WHERE m.cd_evento = 'PE' AND m.cd_tip_evento = cd_tip_evento_pe "
        "AND m.cd_mot_evento = cd_mot_evento_pe) pensione FROM stato_attuale WHERE "_s
            + suo.testo,
        registro(iscritto), registro(iscritto), suo.valori);
    if (!stato)
        return {};
    Posizione posizione{
        .presente = true,
        .tipo = stato->testo(u"cd_tip_evento_al"),
        .motivo = stato->testo(u"cd_mot_evento_al"),
        .descrizione = stato->testo(u"tipo") + u'\n' + stato->testo(u"motivo"),
        .data = stato->data(iscritto.vero(u"fl_iscritto_elenco") ? u"dt_evento_el" : u"dt_evento_al"),
        .numero = stato->intero(u"nr_collegio"),
    };
    if (!stato->testo(u"cd_tip_evento_pe").isEmpty())
        posizione.pensione = stato->testo(u"pensione");
    return posizione;
}

void SchedaIscritto::memorizza(const Sessione &sessione, Record &letto, const QVariantMap &colonne)
{
    const int cdMatr = letto.intero(u"cd_matr");
    Transazione transazione(sessione.db);
    aggiornaLetta(sessione.db, u"ragioniere"_s, letto, colonne, {u"cd_matr = ?"_s, {cdMatr}});
    if (colonne.contains(u"ds_cognome"_s))
        CognomeRicerca::aggiorna(sessione.db, cdMatr);
    CopieProfessionista::aggiorna(sessione.db, u"C", cdMatr);
    FlagWeb::imposta(sessione, cdMatr);
    transazione.conferma();
    letto = *leggi(sessione.db, cdMatr);
}

bool SchedaIscritto::numeroLibero(Database &db, const Record &iscritto, int numero)
{
    return !db.esiste(u"SELECT 1 FROM ragioniere WHERE nr_collegio = ? AND nr_albo = ? AND cd_matr <> ?"_s, numero,
                      iscritto.intero(u"nr_albo"), iscritto.intero(u"cd_matr"));
}

void SchedaIscritto::salva(const Sessione &sessione, Record &letto, const Posizione &posizione,
                           const Modifiche &modifiche)
{
    Database &db = sessione.db;
    Transazione transazione(db);
    QVariantMap colonne = modifiche.colonne;
    const bool dataCambiata = posizione.presente && modifiche.data != posizione.data;
    const bool numeroCambiato = posizione.presente && modifiche.numero != posizione.numero;
    const auto adesso = leggi(db, letto.intero(u"cd_matr"));
    if ((dataCambiata || numeroCambiato) && (!adesso || SchedaIscritto::posizione(db, *adesso) != posizione))
        throw Errore(u"Lo stato dell'iscritto è cambiato nel frattempo: numero e data non sono stati modificati.\n"
                     "Annullare e riaprire la modifica per vedere lo stato attuale."_s);
    if (dataCambiata)
        colonne.insert(spostaEvento(db, letto, posizione, modifiche.data));
    if (numeroCambiato) {
        if (!numeroLibero(db, letto, modifiche.numero))
            throw Errore(u"Il n° di iscrizione è già presente nell'albo !"_s);
        colonne.insert(cambiaNumero(db, letto, posizione.numero, modifiche.numero));
    }
    memorizza(sessione, letto, colonne);
    transazione.conferma();
}

void SchedaIscritto::registraVariazioneEppi(Database &db, int cdMatr, QDate cambio, const QVariant &stato,
                                            const QVariant &iscrizione)
{
    Transazione transazione(db);
    db.esegui(u"INSERT INTO variazioni_eppi (cd_matr, progressivo, dt_cambio, stato, dt_iscrizione) "
              "SELECT ?, COALESCE(MAX(progressivo), 0) + 1, ?, ?, ? FROM variazioni_eppi WHERE cd_matr = ?"_s,
              cdMatr, cambio, stato, iscrizione, cdMatr);
    transazione.conferma();
}
