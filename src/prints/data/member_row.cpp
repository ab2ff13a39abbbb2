/*
 * Assembles the columns of qProfessionista, the row that letters and lists show of a member, as
 * pairs of an output name and an SQL expression. SQLProfessionista joins the common groups with
 * those of campiEdizione and names the table; the query is only described, not run. The edition
 * decides which number a member shows and whether court appointments and seniority appear. Each
 * output name should come from one group only, which is why seniority is added in two places that
 * exclude each other.
 */
#include "prints/data/member_row.h"

#include "core/setting_names.h"
#include "prints/data/declared_queries.h"
#include "registers/common/people/member.h"

using namespace Espressioni;

namespace {

// A missing or empty code means that enrolment is still awaited; a code not listed gives NULL, as
// there is no ELSE. With Elenco Speciale and Elenco, IS reads "Iscritto Elenco Speciale" and an
// empty code "In Attesa Iscrizione Elenco".
QString stato(QStringView colonna, QStringView registro, QStringView attesa)
{
    return u"CASE COALESCE(%1, '') WHEN 'IS' THEN 'Iscritto %2' WHEN 'CA' THEN 'Cancellato %2' "
           "WHEN 'SO' THEN 'Sospeso %2' WHEN '' THEN 'In Attesa Iscrizione %3' END"_s.arg(colonna, registro, attesa);
}

// Both arguments are SQL expressions, not values, so a whole CASE can be nested in them. If the
// test is NULL, the ELSE takes the second one.
QString perRegistro(QStringView elencoSpeciale, QStringView ravi)
{
    return u"CASE WHEN %1 THEN %2 ELSE %3 END"_s.arg(sqlInElenco(), elencoSpeciale, ravi);
}

CampiStampa testa()
{
    // With || a missing surname or name makes CognomeNomeProf NULL as a whole. StatoProf reads the
    // state column of the register that the member is on, with that register's wording.
    return {
        {u"cd_matr", u"ragioniere.cd_matr"},
        {u"CognomeProf", u"ds_cognome"},
        {u"NomeProf", u"ds_nome"},
        {u"CognomeNomeProf", u"ds_cognome || ' ' || ds_nome"},
        {u"ConiugataIn", u"ds_cognome_acq"},
        {u"Sesso", u"cd_sesso"},
        {u"StatoProf", perRegistro(stato(u"cd_stato_elenco", u"Elenco Speciale", u"Elenco"),
                                   stato(u"cd_stato_attuale", u"Ravi", u"Ravi"))},
    };
}

CampiStampa anzianita()
{
    return {{u"DataAnzianita", u"dt_anzianita"}, {u"Anzianita", u"ds_anzianita"}};
}

// Every branch supplies NumIscrizione, which templates can rely on in any edition. The two named
// editions are tested before the numbering, so they never get the columns of a double section.
CampiStampa numeri(const Edizione &edizione)
{
    const CampiStampa diSezione{{u"NumIscrizione", u"nr_sezione"}};
    if (edizione.e({u"DORVALIS"})) {
        // The same number goes out under three names. Seniority is already included here and for
        // MERIDANT, so it must not be added again later.
        return diSezione + CampiStampa{{u"NumSezione", u"nr_sezione"}, {u"nr_sezione"}} + anzianita()
               + CampiStampa{{u"ExDsODC", u"ex_ds_odc"},
                             {u"ExNrODC", u"ex_nr_odc"},
                             {u"ExDsRag", u"ex_ds_rag"},
                             {u"ExNrRag", u"ex_nr_rag"}};
    }
    if (edizione.e({u"MERIDANT"}))
        return diSezione + anzianita();
    if (edizione.numerazione == Numerazione::SezioneDoppia) {
        return diSezione
               + CampiStampa{
                   {u"Sezione", u"\"Set\""}, {u"NumIscrizioneBis", u"nr_sezioneBis"}, {u"SezioneBis", u"SetBis"}};
    }
    // Elsewhere the number follows the register, like the state and the day of enrolment.
    return {{u"NumIscrizione", perRegistro(u"nr_elenco", u"nr_collegio")}};
}

CampiStampa anagrafica()
{
    // Built once for DataIscrProf and DataIscrizioneProf, so that the two names cannot show
    // different days.
    const QString iscrizione = perRegistro(u"dt_iscrizione_elenco", u"dt_iscrizione");
    // The brackets around the province are joined with ||, so a missing code gives NULL and not an
    // empty pair of brackets.
    return {
        {u"NumAlbo", u"nr_albo"},
        {u"DataIscrProf", iscrizione},
        {u"Set"},
        {u"Settori"},
        {u"SettoriExt"},
        {u"DataNascitaProf", u"dt_nascita"},
        {u"DatXNascitaProf", giornoConMese(u"dt_nascita")},
        {u"ProvNascitaProf", u"'(' || cd_sg_prov_nascita || ')'"},
        {u"ProvNascitaProf2", u"cd_sg_prov_nascita"},
        {u"LuogoNascitaProf", u"ds_luogo_nascita"},
        {u"StatoNascitaProf", u"cd_sta_nascita"},
        {u"DataLuogoNascProf", giorno(u"dt_nascita") + u" || ' ' || ds_luogo_nascita"_s},
        {u"DataIscrizioneProf", iscrizione},
        {u"AbilitazioneProf", u"ds_prov_abil"},
        {u"DataPrimaIscrProf", u"dt_prima_iscrizione"},
        {u"AnnoPrimaIscrProf", anno(u"dt_prima_iscrizione")},
        {u"DatXPrimaIscrProf", giornoConMese(u"dt_prima_iscrizione")},
        {u"ProvPrimaIscrProf", u"cd_sg_prov_prima_iscrizione"},
        {u"AlboPrimaIscrProf", u"albo_prima_iscrizione"},
        {u"CodiceFiscale", u"cd_fiscale"},
        {u"EMailProf", u"ds_internet"},
        {u"EMailProf2", u"ds_internet2"},
        {u"LegalMailProf", u"ds_legalmail"},
        {u"LegalMailProf2", u"ds_legalmail2"},
        {u"SitoWebProf", u"ds_sitoweb"},
    };
}

// Numbers as texts keep the blank of their sign, as the templates expect.
CampiStampa tribunale()
{
    // The number 12 becomes ' 12', while a missing number stays NULL.
    return {
        {u"ConsulenteTecnicoNumero", u"' ' || n_ct"},
        {u"ConsulenteTecnicoData", u"dt_ct"},
        {u"PeritoTribunaleNumero", u"' ' || n_perito_tribunale"},
        {u"Curatore", u"fl_fallimentare"},
        {u"CuratoreData", u"dt_fallimentare"},
    };
}

CampiStampa esame()
{
    // The session is a text, so its year is taken from the date found in it, not from a date
    // column.
    return {
        {u"PartitaIVAProf", u"cd_partita_iva"},
        {u"EsameStatoSessione", u"ds_sessione_esame"},
        {u"AnnoEsameStatoSessione", anno(dataInTesto(u"ds_sessione_esame"))},
        {u"EsameStatoProv", u"ds_prov_abil"},
        {u"DataDecesso", u"dt_decesso"},
        {u"EsameStato", unite({u"ds_prov_abil"_s, u"ds_sessione_esame"_s}, u" - ")},
        {u"Commento1", u"ds_commento1"},
        {u"IscrittoElenco", u"fl_iscritto_elenco"},
    };
}

// TESSAVORNE's professional data are read where they are declared: a print writes nothing into the register. The other
// columns are filled by the steps that complete a list.
CampiStampa coda(const Edizione &edizione)
{
    // The constants reserve the columns: 0 where a number or flag belongs, '' where a text does.
    return {
        {u"DatiProfessionali", edizione.e({u"TESSAVORNE"}) ? Dichiarati::datiProfessionali() : u"DatiProfessionali"_s},
        {u"ProgressivoStampa", u"0"},
        {u"DescrizioneSettori", u"''"},
        {u"DescrizioneSettori2", u"''"},
        {u"ProvenienteDa", u"''"},
        {u"DsProvinciaPrimaIscrizione", u"''"},
        {u"SettoreOk", u"0"},
    };
}

} // namespace

QueryStampa Stampe::SQLProfessionista(const Sessione &sessione, Uso uso)
{
    const Edizione &edizione = sessione.edizione;
    const bool conAnzianita = edizione.e({u"DORVALIS", u"MERIDANT"});
    CampiStampa campi = testa() + numeri(edizione) + anagrafica();
    if (conAnzianita)
        campi += tribunale();
    campi += esame();
    // Only for the other editions does the setting decide; DORVALIS and MERIDANT already have
    // these columns from numeri, whatever the setting says.
    if (!conAnzianita && sessione.impostazioni(Impostazioni::GestioneAnzianita))
        campi += anzianita();
    return {u"qProfessionista"_s, campi + campiEdizione(edizione, uso) + coda(edizione), u"ragioniere"_s};
}
