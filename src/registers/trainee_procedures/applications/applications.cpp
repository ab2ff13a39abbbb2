/*
 * Stores, changes and deletes trainee applications while they wait for a decision, in state DP. A
 * new registration first creates the person and then, like a cancellation, goes through
 * presenta(), which checks the protocol number, adds the row and refreshes the trainee's
 * cd_domanda flag. Changing and deleting start from leggiInAttesa(), which refuses an application
 * that is no longer waiting. Each of these operations opens its own Transazione, and the helpers
 * work inside it.
 */
#include "registers/trainee_procedures/applications/applications.h"

#include "platform/database/locks.h"
#include "platform/values/format.h"
#include "protocol/service/person_removal.h"
#include "registers/common/people/person_key.h"
#include "registers/common/people/photos.h"
#include "registers/common/procedures/protocol_number.h"
#include "registers/procedures/applications.h"
#include "registers/trainee_procedures/events/event_writer.h"
#include "registers/trainees/trainee.h"

namespace {

// Confirms nothing itself: that is left to the caller's transaction. The flag is refreshed after
// the row is added, because segnaInAttesa() looks at the stored rows.
qint64 presenta(Database &db, int cdMatr, QVariantMap dati)
{
    DomandePrat::esigiProtocolloLibero(db, dati);
    dati.insert({{u"st_istruttoria"_s, u"DP"_s},
                 {u"dt_istruttoria"_s, dati.value(u"cd_data_pres"_s)},
                 {u"nr_prot_notifica"_s, u""_s}});
    const qint64 riga = EventiPrat::aggiungiDomanda(db, cdMatr, dati);
    DomandePrat::segnaInAttesa(db, cdMatr);
    return riga;
}

// The boxes of a registration as its row keeps them.
void completaIscrizione(Database &db, QVariantMap &dati)
{
    DomandePrat::invertiAutocertificati(dati);
    if (!dati.value(u"cd_allegato6"_s).toBool())
        dati.remove(u"titolo_studio"_s);
    // The motive text of a registration is its requirement's description, cut to 100 characters.
    // Without a requirement no row matches, and SalvaDomandaIscrizione() turns the null into an
    // empty text.
    dati[u"ds_motivo"_s] =
        db.valore(u"SELECT substr(descrizione, 1, 100) FROM tb_requisiti_prat WHERE cd_requisito = ?"_s,
                  dati.value(u"cd_requisito"_s));
}

} // namespace

Record DomandePrat::leggi(Database &db, qint64 riga)
{
    const auto domanda = db.primaRiga(u"SELECT rowid AS riga, * FROM tb_domande_prat WHERE rowid = ?"_s, riga);
    esigi(domanda.has_value(), u"La domanda non è più in archivio!"_s);
    return *domanda;
}

Record DomandePrat::leggiInAttesa(Database &db, qint64 riga)
{
    const Record domanda = leggi(db, riga);
    esigi(domanda.testo(u"st_istruttoria") == u"DP", u"La domanda è già stata deliberata!"_s);
    return domanda;
}

void DomandePrat::segnaInAttesa(Database &db, int cdMatr)
{
    // The flag is worked out from the rows, so the same call serves after adding and after
    // deleting: with two waiting applications, deleting one leaves it at 1 and deleting the other
    // brings it to 0.
    db.esegui(u"UPDATE praticante SET cd_domanda = EXISTS (SELECT 1 FROM tb_domande_prat WHERE nr_collegio = ?1 "
              "AND st_istruttoria = 'DP') WHERE cd_matr = ?1"_s,
              cdMatr);
}

// Undoes itself when called twice, as cd_allegato6, which decides, isn't changed: with 6 set,
// values 1, 0, 0 for documents 0, 2 and 8 become 0, 1, 1 and then 1, 0, 0 again. So it must run
// once on each way, to and from the row. A missing entry counts as 0 and becomes 1.
void DomandePrat::invertiAutocertificati(QVariantMap &dati)
{
    if (!dati.value(u"cd_allegato6"_s).toBool())
        return;
    for (const QString &documento : {u"cd_allegato0"_s, u"cd_allegato2"_s, u"cd_allegato8"_s})
        dati[documento] = int(!dati[documento].toBool());
}

void DomandePrat::esigiProtocolloLibero(Database &db, const QVariantMap &dati)
{
    const auto [uguale, protocollo] = stessoProtocollo(dati);
    esigi(!db.esiste(u"SELECT 1 FROM tb_domande_prat WHERE "_s + uguale, protocollo),
          u"Numero di protocollo già assegnato!"_s, u"nr_protocollo"_s);
}

std::optional<Omonimo> DomandePrat::omonimo(Database &db, const QVariantMap &persona)
{
    // The search goes by tax code alone. iscritto is 1 if surname and name agree too and the state
    // is neither empty, CA nor FP; the descending order puts such a person before others with the
    // same code.
    const auto altro = db.primaRiga(u"SELECT *, cd_prov_nascita AS provincia, cd_stato_corr AS stato, "
                                    "ds_cognome = ? AND ds_nome = ? "
                                    "AND COALESCE(cd_stato_corr, '') NOT IN ('', 'CA', 'FP') AS iscritto "
                                    "FROM praticante WHERE cd_fiscale = ? ORDER BY iscritto DESC"_s,
                                    persona[u"ds_cognome"_s], persona[u"ds_nome"_s], persona[u"cd_fiscale"_s]);
    if (!altro)
        return {};
    return Omonimo(*altro, altro->vero(u"iscritto"));
}

int DomandePrat::SalvaDomandaIscrizione(Database &db, Domanda domanda, bool accessoDiretto)
{
    Transazione transazione(db);
    const int cdMatr = ChiavePersona::perRichiedente(db, u"P");
    Foto::libera(Cartelle::di(db.percorso()), u"P", cdMatr);
    domanda.persona.insert({{u"cd_matr"_s, cdMatr}, {u"cd_classe"_s, u"P"_s}});
    // The person has to be stored before the application, because presenta() ends by updating the
    // flag on this row.
    db.inserisci(u"praticante"_s, domanda.persona);

    QVariantMap &dati = domanda.dati;
    completaIscrizione(db, dati);
    const bool trasferito = dati.value(u"fl_prov"_s).toBool();
    // A transfer wins over direct admission. Type and motive become IS and TR for a transfer, NI
    // and NI for a direct admission, IS and IS otherwise.
    const QString tipo = accessoDiretto && !trasferito ? u"NI"_s : u"IS"_s;
    dati.insert({{u"cd_tipo_domanda"_s, tipo}, {u"cd_mot_evento"_s, trasferito ? u"TR"_s : tipo}});
    if (!trasferito)
        dati.remove(u"cd_sg_prov_collegio"_s);
    if (dati[u"ds_motivo"_s].isNull())
        dati[u"ds_motivo"_s] = u""_s;
    presenta(db, cdMatr, dati);
    transazione.conferma();
    return cdMatr;
}

qint64 DomandePrat::SalvaDomandaCancellazione(Database &db, int cdMatr, QVariantMap dati)
{
    Transazione transazione(db);
    esigi(Praticanti::leggi(db, cdMatr).testo(u"cd_stato_corr") != u"CA", Domande::nonIscritto);
    dati[u"cd_tipo_domanda"_s] = u"CA"_s;
    const qint64 riga = presenta(db, cdMatr, dati);
    transazione.conferma();
    return riga;
}

void DomandePrat::SalvaModificaDomanda(Database &db, qint64 riga, Domanda domanda)
{
    Transazione transazione(db);
    const Record presentata = leggiInAttesa(db, riga);
    QVariantMap &dati = domanda.dati;
    // These are fixed once the application is presented; out of the map, they aren't part of the
    // update.
    for (const QString &fissa : {u"nr_protocollo"_s, u"fl_prov"_s, u"cd_sg_prov_collegio"_s})
        dati.remove(fissa);
    dati[u"dt_istruttoria"_s] = dati.value(u"cd_data_pres"_s);
    if (presentata.testo(u"cd_tipo_domanda") != u"CA") {
        completaIscrizione(db, dati);
        // leggiInAttesa() has just shown that this application waits, so the flag is true without
        // looking at the rows again.
        domanda.persona[u"cd_domanda"_s] = true;
        db.aggiorna(u"praticante"_s, domanda.persona, {u"cd_matr = ?"_s, {presentata.valore(u"nr_collegio")}});
    }
    db.aggiorna(u"tb_domande_prat"_s, dati, {u"rowid = ?"_s, {riga}});
    transazione.conferma();
}

void DomandePrat::elimina(const Sessione &sessione, qint64 riga)
{
    Database &db = sessione.db;
    const BloccoRecord blocco(db, u"tb_domande_prat"_s, riga);
    Transazione transazione(db);
    const Record domanda = leggiInAttesa(db, riga);
    const int cdMatr = domanda.intero(u"nr_collegio");
    const QString motivo = domanda.testo(u"cd_mot_evento");
    db.esegui(u"DELETE FROM tb_domande_prat WHERE rowid = ?"_s, riga);
    // With a negative key and motive IS or NI the person is removed along with the application;
    // with TR the person stays. Anagrafiche::elimina() gets the open transaction, and the return
    // skips the flag and the confirmation below.
    if (cdMatr < 0 && (motivo == u"IS" || motivo == u"NI"))
        return Anagrafiche::elimina(sessione, transazione, u"P", cdMatr);
    segnaInAttesa(db, cdMatr);
    transazione.conferma();
}
