#include "registers/common/people/mailing_address.h"

#include "registers/common/people/person_class.h"

namespace {

using enum IndirizzoPostale::Tipo;

struct Fonte
{
    QStringView classe;
    IndirizzoPostale::Tipo tipo;
    QStringView quando; // the first one of the class that holds counts
    QStringView colonne; // care-of, street, postcode, municipality, province
};

constexpr Fonte fonti[]{
    {u"C", Studio, u"fl_recapito = '1'",
     u"ds_presso_studio, ds_ind_studio, cd_cap_studio, ds_comune_studio, cd_sg_prov_studio"},
    {u"C", Residenza, u"1", u"NULL, ds_ind_res, cd_cap_res, ds_comune_res, cd_sg_prov_res"},
    {u"P", Studio, u"fl_recapito_pr = '1'",
     u"COALESCE(ds_cognome_prof, '') || ' ' || COALESCE(ds_nome_prof, ''), ds_ind_studio_prof, ds_cap_prof, "
     "ds_comune_prof, ds_prov_prof"},
    {u"P", Domicilio, u"fl_recapito_pr = '3'", u"NULL, ds_dom, cd_cap_dom, ds_com_dom, ds_prov_dom"},
    {u"P", Residenza, u"1", u"NULL, ds_ind_res, cd_cap_res, ds_com_res, cd_prov_res"},
    {u"S", Studio, u"fl_recapito_pr = '2'", u"NULL, ds_indirizzo_St, cd_cap_St, ds_localita_St, cd_provincia_St"},
    {u"S", Residenza, u"1", u"NULL, ds_indirizzo_Ab, cd_cap_Ab, ds_localita_Ab, cd_provincia_ab"},
    {u"A", Sede, u"1", u"NULL, ds_indirizzo, cd_cap, ds_localita, cd_provincia"},
    {u"G", Sede, u"1", u"NULL, ds_indirizzo, cd_cap, ds_localita, cd_provincia"},
    {u"E", Sede, u"1", u"NULL, ds_ind, cd_cap, ds_comune, cd_sg_prov"},
};

IndirizzoPostale daRiga(IndirizzoPostale::Tipo tipo, const Record &riga)
{
    const auto testo = [&riga](int colonna) { return riga.testo(colonna).trimmed(); };
    return {tipo, testo(0), testo(1), testo(2), testo(3), testo(4)};
}

} // namespace

IndirizzoPostale IndirizzoPostale::di(Database &db, const QString &classe, int chiave)
{
    const auto segnato = db.primaRiga(u"SELECT ds_presso, ds_indirizzo, cd_cap, ds_localita, cd_provincia "
                                      "FROM altri_recapiti WHERE cd_classe = ? AND cd_matr = ? AND flg_invio_corr"_s,
                                      classe, chiave);
    return segnato ? daRiga(Altro, *segnato) : proprio(db, classe, chiave);
}

IndirizzoPostale IndirizzoPostale::scelto(Database &db, const QString &classe, int chiave)
{
    const bool haScelto =
        (classe == u"C" && db.esiste(u"SELECT 1 FROM ragioniere WHERE cd_matr = ? AND fl_recapito > '0'"_s, chiave))
        || (classe == u"P"
            && db.esiste(u"SELECT 1 FROM praticante WHERE cd_matr = ? AND fl_recapito_pr > '0'"_s, chiave));
    return haScelto ? proprio(db, classe, chiave) : di(db, classe, chiave);
}

IndirizzoPostale IndirizzoPostale::proprio(Database &db, const QString &classe, int chiave)
{
    const TabellaPersona tabella = tabellaPersona(classe);
    for (const Fonte &fonte : fonti) {
        if (fonte.classe != classe)
            continue;
        const QString sql =
            u"SELECT %1 FROM %2 WHERE %3 = ? AND %4"_s.arg(fonte.colonne, tabella.nome, tabella.chiave, fonte.quando);
        if (const auto riga = db.primaRiga(sql, chiave))
            return daRiga(fonte.tipo, *riga);
    }
    return {};
}
