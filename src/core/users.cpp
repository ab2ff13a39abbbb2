/*
 * Keeps the users in one table, sicurezza or codice depending on the edition, and turns its rows
 * into Utente and back. Reading goes through daRiga and writing through colonne, so the two must
 * agree on the columns. accedi widens the rights for the session only, while leggi returns them as
 * daRiga finds them. creaAmministratore and modifica look for an administrator inside a
 * transaction and confirm it last.
 */
#include "core/users.h"

#include "core/password.h"

namespace {

// Rights are bits: 15 sets the four lowest, 13 the same without the one worth 2.
constexpr int tuttiIDiritti = 15;
constexpr int senzaModifica = 13;
const QString amministratoreIniziale = u"SYSADM"_s;

// Leaves out the code, the password and its date, so that modifica can write the result without
// touching them; crea adds the three itself.
QVariantMap colonne(const Edizione &edizione, const Utente &utente)
{
    QVariantMap valori{{u"cd_auth"_s, utente.livello},
                       {u"fl_utente_disabilitato"_s, int(utente.disabilitato)},
                       {u"fl_power_user"_s, int(utente.powerUser)},
                       {u"fl_vekscan_utente"_s, int(utente.soloProprie)}};
    if (edizione.dirittiPerArea) {
        for (const auto &[area, colonna, titolo] : Utenti::aree()) {
            const auto diritti = utente.diritti.find(area);
            // An area missing from the map is written as 0, so a partly filled Utente takes away
            // the rights that it doesn't list.
            valori.insert(colonna, diritti == utente.diritti.end() ? 0 : diritti->second);
        }
    }
    return valori;
}

Utente daRiga(const Edizione &edizione, const Record &riga)
{
    Utente utente{.codice = riga.testo(u"cd_utente").trimmed(),
                  .livello = riga.testo(u"cd_auth"),
                  .powerUser = riga.vero(u"fl_power_user"),
                  .soloProprie = riga.vero(u"fl_vekscan_utente"),
                  .disabilitato = riga.vero(u"fl_utente_disabilitato")};
    // No columns per area to read here: the rights are worked out from the role at each reading,
    // and a change in dirittiDelRuolo reaches existing users too.
    if (!edizione.dirittiPerArea) {
        utente.diritti = Utenti::dirittiDelRuolo(utente.livello);
        return utente;
    }
    for (const auto &[area, colonna, titolo] : Utenti::aree())
        utente.diritti[area] = riga.intero(QStringView(colonna));
    return utente;
}

std::optional<Record> cerca(Database &db, const Edizione &edizione, const QString &codice)
{
    return db.primaRiga(u"SELECT * FROM "_s + Utenti::tabella(edizione) + u" WHERE cd_utente = ?"_s, codice.trimmed());
}

} // namespace

QString Utenti::tabella(const Edizione &edizione)
{
    return edizione.dirittiPerArea ? u"sicurezza"_s : u"codice"_s;
}

QStringList Utenti::elenco(Database &db, const Edizione &edizione, bool soloAbilitati)
{
    QStringList codici;
    for (const Riga &riga :
         db.righe(u"SELECT cd_utente FROM "_s + tabella(edizione)
                  + (soloAbilitati ? u" WHERE fl_utente_disabilitato = 0"_s : QString()) + u" ORDER BY cd_utente"_s))
        codici << riga.testo(0).trimmed();
    return codici;
}

std::optional<Utenti::Accesso> Utenti::accedi(Database &db, const Edizione &edizione, const QString &codice,
                                              const QString &password)
{
    const auto riga = cerca(db, edizione, codice);
    // An unknown user takes as long as a known one, so that the time doesn't tell them apart.
    static const QString nessuno = Password::cifra(u"nessuno"_s);
    // Empty for an unknown user and for one without a password; both are then compared with the
    // hash in nessuno.
    const QString cifrata = riga ? riga->testo(u"cd_password") : QString();
    const bool giusta = Password::corrisponde(password, cifrata.isEmpty() ? nessuno : cifrata);
    // The order matters: an empty hash is refused first, even if the comparison with nessuno
    // succeeded, and one that isn't empty proves that riga holds a row to read.
    if (cifrata.isEmpty() || !giusta || riga->vero(u"fl_utente_disabilitato"))
        return std::nullopt;
    Accesso accesso{daRiga(edizione, *riga), riga->nullo(u"dt_password")};
    // The protocol opens with any right on it.
    if (int &protocollo = accesso.utente.diritti[Area::Protocollo]; protocollo != 0)
        protocollo |= Aprire;
    // Must follow the step for the protocol, which may just have added Aprire: a user with
    // Stampare alone on Protocollo gets Aprire there, then Esportare as well. Nothing of this is
    // written to the table.
    for (auto &[area, diritti] : accesso.utente.diritti) {
        if ((diritti & Aprire) && !stampaAParte(area))
            diritti |= Stampare | Esportare;
    }
    return accesso;
}

// Only an enabled user of role 1 whose stored password starts with scrypt$ counts; an empty
// password or one in another form doesn't.
bool Utenti::senzaAmministratore(Database &db, const Edizione &edizione)
{
    return !db.esiste(u"SELECT 1 FROM "_s + tabella(edizione)
                      + u" WHERE cd_auth = '1' AND fl_utente_disabilitato = 0 AND cd_password LIKE 'scrypt$%'"_s);
}

void Utenti::creaAmministratore(Database &db, const Edizione &edizione, const QString &password, QDate oggi)
{
    Transazione transazione(db);
    if (!senzaAmministratore(db, edizione))
        throw Errore(u"Un amministratore è stato creato nel frattempo da un'altra postazione."_s);
    // A SYSADM may still be there, disabled, with another role or without a usable password; its
    // row goes first so that the code doesn't stand twice.
    db.esegui(u"DELETE FROM "_s + tabella(edizione) + u" WHERE cd_utente = ?"_s, amministratoreIniziale);
    crea(db, edizione, {.codice = amministratoreIniziale, .livello = u"1"_s, .diritti = dirittiDelRuolo(u"1"_s)},
         password, oggi);
    transazione.conferma();
}

// Only judges: the functions here that store a password don't call it, so that is up to their
// callers. Seven characters are refused, eight pass. Without vecchia the second test never fires,
// since an empty nuova has already failed on its length.
QString Utenti::difetto(const QString &nuova, const QString &vecchia)
{
    if (nuova.size() < lunghezzaMinimaPassword)
        return u"La password deve avere almeno %1 caratteri!"_s.arg(lunghezzaMinimaPassword);
    if (nuova == vecchia)
        return u"La nuova password deve essere diversa dalla precedente!"_s;
    return {};
}

void Utenti::impostaPassword(Database &db, const Edizione &edizione, const QString &codice, const QString &password,
                             QDate scelta)
{
    db.aggiorna(tabella(edizione), {{u"cd_password"_s, Password::cifra(password)}, {u"dt_password"_s, scelta}},
                {u"cd_utente = ?"_s, {codice}});
}

std::optional<Utente> Utenti::leggi(Database &db, const Edizione &edizione, const QString &codice)
{
    const auto riga = cerca(db, edizione, codice);
    return riga ? std::optional(daRiga(edizione, *riga)) : std::nullopt;
}

void Utenti::crea(Database &db, const Edizione &edizione, const Utente &utente, const QString &password, QDate scelta)
{
    QVariantMap valori = colonne(edizione, utente);
    valori.insert(u"cd_utente"_s, utente.codice);
    valori.insert(u"cd_password"_s, password.isEmpty() ? u""_s : Password::cifra(password)); // none lets nobody in
    valori.insert(u"dt_password"_s, scelta);
    db.inserisci(tabella(edizione), valori);
}

void Utenti::modifica(Database &db, const Edizione &edizione, const Utente &utente, const QString &password)
{
    Transazione transazione(db);
    db.aggiorna(tabella(edizione), colonne(edizione, utente), {u"cd_utente = ?"_s, {utente.codice}});
    // Asked after the update, so that it sees the new state: disabling the last administrator
    // leaves no match, and the Rifiuto is thrown before conferma.
    if (senzaAmministratore(db, edizione))
        throw Rifiuto(u"Deve restare almeno un amministratore abilitato!"_s);
    if (!password.isEmpty())
        impostaPassword(db, edizione, utente.codice, password, {});
    transazione.conferma();
}

// colonne, daRiga and dirittiDelRuolo walk this list, so a new entry also needs its column in
// sicurezza, or reading and saving users there would miss it.
const std::vector<Utenti::AreaConDiritti> &Utenti::aree()
{
    static const std::vector<AreaConDiritti> aree{
        {Area::Albo, u"fl_albo"_s, u"Ravi"_s},
        {Area::AlboPratiche, u"fl_albo_pratiche"_s, u"Pratiche - Ravi"_s},
        {Area::Praticanti, u"fl_praticanti"_s, u"Praticanti"_s},
        {Area::PraticantiPratiche, u"fl_praticanti_pratiche"_s, u"Pratiche - Praticanti"_s},
        {Area::PraticantiScadenze, u"fl_praticanti_scadenze"_s, u"Scadenze - Praticanti"_s},
        {Area::Gruppi, u"fl_gruppi"_s, u"Gruppi e Commissioni"_s},
        {Area::StudiAssociati, u"fl_studi_associati"_s, u"Studi Associati e STP"_s},
        {Area::Esterni, u"fl_esterni"_s, u"Esterni"_s},
        {Area::Quote, u"fl_quote"_s, u"Quote"_s},
        {Area::Parcelle, u"fl_parcelle"_s, u"Parcelle"_s},
        {Area::Protocollo, u"fl_protocollo"_s, u"Protocollo"_s},
        {Area::Delibere, u"fl_delibere"_s, u"Delibere"_s},
        {Area::Etichette, u"fl_etichette"_s, u"Etichette"_s},
        {Area::Disciplinare, u"fl_disciplinare"_s, u"Disciplinare"_s},
        {Area::Statistiche, u"fl_statistiche"_s, u"Statistiche"_s},
        {Area::Export, u"fl_export"_s, u"Esportazioni"_s},
        {Area::Connessioni, u"fl_connessioni"_s, u"Servizio in linea"_s},
        {Area::Utilita, u"fl_utilita"_s, u"Utilità"_s},
        {Area::Ordine, u"fl_ordine"_s, u"Anagrafica Ente"_s},
    };
    return aree;
}

bool Utenti::stampaAParte(Area area)
{
    return area == Area::Gruppi || area == Area::Quote || area == Area::Disciplinare;
}

std::map<Area, int> Utenti::dirittiDelRuolo(const QString &livello)
{
    // Roles 3 and F get 13; whatever else stands in livello, an empty text included, gets 15.
    const int diritti = livello == u"3" || livello == u"F" ? senzaModifica : tuttiIDiritti;
    std::map<Area, int> risultato;
    for (const AreaConDiritti &voce : aree())
        risultato[voce.area] = diritti;
    return risultato;
}
