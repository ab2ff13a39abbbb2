#include "sample/sample.h"

#include "core/new_register.h"
#include "core/setting_names.h"
#include "core/users.h"
#include "registers/common/status/status_seniority.h"
#include "sample/site.h"
#include "sample/training.h"

namespace {

// The editions whose update expects one of every member.
void aggiungiAnzianita(Database &db, const Edizione &edizione, QDate oggi)
{
    if (!edizione.e({u"DORVALIS", u"MERIDANT"}))
        return;
    Transazione transazione(db);
    for (const Storia &storia : Storia::tutte(db, edizione))
        Anzianita::aggiorna(db, storia, oggi);
    transazione.conferma();
}

} // namespace

void popola(Database &db, const Edizione &edizione, const Misura &misura)
{
    Transazione transazione(db);
    Caso caso(1929);
    Anagrafe anagrafe(db, caso, u"BO"_s);
    Cantiere cantiere{db, edizione, misura, caso, anagrafe};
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
        Database db(inCorso);
        popola(db, edizione, misura);
        aggiungiAnzianita(db, edizione, misura.oggi);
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
