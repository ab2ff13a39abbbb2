/*
 * Reads the rows that belong to a member from the register and puts them on the service in place
 * of those there. The constructor loads the service's ids by register key; leggi uses them to
 * build one member's rows and the notes about them, and scrivi takes the results for several
 * members and replaces them table by table. A table that leggi leaves out isn't touched by scrivi,
 * so what the service has in it stays. The ids are read once, so an entry that the service gets
 * later isn't found by the same object.
 */
#include "exchange/online/publish/member_details.h"

#include "exchange/online/link/declared_keys.h"
#include "exchange/online/publish/declared.h"
#include "platform/database/unawaited.h"
#include "platform/values/format.h"
#include "registers/common/status/status_conditions.h"

namespace Sorvane {

RigheDipendenti::RigheDipendenti(Giro &giro)
    : m_giro(giro), m_tipoAttivita(VerificaTipoAttivita(giro.sessione, giro.opzioni))
{
    // Keeps the tenant's profiles that the register has either in its list or in somebody's
    // consents. If none is left, leggi leaves the table Privacy out altogether.
    for (const Record &profilo :
         giro.cnn.tutte(u"SELECT IDProfiloPrivacy FROM ProfiloPrivacy WHERE CodCliente = ?"_s, giro.CodCliente)) {
        if (giro.db.esiste(u"SELECT 1 FROM tb_privacy WHERE id = ?1 UNION ALL SELECT 1 FROM privacy WHERE id = ?1"_s,
                           profilo.intero(0)))
            m_profili << profilo.intero(0);
    }
    // The order of the two columns matters: codici takes the first as the key and the second as
    // the id.
    m_titoli =
        codici(u"SELECT cd_titolo, IDLcTitoloStudio FROM LC_TitoloStudio WHERE CodCliente = ?"_s, {giro.CodCliente});
    const QString lista = u"SELECT KeyKestrova, IDRigaCombo FROM LC_AltriDati WHERE CodCliente = ? AND TipoCombo = ?"_s;
    m_occupazioni = codici(lista, {giro.CodCliente, comboOccupazioni});
    m_attivita = codici(lista, {giro.CodCliente, comboAttivita});
}

RigheDipendenti::Codici RigheDipendenti::codici(const QString &sql, const QVariantList &valori) const
{
    Codici trovati;
    for (const Riga &riga : m_giro.cnn.righe(sql, valori)) {
        // An entry without a key can't be matched with anything in the register. Equal keys are
        // both kept, so that cerca can see that a key is ambiguous.
        if (!riga.nullo(0))
            trovati.insert(comeSulServer(riga.testo(0)), riga.intero(1));
    }
    return trovati;
}

// Gives an id only if the key has exactly one. With none, or with two such as 7 and 9, the user
// gets the message and the caller leaves the row out rather than pick one. Both sides of the
// comparison go through comeSulServer, here and in codici.
std::optional<int> RigheDipendenti::cerca(const Codici &codici, const QString &chiave, const QString &errore) const
{
    const QList<int> trovati = codici.values(comeSulServer(chiave));
    if (trovati.size() == 1)
        return trovati.first();
    m_giro.segnala(errore);
    return std::nullopt;
}

RigheDipendenti::Lette RigheDipendenti::leggi(const Record &iscritto) const
{
    const int cdMatr = iscritto.intero(u"cd_matr");
    Lette lette;
    std::vector<Valori> titoliInviati;
    std::vector<Valori> altriInviati;
    // indirizzi also fills indirizzoPredefinito, which stays empty if no further address is marked
    // for post.
    lette.tabelle.emplace_back(u"Indirizzo"_s, indirizzi(cdMatr, lette.indirizzoPredefinito));
    lette.daAnnotare.emplace_back(u"SorvaneIndirizzo"_s, lette.tabelle.back().second);
    // Without a known profile an empty list would be wrong here: the table must be missing, not
    // empty, for scrivi to pass it by.
    if (!m_profili.isEmpty()) {
        lette.tabelle.emplace_back(u"Privacy"_s, consensi(cdMatr));
        lette.daAnnotare.emplace_back(u"SorvanePrivacy"_s, lette.tabelle.back().second);
    }
    if (m_giro.opzioni.FlTitoloDiStudio)
        lette.tabelle.emplace_back(u"AnagraficaTitoloStudio"_s, titoli(cdMatr, titoliInviati));
    if (m_giro.opzioni.FlSezioneSettore)
        lette.tabelle.emplace_back(u"AnagraficaSezioneSettore"_s, settori(iscritto));
    // Has no option check of its own because altriDati tests its two options itself. With both off
    // the list is empty, and scrivi then deletes without inserting.
    lette.tabelle.emplace_back(u"AnagraficaAltriDati"_s, altriDati(cdMatr, altriInviati));
    // Titles and declared entries are noted apart from the rows that are sent: the service wants
    // its own ids, the notes the register's keys. With the option for titles off, an empty list is
    // noted.
    lette.daAnnotare.emplace_back(u"SorvaneTitoloStudio"_s, titoliInviati);
    lette.daAnnotare.emplace_back(u"SorvaneAltriDati"_s, altriInviati);
    return lette;
}

// Gathers the rows by table first, so the number of statements depends on the tables and not on
// the members. For three members of whom one is new, a table gets one DELETE for two ids and one
// insertion with the rows of all three.
void RigheDipendenti::scrivi(const std::vector<DaScrivere> &tutti) const
{
    struct Insieme
    {
        QVariantList presenti; // whose rows are replaced
        std::vector<Valori> righe;
    };
    std::map<QString, Insieme> insiemi;
    for (const auto &[lette, IDAnagrafica, nuovo] : tutti) {
        for (const auto &[tabella, righe] : lette->tabelle) {
            Insieme &insieme = insiemi[tabella];
            // A new member has no rows there yet, so there is nothing to delete for him.
            if (!nuovo)
                insieme.presenti << IDAnagrafica;
            // The id is added only here; leggi builds its rows without knowing it.
            for (const Valori &riga : righe)
                insieme.righe.push_back(con(riga, {{u"IDAnagrafica"_s, IDAnagrafica}}));
        }
    }
    for (const auto &[tabella, insieme] : insiemi) {
        const auto &[presenti, righe] = insieme;
        if (!presenti.isEmpty()) {
            Condizione loro = traValori(u"IDAnagrafica"_s, presenti);
            // consensi reads just these profiles. Without the condition the rows of other profiles
            // would be deleted and not written again.
            if (tabella == u"Privacy")
                loro += eAnche(traValori(u"IDProfiloPrivacy"_s, m_profili));
            // Must come before the insertion, whose rows carry the same ids and would be deleted
            // too.
            eseguiSenzaAttesa(m_giro.cnn, u"DELETE FROM %1 WHERE %2"_s.arg(tabella, loro.testo), loro.valori);
        }
        inserisciTutte(m_giro.cnn, tabella, righe, firmaInserimento(m_giro.sessione));
    }
}

// What an address doesn't have at all is Null; what it has but nobody filled in, an empty text.
std::vector<Valori> RigheDipendenti::indirizzi(int cdMatr, QString &predefinito) const
{
    const Edizione &edizione = m_giro.sessione.edizione;
    // Office ('S'), home ('R') and up to three further addresses, which are numbered in the order
    // of progressivo_recapito: of 4, 7, 9 and 12 the first three become "1", "2" and "3", and 12
    // isn't sent. UNION ALL matches columns by position and takes the names from the first SELECT,
    // so a new column needs the same place in each part. The last part is wrapped in a subquery
    // because SQLite allows ORDER BY and LIMIT only after the whole compound.
    std::vector<Valori> righe = valoriDi(m_giro.db.tutte(
        u"SELECT 'S' AS CodTipoIndirizzo, NULL AS ProgressivoIndirizzoAlbo, 0 AS invio, "
        "IIF(?2, IFNULL(cd_tipo_indirizzo_studio, ''), NULL) AS tipo, IFNULL(ds_presso_studio, '') AS Presso, "
        "IFNULL(ds_ind_studio, '') AS indirizzo, IFNULL(ds_comune_studio, '') AS Comune, "
        "IIF(?3, IFNULL(ds_localita_studio, ''), NULL) AS Frazione, IFNULL(cd_cap_studio, '') AS cap, "
        "IFNULL(cd_sg_prov_studio, '') AS provincia, IFNULL(nr_tl_studio, '') AS Tel1, IFNULL(nr_tl_studio2, '') AS "
        "Tel2, "
        "IFNULL(nr_tl_studio3, '') AS Tel3, IFNULL(nr_fax_studio, '') AS Fax1, IFNULL(nr_fax_studio2, '') AS Fax2, "
        "IFNULL(nr_fax_studio3, '') AS Fax3 FROM ragioniere WHERE cd_matr = ?1 "
        "UNION ALL SELECT 'R', NULL, 0, NULL, NULL, IFNULL(ds_ind_res, ''), IFNULL(ds_comune_res, ''), "
        "IIF(?3, IFNULL(ds_localita_res, ''), NULL), IFNULL(cd_cap_res, ''), IFNULL(cd_sg_prov_res, ''), "
        "IFNULL(nr_tl_res, ''), IFNULL(nr_tl_res2, ''), NULL, IFNULL(nr_fax_res, ''), IFNULL(nr_fax_res2, ''), NULL "
        "FROM ragioniere WHERE cd_matr = ?1 "
        "UNION ALL SELECT * FROM (SELECT CAST(row_number() OVER (ORDER BY progressivo_recapito) AS TEXT), "
        "progressivo_recapito, flg_invio_corr, NULL, IFNULL(ds_presso, ''), IFNULL(ds_indirizzo, ''), "
        "IFNULL(ds_localita, ''), NULL, IFNULL(cd_cap, ''), IFNULL(cd_provincia, ''), IFNULL(nr_telefono, ''), NULL, "
        "NULL, "
        "IFNULL(nr_fax, ''), NULL, NULL FROM altri_recapiti WHERE cd_classe = 'C' AND cd_matr = ?1 "
        "ORDER BY progressivo_recapito LIMIT 3)"_s,
        cdMatr, edizione.e({u"FALCORIN"}), edizione.e({u"SOLVARIS"})));
    for (Valori &riga : righe) {
        // take removes the mark, so that it doesn't go to the service as a column. Office and home
        // have 0 there; if several further addresses are marked, the last one counts.
        if (riga.take(u"invio"_s).toBool())
            predefinito = riga.value(u"CodTipoIndirizzo"_s).toString();
    }
    return righe;
}

// What he has refused online stays refused there until the office decides on it.
std::vector<Valori> RigheDipendenti::consensi(int cdMatr) const
{
    // json_each turns the list of profiles into rows, so one placeholder serves for however many
    // there are. The aliases that begin with "Aut" are also looked up in SorvanePrivacy below and
    // have to match its columns.
    std::vector<Valori> righe = valoriDi(m_giro.db.tutte(
        u"SELECT ? AS CodClienteProfiloPrivacy, id AS IDProfiloPrivacy, aut_studio AS AutIndStudio, aut_res AS "
        u"AutIndRes, "
        "aut_tel_studio1 AS AutTelStudio1, aut_tel_studio2 AS AutTelStudio2, aut_tel_studio3 AS AutTelStudio3, "
        "aut_tel_res1 AS AutTelRes1, aut_tel_res2 AS AutTelRes2, aut_fax_studio1 AS AutFaxStudio1, "
        "aut_fax_studio2 AS AutFaxStudio2, aut_fax_studio3 AS AutFaxStudio3, aut_fax_res1 AS AutFaxRes1, "
        "aut_fax_res2 AS AutFaxRes2, aut_email AS AutEmail, aut_legalmail AS AutLegalMail, aut_cd_fiscale AS AutCF, "
        "aut_foto AS AutFoto FROM privacy WHERE classe = 'C' AND cd_matr = ? AND id IN (SELECT value FROM json_each(?))"_s,
        m_giro.CodCliente, cdMatr, comeElenco(m_profili)));
    // Looks at his latest change in state N or S. If he has none, MAX gives Null, no row matches
    // and the register's consents stand.
    for (const Record &sua :
         m_giro.db.tutte(u"SELECT * FROM SorvanePrivacy WHERE IdAggiornamento = (SELECT MAX(IdAggiornamento) "
                         "FROM SorvaneAnagrafica WHERE CDMATR = ? AND Stato IN ('N', 'S'))"_s,
                         cdMatr)) {
        for (Valori &riga : righe) {
            if (riga[u"IDProfiloPrivacy"_s] != sua.valore(u"IDProfiloPrivacy"))
                continue;
            // This can only take consents away: 1 in the register and 0 online gives 0, while 0 in
            // the register stays 0 whatever he has chosen online. The range yields pairs of
            // references, so the assignment reaches the row itself.
            for (auto [colonna, concesso] : riga.asKeyValueRange()) {
                if (colonna.startsWith(u"Aut") && !sua.vero(colonna))
                    concesso = 0;
            }
        }
    }
    return righe;
}

std::vector<Valori> RigheDipendenti::titoli(int cdMatr, std::vector<Valori> &daAnnotare) const
{
    const QString errore =
        u"Errore nell'aggiornamento dei titoli di studio: titolo di studio non trovato sulla tabella 'LC_TitoloStudio'!"_s;
    std::vector<Valori> righe;
    for (const Record &titolo :
         m_giro.db.tutte(u"SELECT cd_titolo, data_titolo_studio, ds_votazione, ds_istituto, ds_citta, progressivo, "
                         "tipo_studio, ds_matricola FROM titolo_studio_rag WHERE cd_matr = ? ORDER BY progressivo"_s,
                         cdMatr)) {
        // A title without a clear id is neither sent nor noted; the others still are.
        const std::optional<int> id = cerca(m_titoli, titolo.testo(0), errore);
        if (!id)
            continue;
        // Starts at column 1 to leave out cd_titolo, the register's key, for which the service's
        // id is put in.
        righe.push_back(con(valoriDi(titolo, 1), {{u"IDLcTitoloStudio"_s, *id}}));
        Valori &nota = daAnnotare.emplace_back(
            Valori{{u"Progressivo"_s, titolo.valore(u"progressivo")}, {u"CdTitolo"_s, titolo.valore(0)}});
        // Noted under the names of the staging table, since annotaInLinea drops columns that the
        // table doesn't have.
        for (const DettaglioTitolo &dettaglio : dettagliTitolo)
            nota.insert(dettaglio.inLinea, titolo.valore(dettaglio.colonna));
    }
    return righe;
}

std::vector<Valori> RigheDipendenti::settori(const Record &iscritto) const
{
    const auto controlla = [&](QDate giorno, const QString &testo) {
        // A missing date passes. 01/01/1900 is accepted, 31/12/1899 is refused.
        esigi(!giorno.isValid() || giorno.year() >= 1900, testo + testoData(giorno) + u')');
    };
    const int cdMatr = iscritto.intero(u"cd_matr");
    std::vector<Valori> righe;
    for (const Record &settore :
         m_giro.db.tutte(u"SELECT DataIscr, Sezione, Settore, SessioneAbil, LuogoAbil, IstitutoAbil, VotoAbil, "
                         "date(DataAbil) AS dataabil, ProgressivoTS FROM Settori_Rag WHERE cd_matr = ?"_s,
                         cdMatr)) {
        QDate iscrizione = settore.data(u"DataIscr");
        controlla(settore.data(u"dataabil"), u"Attenzione, la data di abilitazione non è valida! ("_s);
        controlla(iscrizione, u"Attenzione, la data di abilitazione/iscrizione non è valida! ("_s);
        // For this edition a missing date is looked up in the member's events; the date found
        // there doesn't go through the check above.
        if (!iscrizione.isValid() && m_giro.sessione.edizione.e({u"NEBROVA"}))
            iscrizione = iscrizioneInSezione(cdMatr, settore.testo(u"Sezione"));
        // DataIscr must stay the first column of the query: starting at 1 leaves it out, and the
        // date as text takes its place.
        righe.push_back(con(valoriDi(settore, 1), {{u"dataIscr"_s, maiNullo(testoData(iscrizione))}}));
    }
    return righe;
}

QDate RigheDipendenti::iscrizioneInSezione(int cdMatr, const QString &sezione) const
{
    // The date of the decision comes before that of the event, and dt_iscrizione serves when no
    // event fits. The subquery stands ahead of the WHERE in the final statement, so its
    // placeholder for the section is bound before cdMatr.
    const QString ultima = Stato::ultimoEvento(u"COALESCE(evento.dt_dec_canc, evento.dt_evento)"_s, u"r.cd_matr"_s,
                                               u"evento.cd_evento = 'AL' AND evento.cd_tip_evento = 'IS' AND "
                                               "evento.cd_mot_evento NOT IN ('SO', 'RS') AND evento.\"Set\" = ?"_s,
                                               m_giro.sessione.dialogo.oggi());
    return m_giro.db
        .valore(u"SELECT COALESCE(%1, dt_iscrizione) FROM ragioniere r WHERE cd_matr = ?"_s.arg(ultima), sezione,
                cdMatr)
        .toDate();
}

std::vector<Valori> RigheDipendenti::altriDati(int cdMatr, std::vector<Valori> &daAnnotare) const
{
    const Sessione &sessione = m_giro.sessione;
    std::vector<Valori> righe;
    const auto aggiungi = [&](std::optional<int> id, const QString &TipoCombo, const VoceDichiarata &voce) {
        // cerca has already told the user, so the entry is skipped quietly.
        if (!id)
            return;
        righe.push_back({{u"IDRigaComboAltriDati"_s, *id}, {u"note"_s, voce.testo}});
        daAnnotare.push_back({{u"TipoCombo"_s, TipoCombo}, {u"chiave"_s, voce.chiave}, {u"Valore"_s, voce.testo}});
    };
    if (m_giro.opzioni.FlOccupazione) {
        const QString errore =
            u"Errore nell'aggiornamento delle occupazioni: occupazione non trovata sulla tabella 'LC_AltriDati'!"_s;
        // Only the key is passed on, so the note of an occupation is empty, unlike that of an
        // activity.
        for (const VoceDichiarata &voce : occupazioniDi(sessione, cdMatr))
            aggiungi(cerca(m_occupazioni, voce.chiave, errore), comboOccupazioni, {voce.chiave, {}});
    }
    // The occupations gathered so far are still returned.
    if (!m_giro.opzioni.FlAttivitaSpecifiche)
        return righe;
    for (const VoceDichiarata &voce : attivitaDi(sessione, m_tipoAttivita, cdMatr)) {
        const QString errore =
            sessione.edizione.e({u"DORVALIS"})
                ? u"Errore nell'aggiornamento delle attività: attività non trovata sulla tabella 'LC_AltriDati' (%1)!"_s
                      .arg(voce.chiave)
                : u"Errore nell'aggiornamento delle attività specifiche: attività specifica non trovata sulla tabella "
                  "'LC_AltriDati'!"_s;
        aggiungi(cerca(m_attivita, voce.chiave, errore), comboAttivita, voce);
    }
    return righe;
}

} // namespace Sorvane
