/*
 * Completes a print table that already exists: sectors, origin, professional data, discipline and
 * shared practices are written into its rows by UPDATE, found by qProfessionista_cd_matr or by
 * rowid. The table must have that key and the target columns beforehand, as none are added here.
 * CreaQAbilitazioni() only reads the table and makes another one, with a member's sectors side by
 * side. It shares the helper table tmpNomiSettori with the step for the descriptions, and both
 * make it anew.
 */
#include "prints/data/print_table_steps.h"

#include "core/setting_names.h"
#include "platform/values/texts.h"
#include "prints/data/declared_queries.h"
#include "prints/data/print_data.h"
#include "registers/common/status/discipline.h"
#include "registers/common/status/professional_title.h"
#include "registers/common/status/status_conditions.h"

using namespace Espressioni;

namespace {

// The alias lets a subquery name the row being updated, even where its own tables have a column of
// the same name.
QString aggiorna(const QString &tabella)
{
    return u"UPDATE locale.%1 AS stampa SET "_s.arg(identificatore(tabella));
}

// The edition's few sectors as prints write them, so that one statement serves all members.
void creaNomiSettori(const Sessione &sessione)
{
    Database &db = sessione.db;
    Stampe::CreaLocalTabella(
        db,
        {u"SELECT Sezione, Settore, Titolo, printf('%s - %s', Sezione, Descrizione) AS Descrizione "
         "FROM tb_settori WHERE AppName = ?"_s,
         {sessione.edizione.codice}},
        u"tmpNomiSettori"_s);
    // The capitals are set by a function of the program, not in SQL, so the rows are read out,
    // changed and written back by rowid.
    for (const Record &settore : db.tutte(u"SELECT rowid, Titolo, Descrizione FROM locale.tmpNomiSettori"_s)) {
        db.esegui(u"UPDATE locale.tmpNomiSettori SET Titolo = ?, Descrizione = ? WHERE rowid = ?"_s,
                  Testi::inizialiMaiuscole(settore.testo(1)), Testi::inizialiMaiuscole(settore.testo(2)),
                  settore.lungo(0));
    }
}

// An inner join: a sector that the edition does not list in tmpNomiSettori drops out.
// creaNomiSettori() must have run before this is used.
const QString settori =
    u"Settori_Rag SR JOIN locale.tmpNomiSettori n ON SR.Sezione = n.Sezione AND SR.Settore = n.Settore"_s;
// Shared, so that the descriptions and the numbered Abil columns follow the same order. SQLite
// sorts Null first, which puts a sector without a date ahead of the dated ones.
const QString ordineSettori = u" ORDER BY SR.DataIscr, SR.Sezione, SR.Settore"_s;

CampiStampa campiAbilitazione()
{
    // The column is free text. 2024-03-09 gives TSdata 09/03/2024 and TSanno 2024; a bare 2024 is
    // shown in TSdata as it was typed and leaves TSanno Null.
    const QString dataTitolo = dataInTesto(u"data_titolo_studio");
    return {{u"Titolo", u"n.Titolo"},
            {u"Sezione", u"SR.Sezione"},
            {u"Settore", u"SR.Settore"},
            {u"DescrizioneSettore", u"n.Descrizione"},
            {u"Sessione", u"COALESCE(SessioneAbil, '') || ' '"},
            {u"Luogo", u"LuogoAbil"},
            {u"Istituto", u"IstitutoAbil"},
            {u"DataEsame", giorno(u"DataAbil")},
            {u"AnnoEsame", u"strftime('%Y', DataAbil)"},
            {u"Voto", u"VotoAbil"},
            {u"DataIscr", giorno(u"DataIscr")},
            {u"TSdes", u"ds_titolo"},
            {u"TSdata", u"COALESCE(%1, data_titolo_studio)"_s.arg(giorno(dataTitolo))},
            {u"TSanno", u"strftime('%Y', %1)"_s.arg(dataTitolo)},
            {u"TSistituto", u"ds_istituto"},
            {u"TSluogo", u"ds_citta"},
            {u"TSvoto", u"ds_votazione"},
            {u"TStipo", u"t.tipo_studio"}};
}

} // namespace

void Stampe::AggiungiDescrizioneSettori(const Sessione &sessione, const QString &tabella, QDate giorno)
{
    creaNomiSettori(sessione);
    // Who passes from one section of the accountants to the other leaves the first. Where each is a register of its own
    // he may have been on another one then.
    const Edizione &edizione = sessione.edizione;
    const QString sue = edizione.numerazione == Numerazione::SezioneDoppia ? u"stampa.\"Set\", stampa.SezioneBis"_s
                        : edizione.e({u"DORVALIS"})                        ? u"stampa.\"Set\""_s
                                                                           : QString();
    // A member whose first section is empty is not limited, or all his sectors would vanish from
    // the text.
    const QString soloLeSue =
        sue.isEmpty() ? sue : u" AND (COALESCE(stampa.\"Set\", '') = '' OR SR.Sezione IN (%1))"_s.arg(sue);
    // Sectors registered after the day are left out, those without a date stay. The inner SELECT
    // sorts and group_concat takes the rows as they come. A member with rows in Settori_Rag of
    // which none fits gets an empty text, not Null, and the next statement looks for just that;
    // members without such rows are not touched.
    sessione.db.esegui(
        aggiorna(tabella)
            + u"(DescrizioneSettori, DescrizioneSettori2) = (SELECT COALESCE(group_concat(Titolo, ', '), ''), "
              "COALESCE(group_concat(Descrizione, ', '), '') FROM (SELECT Titolo, Descrizione FROM "_s
            + settori + u" WHERE SR.cd_matr = stampa.qProfessionista_cd_matr AND COALESCE(SR.DataIscr <= ?, TRUE)"_s
            + soloLeSue + ordineSettori + u")) WHERE qProfessionista_cd_matr IN (SELECT cd_matr FROM Settori_Rag)"_s,
        giorno);
    const QString diDiploma = sqlTitoloDiDiploma(sessione.edizione, u"qProfessionista_cd_matr");
    if (!diDiploma.isEmpty())
        sessione.db.esegui(aggiorna(tabella)
                           + u"DescrizioneSettori = %1 WHERE DescrizioneSettori = ''"_s.arg(diDiploma));
}

// What the member's record says of his first registration holds over the application.
void Stampe::AggiungiDatiDomandaIscrizione(const Sessione &sessione, const QString &tabella)
{
    // With a single MAX, SQLite takes the other bare columns from the row that holds the maximum,
    // so each member gets the data of his latest IS event. Nothing reads MAX(dt_evento) itself,
    // but without it the row would be an arbitrary one.
    sessione.db.esegui(
        aggiorna(tabella)
        + u"ProvenienteDa = COALESCE(ordine, provincia, sigla), "
          "ProvPrimaIscrProf = COALESCE(NULLIF(ProvPrimaIscrProf, ''), sigla), "
          "AlboPrimaIscrProf = COALESCE(NULLIF(AlboPrimaIscrProf, ''), ordine) "
          "FROM (SELECT status_ragioniere.cd_matr AS chiave, NULLIF(ds_ordine, '') AS ordine, "
          "NULLIF(cd_sg_prov_collegio, '') AS sigla, "
          "ds_provincia AS provincia, MAX(dt_evento) FROM status_ragioniere JOIN tb_domande_rag ON tb_domande_rag.rowid = "_s
        + Stato::domanda()
        + u" LEFT JOIN tb_italia_prov ON cd_sg_prov = cd_sg_prov_collegio WHERE cd_tip_evento = 'IS' "
          "AND status_ragioniere.cd_mot_evento NOT IN ('SO', 'RS') GROUP BY chiave) "
          "WHERE chiave = qProfessionista_cd_matr AND COALESCE(ordine, sigla) IS NOT NULL"_s);
    // Must come second, as it looks up the ProvPrimaIscrProf that the statement above may just
    // have filled in. A code that tb_italia_prov does not know gives an empty text.
    sessione.db.esegui(aggiorna(tabella)
                       + u"DsProvinciaPrimaIscrizione = COALESCE((SELECT ds_provincia FROM tb_italia_prov "
                         "WHERE cd_sg_prov = ProvPrimaIscrProf), '') WHERE ProvPrimaIscrProf <> ''"_s);
}

// An edition declares them either as texts or as items of a list.
void Stampe::AggiungiDatiProfessionali(Database &db, const QString &tabella)
{
    // ragioniere here is the table of the subquery below, into which this text is put. The list is
    // used only where the declared texts give Null.
    const QString voci =
        elenco(u"SELECT DISTINCT descr AS voce FROM altri_dati d JOIN tb_altri_dati t USING (tipo, cd_base) "
               "WHERE d.cd_matr = ragioniere.cd_matr AND tipo = 'DP' AND t.cd_dettaglio = 0 ORDER BY 1");
    db.esegui(aggiorna(tabella)
              + u"DatiProfessionali = (SELECT COALESCE(%1, %2) FROM ragioniere "
                "WHERE cd_matr = stampa.qProfessionista_cd_matr)"_s.arg(Dichiarati::datiProfessionali(), voci));
}

void Stampe::AggiungiSchedaDisciplinare(const Sessione &sessione, const QString &tabella, QDate giorno)
{
    Database &db = sessione.db;
    // The sheet is worked out person by person, so the rows are first narrowed down to members
    // with an entry in disciplinare or an SO event.
    const QString conMisure = u"SELECT rowid, qProfessionista_cd_matr, CognomeNomeProf FROM locale.%1 "
                              "WHERE qProfessionista_cd_matr IN (SELECT cd_matr FROM disciplinare "
                              "UNION SELECT cd_matr FROM status_ragioniere WHERE cd_mot_evento = 'SO')"_s;
    for (const Record &riga : db.tutte(conMisure.arg(identificatore(tabella)))) {
        const QString scheda = Disciplina::scheda(sessione, riga.intero(1), riga.testo(2), giorno).testo.trimmed();
        // A blank sheet writes nothing, so the column stays as it was.
        if (!scheda.isEmpty())
            db.esegui(aggiorna(tabella) + u"SchedaDisciplinare = ? WHERE rowid = ?"_s, scheda, riga.lungo(0));
    }
}

void Stampe::AggiornaStudiAssociatiMultipli(const Sessione &sessione, const QString &tabella, QDate giorno)
{
    // The parameters are numbered because the day is bound once and used three times. Missing
    // dates count as belonging, while a practice that ends on the day itself is out. With the
    // setting at 2, groups 12 and 15, the latter with nr_sezione 7, give the codes "12 - 15Stp"
    // and the numbers "12 - 7". Members with a single practice keep their columns unchanged.
    sessione.db.esegui(
        aggiorna(tabella)
            + u"assocCodiceM = codici, assocNrSezioneM = numeri FROM (SELECT chiave, group_concat(codice, ' - ') AS "
              u"codici, "
              "group_concat(COALESCE(numero, codice), ' - ') AS numeri FROM (SELECT c.cd_matr AS chiave, "
              "cd_gruppo || CASE WHEN ?1 AND nr_sezione > 0 THEN 'Stp' ELSE '' END AS codice, NULLIF(nr_sezione, 0) AS "
              "numero "
              "FROM componenti_associati c JOIN associati a USING (cd_gruppo) WHERE c.cd_classe = 'C' "
              "AND COALESCE(dt_ingresso <= ?2, 1) AND COALESCE(c.dt_cessazione > ?2, 1) AND COALESCE(a.dt_cessazione > "
              "?2, 1) "
              "ORDER BY c.cd_matr, cd_gruppo) GROUP BY chiave HAVING COUNT(*) > 1) WHERE chiave = qProfessionista_cd_matr"_s,
        sessione.impostazioni(Impostazioni::StampaAlboStudiAssociatiSTP) == 2, giorno);
}

void Stampe::CreaQAbilitazioni(const Sessione &sessione, const QString &tabella)
{
    // Made again, so that this step does not depend on AggiungiDescrizioneSettori() having run
    // before.
    creaNomiSettori(sessione);
    // Serves only for its sql(): it has no name to be stored under, and its first field is not the
    // key that di() needs.
    QueryStampa suoi{
        {},
        campiAbilitazione(),
        settori
            + u" LEFT JOIN titolo_studio_rag r ON r.cd_matr = SR.cd_matr AND r.progressivo = ProgressivoTS "
              "LEFT JOIN titolo_studio t USING (cd_titolo)"_s,
        u"SR.cd_matr IN (SELECT qProfessionista_cd_matr FROM locale.%1)"_s.arg(identificatore(tabella))};
    QString affiancati;
    // Turns a member's rows into columns: Voto at place 2 becomes MAX(Voto) FILTER (WHERE posto =
    // 2) AS Abil2_Voto. A place occurs once for each member, so MAX merely picks that one value. A
    // place he lacks gives Null, and a fifth sector is dropped.
    for (int posto = 1; posto <= 4; ++posto) {
        for (const CampoStampa &campo : suoi.campi)
            affiancati += u", MAX(%1) FILTER (WHERE posto = %2) AS Abil%2_%1"_s.arg(campo.nome, QString::number(posto));
    }
    // Added only after the loop, or key and place would get Abil columns of their own.
    suoi.campi += CampiStampa{{u"cd_matr", u"SR.cd_matr"},
                              {u"posto", u"row_number() OVER (PARTITION BY SR.cd_matr"_s + ordineSettori + u')'}};
    CreaLocalTabella(sessione.db,
                     {u"SELECT cd_matr"_s + affiancati + u" FROM ("_s + suoi.sql() + u") GROUP BY cd_matr"_s},
                     u"qAbilitazioni"_s);
    // Can be unique because GROUP BY has left one row for each member.
    sessione.db.esegui(u"CREATE UNIQUE INDEX locale.qAbilitazioni_matr ON qAbilitazioni (cd_matr)"_s);
}
