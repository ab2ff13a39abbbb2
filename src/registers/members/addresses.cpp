/*
 * Finds, adds, changes and deletes further addresses and chooses the one for correspondence. Rows
 * are found by rowid, while progressivo_recapito is the number by which the person's record and
 * waiting online changes refer to an address; rinomina carries its changes over to both. Each
 * writing method works in one transaction and calls segnaPerIlWeb before confirming it.
 */
#include "registers/members/addresses.h"

#include "platform/database/row_update.h"
#include "registers/common/person_class.h"
#include "registers/common/web_flag.h"

namespace {

const QString sparito = u"Recapito cancellato da un'altro utente !"_s;

// Its callers are inside a transaction, so the exception for a missing row leaves them before
// conferma and gives up the whole change.
Record leggi(Database &db, qint64 riga)
{
    const auto trovato = AltriRecapiti::cerca(db, riga);
    if (!trovato)
        throw Errore(sparito);
    return *trovato;
}

void segnaPerIlWeb(const Sessione &sessione, const Record &recapito)
{
    const QString classe = recapito.testo(u"cd_classe");
    if (classe == u"C" || classe == u"P" || classe == u"A") // the others are not published
        FlagWeb::impostaClasse(sessione, classe, recapito.intero(u"cd_matr"));
}

// The number also stands in the person's own record and in changes made online that wait for their review.
void rinomina(Database &db, const Record &recapito, const QVariant &numero)
{
    const QString classe = recapito.testo(u"cd_classe");
    const TabellaPersona persona = tabellaPersona(classe);
    const int chiave = recapito.intero(u"cd_matr");
    const int vecchio = recapito.intero(u"progressivo_recapito");
    // Touches the person's record only if it refers to the old number; a reference to another
    // address stays. An empty numero, as elimina passes it, clears the reference.
    db.esegui(u"UPDATE %1 SET progressivo_recapito = ? WHERE %2 = ? AND progressivo_recapito = ?"_s.arg(persona.nome,
                                                                                                        persona.chiave),
              numero, chiave, vecchio);
    db.esegui(u"UPDATE SorvaneIndirizzo SET PROGRESSIVOINDIRIZZOALBO = ? WHERE PROGRESSIVOINDIRIZZOALBO = ? "
              "AND IdAggiornamento IN (SELECT IdAggiornamento FROM SorvaneAnagrafica "
              "WHERE CDMATR = ? AND CLASSE = ? AND Stato IN ('N', 'S'))"_s,
              numero, vecchio, chiave, classe);
}

} // namespace

std::optional<Record> AltriRecapiti::cerca(Database &db, qint64 riga)
{
    return db.primaRiga(u"SELECT * FROM altri_recapiti WHERE rowid = ?"_s, riga);
}

std::optional<qint64> AltriRecapiti::aggiungi(const Sessione &sessione, const QString &classe, int chiave,
                                              const QVariantMap &valori)
{
    Database &db = sessione.db;
    Transazione transazione(db);
    // The same street and place for the same person count as a duplicate: nothing is written, and
    // the empty result tells the caller.
    if (db.esiste(u"SELECT 1 FROM altri_recapiti WHERE cd_classe = ? AND cd_matr = ? AND ds_indirizzo = ? "
                  "AND ds_localita = ?"_s,
                  classe, chiave, valori[u"ds_indirizzo"_s], valori[u"ds_localita"_s]))
        return {};
    // The owner and the number replace whatever valori holds under those names. The number is one
    // above the highest in the whole table, or 1 when the table is empty.
    QVariantMap nuovo = valori;
    nuovo.insert({{u"cd_classe"_s, classe},
                  {u"cd_matr"_s, chiave},
                  {u"progressivo_recapito"_s,
                   db.valore(u"SELECT COALESCE(MAX(progressivo_recapito), 0) + 1 FROM altri_recapiti"_s)}});
    db.inserisci(u"altri_recapiti"_s, nuovo);
    const qint64 riga = db.ultimaChiave();
    segnaPerIlWeb(sessione, leggi(db, riga));
    transazione.conferma();
    return riga;
}

void AltriRecapiti::modifica(const Sessione &sessione, Record &letto, qint64 riga, const QVariantMap &cambiati)
{
    Transazione transazione(sessione.db);
    // letto must hold cd_classe and cd_matr, because segnaPerIlWeb reads them from it.
    aggiornaLetta(sessione.db, u"altri_recapiti"_s, letto, cambiati, {u"rowid = ?"_s, {riga}});
    segnaPerIlWeb(sessione, letto);
    transazione.conferma();
}

void AltriRecapiti::elimina(const Sessione &sessione, qint64 riga)
{
    Database &db = sessione.db;
    Transazione transazione(db);
    const Record recapito = leggi(db, riga);
    db.esegui(u"DELETE FROM altri_recapiti WHERE rowid = ?"_s, riga);
    // Must come before the renumbering. When 2 of 1, 2, 3 is deleted, references to 2 are cleared
    // first and those to 3 then become 2; the other way round, the latter would be cleared as
    // well.
    rinomina(db, recapito, {});
    // In ascending order, so that no number is taken twice on the way.
    int numero = 0;
    for (const Record &altro :
         db.tutte(u"SELECT rowid AS riga, * FROM altri_recapiti WHERE cd_classe = ? AND cd_matr = ? "
                  "ORDER BY progressivo_recapito"_s,
                  recapito.testo(u"cd_classe"), recapito.intero(u"cd_matr"))) {
        db.esegui(u"UPDATE altri_recapiti SET progressivo_recapito = ? WHERE rowid = ?"_s, ++numero,
                  altro.lungo(u"riga"));
        // altro was read before the update, so it still holds the old number that rinomina looks
        // for.
        rinomina(db, altro, numero);
    }
    segnaPerIlWeb(sessione, recapito);
    transazione.conferma();
}

bool AltriRecapiti::scambiaPrincipale(const Sessione &sessione, qint64 riga)
{
    Database &db = sessione.db;
    Transazione transazione(db);
    const Record recapito = leggi(db, riga);
    const QString classe = recapito.testo(u"cd_classe");
    const int chiave = recapito.intero(u"cd_matr");
    const TabellaPersona persona = tabellaPersona(classe);
    const bool presente =
        db.aggiorna(persona.nome, {{u"progressivo_recapito"_s, recapito.valore(u"progressivo_recapito")}},
                    {persona.chiave + u" = ?"_s, {chiave}});
    // One statement sets the flag on the chosen address and takes it from the person's others, so
    // at most one has it. Choosing the address that already has it switches it off, and then none
    // has.
    db.esegui(u"UPDATE altri_recapiti SET flg_invio_corr = (rowid = ? AND NOT flg_invio_corr) "
              "WHERE cd_classe = ? AND cd_matr = ?"_s,
              riga, classe, chiave);
    segnaPerIlWeb(sessione, recapito);
    transazione.conferma();
    return presente;
}
