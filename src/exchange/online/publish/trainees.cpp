/*
 * Sends trainees to the service's table. pubblicaPraticanti sets up the remote rows once and hands
 * perOgnuno a reader for the local record and a function that publishes it. From there
 * cd_stato_corr decides: IS writes a row with the trainee's values and those of his professional,
 * another state removes the row if one is known. On the way, the names of trainees whose
 * professional is missing or has an unusable tax code gather in lists of Giro.
 */
#include "exchange/online/publish/other_registers.h"
#include "registers/common/people/person_class.h"
#include "registers/common/people/tax_code.h"

namespace Sorvane {

namespace {

QString NumIscrizione(const Edizione &edizione, const Record &praticante)
{
    // Here the number is two columns joined by a space: section A and number 12 give "A 12".
    if (edizione.e({u"DORVALIS"}))
        return praticante.testo(u"sezione") + u' ' + praticante.testo(u"nr_sezione");
    return maiNullo(praticante.testo(edizione.e({u"MERIDANT"}) ? u"nr_collegio" : u"cd_matr"));
}

Valori dominus(const QString &cognome, const QString &nome, const QString &codiceFiscale)
{
    return {{u"DominusCognome"_s, maiNullo(cognome)},
            {u"DominusNome"_s, maiNullo(nome)},
            {u"DominusCodiceFiscale"_s, maiNullo(codiceFiscale)}};
}

Valori dominusDi(Giro &giro, const Record &praticante)
{
    const QString classe = praticante.testo(u"cd_classe_prof");
    // The class decides the table, so without one there is nothing to query.
    const auto suo = classe.isEmpty()
                         ? std::nullopt
                         : giro.db.primaRiga(u"SELECT ds_cognome, ds_nome, cd_fiscale FROM %1 WHERE cd_matr = ?"_s.arg(
                                                 tabellaPersona(classe).nome),
                                             praticante.valore(u"cd_matr_prof"));
    // With no row in the register, the names on the trainee's own record go out, with no tax code.
    // He is put on the list only if cd_nr_collegio or cd_matr_esterno points to a professional;
    // one who has neither passes without notice.
    if (!suo) {
        if (praticante.vero(u"cd_nr_collegio") || praticante.intero(u"cd_matr_esterno") > 0)
            giro.senzaProfessionista << nominativo(praticante);
        return dominus(praticante.testo(u"ds_cognome_prof"), praticante.testo(u"ds_nome_prof"), {});
    }
    QString codice = suo->testo(2);
    // A valid code of another length is dropped as well. The professional's names still go out.
    if (codice.size() != 16 || !CodiceFiscale::valido(codice)) {
        giro.senzaCodice << nominativo(praticante);
        codice.clear();
    }
    return dominus(suo->testo(0), suo->testo(1), codice);
}

Valori valoriPraticante(Giro &giro, const Record &praticante)
{
    // The aliases become the names of the values, so a changed alias changes what is written. A
    // record that is gone by now gives an empty one.
    Valori valori = valoriDi(
        giro.db
            .primaRiga(u"SELECT date(dt_iscrizione) AS DataIscrizione, date(dt_inizio_pratica) AS DataInizioPratica, "
                       "date(dt_fine_pratica) AS DataFinePratica, ds_cognome AS Cognome, ds_nome AS Nome, "
                       "IFNULL(cd_fiscale, '') AS codicefiscale, date(dt_nascita) AS datanascita, "
                       "ds_luogo_nascita AS LuogoNascita, IFNULL(ds_internet, '') AS email, "
                       "IFNULL(ds_legalmail, '') AS pec, IFNULL(ds_tel_res, '') AS telefono, ds_ind_res AS indirizzo, "
                       "cd_prov_res AS provincia, ds_com_res AS Comune, cd_cap_res AS cap "
                       "FROM praticante WHERE cd_matr = ?"_s,
                       praticante.intero(u"cd_matr"))
            .value_or(Record()));
    valori.insert(u"NumIscrizione"_s, NumIscrizione(giro.sessione.edizione, praticante));
    return con(valori, dominusDi(giro, praticante));
}

void pubblica(Giro &giro, RigheRemote &righe, const Record &praticante)
{
    const int cdMatr = praticante.intero(u"cd_matr");
    const bool conFoto = giro.opzioni.FlPraticantiFoto && giro.foto;
    if (praticante.testo(u"cd_stato_corr") == u"IS") {
        const int id = righe.scrivi(cdMatr, valoriPraticante(giro, praticante));
        if (conFoto)
            giro.pubblicaFoto(u"P"_s, cdMatr, id, prefissoPraticanti);
    } else if (const std::optional<int> id = righe.id(cdMatr)) {
        // The id was fetched before this, because the photo is removed by it.
        righe.elimina(cdMatr);
        if (conFoto)
            giro.foto->EliminaFotoRemota(*id, prefissoPraticanti);
    }
}

} // namespace

int pubblicaPraticanti(Giro &giro, const QVariantList &chiavi, SegniWeb &segni)
{
    if (chiavi.isEmpty())
        return 0;
    RigheRemote righe(giro, u"Praticante"_s, u"CdMatr"_s, {}, u"dei praticanti"_s);
    return perOgnuno(
        giro, chiavi, segni,
        {u"Esportazione Praticanti"_s,
         [&](int cdMatr) { return giro.db.primaRiga(u"SELECT * FROM praticante WHERE cd_matr = ?"_s, cdMatr); },
         [&](int, const Record &praticante) {
             pubblica(giro, righe, praticante);
             return true;
         }});
}

} // namespace Sorvane
