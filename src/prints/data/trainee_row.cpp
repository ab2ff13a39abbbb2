/*
 * Builds the query qPrat over the table praticante from a list of pairs, the name that templates
 * use and the SQL expression behind it. The list is the same for all editions but for the number
 * shown as NumIscrizionePrat and the two section columns, which depend on praticantiPerSezione.
 */
#include "prints/data/trainee_row.h"

#include "registers/common/status/traineeship.h"

using namespace Espressioni;

// No row is picked out here: the source is the bare table. The supervisor's name and address come
// from the trainee's own row, not from the members' register. The CASE of StatoPrat has no ELSE,
// so a code outside its five gives NULL there, while CodiceStatoPrat still shows it.
QueryStampa Stampe::SQLPrat(const Sessione &sessione)
{
    // With it NumIscrizionePrat is nr_sezione, without it cd_matr.
    const bool perSezione = sessione.edizione.praticantiPerSezione;
    CampiStampa campi{
        {u"cd_matr"},
        {u"CognomePrat", u"ds_cognome"},
        {u"NomePrat", u"ds_nome"},
        {u"CognomeNomePrat", u"ds_cognome || ' ' || ds_nome"},
        {u"SessoPrat", u"cd_sesso"},
        {u"NumIscrizionePrat", perSezione ? u"nr_sezione"_s : u"cd_matr"_s},
        {u"DataNascitaPrat", u"dt_nascita"},
        {u"LuogoNascitaPrat", u"ds_luogo_nascita"},
        {u"ProvNascitaPrat", u"cd_prov_nascita"},
        {u"CDFiscalePrat", u"cd_fiscale"},
        {u"IndResPrat", u"ds_ind_res"},
        {u"CAPResPrat", u"cd_cap_res"},
        {u"ComuneResPrat", u"ds_com_res"},
        {u"ProvResPrat", u"cd_prov_res"},
        {u"TelResPrat", u"ds_tel_res"},
        {u"RecapitoResPrat", recapito(u"ds_ind_res", u"cd_cap_res", u"ds_com_res", u"cd_prov_res")},
        {u"IndDomPrat", u"ds_dom"},
        {u"CAPDomPrat", u"cd_cap_dom"},
        {u"ComuneDomPrat", u"ds_com_dom"},
        {u"ProvDomPrat", u"ds_prov_dom"},
        {u"TelDomPrat", u"ds_tel_dom"},
        {u"RecapitoDomPrat", recapito(u"ds_dom", u"cd_cap_dom", u"ds_com_dom", u"ds_prov_dom")},
        {u"EMailPrat", u"ds_internet"},
        {u"PecPrat", u"ds_legalmail"},
        {u"DataIscrPrat", u"dt_iscrizione"},
        {u"CognomeProf", u"ds_cognome_prof"},
        {u"NomeProf", u"ds_nome_prof"},
        {u"IndStudioProf", u"ds_ind_studio_prof"},
        {u"CAPStudioProf", u"ds_cap_prof"},
        {u"ComuneStudioProf", u"ds_comune_prof"},
        {u"ProvProf", u"ds_prov_prof"},
        {u"TelProf", u"ds_tel_prof"},
        {u"CodiceStatoPrat", u"cd_stato_corr"},
        {u"StatoPrat",
         u"CASE cd_stato_corr WHEN 'IS' THEN 'Iscritto' WHEN 'CA' THEN 'Cancellato' "
         "WHEN 'PD' THEN 'Sospeso' WHEN 'IN' THEN 'Pratica interrotta' WHEN 'FP' THEN 'Fine Pratica' END"},
        {u"DataInizioPrat", Tirocinio::sqlInizio(u"praticante"_s)},
        {u"DataFinePrat", u"dt_fine_pratica"},
        {u"DataCertFinePrat", u"dt_certfineprat"},
        {u"NrLibretto", u"nr_libretto"},
    };
    // Added at the end, so that the other columns keep their places in every edition.
    if (perSezione)
        campi += CampiStampa{{u"SezionePrat", u"sezione"}, {u"NumSezionePrat", u"nr_sezione"}};
    return {u"qPrat"_s, campi, u"praticante"_s};
}
