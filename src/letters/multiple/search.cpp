/*
 * Builds the one SELECT that lists the people of a multiple print, and the choices of type, reason
 * and council date that narrow it. sqlElenco puts together columns, tables, conditions and order,
 * which separate helpers derive from the same Ricerca; they must agree on mode and class, because
 * the alias d, an application, is in the FROM clause only outside SuAlbo. Where a case lacks an
 * application column, colonneDomanda mostly selects NULL under the same name. Values to bind
 * travel inside Condizione next to their text, in the order of the question marks.
 */
#include "letters/multiple/search.h"

#include "registers/common/people/honorary_title.h"
#include "registers/common/people/mailing_address.h"
#include "registers/common/people/member.h"
#include "registers/common/people/registration_number.h"
#include "registers/common/procedures/protocol_number.h"
#include "registers/common/status/traineeship.h"

namespace StampeMultiple {

namespace {

// Ricerca::motivo is an index into this table, so the rows must keep their places: motivi() offers
// them by position and codiceMotivo() reads the code there without a range check. The codes are
// not unique: 3, 5 and 10 all give TR, and only the type of application or the state tells them
// apart.
constexpr std::pair<QStringView, QStringView> tuttiIMotivi[]{{u"(Tutti)", u"XX"},
                                                             {u"Prima iscrizione", u"IS"},
                                                             {u"Reiscrizione", u"RE"},
                                                             {u"Trasferimento da altro ordine", u"TR"},
                                                             {u"Dimissioni", u"RI"},
                                                             {u"Trasferimento ad altro ordine", u"TR"},
                                                             {u"Radiazione", u"RA"},
                                                             {u"Irreperibilità", u"IR"},
                                                             {u"Altri motivi", u"AL"},
                                                             {u"Decesso", u"DE"},
                                                             {u"Nulla osta per trasferimento", u"TR"},
                                                             {u"Fine Pratica", u"FP"}};
// Position of "Nulla osta per trasferimento" above; it must move with that row.
constexpr int nullaOsta = 10;

QString tabellaPersone(const Ricerca &ricerca)
{
    return ricerca.praticanti() ? u"praticante"_s : u"ragioniere"_s;
}

// "@" is the person's table.
const QString diTutti =
    u"@.cd_matr, @.ds_cognome, @.ds_nome, @.cd_sesso, @.cd_fiscale, @.dt_nascita, @.ds_luogo_nascita, "
    "@.cd_sta_nascita, @.ds_ind_res, @.cd_cap_res, @.ds_istituto_esame, @.dt_esame, @.dt_iscrizione, @.ds_internet, "
    "@.ds_legalmail, s.data_titolo_studio, s.ds_citta, ts.ds_titolo, s.ds_istituto, s.ds_votazione, "
    "codice_classe, "_s;
const QString degliIscritti =
    u"cd_sg_prov_nascita, ds_comune_res, cd_sg_prov_res, nr_tl_res, nr_tl_res2, ds_ind_studio, ds_comune_studio, "
    "cd_cap_studio, cd_sg_prov_studio, nr_tl_studio, nr_tl_studio2, nr_tl_studio3, dt_decesso, dt_prima_iscrizione, "
    "dt_anzianita, legge818, Requisiti818, dt_domanda818, dt_delibera818, ds_commento1 AS Annotazioni, "_s;
// Aliases bring the trainees' columns to the members' names, with NULL for what their table lacks.
// %1 is filled with the expression for the start of the traineeship. Each of these lists ends in a
// comma because another piece is always appended.
const QString deiPraticanti =
    u"cd_prov_nascita AS cd_sg_prov_nascita, ds_com_res AS ds_comune_res, cd_prov_res AS cd_sg_prov_res, "
    "ds_tel_res AS nr_tl_res, NULL AS nr_tl_res2, ds_ind_studio_prof AS ds_ind_studio, ds_comune_prof AS "
    "ds_comune_studio, ds_cap_prof AS cd_cap_studio, ds_prov_prof AS cd_sg_prov_studio, ds_tel_prof AS nr_tl_studio, "
    "NULL AS nr_tl_studio2, NULL AS nr_tl_studio3, NULL AS dt_decesso, NULL AS dt_prima_iscrizione, NULL AS legge818, "
    "@.ds_note AS Annotazioni, %1 AS dt_inizio_pratica, dt_fine_pratica, dt_certfineprat, dt_consfineprat, "
    "dt_dom_certfineprat, dt_prot_certfineprat, nr_prot_certfineprat, "_s;

QString colonnePersona(const Sessione &sessione, const Ricerca &ricerca)
{
    // Members have the examination columns in every edition, trainees only in these two; elsewhere
    // the names are kept and the value is NULL.
    const bool conEsame = !ricerca.praticanti() || sessione.edizione.e({u"LUMERADO", u"TESSAVORNE"});
    const bool senzaLettera = !ricerca.praticanti() && sessione.edizione.e({u"SOLVARIS"});
    const QString persone = tabellaPersone(ricerca);
    // The replacement of "@" covers only the column lists, since the other expressions are
    // appended after it and already receive the table's name.
    return QString(diTutti + (ricerca.praticanti() ? deiPraticanti.arg(Tirocinio::sqlInizio(persone)) : degliIscritti))
               .replace(u'@', persone)
           + sqlTitoloOnorifico(persone)
           + u" AS titolo, %1 AS SessioneAbilitazione, %2 AS ProvinciaAbilitazione, %3 AS Sezione, "
             "IIF(%4.cd_matr > 0, %5, NULL) AS NumeroIscrizione"_s // an applicant's provisional key is no number
                 .arg(conEsame ? u"ds_sessione_esame" : u"NULL", conEsame ? u"ds_prov_abil" : u"NULL",
                      NumeroIscrizione::espressioneSezione(sessione, ricerca.classe), persone,
                      NumeroIscrizione::espressione(sessione, ricerca.classe, senzaLettera));
}

// What the row tells of the application. In SuAlbo there is none, so nothing here may name d in
// that mode.
QString colonneDomanda(const Ricerca &ricerca)
{
    const bool conDomanda = ricerca.modo != Ricerca::SuAlbo;
    const bool diIscritto = conDomanda && !ricerca.praticanti();
    QStringList colonne;
    // Takes names divided by single spaces: "cd_data_pres" becomes "d.cd_data_pres" when the
    // application has it, otherwise "NULL AS cd_data_pres".
    const auto aggiungi = [&colonne](bool presenti, const QString &nomi) {
        for (const QString &nome : nomi.split(u' '))
            colonne << (presenti ? u"d."_s : u"NULL AS "_s) + nome;
    };
    aggiungi(conDomanda, u"cd_data_pres dt_istruttoria cd_tipo_domanda cd_mot_evento dt_dec_canc cd_sg_prov_collegio "
                         "ds_ordine cd_data_dal"_s);
    // A member's application gives its protocol as it stands; a trainee's gives it only if
    // sqlProtocollata holds, and NULL otherwise.
    for (const QString &nome : {u"nr_protocollo"_s, u"dt_protocollo"_s})
        colonne << (!conDomanda  ? u"NULL"_s
                    : diIscritto ? u"d."_s + nome
                                 : u"IIF(%1, d.%2, NULL)"_s.arg(sqlProtocollata, nome))
                       + u" AS "_s + nome;
    aggiungi(diIscritto, u"nr_delibera dt_nulla_osta cd_data_al"_s);
    // The flag comes from the application when there is one, so it can differ from the person's
    // present one; trainees always get 0.
    colonne << (diIscritto ? u"d."_s : ricerca.praticanti() ? u"0 AS "_s : u"ragioniere."_s) + u"fl_iscritto_elenco"_s;
    // One row for each person, so his own key is enough. TipoDomanda is not selected in this mode.
    if (!conDomanda)
        return colonne.join(u", "_s) + u", %1.cd_matr AS chiave"_s.arg(tabellaPersone(ricerca));

    // Marks a member's transfer that is still pending but already has its release date, so that it
    // reads "Nulla osta " before the reason.
    const QString conNullaOsta = u"IIF(d.st_istruttoria = 'DP' AND d.cd_tipo_domanda = 'CA' AND d.cd_mot_evento = 'TR' "
                                 "AND d.dt_nulla_osta IS NOT NULL, 'Nulla osta ', '') || "_s;
    // The same person can have several applications, hence the double key: application 12 of
    // person 345 gives "12-345". A reason with a blank description falls back to "Altro: " and the
    // text written in the application.
    return colonne.join(u", "_s)
           + u", d.rowid || '-' || %1.cd_matr AS chiave, %2COALESCE(NULLIF(trim(m.ds_mot_evento), ''), "
             "'Altro: ' || COALESCE(d.ds_motivo, '')) AS TipoDomanda"_s.arg(tabellaPersone(ricerca),
                                                                            diIscritto ? conNullaOsta : QString());
}

QString tabelle(const Ricerca &ricerca)
{
    // MIN(rowid) takes a single reason even if several rows match, otherwise an application would
    // appear once for each of them.
    const QString motivo = u"JOIN motivo_evento m ON m.rowid = (SELECT MIN(rowid) FROM motivo_evento WHERE %1)"_s;
    const QString suo =
        u"cd_evento = d.cd_mot_domanda AND cd_tip_evento = d.cd_tipo_domanda AND cd_mot_evento = d.cd_mot_evento"_s;
    QString da = tabellaPersone(ricerca);
    // LEFT goes before the JOIN of the reason, so a trainee's application without a known reason
    // stays in the list; a member's is dropped by the plain JOIN below. For FP the event type
    // alone is enough to find the reason.
    if (ricerca.modo != Ricerca::SuAlbo && ricerca.praticanti())
        da = u"tb_domande_prat d JOIN praticante ON praticante.cd_matr = d.nr_collegio LEFT "_s
             + motivo.arg(u"IIF(d.cd_mot_evento = 'FP', cd_tip_evento = 'FP', %1)"_s.arg(suo));
    else if (ricerca.modo != Ricerca::SuAlbo)
        da = u"tb_domande_rag d JOIN ragioniere USING (cd_matr) "_s + motivo.arg(suo);
    // The condition on progressivo belongs to the join: in WHERE it would remove whoever has no
    // qualification recorded.
    return da
           + u" LEFT JOIN titolo_studio_%2 s "
             "ON s.cd_matr = %1.cd_matr AND s.progressivo = 1 LEFT JOIN titolo_studio ts ON ts.cd_titolo = "
             "s.cd_titolo"_s.arg(tabellaPersone(ricerca), ricerca.praticanti() ? u"prat" : u"rag");
}

// Pending applications ignore the dates; decided ones must fall in the period.
Condizione perStato(const Ricerca &ricerca)
{
    if (ricerca.modo == Ricerca::Presentate)
        return {!ricerca.praticanti() && ricerca.motivo == nullaOsta
                    ? u"d.st_istruttoria = 'DP' AND d.dt_nulla_osta IS NOT NULL"_s
                    : u"d.st_istruttoria = 'DP'"_s};
    // The two days may come in either order: from 31 March to 1 March is searched as 1 to 31
    // March.
    const auto [dal, al] = std::minmax(ricerca.dal, ricerca.al);
    const Condizione deliberata = traDate(u"date(d.dt_istruttoria)"_s, dal, al);
    // State FP is accepted only when the end of traineeship is asked for; for the other types
    // applications with that reason are left out.
    if (ricerca.praticanti())
        return Condizione{ricerca.tipo == Ricerca::FinePratica
                              ? u"d.st_istruttoria IN ('IS', 'CA', 'FP', 'NS')"_s
                              : u"d.st_istruttoria IN ('IS', 'CA', 'NS') AND d.cd_mot_evento <> 'FP'"_s}
               + eAnche(deliberata);
    // A member's transfer counts from its release too, though its state is still DP, so the period
    // is compared with both dates.
    return Condizione{u"(d.st_istruttoria IN ('IS', 'CA', 'NS') "
                      "OR d.st_istruttoria = 'DP' AND d.dt_nulla_osta IS NOT NULL)"_s}
           + eAnche(deliberata + Condizione{u" OR "_s} + traDate(u"date(d.dt_nulla_osta)"_s, dal, al));
}

Condizione condizioni(const Sessione &sessione, const Ricerca &ricerca)
{
    // The people were already chosen and stored in tmp_rag under this workstation's name; type,
    // reason, dates and availability play no part.
    if (ricerca.modo == Ricerca::SuAlbo)
        return {tabellaPersone(ricerca) + u".cd_matr IN (SELECT cd_matr FROM tmp_rag WHERE UserName = ?)"_s,
                {sessione.postazione}};
    Condizione dove = perStato(ricerca);
    // For trainees the accepted pairs are listed, type and reason joined after trimming: CA with
    // TR gives "CATR". They match what motivi() offers them, so a reason added there must be added
    // here too.
    dove += eAnche({ricerca.praticanti() ? u"trim(d.cd_tipo_domanda) || trim(d.cd_mot_evento) "
                                           "IN ('ISIS', 'ISTR', 'CA00', 'CAAL', 'CARI', 'CATR', 'CAFP')"_s
                                         : u"d.cd_mot_evento NOT IN ('TA', 'TE', 'SO', 'RS')"_s});
    dove += eAnche(ricerca.tipo == Ricerca::Tutti ? Condizione{u"d.cd_tipo_domanda IN ('IS', 'CA')"_s}
                                                  : Condizione{u"d.cd_tipo_domanda = ?"_s, {ricerca.codiceTipo()}});
    // 0 must add nothing: its code XX is only for template names and would match no application.
    if (ricerca.motivo != 0)
        dove += eAnche({u"d.cd_mot_evento = ?"_s, {ricerca.codiceMotivo()}});
    if (!ricerca.praticanti() && !ricerca.disponibilita.isEmpty())
        dove +=
            eAnche({u"ragioniere.cd_matr IN (SELECT cd_matr FROM disponibilita_dichiarate WHERE disponibilita = ?)"_s,
                    {ricerca.disponibilita}});
    return dove;
}

// Pending applications start from the highest number, the other modes from the lowest. In a list
// of members the second key is nr_elenco or nr_collegio, depending on the register each belongs
// to.
QString perNumero(const Ricerca &ricerca)
{
    if (ricerca.modo == Ricerca::Presentate)
        return u"d.nr_collegio DESC"_s;
    if (ricerca.modo == Ricerca::Deliberate)
        return u"d.nr_albo, d.nr_collegio"_s;
    return ricerca.praticanti() ? u"praticante.cd_matr"_s
                                : u"nr_albo, IIF(%1, nr_elenco, nr_collegio)"_s.arg(sqlInElenco(u"ragioniere."));
}

QString ordine(const Ricerca &ricerca)
{
    const QString persone = tabellaPersone(ricerca);
    // Also closes every other order, so that equal numbers or postcodes are sorted by name, and
    // namesakes by key.
    const QString perNome = u"ds_cognome COLLATE nomi, ds_nome COLLATE nomi, %1.cd_matr"_s.arg(persone);
    if (ricerca.ordine == Ricerca::PerNumero)
        return perNumero(ricerca) + u", "_s + perNome;
    if (ricerca.ordine == Ricerca::PerCapResidenza)
        return u"cd_cap_res, "_s + perNome;
    if (ricerca.ordine == Ricerca::PerNome)
        return perNome;
    return SqlPosta(ricerca.classe)[IndirizzoPostale::Cap] + u", "_s + perNome;
}

} // namespace

// The end of a traineeship is a kind of cancellation here, so both give CA.
QString Ricerca::codiceTipo() const
{
    return tipo == Tutti ? u"XX"_s : tipo == Iscrizione ? u"IS"_s : u"CA"_s;
}

QString Ricerca::codiceMotivo() const
{
    return tuttiIMotivi[motivo].second.toString();
}

std::vector<VoceLista> Ricerca::tipi() const
{
    std::vector<VoceLista> voci{{u"(Tutti)"_s, int(Tutti)}};
    if (modo == SuAlbo)
        return voci;
    voci.push_back({u"Iscrizione"_s, int(Iscrizione)});
    voci.push_back({u"Cancellazione"_s, int(Cancellazione)});
    if (praticanti())
        voci.push_back({u"Fine Pratica"_s, int(FinePratica)});
    return voci;
}

// Positions in tuttiIMotivi, in the order shown to the user. With type Tutti only "(Tutti)" is
// offered.
std::vector<VoceLista> Ricerca::motivi() const
{
    QList<int> offerti{0};
    if (tipo == Iscrizione)
        offerti += praticanti() ? QList{1, 3} : QList{1, 2, 3};
    else if (tipo == Cancellazione)
        offerti += praticanti() ? QList{4, 5, 8} : QList{4, 5, 8, 9, 6, 7, nullaOsta};
    else if (tipo == FinePratica)
        offerti << 11;
    std::vector<VoceLista> voci;
    for (const int uno : offerti)
        voci.push_back({tuttiIMotivi[uno].first.toString(), uno});
    return voci;
}

std::vector<VoceLista> dateDelibere(Database &db, const QString &classe)
{
    // date() drops the time, so DISTINCT gives one entry a day; what SQLite can't read as a date
    // becomes NULL and is left out. The ISO form makes the text order chronological.
    const QString sql =
        u"SELECT DISTINCT date(dt_istruttoria) FROM %1 WHERE st_istruttoria IN ('IS', 'CA', 'NS', 'FP') "
        "AND date(dt_istruttoria) IS NOT NULL ORDER BY 1 DESC"_s;
    std::vector<VoceLista> voci;
    for (const Riga &riga : db.righe(sql.arg(classe == u"P" ? u"tb_domande_prat" : u"tb_domande_rag")))
        voci.push_back({testoData(riga.data(0)), riga.data(0)});
    return voci;
}

// The conditions are appended after the columns and tables, and the order last, as SQL wants them.
Condizione sqlElenco(const Sessione &sessione, const Ricerca &ricerca)
{
    return Condizione{u"SELECT %1, %2 FROM %3 WHERE "_s.arg(colonnePersona(sessione, ricerca), colonneDomanda(ricerca),
                                                            tabelle(ricerca))}
           + condizioni(sessione, ricerca) + Condizione{u" ORDER BY "_s + ordine(ricerca)};
}

} // namespace StampeMultiple
