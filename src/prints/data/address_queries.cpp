/*
 * Puts together the queries that supply address fields for prints, each with a name, its fields
 * and their SQL expressions, a table and, where needed, a condition. Nothing is run here; the
 * functions only return descriptions. Residence and office are plain columns, while the postal
 * address comes from SqlPosta, made with "C" for ragioniere and "P" for praticante. Each query has
 * cd_matr as its first field, and the one for practices relies on that position.
 */
#include "prints/data/address_queries.h"

#include "core/setting_names.h"
#include "registers/common/people/mailing_address.h"

using namespace Espressioni;
using enum IndirizzoPostale::Tipo;
using enum IndirizzoPostale::Parte;

namespace {

// The one that he gets his post at, not what he has chosen: his consent to it decides whether a list may show it.
QString flagRecapito(const SqlPosta &posta)
{
    // The inner quotes belong to SQL, so the flag is a text: '1' for Studio, not the number 1.
    return posta.secondo({{Altro, u"'0'"_s}, {Studio, u"'1'"_s}, {Residenza, u"'2'"_s}});
}

} // namespace

QueryStampa Stampe::SQLIndProf()
{
    const SqlPosta posta(u"C"_s);
    // TelefonoResProf2 and CellResProf2 both read nr_tl_res2 and so hold the same number. Of the
    // two fields at the end at most one is 'C': CorrispondenzaStudio for Studio,
    // CorrispondenzaResidenza for Residenza, and neither for Altro.
    return {u"qIndProf"_s,
            {{u"cd_matr"},
             {u"IndResidProf", u"ds_ind_res"},
             {u"ComuneResidProf", u"ds_comune_res"},
             {u"CapResidProf", u"cd_cap_res"},
             {u"ProvResidProf", u"cd_sg_prov_res"},
             {u"RecapitoResidProf", recapito(u"ds_ind_res", u"cd_cap_res", u"ds_comune_res", u"cd_sg_prov_res")},
             {u"FrazioneResidProf", u"ds_localita_res"},
             {u"TelefonoResProf", u"nr_tl_res"},
             {u"TelefonoResProf2", u"nr_tl_res2"},
             {u"CellResProf2", u"nr_tl_res2"},
             {u"FaxResProf", u"nr_fax_res"},
             {u"FaxResProf2", u"nr_fax_res2"},
             {u"IndStudioProf", u"ds_ind_studio"},
             {u"ComuneStudioProf", u"ds_comune_studio"},
             {u"CAPStudioProf", u"cd_cap_studio"},
             {u"ProvStudioProf", u"cd_sg_prov_studio"},
             {u"RecapitoStudioProf",
              recapito(u"ds_ind_studio", u"cd_cap_studio", u"ds_comune_studio", u"cd_sg_prov_studio")},
             {u"FrazioneStudioProf", u"ds_localita_studio"},
             {u"TelefonoStudioProf", u"nr_tl_studio"},
             {u"TelefonoStdProf2", u"nr_tl_studio2"},
             {u"TelefonoStdProf3", u"nr_tl_studio3"},
             {u"FaxStudioProf", u"nr_fax_studio"},
             {u"FaxStudioProf2", u"nr_fax_studio2"},
             {u"FaxStudioProf3", u"nr_fax_studio3"},
             {u"PressoStudio", u"ds_presso_studio"},
             {u"FlagRecapitoProf", flagRecapito(posta)},
             {u"CorrispondenzaStudio", posta.secondo({{Altro, u"''"_s}, {Studio, u"'C'"_s}, {Residenza, u"''"_s}})},
             {u"CorrispondenzaResidenza", posta.secondo({{Altro, u"''"_s}, {Studio, u"''"_s}, {Residenza, u"'C'"_s}})}},
            u"ragioniere"_s};
}

QueryStampa Stampe::SQLCorrProf()
{
    const SqlPosta posta(u"C"_s);
    // All parts are taken from the same posta, so street, town and telephone follow one choice,
    // and RecapitoCorrispProf is joined from the very expressions that the single fields use.
    // FlagRecapitoProf has the same name and the same expression as in qIndProf; a change to the
    // helper reaches both.
    return {u"qCorrProf"_s,
            {{u"cd_matr"},
             {u"PressoCorrispProf", posta[Presso]},
             {u"FlagRecapitoProf", flagRecapito(posta)},
             {u"StudioResidenza",
              posta.secondo({{Altro, u"'Altro'"_s}, {Studio, u"'Studio'"_s}, {Residenza, u"'Residenza'"_s}})},
             {u"IndCorrispProf", posta[Via]},
             {u"ComuneCorrispProf", posta[Comune]},
             {u"CAPCorrispProf", posta[Cap]},
             {u"ProvCorrispProf", posta[Provincia]},
             {u"TelCorrispProf", posta[Tel]},
             {u"FaxCorrispProf", posta[Fax]},
             {u"RecapitoCorrispProf", recapito(posta[Via], posta[Cap], posta[Comune], posta[Provincia])}},
            u"ragioniere"_s};
}

QueryStampa Stampe::SQLCorrispPraticante()
{
    const SqlPosta posta(u"P"_s);
    return {u"qCorrispPraticante"_s,
            {{u"cd_matr"},
             {u"IndCorrispPrat", posta[Via]},
             {u"CAPCorrispPrat", posta[Cap]},
             {u"ComuneCorrispPrat", posta[Comune]},
             {u"ProvCorrispPrat", posta[Provincia]}},
            u"praticante"_s};
}

QueryStampa Stampe::SQLAltroRecapitoPrimo(QStringView classe)
{
    // The class goes into the name as well as the condition, so the queries for two classes can
    // stand side by side: "P" gives qAltroRecapitoPrimoP. The alias a lets the inner SELECT look
    // at the addresses of the same person and class; of the numbers 3 and 7 the row with 3 is
    // kept. A person without other addresses has no row.
    return {u"qAltroRecapitoPrimo"_s + classe.toString(),
            {{u"cd_matr"},
             {u"PressoAltriPrimo", u"ds_presso"},
             {u"IndirizzoAltriPrimo", u"ds_indirizzo"},
             {u"CAPAltriPrimo", u"cd_cap"},
             {u"LocalitaAltriPrimo", u"ds_localita"},
             {u"ProvAltriPrimo", u"cd_provincia"},
             {u"TelefonoAltriPrimo", u"nr_telefono"},
             {u"FaxAltriPrimo", u"nr_fax"}},
            u"altri_recapiti a"_s,
            u"cd_classe = %1 AND progressivo_recapito = (SELECT MIN(progressivo_recapito) FROM altri_recapiti "
            "WHERE cd_classe = a.cd_classe AND cd_matr = a.cd_matr)"_s.arg(letterale(classe))};
}

QueryStampa Stampe::SQLAssociatiProf(const Sessione &sessione, QDate giorno, bool codiciComeTesto)
{
    // cd_matr must stay first and keep its prefix: it comes from the membership row itself, and
    // the loop below skips index 0. The others are bare columns of associati, because the loop
    // wraps each in a SELECT of its own.
    CampiStampa campi{{u"cd_matr", u"qAssoc1.cd_matr"},
                      {u"assocDescrizione", u"ds_descrizione"},
                      {u"assocCodice", u"cd_gruppo"},
                      {u"assocNrSezione", u"nr_sezione"}};
    // These copies as text must be added before the loop, which wraps them like the rest.
    if (codiciComeTesto)
        campi += CampiStampa{{u"assocCodiceM", u"CAST(cd_gruppo AS TEXT)"},
                             {u"assocNrSezioneM", u"CAST(nr_sezione AS TEXT)"}};
    // With the setting on, the address fields are missing from the query altogether, not merely
    // empty.
    if (!sessione.impostazioni(Impostazioni::StudioAssociatoSenzaRecapiti)) {
        campi += CampiStampa{{u"assocIndirizzo", u"ds_indirizzo"}, {u"assocCap", u"cd_cap"},
                             {u"assocLocalita", u"ds_localita"},   {u"assocProvincia", u"cd_provincia"},
                             {u"assocTelefono", u"nr_telefono"},   {u"assocFax", u"nr_fax"},
                             {u"assocEmail", u"ds_internet"},      {u"assocPec", u"ds_legalmail"}};
    }
    // One table alone, so that a join finds a member by its index: a joined view would be searched whole for each.
    const QString suo = u" FROM associati WHERE cd_gruppo = qAssoc1.cd_gruppo"_s;
    // ds_descrizione becomes "(SELECT ds_descrizione FROM associati WHERE cd_gruppo =
    // qAssoc1.cd_gruppo) COLLATE NOCASE". The collation is stated because SQLite passes none on
    // from such a subquery, and comparisons would then tell capitals from small letters.
    for (size_t i = 1; i < size_t(campi.size()); ++i)
        campi[i].valore = u"(SELECT "_s + campi[i].valore + suo + u") COLLATE NOCASE"_s;
    // Adding 0 compares the group codes as numbers; as texts "9" would come after "10". A Null
    // dt_cessazione counts as still running through COALESCE, while an end on the day itself
    // already excludes. The highest group among the running memberships is picked first, and
    // EXISTS is then tested for that one alone. "SELECT 1%1" joins up because the inserted text
    // begins with a blank.
    return {u"qAssoc2"_s, campi, u"componenti_associati qAssoc1"_s,
            u"cd_classe = 'C' AND cd_gruppo + 0 = (SELECT MAX(cd_gruppo + 0) FROM componenti_associati WHERE cd_classe "
            "= 'C' AND cd_matr = qAssoc1.cd_matr AND COALESCE(dt_cessazione > %2, 1)) "
            "AND EXISTS (SELECT 1%1 AND COALESCE(dt_cessazione > %2, 1))"_s.arg(
                suo, letterale(giorno.toString(Qt::ISODate)))};
}
