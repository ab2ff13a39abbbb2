/*
 * Turns the filter on practices into SQL and saves, deletes and exports them. Conditions are pairs
 * of text and bound values, added piece by piece: condizione() covers the columns of associati and
 * leaves status and events to perStatus(). elenco() wraps such a condition into the query of a
 * list. salva() and elimina() run their checks and writes in one transaction, so a refusal leaves
 * everything as it was.
 */
#include "registers/practices/practices.h"

#include "platform/database/names.h"
#include "platform/database/searches.h"
#include "protocol/service/person_removal.h"
#include "registers/common/people/web_flag.h"
#include "registers/common/status/company_status.h"
#include "registers/other/records.h"

namespace {

// Adds a condition on the events of a practice. Those with a cd_ordine_collegio_iter_ext other
// than 0 do not count. The values must follow the order of the ? in condizione.
Condizione conEvento(const QString &condizione, const QVariantList &valori)
{
    return {u"cd_gruppo IN (SELECT cd_gruppo FROM associati_status "
            "WHERE COALESCE(cd_ordine_collegio_iter_ext, 0) = 0 AND %1)"_s.arg(condizione),
            valori};
}

// Has the same form as the other comparisons, so condizione() can pass it to its lambda.
Condizione uguale(const QString &colonna, const QString &testo)
{
    return {colonna + u" = ?"_s, {testo}};
}

Condizione perStatus(const Studi::Filtro &filtro, Studi::Filtro::Uso uso)
{
    // Replaces the rest of the status filter: states, events, year and number are then ignored.
    if (filtro.domanda)
        return eAnche({u"fl_domanda"_s, {}});
    Condizione dove;
    if (filtro.perStatoAttuale()) {
        dove += eAnche(traValori(u"cd_stato_attuale"_s, QVariant(filtro.stati).toList()));
    } else {
        // Each event adds a subquery of its own, so a practice must have all the chosen ones in
        // that year, though in different rows. The year is compared as text with the first four
        // characters of the date.
        for (const QString &evento : filtro.stati)
            dove += eAnche(
                conEvento(u"cd_evento = ? AND substr(dt_evento, 1, 4) = ?"_s, {evento, QString::number(filtro.anno)}));
    }
    // Zero or less sets no limit. The list on screen looks for the number in 'IS' events alone,
    // the print in events of any kind.
    if (filtro.numero > 0)
        dove += eAnche(
            conEvento(uso == Studi::Filtro::Elenco ? u"cd_evento = 'IS' AND nr_sezione = ?"_s : u"nr_sezione = ?"_s,
                      {filtro.numero}));
    return dove;
}

} // namespace

Condizione Studi::Filtro::condizione(Uso uso) const
{
    // Every later piece begins with its own AND, so there must be a condition to start from.
    Condizione dove{u"1"_s, {}};
    // An empty criterion adds nothing, so a filter left blank accepts every practice.
    const auto testo = [&](const QString &colonna, const QString &cercato, auto confronto) {
        if (!cercato.isEmpty())
            dove += eAnche(confronto(colonna, cercato));
    };
    testo(u"ds_descrizione"_s, denominazione, nomeContiene);
    // Here and for the two mail columns the comparison depends on the use, so the same filter may
    // select different practices on screen and in print.
    testo(u"ds_localita"_s, localita, uso == Elenco ? iniziaCon : contiene);
    testo(u"cd_provincia"_s, provincia, uguale);
    testo(u"ds_internet"_s, email, uso == Elenco ? conJolly : contiene);
    testo(u"ds_legalmail"_s, pec, uso == Elenco ? conJolly : contiene);
    if (iso)
        dove.testo += u" AND certif_iso"_s;
    if (senzaCessati)
        dove.testo += u" AND dt_cessazione IS NULL"_s;
    // Null and 0 both mean that there is no number, as in elenco(), which shows 0 as null.
    if (senzaStp)
        dove.testo += u" AND COALESCE(nr_sezione, 0) = 0"_s;
    return dove + perStatus(*this, uso);
}

Condizione Studi::elenco(const Condizione &dove, const QString &ordine)
{
    // The key is given twice, the second time under the name cd_matr. ordine is put into the text
    // and must be a column; equal values are sorted by name.
    return {u"SELECT cd_gruppo, cd_gruppo AS cd_matr, NULLIF(nr_sezione, 0) AS nr_sezione, %1 AS STP, ds_descrizione, "
            "ds_indirizzo, cd_cap, ds_localita, cd_provincia, ds_internet, ds_legalmail, ds_assicurazione, "
            "dt_cessazione FROM associati WHERE %2 ORDER BY %3 COLLATE nomi, ds_descrizione COLLATE nomi"_s.arg(
                clsStpStatus::sqlStato, dove.testo, ordine),
            dove.valori};
}

// An empty letto means a new practice. The result is its key, or 0 if it is new and there was
// nothing to save.
int Studi::salva(const Sessione &sessione, std::optional<Record> &letto, QVariantMap valori)
{
    Database &db = sessione.db;
    const int suo = letto ? letto->intero(u"cd_gruppo") : 0;
    if (valori.isEmpty())
        return suo;
    // A zero is stored as null.
    if (valori.value(u"nr_revisore_legale"_s) == 0)
        valori[u"nr_revisore_legale"_s] = QVariant();
    if (!letto)
        valori[u"cd_classe"_s] = u"A"_s;

    Transazione transazione(db);
    AltriRegistri::esigiNomeNuovo(db, u"A", letto, valori,
                                  u"Esiste già uno studio associato con questa denominazione !"_s);
    // The practice may have been deleted since it was read; the editing then ends with a message
    // instead of a write.
    esigi(!letto || AltriRegistri::leggi(db, u"A", suo), u"Attenzione, studio associato non trovato!"_s);
    const int gruppo = AltriRegistri::scrivi(db, u"A", letto, valori);
    // Uses the key returned by scrivi(), since suo is 0 for a new practice. Inside the
    // transaction, the flag stands or falls with the data.
    FlagWeb::impostaClasse(sessione, u"A", gruppo);
    transazione.conferma();
    return gruppo;
}

void Studi::elimina(Database &db, int gruppo)
{
    Transazione transazione(db);
    // Events in the status block the deletion outright; they are not deleted along with the
    // practice.
    esigi(!db.esiste(u"SELECT 1 FROM associati_status WHERE cd_gruppo = ?"_s, gruppo),
          u"Una società con eventi nello status non può essere cancellata."_s);
    Anagrafiche::esigiEliminabile(db, u"A", gruppo);
    // The members go before the practice they refer to. The labels need the class as well, since
    // the same key may belong to another class.
    db.esegui(u"DELETE FROM componenti_associati WHERE cd_gruppo = ?"_s, gruppo);
    db.esegui(u"DELETE FROM associati WHERE cd_gruppo = ?"_s, gruppo);
    db.esegui(u"DELETE FROM etichette_prenotate WHERE classe = 'A' AND cd_matr = ?"_s, gruppo);
    transazione.conferma();
}

void Studi::esporta(Database &db, const QVariantList &chiavi, const QString &percorso)
{
    // The keys travel as one JSON array, and scelti.key is the position in it, so the rows keep
    // the order of chiavi: 7, 3 exports 7 first. A key without a practice drops out in the join.
    const QString sql =
        u"SELECT ds_descrizione AS Denominazione, cd_gruppo AS CodiceProgressivo, ds_indirizzo AS Indirizzo, "
        "cd_cap AS Cap, ds_localita AS Localita, cd_provincia AS Provincia, nr_telefono AS Telefono1, "
        "nr_telefono2 AS Telefono2, nr_telefono3 AS Telefono3, nr_fax AS Fax1, nr_fax2 AS Fax2, nr_fax3 AS Fax3, "
        "ds_internet AS Email, ds_legalmail AS Pec, %1 AS Spedizione, cd_fiscale AS CodiceFiscale, "
        "cd_iva AS PartitaIVA, ds_assicurazione AS Assicurazione, %2 AS StatoSTP, nr_sezione AS NrIscrizione "
        "FROM json_each(?) scelti JOIN associati ON cd_gruppo = scelti.value ORDER BY scelti.key"_s;
    AltriRegistri::esporta(db, {sql.arg(AltriRegistri::testoSpedizione, clsStpStatus::sqlStato), {comeElenco(chiavi)}},
                           percorso, u"StudiAssociati"_s,
                           {{u"CodiceProgressivo"_s, Formato::Numero}, {u"NrIscrizione"_s, Formato::Numero}});
}
