/*
 * Hands the participants of an exam to the outside, as a spreadsheet or as a report for the
 * ministry. Both count only candidates whose request has a sending date, so the two agree on who
 * takes part. The export runs its own query and writes the rows unchanged; the report gets a
 * filter instead and can be narrowed to one commission.
 */
#include "registers/exam/participants.h"

#include "platform/sheets/sheet_writer.h"
#include "prints/data/report_printing.h"

void Esami::EsportaEsamePartecipanti(Database &db, int esame, const QString &file)
{
    // The columns must keep the order of the headings below, because each row is written by
    // position. A request sent on 2024-03-01 for a traineeship ending on 2024-05-10 is marked as
    // still maturing; if the end is missing, the cell stays empty. The left joins keep candidates
    // who have no requirement on record.
    const std::vector<Record> partecipanti = db.tutte(
        u"SELECT ds_cognome, ds_nome, IIF(cd_matr < 0, 'Esterno', CAST(cd_matr AS TEXT)), dt_iscrizione, "
        "dt_fine_pratica, cd_fiscale, dt_nascita, ds_luogo_nascita, cd_prov_nascita, R.descrizione, "
        "IIF(dt_invio_richiesta < dt_fine_pratica, 'Requisito in corso di maturazione', NULL), "
        "IIF(fl_istruttoria, 'Istruttoria da definire', NULL), dt_invito_esame, dt_invio_richiesta, C.istituto, "
        "commissione, CASE cd_promosso WHEN 'S' THEN 'Promosso' WHEN 'N' THEN 'Non promosso' WHEN 'X' "
        "THEN 'Non presente' END, votazione, C.ds_note FROM esami_abilitazione_praticanti C "
        "LEFT JOIN praticante USING (cd_matr) LEFT JOIN tb_requisiti_prat R USING (cd_requisito) "
        "WHERE ID_esami_abilitazione = ? AND dt_invio_richiesta IS NOT NULL "
        "ORDER BY ds_cognome COLLATE nomi, ds_nome COLLATE nomi"_s,
        esame);
    // Checked before the writer is created, so an exam without requests ends with the message and
    // no sheet is begun.
    esigi(!partecipanti.empty(), u"Nessuna richiesta di partecipazione ricevuta\nEsportazione annullata!"_s, {},
          Icona::Avviso);
    ScrittoreFogli fogli(file);
    fogli.foglio(u"Partecipanti"_s, {{u"Cognome"_s},
                                     {u"Nome"_s},
                                     {u"NumIscrizione"_s},
                                     {u"Data Iscrizione"_s, Formato::Data},
                                     {u"Data Fine Pratica"_s, Formato::Data},
                                     {u"Codice Fiscale"_s},
                                     {u"Data Nascita"_s, Formato::Data},
                                     {u"Luogo Nascita"_s},
                                     {u"Provincia Nascita"_s},
                                     {u"Requisito"_s},
                                     {u"Tipo"_s},
                                     {u"Istruttoria"_s},
                                     {u"Data Invito Esame"_s, Formato::Data},
                                     {u"Data Invio Richiesta"_s, Formato::Data},
                                     {u"Istituto"_s},
                                     {u"Commissione"_s},
                                     {u"Esito"_s},
                                     {u"Votazione"_s},
                                     {u"Note"_s}});
    for (const Record &partecipante : partecipanti)
        fogli.riga(partecipante.valori());
    fogli.concludi();
}

Report Esami::perMinistero(const Sessione &sessione, int esame, const QString &commissione)
{
    Report report = Stampe::apriElenco(sessione, u"EsamiMinistero.rpt"_s, u"P");
    // The names in braces and Isnull belong to the report's own formula language, not to SQL.
    Condizione scelti{u"{esami_abilitazione_praticanti.ID_esami_abilitazione} = ? "
                      "AND not Isnull ({esami_abilitazione_praticanti.dt_invio_richiesta})"_s,
                      {esame}};
    // An empty commission adds no condition, and the report covers them all.
    if (!commissione.isEmpty())
        scelti += {u" AND {esami_abilitazione_praticanti.commissione} = ?"_s, {commissione}};
    report.seleziona(scelti);
    // Set in both cases, so the report receives this value even when no commission was chosen.
    report.imposta(u"IntestaCommissione"_s, commissione.isEmpty() ? u""_s : commissione);
    return report;
}
