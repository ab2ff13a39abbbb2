#include "registers/trainee_procedures/applications/decisions.h"

#include "registers/common/people/person_key.h"
#include "registers/common/people/photos.h"
#include "registers/trainee_procedures/applications/applications.h"
#include "registers/trainee_procedures/events/event_writer.h"
#include "registers/trainees/dates/report_due.h"

namespace {

// The application's type becomes its state, and that of the trainee.
void decidi(const Sessione &sessione, const Record &domanda, int cdMatr, QDate delibera, QDate decorrenza)
{
    const QString tipo = domanda.testo(u"cd_tipo_domanda");
    sessione.db.esegui(
        u"UPDATE tb_domande_prat SET st_istruttoria = ?, dt_istruttoria = ?, dt_dec_canc = ? WHERE rowid = ?"_s, tipo,
        delibera, decorrenza, domanda.lungo(u"riga"));
    sessione.db.esegui(u"UPDATE praticante SET cd_domanda = 0 WHERE cd_matr = ?"_s, cdMatr);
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
    const auto daVerificare = [&domanda](QStringView documento) {
        return domanda.vero(u"cd_allegato6") && domanda.vero(documento);
    };
    const bool finito =
        !daVerificare(u"cd_allegato0") && !daVerificare(u"cd_allegato2") && !daVerificare(u"cd_allegato8");
    db.esegui(u"INSERT OR IGNORE INTO allegati_prat (cd_matr) VALUES (?)"_s, cdMatr);
    db.aggiorna(u"allegati_prat"_s,
                {{u"nr_protocollo"_s, domanda.valore(u"nr_protocollo")},
                 {u"titolo_studio"_s,
                  db.valore(u"SELECT istituto FROM istituti WHERE istituto = ?"_s, domanda.valore(u"titolo_studio"))},
                 {u"tribunale"_s, domanda.valore(u"tribunale")},
                 {u"allegato_0"_s, daVerificare(u"cd_allegato0")},
                 {u"allegato_1"_s, daVerificare(u"cd_allegato2")},
                 {u"allegato_2"_s, daVerificare(u"cd_allegato8")},
                 {u"notifiche_inviate"_s, finito},
                 {u"fine_gestione"_s, finito}},
                {u"cd_matr = ?"_s, {cdMatr}});
}

void ammetti(const Sessione &sessione, const Record &domanda, int cdMatr, QDate delibera, QDate decorrenza)
{
    decidi(sessione, domanda, cdMatr, delibera, decorrenza);
    sessione.db.esegui(
        u"UPDATE praticante SET dt_iscrizione = ?, codice_contribuente = '', cd_requisito = ? WHERE cd_matr = ?"_s,
        decorrenza, domanda.valore(u"cd_requisito"), cdMatr);
    registraDocumenti(sessione.db, domanda, cdMatr);
}

} // namespace

void DomandePrat::DeliberaIscrizione(const Sessione &sessione, qint64 riga, int numero, QDate delibera,
                                     QDate decorrenza)
{
    Database &db = sessione.db;
    Transazione transazione(db);
    const Record domanda = leggiInAttesa(db, riga);
    const int prima = domanda.intero(u"nr_collegio");
    esigi(numero > 0, u"Il numero di iscrizione non è corretto !"_s, u"numalbo"_s);
    esigi(!db.esiste(u"SELECT 1 FROM praticante WHERE cd_matr = ?"_s, numero),
          u"Il numero di iscrizione fornito risulta gia' presente in archivio ! "_s, u"numalbo"_s, Icona::Nessuna);
    ChiavePersona::cambia(db, u"P", prima, numero);
    ammetti(sessione, domanda, numero, delibera, decorrenza);
    db.esegui(u"UPDATE praticante SET dt_scadenza_relazione = ? WHERE cd_matr = ?"_s,
              Tirocinio::ScadenzaRelazione(sessione, decorrenza), numero);
    Foto::confermaConChiave(sessione, transazione, u"P", prima, numero);
}

void DomandePrat::DeliberaAccessoEsame(const Sessione &sessione, qint64 riga)
{
    Transazione transazione(sessione.db);
    const Record domanda = leggiInAttesa(sessione.db, riga);
    const QDate presentata = domanda.data(u"cd_data_pres");
    ammetti(sessione, domanda, domanda.intero(u"nr_collegio"), presentata, presentata);
    transazione.conferma();
}

void DomandePrat::DeliberaCancellazione(const Sessione &sessione, qint64 riga, QDate delibera, QDate decorrenza)
{
    Transazione transazione(sessione.db);
    const Record domanda = leggiInAttesa(sessione.db, riga);
    decidi(sessione, domanda, domanda.intero(u"nr_collegio"), delibera, decorrenza);
    transazione.conferma();
}
