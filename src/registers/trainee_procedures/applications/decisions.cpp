/*
 * Carries out a decision as one transaction: registration under a new number, direct access to the
 * exam, or cancellation. Each public function reads the application again inside its transaction,
 * makes its checks and ends up in decidi, which marks the application and adds the event that
 * becomes the trainee's state. The two admissions get there through ammetti, which also updates
 * his own row and his documents. In a registration the key changes first, and all later steps look
 * him up by the new one.
 */
#include "registers/trainee_procedures/applications/decisions.h"

#include "core/setting_names.h"
#include "platform/values/format.h"
#include "registers/common/people/person_key.h"
#include "registers/common/people/photos.h"
#include "registers/common/status/traineeship.h"
#include "registers/procedures/applications.h"
#include "registers/trainee_procedures/applications/applications.h"
#include "registers/trainee_procedures/events/event_writer.h"
#include "registers/trainee_procedures/events/status_deliberations.h"
#include "registers/trainees/trainee.h"

namespace {

// The application's type becomes its state, and that of the trainee.
void decidi(const Sessione &sessione, const Record &domanda, int cdMatr, QDate delibera, QDate decorrenza)
{
    const QString tipo = domanda.testo(u"cd_tipo_domanda");
    // The record must carry "riga", the rowid, besides the table's own columns.
    sessione.db.esegui(
        u"UPDATE tb_domande_prat SET st_istruttoria = ?, dt_istruttoria = ?, dt_dec_canc = ? WHERE rowid = ?"_s, tipo,
        delibera, decorrenza, domanda.lungo(u"riga"));
    DomandePrat::segnaInAttesa(sessione.db, cdMatr);
    // The day of the deliberation goes to dt_evento and the effective one to dt_finale. For a
    // cancellation EventiPrat::ricostruisciStato later takes the day of the state from dt_finale,
    // so the two must not be swapped.
    EventiPrat::Evento evento{tipo,
                              tipo == u"CA" ? u"00"_s : domanda.testo(u"cd_mot_evento"),
                              {{u"nr_protocollo"_s, domanda.valore(u"nr_protocollo")},
                               {u"dt_evento"_s, delibera},
                               {u"dt_finale"_s, decorrenza}}};
    if (tipo == u"CA")
        evento.colonne[u"ds_note"_s] = u" "_s;
    EventiPrat::aggiungiStato(sessione, cdMatr, evento, decorrenza);
}

// Documents that he declared himself are to be confirmed by those who issue them; with none the work is finished.
void registraDocumenti(Database &db, const Record &domanda, int cdMatr)
{
    // A document counts only if cd_allegato6 is set as well. With cd_allegato6 and cd_allegato2
    // set, allegato_1 becomes true and the work stays open; with cd_allegato2 alone nothing is to
    // be confirmed and finito is true.
    const auto daVerificare = [&domanda](QStringView documento) {
        return domanda.vero(u"cd_allegato6") && domanda.vero(documento);
    };
    const bool finito =
        !daVerificare(u"cd_allegato0") && !daVerificare(u"cd_allegato2") && !daVerificare(u"cd_allegato8");
    // Makes sure that there is a row for the update below. One left from a former registration is
    // kept, and its columns not named there hold their old values.
    db.esegui(u"INSERT OR IGNORE INTO allegati_prat (cd_matr) VALUES (?)"_s, cdMatr);
    // The numbers shift on the way: cd_allegato0, 2 and 8 become allegato_0, 1 and 2. The title
    // stored is the one found in istituti, not simply what the application says.
    db.aggiorna(u"allegati_prat"_s,
                {{u"nr_protocollo"_s, domanda.valore(u"nr_protocollo")},
                 {u"titolo_studio"_s,
                  db.valore(u"SELECT istituto FROM istituti WHERE istituto = ?"_s, domanda.valore(u"titolo_studio"))},
                 {u"tribunale"_s, domanda.valore(u"tribunale")},
                 {u"allegato_0"_s, daVerificare(u"cd_allegato0")},
                 {u"allegato_1"_s, daVerificare(u"cd_allegato2")},
                 {u"allegato_2"_s, daVerificare(u"cd_allegato8")},
                 {u"dt_notifica_0"_s, {}}, // those of a former registration
                 {u"dt_notifica_1"_s, {}},
                 {u"dt_notifica_2"_s, {}},
                 {u"dt_consegna_0"_s, {}},
                 {u"dt_consegna_1"_s, {}},
                 {u"dt_consegna_2"_s, {}},
                 {u"notifiche_inviate"_s, finito},
                 {u"fine_gestione"_s, finito}},
                {u"cd_matr = ?"_s, {cdMatr}});
}

// Expects his row to be under cdMatr already. The dt_iscrizione written here is the day before
// which DeliberaCancellazione lets no cancellation begin.
void ammetti(const Sessione &sessione, const Record &domanda, int cdMatr, QDate delibera, QDate decorrenza)
{
    decidi(sessione, domanda, cdMatr, delibera, decorrenza);
    sessione.db.esegui(
        u"UPDATE praticante SET dt_iscrizione = ?, codice_contribuente = '', cd_requisito = ? WHERE cd_matr = ?"_s,
        decorrenza, domanda.valore(u"cd_requisito"), cdMatr);
    registraDocumenti(sessione.db, domanda, cdMatr);
}

// Who was registered before begins another traineeship: what is kept of the former one would give him its dates.
void ricomincia(Database &db, int cdMatr)
{
    // Runs after the change of key, so cdMatr is the new number. State and registration date are
    // not touched, as ammetti writes them next.
    db.esegui(u"UPDATE praticante SET dt_inizio_pratica = NULL, dt_fine_pratica = NULL, fl_compiuto_tirocinio = 0, "
              "dt_dom_certfineprat = NULL, dt_prot_certfineprat = NULL, nr_prot_certfineprat = NULL, "
              "dt_certfineprat = NULL, dt_consfineprat = NULL, flag_sollecito = 0, dt_sollecito = NULL, fl_relaz1 = 0, "
              "fl_relaz2 = 0, fl_relaz3 = 0, fl_relaz4 = 0 WHERE cd_matr = ?"_s,
              cdMatr);
    // A booklet that he hasn't returned is still with him.
    db.esegui(u"UPDATE praticante SET nr_libretto = NULL, dt_libretto = NULL, dt_libretto_res = NULL "
              "WHERE cd_matr = ? AND dt_libretto_res IS NOT NULL"_s,
              cdMatr);
}

// Some editions show another number than the key: the same, or the next of the section. All begin in section A.
void numeraInSezione(const Sessione &sessione, qint64 domanda, int cdMatr)
{
    constexpr Logica unica{Impostazioni::NumerazioneUnicaPratODC.nome, true}; // until somebody answers
    Database &db = sessione.db;
    const Edizione &edizione = sessione.edizione;
    if (!edizione.praticantiPerSezione)
        return;
    const bool conSezioni = !edizione.e({u"MERIDANT"});
    // If the highest number in section A is 57 and numbering is not shared, key 412 is shown as
    // 58; with shared numbering it is shown as 412. An empty section starts at 1. Where conSezioni
    // is false the setting isn't even read.
    const int numero =
        conSezioni && !sessione.impostazioni(unica)
            ? db.valore(u"SELECT COALESCE(MAX(nr_sezione), 0) + 1 FROM praticante WHERE sezione = 'A'"_s).toInt()
            : cdMatr;
    const QVariantMap valori{{u"nr_sezione"_s, numero}, {u"sezione"_s, u"A"_s}};
    const Condizione sue{u"cd_matr = ?"_s, {cdMatr}};
    db.aggiorna(u"praticante"_s, valori, sue);
    db.aggiorna(u"stato_attuale_prat"_s, valori, sue);
    db.aggiorna(u"tb_domande_prat"_s, valori, {u"rowid = ?"_s, {domanda}});
    // Only his latest registration event gets the number, so that event must have been added
    // before: numeraInSezione has to follow ammetti.
    db.aggiorna(u"status_praticante"_s, valori,
                {u"rowid = "_s + Tirocinio::sqlUltimoEvento(u"?"_s, Tirocinio::iscrizione), {cdMatr}});
    if (!conSezioni)
        db.aggiorna(u"praticante"_s, {{u"nr_collegio"_s, numero}}, sue);
}

} // namespace

void DomandePrat::DeliberaIscrizione(const Sessione &sessione, qint64 riga, int numero, QDate delibera,
                                     QDate decorrenza)
{
    Database &db = sessione.db;
    Transazione transazione(db);
    const Record domanda = leggiInAttesa(db, riga);
    // Above zero only for someone who was registered before. It is read before the key changes,
    // because the old key is needed again for the photo.
    const int prima = domanda.intero(u"nr_collegio");
    esigi(numero > 0, u"Il numero di iscrizione non è corretto !"_s, u"numalbo"_s);
    // His own row counts too: someone coming back with key 345 cannot be given 345 again. The name
    // "numalbo" is that of the number field in istrprat.
    esigi(!db.esiste(u"SELECT 1 FROM praticante WHERE cd_matr = ?"_s, numero),
          u"Il numero di iscrizione fornito risulta gia' presente in archivio ! "_s, u"numalbo"_s, Icona::Nessuna);
    // Until this is done no row has the new number, and the updates below would find nothing.
    ChiavePersona::cambia(db, u"P", prima, numero);
    if (prima > 0)
        ricomincia(db, numero);
    ammetti(sessione, domanda, numero, delibera, decorrenza);
    numeraInSezione(sessione, riga, numero);
    EventiPrat::ricalcolaDate(sessione, numero);
    // Takes the place of transazione.conferma() used by the other two functions, so it has to
    // remain the last step.
    Foto::confermaConChiave(sessione, transazione, u"P", prima, numero);
}

void DomandePrat::DeliberaAccessoEsame(const Sessione &sessione, qint64 riga)
{
    Transazione transazione(sessione.db);
    const Record domanda = leggiInAttesa(sessione.db, riga);
    // One day serves for everything: an application presented on 3 March gets 3 March as
    // deliberation, effective day and registration.
    const QDate presentata = domanda.data(u"cd_data_pres");
    ammetti(sessione, domanda, domanda.intero(u"nr_collegio"), presentata, presentata);
    transazione.conferma();
}

void DomandePrat::DeliberaCancellazione(const Sessione &sessione, qint64 riga, QDate delibera, QDate decorrenza)
{
    Transazione transazione(sessione.db);
    const Record domanda = leggiInAttesa(sessione.db, riga);
    const int cdMatr = domanda.intero(u"nr_collegio");
    const Record praticante = Praticanti::leggi(sessione.db, cdMatr);
    esigi(praticante.testo(u"cd_stato_corr") != u"CA", Domande::nonIscritto);
    const QDate iscrizione = praticante.data(u"dt_iscrizione");
    // The same day is allowed: for a registration of 10 May, 10 May passes and 9 May is refused. A
    // null registration date stops no valid day, as a null QDate sorts before them.
    esigi(decorrenza >= iscrizione, // he may be one of many who are cancelled at once
          u"La cancellazione di %1 non può decorrere da prima della sua iscrizione (%2)!"_s.arg(
              Praticanti::nominativo(praticante), testoData(iscrizione)),
          u"decorrenza"_s);
    decidi(sessione, domanda, cdMatr, delibera, decorrenza);
    EventiPrat::ricalcolaDate(sessione, cdMatr);
    transazione.conferma();
}
