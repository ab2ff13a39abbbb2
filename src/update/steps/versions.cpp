#include "core/setting_names.h"
#include "fees/common/tying.h"
#include "registers/common/codes/courses.h"
#include "registers/common/codes/fund_states.h"
#include "registers/common/people/web_flag.h"
#include "registers/common/status/status_engine.h"
#include "registers/trainees/dates/report_due.h"
#include "update/schema/table_structure.h"
#include "update/steps/steps.h"

namespace Aggiornamento {

namespace {

// Lire are kept in hundredths, like every amount. A row that has none keeps the euros that it has.
void inEuro(Database &db, const QString &tabella, const QString &colonne)
{
    for (const QString &lire : colonne.split(u' ')) {
        const QString scrittura = u"UPDATE %1 SET %2Euro = ? WHERE rowid = ?"_s.arg(tabella, lire);
        for (const Record &riga :
             db.tutte(u"SELECT rowid, CAST(%2 AS INTEGER) FROM %1 WHERE %2 IS NOT NULL"_s.arg(tabella, lire)))
            db.esegui(scrittura, Euro::daLire(double(riga.lungo(1) / 100)), riga.lungo(0));
        db.esegui(u"UPDATE %1 SET %2Euro = 0 WHERE %2Euro IS NULL"_s.arg(tabella, lire));
    }
}

// Whose money may lie otherwise: a due is open, has too much or was paid too late. An account whose dues have been paid
// something else than its payments tell is left to the office.
void AbbinaVersamentiLiberi(Dati &dati)
{
    std::map<std::pair<QString, int>, QVariantList> aperti;
    for (const Riga &riga :
         dati.db.righe(u"SELECT cd_tip_collegio, cd_ann_comp, cd_matr FROM quote_dovute d GROUP BY 1, 2, 3 "
                       "HAVING MAX(%1 <> 0 OR data_pagamento > dt_scadenza) AND SUM(quota_pagataEuro) = (SELECT "
                       "TOTAL(ip_versatoEuro) FROM quote_pagate p WHERE p.cd_tip_collegio = d.cd_tip_collegio AND "
                       "p.cd_matr = d.cd_matr AND p.cd_ann_comp = d.cd_ann_comp AND EXISTS (SELECT 1 FROM quote_dovute "
                       "WHERE progressivo = link_dovuto))"_s.arg(Quote::sqlResiduo)))
        aperti[{riga.testo(0), riga.intero(1)}] << riga.valore(2);
    for (const auto &[dove, chiavi] : aperti)
        FlagWeb::impostaTutti(dati.sessione, dove.first,
                              Quote::abbinaVersamenti(dati.db, dove.first, dove.second, chiavi));
}

} // namespace

void CorreggiTelFaxSimpatizzanti(Dati &dati)
{
    dati.db.esegui(u"UPDATE simpatizzante SET nr_telefono_ab = COALESCE(nr_fax_ab, ''), "
                   "nr_fax_ab = COALESCE(nr_telefono_ab, '')"_s);
}

void AggiungiNomeProgetto(Dati &dati)
{
    if (!EsisteInVekGenerali(dati.db, Impostazioni::AppName.nome))
        ScriviVekGenerali(dati.db, Impostazioni::AppName.nome, dati.applicazione, u"Nome del progetto"_s);
}

void ImpostaCampoPostaDefault(Dati &dati)
{
    for (const QString &tabella : {u"ragioniere"_s, u"associati"_s, u"enti"_s, u"gruppi"_s, u"simpatizzante"_s})
        dati.db.esegui(u"UPDATE %1 SET fl_spedizione = '2' WHERE fl_spedizione IS NULL"_s.arg(tabella));
}

void ImpostaScadenzaRelazione(Dati &dati)
{
    Tirocinio::ricalcolaScadenze(dati.sessione);
}

void ConvertiQuoteInEuro(Dati &dati)
{
    inEuro(dati.db, u"tb_quote"_s, u"ip_quota_fissa ip_quota_g"_s);
    inEuro(dati.db, u"tb_quote_param"_s, u"ip_quota"_s);
    inEuro(dati.db, u"tb_quote_mora"_s, u"ip_mora ip_mora_g"_s);
    inEuro(dati.db, u"quote_pagate"_s, u"ip_aggio ip_incassato ip_interessi ip_iva ip_versato"_s);
    inEuro(dati.db, u"quote_param"_s, u"quota_contributo quota_nazionale"_s);
    inEuro(dati.db, u"quote_dovute"_s, u"ip_quota quota_pagata"_s);
}

void ConvertiCompensiInEuro(Dati &dati)
{
    inEuro(dati.db, u"tb_compenso"_s, u"ip_min_ruoli ip_max_ruoli"_s);
}

void ImpostaDatiProfessionali(Dati &dati)
{
    dati.db.esegui(
        u"UPDATE ragioniere SET DatiProfessionali = (SELECT group_concat(COALESCE(B.descr, '') || ' ' || "
        "COALESCE(D.descr, ''), ', ') FROM altri_dati A "
        "JOIN tb_altri_dati B ON B.tipo = A.tipo AND B.cd_base = A.cd_base AND B.cd_dettaglio = 0 "
        "JOIN tb_altri_dati D ON D.tipo = A.tipo AND D.cd_base = A.cd_base AND D.cd_dettaglio = A.cd_dettaglio "
        "WHERE A.cd_matr = ragioniere.cd_matr AND A.tipo = 'DP')"_s);
}

void ImpostaComuniPreferenza(Dati &dati)
{
    for (const int posto : {1, 2, 3}) {
        dati.db.esegui(u"INSERT OR IGNORE INTO zone_comuni_preferenze (cd_matr, fl_zona, zona, comune, prov) "
                       "SELECT cd_matr, fl_zona%1, zona_pref%1, comune_pref%1, prov_pref%1 FROM ragioniere "
                       "WHERE zona_pref%1 <> 0 OR comune_pref%1 <> ''"_s.arg(posto));
    }
}

void ImpostaSessioneEsame(Dati &dati)
{
    dati.db.esegui(u"UPDATE ragioniere SET ds_sessione_esame = strftime('%Y', dt_abilitazione)"_s);
    for (const QString &tipo : {u"sola iscrizione"_s, u"iscrizione subordinata ad un colloquio"_s}) {
        dati.db.esegui(u"INSERT INTO esame (codice_esame, tipo_esame) "
                       "SELECT COALESCE(MAX(codice_esame), 0) + 1, ? FROM esame"_s,
                       tipo);
    }
}

void ImpostaNomeCollegio(Dati &dati)
{
    dati.db.esegui(u"UPDATE collegio_provinciale SET ds_collegio = ?"_s, dati.sessione.edizione.nomeEnte().toUpper());
}

void CorreggiIndiceMatricolaTmpPrat(Dati &dati)
{
    const Struttura tabella = Struttura::leggi(dati.db, u"tmp_prat"_s);
    for (indice suo : tabella.indici) {
        if (!stessoNome(suo.Name, u"matricola"_s) || !std::exchange(suo.Unique, false))
            continue;
        dati.db.esegui(u"DROP INDEX "_s + identificatore(suo.Name));
        tabella.creaIndice(dati.db, suo);
    }
}

void ImpostaPrivacyResidenza(Dati &dati)
{
    dati.db.esegui(u"UPDATE privacy SET aut_res = 1"_s);
}

void CorreggiArgomentiProtocolloUscita(Dati &dati)
{
    dati.db.esegui(u"UPDATE prot_reg_contenuti SET tipo = 'OUT' WHERE tipo = 'IN' AND mese = 0 AND (anno, id_prot) IN "
                   "(SELECT anno, id_prot FROM prot_registrazione WHERE mese = 0 GROUP BY anno, id_prot "
                   "HAVING COUNT(*) = 1 AND MIN(tipo) = 'OUT')"_s);
}

void SpostaDataFineSospensione(Dati &dati)
{
    const QString sposta = u"UPDATE %1 SET dt_fine_sosp = dt_dec_canc, dt_dec_canc = NULL "
                           "WHERE %2 = 'IS' AND cd_mot_evento = 'SO' AND dt_dec_canc IS NOT NULL"_s;
    const int eventi = dati.db.esegui(sposta.arg(u"status_ragioniere", u"cd_tip_evento"));
    if (eventi + dati.db.esegui(sposta.arg(u"tb_domande_rag", u"cd_tipo_domanda")) > 0)
        clsStatus(dati.sessione).ricostruisci();
}

// Before version 0017 a daily register listed the changes of its own day.
void AssegnaModificheAiRegistri(Dati &dati)
{
    dati.db.esegui(u"UPDATE prot_reg_mod SET id_rgp = (SELECT id_rgp FROM prot_rgp WHERE dt_protocollo >= "
                   "date(prot_reg_mod.dataora) ORDER BY dt_protocollo LIMIT 1) "
                   "WHERE tipo <> 'INT' AND dataora >= (SELECT MIN(dt_protocollo) FROM prot_rgp)"_s);
}

// Before version 0018 an office without workflows was shown none, and need not go through those of years.
void ChiudiNotificheMaiMostrate(Dati &dati)
{
    if (dati.sessione.impostazioni(Impostazioni::ProtocolloWorkflow) == 0)
        dati.db.esegui(u"UPDATE prot_reg_att SET cd_notifica = 'L' WHERE cd_notifica = 'S'"_s);
}

// Before version 0024 a corrected name, a partner who had left or the end of a measure's publication didn't get there,
// and a company that had been a practice stood there as both.
void RipubblicaInLinea(Dati &dati)
{
    dati.db.eseguiTutti(u"UPDATE praticante SET fl_web = 1 WHERE cd_stato_corr <> '';"
                        "UPDATE associati SET fl_web = 1; UPDATE gruppi SET fl_web = 1;"
                        "UPDATE ragioniere SET fl_web = 1 WHERE cd_matr IN (SELECT cd_matr FROM disciplinare UNION "
                        "SELECT cd_matr FROM status_ragioniere WHERE cd_mot_evento = 'SO')"_s);
}

// Before version 0025 they stood there as not practising.
void RipubblicaChiHaRipreso(Dati &dati)
{
    dati.db.esegui(u"UPDATE ragioniere SET fl_web = 1 WHERE fl_non_esercente AND dt_ripresa_attivita >= "
                   "dt_fine_attivita"_s);
}

// Before version 0026 only the application said it, and who came back into his second register was on it twice.
void RicordaProvenienza(Dati &dati)
{
    dati.db.eseguiTutti(
        u"UPDATE ragioniere SET cd_ordine = d.cd_sg_prov_collegio, ds_ordine = d.ds_ordine, dt_ordine = d.cd_data_dal, "
        "fl_web = 1 FROM (SELECT *, MAX(dt_istruttoria) FROM tb_domande_rag WHERE cd_tipo_domanda = 'IS' "
        "AND cd_mot_evento = 'TR' AND st_istruttoria IN ('IS', 'NS') GROUP BY cd_matr) d "
        "WHERE d.cd_matr = ragioniere.cd_matr AND COALESCE(ragioniere.cd_ordine, ragioniere.ds_ordine, '') = '';"
        "UPDATE ragioniere SET SetBis = NULL, nr_sezioneBis = 0, fl_web = 1 WHERE SetBis = \"Set\""_s);
}

// Date and number come along unless he has left the fund since. The record has no entry for some older states: they
// stay where they are, until it says another.
void RiportaStatiCassa(Dati &dati)
{
    const Edizione &edizione = dati.sessione.edizione;
    dati.db.esegui(u"UPDATE ragioniere SET dt_iscr_eppi = COALESCE(dt_iscr_eppi, dt_iscr_cassa_prev), matr_iscr_eppi = "
                   "COALESCE(NULLIF(matr_iscr_eppi, ''), matr_iscr_cassa_prev) "
                   "WHERE COALESCE(iscr_eppi, -1) NOT IN (?, ?)"_s,
                   StatiCassa::nonIscritto(edizione), StatiCassa::codice(edizione, u"Sconosciuto"));
    const bool inLinea = edizione.e({u"LUMERADO"}); // others don't publish it
    int vecchio = 0;
    for (const QString &stato : StatiCassa::vecchi(edizione)) {
        if (const int suo = StatiCassa::codice(edizione, stato); suo >= 0)
            dati.db.esegui(u"UPDATE ragioniere SET iscr_eppi = ?, fl_web = fl_web OR ? "
                           "WHERE iscr_eppi IS NULL AND TRIM(iscr_cassa_prev) = ?"_s,
                           suo, inLinea, QString::number(vecchio));
        ++vecchio;
    }
}

// Before version 0029 lists and the online service read another column than the record's box. "fl_ct" is the box of a
// party's consultant: he is a court's only where its name, his number or the day came with him.
void RiportaAbilitazioni(Dati &dati)
{
    const auto riporta = [&](const QString &da, const QString &a, const QString &seAnche) {
        dati.db.esegui(
            u"UPDATE ragioniere SET fl_web = 1, %2 = %2 OR %1 AND (%3) WHERE %1 OR %2"_s.arg(da, a, seAnche));
    };
    const Edizione &edizione = dati.sessione.edizione;
    if (edizione.e({u"DORVALIS", u"MERIDANT", u"CARVENTI", u"GALDRONE"}))
        riporta(u"fl_ct"_s, u"fl_ctg"_s, u"COALESCE(dt_ct, NULLIF(cd_trib_ct, 0), NULLIF(n_ct, 0)) IS NOT NULL"_s);
    if (edizione.e({u"LUMERADO", u"FALCORIN"}))
        riporta(u"fl_certificatore_acustico"_s, u"fl_acustica"_s, u"1"_s);
}

// Before version 0030 some of the notes told what the service had earlier, or what a member had changed since. While
// his change waited he wasn't published whole, and KELVANTO's trainees stood there with the number of their section.
// Surnames without accents had an index, since all editions searched by them.
void TogliNoteSuperate(Dati &dati)
{
    const QString segno = u"fl_superata"_s;
    if (dati.db.esisteColonna(u"SorvaneInviate"_s, segno))
        dati.db.eseguiTutti(
            u"DELETE FROM SorvaneInviate WHERE %1; ALTER TABLE SorvaneInviate DROP COLUMN %1"_s.arg(segno));
    dati.db.esegui(u"UPDATE ragioniere SET fl_web = 1 WHERE cd_matr IN (SELECT cd_matr FROM SorvaneInviate "
                   "JOIN SorvaneAnagrafica USING (IdAggiornamento) WHERE Stato IN ('N', 'S'))"_s);
    if (dati.sessione.edizione.e({u"KELVANTO"}))
        dati.db.esegui(u"UPDATE praticante SET fl_web = 1 WHERE cd_stato_corr = 'IS'"_s);
    dati.db.esegui(u"DROP INDEX IF EXISTS ragioniere_ricerca"_s);
}

// Before version 0031 the supplied card showed a number that some editions take from elsewhere than their letters.
void MostraNumeroRegistro(Dati &dati)
{
    dati.db.esegui(u"UPDATE tb_tesserini_setup SET NomeCampo = 'numero_registro' WHERE Classe = 'C' "
                   "AND NomeCampo = 'dati_iscrizione_ter' "
                   "AND EXISTS (SELECT 1 FROM tb_tesserini_setup WHERE Classe = 'C' AND NomeCampo = 'ente')"_s);
}

// Before version 0020 only the earliest of several payments was tied to its due, and a bank's excess to a due that
// doesn't count it.
void CollegaVersamenti(Dati &dati)
{
    dati.db.eseguiTutti(u"UPDATE quote_pagate SET link_dovuto = 0 WHERE Causale = 'Eccedenza pagamento Mav';"
                        "UPDATE ragioniere SET cd_tip_pagamento = '' WHERE cd_tip_pagamento = '0' "
                        "AND NOT EXISTS (SELECT 1 FROM tb_tip_pagamento WHERE cd_tip_pagamento = '0')"_s);
    for (const Record &dovuta :
         dati.db.tutte(u"SELECT progressivo, cd_tip_collegio, cd_matr, cd_ann_comp, quota_pagataEuro - (SELECT "
                       "COALESCE(SUM(ip_incassatoEuro), 0) FROM quote_pagate WHERE link_dovuto = d.progressivo) AS "
                       "resto FROM quote_dovute d WHERE quota_pagataEuro > 0 AND resto > 0 "
                       "ORDER BY CAST(pr_rata AS INTEGER), progressivo"_s)) {
        Euro resto = dovuta.euro(u"resto");
        for (const Record &versamento :
             dati.db.tutte(u"SELECT progressivo, ip_incassatoEuro FROM quote_pagate WHERE cd_tip_collegio = ? "
                           "AND cd_matr = ? AND cd_ann_comp = ? AND link_dovuto = 0 AND ip_incassatoEuro > 0 "
                           "AND COALESCE(Causale, '') NOT LIKE 'Eccedenza %' ORDER BY dt_versamento, progressivo"_s,
                           dovuta.testo(1), dovuta.intero(2), dovuta.testo(3))) {
            if (versamento.euro(1) > resto)
                continue;
            resto -= versamento.euro(1);
            dati.db.esegui(u"UPDATE quote_pagate SET link_dovuto = ? WHERE progressivo = ?"_s, dovuta.lungo(0),
                           versamento.lungo(0));
        }
    }
}

// Before version 0022 a payment knew only the due on which it had come to lie, what no due had asked for stayed with
// one, and a flow dated a due by the day on which the agency passed the money on.
void RicordaQuoteScelte(Dati &dati)
{
    dati.db.eseguiTutti(
        u"UPDATE quote_pagate SET dovuto_scelto = link_dovuto WHERE link_dovuto IN "
        "(SELECT progressivo FROM quote_dovute);"
        "UPDATE quote_dovute AS d SET data_pagamento = (SELECT MAX(dt_versamento) FROM quote_pagate WHERE link_dovuto "
        "= d.progressivo) WHERE progressivo IN (SELECT link_dovuto FROM quote_pagate WHERE Causale LIKE 'Delega F24 %')"_s);
    AbbinaVersamentiLiberi(dati);
}

// Before version 0021 the certificates entered from a member's record went to one table in every edition; most read the
// other.
void SpostaAttestatiDichiarati(Dati &dati)
{
    const QString dichiarati = u"attestati_frequenza_dich"_s;
    const QString letti = Corsi::tabellaAttestati(dati.sessione.edizione);
    if (letti == dichiarati)
        return;
    const QString colonne = u"cd_matr, attfreq, dt_corso, ore_corso, ds_note, IDEdizioneFPC"_s;
    dati.db.esegui(
        u"INSERT INTO %1 (%3) SELECT %3 FROM %2 AS d WHERE NOT EXISTS "
        "(SELECT 1 FROM %1 WHERE cd_matr = d.cd_matr AND attfreq = d.attfreq)"_s.arg(letti, dichiarati, colonne));
    dati.db.esegui(u"DELETE FROM "_s + dichiarati);
}

} // namespace Aggiornamento
