/*
 * Builds the query behind the list of applications and checks a listed row before an operation
 * acts on it. elenco() gathers SQL text and bound values side by side in one Condizione, so a
 * piece of text with a question mark must be added together with its value, in the same order.
 * rigaElencata() later takes a Record of that list and relies on its riga, cd_matr and
 * nr_protocollo columns.
 */
#include "registers/procedures/application_list.h"

#include "core/operations.h"
#include "platform/database/names.h"
#include "registers/procedures/applications.h"

using namespace Operazioni;

Condizione Domande::elenco(const Filtro &filtro, const Edizione &edizione)
{
    // While a decision is on hand the texts are longer than in the list of those to change.
    const bool breve = filtro.operazione == ModificaDomanda || filtro.operazione == EliminaDomanda;
    const QString altro = edizione.titoloEnte;
    // Joined by type and motive, so a pair entered twice would list its applications twice. A pair
    // that isn't here takes its text from motivo_evento, or 'Cancellazione' if that is missing or
    // empty.
    const std::vector<std::array<QString, 3>> testi{
        {u"IS"_s, u"IS"_s, breve ? u"Prima iscrizione"_s : u"Prima Iscrizione"_s},
        {u"IS"_s, u"TR"_s,
         breve ? u"Iscrizione per trasferimento"_s : u"Iscrizione per trasferimento da altro "_s + altro},
        {u"IS"_s, u"RE"_s, u"Reiscrizione"_s},
        {u"IS"_s, u"SO"_s, u"Sospensione"_s},
        {u"IS"_s, u"RS"_s, u"Revoca di sospensione"_s},
        {u"CA"_s, u"RI"_s, u"Cancellazione su richiesta iscritto"_s},
        {u"CA"_s, u"RA"_s, breve ? u"Radiazione"_s : u"Cancellazione"_s},
        {u"CA"_s, u"DE"_s, u"Cancellazione"_s},
        {u"CA"_s, u"IR"_s, u"Cancellazione"_s},
        {u"CA"_s, u"AN"_s, u"Cancellazione"_s},
        {u"CA"_s, u"TR"_s,
         breve ? u"Cancellazione per trasferimento ad altro "_s + altro.toLower() : u"Cancellazione"_s},
    };
    // The eleven rows become 33 bound values. The first is written without a comma, which the
    // still empty list of values tells.
    Condizione sql{u"WITH testi (tipo, motivo, testo) AS (VALUES "_s, {}};
    for (const auto &[tipo, motivo, testo] : testi) {
        sql.testo += sql.valori.isEmpty() ? u"(?, ?, ?)"_s : u", (?, ?, ?)"_s;
        sql.valori << tipo << motivo << testo;
    }
    // The inner joins leave out an application without its member or its state. The WHERE gets a
    // condition in each case, if need be a plain 1, so that the filters below can be appended.
    sql.testo +=
        u") SELECT d.rowid AS riga, d.cd_matr, d.nr_protocollo, d.cd_data_pres, RTRIM(r.ds_cognome) || ' ' || "
        u"RTRIM(r.ds_nome) AS "
        u"nome, "
        "COALESCE(testi.testo, NULLIF(m.ds_mot_evento, ''), 'Cancellazione') AS tipo, s.ds_stato_next, r.\"Set\" "
        "FROM tb_domande_rag d JOIN ragioniere r USING (cd_matr) "
        "JOIN tb_stati_domande s ON s.cd_tipo_domanda = d.cd_tipo_domanda AND s.st_successivo = d.st_istruttoria "
        "LEFT JOIN testi ON testi.tipo = d.cd_tipo_domanda AND testi.motivo = d.cd_mot_evento "
        "LEFT JOIN motivo_evento m ON m.cd_evento = d.cd_mot_domanda AND m.cd_tip_evento = d.cd_tipo_domanda "
        "AND m.cd_mot_evento = d.cd_mot_evento WHERE "_s
        + (filtro.soloDaNotificare                ? u"NOT d.cd_notifica AND d.st_istruttoria <> 'DP'"_s
           : filtro.operazione == NotificaDomanda ? u"1"_s
                                                  : u"d."_s + inAttesa);
    sql += eAnche({u"d.fl_iscritto_elenco = ?"_s, {int(filtro.elencoSpeciale)}});
    if (filtro.operazione == DeliberaIscrizioni)
        sql += eAnche({u"d.cd_tipo_domanda = 'IS' AND d.cd_mot_evento NOT IN ('TE', 'TA')"_s, {}});
    if (filtro.operazione == DeliberaIscrizione || filtro.operazione == DeliberaCancellazione)
        sql += eAnche({u"d.cd_tipo_domanda = ?"_s, {filtro.operazione == DeliberaIscrizione ? u"IS"_s : u"CA"_s}});
    if (!filtro.protocollo.isEmpty())
        sql += eAnche(iniziaCon(u"d.nr_protocollo"_s, filtro.protocollo));
    sql += eNomeIniziaCon(u"r.ds_cognome"_s, filtro.cognome) + eNomeIniziaCon(u"r.ds_nome"_s, filtro.nome);
    // The rowid keeps applicants of the same name in a steady order.
    sql.testo += u" ORDER BY r.ds_cognome COLLATE nomi, r.ds_nome COLLATE nomi, d.rowid"_s;
    return sql;
}

qint64 Domande::rigaElencata(Database &db, const Record &elencata)
{
    const qint64 riga = elencata.lungo(u"riga");
    // leggi() throws if the row is gone; the comparison catches a row number that now belongs to
    // another application.
    const Presentata domanda = leggi(db, riga);
    esigi(domanda.cdMatr() == elencata.intero(u"cd_matr")
              && domanda.dati.testo(u"nr_protocollo") == elencata.testo(u"nr_protocollo"),
          u"La domanda non è più in archivio!"_s);
    return riga;
}
