/*
 * Holds the queries and updates behind the checks of self-certified documents. Registro::controlli
 * joins a check to its person, Ambito::controlli narrows that to the people meant, and the
 * searches, lists and counts add their own conditions to it. Updates go to the table directly and
 * find their row through questo, so they need a record that came from these queries. Two flags sum
 * up the dates: salva works both out again, while segnaNotificati only raises notifiche_inviate.
 */
#include "registers/checks/checks.h"

#include "platform/database/names.h"
#include "platform/database/row_update.h"
#include "platform/database/searches.h"

using namespace Autocert;

namespace {

// SQL: every self-certified document has this date.
QString tuttiCon(const Registro &registro, QStringView data)
{
    // A document that was not declared counts as done. With document 0 declared and dated and
    // document 1 not declared the result is true; if 1 is declared too, it needs its own date.
    QStringList parti;
    for (int i = 0; i < registro.quanti(); ++i)
        parti << u"(NOT allegato_%1 OR %2 IS NOT NULL)"_s.arg(i).arg(colonna(data, i));
    return parti.join(u" AND "_s);
}

// Asks for the person's key besides the rowid, because SQLite may give the rowid of a deleted row
// to a new one.
Condizione questo(const Record &controllo)
{
    return {u"rowid = ? AND cd_matr = ?"_s, {controllo.valore(u"riga"), controllo.valore(u"cd_matr")}};
}

Condizione daNotificare(int documento)
{
    return {u"allegato_%1 AND dt_notifica_%1 IS NULL"_s.arg(documento)};
}

// A trainee's check is never closed by hand: its notices stay to be sent.
QString notificheDaInviare(const Ambito &ambito)
{
    return ambito.registro.praticanti ? u"NOT notifiche_inviate"_s : u"NOT notifiche_inviate AND NOT fine_gestione"_s;
}

// A registration on 20 March falls due on 4 April. The expression uses the alias iscrizione, so it
// works only around a query built on controlli.
const QString scadenza = u"date(iscrizione, '+15 days')"_s;

} // namespace

// The join is wrapped in an outer SELECT so that later conditions can use aliases such as riga,
// comune and iscrizione. It ends in WHERE 1 to let them follow with AND. For a member of the
// special list, iscrizione is the date of entry in that list.
Condizione Registro::controlli() const
{
    const QString propri = praticanti
                               ? u"p.ds_com_res AS comune, p.dt_iscrizione AS iscrizione"_s
                               : u"p.ds_comune_res AS comune, p.nr_albo, p.fl_iscritto_elenco, IIF("
                                 "p.fl_iscritto_elenco, p.dt_iscrizione_elenco, p.dt_iscrizione) AS iscrizione"_s;
    return {u"SELECT * FROM (SELECT a.rowid AS riga, a.*, p.ds_cognome AS cognome, p.ds_nome AS nome, p.cd_sesso, "
            "p.ds_luogo_nascita, p.dt_nascita, p.ds_ind_res, p.cd_fiscale, %1 "
            "FROM %2 a CROSS JOIN %3 p ON p.cd_matr = a.cd_matr) WHERE 1"_s.arg(propri, tabella, persone)};
}

// The number of the register applies only to ordinary members and only when it is not 0. With
// nrAlbo 2 both the list flag and the number are tested; for the special list the number is
// ignored.
Condizione Ambito::controlli() const
{
    Condizione suoi = registro.controlli();
    if (registro.praticanti)
        return suoi;
    suoi += eAnche({u"fl_iscritto_elenco = ?"_s, {int(elencoSpeciale)}});
    return elencoSpeciale || nrAlbo == 0 ? suoi : suoi + eAnche({u"nr_albo = ?"_s, {nrAlbo}});
}

QString Ambito::dove() const
{
    return registro.praticanti ? u"al registro praticanti"_s
           : elencoSpeciale    ? u"all'elenco speciale"_s
                               : u"all'albo"_s;
}

Condizione Autocert::cerca(const Ambito &ambito, const Ricerca &ricerca)
{
    // Follows the order of Ricerca::Stato, whose value is the index; Tutti has the empty
    // condition.
    static const QString stati[]{
        {}, u"NOT notifiche_inviate"_s, u"notifiche_inviate"_s, u"NOT fine_gestione"_s, u"fine_gestione"_s};
    Condizione trovati = ambito.controlli() + eAnche({stati[ricerca.stato]});
    trovati += eNomeIniziaCon(u"cognome"_s, ricerca.cognome) + eNomeIniziaCon(u"nome"_s, ricerca.nome)
               + eIniziaCon(u"nr_protocollo"_s, ricerca.protocollo);
    return trovati + Condizione{u" ORDER BY cognome COLLATE nomi, nome COLLATE nomi"_s};
}

Record Autocert::leggi(Database &db, const Registro &registro, qint64 riga, int cdMatr)
{
    const Condizione sql = registro.controlli() + eAnche({u"riga = ? AND cd_matr = ?"_s, {riga, cdMatr}});
    const auto controllo = db.primaRiga(sql.testo, sql.valori);
    esigi(controllo.has_value(), u"Il record è stato cancellato da un altro utente."_s);
    return *controllo;
}

// The fields are written first, so that the SQL below sees the new dates when it works out the two
// flags. It runs even when no field was changed, and the transaction confirms both steps together.
void Autocert::salva(Database &db, const Registro &registro, Record &letto, const QVariantMap &cambiati)
{
    const Condizione dove = questo(letto);
    Transazione transazione(db);
    if (!cambiati.isEmpty())
        aggiornaLetta(db, registro.tabella, letto, cambiati, dove);
    db.esegui(
        u"UPDATE %1 SET notifiche_inviate = %2, fine_gestione = %3 WHERE %4"_s.arg(
            registro.tabella, tuttiCon(registro, u"dt_notifica_"), tuttiCon(registro, u"dt_consegna_"), dove.testo),
        dove.valori);
    transazione.conferma();
}

void Autocert::impostaFineGestione(Database &db, const Registro &registro, const Record &controllo, bool conclusa)
{
    db.aggiorna(registro.tabella, {{u"fine_gestione"_s, int(conclusa)}}, questo(controllo));
}

std::vector<Record> Autocert::entiInAttesa(Database &db, const Ambito &ambito, int documento)
{
    // Follows the order of Ente. Municipalities are named from the checks themselves, while
    // institutes and court offices come from their address tables and are missing here if they
    // have no row there.
    static const QString elenchi[]{
        u"SELECT DISTINCT %1 AS nome, NULL AS citta FROM (%2) WHERE %1 <> '' ORDER BY 1"_s,
        u"SELECT istituto AS nome, citta FROM istituti WHERE istituto IN (SELECT %1 FROM (%2)) ORDER BY 1"_s,
        u"SELECT tribunale AS nome, NULL AS citta FROM casellari_giudiziali "
        "WHERE tribunale IN (SELECT %1 FROM (%2)) ORDER BY 1"_s};
    const Documento &quale = ambito.registro.documento(documento);
    const Condizione attesi = ambito.controlli() + eAnche(daNotificare(documento));
    return db.tutte(elenchi[int(quale.ente)].arg(quale.colonna, attesi.testo), attesi.valori);
}

std::vector<Record> Autocert::inAttesa(Database &db, const Ambito &ambito, int documento, const QString &ente)
{
    const Condizione sql = ambito.controlli() + eAnche(daNotificare(documento))
                           + eAnche({ambito.registro.documento(documento).colonna + u" = ?"_s, {ente}});
    return db.tutte(sql.testo, sql.valori);
}

void Autocert::segnaNotificati(Database &db, const Registro &registro, const std::vector<Record> &controlli,
                               const QList<int> &documenti, QDate giorno)
{
    Transazione transazione(db);
    for (const int documento : documenti) {
        const QVariantMap data{{colonna(u"dt_notifica_", documento), giorno}};
        // The condition is tested again in the update, so a date that is already there is kept,
        // even if the record in hand was read before it was set.
        for (const Record &controllo : controlli)
            db.aggiorna(registro.tabella, data, questo(controllo) + eAnche(daNotificare(documento)));
    }
    // Covers the whole table and not just the checks passed in, and it only sets the flag, never
    // clears it.
    db.aggiorna(registro.tabella, {{u"notifiche_inviate"_s, 1}},
                {u"NOT notifiche_inviate AND "_s + tuttiCon(registro, u"dt_notifica_")});
    transazione.conferma();
}

Situazione Autocert::situazione(Database &db, const Ambito &ambito, QDate oggi)
{
    const Condizione tutti = ambito.controlli();
    // Without a registration date the deadline is null, and COALESCE falls back on this flag:
    // ordinary members then count as overdue, the special list and the trainees do not.
    const bool ancheSenzaData = !ambito.registro.praticanti && !ambito.elencoSpeciale;
    const QString sql = u"SELECT SUM(NOT fine_gestione), SUM(%1), "
                        "SUM(NOT notifiche_inviate AND NOT fine_gestione AND COALESCE(%2 <= ?, ?)) "
                        "FROM (%3 AND NOT (notifiche_inviate AND fine_gestione))"_s;
    // The values are bound in the order of the placeholders in the text: the day and the flag
    // stand in the SELECT, ahead of those in the inner query. An aggregate without GROUP BY
    // returns one row even for no checks, so the result can be dereferenced.
    const Record conti =
        *db.primaRiga(sql.arg(notificheDaInviare(ambito), scadenza, tutti.testo), oggi, ancheSenzaData, tutti.valori);
    return {conti.intero(0), conti.intero(1), conti.intero(2)};
}

// Sorted by deadline and then by name; SQLite puts rows without a deadline first.
Condizione Autocert::daInviare(const Ambito &ambito)
{
    const Condizione righe = ambito.controlli() + eAnche({notificheDaInviare(ambito)});
    return {u"SELECT %1 AS scadenza, cognome, nome FROM (%2) ORDER BY 1, 2, 3"_s.arg(scadenza, righe.testo),
            righe.valori};
}
