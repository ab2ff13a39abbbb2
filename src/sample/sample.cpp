/*
 * Builds the register under a temporary name, opens it with a clerk who stands in for the user,
 * fills it, and renames it once the work is done. popola() works in one transaction and in two
 * phases: the prepara functions queue dated events and the agenda lives them through, then the
 * remaining parts build on the people who result. Labels, sent mail, training and the user's
 * account follow after that transaction.
 */
#include "sample/sample.h"

#include "core/new_register.h"
#include "core/open_register.h"
#include "core/setting_names.h"
#include "core/users.h"
#include "protocol/service/numbering.h"
#include "sample/site.h"
#include "sample/training.h"

namespace {

const QString segretaria = u"SEGRETERIA"_s;

// Fills a new register with an invented order: people in every state, with their fees and letters.
void popola(const Sessione &sessione, Impiegata &impiegata, const Misura &misura)
{
    Database &db = sessione.db;
    Transazione transazione(db);
    Caso caso(1929);
    Anagrafe anagrafe(db, caso, u"BO"_s);
    Cantiere cantiere{sessione, impiegata, db, sessione.edizione, misura, caso, anagrafe};
    aggiungiTabelle(cantiere);
    const Protocollo::BloccoNumerazione daSola(db); // taken once, not for every entry
    preparaIscritti(cantiere);
    preparaPraticanti(cantiere);
    preparaQuote(cantiere);
    preparaProtocollo(cantiere);
    preparaAutocertificazioni(cantiere);
    // Runs the queued events by date up to oggi, along with those they queue in turn; later ones
    // stay in the agenda and don't happen. Events of the same day run in the order in which they
    // were queued, so the order of the prepara calls counts. Afterwards the clerk's day is oggi.
    cantiere.agenda.vivi(impiegata, misura.oggi);
    presentaDomande(cantiere);
    aggiungiDettagli(cantiere);
    aggiungiArchiviProtocollo(cantiere);
    aggiungiDocumenti(cantiere);
    aggiungiAltriRegistri(cantiere);
    aggiungiAbilitazioni(cantiere);
    aggiungiStudi(cantiere);
    aggiungiVariazioniInLinea(cantiere);
    clsVekGenerali impostazioni(db); // this office writes to many at once, and registers and sends what it writes
    impostazioni.imposta(Impostazioni::OperazioniMultiple, true);
    impostazioni.imposta(Impostazioni::AutomazioneProtEmail, 1);
    transazione.conferma();
}

} // namespace

void creaCampione(const QString &percorso, const QString &cartellaDati, const Edizione &edizione, const Misura &misura)
{
    if (QFileInfo::exists(percorso))
        throw Errore(u"Il file esiste già: "_s + percorso);
    QDir().mkpath(QFileInfo(percorso).absolutePath());
    const QString inCorso = percorso + u".campione"_s; // whoever finds the register finds it complete
    // Clears what an interrupted run may have left under this name; when there is nothing, the
    // call just returns false.
    QFile::remove(inCorso);
    creaRegistro(inCorso, cartellaDati, {edizione, {}, edizione.nomeEnte().toUpper(), u"BOLOGNA"_s, u"BO"_s});
    {
        Impiegata impiegata(misura.oggi);
        const auto registro = RegistroAperto::apri(inCorso, edizione.codice, impiegata);
        const Sessione &aperta = registro->sessione();
        Database &db = aperta.db;
        // Takes over the opened session except for dialog, user and workstation. The user is
        // written out by hand because his account is created only at the end of this block.
        const Sessione sessione{
            .db = db,
            .schema = aperta.schema,
            .edizione = aperta.edizione,
            .collegio = aperta.collegio,
            .cartelle = aperta.cartelle,
            .impostazioni = aperta.impostazioni,
            .dialogo = impiegata,
            .utente = {.codice = segretaria, .livello = u"1"_s, .diritti = Utenti::dirittiDelRuolo(u"1"_s)},
            .postazione = u"SEGRETERIA1"_s};
        db.impostaPostazione({sessione.utente.codice, sessione.postazione});
        popola(sessione, impiegata, misura);
        aggiungiEtichetteETesserini(sessione);
        // Sets the clerk's clock back, so that the mail finds 24 February at 10:00 when oggi is 16
        // March 2026.
        impiegata.vaiA(misura.oggi.addDays(-20));
        aggiungiPostaInviata(sessione);
        aggiungiFormazione(db, cartellaDati, edizione, misura.oggi);
        Utenti::crea(db, edizione,
                     {.codice = segretaria, .livello = u"1"_s, .diritti = Utenti::dirittiDelRuolo(u"1"_s)},
                     misura.password, misura.oggi);
    }
    QFile::remove(inCorso + u".blocchi"_s);
    // QFile::rename doesn't overwrite: if a file has appeared at percorso since the check at the
    // top, it stays as it is and this throws, with the temporary file still there.
    if (!QFile::rename(inCorso, percorso))
        throw Errore(u"Impossibile creare il file "_s + percorso);
}
