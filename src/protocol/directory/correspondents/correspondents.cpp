/*
 * Holds the queries and rules of the address book table, apart from any window. Elenco builds one
 * SQL statement from the search text, the switch for ended correspondents and the chosen view; the
 * grid and the exported sheet both read through it, so they select by the same conditions. The
 * other functions mostly guard changes: doppioni gives the questions to put before an insertion,
 * and a deletion is refused while entries still name the person.
 */
#include "protocol/directory/correspondents/correspondents.h"

#include "platform/database/names.h"
#include "protocol/service/parties.h"

namespace Corrispondenti {

namespace {

// An entry counts once for him, whether it names him or a list that he was in.
const QString statistica =
    u"SELECT id, COUNT(id_prot) AS TotProt, MIN(dt_protocollo) AS MinDtProtocollo, "
    "MAX(dt_protocollo) AS MaxDtProtocollo FROM ("
    "SELECT id_corrispondente AS id, anno, id_prot, dt_protocollo FROM prot_registrazione "
    "WHERE tipo_corrispondente = 'C' "
    "UNION SELECT id_corrispondente, anno, id_prot, dt_protocollo FROM prot_interno WHERE tipo_corrispondente = 'C' "
    "UNION SELECT id_componente, r.anno, r.id_prot, dt_protocollo FROM prot_sviluppo_liste "
    "LEFT JOIN prot_registrazione r USING (anno, mese, id_prot) WHERE tipo_componente = 'C') GROUP BY id"_s;

Formato formatoDi(const QString &colonna)
{
    if (colonna == u"id" || colonna == u"TotProt")
        return Formato::Numero;
    return colonna == u"dt_cessazione" || colonna.endsWith(u"DtProtocollo") ? Formato::Data : Formato::Testo;
}

} // namespace

RigheTabella tabella()
{
    return {.nome = u"prot_corrispondenti"_s, .numero = u"id"_s};
}

QString sqlCercato(const Sessione &sessione)
{
    // Without COALESCE a missing town would make the whole expression NULL, and the search would
    // pass over that person.
    return sessione.collegio.codiceCliente == u"VEK" ? u"denominazione || COALESCE(citta, '')"_s : u"denominazione"_s;
}

Condizione Elenco::istruzione(const Sessione &sessione) const
{
    Condizione sql{
        vista == Semplice
            ? u"SELECT rowid AS riga, * FROM prot_corrispondenti WHERE TRUE"_s
            : u"SELECT c.rowid AS riga, * FROM prot_corrispondenti c LEFT JOIN (%1) USING (id) WHERE TRUE"_s.arg(
                statistica),
        {}};
    if (!testo.isEmpty())
        sql += eAnche(nomeContiene(sqlCercato(sessione), testo));
    if (!cessati)
        sql.testo += u" AND dt_cessazione IS NULL"_s;
    // The LEFT JOIN keeps people without entries and leaves their TotProt NULL, which is what this
    // view selects. The plain view has no such column.
    if (vista == NonMovimentati)
        sql.testo += u" AND TotProt IS NULL"_s;
    return sql + Condizione{u" ORDER BY denominazione COLLATE nomi"_s, {}};
}

TabellaFoglio Elenco::foglio(const Sessione &sessione) const
{
    const Condizione sql = istruzione(sessione);
    TabellaFoglio foglio{u"Corrispondenti"_s, {}};
    Righe righe = sessione.db.righe(sql.testo, sql.valori);
    // riga comes first in both forms of the statement and only serves the program. It is cut from
    // the values here and from the headings below; the two must stay in step.
    for (const Riga &riga : righe)
        foglio.righe << Record(riga).valori().mid(1);
    for (const QString &colonna : righe.colonne().nomi().mid(1))
        foglio.colonne.push_back({colonna, formatoDi(colonna)});
    return foglio;
}

QString usi(Database &db, int id)
{
    return Protocollo::ProtocolliDelCorrispondente(db, {u"C"_s, id});
}

QList<std::pair<QString, QString>> doppioni(Database &db, const QVariantMap &nuovo)
{
    const QString fiscale = nuovo.value(u"cd_fiscale"_s).toString();
    const QString iva = nuovo.value(u"cd_partita_iva"_s).toString();
    // A tax code of up to 10 characters, or a VAT number that has not exactly 11, is passed as
    // NULL, and a comparison with NULL never matches. Two people with both fields empty are
    // therefore no duplicates on that account.
    const auto simile =
        db.primaRiga(u"SELECT upper(denominazione) = upper(?) AS nome, upper(cd_fiscale) = upper(?) AS fiscale, "
                     "cd_partita_iva = ? AS iva FROM prot_corrispondenti WHERE nome OR fiscale OR iva"_s,
                     nuovo.value(u"denominazione"_s), fiscale.size() > 10 ? QVariant(fiscale) : QVariant(),
                     iva.size() == 11 ? QVariant(iva) : QVariant());
    QList<std::pair<QString, QString>> domande;
    const auto chiedi = [&](int quale, const QString &colonna, const QString &cosa) {
        // quale is the position in the SELECT above: 0 name, 1 tax code, 2 VAT number.
        if (simile && simile->vero(quale))
            domande.emplace_back(colonna,
                                 u"Esiste già un corrispondente con %1, vuoi inserire ugualmente?"_s.arg(cosa));
    };
    chiedi(0, u"denominazione"_s, u"questa denominazione"_s);
    chiedi(1, u"cd_fiscale"_s, u"questo codice fiscale"_s);
    chiedi(2, u"cd_partita_iva"_s, u"questa partita iva"_s);
    return domande;
}

void esigiNonMovimentato(Database &db, int id)
{
    const QString dove = usi(db, id);
    esigi(dove.isEmpty(),
          u"Attenzione, cancellazione del Corrispondente non consentita perchè movimentato:\n"_s + dove);
}

void elimina(Database &db, const Record &letto)
{
    const int id = letto.intero(u"id");
    Transazione transazione(db);
    // Checked again inside the transaction, since another workstation may have named him in an
    // entry after the window's own check.
    esigiNonMovimentato(db, id);
    esigi(!db.esiste(u"SELECT 1 FROM prot_interno WHERE tipo_corrispondente = 'C' AND id_corrispondente = ?"_s, id),
          u"Il corrispondente è utilizzato nei protocolli !"_s);
    tabella().elimina(db, letto);
    transazione.conferma();
}

} // namespace Corrispondenti
