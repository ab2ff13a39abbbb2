/*
 * Composes the queries that list groups and carries out their saving, deletion and print
 * selection. The queries are Condizione values, SQL text with its bound values, put together from
 * fragments and run by the windows. Writing goes through one transaction for each operation, so a
 * refusal or failure halfway leaves no partial change.
 */
#include "registers/other/groups/groups.h"

#include "platform/database/names.h"
#include "registers/common/people/web_flag.h"
#include "registers/other/records.h"

namespace {

// Turns one search field into a comparison: names match anywhere, address fields by their
// beginning, the rest exactly. The column goes into the SQL as text and must be a real column
// name; the value is bound.
Condizione criterio(const QString &colonna, const QVariant &valore)
{
    static const QStringList perInizio{u"ds_indirizzo"_s, u"cd_cap"_s, u"ds_localita"_s};
    if (colonna == u"ds_descrizione")
        return nomeContiene(colonna, valore.toString());
    if (perInizio.contains(colonna))
        return iniziaCon(colonna, valore.toString());
    return {colonna + u" = ?"_s, {valore}}; // a code that is no number equals none
}

// The text may begin with AND, so the statement before it must already have a WHERE.
Condizione inOrdine(bool ancheCessati, const QString &poi = {})
{
    return {(ancheCessati ? QString() : u" AND dt_cessazione IS NULL"_s) + u" ORDER BY ds_descrizione"_s + poi, {}};
}

} // namespace

Condizione Gruppi::elenco()
{
    // The left join keeps a group whose category is missing from tb_gruppi.
    return {u"SELECT g.*, g.cd_gruppo AS cd_matr, t.ds_descrizione AS ds_categoria, %1 AS TxtSpedizione FROM gruppi g "
            "LEFT JOIN tb_gruppi t ON t.cd_codice = g.cd_tipo ORDER BY g.ds_descrizione"_s.arg(
                AltriRegistri::testoSpedizione),
            {}};
}

Condizione Gruppi::Ricerca::istruzione(bool ancheCessati) const
{
    // WHERE 1 gives each criterion, and inOrdine(), something to attach its AND to, even when
    // esempio is empty.
    Condizione sql{u"SELECT *, cd_gruppo AS cd_matr FROM gruppi WHERE 1"_s, {}};
    for (const auto &[colonna, valore] : esempio.asKeyValueRange())
        sql += eAnche(criterio(colonna, valore));
    return sql + inOrdine(ancheCessati);
}

Condizione Gruppi::dellaPersona(const QString &classe, int chiave, bool ancheCessati)
{
    const Condizione sql{
        u"SELECT g.*, g.cd_gruppo AS cd_matr, c.ds_carica, r.dt_nomina, "
        "IIF(g.cd_matr_resp = c.cd_matr AND g.cd_classe_resp = c.cd_classe, 'Sì', 'No') AS Responsabile "
        "FROM componenti c JOIN gruppi g ON g.cd_gruppo = c.cd_gruppo LEFT JOIN gruppi_responsabili r "
        "ON r.cd_gruppo = c.cd_gruppo AND r.cd_classe = c.cd_classe AND r.cd_matr = c.cd_matr "
        "WHERE c.cd_classe = ? AND c.cd_matr = ?"_s,
        {classe, chiave}};
    return sql + inOrdine(ancheCessati, u", dt_nomina"_s);
}

int Gruppi::salva(const Sessione &sessione, std::optional<Record> &letto, QVariantMap valori)
{
    Database &db = sessione.db;
    const QString padre = u"cd_gruppo_padre"_s;
    // A new group gets parent 0 if none was given. In a change the parent is touched only if it is
    // among the new values, so that saving other fields leaves it alone.
    if (!letto || valori.contains(padre))
        valori[padre] = valori.value(padre).toInt();
    const auto dopo = [&](const QString &colonna) { return AltriRegistri::dopo(letto, valori, colonna); };
    // Changing group 7 to have parent 7 is refused. A new group has no code yet and cannot name
    // itself.
    esigi(!letto || valori.value(padre).toInt() != letto->intero(u"cd_gruppo"),
          u"Un gruppo non può essere la propria commissione padre!"_s, padre);

    Transazione transazione(db);
    // dopo() gives the category as it will be after saving, be it changed now or already stored.
    esigi(db.esiste(u"SELECT 1 FROM tb_gruppi WHERE cd_codice = ?"_s, dopo(u"cd_tipo"_s)),
          u"Questa Categoria non esiste !"_s, u"cd_tipo"_s);
    AltriRegistri::esigiNomeNuovo(db, u"G", letto, valori, u"Esiste già un gruppo con questa denominazione !"_s);
    const int gruppo = AltriRegistri::scrivi(db, u"G", letto, valori);
    FlagWeb::impostaClasse(sessione, u"G", gruppo);
    transazione.conferma();
    return gruppo;
}

void Gruppi::elimina(Database &db, int gruppo)
{
    Transazione transazione(db);
    // The rows that refer to the group go first and its own row last.
    for (const QString &tabella : {u"gruppi_calendario"_s, u"gruppi_responsabili"_s, u"componenti"_s, u"gruppi"_s})
        db.esegui(u"DELETE FROM %1 WHERE cd_gruppo = ?"_s.arg(tabella), gruppo);
    transazione.conferma();
}

void Gruppi::preparaStampa(const Sessione &sessione, Report &report, int gruppo)
{
    report.offri(u"testata"_s, sessione.collegio.nome);
    report.offri(u"titolo"_s, sessione.edizione.professione);
    // Codes start above 0, so for 0 the filter "greater than 0" takes in every group.
    report.seleziona({gruppo ? u"{gruppi.cd_gruppo} = ?"_s : u"{gruppi.cd_gruppo} > ?"_s, {gruppo}});
}
