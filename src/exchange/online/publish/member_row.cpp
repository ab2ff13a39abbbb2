/*
 * Turns a member's main record in the register into the columns that the service gets. The
 * constructor builds one SELECT from the columns for the rules, those for everybody and the
 * entries of colonne that the options and the edition admit; leggi runs it for a member, and
 * valori makes the row from the record. The order in the SELECT ties them together: valori skips
 * as many columns as perLeRegole has, passes on the rest under their aliases and adds what has to
 * be worked out in code.
 */
#include "exchange/online/publish/member_row.h"

#include "registers/common/codes/code_lists.h"
#include "registers/common/places/places.h"
#include "registers/common/status/discipline.h"

namespace Sorvane {

namespace {

// What is read for the rules of this file comes first; the columns after it go to the service under their names.
const QStringList perLeRegole{
    u"cd_matr"_s,    u"cd_stato_attuale"_s, u"cd_stato_elenco"_s, u"ds_cognome"_s,  u"ds_nome"_s,
    u"cd_fiscale"_s, u"\"Set\""_s,          u"nr_sezione"_s,      u"nr_sezioneB"_s, u"settori"_s,
    u"nr_elenco"_s,  u"nr_collegio"_s,      u"ds_ordine"_s,       u"cd_ordine"_s,   u"fl_iscritto_elenco"_s,
    u"iscr_eppi"_s,  u"legge818"_s,         u"dt_delibera818"_s,  u"fl_sosp818"_s,
};

// ?1 is the member and ?2 the code of the edition, as leggi binds them. TitoloOn is empty for
// cd_titolo 0 but Null when no title matches, a difference that valori relies on. IS TRUE turns an
// unknown state into 0: with Null and 'SO' flgSospeso is 1, with Null and another state it is 0
// instead of Null.
const QString diTutti =
    u"cd_matr AS CdMatr, 'C' AS classe, ds_cognome AS Cognome, ds_nome AS Nome, "
    "COALESCE(cd_fiscale, '') AS codicefiscale, date(dt_nascita) AS datanascita, ds_luogo_nascita AS LuogoNascita, "
    "cd_sg_prov_nascita AS ProvinciaNascita, cd_sta_nascita AS StatoNascita, COALESCE(cd_sesso, '') AS sesso, "
    "COALESCE(cd_partita_iva, '') AS PartitaIVA, COALESCE(ds_internet, '') AS email, "
    "COALESCE(ds_internet2, '') AS Email2, COALESCE(ds_legalmail, '') AS legalmail, COALESCE(ds_sitoweb, '') AS "
    "sitoweb, "
    "CASE fl_recapito WHEN '1' THEN 'S' WHEN '2' THEN 'R' END AS CodTipoIndirizzoPredefinito, "
    "CASE fl_spedizione WHEN '0' THEN 'E' WHEN '1' THEN 'F' WHEN '2' THEN 'P' END AS CodTipoRecapitoPredefinito, "
    "(SELECT IIF(t.cd_titolo = 0, '', COALESCE(t.titolo, '')) FROM titolo t WHERE t.cd_titolo = ragioniere.cd_titolo) "
    "AS TitoloOn, "
    "(SELECT COALESCE(group_concat(Titolo, ' - '), '') FROM (SELECT t.Titolo FROM Settori_Rag s JOIN tb_settori t "
    " USING (Settore, Sezione) WHERE s.cd_matr = ?1 AND t.AppName = ?2 ORDER BY s.DataIscr)) AS TitoloProfessionale, "
    "COALESCE(settoriExt, '') AS SezioneSettoreIscrizione, COALESCE(ds_prov_abil, '') AS "
    "CittaAbilitazioneProfessionale, "
    "date(IIF(fl_iscritto_elenco, dt_iscrizione_elenco, dt_iscrizione)) AS DataIscrizione, "
    "date(dt_prima_iscrizione) AS DataPrimaIscrizione, "
    "('SO' IN (cd_stato_attuale, cd_stato_elenco) IS TRUE) AS flgSospeso"_s;

// Of the entries that the option and the edition allow, all are taken.
struct ColonnePubblicate
{
    bool Opzioni::*opzione; // none: always
    QString edizioni; // empty: all; after "!" all but these
    QString sql;

    bool per(const Edizione &edizione) const
    {
        // The "!" reverses the result of the search. "!MERIDANT" contains MERIDANT and starts with
        // "!", so it is refused for that edition; for DORVALIS it isn't contained, and the entry
        // is taken. The search is for a part of the text, so no code of an edition may be
        // contained in another.
        return edizioni.isEmpty() || edizioni.contains(edizione.codice) != edizioni.startsWith(u'!');
    }
};

// Editions keep the date and the court in different columns, which the caller names. Without a
// positive court code the subquery finds nothing and TribunaleCTU is an empty text.
QString consulente(QStringView data, QStringView tribunale)
{
    return u"fl_ctg AS flgCTU, date(%1) AS DataCTU, COALESCE((SELECT ds_tribunale FROM tribunale t "
           "WHERE t.codice_trib = %2 AND %2 > 0), '') AS TribunaleCTU"_s.arg(data, tribunale);
}

// The suffix goes into the register's names and the aliases alike: empty for the first
// certificate, "2" for the second.
QString energetico(QStringView quale)
{
    return u"fl_certificatore_energetico%1 AS FlgCertificatoreEnergetico%1, "
           "date(dt_certificatore_energetico%1) AS DataCertificatoreEnergetico%1, "
           "nr_certificatore_energetico%1 AS NumIscrCertificatoreEnergetico%1, "
           "ds_reg_cert_energetico%1 AS RegioneCertificatoreEnergetico%1"_s.arg(quale);
}

// The brackets are needed because the names contain a slash. For section A the loop adds
// [legge46/90A] AS FlgAbilDM3708SezA.
QString impianti()
{
    QString sql = u"[legge46/90] AS FlgAbilDM3708, [legge46/90Numero] AS AbilDM3708NumCCIAA"_s;
    for (const QChar sezione : u"ABCDEF"_s)
        sql += u", [legge46/90%1] AS FlgAbilDM3708Sez%1"_s.arg(sezione);
    return sql;
}

// Where several entries give the same alias, such as flgCTU or FlgRSPP, their editions don't
// overlap. A new entry has to keep to this, or the SELECT would have two columns of one name.
const ColonnePubblicate colonne[] = {
    {nullptr, u"MERIDANT"_s,
     u"COALESCE(strftime('%d/%m/%Y', dt_abilitazione), '') AS SessioneAbilitazioneProfessionale"_s},
    {nullptr, u"!MERIDANT"_s, u"COALESCE(ds_sessione_esame, '') AS SessioneAbilitazioneProfessionale"_s},
    {nullptr, u"DORVALIS MERIDANT"_s,
     u"date(dt_anzianita) AS DataAnzianita, fl_revisore_conta AS flgRevisoreContabile"_s},
    {nullptr, u"DORVALIS LUMERADO"_s, // who has resumed keeps the mark
     u"fl_non_esercente AND NOT COALESCE(dt_ripresa_attivita >= dt_fine_attivita, 0) AS flgNonEsercente"_s},
    {nullptr, u"DORVALIS"_s,
     u"NULLIF(TRIM(ex_ds_odc), '') AS CircoscrizioneIscrExOrdineCommercialisti, "
     "NULLIF(TRIM(ex_ds_rag), '') AS CircoscrizioneIscrExCollegioRagionieri, "
     "NULLIF(ex_nr_odc, 0) AS NumIscrExOrdineCommercialisti, NULLIF(ex_nr_rag, 0) AS NumIscrExCollegioRagionieri"_s},
    {nullptr, u"LUMERADO"_s, u"matr_iscr_eppi AS MatricolaCassa"_s},
    {nullptr, u"FALCORIN SOLVARIS"_s,
     u"fl_prof_tempo_pieno AS flgDocenteTempoPieno, date(dt_prof_tempo_pieno) AS DataDocenteTempoPieno, "
     "COALESCE(uni_prof_tempo_pieno, '') AS IstitutoDocenteTempoPieno"_s},
    {nullptr, u"FALCORIN SOLVARIS LUMERADO"_s, u"fl_albo_onore AS flgAlboOnore"_s},
    {nullptr, u"TESSAVORNE"_s, u"fl_criter AS flgAbilCRITER"_s},
    {nullptr, u"LUMERADO MERIDANT DORVALIS"_s, u"fl_perito_tribunale AS flgPeritoTribunale"_s},

    {&Opzioni::FlPecRegIndE, {}, u"COALESCE(ds_legalmail2, '') AS PecRegIndE"_s},
    {&Opzioni::FlCollaudatoreOpereCA, {}, u"collaud_opere AS flgCollaudatoreOpereCementoArmato"_s},
    {&Opzioni::FlCTU, u"FALCORIN"_s, consulente(u"dt_ctg", u"cd_tribCTG")},
    {&Opzioni::FlCTU, u"DORVALIS MERIDANT"_s, consulente(u"dt_ct", u"cd_trib_ct")},
    {&Opzioni::FlCTU, u"TESSAVORNE LUMERADO"_s, u"fl_ctg AS flgCTU"_s},
    {&Opzioni::FlSicurezzaSulLavoro,
     {},
     u"[fl_legge81/08] AS FlgAbilitazioneSicurezzaLavoro, date([dt_abil_legge81/08]) AS DataSicurezzaLavoro"_s},
    {&Opzioni::FlSicurezzaSulLavoro, u"TESSAVORNE LUMERADO"_s,
     u"[fl_legge81/08_CS] AS flgCoordinatoreDellaSicurezza"_s},
    {&Opzioni::FlRSPP, u"FALCORIN"_s, u"fl_RSPP626 AS FlgRSPP, date(dt_RSPP626) AS DataRSPP"_s},
    {&Opzioni::FlRSPP, u"SOLVARIS TESSAVORNE"_s, u"[fl_legge81/08_RSPP] AS FlgRSPP"_s},
    {&Opzioni::FlRSPP, u"SOLVARIS"_s, u"date([dt_legge81/08_RSPP]) AS DataRSPP"_s},
    {&Opzioni::FlSicurezzaCantieri, {}, u"[legge494/96] AS FlgSicurezzaCantieri"_s},
    {&Opzioni::FlSicurezzaCantieri, u"!TESSAVORNE"_s, u"date([dt_legge494/96]) AS DataSicurezzaCantieri"_s},
    {&Opzioni::FlCertificazioneEnergetica, {}, energetico(u"")},
    {&Opzioni::FlCertificazioneEnergetica2, {}, energetico(u"2")},
    {&Opzioni::FlCertificazioneAcustica, u"FALCORIN LUMERADO TESSAVORNE"_s, u"fl_acustica AS FlgTecnicoAcustico"_s},
    {&Opzioni::FlCertificazioneAcustica, u"LUMERADO"_s,
     u"date(dt_certificatore_acustico) AS DataTecnicoAcustico, nr_certificatore_acustico AS NumIscrTecnicoAcustico, "
     "ds_reg_cert_acustico AS RegioneTecnicoAcustico"_s},
    {&Opzioni::FlDM3708, u"FALCORIN TESSAVORNE"_s, impianti()},
    {&Opzioni::FlAssicurazioneProfessionale,
     {},
     u"COALESCE(ds_assicurazione, '') <> '' AS FlgAssicurazioneProfessionale, "
     "COALESCE(ds_assicurazione, '') AS CompagniaAssicurazioneProfessionale"_s},
    {&Opzioni::FlNewsletter, {}, u"fl_newsletter AS Newsletter"_s},
};

// Options whose columns exist for some editions only, with what the user is told when one is on
// and the edition has no entry for it.
const std::pair<bool Opzioni::*, QString> nonPreviste[] = {
    {&Opzioni::FlCTU, u"Abilitazione CTU non prevista per questa versione di Ravi!"_s},
    {&Opzioni::FlRSPP, u"Attenzione, RSPP non prevista per questa categoria!"_s},
    {&Opzioni::FlCertificazioneAcustica,
     u"Abilitazione certificatore acustico non prevista per questa versione di Ravi!"_s},
};

// Built up in steps, whose order shows in the result. In FALCORIN, a member of the special list
// with Set "A", nr_sezione 12 and nr_sezioneB 7, whose settori contain "B -", gets "A 12 - E.S.  B
// 7".
QString NumeroIscrizione(const Edizione &edizione, const Record &iscritto)
{
    const bool speciale = iscritto.vero(u"fl_iscritto_elenco");
    QString numero = iscritto.testo(speciale ? u"nr_elenco" : u"nr_collegio");
    // These editions number by section, so the number chosen above is replaced. The second group
    // puts Set before it, and the remaining editions use it as it is.
    if (edizione.e({u"QUINTAVE", u"DORVALIS", u"MERIDANT", u"FALCORIN", u"CARVENTI", u"GALDRONE", u"NEBROVA"}))
        numero = iscritto.testo(u"Set") + u' ' + iscritto.testo(u"nr_sezione");
    else if (edizione.e({u"SOLVARIS", u"ZORVANTE", u"BELMIRAX"}))
        numero = iscritto.testo(u"Set") + u' ' + numero;
    if (speciale)
        numero += u" - E.S."_s;
    if (edizione.e({u"FALCORIN"}) && iscritto.intero(u"nr_sezioneB") > 0 && iscritto.testo(u"settori").contains(u"B -"))
        numero += u"  B "_s + iscritto.testo(u"nr_sezioneB");
    return numero;
}

QString PosizioneCassa(const Edizione &edizione, const Record &iscritto)
{
    const std::vector<VoceLista> &stati = Elenchi::statiCassa(edizione);
    // iscr_eppi is an index into the list. Null becomes -1 to keep it apart from 0, which is the
    // first entry; like a number past the end, it gives the fixed text.
    const int stato = iscritto.nullo(u"iscr_eppi") ? -1 : iscritto.intero(u"iscr_eppi");
    return stato >= 0 && stato < std::ssize(stati) ? stati[size_t(stato)].testo : u"Valore non previsto"_s;
}

} // namespace

RigaAnagrafica::RigaAnagrafica(Giro &giro) : m_giro(giro)
{
    // The columns for the rules have to stay in front and one to an element, because valori counts
    // the elements to know where the others begin.
    QStringList scelte = perLeRegole + QStringList{diTutti};
    std::vector<bool Opzioni::*> servite;
    for (const ColonnePubblicate &voce : colonne) {
        // An entry without an option depends on the edition alone; the test for null must come
        // before the member pointer is used.
        if ((voce.opzione && !(giro.opzioni.*voce.opzione)) || !voce.per(giro.sessione.edizione))
            continue;
        scelte << voce.sql;
        servite.push_back(voce.opzione);
    }
    for (const auto &[opzione, messaggio] : nonPreviste) {
        // The option is on, but none of its entries was taken for this edition. With FlCTU on in
        // SOLVARIS, for example, the message is kept for valori.
        if (giro.opzioni.*opzione && std::ranges::find(servite, opzione) == servite.end())
            m_nonPreviste << messaggio;
    }
    m_sql = u"SELECT "_s + scelte.join(u", "_s) + u" FROM ragioniere WHERE cd_matr = ?1"_s;
}

// Empty if the register has no such member. The record still contains the columns for the rules,
// which valori needs besides those that it passes on.
std::optional<Record> RigaAnagrafica::leggi(int cdMatr) const
{
    return m_giro.db.primaRiga(m_sql, cdMatr, m_giro.sessione.edizione.codice);
}

Valori RigaAnagrafica::valori(const Record &iscritto) const
{
    // Told again at each call, thus for each member whose row is made.
    for (const QString &messaggio : m_nonPreviste)
        m_giro.segnala(messaggio);
    const Edizione &edizione = m_giro.sessione.edizione;
    Valori valori = valoriDi(iscritto, int(perLeRegole.size()));
    // Null means that his cd_titolo is missing or has no match in titolo. The column is then left
    // out of the row, whereas the empty text for cd_titolo 0 is sent.
    if (iscritto.nullo(u"TitoloOn"))
        valori.remove(u"TitoloOn"_s); // he keeps the one that the service has
    valori.insert(u"NumeroIscrizione"_s, maiNullo(NumeroIscrizione(edizione, iscritto)));
    valori.insert(u"OrdineDiProvenienza"_s, maiNullo(OrdineDiProvenienza(iscritto)));
    if (edizione.e({u"LUMERADO"}))
        valori.insert(u"PosizioneCassa"_s, PosizioneCassa(edizione, iscritto));
    // Inserting a map adds its entries to the row, so an empty one, as for a wrong code, changes
    // nothing.
    if (m_giro.opzioni.Fl818)
        valori.insert(antincendio(iscritto));
    valori.insert(disciplina(iscritto));
    return valori;
}

QString RigaAnagrafica::OrdineDiProvenienza(const Record &iscritto) const
{
    // More than two characters are taken as a name already, so "Roma" is returned as it is.
    // Exactly two, such as "RM", are looked up as a province, and with fewer cd_ordine is looked
    // up instead.
    const QString ordine = iscritto.testo(u"ds_ordine").trimmed();
    if (ordine.size() > 2)
        return ordine;
    return Luoghi::nomeProvincia(m_giro.db, ordine.size() == 2 ? ordine : iscritto.testo(u"cd_ordine").trimmed());
}

Valori RigaAnagrafica::antincendio(const Record &iscritto) const
{
    const QString codice = iscritto.testo(u"legge818");
    // Only the length is checked. Thirteen characters make him qualified; an empty code is valid
    // too and sends the flags as false and the date as empty. Any other length gives a message and
    // no columns, so none of the four is sent.
    const bool abilitato = codice.size() == 13;
    if (!abilitato && !codice.isEmpty()) {
        m_giro.segnala(u"Dato errato nel codice 818: "_s + codice);
        return {};
    }
    // Date and suspension count only with a full code: what the register may still have of them
    // isn't passed on when the code is empty.
    return {{u"flgAbilitazioneAntincendio"_s, abilitato},
            {u"Codice818"_s, maiNullo(codice)},
            {u"DataAbilitazioneAntincendio"_s, abilitato ? iscritto.data(u"dt_delibera818") : QDate()},
            {u"flgAbilitazioneAntincendioSospesa"_s, abilitato && iscritto.vero(u"fl_sosp818")}};
}

Valori RigaAnagrafica::disciplina(const Record &iscritto) const
{
    const Sessione &sessione = m_giro.sessione;
    // Drawn up as of today's date in the session, so the same member can give another result on
    // another day without a change to his record.
    const Disciplina::Scheda scheda =
        Disciplina::scheda(sessione, iscritto.intero(u"cd_matr"), nominativo(iscritto), sessione.dialogo.oggi());
    return {{u"ProvvedimentiDisciplinari"_s, maiNullo(scheda.testo)},
            {u"notesospensione"_s, maiNullo(scheda.sospensioni + scheda.provvedimenti)}};
}

} // namespace Sorvane
