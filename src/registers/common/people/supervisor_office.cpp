/*
 * Writes a supervisor's office into the records of his trainees. suoi decides which they are,
 * aggiornaStudioPraticanti which columns they get, and both depend on the edition. Nothing is
 * compared with the old values, so trainees who already had the same office are written and
 * counted too.
 */
#include "registers/common/people/supervisor_office.h"

namespace {

Condizione suoi(const Edizione &edizione, const StudioProfessionista &studio)
{
    const bool soloInCorso = edizione.e({u"DORVALIS", u"MERIDANT", u"LUMERADO", u"TESSAVORNE"});
    Condizione dove{u"cd_matr_esterno = ?"_s, {studio.esterno}};
    // Without an external key the trainees are found by his number on the first register.
    if (!studio.esterno)
        dove = {u"cd_nr_albo = 1 AND cd_nr_collegio = ?"_s, {studio.numero}};
    if (soloInCorso)
        return dove + Condizione{u" AND COALESCE(cd_stato_corr, '') NOT IN ('CA', 'FP')"_s, {}};
    if (edizione.codice == u"COLLEGIO")
        return dove;
    // In the remaining editions the surname has to agree too, also for an external person found by
    // key.
    return dove + Condizione{u" AND ds_cognome_prof = ?"_s, {studio.cognome}};
}

} // namespace

int aggiornaStudioPraticanti(const Sessione &sessione, const StudioProfessionista &studio)
{
    QVariantMap colonne{{u"ds_ind_studio_prof"_s, studio.indirizzo},
                        {u"ds_cap_prof"_s, studio.cap},
                        {u"ds_comune_prof"_s, studio.comune},
                        {u"ds_prov_prof"_s, studio.provincia},
                        {u"fl_web"_s, true}};
    const Edizione &edizione = sessione.edizione;
    if (edizione.codice != u"COLLEGIO")
        colonne[u"ds_tel_prof"_s] = studio.telefono;
    if (!edizione.e({u"COLLEGIO", u"DORVALIS", u"MERIDANT", u"LUMERADO", u"TESSAVORNE"}))
        colonne.insert({{u"ds_ordine_prof"_s, studio.ordine}, {u"studio_prof"_s, true}});
    return sessione.db.aggiorna(u"praticante"_s, colonne, suoi(edizione, studio));
}
