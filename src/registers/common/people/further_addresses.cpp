/*
 * Keeps altri_recapiti in step with the other places that hold the numbers of its rows. Changing,
 * deleting and marking each run in one transaction: check that the row is still the one the user
 * saw, write, flag the person for the web, confirm last. Adding does the same, but looks for a
 * duplicate instead. Deleting also renumbers the person's remaining rows and passes each old and
 * new number to rinomina(). seguiScelta() opens no transaction of its own, so its write belongs to
 * whatever its caller has open.
 */
#include "registers/common/people/further_addresses.h"

#include "platform/database/row_update.h"
#include "registers/common/people/mailing_address.h"
#include "registers/common/people/person_class.h"
#include "registers/common/people/web_flag.h"

namespace {

const QString numero = u"progressivo_recapito"_s; // bodies have no such column

// A row's address may pass to another person's row once it is deleted: what the user saw must still stand there.
void verifica(Database &db, const Record &recapito)
{
    // IS instead of = for street and locality: either may be null, and null = null isn't true in
    // SQL, so the check would throw for a row nobody touched. The record must carry riga,
    // cd_classe and cd_matr, as one from cerca() does; a row of elenco has neither class nor key.
    if (!db.esiste(u"SELECT 1 FROM altri_recapiti WHERE rowid = ? AND cd_classe = ? AND cd_matr = ? "
                   "AND ds_indirizzo IS ? AND ds_localita IS ?"_s,
                   recapito.valore(u"riga"), recapito.valore(u"cd_classe"), recapito.valore(u"cd_matr"),
                   recapito.valore(u"ds_indirizzo"), recapito.valore(u"ds_localita")))
        throw Errore(u"Recapito cancellato da un'altro utente !"_s);
}

void segnaPerIlWeb(const Sessione &sessione, const QString &classe, int chiave)
{
    if (classe == u"C" || classe == u"P" || classe == u"A") // the others are not published
        FlagWeb::impostaClasse(sessione, classe, chiave);
}

// The number also stands in the person's own record, in changes made online that wait for their review, and in what the
// online service is known to hold.
void rinomina(Database &db, const Record &recapito, const QVariant &nuovo)
{
    const QString classe = recapito.testo(u"cd_classe");
    const int chiave = recapito.intero(u"cd_matr");
    // A null nuovo, as elimina() passes for the row it removes, clears the places below instead of
    // renumbering them.
    const QVariant vecchio = recapito.valore(numero);
    const TabellaPersona persona = tabellaPersona(classe);
    // The old number is part of the condition, so a record that points at another address is left
    // alone: with 2 stored there, renaming 3 changes nothing.
    if (db.esisteColonna(persona.nome, numero))
        db.aggiorna(persona.nome, {{numero, nuovo}},
                    {persona.chiave + u" = ? AND progressivo_recapito = ?"_s, {chiave, vecchio}});
    db.esegui(u"UPDATE SorvaneIndirizzo SET PROGRESSIVOINDIRIZZOALBO = ? WHERE PROGRESSIVOINDIRIZZOALBO = ? "
              "AND IdAggiornamento IN (SELECT IdAggiornamento FROM SorvaneAnagrafica "
              "WHERE CDMATR = ? AND CLASSE = ? AND Stato IN ('N', 'S'))"_s,
              nuovo, vecchio, chiave, classe);
    // The statement goes by cd_matr without a class, so without this test a trainee with the same
    // key would change a member's rows.
    if (classe == u"C")
        db.esegui(u"UPDATE SorvaneInviate SET Numero = ? WHERE cd_matr = ? AND Numero = ?"_s, nuovo, chiave, vecchio);
}

} // namespace

std::optional<Record> AltriRecapiti::cerca(Database &db, qint64 riga)
{
    // In SQLite * leaves rowid out, so it is selected by name; the row is found again by this riga
    // when it is changed.
    return db.primaRiga(u"SELECT rowid AS riga, * FROM altri_recapiti WHERE rowid = ?"_s, riga);
}

std::optional<qint64> AltriRecapiti::aggiungi(const Sessione &sessione, const QString &classe, int chiave,
                                              const QVariantMap &valori)
{
    Database &db = sessione.db;
    Transazione transazione(db);
    if (db.esiste(u"SELECT 1 FROM altri_recapiti WHERE cd_classe = ? AND cd_matr = ? AND ds_indirizzo = ? "
                  "AND ds_localita = ?"_s,
                  classe, chiave, valori[u"ds_indirizzo"_s], valori[u"ds_localita"_s]))
        return {};
    // The three values set here replace those of the same name in valori, so the row can't end up
    // under another person.
    QVariantMap nuovo = valori;
    nuovo.insert({{u"cd_classe"_s, classe},
                  {u"cd_matr"_s, chiave},
                  {u"progressivo_recapito"_s,
                   db.valore(u"SELECT COALESCE(MAX(progressivo_recapito), 0) + 1 FROM altri_recapiti"_s)}});
    db.inserisci(u"altri_recapiti"_s, nuovo);
    // Read straight after the insert: another insert on this connection would change the last key.
    const qint64 riga = db.ultimaChiave();
    segnaPerIlWeb(sessione, classe, chiave);
    transazione.conferma();
    return riga;
}

void AltriRecapiti::modifica(const Sessione &sessione, Record &recapito, const QVariantMap &cambiati)
{
    Transazione transazione(sessione.db);
    // Must precede the write, after which the stored street could already be the new one and no
    // longer match recapito.
    verifica(sessione.db, recapito);
    aggiornaLetta(sessione.db, u"altri_recapiti"_s, recapito, cambiati, {u"rowid = ?"_s, {recapito.valore(u"riga")}});
    segnaPerIlWeb(sessione, recapito.testo(u"cd_classe"), recapito.intero(u"cd_matr"));
    transazione.conferma();
}

void AltriRecapiti::elimina(const Sessione &sessione, const Record &recapito)
{
    Database &db = sessione.db;
    const QString classe = recapito.testo(u"cd_classe");
    const int chiave = recapito.intero(u"cd_matr");
    Transazione transazione(db);
    verifica(db, recapito);
    db.esegui(u"DELETE FROM altri_recapiti WHERE rowid = ?"_s, recapito.valore(u"riga"));
    // Must come before the renumbering. With 1, 2 and 3, when 2 is deleted, the former 3 becomes
    // 2: a reference to the deleted address would then point at it, and clearing 2 later would
    // wipe the references that had just moved there.
    rinomina(db, recapito, {});
    // In ascending order, so that no number is taken twice on the way.
    int posto = 0;
    for (const Record &altro :
         db.tutte(u"SELECT rowid AS riga, * FROM altri_recapiti WHERE cd_classe = ? AND cd_matr = ? "
                  "ORDER BY progressivo_recapito"_s,
                  classe, chiave)) {
        db.esegui(u"UPDATE altri_recapiti SET progressivo_recapito = ? WHERE rowid = ?"_s, ++posto,
                  altro.valore(u"riga"));
        // altro still holds the number as it was read, by which rinomina() finds the references.
        rinomina(db, altro, posto);
    }
    segnaPerIlWeb(sessione, classe, chiave);
    transazione.conferma();
}

bool AltriRecapiti::scambiaPrincipale(const Sessione &sessione, const Record &recapito)
{
    Database &db = sessione.db;
    const QString classe = recapito.testo(u"cd_classe");
    const int chiave = recapito.intero(u"cd_matr");
    Transazione transazione(db);
    verifica(db, recapito);
    // One statement for all the person's rows. The right side reads the mark as it was, so the
    // given row flips and the rest become 0: with A marked, choosing B leaves only B marked, and
    // choosing B again leaves none.
    db.esegui(u"UPDATE altri_recapiti SET flg_invio_corr = (rowid = ? AND NOT flg_invio_corr) "
              "WHERE cd_classe = ? AND cd_matr = ?"_s,
              recapito.valore(u"riga"), classe, chiave);
    const TabellaPersona persona = tabellaPersona(classe);
    // Where the record has no number column there is nothing to point at, and the answer is true
    // without a write. The mark is confirmed even when this is false.
    const bool presente =
        !db.esisteColonna(persona.nome, numero)
        || db.aggiorna(persona.nome, {{numero, recapito.valore(numero)}}, {persona.chiave + u" = ?"_s, {chiave}});
    segnaPerIlWeb(sessione, classe, chiave);
    transazione.conferma();
    return presente;
}

void AltriRecapiti::seguiScelta(Database &db, const QString &classe, int chiave, const QVariantMap &cambiati)
{
    // A choice that is absent from cambiati, empty or 0 leaves the marks alone; fl_recapito = 2
    // for a member clears them. For classes without a choice the name looked up is NULL, which is
    // no column of theirs.
    const QString scelto = cambiati.value(IndirizzoPostale::colonnaScelta(classe)).toString();
    if (!scelto.isEmpty() && scelto != u"0")
        db.esegui(u"UPDATE altri_recapiti SET flg_invio_corr = 0 WHERE cd_classe = ? AND cd_matr = ?"_s, classe,
                  chiave);
}
