#include "sample/sample.h"

#include "core/new_register.h"
#include "core/users.h"
#include "sample/site.h"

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
    transazione.conferma();
}

namespace {

// Their servers don't exist: nothing leaves the house by mistake.
void aggiungiAccount(const QString &percorso)
{
    Database posta(percorso);
    if (posta.esiste(u"SELECT 1 FROM Account"_s))
        return;
    posta.eseguiTutti(
        u"INSERT INTO Account (Account, AccountEmail, flPec, SmtpHost, SmtpPort, SmtpTLS, SmtpSSL, flDefault, MaxDest) "
        "VALUES ('Segreteria', 'segreteria@ordine.example', 0, 'smtp.ordine.example', 587, 1, 0, 1, 50), "
        "('Segreteria PEC', 'ordine@pec.example', 1, 'smtp.pec.example', 465, 0, 1, 1, 1)"_s);
}

} // namespace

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
        aggiungiAccount(QFileInfo(percorso).dir().filePath(nomeDatabasePosta));
        Utenti::crea(db, edizione,
                     {.codice = u"SEGRETERIA"_s, .livello = u"1"_s, .diritti = Utenti::dirittiDelRuolo(u"1"_s)},
                     u"campione"_s, misura.oggi);
    }
    if (!QFile::rename(inCorso, percorso))
        throw Errore(u"Impossibile creare il file "_s + percorso);
}
