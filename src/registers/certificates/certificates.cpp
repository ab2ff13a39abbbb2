/*
 * Gathers what a certificate needs to know about a member or trainee, and which kinds of
 * certificate suit him. Certificati::leggi fills an Intestatario from the database; Tipo::adatto
 * compares it with the state that a kind asks for, and riserva looks for reasons to doubt the
 * chosen one. The rest keeps the options of the setup table and records the day of a trainee's
 * certificate.
 */
#include "registers/certificates/certificates.h"

#include "letters/engine/standing.h"
#include "platform/database/locks.h"
#include "registers/common/people/member.h"
#include "registers/common/people/web_flag.h"
#include "registers/common/status/traineeship.h"

using namespace Certificati;

namespace {

// A trainee's last event may be a mere entry (RE): then his own state speaks.
QString testoStato(const QString &evento, const QString &stato)
{
    static const QHash<QString, QString> eventi{{u"IS"_s, u"Iscritto"_s},     {u"CA"_s, u"Cancellato"_s},
                                                {u"FP"_s, u"Fine pratica"_s}, {u"SO"_s, u"Sospeso"_s},
                                                {u"PD"_s, u"Sospeso"_s},      {u"IN"_s, u"Interruzione pratica"_s}};
    // These texts end in a space, unlike those of the events. A code that is in neither table
    // gives an empty text.
    static const QHash<QString, QString> stati{{u"IS"_s, u"Iscritto "_s},     {u"CA"_s, u"Cancellato "_s},
                                               {u"PD"_s, u"Sospeso "_s},      {u"ES"_s, u"Fine Pratica "_s},
                                               {u"FP"_s, u"Fine Pratica "_s}, {u"IN"_s, u"Prat. Interrotta "_s}};
    return evento == u"RE" ? stati.value(stato) : eventi.value(evento);
}

// Five years; for a traineeship that ended before the reform of 2012 they run from the reform.
QDate validita(const Record &praticante, QDate oggi)
{
    const QDate riforma(2012, 8, 14);
    const QDate fine = praticante.data(u"dt_fine_pratica");
    const QDate iscrizione = praticante.data(u"dt_iscrizione");
    const QDate rilascio = praticante.data(u"dt_certfineprat");
    // A traineeship that hasn't ended has no validity to state.
    if (!fine.isValid())
        return {};
    // Both dates must lie before the reform; without a date of registration the general rule below
    // applies.
    if (fine < riforma && iscrizione.isValid() && iscrizione < riforma)
        return QDate(2017, 8, 13);
    // Counts from the recorded certificate, so issuing it again doesn't extend it: one recorded in
    // March 2020 holds until March 2025. Only without a record does today count.
    return (rilascio.isValid() ? rilascio : oggi).addYears(5);
}

// On the register asked for or, if he was never there, on the other.
const QString letturaIscritto =
    u"SELECT ds_cognome, ds_nome, s.fl_iscritto_elenco, cd_tip_evento_al AS evento, cd_tip_evento_al AS stato, "
    "cd_mot_evento_al AS motivo FROM ragioniere r LEFT JOIN stato_attuale s ON s.cd_matr = r.cd_matr "
    "AND (s.fl_iscritto_elenco OR s.nr_albo = COALESCE(r.nr_albo, 0)) WHERE r.cd_matr = ?1 "
    "ORDER BY s.fl_iscritto_elenco <> ?2"_s;
// The inner query reads the one event whose rowid Tirocinio's expression yields, and gives null
// when there is none; conStato rests on that.
const QString letturaPraticante =
    u"SELECT ds_cognome, ds_nome, dt_iscrizione, dt_fine_pratica, dt_certfineprat, cd_stato_corr AS stato, "
    "(SELECT cd_tip_evento FROM status_praticante WHERE rowid = %1) AS evento FROM praticante p WHERE cd_matr = ?1"_s
        .arg(Tirocinio::sqlUltimoEvento(u"p.cd_matr"_s));

} // namespace

Intestatario Certificati::leggi(const Sessione &sessione, bool praticante, int cdMatr, bool elencoSpeciale)
{
    // A member may have a row for each register, and only the first is used: the comparison in
    // ORDER BY is 0 for the register asked for, so it precedes the other. The left join keeps a
    // member without any state, with nulls.
    const auto riga = praticante ? sessione.db.primaRiga(letturaPraticante, cdMatr)
                                 : sessione.db.primaRiga(letturaIscritto, cdMatr, elencoSpeciale);
    esigi(riga.has_value(), u"L'anagrafica è stata cancellata da un altro utente."_s);
    Intestatario chi{.praticante = praticante,
                     .cdMatr = cdMatr,
                     .nominativo = riga->testo(u"ds_cognome") + u' ' + riga->testo(u"ds_nome"),
                     .elencoSpeciale = !praticante && riga->vero(u"fl_iscritto_elenco"),
                     .conStato = !riga->nullo(u"evento")};
    // Without an event the state, its text and the dates keep their defaults.
    if (!chi.conStato)
        return chi;
    chi.stato = riga->testo(u"stato");
    if (!praticante)
        chi.motivo = riga->testo(u"motivo");
    chi.testoStato = testoStato(riga->testo(u"evento"), chi.stato);
    // The dates read here are columns of the trainee's query only. His state has to be set before,
    // since the text and the suitability build on it.
    if (chi.tirocinioFinito()) {
        chi.dataCertificato = riga->data(u"dt_certfineprat");
        chi.validita = validita(*riga, sessione.dialogo.oggi());
    }
    return chi;
}

// F2 is no state of its own: it marks the certificate under the rules of 2012.
bool Tipo::adatto(const Intestatario &chi) const
{
    // A kind without a state suits everybody, also a person who has none.
    return stato.isEmpty() || stato == chi.stato || (stato == u"F2" && chi.tirocinioFinito());
}

// States are trimmed, so that one of blanks counts as empty and suits everybody.
std::vector<Tipo> Certificati::tipi(Database &db, bool praticante)
{
    std::vector<Tipo> tutti;
    for (const Riga &riga : db.righe(u"SELECT ds_certificato, cd_rep_nome, cd_stato FROM tb_certificati "
                                     "WHERE cd_tipo = ? ORDER BY progressivo"_s,
                                     praticante ? u"PR"_s : u"CO"_s))
        tutti.push_back({riga.testo(0), riga.testo(1), riga.testo(2).trimmed()});
    return tutti;
}

// The state only tells registered from cancelled: a suspension, or why he was cancelled, stands in the motive.
QString Certificati::riserva(Database &db, const Intestatario &chi, const QString &modello)
{
    // The first reason found is returned and an empty text means none, so the order matters: a
    // death comes before a suspension. Trainees are never questioned here.
    if (chi.praticante)
        return {};
    if (chi.stato == u"IS"
        && db.esiste(u"SELECT 1 FROM ragioniere WHERE cd_matr = ? AND "_s + sqlDeceduto(), chi.cdMatr))
        return u"Per %1 risulta il decesso, e la cancellazione non è ancora deliberata."_s.arg(chi.nominativo);
    if (chi.stato == u"IS" && chi.motivo == u"SO")
        return sospensioneInCorso.arg(chi.nominativo);
    // Anyone whose motive isn't RA is reported for this form, whatever his state.
    if (modello.endsWith(u"certrad.doc") && chi.motivo != u"RA")
        return u"Per %1 non risulta una cancellazione per radiazione."_s.arg(chi.nominativo);
    if (modello.endsWith(u"certis5.doc")
        && !db.esiste(u"SELECT 1 FROM ragioniere WHERE cd_matr = ? AND dt_decreto_rev IS NOT NULL"_s, chi.cdMatr))
        return u"Per %1 non risulta il decreto di nomina a Revisore Legale."_s.arg(chi.nominativo);
    // On stamped paper the province may be written by hand: nothing else asks for the application.
    if (modello == u"bcertno.doc" && provinciaDiTrasferimento(db, chi.cdMatr, chi.elencoSpeciale).isEmpty())
        return u"Per %1 non risulta una domanda di trasferimento."_s.arg(chi.nominativo);
    return {};
}

bool Certificati::opzione(Database &db, const QString &colonna)
{
    // A column name can't be a bound parameter, hence identificatore. Without a row in the table
    // the option reads as false.
    return db.valore(u"SELECT %1 FROM tb_certificati_setup"_s.arg(identificatore(colonna))).toBool();
}

void Certificati::ricordaOpzione(const Sessione &sessione, const QString &colonna, bool valore)
{
    // Without the right to modify, the choice is dropped silently and holds for this time only.
    // The table has no row per user, so a saved option counts for everybody.
    if (sessione.utente.puo(Area::Libera, Modificare))
        sessione.db.aggiorna(u"tb_certificati_setup"_s, {{colonna, int(valore)}}, {u"1"_s});
}

void Certificati::memorizzaDataCertificato(const Sessione &sessione, int praticante)
{
    // The lock is taken before the transaction and, being declared first, released after it has
    // ended.
    const BloccoRecord blocco(sessione.db, u"praticante"_s, praticante);
    Transazione transazione(sessione.db);
    sessione.db.esegui(u"UPDATE praticante SET dt_certfineprat = ? WHERE cd_matr = ?"_s, sessione.dialogo.oggi(),
                       praticante);
    // In the same transaction as the date, so that the web flag and the date change together or
    // not at all.
    FlagWeb::impostaClasse(sessione, u"P", praticante);
    transazione.conferma();
}
