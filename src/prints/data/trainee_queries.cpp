#include "prints/data/trainee_queries.h"

#include "prints/data/address_queries.h"
#include "registers/common/people/honorary_title.h"
#include "registers/common/status/traineeship.h"

namespace {

Condizione eventi(const Stampe::Praticante &chi, const QString &colonne, const QString &quali)
{
    return {u"SELECT %1 FROM status_praticante s LEFT JOIN motivo_evento USING (cd_evento, cd_tip_evento, "
            "cd_mot_evento) WHERE cd_matr = ?1 AND cd_evento = 'PR' AND %2 AND (nr_protocollo = ?2 OR %3) "
            "ORDER BY COALESCE(nr_protocollo = ?2, 0) DESC, dt_evento DESC, cd_prg DESC"_s.arg(
                colonne, quali, Tirocinio::sqlAttuale(u"s"_s)),
            {chi.cdMatr, chi.protocollo}};
}

Condizione domande(const Stampe::Praticante &chi, const QString &colonne, const QString &quali)
{
    return {u"SELECT %1 FROM tb_domande_prat WHERE nr_collegio = ? AND cd_mot_domanda = 'AL' AND %2 "
            "ORDER BY COALESCE(nr_protocollo = ?, 0) DESC, cd_data_pres DESC, rowid DESC"_s.arg(colonne, quali),
            {chi.cdMatr, chi.protocollo}};
}

const QString conProfessionista =
    u" FROM praticante p LEFT JOIN ragioniere r ON p.cd_classe_prof = 'C' AND r.cd_matr = p.cd_matr_prof "_s;

} // namespace

// A registration, an end and a cancellation keep the day of their deliberation in dt_evento.
Condizione Stampe::SQLIscrizionePrat(const Praticante &chi)
{
    return eventi(chi,
                  u"dt_evento AS DataEventoIscr, COALESCE(dt_delibera, dt_evento) AS DataDeliberaIscr, "
                  "nr_protocollo AS NumDeliberaIscr, dt_finale AS DataFinaleIscr"_s,
                  u"cd_tip_evento = 'IS' AND cd_mot_evento IN ('IS', 'TR')"_s);
}

Condizione Stampe::SQLInterruzionePrat(const Praticante &chi)
{
    return eventi(chi,
                  u"dt_evento AS DataIntPrat, dt_finale AS DataFineIntPrat, dt_delibera AS DataDelibIntPrat, "
                  "nr_protocollo AS ProtIntPrat, ds_mot_evento, ds_note AS NoteIntPrat"_s,
                  u"cd_tip_evento = 'IN'"_s);
}

// The day of its deliberation is kept with its application.
Condizione Stampe::SQLRipresaPrat(const Praticante &chi)
{
    return eventi(chi,
                  u"dt_evento AS DataRiprPrat, COALESCE(dt_delibera, (SELECT dt_protocollo FROM tb_domande_prat d "
                  "WHERE d.nr_collegio = s.cd_matr AND d.nr_protocollo = s.nr_protocollo)) AS DataDelibRiprPrat, "
                  "dt_finale AS DataFinaleRiprPrat, nr_protocollo AS ProtRipresaPrat, ds_note AS NoteRipresaPrat, "
                  "ds_mot_evento AS MotivoRipresaPrat"_s,
                  u"cd_tip_evento = 'IS' AND cd_mot_evento = 'RI'"_s);
}

Condizione Stampe::SQLFinePraticaPrat(const Praticante &chi)
{
    return eventi(chi, u"dt_evento AS DataDeliberaFP, dt_finale AS DataDecorFP"_s, u"cd_tip_evento = 'FP'"_s);
}

Condizione Stampe::SQLCancellazionePrat(const Praticante &chi)
{
    return eventi(chi,
                  u"dt_evento AS DataEventoCanc, COALESCE(dt_delibera, dt_evento) AS DataDeliberaCanc, "
                  "nr_protocollo AS NumDeliberaCanc, dt_finale AS DataDecorCanc"_s,
                  u"cd_tip_evento = 'CA'"_s);
}

Condizione Stampe::SQLEventoBAPrat(const Praticante &chi)
{
    return {
        u"SELECT s.dt_evento AS PBADtConsiglio, s.dt_finale AS PBADtDecorrenza, d.nr_protocollo AS PBAProtDomanda, "
        "d.cd_data_pres AS PBADtDomanda FROM status_praticante s JOIN tb_domande_prat d ON d.nr_collegio = s.cd_matr "
        "AND d.nr_protocollo = s.nr_protocollo WHERE s.cd_matr = ? AND s.cd_tip_evento = 'IS' "
        "AND s.cd_mot_evento = 'BA' ORDER BY s.dt_evento DESC"_s,
        {chi.cdMatr}};
}

Condizione Stampe::SQLRelazioniPrat(const Edizione &edizione, const Praticante &chi)
{
    return eventi(chi,
                  u"dt_evento AS DataEventoURP, dt_delibera AS DataInizioURP, dt_finale AS DataFineURP, "
                  "nr_protocollo AS ProtocolloURP"_s,
                  u"cd_tip_evento = 'RE' AND "_s
                      + (edizione.e({u"LUMERADO", u"TESSAVORNE"}) ? u"cd_mot_evento IN ('P', 'A')"_s
                                                                  : u"CAST(cd_mot_evento AS INTEGER) > 0"_s));
}

// Of a former registration the application knows only the first day.
Condizione Stampe::SQLDomandaIscrPrat(const Praticante &chi)
{
    return domande(chi,
                   u"cd_data_pres AS DataDomIscr, nr_protocollo AS NrProtDomIscr, dt_protocollo AS DataProtDomIscr, "
                   "dt_istruttoria AS DataDeliberaDomIscr, nr_collegio, NULL AS OldIscrDomIscr, "
                   "cd_data_dal AS DataDalDomIscr, NULL AS DataAlDomIscr, cd_sg_prov_collegio AS ProvPrecDomIscr, "
                   "ds_ordine AS OrdinePrecDomIscr, tribunale AS Tribunale"_s,
                   u"cd_tipo_domanda = 'IS' AND cd_mot_evento IN ('IS', 'TR')"_s);
}

Condizione Stampe::SQLDomandaCancellazionePrat(const Praticante &chi)
{
    return domande(
        chi,
        u"dt_istruttoria AS DataIstrCanc, cd_data_pres AS DataDomCanc, nr_protocollo AS NrProtDomCanc, "
        "dt_protocollo AS DataProtDomCanc, dt_dec_canc AS DataDecCancPrat, ds_ordine AS OrdineDestDomCanc, "
        "cd_sg_prov_collegio AS ProvDestDomCanc, CASE cd_mot_evento WHEN 'RI' THEN 'richiesta dell''iscritto' "
        "WHEN 'AL' THEN ds_motivo ELSE printf('trasferimento ad altro CPO (%s - %s)', ds_ordine, "
        "cd_sg_prov_collegio) END AS MotivoDomCanc"_s,
        u"cd_tipo_domanda = 'CA' AND cd_mot_evento IN ('RI', 'AL', 'TR')"_s);
}

Condizione Stampe::SQLDatiPrat(int cdMatr)
{
    return {u"SELECT ds_cognome AS CognomePrat, ds_nome AS NomePrat, cd_fiscale AS CDFiscalePrat, "
            "%1 AS DataInizioPrat FROM praticante p WHERE cd_matr = ?"_s.arg(Tirocinio::sqlInizio(u"p"_s)),
            {cdMatr}};
}

Condizione Stampe::SQLIndirizziPraticante(int cdMatr)
{
    return {u"SELECT p.cd_matr, p.ds_ind_res AS IndResPrat, p.cd_cap_res AS CAPResPrat, ds_com_res AS ComuneResPrat, "
            "cd_prov_res AS ProvResPrat, ds_tel_res AS TelResPrat, %1 AS RecapitoResPrat, p.ds_dom AS IndDomPrat, "
            "p.cd_cap_dom AS CAPDomPrat, p.ds_com_dom AS ComuneDomPrat, p.ds_prov_dom AS ProvDomPrat, "
            "p.ds_tel_dom AS TelDomPrat, %2 AS RecapitoDomPrat, PressoCorrispProf, IndCorrispProf, ComuneCorrispProf, "
            "CAPCorrispProf, ProvCorrispProf, RecapitoCorrispProf, "
            "COALESCE(NULLIF(p.fl_recapito_pr, ''), '2') AS FlagRecapitoPrat%3"
            "LEFT JOIN (%4) c ON c.cd_matr = r.cd_matr WHERE p.cd_matr = ?"_s.arg(
                Espressioni::recapito(u"p.ds_ind_res", u"p.cd_cap_res", u"p.ds_com_res", u"p.cd_prov_res"),
                Espressioni::recapito(u"p.ds_dom", u"p.cd_cap_dom", u"p.ds_com_dom", u"p.ds_prov_dom"),
                conProfessionista, SQLCorrProf().sql()),
            {cdMatr}};
}

Condizione Stampe::SQLControlliPrat(int cdMatr)
{
    return {u"SELECT data_controllo AS CPVDataCtrl, note AS CPVNote FROM controlli_prat WHERE cd_matr = ? "
            "AND fl_valutazione ORDER BY data_controllo DESC"_s,
            {cdMatr}};
}

Condizione Stampe::SQLCambiProfPrat(int cdMatr)
{
    return {u"SELECT IIF(COALESCE(cognome, nome) IS NULL, ds_cognome_prof, cognome) AS CognomeIProf, "
            "IIF(COALESCE(cognome, nome) IS NULL, ds_nome_prof, nome) AS NomeIProf, data_cambio AS DataIProf, "
            "data_fine AS DataFineIProf FROM praticante p LEFT JOIN status_prof_praticante s ON s.cd_matr = p.cd_matr "
            "AND %1 WHERE p.cd_matr = ? ORDER BY data_cambio"_s.arg(Tirocinio::sqlPermanenzaAttuale(u"s"_s)),
            {cdMatr}};
}

Condizione Stampe::SQLDominusPrat(const Sessione &sessione, int cdMatr)
{
    return {u"SELECT s.cognome AS CognomeDominus, s.nome AS NomeDominus, %1 AS TitoloDominus, "
            "COALESCE(r.ds_internet, e.ds_internet) AS EmailDominus, COALESCE(r.ds_legalmail, e.ds_legalmail) AS "
            "PecDominus, COALESCE(r.cd_sesso, e.cd_sesso) AS SessoDominus, COALESCE(NULLIF(s.nr_sezione, 0), "
            "NULLIF(s.nr_collegio, 0), e.nr_iscrizione, NULLIF(s.nr_esterno, 0)) AS NrIscrDominus, "
            "COALESCE(r.dt_iscrizione, e.dt_iscrizione, s.dt_iscrizione) AS DataIscrDominus, "
            "IIF(s.nr_collegio > 0, ?, e.ds_ordine) AS OrdineIscrDominus, s.data_cambio AS DataInizioDominus, "
            "s.data_fine AS DataFineDominus FROM status_prof_praticante s LEFT JOIN ragioniere r ON "
            "s.cd_classe_prof = 'C' AND r.cd_matr = s.cd_matr_prof LEFT JOIN simpatizzante e ON s.cd_classe_prof = 'S' "
            "AND e.cd_matr = s.cd_matr_prof WHERE s.cd_matr = ? ORDER BY s.data_cambio DESC, s.progressivo DESC"_s.arg(
                sqlTitoloInternoOEsterno(u"r", u"e")),
            {sessione.collegio.citta, cdMatr}};
}

Condizione Stampe::SQLProfPraticante(const Sessione &sessione, int cdMatr)
{
    const Edizione &edizione = sessione.edizione;
    const QString numero =
        edizione.e({u"DORVALIS", u"MERIDANT"})
            ? u"nr_sezione_prof AS NumeroProf, sezione_prof AS SezioneProf, cd_nr_albo AS NrAlboProf"_s
        : edizione.e({u"SOLVARIS"}) ? u"0 AS NumeroProf, '' AS SezioneProf, 0 AS NrAlboProf"_s
                                    : u"IIF(cd_nr_collegio = 0, nr_esterno, cd_nr_collegio) AS NumeroProf"_s;
    return {u"SELECT p.cd_matr, ds_cognome_prof AS CognomeProf, ds_nome_prof AS NomeProf, ds_nome_prof AS NameProf, "
            "ds_ind_studio_prof AS IndStudioProf, ds_cap_prof AS CAPStudioProf, ds_comune_prof AS ComuneStudioProf, "
            "ds_prov_prof AS ProvProf, dt_iscrizione_prof AS DtIscrizioneProf, ds_tel_prof AS TelProf, "
            "COALESCE(NULLIF(ds_ordine_prof, ''), ?) AS DsOrdineProf, r.cd_matr AS cd_matrProf, "_s
                + numero + conProfessionista + u"AND r.cd_stato_attuale IS NOT NULL WHERE p.cd_matr = ?"_s,
            {edizione.e({u"LUMERADO"}) ? u"GEOMETRI DI "_s + sessione.collegio.citta : QString(), cdMatr}};
}

Condizione Stampe::SQLProfPraticanteIscritto(const Sessione &sessione, int cdMatr)
{
    return {u"SELECT COALESCE(r.ds_cognome, ds_cognome_prof) AS CognomeProf_I, COALESCE(r.ds_nome, ds_nome_prof) AS "
            "NomeProf_I, r.dt_nascita AS DtNascitaProf_I, r.ds_luogo_nascita AS LuogoNascitaProf_I, r.cd_fiscale AS "
            "CodFiscaleProf_I, r.ds_internet AS EmailProf_I, r.ds_legalmail AS PecProf_I, "
            "COALESCE(nr_tl_studio, ds_tel_prof) AS TelStudioProf_I, nr_tl_studio2 AS TelStudioProf2_I, "
            "nr_tl_studio3 AS TelStudioProf3_I, nr_fax_studio AS FaxStudioProf_I, nr_fax_studio2 AS FaxStudioProf2_I, "
            "nr_fax_studio3 AS FaxStudioProf3_I, r.ds_ind_res AS IndResProf_I, r.cd_cap_res AS CapResProf_I, "
            "ds_comune_res AS ComuneResProf_I, cd_sg_prov_res AS ProvResProf_I, "
            "IIF(r.cd_matr IS NULL, ds_ordine_prof, ?) AS OrdineProf_I, p.cd_matr AS CdMatrPrat "_s
                + conProfessionista + u"WHERE p.cd_matr = ?"_s,
            {sessione.collegio.nome, cdMatr}};
}

Condizione Stampe::SQLGazzettaProfPrat(int cdMatr)
{
    return {u"SELECT dt_decreto_rev AS DataDecretoRevProf, dt_gazzetta_rev AS DataGazzettaRevProf, nr_gazzetta_rev AS "
            "NrGazzettaRevProf, IIF(nr_gazzetta_rev <> '', 'Revisore legale', '') AS DescrRevProf, "
            "IIF(nr_gazzetta_rev <> '', 'Data Decreto Min.', '') AS DDataDecretoRevProf, "
            "IIF(nr_gazzetta_rev <> '', 'Data Gazzetta Uff.', '') AS DDataGazzettaRevProf, "
            "IIF(nr_gazzetta_rev <> '', 'Nr.', '') AS DNrGazzettaRevProf"_s
                + conProfessionista + u"WHERE p.cd_matr = ?"_s,
            {cdMatr}};
}
