/*
 * Writes and compares the database rows of an entry: the main row, its topics, its file links and
 * the expanded list of parties. Insertion and update both begin with checks against what other
 * workstations may have done, and only then write; colonneModificabili gives both the same set of
 * columns. These functions open no transaction of their own for the whole, so the caller's must
 * span them. After the rows are written, notificaWorkflow can find the entry's topics and unit and
 * tell the users concerned.
 */
#include "protocol/service/entry_rows.h"

#include "core/set_aside.h"
#include "core/setting_names.h"
#include "protocol/service/file_assignment.h"
#include "protocol/service/folders.h"
#include "protocol/service/logs.h"
#include "protocol/service/page_images.h"
#include "protocol/service/rights.h"

namespace Protocollo {

namespace {

// The internal tables have no kind column, so it is added only for the others. The map serves the
// main row as well as the topic rows.
QVariantMap colonneChiave(const Chiave &chiave)
{
    QVariantMap colonne{{u"anno"_s, chiave.anno}, {u"mese"_s, chiave.mese}, {u"id_prot"_s, chiave.numero}};
    if (!chiave.interno())
        colonne[u"tipo"_s] = chiave.tipo;
    return colonne;
}

bool piuFascicoli(const Sessione &sessione, const Voce &voce)
{
    return !voce.chiave.interno() && sessione.impostazioni(Impostazioni::ProtocolloFascicoliMultipli);
}

QVariantMap colonneModificabili(const Voce &voce)
{
    QVariantMap colonne = voce.colonne();
    // The values inserted here replace any of the same name from colonne(). The file column is
    // left out, because its value depends on scriviFascicoli.
    colonne.insert({{u"id_corrispondente"_s, voce.corrispondente.id},
                    {u"tipo_corrispondente"_s, testoONull(voce.corrispondente.tipo)},
                    {u"mittdest_ext"_s, testoONull(voce.mittdest_ext)},
                    {u"allegati"_s, int(voce.allegati)},
                    {u"Image"_s, int(voce.Image)}});
    return colonne;
}

// Writes the links of an entry that may have several; returns what its own column takes.
QVariant scriviFascicoli(const Sessione &sessione, const Voce &voce)
{
    // With a single file allowed, the entry's own column holds it, or null if there is none.
    if (!piuFascicoli(sessione, voce))
        return voce.fascicoli.isEmpty() ? QVariant() : QVariant(voce.fascicoli.first());
    clsFascicolo fascicoli(sessione.db, true);
    for (const int id : voce.fascicoli)
        fascicoli.impostaCodice(id);
    // Salva replaces all links of this key, so an empty list removes them. The null returned
    // afterwards keeps the entry's own column from naming a file as well.
    fascicoli.Salva(voce.chiave);
    return {};
}

void inserisciArgomenti(Database &db, const Voce &voce)
{
    // One map is reused: the key columns stay and only the topic changes from row to row.
    QVariantMap riga = colonneChiave(voce.chiave);
    for (const int id : voce.argomenti) {
        riga[u"id_contenuti"_s] = id;
        db.inserisci(voce.chiave.tabellaArgomenti(), riga);
    }
}

QStringList utentiDeiWorkflow(Database &db, const Chiave &chiave)
{
    const Condizione dove = chiave.dove();
    QStringList utenti;
    for (const Riga &riga : db.righe(u"SELECT Utenti FROM prot_reg_contenuti JOIN prot_contenuti ON id = id_contenuti "
                                     "JOIN prot_workflow USING (id_workflow) WHERE "_s
                                         + dove.testo,
                                     dove.valori))
        utenti += elencoOperatori(riga.testo(0));
    // A user may be named in several workflows, or the entry may have several topics with the same
    // one; he must be notified once.
    utenti.removeDuplicates();
    return utenti;
}

// A program killed between placing its files and committing has left them under a number that it never got. So has
// every entry that a restored register has lost, and then they are the only copy.
void accantonaAvanzi(const Sessione &sessione, const Chiave &chiave)
{
    // Collects the abandoned pages and every file in the folder of this key. That is right only
    // while the new entry has put nothing there.
    const QDir cartella(cartellaAllegati(sessione, chiave));
    QStringList avanzi = pagineAbbandonate(sessione, chiave);
    for (const QFileInfo &allegato : cartella.entryInfoList(QDir::Files))
        avanzi << allegato.filePath();
    accantona(sessione.cartelle, cartella.dirName(), avanzi);
}

// Two workstations may have taken the same message in before either saved.
void controllaOrigine(Database &db, const Voce &voce)
{
    // An empty answer means that the origin is unknown to the register. An answer equal to
    // giaRegistrata is the registration already known to this entry, and passes.
    const QString registrata = LeggiIdOrigine(db, voce.id_origine, voce.chiave.tipo, voce.copiaPer);
    esigi(registrata.isEmpty() || registrata == voce.giaRegistrata,
          u"Il documento è già presente nel protocollo %1!"_s.arg(registrata));
}

// Another workstation may have deleted since what the user chose, or registered an applicant, who then has another key.
// A stored list is taken as it is.
void controllaScelte(const Sessione &sessione, const Voce &voce, const Voce &prima = {})
{
    // For a manual list the members are checked one by one, as the list itself is no single
    // correspondent.
    const QList<Corrispondente> parti =
        voce.corrispondente == listaManuale ? voce.componenti : QList{voce.corrispondente};
    // The position moves only when there are several parties: the second of three is reported as
    // "n. 2 della lista", a lone one as "scelto".
    for (int posto = 1; const Corrispondente &parte : parti) {
        const QString quale = parti.size() > 1 ? u"n. %1 della lista"_s.arg(posto++) : u"scelto"_s;
        // The cheap tests come first: free text has no key to look up, and a party that the entry
        // already had is accepted even if it has been deleted since. Only a newly chosen one is
        // searched for.
        esigi(parte.tipo.isEmpty() || parte == prima.corrispondente || prima.componenti.contains(parte)
                  || LeggiMittDest(sessione, parte).trovato,
              u"Un altro utente ha cancellato o iscritto il %1 %2: sceglierlo di nuovo!"_s.arg(
                  voce.chiave.tipo == u"OUT" ? u"destinatario"_s : u"mittente"_s, quale),
              u"cmdCorrispondente"_s);
    }
    // Topics follow the same rule: those the entry had before are kept without a query.
    for (const int argomento : voce.argomenti)
        esigi(prima.argomenti.contains(argomento)
                  || sessione.db.esiste(u"SELECT 1 FROM prot_contenuti WHERE id = ?"_s, argomento),
              u"Un altro utente ha cancellato un argomento scelto!"_s, u"cmdContenuti"_s);
}

} // namespace

// All checks stand before the first write. The key must already bear its final number, since every
// row below is built from it.
void inserisciRighe(const Sessione &sessione, const Voce &voce, const Regime &regime)
{
    constexpr int lunghezzaOrigine = 255;
    controllaOrigine(sessione.db, voce);
    controllaScelte(sessione, voce);
    controllaNuovaVoce(sessione, voce.chiave, voce.dt_protocollo, regime);
    QVariantMap riga = colonneModificabili(voce);
    riga.insert(colonneChiave(voce.chiave));
    riga.insert({{u"Username"_s, sessione.postazione},
                 {u"cd_utente"_s, sessione.utente.codice},
                 {u"dataora"_s, adesso(sessione)},
                 {u"id_origine"_s, testoONull(voce.id_origine.trimmed().left(lunghezzaOrigine))}});
    // With several files allowed, this writes the link rows before the entry's own row goes in.
    if (!voce.chiave.interno())
        riga[u"id_fascicolo"_s] = scriviFascicoli(sessione, voce);
    sessione.db.inserisci(voce.chiave.tabella(), riga);
    inserisciArgomenti(sessione.db, voce);
    // Must come before the new files are put in place: scrivi calls metti only after this
    // function, so what lies in the folder now is left over from before.
    accantonaAvanzi(sessione, voce.chiave);
}

// prima must be the stored state, since what is equal in both is not written, and what it already
// contained is exempt from controllaScelte.
void aggiornaRighe(const Sessione &sessione, const Voce &prima, const Voce &dopo, const Regime &regime)
{
    controllaScelte(sessione, dopo, prima);
    controllaVoceCambiata(sessione, dopo.chiave, prima.dt_protocollo, dopo.dt_protocollo, regime);
    Database &db = sessione.db;
    const Condizione dove = dopo.chiave.dove();
    const QVariantMap vecchie = colonneModificabili(prima);
    QVariantMap cambiate = colonneModificabili(dopo);
    // Both maps have the same columns, so what remains is exactly what changed: if only the
    // outside party's text differs, the update sets mittdest_ext alone.
    cambiate.removeIf([&](const auto &colonna) { return colonna.value() == vecchie[colonna.key()]; });
    if (dopo.fascicoli != prima.fascicoli)
        cambiate[u"id_fascicolo"_s] = scriviFascicoli(sessione, dopo);
    // A change of topics or list members alone may leave no column to update.
    if (!cambiate.isEmpty())
        db.aggiorna(dopo.chiave.tabella(), cambiate, dove);
    // Topics are replaced as a whole, so that removed ones need no separate treatment.
    if (dopo.argomenti != prima.argomenti) {
        db.esegui(u"DELETE FROM %1 WHERE %2"_s.arg(dopo.chiave.tabellaArgomenti(), dove.testo), dove.valori);
        inserisciArgomenti(db, dopo);
    }
    // Both are compared, because the members can change while the chosen correspondent stays the
    // same.
    if (dopo.corrispondente != prima.corrispondente || dopo.parti() != prima.parti())
        scriviSviluppoLista(db, dopo);
}

// Deletes first and inserts only for a list, so an entry changed from a list to a single party
// keeps no old members.
void scriviSviluppoLista(Database &db, const Voce &voce)
{
    if (voce.chiave.interno())
        return;
    const Condizione dove = voce.chiave.doveSenzaTipo();
    db.esegui(u"DELETE FROM prot_sviluppo_liste WHERE "_s + dove.testo, dove.valori);
    // The condition's values fill the first three placeholders, so their order (year, month,
    // number) must match the column list.
    for (const Corrispondente &componente : voce.conLista() ? voce.componenti : QList<Corrispondente>())
        db.esegui(u"INSERT INTO prot_sviluppo_liste (anno, mese, id_prot, id_lista, tipo_componente, id_componente) "
                  "VALUES (?, ?, ?, ?, ?, ?)"_s,
                  dove.valori, voce.corrispondente.id, componente.tipo, componente.id);
}

// Reads topics and unit from the database, so it must run after they are written and in the same
// transaction.
void notificaWorkflow(const Sessione &sessione, const Chiave &chiave)
{
    if (chiave.interno() || sessione.impostazioni(Impostazioni::ProtocolloWorkflow) == 0)
        return;
    for (const QString &utente : utentiDeiWorkflow(sessione.db, chiave)) {
        if (utente == sessione.utente.codice)
            continue;
        // The rights are those of the user to be notified, not of the one who saves. The entry's
        // key and his rights form one query, which finds a row only if he may see it.
        const Condizione visibile = chiave.dove() + eAnche(DirittiUnita(sessione, utente).WhereIdUO_Tipo());
        if (sessione.db.esiste(u"SELECT 1 FROM prot_registrazione WHERE "_s + visibile.testo, visibile.valori))
            RegProtAttivita(sessione, chiave,
                            u"Notifica automatica generata dall'operatore "_s + sessione.utente.codice, utente, true);
    }
}

// Any other kind of correspondent gives false without touching the database. For a trainee,
// success means that at least one row was updated; both ends of the session's period count as
// inside it.
bool AggiornaEsameAbilitazione(Database &db, QDate data, const Corrispondente &praticante)
{
    return praticante.tipo == u"P"
           && db.esegui(u"UPDATE esami_abilitazione_praticanti SET dt_invio_richiesta = ?1 WHERE cd_matr = ?2 AND "
                        "ID_esami_abilitazione = (SELECT ID FROM esami_abilitazione "
                        "WHERE ?1 BETWEEN DataOrdinanza AND DataEsame)"_s,
                        data, praticante.id)
                  > 0;
}

} // namespace Protocollo
