#include "protocol/directory/people_sql.h"

#include "protocol/service/parties.h"

namespace Protocollo {

namespace {

// Each address is its street, postcode, town and province; the home is that of every other choice.
struct Recapiti
{
    QString scelta;
    QMap<QString, QString> altri;
    QString casa;

    QString dato(int quale) const
    {
        QString sql = u"CASE "_s + scelta;
        for (const auto &[codice, colonne] : altri.asKeyValueRange())
            sql += u" WHEN '%1' THEN %2"_s.arg(codice, colonne.section(u' ', quale, quale));
        return sql + u" ELSE %1 END"_s.arg(casa.section(u' ', quale, quale));
    }
};

SqlParte persona(const QString &tabella, const QString &aVideo, const QString &numero, const Recapiti &recapiti)
{
    const QString nome = u"COALESCE(ds_cognome, '') || ' ' || COALESCE(ds_nome, '')"_s;
    return {tabella,
            u"cd_matr"_s,
            nome,
            nome + aVideo,
            nome + u" || ' (' || COALESCE(%1, '') || ')'"_s.arg(numero),
            u"NULL"_s,
            u"ds_cognome, ds_nome"_s,
            recapiti.dato(0),
            recapiti.dato(1),
            recapiti.dato(2),
            recapiti.dato(3)};
}

} // namespace

SqlParte SqlParte::di(const Sessione &sessione, const QString &tipo)
{
    const SqlNumIscr numeri = PreparaSQLNumIscr(sessione);
    if (tipo == u"A")
        return persona(u"ragioniere"_s, numeri.strSQL_C, u"IIF(fl_iscritto_elenco, nr_elenco, nr_collegio)"_s,
                       {u"fl_recapito"_s,
                        {{u"1"_s, u"ds_ind_studio cd_cap_studio ds_comune_studio cd_sg_prov_studio"_s}},
                        u"ds_ind_res cd_cap_res ds_comune_res cd_sg_prov_res"_s});
    if (tipo == u"P")
        return persona(u"praticante"_s, numeri.strSQL_P, u"cd_matr"_s,
                       {u"fl_recapito_pr"_s,
                        {{u"1"_s, u"ds_ind_studio_prof ds_cap_prof ds_comune_prof ds_prov_prof"_s},
                         {u"3"_s, u"ds_dom cd_cap_dom ds_com_dom ds_prov_dom"_s}},
                        u"ds_ind_res cd_cap_res ds_com_res cd_prov_res"_s});
    if (tipo == u"S")
        return persona(u"simpatizzante"_s, u" || ' (' || cd_matr || ')'"_s, u"cd_matr"_s,
                       {u"fl_recapito_pr"_s,
                        {{u"2"_s, u"ds_indirizzo_st cd_cap_st ds_localita_st cd_provincia_st"_s}},
                        u"ds_indirizzo_ab cd_cap_ab ds_localita_ab cd_provincia_ab"_s});
    if (tipo != u"C")
        throw std::logic_error((u"Tipo di corrispondente sconosciuto: "_s + tipo).toStdString());
    const QString nome = u"denominazione"_s;
    return {u"prot_corrispondenti"_s, u"id"_s,  nome,       nome,          nome, u"attenzione"_s, nome,
            u"indirizzo"_s,           u"cap"_s, u"citta"_s, u"provincia"_s};
}

} // namespace Protocollo
