/*
 * Builds the SELECTs that fill letters about one member, renaming columns to the field names of
 * the templates. Status events go through eventi and applications through domande, which add the
 * filter on the member and the order, newest first; the public functions supply columns and
 * conditions. Cards, activities and the qualification have queries of their own. The member's key
 * is always a bound value, and bound values must follow the order of the question marks in the
 * text.
 */
#include "prints/data/member_queries.h"

#include "registers/common/status/status_conditions.h"

namespace {

// Takes the table alias of an event and gives an SQL expression for its reason: the text written
// in the application, if not empty, else the one listed for the event's three codes. With neither
// it is NULL. The alias is a parameter because a revocation needs the reasons of two events, s and
// so.
QString motivo(const QString &evento)
{
    return u"COALESCE((SELECT NULLIF(ds_motivo, '') FROM tb_domande_rag WHERE rowid = %1), "
           "(SELECT ds_mot_evento FROM motivo_evento WHERE cd_evento = %2.cd_evento "
           "AND cd_tip_evento = %2.cd_tip_evento AND cd_mot_evento = %2.cd_mot_evento))"_s.arg(Stato::domanda(evento),
                                                                                               evento);
}

// The condition is put after AND without brackets, so an OR in it would let in other members'
// events. The joins come before the WHERE: a question mark in them would take the member's key.
// Events of the same day are ordered by rowid, the highest first.
Condizione eventi(int cdMatr, const QString &colonne, const QString &quali, const QString &unite = {})
{
    return {u"SELECT %1 FROM status_ragioniere s %2 WHERE s.cd_matr = ? AND %3 "
            "ORDER BY s.dt_evento DESC, s.rowid DESC"_s.arg(colonne, unite, quali),
            {cdMatr}};
}

// Where a province has several orders, the application names its own.
Condizione domande(const Edizione &edizione, int cdMatr, const QString &colonne, const QString &quali)
{
    // The LEFT JOIN keeps an application whose order is not in the list, with the order's columns
    // NULL. The type of order is bound first because its question mark stands in the join, ahead
    // of the member's.
    return {u"SELECT %1 FROM ragioniere r JOIN tb_domande_rag d USING (cd_matr) "
            "LEFT JOIN ElencoOrdini o ON o.CodTipoOrdine = ? AND %2 WHERE r.cd_matr = ? AND %3 "
            "ORDER BY d.dt_protocollo DESC, d.rowid DESC"_s.arg(
                colonne,
                edizione.siglaTipoOrdine == u"KZC" ? u"o.Ordine = d.ds_ordine" : u"o.Sigla = d.cd_sg_prov_collegio",
                quali),
            {edizione.siglaTipoOrdine, cdMatr}};
}

// The list of orders holds no mailboxes.
QString altroOrdine(QStringView suffisso)
{
    // The suffix goes into each alias: Prec gives OrdPrec, ViaOrdPrec and so on. The mailboxes are
    // NULL so that their fields still exist.
    return u"o.Ordine AS Ord%1, o.indirizzo AS ViaOrd%1, o.Comune AS CittaOrd%1, o.provincia AS ProvOrd%1, "
           "o.cap AS CapOrd%1, NULL AS EmailOrd%1, NULL AS PecOrd%1"_s.arg(suffisso);
}

} // namespace

Condizione Stampe::SQLIscrizioneProf(int cdMatr)
{
    // Events of type IS with reason SO or RS are suspensions and their revocations, which have
    // their own queries below. COALESCE is needed because NULL NOT IN (...) is not true and would
    // drop enrolments without a reason. If no day of effect is stored, the day of the decision
    // stands for it.
    return eventi(
        cdMatr,
        u"d.cd_sg_prov_collegio AS ProvIscrDaProf, s.dt_evento AS DataDelibIscr, "
        "COALESCE(s.dt_dec_canc, s.dt_evento) AS DataDecorrIscr, s.dt_protocollo AS DataProtIscr, "
        "(SELECT ds_provincia FROM tb_italia_prov WHERE cd_sg_prov = d.cd_sg_prov_collegio) AS ComuneIscrDaProf"_s,
        u"s.cd_evento = 'AL' AND s.cd_tip_evento = 'IS' AND COALESCE(s.cd_mot_evento, '') NOT IN ('SO', 'RS')"_s,
        u"LEFT JOIN tb_domande_rag d ON d.rowid = "_s + Stato::domanda(u"s"_s));
}

Condizione Stampe::SQLCancellazioneProf(int cdMatr)
{
    // Unlike an enrolment, a cancellation without a day of effect leaves DataDecorrCanc NULL.
    return eventi(cdMatr, u"dt_evento AS DataDelibCanc, dt_dec_canc AS DataDecorrCanc, dt_protocollo AS DataProtCanc"_s,
                  u"cd_evento = 'AL' AND cd_tip_evento = 'CA'"_s);
}

Condizione Stampe::SQLSospensioneProf(int cdMatr)
{
    return eventi(cdMatr,
                  motivo(u"s"_s)
                      + u" AS MotivoSP, dt_evento AS DeliberaSP, COALESCE(dt_dec_canc, dt_evento) AS DecorrenzaSP"_s,
                  u"cd_tip_evento = 'IS' AND cd_mot_evento = 'SO'"_s);
}

Condizione Stampe::SQLRevocheSospensioneProf(int cdMatr)
{
    // Each revocation is paired with the latest suspension of the same number that is not after
    // it: with suspensions on 1 March and 1 June and a revocation on 1 July, that of June. IS also
    // matches two missing numbers, and the subquery yields only its first row, so its order
    // decides. The inner join leaves out a revocation without such a suspension.
    return eventi(cdMatr,
                  u"%1 AS MotivoSosp, %2 AS MotivoRevoca, COALESCE(so.dt_dec_canc, so.dt_evento) AS DataSosp, "
                  "s.nr_protocollo AS NumeroRevoca, s.dt_evento AS DataRevoca"_s.arg(motivo(u"so"_s), motivo(u"s"_s)),
                  u"s.cd_tip_evento = 'IS' AND s.cd_mot_evento = 'RS'"_s,
                  u"JOIN status_ragioniere so ON so.rowid = (SELECT rowid FROM status_ragioniere "
                  "WHERE cd_matr = s.cd_matr AND cd_mot_evento = 'SO' AND nr_sospensione IS s.nr_sospensione "
                  "AND dt_evento <= s.dt_evento ORDER BY dt_evento DESC, rowid DESC)"_s);
}

Condizione Stampe::SQLDomandaIscrizioneProf(const Edizione &edizione, int cdMatr)
{
    return domande(
        edizione, cdMatr,
        u"d.cd_data_pres AS DataDomIscrProf, d.dt_istruttoria AS DataIstrIscrProf, d.nr_delibera AS NumDelibIscrProf, "
        "d.nr_protocollo AS NumProtIscrProf, d.dt_protocollo AS DataProtIscrProf, d.cd_data_dal AS DataPrecIscrDal, "
        "d.cd_data_al AS DataPrecIscrAl, d.ds_ordine AS OrdinePrec, "_s
            + altroOrdine(u"Prec"),
        u"d.cd_tipo_domanda = 'IS' AND COALESCE(d.cd_mot_evento, '') NOT IN ('SO', 'RS')"_s);
}

Condizione Stampe::SQLDomandaCancellazioneProf(const Edizione &edizione, int cdMatr)
{
    // NumNullaOsta repeats the number of the decision, but only if there is a day for the
    // clearance. The free text and the listed reason stay in separate columns here; neither
    // replaces the other as in motivo.
    return domande(
        edizione, cdMatr,
        u"d.cd_data_pres AS DataDomCancProf, d.dt_istruttoria AS DataIstrCancProf, d.nr_delibera AS NumDelibCancProf, "
        "d.nr_protocollo AS NumProtCancProf, d.dt_protocollo AS DataProtCancProf, d.dt_dec_canc AS DataDecCancProf, "
        "d.dt_nulla_osta AS DataNullaOsta, IIF(d.dt_nulla_osta IS NULL, NULL, d.nr_delibera) AS NumNullaOsta, "
        "d.cd_sg_prov_collegio AS ProvCollegioDest, d.ds_motivo AS MotivoAltroCancProf, "
        "d.cd_mot_evento AS CodMotivoCancProf, (SELECT ds_mot_evento FROM motivo_evento WHERE cd_evento = "
        "d.cd_mot_domanda AND cd_tip_evento = 'CA' AND cd_mot_evento = d.cd_mot_evento) AS MotivoCancProf, "_s
            + altroOrdine(u"Dest"),
        u"d.cd_tipo_domanda = 'CA'"_s);
}

Condizione Stampe::SQLTesseriniProf(int cdMatr)
{
    // A card whose fl_annullato is NULL is left out as well, since NOT NULL is not true; a NULL
    // fl_smartcard reads No.
    return {u"SELECT numero AS TesNumero, dt_tesserino AS TesData, Password AS TesPsw, "
            "IIF(fl_smartcard, 'Sì', 'No') AS TesFlSmart, id_smartcard AS TesIdSmart FROM tb_tesserini "
            "WHERE cd_classe = 'C' AND cd_matr = ? AND NOT fl_annullato ORDER BY dt_tesserino DESC, numero DESC"_s,
            {cdMatr}};
}

Condizione Stampe::SQLAttivitaSpecificheProf(int cdMatr)
{
    return {u"SELECT attspec AS Attivita FROM attivita_specifiche_dichiarate WHERE cd_matr = ? ORDER BY 1"_s, {cdMatr}};
}

Condizione Stampe::SQLAbilitazioneProfessionista(int cdMatr)
{
    // A code of zero or NULL leaves TipoAbilitazione NULL but keeps the member's row.
    return {u"SELECT cd_matr, dt_abilitazione AS DataAbilitazione, ds_prov_abil AS LuogoAbilitazione, "
            "(SELECT tipo_esame FROM esame WHERE codice_esame = cd_abilitazione AND cd_abilitazione > 0) "
            "AS TipoAbilitazione FROM ragioniere WHERE cd_matr = ?"_s,
            {cdMatr}};
}
