/*
 * Builds the descriptions of a trainee's columns, each a heading with an SQL expression and the
 * rows it is read from. A column without an origin of its own is read from the trainee's row,
 * aliased p, while one passed through da() or elenco() reads other rows by the trainee's key.
 * Where several rows share that key, a plain column keeps the last, so the origin's order decides
 * the value. The expressions are pasted together as text, which makes aliases and quoting part of
 * what these functions and their callers must agree on.
 */
#include "exchange/trainee_unload/groups.h"

#include "prints/data/print_query.h"
#include "registers/common/people/mailing_address.h"

using Espressioni::giorno;
using Espressioni::letterale;
using Espressioni::recapito;
using Espressioni::unite;

namespace Scarico::Prat {
namespace {

// Separates the entries of a list that stays in one cell, so that each entry gets its own line.
constexpr QStringView aCapo = u"\r\n";

// The text in motivi goes into IN (...) as it stands, so the caller brings the quotes and commas,
// as in 'IS', 'TR'. The order matters as much as the filter, because a plain column takes the last
// row.
Origine iscrizioni(QStringView motivi, QStringView ordine)
{
    return {u"status_praticante"_s, u"cd_matr"_s, ordine.toString(),
            u"cd_evento = 'PR' AND cd_tip_evento = 'IS' AND cd_mot_evento IN (%1)"_s.arg(motivi)};
}

} // namespace

// The alias p is fixed: statoCivile() and dataDelloStato() name it in their expressions and need
// an origin that defines it.
Origine rigaPraticante()
{
    return {u"praticante p"_s, u"p.cd_matr"_s};
}

Dati nascita()
{
    return {data(u"Data Nascita", u"dt_nascita"), testo(u"Luogo Nascita", u"ds_luogo_nascita"),
            testo(u"Prov Nascita", u"cd_prov_nascita"), testo(u"Stato Nascita", u"cd_sta_nascita")};
}

Dato statoCivile()
{
    // The code is qualified with p because the code table has a column of the same name, which
    // would win inside the subquery.
    return testo(u"Stato Civile", descrizione(u"p.cd_stato_civ", u"tb_stato_civile", u"cd_stato_civ", u"ds_stato_civ"));
}

Dati corrispondenza()
{
    using enum IndirizzoPostale::Parte;
    const SqlPosta posta(u"P"_s, {}, u"p"_s);
    return {
        testo(u"Presso Recapito",
              posta.secondo({{IndirizzoPostale::Altro, posta.di(IndirizzoPostale::Altro, Presso)}})),
        testo(u"Indirizzo Recapito", posta[Via]),
        testo(u"Comune Recapito", posta[Comune]),
        testo(u"Prov Recapito", posta[Provincia]),
        testo(u"CAP Recapito", posta[Cap]),
    };
}

Dati domicilio()
{
    return {testo(u"Indirizzo Domicilio", u"ds_dom"), testo(u"Comune Domicilio", u"ds_com_dom"),
            testo(u"Prov Domicilio", u"ds_prov_dom"), testo(u"CAP Domicilio", u"cd_cap_dom")};
}

Dati residenza()
{
    return {testo(u"Indirizzo", u"ds_ind_res"), testo(u"Comune", u"ds_com_res"), testo(u"Prov", u"cd_prov_res"),
            testo(u"CAP", u"cd_cap_res")};
}

Dati titoli()
{
    // Date, city, institute and mark share this origin and all keep its last row, so they describe
    // the same title.
    const Origine studi = titoliIn(u"titolo_studio_prat");
    // An unlisted type gives no prefix and a missing title an empty text; a Null on either side of
    // || would blank the whole entry.
    const QString nome =
        u"CASE %1 WHEN 'D' THEN 'Diploma di: ' WHEN 'L' THEN 'Laurea in: ' "
        "WHEN 'U' THEN 'Dip. Universitario in: ' ELSE '' END || %2"_s.arg(tipoTitolo(), oVuoto(u"ds_titolo"));
    return {titoliConDettagli(studi, nome),
            elenco(u"TitoliStudio", studi, u"ds_titolo", u", "),
            testo(u"DataTitoliStudio", u"data_titolo_studio").da(studi),
            testo(u"CittaTitoliStudio", u"ds_citta").da(studi),
            testo(u"IstitutoTitoliStudio", u"ds_istituto").da(studi),
            testo(u"VotoTitoliStudio", u"ds_votazione").da(studi)};
}

Dato azienda()
{
    // A Null studio_prof counts as false, so the name is still shown.
    return testo(u"Presso Azienda/Ente", u"iif(studio_prof, '', ds_nome_prof)");
}

Dati nomeProf()
{
    return {testo(u"Cognome Prof", u"ds_cognome_prof"), testo(u"Nome Prof", u"ds_nome_prof")};
}

Dati indirizzoProf()
{
    return {testo(u"Indirizzo Prof", u"ds_ind_studio_prof"), testo(u"Comune Prof", u"ds_comune_prof"),
            testo(u"Prov Prof", u"ds_prov_prof"), testo(u"CAP Prof", u"ds_cap_prof")};
}

Dato profEsterno()
{
    return siONo(u"Prof Esterno", u"cd_nr_collegio = 0");
}

Dato dataIscrizioneProf()
{
    return data(u"Data Iscr Prof", u"dt_iscrizione_prof");
}

Dato partTime()
{
    return siONo(u"Part-Time", u"fl_partime");
}

// Replaces the column's origin with one that joins both kinds of supervisor. The class is tested
// in the join conditions, so at most one of r and s is filled and the other's columns are Null;
// the left joins keep the trainee even when neither matches. The expression must qualify its
// columns, since p, r and s share names such as cd_matr.
Dato delProf(const Dato &dato)
{
    return dato.da({u"praticante p LEFT JOIN ragioniere r ON p.cd_classe_prof = 'C' "
                    "AND r.cd_matr = p.cd_matr_prof "
                    "LEFT JOIN simpatizzante s ON p.cd_classe_prof = 'S' AND s.cd_matr = p.cd_matr_prof"_s,
                    u"p.cd_matr"_s});
}

Dato cambiStudio()
{
    const QString studio = unite(
        {unite({u"cognome"_s, u"nome"_s}, u" "), recapito(u"indirizzo", u"cap", u"comune", u"provincia")}, u" - ");
    return elenco(u"Cambi Studio", {u"status_prof_praticante"_s, u"cd_matr"_s, u"progressivo"_s},
                  unite({giorno(u"data_cambio"), studio}, u"  "), aCapo);
}

Dato stato()
{
    static constexpr std::pair<QStringView, QStringView> stati[]{
        {u"ISIS", u"Iscritto al 'Registro Praticanti - Prima iscrizione"},
        {u"ISRI", u"Iscritto al 'Registro Praticanti - Ripresa pratica"},
        {u"ISTR", u"Iscritto al 'Registro Praticanti - Iscrizione per trasf. da altro Ordine."},
        {u"ISRD", u"Iscritto al 'Registro Praticanti - Revoca provvedimento disciplinare"},
        {u"PDPD", u"Iscritto al 'Registro Praticanti - Provvedimento disciplinare"},
        {u"CA%", u"Cancellato dal 'Registro Praticanti"},
        {u"IN%", u"Pratica interrotta"},
        {u"RE%", u"Consegna Relazione"},
        {u"FP%", u"Pratica terminata"},
    };
    // Type and reason are matched as one word and the first pattern that fits wins. With type CA
    // and no reason, COALESCE leaves 'CA', which fits 'CA%'; without it the Null would fit
    // nothing. 'ISBA' fits no pattern and gets the empty text.
    QString parole = u"CASE"_s;
    for (const auto &[evento, detto] : stati)
        parole += u" WHEN cd_tip_evento || COALESCE(cd_mot_evento, '') LIKE %1 THEN %2"_s.arg(letterale(evento),
                                                                                              letterale(detto));
    // The CASE in parole is still open and is closed here. With a date the result reads like
    // "Data: 01/02/2003; Pratica interrotta"; without one the label drops out as well.
    return testo(u"Stato", u"%1 || %2 ELSE '' END"_s.arg(conEtichetta(u"Data: ", giorno(u"dt_evento"), u"; "), parole))
        .da({u"stato_attuale_prat"_s, u"cd_matr"_s});
}

Dato dataDelloStato(QStringView nome, QStringView codice)
{
    // The subquery yields Null unless the trainee's current state is this code, so the column
    // stays empty for trainees in another state.
    return data(nome, u"(SELECT dt_evento FROM stato_attuale_prat s WHERE s.cd_matr = p.cd_matr "
                      "AND s.cd_tip_evento = p.cd_stato_corr AND p.cd_stato_corr = %1)"_s.arg(letterale(codice)));
}

// The move to section A takes the place of the first registration.
Dato dataDeliberaIscrizione()
{
    // The comparison sorts as 0 or 1, which puts 'BA' rows after the others whatever their cd_prg,
    // and the last row is kept. A 'BA' with cd_prg 1 thus prevails over a 'TR' with cd_prg 2.
    return data(u"Data Delibera Iscrizione", u"dt_evento")
        .da(iscrizioni(u"'IS', 'TR', 'BA'", u"cd_mot_evento = 'BA', cd_prg"));
}

Dati passaggioBA()
{
    const Origine passaggi = iscrizioni(u"'BA'", u"cd_prg");
    return {data(u"Data PassaggioBADelibera", u"dt_evento").da(passaggi),
            data(u"Data PassaggioBADecorrenza", u"dt_finale").da(passaggi)};
}

Dato status()
{
    // The inner join leaves out events whose three codes have no match in motivo_evento, including
    // those where one of the codes is Null.
    const Origine eventi{u"status_praticante e JOIN motivo_evento USING (cd_evento, cd_tip_evento, cd_mot_evento)"_s,
                         u"e.cd_matr"_s, u"dt_evento, cd_prg"_s};
    return elenco(u"Status", eventi, unite({giorno(u"dt_evento"), u"ds_mot_evento"_s}, u"   "));
}

Dato controlli()
{
    return elenco(u"Controllo Svolgimento Pratica",
                  {u"controlli_prat"_s, u"cd_matr"_s, u"data_controllo, Progressivo"_s},
                  unite({giorno(u"data_controllo"), u"note"_s}, u"  "), aCapo);
}

Dati tesserino()
{
    // Cancelled cards and cards of other classes are filtered out before the list is made.
    return {elencoTesserini({u"tb_tesserini"_s, u"cd_matr"_s, u"numero"_s, u"cd_classe = 'P' AND NOT fl_annullato"_s}),
            testo(u"Password")}; // never handed out
}

Dati cassa(QStringView stato)
{
    // The number always ends in a blank and is never Null: a missing one becomes a single blank.
    // The state is an SQL expression supplied by the caller.
    return {testo(u"Matricola Cassa Prev", u"COALESCE(matr_iscr_cassa, '') || ' '"), testo(u"Stato Cassa Prev", stato),
            data(u"Data Iscrizione Cassa Prev", u"dt_iscr_cassa")};
}

Dati noteELibretto()
{
    return {testo(u"Note", u"ds_note"),
            testo(u"Numero Libretto", u"nr_libretto"),
            data(u"Data Consegna Libretto", u"dt_libretto"),
            data(u"Data Restituzione Libretto", u"dt_libretto_res"),
            data(u"Data Certificato Fine Pratica", u"dt_certfineprat"),
            testo(u"Numero Protocollo", u"nr_prot_certfineprat"),
            data(u"Data Consegna Certificato Fine Pratica", u"dt_consfineprat")};
}

Dato datiInformativi()
{
    // The code table is joined twice: t describes the answer itself, b its heading, which is the
    // row with cd_dettaglio 0. An answer with base 3 and detail 2 becomes the text of (3, 0), a
    // colon and the text of (3, 2).
    const Origine risposte{
        u"altri_dati_prat d JOIN tb_altri_dati_prat t USING (tipo, cd_base, cd_dettaglio) "
        "JOIN tb_altri_dati_prat b ON b.tipo = d.tipo AND b.cd_base = d.cd_base AND b.cd_dettaglio = 0"_s,
        u"d.cd_matr"_s, u"d.cd_base, d.cd_dettaglio"_s, u"d.tipo = 'DI'"_s};
    return elenco(u"Dati Informativi", risposte, unite({u"b.descr"_s, u"t.descr"_s}, u": "));
}

Dati esame()
{
    return {spunta(u"EsameSuperato", u"fl_esito_esame"),
            testo(u"Sessione", u"ds_sessione_esame"),
            testo(u"Luogo", u"ds_prov_abil"),
            testo(u"Istituto", u"ds_istituto_esame"),
            data(u"DataEsame", u"dt_esame"),
            testo(u"VotoEsame", u"voto_esame")};
}

// Differs from siNo() in the accent of "Sì". A Null condition counts as false and gives "No".
Dato siONo(QStringView nome, QStringView condizione)
{
    return testo(nome, u"iif(%1, 'Sì', 'No')"_s.arg(condizione));
}

} // namespace Scarico::Prat
