/*
 * Adds the correspondence lists, one dossier and last year's three resolutions as fixed rows. It
 * needs what earlier steps have stored: the first list takes members from ragioniere, and the
 * dossier gathers protocol entries by their notes.
 */
#include "sample/site.h"

void aggiungiArchiviProtocollo(Cantiere &cantiere)
{
    Database &db = cantiere.db;
    // The UPDATE on prot_registrazione must come straight after the INSERT into fascicoli: after
    // another insert, last_insert_rowid() would give the id of a different row.
    db.eseguiTutti(
        u"INSERT INTO prot_liste VALUES (1, 'Consiglio Direttivo'), (2, 'Enti del territorio');"
        "INSERT INTO prot_lista_componenti (id, id_componente, tipo_componente) "
        "SELECT 1, cd_matr, 'A' FROM ragioniere WHERE cd_stato_attuale = 'IS' ORDER BY cd_matr LIMIT 7;"
        "INSERT INTO prot_lista_componenti (id, id_componente, tipo_componente) "
        "VALUES (1, 3, 'C'), (2, 1, 'C'), (2, 2, 'C'), (2, 8, 'C'), (2, 9, 'C');"
        "UPDATE prot_corrispondenti SET attenzione = 'Segreteria di Presidenza' WHERE id = 3;"

        "INSERT INTO fascicoli (id_fascicolo_rif, ds_fascicolo) VALUES (1, 'Convocazioni');"
        "UPDATE prot_registrazione SET id_fascicolo = last_insert_rowid() WHERE note LIKE 'Convocazione assemblea%' "
        "AND id_prot <= 60;"

        "INSERT INTO delib_contenuti VALUES (1, 'Bilancio'), (2, 'Iscrizioni'), (3, 'Quote'), (4, 'Formazione');"_s);

    const std::vector<std::pair<QString, QList<int>>> delibere{
        {u"Approvazione del bilancio preventivo e determinazione della quota annuale"_s, {1, 3}},
        {u"Nuove iscrizioni e trasferimenti"_s, {2}},
        {u"Programma dei corsi di aggiornamento"_s, {4}}};
    int numero = 0;
    for (const auto &[oggetto, argomenti] : delibere) {
        // ++numero counts before the next line reads it: with oggi in 2026 the first is 1/2025 of
        // 12 March, the third 3/2025 of 12 September. A fifth would ask for month 15 and get an
        // invalid date.
        const QDate data(cantiere.misura.oggi.year() - 1, 3 * ++numero, 12);
        const QString delibera = u"%1/%2"_s.arg(numero).arg(data.year());
        db.esegui(u"INSERT INTO delib_registrazione (delibera, dt_delibera, note, Username) "
                  "VALUES (?, ?, ?, 'SEGRETERIA1')"_s,
                  delibera, data, oggetto);
        for (const int argomento : argomenti)
            db.esegui(u"INSERT INTO delib_reg_contenuti (delibera, id_contenuti) VALUES (?, ?)"_s, delibera, argomento);
    }
}
