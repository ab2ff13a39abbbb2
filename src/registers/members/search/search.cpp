/*
 * Turns the criteria of a register search into one SQLite statement, and describes them in words
 * for the user. The result's columns depend on the edition, the list and the status searched for;
 * the same columns serve istruzione, which searches, and istruzionePer, which fetches members
 * already known by key. The condition pieces are written to follow one another with AND, and only
 * registro supplies a start without it, so it has to come first after WHERE. Codes for sections
 * and sectors made by settoriRicerca are taken apart again by delSettore, so both must agree on
 * their layout.
 */
#include "registers/members/search/search.h"

#include "core/setting_names.h"
#include "registers/common/people/member.h"
#include "registers/common/people/registration_number.h"
#include "registers/common/status/sections.h"
#include "registers/common/status/status_conditions.h"

namespace {

// Columns of ragioniere in every edition's result.
const QStringList comuni{
    u"cd_matr"_s,
    u"nr_albo"_s,
    u"nr_collegio"_s,
    u"nr_elenco"_s,
    u"nr_sezione"_s,
    u"ds_cognome"_s,
    u"ds_nome"_s,
    u"ds_luogo_nascita"_s,
    u"cd_sesso"_s,
    u"cd_fiscale"_s,
    u"cd_partita_iva"_s,
    u"dt_decesso"_s,
    u"ds_presso_studio"_s,
    u"ds_ind_studio"_s,
    u"ds_comune_studio"_s,
    u"cd_cap_studio"_s,
    u"cd_sg_prov_studio"_s,
    u"nr_tl_studio"_s,
    u"nr_tl_studio2"_s,
    u"nr_tl_studio3"_s,
    u"ds_ind_res"_s,
    u"ds_comune_res"_s,
    u"cd_cap_res"_s,
    u"cd_sg_prov_res"_s,
    u"nr_tl_res"_s,
    u"nr_tl_res2"_s,
    u"ds_internet"_s,
    u"ds_internet2"_s,
    u"ds_legalmail"_s,
    u"ds_legalmail2"_s,
    u"fl_spedizione"_s,
    u"Set"_s,
    u"dt_nascita"_s,
    u"dt_prima_iscrizione"_s,
    u"cd_stato_attuale"_s,
    u"cd_stato_elenco"_s,
    u"fl_iscritto_elenco"_s,
};

// What only some editions show. "a=b": the column b under the name a.
const QHash<QString, QStringList> propri{
    {u"DORVALIS"_s,
     {u"dt_anzianita"_s, u"ds_assicurazione"_s, u"nr_assicurazione_massimale"_s, u"fl_revisore_conta"_s, u"fl_ctg"_s,
      u"fl_perito_tribunale"_s, u"fl_gestore_crisi"_s, u"fl_non_esercente"_s, u"dt_fine_attivita"_s,
      u"dt_ripresa_attivita"_s, u"ds_ordine"_s, u"cd_ordine"_s, u"dt_ordine"_s, u"Settori"_s}},
    {u"MERIDANT"_s, {u"dt_anzianita"_s, u"fl_revisore_conta"_s}},
    {u"SOLVARIS"_s,
     {u"ds_linkedin"_s, u"legge818"_s, u"fl_legge81/08"_s, u"legge46/90"_s, u"collaud_opere"_s,
      u"fl_certificatore_energetico"_s, u"fl_ctg"_s, u"fl_perito_tribunale"_s, u"fl_prof_tempo_pieno"_s, u"ds_ordine"_s,
      u"cd_ordine"_s, u"dt_ordine"_s, u"Settori"_s}},
    {u"FALCORIN"_s,
     {u"legge818"_s, u"fl_legge81/08"_s, u"legge46/90"_s, u"collaud_opere"_s, u"fl_certificatore_energetico"_s,
      u"fl_ctg"_s, u"perito_penale"_s, u"fl_prof_tempo_pieno"_s, u"ds_ordine"_s, u"cd_ordine"_s, u"dt_ordine"_s,
      u"Settori"_s}},
    {u"QUINTAVE"_s, {u"legge818"_s, u"cd_ordine"_s, u"dt_ordine"_s, u"Settori"_s}},
    {u"LUMERADO"_s,
     {u"dt_anzianita"_s, u"matr_iscr_eppi"_s, u"ds_assicurazione"_s, u"nr_assicurazione_massimale"_s,
      u"fl_non_esercente"_s, u"dt_fine_attivita"_s, u"dt_ripresa_attivita"_s, u"legge818"_s, u"fl_legge81/08"_s,
      u"fl_certificatore_energetico"_s, u"fl_acustica"_s, u"fl_ctg"_s, u"fl_perito_tribunale"_s, u"ds_ordine"_s,
      u"cd_ordine"_s, u"dt_ordine"_s}},
    {u"TESSAVORNE"_s,
     {u"dt_anzianita"_s, u"matr_iscr_eppi"_s, u"ds_assicurazione"_s, u"nr_assicurazione_massimale"_s, u"legge818"_s,
      u"fl_legge81/08"_s, u"fl_certificatore_energetico"_s, u"fl_acustica"_s, u"fl_ctg"_s,
      u"fl_perito_tribunale=fl_ct"_s, u"cd_ordine"_s, u"dt_ordine"_s}},
    {u"CARVENTI"_s, {u"fl_ctg"_s, u"fl_perito_tribunale"_s, u"Nr_SezioneBis"_s, u"SetBis"_s}},
    {u"GALDRONE"_s, {u"fl_ctg"_s, u"fl_perito_tribunale"_s, u"Nr_SezioneBis"_s, u"SetBis"_s}},
    {u"NEBROVA"_s, {u"Settori"_s, u"Nr_SezioneBis"_s, u"SetBis"_s, u"cd_categoria"_s}},
    {u"ZORVANTE"_s,
     {u"fl_psicoterapia"_s, u"fl_giudice_onorario=fl_ctg"_s, u"ds_ordine"_s, u"cd_ordine"_s, u"dt_ordine"_s}},
};

// Both parts go through identificatore because names such as Set, an SQL keyword, or
// fl_legge81/08, with its slash, can't stand bare in a statement.
RicercaAlbo::Colonna colonnaRagioniere(const QString &nome)
{
    // For "fl_perito_tribunale=fl_ct" the origin is fl_ct and the name fl_perito_tribunale.
    // Without an equals sign the origin is empty and the name serves as the column too.
    const QString origine = nome.section(u'=', 1);
    return {nome.section(u'=', 0, 0), u"ragioniere."_s + identificatore(origine.isEmpty() ? nome : origine)};
}

QString elencoColonne(const std::vector<RicercaAlbo::Colonna> &colonne)
{
    QStringList testi;
    for (const RicercaAlbo::Colonna &colonna : colonne)
        testi << colonna.espressione + u" AS "_s + identificatore(colonna.nome);
    return testi.join(u", "_s);
}

} // namespace

// Lists the result's columns in order: the computed ones first, then those of ragioniere that all
// editions share, then the edition's own. The search and istruzionePer both select exactly this
// list, so their rows have the same shape.
std::vector<RicercaAlbo::Colonna> RicercaAlbo::colonne(const Sessione &sessione) const
{
    const Edizione &edizione = sessione.edizione;
    QString iscrizione = NumeroIscrizione::espressione(sessione, u"C");
    // These editions get the number as an integer instead of text. SQLite casts an empty text to
    // 0, which NULLIF then turns into NULL.
    if (edizione.e({u"LUMERADO", u"TESSAVORNE", u"BELMIRAX"}))
        iscrizione = u"NULLIF(CAST("_s + iscrizione + u" AS INTEGER), 0)"_s; // an applicant has none

    // elencoSpeciale decides which enrolment date and which status code are shown. The CASE
    // expressions have no ELSE, so a member who isn't cancelled has a NULL DtCancellazione, and a
    // status code other than the three gives a NULL Status.
    std::vector<Colonna> colonne{
        {u"NrIscrizione"_s, iscrizione},
        colonnaRagioniere(elencoSpeciale ? u"dt_iscrizione_elenco"_s : u"dt_iscrizione"_s),
        {u"cognome_nome"_s, u"(ragioniere.ds_cognome || '  ' || COALESCE(ragioniere.ds_nome, ''))"_s},
        {u"Deceduto"_s, sqlDeceduto(u"ragioniere.")},
        {u"DtCancellazione"_s,
         u"CASE WHEN stato_attuale.cd_tip_evento_al = 'CA' THEN stato_attuale.dt_evento_al END"_s},
        {u"Status"_s,
         u"CASE ragioniere.%1 WHEN 'IS' THEN 'Iscritto' WHEN 'SO' THEN 'Sospeso' "
         "WHEN 'CA' THEN 'Cancellato' END"_s.arg(elencoSpeciale ? u"cd_stato_elenco"_s : u"cd_stato_attuale"_s)},
    };
    // This column comes from the joined history, so DISTINCT no longer folds a member's rows into
    // one: past numbers 45 and 310 give two rows.
    if (stato == u"ST")
        colonne.push_back({u"NrIscrizioneStorico"_s, edizione.conSezioni() ? u"status_ragioniere.nr_sezione"_s
                                                                           : u"status_ragioniere.nr_collegio"_s});
    // Only these two editions make the seniority date depend on a setting; the others show it
    // whenever their own list has it.
    const bool anzianita =
        !edizione.e({u"LUMERADO", u"TESSAVORNE"}) || sessione.impostazioni(Impostazioni::GestioneAnzianita);
    // An edition without an entry in propri, such as BELMIRAX, gets an empty list and so just the
    // common columns.
    for (const QString &nome : comuni + propri.value(edizione.codice)) {
        if (nome != u"dt_anzianita" || anzianita)
            colonne.push_back(colonnaRagioniere(nome));
    }
    return colonne;
}

// A member has a state for each of the college's registers that he has been on: that of the searched one counts, else
// of his own.
QString RicercaAlbo::suoStato() const
{
    // Scores each state of the member with 2 for the right list and 1 for the right register, and
    // joins the best one by rowid, so at most one state is joined. In an ordinary search of
    // register 2, an ordinary state there scores 3, an ordinary state on register 1 scores 2, and
    // a special list state on register 2 scores 1. The numbers are written into the text, which
    // leaves the order of the bound values undisturbed.
    return u"stato_attuale ON stato_attuale.rowid = (SELECT riga FROM (SELECT s.rowid AS riga, "
           "2 * (s.fl_iscritto_elenco = %1) + (s.nr_albo = %2) AS suo FROM stato_attuale s "
           "WHERE s.cd_matr = ragioniere.cd_matr) ORDER BY suo DESC LIMIT 1)"_s.arg(int(elencoSpeciale))
               .arg(nrAlbo ? QString::number(nrAlbo) : u"ragioniere.nr_albo"_s);
}

Condizione RicercaAlbo::istruzione(const Sessione &sessione) const
{
    // An applicant has no status yet.
    const QString unione = domande() ? u" LEFT JOIN "_s : u" JOIN "_s;
    // The joins with languages, qualifications and history can repeat a member; DISTINCT removes
    // rows that are equal in all the selected columns. The text ends in WHERE, so a condition must
    // follow at once.
    Condizione sql{u"SELECT DISTINCT "_s + elencoColonne(colonne(sessione)) + u" FROM ragioniere"_s + unione
                       + suoStato()
                       + u" LEFT JOIN lingue_rag ON lingue_rag.cd_matr = ragioniere.cd_matr "
                         "LEFT JOIN titolo_studio_rag ON titolo_studio_rag.cd_matr = ragioniere.cd_matr"_s
                       + unione + u"status_ragioniere ON status_ragioniere.cd_matr = ragioniere.cd_matr WHERE "_s,
                   {}};
    // The pieces after this one rely on a condition already standing before them. Each brings its
    // own values, so text and values grow in step.
    sql += registro();
    sql += status();
    sql += delSettore();
    sql += persona.condizione(sessione.edizione);
    sql += altriCriteri;
    sql += delNumero(sessione);
    sql += filtri;
    sql.testo += ordinamento(sessione);
    return sql;
}

// Runs the full search and keeps just the keys, in the order of the result. A key appears twice if
// the member has two rows, as can happen in a search of past numbers.
QVariantList RicercaAlbo::trovati(const Sessione &sessione) const
{
    const Condizione sql = istruzione(sessione);
    QVariantList chiavi;
    for (const Riga &riga : sessione.db.righe(sql.testo, sql.valori))
        chiavi << riga.intero(u"cd_matr");
    return chiavi;
}

Condizione RicercaAlbo::istruzionePer(const Sessione &sessione, const QVariantList &membri) const
{
    // The list flag is tested in the ON clauses and not in WHERE, so a member without a matching
    // state or history keeps his row, with NULLs in those columns. The keys travel as one JSON
    // value, so their number doesn't change the statement, and an empty list finds nobody. The
    // bound values follow the order of the text: two flags, then the keys.
    return {u"SELECT DISTINCT "_s + elencoColonne(colonne(sessione)) + u" FROM ragioniere LEFT JOIN "_s + suoStato()
                + u" AND stato_attuale.fl_iscritto_elenco = ? LEFT JOIN status_ragioniere ON status_ragioniere.cd_matr "
                  u"= ragioniere.cd_matr "
                  "AND status_ragioniere.fl_iscritto_elenco = ? "
                  "WHERE ragioniere.cd_matr IN (SELECT value FROM json_each(?))"_s
                + ordinamento(sessione),
            {int(elencoSpeciale), int(elencoSpeciale), comeElenco(membri)}};
}

Condizione RicercaAlbo::registro() const
{
    // Applicants may have no status row to test, yet WHERE needs a condition, so a constant true
    // one stands in and the next pieces can follow with AND.
    if (domande())
        return {u"1"_s, {}};
    // suoStato picks the best state, which isn't necessarily one of the searched list, so the list
    // and the register are checked again here, in the history as well as in the state.
    Condizione registro{u"status_ragioniere.fl_iscritto_elenco = ? AND stato_attuale.fl_iscritto_elenco = ?"_s,
                        {int(elencoSpeciale), int(elencoSpeciale)}};
    if (nrAlbo != 0)
        registro += {u" AND status_ragioniere.nr_albo = ? AND stato_attuale.nr_albo = ?"_s, {nrAlbo, nrAlbo}};
    return registro;
}

Condizione RicercaAlbo::status() const
{
    if (stato == u"IS")
        return eAnche(Stato::iscritto());
    if (stato == u"I+S")
        return eAnche(Stato::iscrittoOSospeso());
    if (stato == u"CA")
        return eAnche(Stato::cancellato());
    if (stato == u"SO")
        return eAnche(Stato::sospeso());
    // Honorary members are looked for among the cancelled ones, without the deceased.
    if (stato == u"ON")
        return eAnche(Stato::cancellato())
               + eAnche({u"ragioniere.fl_albo_onore AND NOT "_s + sqlDeceduto(u"ragioniere."), {}});
    // "ST" and the empty code end here without a condition, so past numbers are searched whatever
    // the member's present status.
    return domande() ? eAnche(Stato::richiedente(elencoSpeciale)) : Condizione{};
}

Condizione RicercaAlbo::delSettore() const
{
    // Reads settore in groups of four characters: section, blank, sector, blank. "A a A b" gives A
    // with a at 0 and A with b at 4, and both conditions must hold. "A" has nothing at position 2,
    // so it stands for the whole section.
    Condizione tutte;
    for (int i = 0; i < settore.size(); i += 4) {
        const QString sezione(settore[i]);
        if (i + 2 < settore.size()) {
            // A subquery instead of a join, so a member's sectors add no rows to the result.
            tutte += eAnche({u"ragioniere.cd_matr IN (SELECT cd_matr FROM Settori_Rag WHERE Sezione = ? "
                             "AND Settore = ?)"_s,
                             {sezione, QString(settore[i + 2])}});
        } else {
            tutte += eAnche(Sezioni::appartiene({sezione}));
        }
    }
    return tutte;
}

Condizione RicercaAlbo::delNumero(const Sessione &sessione) const
{
    if (numero <= 0)
        return {};
    const Edizione &edizione = sessione.edizione;
    // Compares the same column that colonne shows as NrIscrizioneStorico, so the row found carries
    // the number asked for.
    if (stato == u"ST")
        return eAnche({(edizione.conSezioni() ? u"status_ragioniere.nr_sezione"_s : u"status_ragioniere.nr_collegio"_s)
                           + u" = ?"_s,
                       {numero}});
    // Tested before conSezioni, whose branch would compare nr_sezione alone and miss the second
    // number.
    if (edizione.numerazione == Numerazione::SezioneDoppia)
        return eAnche({u"ragioniere.nr_sezione = ? OR ragioniere.nr_sezioneBis = ?"_s, {numero, numero}});
    if (edizione.conSezioni())
        return eAnche({u"ragioniere.nr_sezione = ?"_s, {numero}});
    // The choice is made for each row: whoever is on the special list is compared by nr_elenco,
    // the others by nr_collegio.
    return eAnche(
        {u"IIF(%1, ragioniere.nr_elenco, ragioniere.nr_collegio) = ?"_s.arg(sqlInElenco(u"ragioniere.")), {numero}});
}

// Gives the bare number column to sort by, in place of the NrIscrizione expression that is shown.
QString RicercaAlbo::numeroSemplice(const Sessione &sessione) const
{
    if (sessione.edizione.conSezioni())
        return u"ragioniere.nr_sezione"_s;
    return elencoSpeciale ? u"ragioniere.nr_elenco"_s : u"ragioniere.nr_collegio"_s;
}

QString RicercaAlbo::ordinamento(const Sessione &sessione) const
{
    QStringList chiavi{u"ragioniere.ds_cognome COLLATE nomi"_s, u"ragioniere.ds_nome COLLATE nomi"_s};
    // The names stay behind as further keys and settle the order of members with equal dates.
    if (ordine == Anzianita)
        chiavi = QStringList{u"ragioniere.dt_anzianita"_s, u"ragioniere.dt_nascita"_s} + chiavi;
    if (ordine == Iscrizione) {
        chiavi = {numeroSemplice(sessione)};
        // Numbers that start again in each register are sorted within their register; with one
        // numbering for all, the number alone decides.
        if (!sessione.impostazioni(Impostazioni::NumerazioneUnicaNrAlbo))
            chiavi.prepend(u"ragioniere.nr_albo"_s);
    }
    const QString verso = discendente ? u" DESC"_s : QString();
    // Puts the direction after each key, so a descending order by number gives "nr_albo DESC,
    // nr_collegio DESC".
    return u" ORDER BY "_s + chiavi.join(verso + u", "_s) + verso;
}

QString RicercaAlbo::descrizione() const
{
    // Codes that aren't listed, "IS" among them, add no line. With no sector and nothing from
    // persona either, the whole description is then empty.
    static const QHash<QString, QString> stati{
        {u"CA"_s, u"CANCELLATI\r\n"_s}, {u"SO"_s, u"SOSPESI\r\n"_s}, {u"ON"_s, u"RAVI D'ONORE\r\n"_s}};
    return stati.value(stato) + (settore.isEmpty() ? QString() : u"Sezione: "_s + nomeSettore + u"\r\n"_s)
           + persona.descrizione();
}

std::vector<std::pair<QString, QString>> settoriRicerca(const Sessione &sessione)
{
    const Edizione &edizione = sessione.edizione;
    if (edizione.e({u"LUMERADO", u"MERIDANT", u"BELMIRAX", u"TESSAVORNE"}))
        return {};
    // The first entry has an empty code, for which delSettore adds no condition.
    std::vector<std::pair<QString, QString>> settori{{QString(), QString()}};
    if (!edizione.e({u"CARVENTI", u"GALDRONE", u"NEBROVA", u"QUINTAVE"}))
        settori.emplace_back(u"A - tutti"_s, u"A"_s);
    // A section's only sector is the section itself.
    for (const Riga &riga : sessione.db.righe(u"SELECT Sezione || ' - ' || COALESCE(Descrizione, ''), "
                                              "Sezione || iif(COUNT(*) OVER (PARTITION BY Sezione) = 1, '', ' ' || "
                                              "Settore) FROM tb_settori "
                                              "WHERE AppName = ? COLLATE NOCASE ORDER BY Sezione, Settore"_s,
                                              edizione.codice))
        settori.emplace_back(riga.testo(0), riga.testo(1));
    if (edizione.e({u"SOLVARIS", u"FALCORIN", u"ZORVANTE"}))
        settori.emplace_back(u"B - tutti"_s, u"B"_s);
    // Two groups in one code: delSettore turns this into two conditions, so a member must belong
    // to both sectors.
    if (edizione.e({u"DORVALIS"}))
        settori.emplace_back(u"A - ragioniere commercialista e dottore commercialista"_s, u"A a A b"_s);
    return settori;
}
