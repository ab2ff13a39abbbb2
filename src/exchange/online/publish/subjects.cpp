/*
 * Publishes practices, companies and groups, each with the rows that hang from it. For each key
 * perOgnuno reads a record from the register and passes it to a lambda, which ends in pubblica: a
 * ceased subject is removed, any other is written and its dependent rows are replaced, in one
 * transaction on the service. The queries name their columns as the service does, so rows pass
 * over without a mapping; the first two columns of a subject serve this code alone. Groups are
 * tied to their parents in a second pass.
 */
#include "exchange/online/publish/other_registers.h"

#include "registers/common/people/member.h"

// Companies, practices and groups: the service keeps them all in the table Soggetto.
namespace Sorvane {

namespace {

// What the queries below read first, before the service's columns.
enum { Tipo, Cessato, PrimaColonna };

std::optional<Record> leggiStudio(Giro &giro, int gruppo)
{
    // A practice with a non-empty cd_stato_attuale is a company, type T, and any other is type S
    // with its STP_ columns blank or NULL. Both cease on the day of dt_cessazione itself, not the
    // day after; a company also counts as ceased in any state but IS, whatever its dates.
    return giro.db.primaRiga(
        u"SELECT IIF(stp, 'T', 'S'), date(dt_cessazione) <= ?2 OR (stp AND cd_stato_attuale <> 'IS'), "
        "IIF(stp, CAST(IFNULL(nr_sezione, '') AS TEXT), '') AS STP_NumIscrizione, "
        "IIF(stp, date(dt_iscrizione), NULL) AS STP_DataIscrizione, "
        "IIF(stp, ds_oggetto_prof, '') AS STP_OggettoProfessionale, IIF(stp, ds_cciaa, '') AS "
        "STP_NumIscrCameraCommercio, "
        "IFNULL(ds_descrizione, '') AS Denominazione, IFNULL(cd_fiscale, '') AS codicefiscale, "
        "IFNULL(cd_iva, '') AS PartitaIVA, IFNULL(ds_internet, '') AS email, IFNULL(ds_legalmail, '') AS pec, "
        "IFNULL(ds_indirizzo, '') AS indirizzo, IFNULL(cd_provincia, '') AS provincia, "
        "IFNULL(ds_localita, '') AS Localita, IFNULL(cd_cap, '') AS cap, IFNULL(nr_telefono, '') AS telefono1, "
        "IFNULL(nr_telefono2, '') AS telefono2, IFNULL(nr_telefono3, '') AS Telefono3, IFNULL(nr_fax, '') AS Fax1, "
        "IFNULL(nr_fax2, '') AS Fax2, IFNULL(nr_fax3, '') AS Fax3, IFNULL(ds_sitoweb, '') AS sitoweb, "
        "date(dt_istituzione) AS DataIstituzione, date(dt_cessazione) AS DataCessazione, IFNULL(ds_note, '') AS note "
        "FROM (SELECT *, IFNULL(cd_stato_attuale, '') <> '' AS stp FROM associati WHERE cd_gruppo = ?1)"_s,
        gruppo, giro.sessione.dialogo.oggi());
}

std::vector<Record> soci(Giro &giro, int gruppo)
{
    // cd_classe lets just one of the three joins match, so COALESCE picks the person or body it
    // points to, and a member found in none of them is left out. IS NOT TRUE keeps those without a
    // closing date, for whom the comparison is NULL. The order of the CASE decides between roles:
    // a legal representative who also invests is shown as the former.
    return giro.db.tutte(
        u"SELECT COALESCE(r.ds_cognome, s.ds_cognome, '') AS Cognome, COALESCE(r.ds_nome, s.ds_nome, '') AS Nome, "
        "IFNULL(e.ds_ente, '') AS Denominazione, COALESCE(r.cd_fiscale, s.cd_fiscale, e.cd_fiscale, '') AS "
        "codicefiscale, "
        "CASE WHEN Fl_legale_rapp THEN 'Legale rappresentante' WHEN Fl_socio_invest THEN 'Socio investitore' "
        "WHEN fl_socio_tecnico THEN 'Socio tecnico' END AS Carica FROM componenti_associati c "
        "LEFT JOIN ragioniere r ON c.cd_classe = 'C' AND r.cd_matr = c.cd_matr "
        "LEFT JOIN simpatizzante s ON c.cd_classe = 'S' AND s.cd_matr = c.cd_matr "
        "LEFT JOIN enti e ON c.cd_classe = 'E' AND e.cd_ente = c.cd_matr "
        "WHERE c.cd_gruppo = ? AND NOT Fl_non_socio AND (date(c.dt_cessazione) <= ?) IS NOT TRUE "
        "AND COALESCE(r.cd_matr, s.cd_matr, e.cd_ente) IS NOT NULL AND NOT %1 ORDER BY 1, 2, 3"_s.arg(
            sqlDeceduto(u"r.")),
        gruppo, giro.sessione.dialogo.oggi());
}

std::optional<Record> leggiGruppo(Giro &giro, int gruppo)
{
    // Type and ceased must stay the first two columns, as they are read by position.
    // IdSoggettoPadre is written as 0 each time, so publishing a group again undoes its link until
    // collegaAiPadri restores it.
    return giro.db.primaRiga(
        u"SELECT 'G', date(dt_cessazione) <= ?2 OR fl_annullamento, cd_tipo AS IDTipoGruppo, "
        "IFNULL(t.ds_descrizione, '') AS DescrizioneTipoGruppo, IFNULL(g.ds_descrizione, '') AS Denominazione, "
        "IFNULL(ds_internet, '') AS email, IFNULL(ds_indirizzo, '') AS indirizzo, IFNULL(cd_provincia, '') AS "
        "provincia, "
        "IFNULL(ds_localita, '') AS Localita, IFNULL(cd_cap, '') AS cap, IFNULL(nr_telefono, '') AS telefono1, "
        "IFNULL(nr_fax, '') AS Fax1, date(dt_istituzione) AS DataIstituzione, date(dt_cessazione) AS DataCessazione, "
        "0 AS IdSoggettoPadre FROM gruppi g LEFT JOIN tb_gruppi t ON t.cd_codice = g.cd_tipo WHERE cd_gruppo = ?1"_s,
        gruppo, giro.sessione.dialogo.oggi());
}

std::vector<Record> componenti(Giro &giro, int gruppo)
{
    // Here class P stands for trainees, and there is no class E as in soci. Closing dates are not
    // looked at either.
    return giro.db.tutte(
        u"SELECT COALESCE(r.ds_cognome, s.ds_cognome, p.ds_cognome, '') AS Cognome, "
        "COALESCE(r.ds_nome, s.ds_nome, p.ds_nome, '') AS Nome, "
        "COALESCE(r.cd_fiscale, s.cd_fiscale, p.cd_fiscale, '') AS codicefiscale, "
        "IFNULL(c.ds_carica, '') AS Carica FROM componenti c "
        "LEFT JOIN ragioniere r ON c.cd_classe = 'C' AND r.cd_matr = c.cd_matr "
        "LEFT JOIN simpatizzante s ON c.cd_classe = 'S' AND s.cd_matr = c.cd_matr "
        "LEFT JOIN praticante p ON c.cd_classe = 'P' AND p.cd_matr = c.cd_matr "
        "WHERE c.cd_gruppo = ? AND COALESCE(r.cd_matr, s.cd_matr, p.cd_matr) IS NOT NULL AND NOT %1 ORDER BY 1, 2"_s
            .arg(sqlDeceduto(u"r.")),
        gruppo);
}

std::vector<Record> riunioni(Giro &giro, int gruppo)
{
    return giro.db.tutte(u"SELECT datetime(cd_data) AS Data, IFNULL(cd_note, '') AS note FROM gruppi_calendario "
                         "WHERE cd_gruppo = ? ORDER BY 1"_s,
                         gruppo);
}

RigheRemote righeDi(Giro &giro, const QString &tipo)
{
    // The type is part of the filter because IdAlbo alone is ambiguous: practices and groups are
    // numbered in different tables, so 12 may be one of each.
    return {giro,
            u"Soggetto"_s,
            u"IdAlbo"_s,
            {{u"CodTipoSoggetto"_s, tipo}},
            tipo == u"G" ? u"dei gruppi"_s : u"degli studi associati e STP"_s};
}

// Only inserts: the subject must have been emptied first, as pubblica does, or its rows would
// double at each run.
void aggiungi(Giro &giro, const QString &tabella, int IdSoggetto, const std::vector<Record> &righe)
{
    inserisciTutte(giro.cnn, tabella, valoriDi(righe),
                   con({{u"IdSoggetto"_s, IdSoggetto}}, firmaInserimento(giro.sessione)));
}

void togli(Giro &giro, RigheRemote &righe, int gruppo)
{
    const std::optional<int> presente = righe.id(gruppo);
    if (!presente)
        return; // most that have ceased
    // The dependent rows and the subject go together: after an error halfway, the service is not
    // left with a subject stripped of its members.
    Transazione transazione(giro.cnn);
    svuotaSoggetto(giro.cnn, *presente);
    righe.elimina(gruppo);
    transazione.conferma();
}

// With what hangs from it. One that has ceased goes.
void pubblica(Giro &giro, RigheRemote &righe, int gruppo, const Record &soggetto,
              const std::function<void(int IdSoggetto)> &dipendenti)
{
    if (soggetto.vero(int(Cessato)))
        return togli(giro, righe, gruppo);
    Transazione transazione(giro.cnn);
    // A subject already there is emptied of its members and dates, which are then written afresh
    // instead of being compared one by one.
    if (const std::optional<int> presente = righe.id(gruppo))
        svuotaSoggetto(giro.cnn, *presente);
    // The subject is written before its dependents because they need its id. PrimaColonna skips
    // the type and the ceased flag, which are not columns of the service.
    dipendenti(righe.scrivi(gruppo, valoriDi(soggetto, PrimaColonna)));
    transazione.conferma();
}

// Once all are there, as a group may come before its parent. One whose parent is not published stands at the top.
void collegaAiPadri(Giro &giro, const QVariantList &chiavi)
{
    // Looks both ways from the published groups. If only 5 was published, with parent 2 and child
    // 9, both 5 and 9 are selected: 5 has just had its link reset to 0, and 9 may point to a
    // parent that has gone or has a new id.
    const std::vector<Record> figli =
        giro.db.tutte(u"SELECT cd_gruppo, cd_gruppo_padre, ds_descrizione FROM gruppi WHERE cd_gruppo_padre > 0 "
                      "AND (cd_gruppo IN (SELECT value FROM json_each(?1)) "
                      "OR cd_gruppo_padre IN (SELECT value FROM json_each(?1)))"_s,
                      comeElenco(chiavi));
    if (figli.empty())
        return;
    // Looked up again rather than taken from pubblicaGruppi, after all the groups have been
    // written.
    const RigheRemote righe = righeDi(giro, u"G"_s);
    for (const Record &figlio : figli) {
        giro.tenta(figlio.testo(2), [&] {
            // A child that is not on the service matches no row, and nothing happens.
            giro.cnn.esegui(
                u"UPDATE Soggetto SET IdSoggettoPadre = ? WHERE CodCliente = ? AND IdAlbo = ? AND CodTipoSoggetto = 'G'"_s,
                righe.id(figlio.intero(1)).value_or(0), giro.CodCliente, figlio.intero(0));
        });
    }
}

} // namespace

void svuotaSoggetto(Database &cnn, int IdSoggetto)
{
    cnn.esegui(u"DELETE FROM SoggettoComponente WHERE IdSoggetto = ?"_s, IdSoggetto);
    cnn.esegui(u"DELETE FROM SoggettoData WHERE IdSoggetto = ?"_s, IdSoggetto);
}

int pubblicaStudi(Giro &giro, const QVariantList &chiavi, SegniWeb &segni)
{
    // Leaves before righeDi, which would query the service for nothing.
    if (chiavi.isEmpty())
        return 0;
    RigheRemote societa = righeDi(giro, u"T"_s);
    RigheRemote studi = righeDi(giro, u"S"_s);
    return perOgnuno(giro, chiavi, segni,
                     {u"Esportazione Studi"_s, [&](int gruppo) { return leggiStudio(giro, gruppo); },
                      [&](int gruppo, const Record &studio) {
                          const bool stp = studio.testo(int(Tipo)) == u"T";
                          togli(giro, stp ? studi : societa, gruppo); // it may have been the other kind
                          // False leaves the practice marked, so it is taken up again once its
                          // option is on. The removal above has already been done by then: a
                          // practice that changed kind leaves its old place even if the new kind
                          // is not published.
                          if (!(stp ? giro.opzioni.flSTP : giro.opzioni.FlStudiAssociati))
                              return false;
                          pubblica(giro, stp ? societa : studi, gruppo, studio,
                                   [&](int id) { aggiungi(giro, u"SoggettoComponente"_s, id, soci(giro, gruppo)); });
                          return true;
                      }});
}

int pubblicaGruppi(Giro &giro, const QVariantList &chiavi, SegniWeb &segni)
{
    if (chiavi.isEmpty())
        return 0;
    RigheRemote righe = righeDi(giro, u"G"_s);
    const int pubblicati = perOgnuno(giro, chiavi, segni,
                                     {u"Esportazione Gruppi"_s, [&](int chiave) { return leggiGruppo(giro, chiave); },
                                      [&](int chiave, const Record &gruppo) {
                                          pubblica(giro, righe, chiave, gruppo, [&](int id) {
                                              aggiungi(giro, u"SoggettoComponente"_s, id, componenti(giro, chiave));
                                              aggiungi(giro, u"SoggettoData"_s, id, riunioni(giro, chiave));
                                          });
                                          return true;
                                      }});
    // Runs even when the user stopped the loop, so the groups already rewritten get their parents
    // back. It receives all the keys, not just those published.
    collegaAiPadri(giro, chiavi);
    return pubblicati;
}

} // namespace Sorvane
