/*
 * Builds the groups of data that a custom print can hold, each as a tick column, a label and a
 * piece of SQL over the member's row. No query runs here: the helpers join text, and gruppi hands
 * the finished expressions to its callers. The subqueries reach the member through the name
 * ragioniere, so an expression works only in a statement where that table stands under that name.
 * Several helpers turn a missing value into NULL, so that the words around it go with it.
 */
#include "prints/data/declared_queries.h"
#include "prints/lists/custom_print.h"
#include "registers/common/codes/courses.h"
#include "registers/common/people/member.h"
#include "registers/common/people/registration_number.h"
#include "registers/common/status/status_conditions.h"

using namespace Espressioni;

namespace {

// Begins with a blank so that it can follow a table name directly. The bare cd_matr is that of the
// inner table, because the inner query's columns come before the outer ones.
const QString sue = u" WHERE cd_matr = ragioniere.cd_matr"_s;

// Looks a description up by its code. The code column must have the same name in both tables:
// nome(tb_stato_civile, cd_stato_civ, ds_stato_civ) compares t.cd_stato_civ with
// ragioniere.cd_stato_civ. Code 0 finds no row, so the result is NULL.
QString nome(QStringView tabella, QStringView codice, QStringView colonna)
{
    return u"(SELECT %3 FROM %1 t WHERE t.%2 = ragioniere.%2 AND t.%2 <> 0)"_s.arg(tabella, codice, colonna);
}

// Left out with its words when the value is missing.
QString dopo(QStringView parole, QStringView valore)
{
    // NULLIF makes an empty text NULL, and in SQL joining anything to NULL gives NULL. An empty
    // nr_fax_studio thus removes "Fax " as well.
    return u"%1 || NULLIF(%2, '')"_s.arg(letterale(parole), valore);
}

// "studio" or "res"
QString indirizzo(const QString &quale)
{
    // The suffix must exist on all six columns: "studio" reads ds_ind_studio, cd_cap_studio and so
    // on, "res" reads ds_ind_res.
    return unite(
        {recapito(u"ds_ind_"_s + quale, u"cd_cap_"_s + quale, u"ds_comune_"_s + quale, u"cd_sg_prov_"_s + quale),
         dopo(u"Tel. ", u"nr_tl_"_s + quale), dopo(u"Fax ", u"nr_fax_"_s + quale)},
        u" - ");
}

// The condition in quale goes in as SQL text and must name its columns through evento, as in
// evento.cd_mot_evento = 'SO'.
QString ultimoEvento(const QString &quale, QDate oggi)
{
    return giorno(Stato::ultimoEvento(Stato::decorrenza(u"evento"_s), u"ragioniere.cd_matr"_s, quale, oggi));
}

// The ready expressions in altre come first and the ticks follow them. The list is taken by value,
// so it can be extended here.
QString spuntate(std::initializer_list<std::pair<QStringView, QStringView>> voci, QStringList altre = {})
{
    // Without an ELSE, an unset tick gives NULL instead of a text. The column must go in as a
    // quoted identifier: bare, legge494/96 would be read as a division.
    for (const auto &[colonna, testo] : voci)
        altre << u"CASE WHEN %1 THEN %2 END"_s.arg(identificatore(colonna.toString()), letterale(testo));
    return unite(altre, u", ");
}

QString abilitazioni()
{
    return spuntate({{u"legge494/96", u"Legge 494/96"},
                     {u"legge626/94", u"Legge 626/94"},
                     {u"legge46/90", u"Legge 46/90"},
                     {u"legge40/2000", u"Legge 40/2000"},
                     {u"fl_legge81/08", u"Legge 81/08"},
                     {u"fl_acustica", u"Tecnico acustica amb."},
                     {u"eureta", u"EurEta"}},
                    {dopo(u"Legge 818 n. ", u"legge818")});
}

// The two declared texts stand before the ticks, since spuntate appends to what it is given.
QString altriDati()
{
    return spuntate({{u"fl_ct", u"Consulente tecnico"},
                     {u"fl_ctg", u"Consulente tecnico del Giudice"},
                     {u"fl_perito_tribunale", u"Perito del tribunale"},
                     {u"fl_RuoloNazAss", u"Ruolo Naz. Per. Ass."},
                     {u"fl_attivita_ex", u"Attività professionale esclusiva"}},
                    {Dichiarati::attivitaPrevalente(), Dichiarati::datiProfessionali()});
}

QString cassa(const Edizione &edizione)
{
    return unite(
        {Stampe::statoCassa(edizione), dopo(u"matr. ", u"matr_iscr_eppi"), dopo(u"dal ", giorno(u"dt_iscr_eppi"))},
        u" ");
}

} // namespace

// The window makes one tick for each entry and binds it to the column named first, so a new group
// also needs that column in tb_st_ragioniere. The order here is the order on the screen.
std::vector<StampaPersonalizzata::GruppoDati> StampaPersonalizzata::gruppi(const Sessione &sessione)
{
    const QDate oggi = sessione.dialogo.oggi();
    // Where a closing word follows dopo, it disappears too: without a birth province, "(" and ")"
    // are both left out. Likewise, without a registration number the whole "collegio" text is
    // NULL, whichever register the CASE picks.
    return {
        {u"nominativo"_s, u"Cognome Nome"_s, unite({u"ds_cognome"_s, u"ds_nome"_s}, u" ")},
        {u"nascita"_s, u"Data e luogo di nascita"_s,
         unite({giorno(u"dt_nascita"), u"ds_luogo_nascita"_s, dopo(u"(", u"cd_sg_prov_nascita") + u" || ')'"_s}, u" ")},
        {u"sesso"_s, u"Sesso"_s, u"cd_sesso"_s},
        {u"Stato_civile"_s, u"Stato civile"_s, nome(u"tb_stato_civile", u"cd_stato_civ", u"ds_stato_civ")},
        {u"titolo_studio"_s, u"Titoli di studio"_s, Dichiarati::titoliStudio()},
        {u"attestati_frequenza"_s, u"Attestati di frequenza"_s,
         elenco(u"SELECT DISTINCT attfreq AS voce FROM "_s + Corsi::tabellaAttestati(sessione.edizione) + sue)},
        {u"fiscale_iva"_s, u"Codice fiscale e p. IVA"_s, unite({u"cd_fiscale"_s, u"cd_partita_iva"_s}, u" - ")},
        {u"ind_studio"_s, u"Indirizzo studio"_s, indirizzo(u"studio"_s)},
        {u"ind_residenza"_s, u"Indirizzo residenza"_s, indirizzo(u"res"_s)},
        {u"attività_iva"_s, u"Attività IVA"_s, unite({u"cd_attivita_iva1"_s, u"cd_attivita_iva2"_s}, u", ")},
        {u"collegio"_s, u"Dati albo"_s,
         u"CASE WHEN %1 THEN 'Elenco Speciale n. ' ELSE 'Ravi n. ' END || NULLIF(%2, '')"_s.arg(
             sqlInElenco(), NumeroIscrizione::espressioneTesto(sessione, u"C"))},
        {u"cassaprevidenza"_s, u"Dati ente previdenza"_s, cassa(sessione.edizione)},
        {u"contribuente"_s, u"Codice contribuente"_s,
         u"(SELECT codice_contribuente FROM quote_dovute%1 AND cd_tip_collegio = 'C' AND codice_contribuente <> '' "
         "ORDER BY cd_ann_comp DESC)"_s.arg(sue)},
        {u"altri_albi"_s, u"Altri albi"_s,
         elenco(u"SELECT ds_albo AS voce FROM altri_albi WHERE albo > 0 AND albo IN (cd_ordine1, cd_ordine2, "
                u"cd_ordine3)")},
        {u"tribunale"_s, u"Tribunale"_s, nome(u"tribunale", u"codice_trib", u"ds_tribunale")},
        {u"lingue"_s, u"Lingue conosciute"_s,
         elenco(
             u"SELECT lingua || COALESCE(' (' || grado_conoscenza || ')', '') AS voce FROM lingue_rag JOIN tb_lingue "
             "USING (cd_lingua) LEFT JOIN tb_conoscenza_lingue USING (codice_grado)"_s
             + sue + u" ORDER BY progressivo"_s)},
        {u"data_iscrizione"_s, u"Data iscrizione"_s,
         giorno(u"CASE WHEN %1 THEN dt_iscrizione_elenco ELSE dt_iscrizione END"_s.arg(sqlInElenco()))},
        {u"data_sospensione"_s, u"Data sospensione"_s, ultimoEvento(u"evento.cd_mot_evento = 'SO'"_s, oggi)},
        {u"data_cancellazione"_s, u"Data cancellazione"_s,
         ultimoEvento(u"evento.cd_tip_evento = 'CA' AND evento.fl_iscritto_elenco = "_s + sqlInElenco(u"ragioniere."),
                      oggi)},
        {u"abilitazioni"_s, u"Abilitazioni"_s, abilitazioni()},
        {u"att_spec_dich"_s, u"Attività Specifiche Dichiarate"_s, Dichiarati::attivitaSpecifiche()},
        {u"altri_dati"_s, u"Altri dati"_s, altriDati()},
    };
}
