#include "prints/data/address_queries.h"

#include "core/setting_names.h"

using namespace Espressioni;

namespace {

const QString flagRecapito = u"COALESCE(NULLIF(fl_recapito, ''), '2')"_s;

// Joins the other address that is marked for mail, as "altro".
QString conAltroRecapito(QStringView tabella, QStringView chiave, QStringView classe)
{
    return u"%1 LEFT JOIN altri_recapiti altro ON altro.rowid = (SELECT MIN(rowid) FROM altri_recapiti "
           "WHERE cd_classe = '%3' AND cd_matr = %1.%2 AND flg_invio_corr)"_s.arg(tabella, chiave, classe);
}

QString perIscritto(QStringView altro, QStringView studio, QStringView residenza)
{
    return u"CASE fl_recapito WHEN '0' THEN %1 WHEN '1' THEN %2 ELSE %3 END"_s.arg(altro, studio, residenza);
}

QString perPraticante(QStringView altro, QStringView studio, QStringView residenza, QStringView domicilio)
{
    return u"CASE fl_recapito_pr WHEN '0' THEN altro.%1 WHEN '1' THEN %2 WHEN '3' THEN %4 ELSE %3 END"_s.arg(
        altro, studio, residenza, domicilio);
}

QString perStudio(QStringView colonna)
{
    return u"CASE WHEN altro.cd_matr IS NULL THEN associati.%1 ELSE altro.%1 END"_s.arg(colonna);
}

} // namespace

QueryStampa Stampe::SQLIndProf()
{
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
             {u"FlagRecapitoProf", flagRecapito},
             {u"CorrispondenzaStudio", perIscritto(u"''", u"'C'", u"''")},
             {u"CorrispondenzaResidenza", perIscritto(u"''", u"''", u"'C'")}},
            u"ragioniere"_s};
}

QueryStampa Stampe::SQLCorrProf()
{
    const QString via = perIscritto(u"altro.ds_indirizzo", u"ds_ind_studio", u"ds_ind_res");
    const QString comune = perIscritto(u"altro.ds_localita", u"ds_comune_studio", u"ds_comune_res");
    const QString cap = perIscritto(u"altro.cd_cap", u"cd_cap_studio", u"cd_cap_res");
    const QString provincia = perIscritto(u"altro.cd_provincia", u"cd_sg_prov_studio", u"cd_sg_prov_res");
    return {u"qCorrProf"_s,
            {{u"cd_matr", u"ragioniere.cd_matr"},
             {u"PressoCorrispProf", perIscritto(u"altro.ds_presso", u"ds_presso_studio", u"NULL")},
             {u"FlagRecapitoProf", flagRecapito},
             {u"StudioResidenza", perIscritto(u"'Altro'", u"'Studio'", u"'Residenza'")},
             {u"IndCorrispProf", via},
             {u"ComuneCorrispProf", comune},
             {u"CAPCorrispProf", cap},
             {u"ProvCorrispProf", provincia},
             {u"TelCorrispProf", perIscritto(u"altro.nr_telefono", u"nr_tl_studio", u"nr_tl_res")},
             {u"FaxCorrispProf", perIscritto(u"altro.nr_fax", u"nr_fax_studio", u"nr_fax_res")},
             {u"RecapitoCorrispProf", recapito(via, cap, comune, provincia)}},
            conAltroRecapito(u"ragioniere", u"cd_matr", u"C")};
}

QueryStampa Stampe::SQLCorrispPraticante()
{
    return {u"qCorrispPraticante"_s,
            {{u"cd_matr", u"praticante.cd_matr"},
             {u"IndCorrispPrat", perPraticante(u"ds_indirizzo", u"ds_ind_studio_prof", u"ds_ind_res", u"ds_dom")},
             {u"CAPCorrispPrat", perPraticante(u"cd_cap", u"ds_cap_prof", u"cd_cap_res", u"cd_cap_dom")},
             {u"ComuneCorrispPrat", perPraticante(u"ds_localita", u"ds_comune_prof", u"ds_com_res", u"ds_com_dom")},
             {u"ProvCorrispPrat", perPraticante(u"cd_provincia", u"ds_prov_prof", u"cd_prov_res", u"ds_prov_dom")}},
            conAltroRecapito(u"praticante", u"cd_matr", u"P")};
}

QueryStampa Stampe::SQLCorrispAssociati()
{
    return {u"qCorrispAssociati"_s,
            {{u"cd_matr", u"cd_gruppo"},
             {u"IndCorrispAsso", perStudio(u"ds_indirizzo")},
             {u"CAPCorrispAsso", perStudio(u"cd_cap")},
             {u"ComuneCorrispAsso", perStudio(u"ds_localita")},
             {u"ProvCorrispAsso", perStudio(u"cd_provincia")}},
            conAltroRecapito(u"associati", u"cd_gruppo", u"A")};
}

QueryStampa Stampe::SQLAltroRecapitoPrimo(QStringView classe)
{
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
    CampiStampa campi{{u"cd_matr", u"qAssoc1.cd_matr"},
                      {u"assocDescrizione", u"ds_descrizione"},
                      {u"assocCodice", u"cd_gruppo"},
                      {u"assocNrSezione", u"nr_sezione"}};
    if (codiciComeTesto)
        campi += CampiStampa{{u"assocCodiceM", u"CAST(cd_gruppo AS TEXT)"},
                             {u"assocNrSezioneM", u"CAST(nr_sezione AS TEXT)"}};
    if (!sessione.impostazioni(Impostazioni::StudioAssociatoSenzaRecapiti)) {
        campi += CampiStampa{{u"assocIndirizzo", u"ds_indirizzo"}, {u"assocCap", u"cd_cap"},
                             {u"assocLocalita", u"ds_localita"},   {u"assocProvincia", u"cd_provincia"},
                             {u"assocTelefono", u"nr_telefono"},   {u"assocFax", u"nr_fax"},
                             {u"assocEmail", u"ds_internet"},      {u"assocPec", u"ds_legalmail"}};
    }
    // One table alone, so that a join finds a member by its index: a joined view would be searched whole for each.
    const QString suo = u" FROM associati WHERE cd_gruppo = qAssoc1.cd_gruppo"_s;
    for (size_t i = 1; i < size_t(campi.size()); ++i)
        campi[i].valore = u"(SELECT "_s + campi[i].valore + suo + u") COLLATE NOCASE"_s;
    return {u"qAssoc2"_s, campi, u"componenti_associati qAssoc1"_s,
            u"cd_classe = 'C' AND cd_gruppo + 0 = (SELECT MAX(cd_gruppo + 0) FROM componenti_associati WHERE cd_classe "
            u"= 'C' "
            "AND cd_matr = qAssoc1.cd_matr AND dt_cessazione IS NULL) "
            "AND EXISTS (SELECT 1%1 AND COALESCE(dt_cessazione > %2, 1))"_s.arg(
                suo, letterale(giorno.toString(Qt::ISODate)))};
}
