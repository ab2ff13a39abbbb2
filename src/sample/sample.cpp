#include "sample/sample.h"

#include "core/new_register.h"
#include "core/open_register.h"
#include "core/setting_names.h"
#include "core/users.h"
#include "sample/site.h"
#include "sample/training.h"

void popola(const Sessione &aperta, const Misura &misura)
{
    Database &db = aperta.db;
    Transazione transazione(db);
    Caso caso(1929);
    Anagrafe anagrafe(db, caso, u"BO"_s);
    Impiegata impiegata(misura.oggi);
    const Sessione sessione{.db = db,
                            .schema = aperta.schema,
                            .edizione = aperta.edizione,
                            .collegio = aperta.collegio,
                            .cartelle = aperta.cartelle,
                            .impostazioni = aperta.impostazioni,
                            .dialogo = impiegata,
                            .utente = aperta.utente,
                            .postazione = aperta.postazione};
    Cantiere cantiere{sessione, impiegata, db, aperta.edizione, misura, caso, anagrafe};
    aggiungiTabelle(cantiere);
    aggiungiIscritti(cantiere);
    aggiungiDettagli(cantiere);
    aggiungiPraticanti(cantiere);
    aggiungiQuote(cantiere);
    aggiungiProtocollo(cantiere);
    aggiungiArchiviProtocollo(cantiere);
    aggiungiDocumenti(cantiere);
    aggiungiAltriRegistri(cantiere);
    aggiungiAbilitazioni(cantiere);
    aggiungiStudi(cantiere);
    aggiungiVariazioniInLinea(cantiere);
    aggiungiAutocertificazioni(cantiere);
    clsVekGenerali impostazioni(db); // this office writes to many at once, and registers and sends what it writes
    impostazioni.imposta(Impostazioni::OperazioniMultiple, true);
    impostazioni.imposta(Impostazioni::AutomazioneProtEmail, 1);
    transazione.conferma();
}

void creaCampione(const QString &percorso, const QString &cartellaDati, const Edizione &edizione, const Misura &misura)
{
    if (QFileInfo::exists(percorso))
        throw Errore(u"Il file esiste già: "_s + percorso);
    QDir().mkpath(QFileInfo(percorso).absolutePath());
    const QString inCorso = percorso + u".campione"_s; // whoever finds the register finds it complete
    QFile::remove(inCorso);
    creaRegistro(inCorso, cartellaDati, {edizione, {}, edizione.nomeEnte().toUpper(), u"BOLOGNA"_s, u"BO"_s});
    {
        Impiegata impiegata(misura.oggi);
        const auto registro = RegistroAperto::apri(inCorso, edizione.codice, impiegata);
        Database &db = registro->sessione().db;
        popola(registro->sessione(), misura);
        scriviDocumenti(db);
        aggiungiEtichetteETesserini(db, misura.oggi);
        aggiungiPostaInviata(db, misura.oggi);
        aggiungiFormazione(db, cartellaDati, edizione, misura.oggi);
        Utenti::crea(db, edizione,
                     {.codice = u"SEGRETERIA"_s, .livello = u"1"_s, .diritti = Utenti::dirittiDelRuolo(u"1"_s)},
                     misura.password, misura.oggi);
    }
    if (!QFile::rename(inCorso, percorso))
        throw Errore(u"Impossibile creare il file "_s + percorso);
}
