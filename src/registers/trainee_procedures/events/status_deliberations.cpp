#include "registers/trainee_procedures/events/status_deliberations.h"

#include "core/operations.h"
#include "registers/common/status/traineeship.h"
#include "registers/procedures/applications.h"
#include "registers/trainee_procedures/events/event_writer.h"
#include "registers/trainees/dates/report_due.h"
#include "registers/trainees/trainee.h"

using namespace Operazioni;
using namespace EventiPrat;

namespace {

// What a decision writes: its application, its event, and the day from which the event is the trainee's state.
struct Atto
{
    QVariantMap domanda;
    Evento evento;
};

QString motivoDi(const Delibera &d)
{
    return d.motivo.isEmpty() ? u"09"_s : d.motivo;
}

QVariantMap domandaInterruzione(const Delibera &d)
{
    const auto voce = std::ranges::find(motiviInterruzione(), d.motivo, &std::pair<QString, QString>::second);
    const bool scritto = d.motivo == u"09" || voce == motiviInterruzione().end();
    return {{u"cd_data_pres"_s, d.data},
            {u"dt_istruttoria"_s, d.dal},
            {u"dt_dec_canc"_s, d.al},
            {u"ds_motivo"_s, scritto ? d.nota.left(100) : voce->first}};
}

Atto interruzione(const Delibera &d)
{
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
    return {{{u"dt_istruttoria"_s, d.dal}, {u"dt_dec_canc"_s, d.al}, {u"ds_motivo"_s, d.nota.left(100)}},
            {u"PD"_s, u"PD"_s, {{u"dt_evento"_s, d.dal}, {u"dt_finale"_s, d.al}, {u"ds_note"_s, d.nota}}}};
}

Atto ripresa(const Delibera &d)
{
    return {{{u"dt_istruttoria"_s, d.dal}},
            {u"IS"_s, d.operazione == RipresaPratica ? u"RI"_s : u"RD"_s, {{u"dt_evento"_s, d.dal}}}};
}

Atto finePratica(const Delibera &d)
{
    return {{{u"dt_istruttoria"_s, d.data}, {u"dt_dec_canc"_s, d.dal}},
            {u"FP"_s, u"00"_s, {{u"dt_evento"_s, d.data}, {u"dt_finale"_s, d.dal}}}};
}

// The columns that a correction may change as well.
Atto attoDi(const Delibera &d)
{
    static const QHash<QString, Atto (*)(const Delibera &)> atti{{InterruzionePratica, interruzione},
                                                                 {SospensionePratica, sospensione},
                                                                 {RipresaPratica, ripresa},
                                                                 {RevocaSospensione, ripresa},
                                                                 {FinePratica, finePratica}};
    if (!atti.contains(d.operazione))
        throw Errore(u"Delibera di tipo sconosciuto: "_s + d.operazione);
    return atti[d.operazione](d);
}

// The motive of the application, which is its state as well.
QString codiceDomanda(const Evento &evento)
{
    return evento.tipo == u"IS" ? evento.motivo : evento.tipo;
}

QString tipoDomanda(const Evento &evento)
{
    return evento.tipo == u"FP" ? u"CA"_s : u"IS"_s;
}

// A pause that ends before it begins would shorten the traineeship.
void esigiInOrdine(QDate interruzione, QDate ripresa)
{
    esigi(ripresa >= interruzione, u"La data digitata non e' corretta !"_s, u"datada"_s);
}

bool sospesa(const QString &operazione)
{
    return operazione == SospensionePratica || operazione == RevocaSospensione;
}

// The pause that the resumption of that day ended, whichever was recorded first.
std::optional<Record> pausaPrima(Database &db, int cdMatr, QDate ripresa, bool sospesa)
{
    return db.primaRiga(u"SELECT rowid AS riga, dt_evento FROM status_praticante WHERE cd_matr = ? AND dt_evento <= ? "
                        "AND cd_tip_evento = ? ORDER BY dt_evento DESC, cd_prg DESC"_s,
                        cdMatr, ripresa, sospesa ? u"PD"_s : u"IN"_s);
}

// The same for the corrected beginning or end of a pause, against the other of the two.
void esigiPausaInOrdine(Database &db, const Delibera &corretta, QDate prima)
{
    const bool fine = corretta.operazione == RipresaPratica || corretta.operazione == RevocaSospensione;
    const bool disciplinare = sospesa(corretta.operazione);
    const auto altro =
        fine ? pausaPrima(db, corretta.cdMatr, prima, disciplinare)
             : db.primaRiga(u"SELECT dt_evento FROM status_praticante WHERE cd_matr = ? AND dt_evento >= ? "
                            "AND cd_tip_evento = 'IS' AND cd_mot_evento = ? ORDER BY dt_evento"_s,
                            corretta.cdMatr, prima, disciplinare ? u"RD"_s : u"RI"_s);
    if (const QDate suo = altro ? altro->data(u"dt_evento") : QDate(); suo.isValid())
        fine ? esigiInOrdine(suo, corretta.dal) : esigiInOrdine(corretta.dal, suo);
}

// The end that a pause was decided with: its application keeps it.
const QString finePrevista =
    u"(SELECT dt_dec_canc FROM tb_domande_prat d WHERE d.nr_collegio = status_praticante.cd_matr "
    "AND d.nr_protocollo = status_praticante.nr_protocollo AND d.cd_tipo_domanda = 'IS')"_s;

// Ends the open interruption or suspension; returns what the application says of it.
QVariantMap chiudiPausa(Database &db, const Delibera &d)
{
    const Record pausa = pausaAperta(db, d.cdMatr, d.operazione);
    esigiInOrdine(pausa.data(u"dt_evento"), d.dal);
    const bool revoca = sospesa(d.operazione);
    if (revoca || !pausa.data(u"dt_finale").isValid())
        db.esegui(u"UPDATE status_praticante SET dt_finale = ? WHERE rowid = ?"_s, revoca ? d.data : d.dal.addDays(-1),
                  pausa.lungo(u"riga"));
    return {{u"dt_protocollo"_s, d.data},
            {u"cd_prot_sosp"_s, pausa.valore(u"nr_protocollo")},
            {u"cd_data_dal"_s, pausa.valore(u"dt_delibera")}};
}

// An interruption without an end of its own ends on the day before the resumption, wherever that moves.
void spostaFineInterruzione(Database &db, int cdMatr, QDate prima, QDate adesso)
{
    if (const auto pausa = pausaPrima(db, cdMatr, prima, false))
        db.esegui(u"UPDATE status_praticante SET dt_finale = ? WHERE rowid = ? AND dt_finale = ? AND %1 IS NULL"_s.arg(
                      finePrevista),
                  adesso.addDays(-1), pausa->lungo(u"riga"), prima.addDays(-1));
}

void cambiaStato(const Sessione &sessione, const Delibera &d)
{
    Database &db = sessione.db;
    esigiInCorso(db, d.cdMatr, d.operazione);
    esigi(db.esiste(u"SELECT 1 FROM stato_attuale_prat WHERE cd_matr = ?"_s, d.cdMatr),
          u"Il praticante non risulta iscritto nel registro!"_s);
    auto [sue, evento] = attoDi(d);
    const QString protocollo = Protocolli(sessione).prossimo();
    QVariantMap domanda{{u"cd_tipo_domanda"_s, tipoDomanda(evento)},  {u"cd_mot_evento"_s, codiceDomanda(evento)},
                        {u"st_istruttoria"_s, codiceDomanda(evento)}, {u"nr_protocollo"_s, protocollo},
                        {u"cd_data_pres"_s, sessione.dialogo.oggi()}, {u"dt_protocollo"_s, sessione.dialogo.oggi()}};
    domanda.insert(sue);
    evento.colonne[u"nr_protocollo"_s] = protocollo;
    if (evento.tipo == u"IS")
        domanda.insert(chiudiPausa(db, d));
    if (evento.tipo == u"IN")
        evento.colonne[u"flag_giustificato"_s] = d.giustificato.isEmpty() ? u""_s : d.giustificato;
    if (evento.tipo == u"FP") {
        domanda[u"ds_motivo"_s] = u"Fine Pratica"_s;
        evento.colonne[u"ds_note"_s] = u"Delibera compimento pratica"_s;
    }
    aggiungiDomanda(db, d.cdMatr, domanda);
    aggiungiStato(sessione, d.cdMatr, evento, d.dal);
    if (evento.tipo == u"IS")
        ricostruisciStato(sessione, d.cdMatr);
}

void riconosciGiorni(Database &db, const Delibera &d)
{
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
    static const std::vector<std::pair<QString, QString>> motivi{
        {u"Servizio di Leva"_s, u"01"_s}, {u"Malattia"_s, u"02"_s}, {u"Maternità"_s, u"03"_s}, {u"Altro"_s, u"09"_s}};
    return motivi;
}

void EventiPrat::esigiInCorso(Database &db, int cdMatr, const QString &operazione)
{
    const QString stato = Praticanti::leggi(db, cdMatr).testo(u"cd_stato_corr");
    esigi(stato != u"CA", Domande::nonIscritto);
    esigi(stato != u"FP" || (operazione != InterruzionePratica && operazione != SospensionePratica),
          u"Il praticante ha già terminato la pratica!"_s);
}

Record EventiPrat::pausaAperta(Database &db, int cdMatr, const QString &operazione)
{
    const bool revoca = sospesa(operazione);
    // The one recorded last; else the latest, after which an older one was recorded with its end.
    for (const QString &ordine : {u"cd_prg"_s, u"dt_evento"_s}) {
        const auto ultimo = db.primaRiga(
            u"SELECT rowid AS riga, * FROM status_praticante e WHERE cd_matr = ? AND %1 AND (cd_tip_evento IN ('CA', "
            "'FP', %2) OR (cd_tip_evento = 'IS' AND cd_mot_evento IN (%3))) ORDER BY %4 DESC, cd_prg DESC"_s.arg(
                Tirocinio::sqlAttuale(u"e"_s), revoca ? u"'PD'"_s : u"'IN'"_s, revoca ? u"'RD', 'PD'"_s : u"'RI'"_s,
                ordine),
            cdMatr);
        if (ultimo && ultimo->testo(u"cd_tip_evento") == (revoca ? u"PD" : u"IN"))
            return *ultimo;
    }
    throw Rifiuto(revoca ? u"Il praticante non ha sospensioni da revocare!"_s
                         : u"Il praticante non ha interruzioni della pratica!"_s);
}

void EventiPrat::riapriPausa(Database &db, const Record &ripresa)
{
    const bool revoca = ripresa.testo(u"cd_mot_evento") == u"RD";
    if (ripresa.testo(u"cd_tip_evento") != u"IS" || (!revoca && ripresa.testo(u"cd_mot_evento") != u"RI"))
        return;
    const int cdMatr = ripresa.intero(u"cd_matr");
    if (const auto pausa = pausaPrima(db, cdMatr, ripresa.data(u"dt_evento"), revoca))
        db.esegui(u"UPDATE status_praticante SET dt_finale = %1 WHERE rowid = ?1 AND (?2 OR dt_finale = ?3)"_s.arg(
                      finePrevista),
                  pausa->lungo(u"riga"), revoca, ripresa.data(u"dt_evento").addDays(-1));
}

int EventiPrat::mesiConsentiti(const QString &giustificato)
{
    return giustificato == u"S" ? 9 : giustificato == u"N" ? 3 : 0;
}

int EventiPrat::mesiSuperati(const Delibera &interruzione)
{
    const int mesi = mesiConsentiti(interruzione.giustificato);
    return interruzione.al > interruzione.dal.addMonths(mesi) ? mesi : 0;
}

Tirocinio::FineRicalcolata EventiPrat::ricalcolaDate(const Sessione &sessione, int cdMatr)
{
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
    const QString operazione = operazioni.value(evento.testo(u"cd_tip_evento") + evento.testo(u"cd_mot_evento"));
    const int cdMatr = evento.intero(u"cd_matr");
    if (operazione.isEmpty())
        return {};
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
    esigi(vecchia && vecchia->operazione == nuova.operazione, u"L'evento è stato modificato da un altro utente."_s);
    if (nuova.operazione != FinePratica)
        esigiPausaInOrdine(db, nuova, vecchia->dal);

    auto [domanda, evento] = attoDi(nuova);
    if (evento.tipo == u"IS")
        domanda[u"cd_data_dal"_s] = nuova.dal;
    if ((evento.tipo == u"IN" || evento.tipo == u"PD") && nuova.al == vecchia->al) // the resumption may have set it
        domanda.remove(u"dt_dec_canc"_s);
    if (nuova.operazione == RipresaPratica)
        spostaFineInterruzione(db, nuova.cdMatr, vecchia->dal, nuova.dal);
    evento.colonne[u"cd_mot_evento"_s] = evento.motivo;
    db.aggiorna(u"tb_domande_prat"_s, domanda,
                {u"nr_collegio = ? AND cd_tipo_domanda = ? AND nr_protocollo = ?"_s,
                 {nuova.cdMatr, tipoDomanda(evento), letto.valore(u"nr_protocollo")}});
    db.aggiorna(u"status_praticante"_s, evento.colonne, {u"rowid = ?"_s, {riga}});
    db.esegui(u"UPDATE stato_attuale_prat SET cd_mot_evento = ?, dt_evento = ? "
              "WHERE cd_matr = ? AND cd_tip_evento = ? AND cd_mot_evento = ? AND dt_evento = ?"_s,
              evento.motivo, nuova.dal, nuova.cdMatr, evento.tipo, letto.valore(u"cd_mot_evento"), vecchia->dal);
    const Tirocinio::FineRicalcolata fine = ricalcolaDate(sessione, nuova.cdMatr);
    transazione.conferma();
    return fine;
}
